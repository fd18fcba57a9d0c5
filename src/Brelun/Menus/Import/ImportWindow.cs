using static Brelun.Core.BrelunImport;

namespace Brelun.Menus;

/// <summary>
/// Shows one importable item beside the page that lists it, and lets the user pull it into the room. What is particular
/// to a kind of things is in its content.
/// </summary>
public sealed partial class ImportWindow : UIAttachment
{
    [Authored] public ImportWindowImageContent m_imageContent = null!;
    [Authored] public ImportWindowSketchfabContent m_sketchfabContent = null!;
    [Authored] public ImportWindowYoutubeContent m_youtubeContent = null!;
    [Authored] public ImportWindowBrelunContent m_brelunContent = null!;
    [Authored] public UIText3D m_windowTitleText = null!;

    public I_ImportWindowReceiver? m_attachedToReceiver;

    private I_ImportWindowContent? m_mainPage;
    private BrelunImport? m_shown;

    internal BrelunImport? Shown => m_shown;

    private I_ImportWindowContent[] Contents => [m_imageContent, m_sketchfabContent, m_youtubeContent, m_brelunContent];

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (I_ImportWindowContent content in Contents)
            content.InitializeWith(this);
        HideAllContentPages();
        HideMessages();
    }

    protected override void OnDisabled()
    {
        m_attachedToReceiver.OrNull()?.OnImportWindowCloseRequest();
        LeaveContent();
        GiveMenuBack();
    }

    protected override void OnDestroyed()
    {
        m_attachedToReceiver.OrNull()?.OnImportWindowCloseRequest();
        m_mainPage = null;
        base.OnDestroyed();
    }

    [Agreed]
    public I_ImportWindowReceiver? GetWindowReceiverAttachedTo() => m_attachedToReceiver;

    public void AttachToWindowReceiver(I_ImportWindowReceiver aReceiver)
    {
        m_attachedToReceiver = aReceiver;
        ResetAttachment();
        SetAttachmentTransform(aReceiver.GetAttachmentTransform());
        aReceiver.OnImportWindowAttached(SceneObject);
        SceneObject.SetActive(true);
        StandClear();
    }

    public void DetachFromWindowReceiver()
    {
        ResetAttachment();
        I_ImportWindowReceiver? receiver = m_attachedToReceiver;
        // Forgotten first, so that hiding asks nobody to close.
        m_attachedToReceiver = null;
        receiver.OrNull()?.OnImportWindowDetached();
        SceneObject.SetActive(false);
    }

    public void DisplayImport(BrelunImport importToDisplay)
    {
        LeaveContent();
        m_shown = importToDisplay;
        if (ContentFor(importToDisplay.type) is not { } content)
        {
            DisplayMessage("Error", "Invalid import type");
            return;
        }
        m_mainPage = content;
        HideAllContentPages();
        m_windowTitleText.SetText(content.GetTitle());
        content.DisplayImport(importToDisplay);
    }

    /// <summary>Lets a hand take what is shown as soon as that is possible, while its button is held.</summary>
    internal void PullOut(BPNode hand) => (m_mainPage as ImportWindowDeployableContent)?.PullOut(hand);

    /// <summary>Shows the content. To be called by the one in charge only.</summary>
    public void ShowMainContent(I_ImportWindowContent content)
    {
        if (content != m_mainPage)
        {
            Log.Error("Attempt to show incorrect content");
            return;
        }
        HideMessages();
        content.SetActive(true);
    }

    /// <summary>Whether the window still shows this content. Asked before late answers count.</summary>
    public bool IsWindowActiveAndShowing(I_ImportWindowContent content) => content == m_mainPage && SceneObject.IsActive;

    public void HideAllContentPages()
    {
        foreach (I_ImportWindowContent content in Contents)
            content.SetActive(false);
    }

    public void DismissButtonPressed() => m_attachedToReceiver.OrNull()?.OnImportWindowCloseRequest();

    public Vector3 GetPreviewWorldPosition()
    {
        if (m_mainPage.IsAlive())
            return m_mainPage.GetPreviewWorldPosition();
        Log.Warning("can't give preview world position");
        return Transform.Position;
    }

    private I_ImportWindowContent? ContentFor(ImportType type) => type switch
    {
        ImportType.IMAGE => m_imageContent,
        ImportType.SKETCHFAB => m_sketchfabContent,
        ImportType.YOUTUBE => m_youtubeContent,
        ImportType.BRELUN_ASSET => m_brelunContent,
        _ => null,
    };

    private void LeaveContent()
    {
        I_ImportWindowContent? left = m_mainPage;
        m_mainPage = null;
        left?.OnMainWindowDisabled();
    }
}
