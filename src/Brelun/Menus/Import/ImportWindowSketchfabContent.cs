/*
 * Fetches a Sketchfab model's details, shows them and readies the model for placing. DisplayImport
 * checks login, connection and type, then requests the details; ModelDetailsRetrieved checks the
 * answer and calls Show. Show fills the texts and goes on through ShowLicence and FindSize to
 * ShowSize, the one step that lets the model be taken. Answers can arrive late, so callbacks
 * compare against m_currentModelId or m_currentModelInfo, which Reset clears. PreparePlacement
 * captures the choices and returns the placing action.
 */
using System.Globalization;
using Brelun.Content;
using Brelun.Content.Cloud;
using Brelun.Sketchfab;
using Platform.Text;

namespace Brelun.Menus;

/// <summary>Shows models of the public library.</summary>
public sealed partial class ImportWindowSketchfabContent : ImportWindowDeployableContent, I_SketchfabModelInfoCallback
{
    private const int k_longestName = 38, k_longestDescription = 160;
    private const int k_megabytesForWarning = 50, k_thousandTrianglesForWarning = 100;
    private const float k_untilLogin = 0.1f;

    /// <summary>
    /// The position in this list is cast to CollisionMode when placing, so the order must match
    /// that enum.
    /// </summary>
    private static readonly string[] s_colliders = ["None", "Box", "Ball", "Aprox", "Exact"];

    [Authored] public UIText3D m_modelNameText = null!, m_authorText = null!, m_descriptionText = null!, m_trianglesText = null!,
        m_fileSizeText = null!, m_licenseText = null!;
    [Authored] public UIToggle3D m_animatedToggle = null!;
    [Authored] public UIButton3D m_licenseButton = null!;
    [Authored] public SceneObject m_warningsPopup = null!, m_lightNote = null!;
    [Authored] public UIButton3D m_colliderPopupButton = null!;
    [Authored] public UIToggleGroup m_colliderToggleGroup = null!;

    private string m_currentModelId = "";
    /// <summary>
    /// Null from Reset until the details have arrived, while m_currentModelId is already set during
    /// the request.
    /// </summary>
    private SketchfabModel? m_currentModelInfo;

    protected override bool HasContent => m_currentModelId.Length > 0;
    protected override string? AnalyticsEvent => "import_sk";

    /// <summary>
    /// False while the details are missing and for restricted models, which ask for confirmation
    /// first.
    /// </summary>
    protected override bool ComesAtOnce => m_currentModelInfo is { restricted: false };

    /// <summary>Whether the model is still shown that was asked about.</summary>
    private bool IsShowingModel => m_myWindow.IsWindowActiveAndShowing(this) && m_currentModelInfo is not null;

    public override string GetTitle() => "Sketchfab Import";
    public override void ConfirmPressed() => m_myWindow.ShowMainContent(this);
    public override void CancelPressed() => m_myWindow.DisplayMessage("", "Restricted content");

    public override void InitializeWith(ImportWindow window)
    {
        base.InitializeWith(window);
        InitializeOnDemand();
    }

    public override void DisplayImport(BrelunImport anImport)
    {
        // Drops a waiting retry first, so that a new call does not leave two of them running.
        Cancel(DisplayAgain);
        if (SketchfabManager.Instance.IsLoggingIn)
        {
            m_myWindow.DisplayMessage("", "Requesting...");
            // Login is polled: DisplayAgain calls this method again, which waits once more for as
            // long as the login is under way.
            After(k_untilLogin, DisplayAgain);
        }
        else if (!SketchfabManager.Instance.IsLoggedIn())
            m_myWindow.DisplayMessage("Login required", "Login to Sketchfab @<br><br>Settings - Account - Sketchfab", TooltipID.SKETCHFAB_LOGIN);
        else if (!CloudManager.Instance.HasInternetConnection())
            m_myWindow.DisplayFailure("Error", "No internet");
        else if (anImport.type != BrelunImport.ImportType.SKETCHFAB)
            m_myWindow.DisplayMessage("Internal Error", "Invalid import type");
        else
        {
            // Comes before the id is stored, since Reset empties it and releases the former model.
            Reset(stopsDrag: true);
            m_myWindow.DisplayMessage("", "Requesting...");
            m_currentModelId = anImport.data;
            SketchfabManager.Instance.FetchModelDetails(m_currentModelId, this);
        }
    }

    private void DisplayAgain()
    {
        // The window may have closed or moved on during the wait. The import is read afresh from
        // the window, so it is the one shown now.
        if (m_myWindow.IsWindowActiveAndShowing(this))
            DisplayImport(m_myWindow.Shown!);
    }

    public void ColliderToggleChanged()
    {
        if (m_colliderToggleGroup.GetActiveToggleIndex() is var index && index < s_colliders.Length)
            m_colliderPopupButton.SetButtonText(s_colliders[index]);
    }

    void I_SketchfabModelInfoCallback.ModelDetailsRetrieved(SketchfabModel? aModel, int responseCode)
    {
        // An empty id means Reset ran after the request, so the answer is no longer wanted.
        if (!m_myWindow.IsWindowActiveAndShowing(this) || m_currentModelId.Length == 0)
            return;
        bool isLimited = responseCode == 429;
        // Code 429 is let through if a model came with it; the details are then shown with a note
        // about the licence. A 429 without a model ends here as "Download limit reached", and code
        // 0 as "No internet".
        if (responseCode != 200 && !(isLimited && aModel is not null))
        {
            m_myWindow.DisplayFailure(responseCode == 0 ? "Error" : "Sketchfab error",
                responseCode == 0 ? "No internet" : isLimited ? "Download limit reached" : $"Code: {responseCode}");
            return;
        }
        // Catches an answer for an earlier model that arrives after another was asked for, and
        // also a missing model.
        if (aModel?.uid != m_currentModelId)
        {
            Log.Warning("details of another model than the one shown");
            return;
        }
        if (isLimited)
            FloatingTextManager.Instance.Display("Sketchfab error:<br>Model license not found", m_licenseButton.Transform.Position);
        // Shown before Show runs, because Show can put up an error message that has to come after
        // the main content.
        m_myWindow.ShowMainContent(this);
        Show(aModel);
        // The question comes last, when the content is filled, so ConfirmPressed merely has to
        // show the main content again.
        if (aModel.restricted && IsShowingModel)
            m_myWindow.SetToConfirmMode("Restricted content", "This model contains adult material<br><br>Would you like to proceed?");
    }

    protected override void Reset(bool stopsDrag)
    {
        base.Reset(stopsDrag);
        m_currentModelId = "";
        // Matches the MarkAsInUse call in Show; it must run before the reference is dropped.
        m_currentModelInfo?.MarkAsNotInUse();
        m_currentModelInfo = null;
    }

    protected override Action PreparePlacement()
    {
        // These locals hold the choices for the returned action, since Reset may have emptied
        // m_currentModelId before it runs.
        string id = m_currentModelId;
        bool isAnimated = m_animatedToggle.IsToggled();
        var collision = (BrelunModel.CollisionMode)m_colliderToggleGroup.GetActiveToggleIndex();
        return () => Place<SketchfabNetworkObject>(InternalItems.SketchfabObject, facesBack: true, model =>
        {
            model.InitializeWith(id);
            model.LocalPlayAnimation(isAnimated);
            model.LocalSetCollisionMode(collision);
            // Remembers where the model was placed, since its real size is known only when
            // FirstShown is called.
            Vector3 wanted = model.Transform.Position;
            // It is larger than its picture was.
            model.FirstShown = size =>
            {
                // The model is put down first and measured afterwards, so the window is moved
                // beside the place where the model ended up.
                PuttingDown.PutNear(model.Get<Interactible>()!, size, wanted);
                Bounds box = GameUtils.GetBounds(model.Transform, useOnlyRenderables: true);
                m_myWindow.StandBeside(box);
                m_myWindow.LeaveInSight(box);
            };
        });
    }

    private void Show(SketchfabModel model)
    {
        // Set before ShowPicture is called, which ignores a model that is not the current one.
        m_currentModelInfo = model;
        model.MarkAsInUse();
        // Stays off until ShowSize, so a model that cannot be downloaded, has no faces or has no
        // known size cannot be taken.
        SetCanBeTaken(false);
        // The title from the import is preferred; the model's own name is used if that is empty.
        m_modelNameText.SetPlainText(GameUtils.Shorten(m_myWindow.Shown is { title.Length: > 0 } card ? card.title : model.name ?? "", k_longestName));
        m_authorText.SetPlainText(model.author ?? "");
        // Whole thousands, rounded down: 12999 faces read "12K" and 999 read "0K".
        m_trianglesText.SetText($"Polys: {model.faceCount / 1000}K");
        // Animated models start with the animation switched on; for others the toggle is off and
        // hidden.
        m_animatedToggle.SetToggleVisual(model.hasAnimation);
        m_animatedToggle.SetActive(model.hasAnimation);
        string description = SketchfabManager.SplitPeriodsAsNewLines(model.description.TrimEnd('.', ' ', '\n')).TrimEnd();
        // Longer texts are cut to 160 characters before the three dots are added.
        m_descriptionText.SetPlainText(description.Length == 0 ? "No description provided."
            : description.Length > k_longestDescription ? description[..k_longestDescription] + "..." : description);
        // It can be pulled without a picture of its own, which may come late or never.
        ShowPicture(model);
        // ShowPicture is called a second time once the preview is there, and replaces the
        // thumbnail.
        model.FetchPreview(ShowPicture);
        m_colliderToggleGroup.ForceInitialize();
        m_colliderToggleGroup.SetToggleVisualByIndex((int)BrelunModel.CollisionMode.BasicBox);
        ColliderToggleChanged();
        m_warningsPopup.SetActive(false);
        m_lightNote.SetActive(false);
        m_fileSizeText.SetText("");
        m_licenseButton.SetActive(model.downloadable);
        // The first obstacle found ends the chain: not downloadable, no usable licence state, or
        // no faces. Without one, FindSize goes on.
        if (!model.downloadable)
            m_hintText.SetText("This model is not downloadable.");
        else if (!ShowLicence(model))
            m_myWindow.DisplayMessage("Error", "Unknown Sketchfab error");
        else if (model.faceCount == 0)
            m_hintText.SetText("This model is not supported.");
        else
            FindSize(model);
    }

    private bool ShowLicence(SketchfabModel model)
    {
        // A missing licence still returns a text, so the model can go on to FindSize. A licence
        // with a full name gives its label and requirements. One without it is taken as the user's
        // own model if there are vertices; with none the result is null, and Show reports an
        // error.
        string? text = model.licenseJson is not { Exists: true } licence ? "Sketchfab error: License retrieval failed"
            : licence["fullName"].Exists ? $"{licence["label"].Text}\n\n{SketchfabManager.SplitPeriodsAsNewLines(licence["requirements"].Text)}"
            : model.vertexCount != 0 ? "Personal\nYou own this model"
            : null;
        m_licenseText.SetPlainText(text ?? "");
        m_licenseButton.SetButtonText(model.licenseJson?["label"].Text?.AsLetters() ?? "Licence");
        return text is not null;
    }

    private void FindSize(SketchfabModel model)
    {
        // A known size is shown at once. A download address without a size counts as invalid, and
        // with neither the address is requested and the size shown when it comes.
        if (model.archiveSize > 0)
            ShowSize();
        else if (model.HasDownloadURL())
            m_myWindow.DisplayMessage("Sketchfab error", "Invalid model info");
        else
        {
            m_fileSizeText.SetText("Size: -");
            // Both outcomes pass through OnSize, so neither a late success nor a late error
            // touches the window of another model.
            model.FetchDownloadURL(() => OnSize(model, ShowSize), code => OnSize(model, () => m_hintText.SetText(code switch
            {
                0 => "Error: No internet?",
                429 => "Error:<br>Sketchfab download limit reached",
                404 => "Error:<br>Model not found",
                _ => $"Sketchfab error code: {code}",
            })));
        }
    }

    private void OnSize(SketchfabModel model, Action show)
    {
        if (IsShowingModel && m_currentModelInfo == model)
            show();
    }

    /// <summary>
    /// Relies on m_currentModelInfo being set: Show sets it before FindSize, and OnSize checks it.
    /// </summary>
    private void ShowSize()
    {
        SketchfabModel model = m_currentModelInfo!;
        const int megabyte = 1048576;
        m_fileSizeText.SetText(string.Create(CultureInfo.InvariantCulture, $"Size: {(float)model.archiveSize / megabyte:0.##} MB"));
        // Both divisions drop the remainder, so the warning begins at 51 full megabytes or 101000
        // faces; 50.9 MB and 100999 faces still count as light.
        bool isLarge = model.archiveSize / megabyte > k_megabytesForWarning || model.faceCount / 1000 > k_thousandTrianglesForWarning;
        m_warningsPopup.SetActive(isLarge);
        m_lightNote.SetActive(!isLarge);
        SetCanBeTaken(true);
    }

    private void ShowPicture(SketchfabModel model)
    {
        // The preview may arrive after this content was destroyed or another model was chosen.
        if (!this.IsAlive() || model != m_currentModelInfo)
            return;
        // The thumbnail stands in as long as there is no preview.
        Texture picture = model._preview ?? model._thumbnail;
        m_previewModel.m_face.Material!.Texture = picture;
        m_previewModel.Fit((float)picture.Width / picture.Height);
    }
}
