using Brelun.Physics;

namespace Brelun.Manipulation;

/// <summary>
/// Objects that are taken, moved and scaled as one: the group's children. Hands find only the group, because it keeps its
/// members' beacons locked.
/// </summary>
public sealed class GroupController : NetworkObject, I_InteractibleExtension
{
    private const string k_lockKey = "GroupController";
    private const float k_soon = 0.1f;
    private const float k_timeToStart = 0.5f;

    private Interactible m_interactible = null!;
    private bool m_isBeingEdited;
    private int m_frameOfBounds, m_frameOfScale;

    /// <summary>All members stand: only now may it fall.</summary>
    private bool m_isComplete;

    internal override bool ShowsNothing => GetChildrenCount() == 0;
    public override bool HasModel => true;
    public override bool ModelIsReady => m_isComplete;

    [Template("Items/EmptyGroup")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Persistence>();
        scope.Add<Interactible>();
        scope.Add<GroupController>();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_interactible = Get<Interactible>()!;
        m_interactible.RegisterExtension(this);
    }

    protected override void OnStart()
    {
        base.OnStart();
        m_interactible.GetBeacon()!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_GROUP);
        Schedule(CheckFullyStarted, k_timeToStart);
    }

    public override void TotalChildCountChanged()
    {
        base.TotalChildCountChanged();
        Schedule(CheckFullyStarted, k_timeToStart);
    }

    public override void AdoptChild(NetworkObject? myChild, Vector3 localPos, Quaternion localRot, Vector3 remoteLocalScale)
    {
        base.AdoptChild(myChild, localPos, localRot, remoteLocalScale);
        myChild?.Get<PhysicsComponent>()?.GroupChanged();
        if (!HasStarted || myChild is null || !ContainsChild(myChild))
            return;
        if (m_isBeingEdited)
            Mark(myChild, isMember: true);
        else
            LockChild(myChild);
    }

    public override void RemoveChild(NetworkObject? myChild, bool isBeingDestroyed)
    {
        base.RemoveChild(myChild, isBeingDestroyed);
        myChild?.Get<PhysicsComponent>()?.GroupChanged();
        UnlockChild(myChild);
        Mark(myChild, isMember: false);
    }

    /// <summary>Lets members be taken singly for now. They stay where they are.</summary>
    public void EditingStarted()
    {
        if (IsComponentAttached(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT) && m_networkView!.TryTakeOver())
            DetachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT);
        foreach (NetworkObject child in GetChildren())
        {
            UnlockChild(child);
            Mark(child, isMember: true);
        }
        m_isBeingEdited = true;
    }

    /// <summary>Moves the group to the middle of its members, which stay where they are.</summary>
    public void EditingFinished()
    {
        m_isBeingEdited = false;
        foreach (NetworkObject child in GetChildren())
            Mark(child, isMember: false);
        Interactible[] members = [.. GetChildren().Select(child => child.Get<Interactible>()).OfType<Interactible>()];
        if (members.Length == 0)
            return;
        // Only their owner can tell the others where they are within the group now.
        m_networkView!.TransferOwnershipRequest(PlayerManager.Instance.GetLocalPlayer()!.GetID(), transferAllChildren: true);
        Vector3[] places = Array.ConvertAll(members, member => member.Transform.Position);
        Vector3 middle = places.Aggregate(Vector3.Zero, (sum, place) => sum + place) / places.Length;
        m_interactible.LocalTranslateTo(Transform.WorldToParent(middle));
        for (int i = 0; i < members.Length; i++)
        {
            // At once: bodies would follow their group first and return a step later.
            members[i].Transform.Position = places[i];
            members[i].LocalTranslateTo(members[i].Transform.LocalPosition);
        }
        FallAsOne(members);
        NetManager.Instance.SendRPCsNow();
        LockAllChildren();
        Schedule(PendingSendRecalculateRPC, k_soon);
    }

    /// <summary>Lets a group fall whose things all fall, with the weight of all.</summary>
    private void FallAsOne(Interactible[] members)
    {
        PhysicsComponent[] falling = [.. members.Select(member => member.Get<PhysicsComponent>()).OfType<PhysicsComponent>()];
        if (falling.Length == members.Length && AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT) is PhysicsComponent physics)
            physics.SetMassAtCurrentScale(falling.Sum(member => member.GetMassAtCurrentScale()));
    }

    void I_InteractibleExtension.ScaleTo(float newScale, float deltaScale)
    {
        // On some peers the others grow with it, on some they don't yet: their owners know.
        if (deltaScale != 1 && m_frameOfScale != World.Clock.Frame)
        {
            m_frameOfScale = World.Clock.Frame;
            SceneObject.GetAllBelow<Interactible>().ForEach(member => member.SettleLater());
        }
        // Restored members hold their own values already.
        if (m_interactible.IsRestoringScale || !GetChildren().All(child => child.IsReady))
            return;
        foreach (NetworkObject child in GetChildren())
        {
            if (child.Get<Interactible>() is not { } member)
                continue;
            member.ScaleTo(member.m_currentScale * deltaScale);
            member.TranslateTo(child.Transform.LocalPosition * deltaScale);
        }
    }

    /// <summary>Completes the group once all members have come: newcomers and loaders get them one by one, each with a model that takes its time.</summary>
    private void CheckFullyStarted()
    {
        if (!GetChildren().All(child => child.AllChildrenReady()))
        {
            Schedule(CheckFullyStarted, k_timeToStart);
            return;
        }
        if (!m_isComplete)
        {
            m_isComplete = true;
            ReadyStateChanged();
        }
        if (m_isBeingEdited)
            return;
        RecalculateBounds();
        LockAllChildren();
    }

    private void LockAllChildren()
    {
        if (m_isBeingEdited)
            return;
        foreach (NetworkObject child in GetChildren())
            LockChild(child);
    }

    private void LockChild(NetworkObject child)
    {
        if (child.Get<Interactible>() is not { } member)
            return;
        if (member.GetBeacon() is not { } beacon)
        {
            Schedule(LockAllChildren, k_soon);
            Schedule(RecalculateBounds, k_soon);
        }
        else if (!beacon.Lock(0, k_lockKey))
        {
            Log.Warning($"Group could not lock child! {child.SceneObject.Name}");
        }
    }

    private static void UnlockChild(NetworkObject? child)
    {
        if (child.OrNull()?.Get<Interactible>()?.GetBeacon() is { } beacon && beacon.IsLocked() && !beacon.Unlock(k_lockKey))
            Log.Warning($"Group could not unlock child! {child!.SceneObject.Name}");
    }

    private static void Mark(NetworkObject? child, bool isMember) => child.OrNull()?.Get<Interactible>()?.GetBeacon()?.MarkAsMember(isMember);

    private void PendingSendRecalculateRPC() => m_networkView!.Call(nameof(RecalculateRPC), To.All);

    [RemoteCall]
    private void RecalculateRPC()
    {
        // Others may ask for it without end, and a large group takes a while.
        if (m_frameOfBounds == World.Clock.Frame)
            return;
        m_frameOfBounds = World.Clock.Frame;
        RecalculateBounds();
        // Who didn't move the members is still shown how they came to their places.
        Schedule(RecalculateBounds, k_timeToStart);
    }

    private void RecalculateBounds()
    {
        m_interactible.MeshSizeChanged();
        m_interactible.GetBeacon()?.RecalculateBounds();
    }

    private void Schedule(Action action, float seconds)
    {
        Cancel(action);
        After(seconds, action);
    }
}
