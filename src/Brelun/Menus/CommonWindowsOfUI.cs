/*
 * Gives UIManager the calls by which other code reaches the windows that CommonWindows holds. The
 * windows are looked up anew at each use, and a missing one makes the showing calls return without
 * effect. The import window belongs to one receiver at a time, which has to detach it again, while
 * both export calls go through Show, which puts the window before the local player.
 * InstantiateImportAssetWindow stands apart: it makes a new window on each call and leaves it to
 * the caller.
 */
namespace Brelun.Menus;

public static class CommonWindowsOfUI
{
    private static ImportWindow? ImportWindow => CommonWindows.Instance.OrNull()?.ImportWindow;
    private static AssetExportWindow? ExportWindow => CommonWindows.Instance.OrNull()?.ExportWindow;

    extension(UIManager ui)
    {
        public MainMenuWindow? m_mainMenuInstance => CommonWindows.Instance.OrNull()?.MainMenu;

        // Puts the window itself through OrNull too; m_mainMenuInstance does so only for the
        // singleton that holds it.
        public MainMenuWindow? GetMainMenu() => ui.m_mainMenuInstance.OrNull();

        public bool HasExportWindow => ExportWindow is not null;

        /// <summary>Puts the import window beside its receiver and lets it show an item. It serves one receiver at a time.</summary>
        public void AttachImportWindowTo(I_ImportWindowReceiver? aReceiver, BrelunImport importToDisplay)
        {
            if (!aReceiver.IsAlive())
            {
                Log.Error("attempt to attach the import window to a null receiver");
                return;
            }
            if (ImportWindow is not { } window)
                return;
            // A receiver that shows one item after another stays attached, and only the item
            // changes. Another receiver takes the window over without the former one having to
            // detach first.
            if (window.m_attachedToReceiver != aReceiver)
                window.AttachToWindowReceiver(aReceiver);
            window.DisplayImport(importToDisplay);
        }

        public void DetachImportWindowFrom(I_ImportWindowReceiver aReceiver)
        {
            // Only the present receiver can detach the window. If A had it and B took it over, a
            // late call from A is logged and B keeps the window.
            if (ImportWindow is { } window && window.m_attachedToReceiver == aReceiver)
                window.DetachFromWindowReceiver();
            else
                Log.Error($"the import window wasn't attached to {aReceiver}");
        }

        /// <summary>Lets what the import window shows follow a hand that pulls at its card in a list.</summary>
        internal void PullOutOfImportWindow(BPNode hand) => ImportWindow?.PullOut(hand);

        /// <summary>Opens a window for a published thing. Its controller decides when it goes.</summary>
        public SceneObject InstantiateImportAssetWindow(I_ImportWindowController windowController, RemoteAssetDetails details, Vector3 worldPosition,
            Quaternion worldRotation)
        {
            SceneObject sceneObject = ui.MakeElement(ui.m_assetImportWindowPrefab);
            sceneObject.Name = "import Window";
            QRCodeImportWindow window = sceneObject.Get<QRCodeImportWindow>()!;
            window.InitializeWith(windowController, details);
            sceneObject.Transform.SetPose(worldPosition, worldRotation);
            // Needs InitializeWith before it, as the call itself carries nothing to show.
            window.DisplayInfo();
            return sceneObject;
        }

        public void DisplayExportWindow(SceneObject liveObject) => Show(window => window.ExportLiveObject(liveObject));

        public void DisplayQRCodeExportWindow(InventoryStorage storage, string bagId, string slotId) =>
            Show(window => window.ExportFromSave(storage, bagId, slotId));
    }

    private static void Show(Action<AssetExportWindow> prepare)
    {
        if (ExportWindow is not { } window)
            return;
        // An export still open is dismissed as if by its button. This has to happen before
        // prepare, or it would dismiss the new export instead.
        if (window.GetActive())
            window.DismissButtonPressed();
        // Without a local player nothing is prepared, but an open export has been dismissed by
        // then.
        if (PlayerManager.Instance.OrNull()?.m_localPlayer.OrNull() is not { } player)
            return;
        prepare(window);
        player.ShowModalUI(window.SceneObject, null, autoRotation: true, fastTracking: false, keepInView: false);
    }
}
