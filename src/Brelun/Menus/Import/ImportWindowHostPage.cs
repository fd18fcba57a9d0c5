/*
 * Base for grid pages that show a pressed card's import in a window placed beside the menu.
 * ShowInImportWindow asks UIManager to attach the window, OnImportWindowAttached stores it, and
 * OnImportWindowDetached clears it together with the mark on the card. When the page is disabled,
 * it either leaves the window attached or detaches it, and it may remember the import so that
 * OnEnabled can attach it again.
 */
namespace Brelun.Menus;

/// <summary>A page whose cards open the import window beside the menu.</summary>
public abstract class ImportWindowHostPage : UIPage3D, I_ImportWindowReceiver
{
    private const float k_breadcrumbSpeed = 1, k_breadcrumbScale = 1.25f;

    private ImportWindow? m_attachedImportWindow;
    private ImportPreviewCard? m_shownCard;
    private Transform? m_detailsAttachmentTransform;

    /// <summary>The item that was shown when a question covered the menu, until that is answered.</summary>
    private BrelunImport? m_coveredImport;

    /// <summary>The page gives way to the window with its menu, and shows the same again after it.</summary>
    protected bool GivesWay { get; private set; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (m_coveredImport is not { } import)
            return;
        // Cleared before attaching, so the same import is not brought back a second time.
        m_coveredImport = null;
        UIManager.Instance.AttachImportWindowTo(this, import);
    }

    protected override void OnDisabled()
    {
        // A window that stands alone outlives this page, so neither the covered import nor the
        // attachment is touched below.
        GivesWay = m_attachedImportWindow.OrNull() is { IsAlone: true };
        if (GivesWay)
            return;
        bool isCovered = UIManager.Instance.OrNull()?.GetMainMenu() is { } menu
            && PlayerManager.Instance.OrNull()?.m_localPlayer.OrNull()?.IsCovered(menu.SceneObject) == true;
        // Read before the detach, since OnImportWindowDetached clears the window it is read from.
        // If the menu is not covered, null is stored and the next OnEnabled opens nothing.
        m_coveredImport = isCovered ? m_attachedImportWindow.OrNull()?.Shown : null;
        DetachImportWindow();
    }

    /// <summary>
    /// The place is made on first request and kept, so later calls return the same transform.
    /// </summary>
    public Transform GetAttachmentTransform() => m_detailsAttachmentTransform ??= ImportWindow.AddPlaceBeside(SceneObject.GetAbove<UIWindowBody>()!);

    public void OnImportWindowAttached(SceneObject theWindow) => m_attachedImportWindow = theWindow.Get<ImportWindow>();

    public void OnImportWindowDetached()
    {
        m_attachedImportWindow = null;
        m_shownCard.OrNull()?.SetIsShownInWindow(false);
        m_shownCard = null;
    }

    public void OnImportWindowCloseRequest()
    {
        if (!m_attachedImportWindow.IsAlive())
            Log.Error("got close request but i didn't have an import window!");
        DetachImportWindow();
    }

    protected void DetachImportWindow()
    {
        if (m_attachedImportWindow.IsAlive())
            UIManager.Instance.OrNull()?.DetachImportWindowFrom(this);
    }

    protected void ShowInImportWindow(I_GridDisplayItem item)
    {
        if (item is not ImportPreviewCard card)
        {
            Log.Error("A grid item was pressed but it's not an ImportPreviewCard!");
            return;
        }
        // Cards without an import, or with empty data, are passed over silently.
        if (card.Import is not { data.Length: > 0 } import)
            return;
        UIManager.Instance.AttachImportWindowTo(this, import);
        // The field is filled through OnImportWindowAttached, so an empty one here means no window
        // came and the card must not be marked.
        if (m_attachedImportWindow.OrNull() is not { } window)
            return;
        // The old card is unmarked before the new one is marked. In this order, pressing the same
        // card twice still leaves it marked.
        m_shownCard.OrNull()?.SetIsShownInWindow(false);
        m_shownCard = card;
        card.SetIsShownInWindow(true);
        FloatingTextManager.Instance.ShowBreadcrumb(card.Transform.Position, window.GetPreviewWorldPosition(), k_breadcrumbSpeed, k_breadcrumbScale);
    }
}
