using Platform.Text;

namespace Brelun.Menus;

/// <summary>The windows of which there is one for all. Others ask <see cref="UIManager"/> for them.</summary>
public sealed class CommonWindows : Singleton<CommonWindows>
{
    private AssetExportWindow? m_exportWindowInstance;
    private ImportWindow? m_importWindowInstance;

    internal MainMenuWindow? MainMenu { get; private set; }
    internal AssetExportWindow? ExportWindow => m_exportWindowInstance.OrNull();
    internal ImportWindow? ImportWindow => m_importWindowInstance.OrNull();

    protected override void OnCreated()
    {
        UIManager ui = UIManager.Instance;
        MainMenu = ui.Make<MainMenuWindow>(ui.m_mainMenuPrefab);
        MainMenu.OrNull()?.SetActive(false);
        ui.MainMenu = MainMenu.OrNull()?.SceneObject;
        m_exportWindowInstance = ui.Make<AssetExportWindow>(ui.m_exportWindowPrefab);
        ExportWindow?.SceneObject.SetActive(false);
        m_importWindowInstance = ui.Make<ImportWindow>(ui.m_sketchfabImportWindow);
        ImportWindow?.SceneObject.SetActive(false);
    }

    /// <summary>Shows the address of a web page that no browser has opened. The question stays until it was read, or copied.</summary>
    [Notice]
    private void OnPageNotOpened(string address) => PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog(
        "No browser opened", $"You can type its address<br>into one yourself:<br>{address.AsLetters()}", "Copy", "Close", null, null,
        () => World.Text.Clipboard.Text = address, static () => { });
}
