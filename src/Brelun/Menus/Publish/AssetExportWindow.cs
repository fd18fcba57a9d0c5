/*
 * Leads a publication through its states: form, upload, then link or error, and closed.
 * PublishButtonPressed checks the texts and the gathered data, and Publish hands them to a new
 * Publication, which reports back through ShowProgress, ShowPublished and ShowFailure. Those
 * reports count only while they come from the publication held in m_publication. ShowPage matches
 * the visible page to the state, and closing the window stops the upload and releases what was
 * gathered.
 */
using Brelun.Content.Cloud;
using static Brelun.Core.RemoteAssetDetails;

namespace Brelun.Menus;

/// <summary>Publishes an object, the scene or a saved slot: what it is called, how far it is, and the link to it.</summary>
public sealed partial class AssetExportWindow : UIWindow3D, I_HasMainField
{
    private const int k_longestTitle = 60, k_longestDescription = 300;

    /// <summary>
    /// The publication whose reports are accepted, or null when none is running.
    /// </summary>
    private Publication? m_publication;
    /// <summary>
    /// Full share link, opened by "Open page"; the text field may show a shortened form or the code
    /// instead.
    /// </summary>
    private string m_link = "";

    /// <summary>What others type or paste to import it.</summary>
    private string m_copied = "";

    public enum ExportState { INPUT_FORM = 0, UPLOADING = 1, COMPLETE = 2, ERROR = 3, CLOSED = 4 }

    public ExportState m_currentState { get; private set; } = ExportState.CLOSED;

    public UIInputTextField? MainField => m_currentState == ExportState.INPUT_FORM ? m_titleInput : null;

    private string FormTitle => IsScene ? "Publish Scene" : "Publish Model";
    private string ObjectType => IsScene ? "scene" : "model";
    /// <summary>
    /// False while no preview has arrived, so the form first says "Publish Model"; ShowKind
    /// corrects it once the type is known.
    /// </summary>
    private bool IsScene => m_previewToPublish?.objectType == (int)RemoteAssetType.ROOM_SCENE;

    protected override void OnDestroyed() => CleanupBeforeHide();

    [Notice]
    private void OnLocalPlayerDespawned()
    {
        // Closes the window with its player. When it is closed already, there is nothing to
        // dismiss.
        if (m_currentState != ExportState.CLOSED)
            DismissButtonPressed();
    }

    /// <summary>Ends the publication when the window is closed. Under a question it goes on.</summary>
    public override void OnDeactivate()
    {
        base.OnDeactivate();
        // Being covered by a question also deactivates the window, and the upload must survive
        // that. The comparison with true makes a missing player count as not covered, so the
        // cleanup still runs.
        if (PlayerManager.Instance.OrNull()?.m_localPlayer.OrNull()?.IsCovered(SceneObject) != true)
            CleanupBeforeHide();
    }

    public void DismissButtonPressed()
    {
        PlayerManager.Instance.OrNull()?.m_localPlayer.OrNull()?.StopShowingUI(SceneObject);
        // Called directly, so the cleanup does not depend on a player being there to hide the
        // window. A repeated cleanup does no harm, as the first one leaves the fields null.
        OnDeactivate();
    }

    public void PublishButtonPressed()
    {
        // Texts of blanks alone count as empty. One demand is made at a time, the title first, and
        // the data is checked only when both are there.
        if (m_titleInput.GetTextString().Trim().Length == 0)
            m_titleInput.Demand("Input Title");
        else if (m_descriptionInput.GetTextString().Trim().Length == 0)
            m_descriptionInput.Demand("Input Description");
        else if (!FinishPreparation())
            FloatingTextManager.Instance.Display("Try again", m_publishButton.Transform.Position);
        else
            Publish();
    }

    public void OpenShareLinkInBrowser() => GameUtils.OpenURL(m_link);

    /// <summary>Shows the form, with what was typed before.</summary>
    internal void ShowForm()
    {
        m_currentState = ExportState.INPUT_FORM;
        m_titleText.SetText(FormTitle);
        m_onlyHereNote.SetActive(CloudManager.Instance.IsOnlyHere);
        ShowPage(m_defaultPage);
    }

    internal void ShowProgress(Publication publication, string what, float progress)
    {
        // A stopped publication may still have answers on the way; they must not touch the page of
        // its successor.
        if (publication != m_publication)
            return;
        m_uploadingTitleText.SetText(what);
        m_progress.SetProgress(progress);
        // The cast cuts off the fraction: 0.256 shows 25%, and 100% appears only when progress
        // reaches 1.
        m_progress.SetName($"{(int)(progress * 100)}%");
    }

    internal void ShowPublished(Publication publication, string assetId)
    {
        if (publication != m_publication)
            return;
        // The publication has ended, so a later cleanup finds nothing to stop.
        m_publication = null;
        m_currentState = ExportState.COMPLETE;
        m_titleText.SetText("Publish complete");
        m_link = CloudManager.Instance.GetShareLinkURL(assetId);
        AssetLinks.TryTake(m_link, out _);
        string code = DecodedQRCode.TextOf(DecodedQRCode.QRCodeType.ASSET, assetId);
        // The program's own page has another address after each start; its code stays.
        bool isOnlyHere = CloudManager.Instance.IsOnlyHere;
        m_publishCompleteDescription.SetText(isOnlyHere
            ? $"Only this computer can import<br>your {ObjectType}, with this code:"
            : $"Other users can import your<br>{ObjectType} with this web-link:");
        m_copied = isOnlyHere ? code : m_link;
        m_linkField.SetTextString(isOnlyHere ? code : m_link[(m_link.IndexOf("://", StringComparison.Ordinal) + 3)..]);
        m_linkField.SetInteractionEnabled(false);
        m_codeNote.SetText(isOnlyHere ? "To share it, go online<br>and publish it there." : $"Or with this code:<br>{code}");
        m_code.Show(code);
        ShowPage(m_publishCompletePage);
        GameManager.Instance.Analytics_SendCustomEvent("export_brl", new Dictionary<string, object>());
    }

    internal void ShowFailure(Publication publication, string why)
    {
        if (publication != m_publication)
            return;
        m_publication = null;
        // The gathered preview and data are kept, so "Back" and "Publish" can try again with a new
        // Publication.
        DisplayError(why, canGoBack: true);
    }

    /// <summary>Asks for a login, as the last one has ended meanwhile.</summary>
    internal void ShowLoginRequired()
    {
        // Stops the upload first, so that no late answer replaces this notice.
        StopPublication();
        m_currentState = ExportState.ERROR;
        m_titleText.SetText("Login required");
        ShowPage(m_errorPage);
        ShowNotice(isError: false, canGoBack: false);
        m_message.Show("You are not logged in. Please log in @<br>Control panel - Settings - Account", Icons.Account, "Open account", () =>
        {
            // Closes this window before the menu opens. The thing has to be exported anew after
            // the login, as closing drops what was gathered.
            DismissButtonPressed();
            MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
            UIManager.Instance.GetMainMenu()?.OpenAccount();
        });
    }

    private void DisplayError(string message, bool canGoBack = false)
    {
        // By default there is no way back: errors while gathering leave nothing complete to
        // publish. Only a failed upload allows it.
        m_currentState = ExportState.ERROR;
        m_titleText.SetText("Error");
        m_errorText.SetText(message);
        ShowPage(m_errorPage);
        ShowNotice(isError: true, canGoBack);
    }

    private void ShowNotice(bool isError, bool canGoBack)
    {
        m_message.SceneObject.SetActive(!isError);
        m_errorPlate.SetActive(isError);
        m_backButton.SetActive(canGoBack);
    }

    private void Publish()
    {
        // Neither can be null here, since PublishButtonPressed comes this far only after
        // FinishPreparation returned true.
        var publication = new Publication(this, m_titleInput.GetTextString().Trim(), m_descriptionInput.GetTextString().Trim(), m_previewToPublish!,
            m_datasaveToPublish!);
        // Must be set before ShowProgress and Start. Start can fail at once, and ShowFailure would
        // ignore a publication that is not yet the current one.
        m_publication = publication;
        m_currentState = ExportState.UPLOADING;
        ShowPage(m_uploadingPage);
        ShowProgress(publication, "Processing...", 0);
        publication.Start();
    }

    private void StopPressed()
    {
        StopPublication();
        // The form returns with its texts and the gathered data, ready to publish again.
        ShowForm();
    }

    private void StopPublication()
    {
        // Stop makes the publication ignore later answers, and null makes the window ignore it
        // too.
        m_publication?.Stop();
        m_publication = null;
    }

    private void CopyPressed()
    {
        World.Text.Clipboard.Text = m_copied;
        FloatingTextManager.Instance.Display("Copied", m_linkField.Transform.Position);
    }

    private void ShowPage(SceneObject page)
    {
        // Works for the pages given here: the case and its three pages are hidden for the notice,
        // and otherwise one of the three is shown.
        m_errorPage.SetActive(page == m_errorPage);
        m_thingContent.SetActive(page != m_errorPage);
        m_defaultPage.SetActive(page == m_defaultPage);
        m_uploadingPage.SetActive(page == m_uploadingPage);
        m_publishCompletePage.SetActive(page == m_publishCompletePage);
    }
}
