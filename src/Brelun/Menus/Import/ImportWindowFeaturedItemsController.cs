using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Keeps a found thing on its place on the page of featured ones.</summary>
public sealed class ImportWindowFeaturedItemsController(MainMenuFeaturedItemsPage page, Transform targetTransform) : I_ImportWindowController
{
    private QRCodeImportWindow? m_importWindow;
    private RemoteAssetDetails? m_remoteAsset;

    public string? GetAssetId() => m_remoteAsset?.assetId;
    public void Dismiss() => m_importWindow.OrNull()?.DismissWindow();

    public void InitializeWith(QRCodeImportWindow window, RemoteAssetDetails details)
    {
        (m_importWindow, m_remoteAsset) = (window, details);
        window.DisableRigidBody();
    }

    public void OnBeforeDisplay() { }
    public void OnPreviewLoaded() => m_importWindow!.ExpandView();
    public void OnUpdate() => m_importWindow!.UpdateTargetTransform(targetTransform.Position, targetTransform.Rotation);
    public void OnBeforeDestroy() => page.OrNull()?.ItemDisplayedIsDismissing(this);
}
