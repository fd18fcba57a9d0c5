/*
 * Runs an editing session on one network object at a time and serves as the model behind the edit
 * panel. ConnectToService makes the panel, ends any earlier session and calls StartEditing, which
 * takes the edit lock, finds the components and fills the panel. While the session lasts, OnFrame
 * watches whether the thing and its physics still exist, and the panel's changes come in through
 * the setters. DisconnectFromService leads to StopEditing, which undoes what StartEditing set up.
 * The session's state is the three fields for the object, its physics and its material, and they
 * are cleared together.
 */
using Brelun.Physics;
using static Brelun.Manipulation.Beacon;
using static Brelun.Services.ServiceManager;

namespace Brelun.PhysicsEditor;

/// <summary>
/// Gives one thing at a time physics and tunes them. Meanwhile the user plays, whatever mode was chosen, so that each
/// change can be felt at once.
/// </summary>
public sealed partial class PhysicsEditorService : Component, I_ServiceProvider
{
    /// <summary>Seconds after which what was attached or taken away shows.</summary>
    private const float k_refreshAfter = 0.1f;

    /// <summary>
    /// Each operation's number is the place of its bit, so an operation numbered 3 adds 1 &lt;&lt;
    /// 3 = 8. CanServiceEditBeacon accepts a beacon when at least one of these four bits is set in
    /// its mask.
    /// </summary>
    private const int k_editable = 1 << (int)SUPPORTED_OPERATIONS.EDIT_VOXEL | 1 << (int)SUPPORTED_OPERATIONS.EDIT_LABEL
        | 1 << (int)SUPPORTED_OPERATIONS.EDIT_3D_MODEL | 1 << (int)SUPPORTED_OPERATIONS.EDIT_PHYSICS;

    private PhysicsEditorServiceEditPanel m_editPanel = null!;
    /// <summary>
    /// Set from StartEditing until StopEditing. The thing can be destroyed in between, which is why
    /// OnFrame tests IsHeld and IsAlive separately.
    /// </summary>
    private NetworkObject? m_objectBeingEdited;

    /// <summary>None while physics are off.</summary>
    private PhysicsComponent? m_physicsComponent;

    private PhysicMaterialComponent? m_physicsMaterialComponent;

    private Interactible? Interactible => m_objectBeingEdited.OrNull()?.Get<Interactible>();

    public ServiceMetaData GetServiceMetadata() => new("Edit Physics", m_serviceIcon, "Weight, bounce, gravity");
    public int GetServiceID() => (int)SERVICE_IDS.PHYSICS_EDIT;
    public bool IsAlwaysOn() => false;
    /// <summary>
    /// Asks whether a thing is held, not whether it is alive: the session counts as connected until
    /// StopEditing has cleared the field.
    /// </summary>
    public bool IsConnected() => m_objectBeingEdited.IsHeld();
    public SceneObject GetSceneObject() => SceneObject;
    public bool CanServiceEditBeacon(int beaconOperationMask) => (beaconOperationMask & k_editable) != 0;
    /// <summary>
    /// Clears nothing itself but asks the manager to stop; the session's clean-up is in
    /// DisconnectFromService.
    /// </summary>
    public void QuitServiceRequest() => ServiceManager.Instance.StopEditService(this);

    public Template? GetCreateNewApplicationPrefab()
    {
        Log.Error("Why did we get a create new request on physics editor?");
        return null;
    }

    public void ConnectToService(SceneObject? parameter, bool isNewItem)
    {
        // The panel has to exist before StartEditing, which scans the model into it and refreshes
        // it.
        UIManager.Instance.MakeOnDemand(ref m_editPanel, PhysicsEditorServiceEditPanel.Template, panel => panel.SetOwner(this));
        // Ends the earlier session before its fields are overwritten; otherwise the lock and the
        // scale listener of the earlier thing would stay behind.
        StopEditing();
        // A missing parameter and one without a NetworkObject end the same way: the service quits
        // before play mode or the menus are touched.
        if (parameter.OrNull()?.Get<NetworkObject>() is not { } networkObject)
        {
            QuitServiceRequest();
            return;
        }
        GameSettings.Instance.SetEnablePlaymodeOverride(true);
        StartEditing(networkObject);
        BeaconTrackerManager.Instance.SetToCustomTrackerMode(m_trackerInterfacePrefab, null);
        BeaconTrackerManager.Instance.ShowEditModeCHUI();
        MainMenuManager.Instance.SetBeaconContextMenuLender(EditModeBeaconContextMenuLender.Instance.OrNull());
        MainMenuManager.Instance.SetCurrentMainMenu(m_editPanel.SceneObject);
        MainMenuManager.Instance.KeepInSight(networkObject.SceneObject);
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: false);
    }

    public void DisconnectFromService()
    {
        GameSettings.Instance.OrNull()?.SetEnablePlaymodeOverride(false);
        StopEditing();
        // The tracker is only put back into edit mode while there is a local player.
        if (PlayerManager.Instance.OrNull()?.GetLocalPlayer() is not null)
            BeaconTrackerManager.Instance.SetToEditMode();
    }

    /// <summary>
    /// Besides being called directly, this is what After schedules and Cancel withdraws, so both
    /// must name this same method.
    /// </summary>
    public void RefreshUI() => m_editPanel.OrNull()?.RefreshUI();

    public void OnModelHasBeenScaled() => m_editPanel.ModelHasBeenScaled();

    public void SetPhysicsEnabledState(bool isEnabled)
    {
        if (m_objectBeingEdited.OrNull() is not { } edited)
        {
            Log.Error("No m_objectBeingEdited!");
            return;
        }
        if (!isEnabled)
            RemovePhysics(edited);
        else if (edited.ModelCanHavePhysics)
            AddPhysics(edited);
        else
            FloatingTextManager.Instance.OrNull()?.Display("Physics are not allowed on this model");
        // Refreshes after a refusal as well: the user's press has switched the toggle on, and the
        // refresh puts it back to what is true.
        After(k_refreshAfter, RefreshUI);
    }

    public bool GetPhysicsEnabledState() => m_physicsComponent.IsAlive();

    protected override void OnCreated() => ServiceManager.Instance.RegisterEditService(this);

    /// <summary>Ends the edit when somebody else has taken the thing away, and notices when they have taken its physics.</summary>
    protected override void OnFrame()
    {
        // Being held is tested first, so an idle service does nothing. The physics are only looked
        // up again when a reference is held but dead; testing IsAlive alone would refresh the
        // whole panel each frame while physics are off.
        if (!m_objectBeingEdited.IsHeld())
            return;
        if (!m_objectBeingEdited.IsAlive())
            QuitServiceRequest();
        else if (m_physicsComponent.IsHeld() && !m_physicsComponent.IsAlive())
            FindPhysics();
    }

    private void StartEditing(NetworkObject edited)
    {
        // Has to come first, because the Interactible property and FindPhysics both read this
        // field.
        m_objectBeingEdited = edited;
        edited.Get<EditLock>()?.Take();
        // Attached only when missing, so a thing that already has a material keeps its bounce and
        // grip.
        if (!edited.IsComponentAttached(NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT))
            edited.AttachComponent(NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT);
        m_physicsMaterialComponent = edited.Get<PhysicMaterialComponent>();
        if (Interactible is { } interactible)
            interactible.AddOnScaleChangedListener(OnModelHasBeenScaled);
        else
            Log.Error("Editing physics of object without interactible");
        m_editPanel.ScanModel(edited.SceneObject);
        FindPhysics();
    }

    private void FindPhysics()
    {
        // Needs a thing being edited: StartEditing has just set it, and OnFrame has tested it. The
        // lookup also replaces a dead reference, and null then means that physics are off.
        m_physicsComponent = m_objectBeingEdited!.Get<PhysicsComponent>();
        m_editPanel.RefreshUI();
    }

    /// <summary>
    /// May run with nothing being edited, as on the first ConnectToService; it then only cancels
    /// the refresh and clears the fields.
    /// </summary>
    private void StopEditing()
    {
        // Withdraws the delayed refresh of SetPhysicsEnabledState, which would otherwise run after
        // the session has ended.
        Cancel(RefreshUI);
        if (m_objectBeingEdited.OrNull() is { } edited)
        {
            if (ObjectAuthor.MakeCurrentAuthor() is { } author)
                edited.AddAuthor(author);
            // This and the next line still read the object and physics fields, so the fields are
            // cleared only at the end.
            SetShowGravitationalField(false);
            Interactible?.RemoveOnScaleChangedListener(OnModelHasBeenScaled);
            edited.Get<EditLock>()?.Release();
        }
        (m_objectBeingEdited, m_physicsComponent, m_physicsMaterialComponent) = (null, null, null);
    }

    /// <summary>A new body weighs a kilogram, whatever its size.</summary>
    private void AddPhysics(NetworkObject edited)
    {
        // With living physics nothing happens, so a second call can't put mass and gravity back to
        // 1.
        if (m_physicsComponent.IsAlive())
            return;
        TakeOver();
        if (edited.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT) is not PhysicsComponent physics)
        {
            Log.Error("failed to attach physics component");
            return;
        }
        m_physicsComponent = physics;
        physics.SetMassAtCurrentScale(1);
        // Leaves the same state as SetGravityMultiplier(1), halfway along the panel's slider from
        // 0 to 2.
        physics.SetScaleGravity(false);
        physics.SetGravityIntensity(1);
    }

    private void RemovePhysics(NetworkObject edited)
    {
        if (!m_physicsComponent.IsAlive())
            return;
        TakeOver();
        // Cleared before the component is detached, so that OnFrame doesn't take it for physics
        // removed by somebody else and search again.
        m_physicsComponent = null;
        edited.DetachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT);
    }

    /// <summary>
    /// Makes the user the thing's owner again: others may have had it in their hands since, and only its owner's changes
    /// reach everybody.
    /// </summary>
    private void TakeOver()
    {
        // Does nothing for a thing without a NetView or one that is already the user's, so each
        // setter can call it without asking first.
        if (m_objectBeingEdited.OrNull()?.Get<NetView>() is { IsMine: false } view)
            view.TryTakeOver();
    }
}
