using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Shows a published asset where it was found.</summary>
[Pending]
public sealed class QRCodeImportWindow : UIWindow3D
{
    public void InitializeWith(I_ImportWindowController myController, RemoteAssetDetails assetDetails) { }
    public void DisplayInfo() { }
}
