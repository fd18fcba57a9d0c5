using Brelun.Menus;

namespace Brelun.UI;

/// <summary>The windows of which there is one for all.</summary>
public sealed partial class UIManager
{
    public Template? m_mainMenuPrefab;

    /// <summary>The first window of a run; without one the main menu comes at once.</summary>
    public Template? m_startupPlacementPrefab;

    /// <summary>An asset window that stands free in the room.</summary>
    [Authored] public Template m_assetImportWindowPrefab = QRCodeImportWindow.Template;

    public Template? m_exportWindowPrefab;
    [Authored] public Template m_sketchfabImportWindow = ImportWindow.Template;

    public MainMenuWindow? m_mainMenuInstance;

    private AssetExportWindow? m_exportWindowInstance;
    private ImportWindow? m_importWindowInstance;

    public bool HasExportWindow => m_exportWindowInstance.IsAlive();

    public MainMenuWindow? GetMainMenu() => m_mainMenuInstance.OrNull();

    /// <summary>The window stands at its receiver and shows an item. It serves one receiver at a time.</summary>
    public void AttachImportWindowTo(I_ImportWindowReceiver? aReceiver, BrelunImport importToDisplay)
    {
        if (!aReceiver.IsAlive())
        {
            Log.Error("attempt to attach the import window to a null receiver");
            return;
        }
        if (m_importWindowInstance.OrNull() is not { } window)
            return;
        if (window.m_attachedToReceiver != aReceiver)
            window.AttachToWindowReceiver(aReceiver);
        window.DisplayImport(importToDisplay);
    }

    public void DetachImportWindowFrom(I_ImportWindowReceiver aReceiver)
    {
        if (m_importWindowInstance.OrNull() is { } window && window.m_attachedToReceiver == aReceiver)
            window.DetachFromWindowReceiver();
        else
            Log.Error($"the import window wasn't attached to {aReceiver}");
    }

    /// <summary>What it shows follows a hand that pulls at its card in a list.</summary>
    internal void PullOutOfImportWindow(BPNode hand) => m_importWindowInstance.OrNull()?.PullOut(hand);

    /// <summary>Its controller decides when it goes.</summary>
    public SceneObject InstantiateImportAssetWindow(I_ImportWindowController windowController, RemoteAssetDetails details, Vector3 worldPosition,
        Quaternion worldRotation)
    {
        SceneObject sceneObject = MakeElement(m_assetImportWindowPrefab);
        sceneObject.Name = "import Window";
        QRCodeImportWindow window = sceneObject.Get<QRCodeImportWindow>()!;
        window.InitializeWith(windowController, details);
        sceneObject.Transform.SetPose(worldPosition, worldRotation);
        window.DisplayInfo();
        return sceneObject;
    }

    public void DisplayExportWindow(SceneObject liveObject) => ShowExport(window => window.ExportLiveObject(liveObject));

    public void DisplayQRCodeExportWindow(InventoryStorage storage, string bagId, string slotId) =>
        ShowExport(window => window.ExportFromSave(storage, bagId, slotId));

    private void ShowExport(Action<AssetExportWindow> prepare)
    {
        if (m_exportWindowInstance.OrNull() is not { } window)
            return;
        if (window.GetActive())
            window.DismissButtonPressed();
        if (PlayerManager.Instance.OrNull()?.m_localPlayer.OrNull() is not { } player)
            return;
        prepare(window);
        player.ShowModalUI(window.SceneObject, null, autoRotation: true, fastTracking: false, keepInView: false);
    }

    private void MakeMainMenu()
    {
        m_mainMenuInstance = Make<MainMenuWindow>(m_mainMenuPrefab);
        m_mainMenuInstance.OrNull()?.SetActive(false);
    }

    private void MakeWindows()
    {
        m_exportWindowInstance = Make<AssetExportWindow>(m_exportWindowPrefab);
        m_exportWindowInstance.OrNull()?.SceneObject.SetActive(false);
        m_importWindowInstance = Make<ImportWindow>(m_sketchfabImportWindow);
        m_importWindowInstance.OrNull()?.SceneObject.SetActive(false);
    }

    /// <summary>Windows without a template are left out.</summary>
    private T? Make<T>(Template? template) where T : Component => template is null ? null : MakeElement(template).Get<T>();

    /// <summary>Hangs in the container of the interface, and so has its scale.</summary>
    internal SceneObject MakeElement(Template template)
    {
        SceneObject made = World.Instantiate(template);
        ParentUIElementToUIContainer(made.Transform);
        return made;
    }

    /// <summary>For panels of editors, hidden until they are shown: made at the start, they would hold it up.</summary>
    internal void MakeOnDemand<T>(ref T panel, Template template, Action<T> prepare) where T : Component
    {
        if (panel.IsAlive())
            return;
        panel = MakeElement(template).Get<T>()!;
        prepare(panel);
        panel.SceneObject.SetActive(false);
    }
}
