/*
 * Builds the "Scene/Managers" template, which Product.Start instantiates after it has chosen the
 * device. World-wide setup comes first, then the components on the root, the home room, and one
 * child for each further manager. Add makes a plain child named after its type; AddShared makes
 * one that also carries a NetView with a fixed id. Where a manager needs templates or lists, they
 * are handed over in its configure action, so this is the place to change which windows and
 * services are used.
 */
using Brelun.Content;
using Brelun.Content.Cloud;
using Brelun.Keeping;
using Brelun.Menus;
using Brelun.Physics;
using Brelun.PhysicsEditor;
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;

namespace Brelun.Startup;

/// <summary>
/// Everything that stands before a room is entered. Managers that hear of players coming and going hang below the
/// root.
/// </summary>
internal static class SceneManagers
{
    // Peers find each other's scene views by these: they stay as they are.
    private const int k_netManagerView = 1;
    /// <summary>
    /// Each shared manager needs a number of its own, as the number is what tells their views
    /// apart.
    /// </summary>
    private const int k_blobExchangeView = 2;
    private const int k_physicsManagerView = 3;
    private const int k_spatialManagerView = 4;

    [Template("Scene/Managers")]
    private static void Build(BuildScope scope)
    {
        LogHistory.Begin(scope.World);
        Layers.SetUpCollisions(scope.World.Physics);
        // Hands window dragging over as a delegate through the world's service, so whoever uses
        // WindowMovers need not know InteractibleWindowDragHandle.
        scope.World.Service<WindowMovers>().AddMover = InteractibleWindowDragHandle.AddTo;
        scope.Add<DeviceManager>(devices =>
        {
            devices.m_deviceImplementations = DeviceFamilies.All;
            // An index into the list set just above. The choice has to be made before this
            // template is instantiated, as Product.Start does.
            devices.m_implementationIndex = scope.World.Service<ChosenDevice>().Index;
        });
        scope.Add<GameManager>();
        // Sits on the root beside GameManager. It uses many of the managers below through their
        // Instance, but only when a stage is ready, not while this is being built.
        scope.Add<FirstRun>();

        scope.Child(scope.Template("Scene/Home room"));

        Add<GameSettings>();
        Add<JobSystemScheduler>();
        Add<MultithreadedTaskManager>();
        Add<FileStorageManager>();
        Add<PersistenceManager>();
        Add<PersistentFileCacheManager>();
        Add<ModelLoadDirector>();
        Add<DroppedFiles>();
        Add<PermissionsManager>();
        Add<CloudManager>();
        Add<SharedFiles>();
        Add<SketchfabManager>();

        Add<NetworkComponentSpecList>(specs => specs.m_networkComponents =
        [
            typeof(PhysicsComponent), typeof(VoxelVolumeController), typeof(SpatialManager), typeof(PhysicsManager), typeof(Stage),
            typeof(PhysicMaterialComponent), typeof(PlayerBodyPartModel), typeof(TextNetworkObject), typeof(SketchfabNetworkObject),
            typeof(ImageNetworkObject), typeof(YoutubeNetworkObject),
        ]);
        Add<ItemSystemUtility>();
        Add<ItemManager>();
        Add<PlayerManager>();
        // AddShared returns the scene object, so UntoldThings lands on the same object as
        // NetManager and not on a child of its own.
        AddShared<NetManager>(k_netManagerView).Add<UntoldThings>();
        AddShared<BinaryBlobExchange>(k_blobExchangeView);
        // Persistence goes onto the manager's own object, beside its NetView.
        AddShared<PhysicsManager>(k_physicsManagerView).Add<Persistence>();
        Add<WindManager>();
        AddShared<SpatialManager>(k_spatialManagerView);

        Add<BeaconTrackerManager>();
        Add<ServiceManager>(services => services.m_serviceList =
            [VoxelEditorService.Template, GroupingService.Template, TextEditorService.Template, PhysicsEditorService.Template, ModelScanningService.Template]);

        Add<BodyPartManager>();
        Add<TextService>();
        Add<WindowThemeManager>();
        Add<UIInputManager>();
        Add<QRCodeTrackingManager>();
        Add<QRCodePublishingManager>();
        // The windows are given as templates and made when needed. FirstRun reads
        // m_startupPlacementPrefab: if it were null, the first window would be skipped and the
        // main menu would come at once.
        Add<UIManager>(ui =>
        {
            (ui.m_UIProjectionAssistantPrefab, ui.m_FixedUIProjectionAssistantPrefab) = (PlayerAssistant.Template, PlayerAssistantFixedUIPlacement.Template);
            (ui.m_mainMenuPrefab, ui.m_startupPlacementPrefab, ui.m_exportWindowPrefab) =
                (MainMenuWindow.Template, StartupPlacementWindow.Template, AssetExportWindow.Template);
            (ui.m_assetImportWindowPrefab, ui.m_sketchfabImportWindow) = (QRCodeImportWindow.Template, ImportWindow.Template);
            (ui.m_imagePreviewCard, ui.m_sketchfabPreviewCard) = (ImagePreviewCard.Template, SketchfabPreviewCard.Template);
            (ui.m_youtubePreviewCard, ui.m_brelunPreviewCard) = (YoutubePreviewCard.Template, BrelunPreviewCard.Template);
            ui.m_chuiMoveTooltipMC = "Slide<br>or press twice";
        });
        Add<CommonWindows>();
        Add<CoveredWindows>();
        Add<FloatingTextManager>();
        Add<OptionsMenuGenerator>();
        Add<EditModeBeaconContextMenuLender>();
        Add<MainMenuManager>();
        Add<ThingsFromOutdoors>();
        Add<InventoryManager>();
        Add<ScenePhotographer>();
        // FirstRun asks it for a waiting scene each time a stage is ready. It relies in turn on
        // PersistenceManager, FileStorageManager, PoolManager and FloatingTextManager from this
        // list.
        Add<KeptScenes>();
        Add<MainToyFinder>();
        // Lends the voxel previews that KeptScenes scans thumbnails with and that the cases in
        // PartsSheet show.
        Add<PoolManager>();
        Add<DebugDrawUtility>();

        // The child's name is the plain type name, so renaming a class also renames its object in
        // the scene.
        void Add<T>(Action<T>? configure = null) where T : Component, new() => scope.Child(typeof(T).Name).Add(configure);

        // For managers that peers address over the network. NetView and PropertyClass are put on
        // ahead of the manager, so both are already on the object when T is added.
        SceneObject AddShared<T>(int viewId) where T : Component, new()
        {
            SceneObject manager = scope.Child(typeof(T).Name);
            manager.Add<NetView>(view => view.SetSceneViewId(viewId));
            manager.Add<PropertyClass>();
            manager.Add<T>();
            return manager;
        }
    }
}
