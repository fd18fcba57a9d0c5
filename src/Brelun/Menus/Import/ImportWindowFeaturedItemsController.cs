/*
 * Keeps an import window at a target transform and ties it to a featured page. OnUpdate passes the
 * target's position and rotation to the window, and OnBeforeDestroy tells the page that the item
 * is going. SetTargetTransform must come before the first OnUpdate, and InitializeWith before
 * OnPreviewLoaded, because these use the fields without a null check.
 */
namespace Brelun.Menus;

/// <summary>Keeps a found thing on its place on the page of featured ones.</summary>
public sealed class ImportWindowFeaturedItemsController : I_ImportWindowController
{
    private MainMenuFeaturedItemsPage? m_page;
    private Transform? m_targetTransform;
    private QRCodeImportWindow? m_importWindow;
    private RemoteAssetDetails? m_remoteAsset;

    public void SetFeaturedPage(MainMenuFeaturedItemsPage page) => m_page = page;
    public void SetTargetTransform(Transform target) => m_targetTransform = target;
    public string? GetAssetId() => m_remoteAsset?.assetId;
    public void Dismiss() => m_importWindow.OrNull()?.DismissWindow();

    public void InitializeWith(QRCodeImportWindow window, RemoteAssetDetails details)
    {
        (m_importWindow, m_remoteAsset) = (window, details);
        window.DisableRigidBody();
    }

    public void OnBeforeDisplay() { }
    public void OnPreviewLoaded() => m_importWindow!.ExpandView();
    public void OnUpdate() => m_importWindow!.UpdateTargetTransform(m_targetTransform!.Position, m_targetTransform.Rotation);
    /// <summary>
    /// The page may already be gone here, in which case nobody needs to be told.
    /// </summary>
    public void OnBeforeDestroy() => m_page.OrNull()?.ItemDisplayedIsDismissing(this);
}
