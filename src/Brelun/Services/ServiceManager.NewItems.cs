/*
 * Runs the application with which the user makes a new item. DisplayCreateNewServiceItemInterface
 * instantiates it on the stage and switches the hands to custom trackers; a moment later
 * ConfigureBeaconTracker locks those to the things the application wants grabbed. The application
 * ends in CreateNewItemCompleted, which hands the item to StartEditingItem, or in
 * CreateNewItemCancelled, which goes back to edit mode. Both pass through CleanUpApplication,
 * which resets the shared fields. In between, this manager listens to the trackers and forwards
 * their events to the application.
 */
namespace Brelun.Services;

public sealed partial class ServiceManager : I_BeaconTrackerListener
{
    private const float k_trackersAreReadyAfter = 0.1f;

    /// <summary>The trackers of the user's hands as long as a new item is made.</summary>
    [Authored]
    public Template m_createNewInterfacePrefab = BeaconTrackerEditWithBeaconLock.Template;

    private SceneObject? m_currentCreateNewApp;
    private SceneObject? m_currentCreateAppControlPanel;
    /// <summary>
    /// Null when the application's object carries no listener; the forwarding methods at the end
    /// then do nothing.
    /// </summary>
    private I_BeaconTrackerListener? m_appBeaconListener;
    private int m_currentCreateAppServiceId;

    private bool IsCreatingNewItem => m_currentCreateNewApp.IsAlive();

    /// <summary>Starts the application that makes a new item of a service's kind, at a place on the stage.</summary>
    public void DisplayCreateNewServiceItemInterface(int serviceId, object? serviceParameter, Vector3 localPosition, Vector3 localScale, Quaternion localRotation)
    {
        if (IsCreatingNewItem)
        {
            Log.Warning("Woah we already had a create new app!!");
            // Cancelling comes before the lookups below, so the earlier application is gone even
            // when the new one fails to start.
            CreateNewItemCancelled();
        }
        if (!m_availableEditServices.TryGetValue(serviceId, out I_ServiceProvider? service))
        {
            Log.Error("DisplayCreateNewServiceItemInterface error, no service available");
            return;
        }
        if (service.GetCreateNewApplicationPrefab() is not { } template)
        {
            Log.Error($"Service could not provide a create new application {serviceId}");
            return;
        }
        SceneObject sceneObject = World.Instantiate(template);
        if (sceneObject.Get<I_ServiceCreateNewItemApplication>() is not { } application)
        {
            Log.Error("The create new application does not conform to standards");
            sceneObject.Destroy();
            return;
        }
        // The parent is set first because the pose and scale that follow are relative to the
        // stage.
        sceneObject.SetParent(GameManager.Instance.GetStage()!.SceneObject);
        sceneObject.Transform.SetLocalPose(localPosition, localRotation);
        sceneObject.Transform.LocalScale = localScale;

        // These fields must be set before OnServiceBegin: an application may complete at once, and
        // CreateNewItemCompleted needs the id and the object.
        m_currentCreateAppServiceId = serviceId;
        m_currentCreateNewApp = sceneObject;
        m_appBeaconListener = sceneObject.Get<I_BeaconTrackerListener>();
        BeaconTrackerManager.Instance.SetToCustomTrackerMode(m_createNewInterfacePrefab, null);
        ShowControlPanel(application.GetControlPanel());
        application.OnServiceBegin(serviceParameter);
        After(k_trackersAreReadyAfter, ConfigureBeaconTracker);
    }

    /// <summary>The application has made its item: the same service goes on with it.</summary>
    public void CreateNewItemCompleted(SceneObject? newItem)
    {
        // Read before the clean-up, which sets the field to 0; StartEditingItem would find no
        // service under that id. A null item is passed on as it is.
        int serviceId = m_currentCreateAppServiceId;
        CleanUpApplication();
        StartEditingItem(newItem, isNewItem: true, serviceId);
    }

    /// <summary>
    /// No service takes over here, so the trackers have to be put back to edit mode explicitly.
    /// </summary>
    public void CreateNewItemCancelled()
    {
        CleanUpApplication();
        BeaconTrackerManager.Instance.SetToEditMode();
    }

    private void ShowControlPanel(SceneObject? panel)
    {
        m_currentCreateAppControlPanel = panel;
        if (panel is null)
            return;
        panel.SetParent(UIManager.Instance.GetUIParentTransform().SceneObject, keepWorldPose: false);
        panel.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        panel.Transform.LocalScale = Vector3.One;
        MainMenuManager.Instance.SetCurrentMainMenu(panel);
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: false);
    }

    /// <summary>Now that the custom trackers exist, ties them to what the application wants grabbed.</summary>
    private void ConfigureBeaconTracker()
    {
        // Ends here when the application is already gone, or when it returned null for a free
        // choice: no locks are added and this manager doesn't listen. An empty list does go on,
        // adding the listener but no lock.
        if (m_currentCreateNewApp.OrNull()?.Get<I_ServiceCreateNewItemApplication>()?.GetInteractiblesToTrack() is not { } interactibles)
            return;
        foreach (BPNode node in BeaconTrackerManager.Instance.GetDefaultBodyParts())
        {
            if (BeaconTrackerManager.Instance.GetBeaconTracker(node) is not BeaconTrackerEditWithBeaconLock tracker)
                continue;
            // Things without a living beacon are skipped: of three interactibles with one dead
            // beacon, each tracker gets two locks.
            foreach (Interactible interactible in interactibles)
                if (interactible.m_myBeacon.IsAlive())
                    tracker.m_beaconLocks.Add(interactible.m_myBeacon);
            tracker.AddInterfaceListener(this);
        }
    }

    /// <summary>
    /// Also works when nothing runs. The pending ConfigureBeaconTracker is cancelled first, or it
    /// could fire early for the next application. ShowControlPanel moved the panel out to the UI,
    /// so it is put back under the application to go away together with it.
    /// </summary>
    private void CleanUpApplication()
    {
        Cancel(ConfigureBeaconTracker);
        if (m_currentCreateNewApp.IsAlive())
        {
            m_currentCreateAppControlPanel.OrNull()?.SetParent(m_currentCreateNewApp);
            m_currentCreateNewApp.Destroy();
        }
        m_currentCreateNewApp = m_currentCreateAppControlPanel = null;
        m_appBeaconListener = null;
        m_currentCreateAppServiceId = 0;
    }

    void I_BeaconTrackerListener.InterfaceActionButtonDown(BPNode bodyPart) => m_appBeaconListener.OrNull()?.InterfaceActionButtonDown(bodyPart);

    void I_BeaconTrackerListener.InterfaceActionButtonUp(BPNode bodyPart) => m_appBeaconListener.OrNull()?.InterfaceActionButtonUp(bodyPart);

    void I_BeaconTrackerListener.InterfaceActionActive(BPNode bodyPart, float strength)
    {
        // Applications are told of presses only.
    }

    void I_BeaconTrackerListener.InterfaceTransformingBeacon(bool isBeingTransformed, BPNode bodyPart) =>
        m_appBeaconListener.OrNull()?.InterfaceTransformingBeacon(isBeingTransformed, bodyPart);

    void I_BeaconTrackerListener.InterfaceFocusStart(Beacon beacon, BPNode bodyPart) =>
        m_appBeaconListener.OrNull()?.InterfaceFocusStart(beacon, bodyPart);

    void I_BeaconTrackerListener.InterfaceFocusEnd(Beacon beacon, BPNode bodyPart) =>
        m_appBeaconListener.OrNull()?.InterfaceFocusEnd(beacon, bodyPart);

    void I_BeaconTrackerListener.InterfaceCursorReport(BodyPartCursor cursor, BPNode bodyPart, BPInputType inputType) =>
        m_appBeaconListener.OrNull()?.InterfaceCursorReport(cursor, bodyPart, inputType);

    void I_BeaconTrackerListener.InterfaceEnabledStateChanged(BPNode bodyPart, bool isActive) =>
        m_appBeaconListener.OrNull()?.InterfaceEnabledStateChanged(bodyPart, isActive);
}
