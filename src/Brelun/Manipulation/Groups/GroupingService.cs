/*
 * Runs the editing of one group at a time, kept in m_groupBeingEdited. ConnectToService shows the
 * panel, swaps in editing trackers and listens to them; a moment later FinishInterfaceConfig locks
 * the group's beacon and opens the group for editing. From then on each press reaches
 * InterfaceActionButtonDown, which adds or removes the target and refreshes the count.
 * DisconnectFromService ends it: an empty group is despawned, another is unlocked and finished,
 * and the trackers return to edit mode.
 */
using static Brelun.Services.ServiceManager;

namespace Brelun.Manipulation;

/// <summary>While it edits a group, each press on an object takes it in or lets it out.</summary>
public sealed partial class GroupingService : Component, I_ServiceProvider, I_BeaconTrackerListener
{
    private const string k_lockKey = "GRS";

    private GroupServiceEditPanel m_editPanel = null!;
    /// <summary>
    /// Set by ConnectToService and cleared by DisconnectFromService. In between the group can die
    /// while the reference is still held, so readers check that it is alive.
    /// </summary>
    private GroupController? m_groupBeingEdited;

    public ServiceMetaData GetServiceMetadata() => new("Edit Group", s_icon, "Put things in, take them out");
    public int GetServiceID() => (int)SERVICE_IDS.GROUP_EDIT;
    public Template GetCreateNewApplicationPrefab() => m_createNewGroupAppPrefab;
    public bool IsConnected() => m_groupBeingEdited.IsAlive();
    /// <summary>
    /// The mask has one bit per operation, at the position of its enum value: for a value of 3 the
    /// test would look at bit 8. The shift binds tighter than the &amp;.
    /// </summary>
    public bool CanServiceEditBeacon(int beaconOperationMask) => (beaconOperationMask & 1 << (int)Beacon.SUPPORTED_OPERATIONS.EDIT_GROUP) != 0;
    public bool IsAlwaysOn() => false;
    public SceneObject GetSceneObject() => SceneObject;

    public void QuitServiceRequest() => ServiceManager.Instance.StopEditService(this);

    /// <summary>
    /// The parameter must carry a living GroupController and there must be a local player.
    /// Otherwise the service asks to be stopped before it touches trackers or menus.
    /// </summary>
    public void ConnectToService(SceneObject? parameter, bool isNewItem)
    {
        UIManager.Instance.MakeOnDemand(ref m_editPanel, GroupServiceEditPanel.Template, panel => panel.SetOwner(this));
        m_groupBeingEdited = parameter?.Get<GroupController>();
        if (!m_groupBeingEdited.IsAlive() || PlayerManager.Instance.GetLocalPlayer() is null)
        {
            QuitServiceRequest();
            return;
        }
        BeaconTrackerManager trackers = BeaconTrackerManager.Instance;
        trackers.SetToCustomTrackerMode(s_tracker, null);
        foreach (BPNode node in trackers.GetDefaultBodyParts())
            if (trackers.GetBeaconTracker(node) is BeaconTrackerEdit tracker)
            {
                tracker.AddInterfaceListener(this);
                // Select now means in or out of the group, so it must not grab the object as well.
                tracker.SetSelectCanBeUsedToGrab(false);
            }
        MainMenuManager menus = MainMenuManager.Instance;
        menus.SetCurrentMainMenu(m_editPanel.SceneObject);
        menus.MenuButtonPressed(BPNode.CenterEye);
        // A new group has its beacon only from its first frame on.
        After(0.001f, FinishInterfaceConfig);
    }

    public void DisconnectFromService()
    {
        // The service may stop before the delayed setup has run. Left pending, that setup would
        // find no group and ask to quit once more.
        Cancel(FinishInterfaceConfig);
        GroupController? group = m_groupBeingEdited.OrNull();
        // Cleared before the despawn, or OnFrame would see a held but dead group and ask to quit
        // again.
        m_groupBeingEdited = null;
        if (PlayerManager.Instance.OrNull()?.GetLocalPlayer() is null)
            return;
        var interactible = group?.Get<Interactible>();
        // Only an empty group is despawned. If the request returns false the group stays, and is
        // unlocked and finished like one that has members.
        bool isGone = group is { IsEmpty: true } && interactible!.DespawnRequest();
        if (group is not null && !isGone)
        {
            interactible!.GetBeacon()?.Unlock(k_lockKey);
            group.EditingFinished();
        }
        BeaconTrackerManager.Instance.SetToEditMode();
    }

    /// <summary>Breaks up the group being edited, once the user has said yes.</summary>
    public void DestroyGroupRequest()
    {
        if (m_groupBeingEdited.IsAlive())
            PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog("Break Group", "Break group and\nfree all children?",
                "Yes", "No", UIManager.Instance.m_confirmIconPrefab, UIManager.Instance.m_cancelIconPrefab, ConfirmDestroyCallback, null);
    }

    void I_BeaconTrackerListener.InterfaceActionButtonDown(BPNode bodyPart)
    {
        // Presses that hit no beacon, an object without a NetworkObject, or the stage itself are
        // ignored.
        if (m_groupBeingEdited.OrNull() is not { } group
            || BeaconTrackerManager.Instance.GetTrackedBeacon(bodyPart)?.GetOwner()?.Get<NetworkObject>() is not { } target || target is Stage)
            return;
        // Ownership is taken before membership is looked up, and a refusal leaves the group as it
        // is. Pressing one object twice puts it in and takes it out: a group of 2 goes to 3 and
        // back to 2.
        if (target == group)
            Log.Warning("Attempt to add the group to itself");
        else if (!TakeOver(target))
            Log.Warning("We could not transfer ownership of object we tried to add to gruop, aborting ");
        else if (group.ContainsChild(target))
            RemoveFromGroup(target);
        else
            AddToGroup(target);
        RefreshUI();
    }

    protected override void OnCreated() => ServiceManager.Instance.RegisterEditService(this);

    /// <summary>Ends the service when somebody else has taken the group away.</summary>
    protected override void OnFrame()
    {
        if (m_groupBeingEdited.IsHeld() && !m_groupBeingEdited.IsAlive())
            QuitServiceRequest();
    }

    private void FinishInterfaceConfig()
    {
        // A group that has died, or still has no beacon after the delay, can't be edited, so the
        // service gives up here.
        if (m_groupBeingEdited.OrNull() is not { } group || group.Get<Interactible>()?.GetBeacon() is not { } beacon)
        {
            QuitServiceRequest();
            return;
        }
        // The same key must be used to unlock it in DisconnectFromService.
        beacon.Lock(PlayerManager.Instance.GetLocalPlayer()!.GetID(), k_lockKey);
        group.EditingStarted();
        RefreshUI();
    }

    private void RefreshUI() => m_editPanel.SetElementCount(m_groupBeingEdited.OrNull()?.GetChildrenCount() ?? 0);

    private void AddToGroup(NetworkObject target)
    {
        // The group locks, scales and centres its members through their Interactible, so an object
        // without one can't join.
        if (target.Get<Interactible>() is null)
            Log.Warning("We can't add children that have no Interactible to the group");
        else
            HangBelow(m_groupBeingEdited!, target);
    }

    /// <summary>
    /// The object goes to the group's own parent, or to the stage if the group has none, and so
    /// ends up beside the group.
    /// </summary>
    private void RemoveFromGroup(NetworkObject target) => HangBelow(m_groupBeingEdited!.GetParent() ?? GameManager.Instance.m_stage!, target);

    /// <summary>Makes the target a child of the parent. It stays where it is in the room.</summary>
    private static void HangBelow(NetworkObject parent, NetworkObject target) => parent.AdoptChild(target,
        parent.Transform.ToLocalPoint(target.Transform.Position), parent.Transform.Rotation.Inverse() * target.Transform.Rotation, Vector3.Zero);

    private void ConfirmDestroyCallback()
    {
        // The group may have gone while the dialog was open; then only the quit remains. A child
        // whose ownership can't be had stays inside, and a group that still has children is not
        // despawned on disconnecting.
        foreach (NetworkObject child in m_groupBeingEdited.OrNull()?.GetChildren() ?? [])
            if (TakeOver(child))
                RemoveFromGroup(child);
        QuitServiceRequest();
    }

    /// <summary>Makes this player the owner of an object, if possible: only its owner can tell the others where it hangs.</summary>
    private static bool TakeOver(NetworkObject target) => target.Get<NetView>()?.TryTakeOver() == true;
}
