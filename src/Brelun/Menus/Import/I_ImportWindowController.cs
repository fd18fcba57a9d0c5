namespace Brelun.Menus;

/// <summary>Decides where a free asset window stands and when it goes.</summary>
public interface I_ImportWindowController
{
    void InitializeWith(QRCodeImportWindow window, RemoteAssetDetails details);
    void OnBeforeDisplay();
    void OnPreviewLoaded();
    void OnUpdate();
    void OnBeforeDestroy();
}
