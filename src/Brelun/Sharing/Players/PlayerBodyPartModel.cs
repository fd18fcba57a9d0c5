/*
 * Keeps a hand model in step for everybody: its owner moves it along with the tracked body part,
 * while slot, offsets, beam length and activity travel as shared values whose handlers rebuild or
 * adjust what is seen. The constructor declares these values, OnCreated joins them, and OnStart
 * shares the first ones if the view is ours, then registers with PlayerManager. ConfigureWith
 * picks the body part that OnFrame follows. OnDestroyed ends the registration under the same owner
 * number.
 */
using Brelun.Physics;

namespace Brelun.Sharing;

/// <summary>A user's hand as everybody sees it: the model that its device brings, and its tractor beam.</summary>
public sealed partial class PlayerBodyPartModel : NetworkObject, I_PropertyClassComponent
{
    private readonly SharedValues m_shared;
    private readonly SharedValue<Vector3> m_modelPosition;
    private readonly SharedValue<Quaternion> m_modelRotation;
    private readonly SharedValue<Vector3> m_cursorPosition;
    private readonly SharedValue<Quaternion> m_cursorRotation;
    private readonly SharedValue<BPNode> m_bodypartNode;
    private readonly SharedValue<float> m_remoteCursorLen;
    private readonly SharedValue<bool> m_isActive;
    private readonly SharedValue<bool> m_passesThings;

    [Authored] private TractorBeam m_tractorBeam = null!;

    private PhysicsComponent m_physics = null!;
    /// <summary>
    /// Set by ConfigureWith where the view is ours; without it OnFrame leaves the model where it
    /// is.
    /// </summary>
    private BodyPart? m_myBodyPart;
    /// <summary>
    /// Kept as it was in OnStart: PlayerManager files the model under this number and must find it
    /// again on despawn, even if the view has another owner by then.
    /// </summary>
    private int m_ownerPlayerId;

    internal bool IsHead => m_bodypartNode.Value == BPNode.CenterEye;

    public override bool IsPartOfPerson => true;
    public override bool HasModel => true;
    public override bool ModelCanHavePhysics => true;
    public override bool ModelIsReady => true;

    /// <summary>Declares what is shared. The offsets come first: the rig is then built in its right place at once.</summary>
    public PlayerBodyPartModel()
    {
        m_shared = new SharedValues(this, isForOwner: true);
        m_modelPosition = m_shared.Add("PBP_MPOFF", Vector3.Zero, PlaceRig);
        m_modelRotation = m_shared.Add("PBP_MROFF", Quaternion.Identity, PlaceRig);
        m_cursorPosition = m_shared.Add("PBP_CPOFF", Vector3.Zero, PlaceBeam);
        m_cursorRotation = m_shared.Add("PBP_CROFF", Quaternion.Identity, PlaceBeam);
        m_bodypartNode = m_shared.Add("PBP_N", BPNode.None, RebuildRig, allows: node => node < BPNode.Count);
        m_remoteCursorLen = m_shared.Add("PBP_CL", k_noBeam, ShowRemoteBeam);
        // The state can change while no rig is alive; then there is nothing to switch.
        m_isActive = m_shared.Add("PBP_A", true, isActive => m_3DModelRig.OrNull()?.SetActive(isActive));
        m_passesThings = m_shared.Add("PBP_P", false, ApplyPassing);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_physics = Get<PhysicsComponent>()!;
        // OnFrame sets the pose from the tracked part, so physics must not move the model by
        // itself.
        m_physics.SetIsFrozen(true);
        m_shared.Join();
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (IsNetworkViewMine)
        {
            if (m_shared.AreShared)
                Log.Error("How did this happen?, we don't load bodypart models from saves yet");
            m_shared.ShareFirst();
            GameSettings.Instance.AddOnPhysicsHandsChangedListener(ApplyPhysicsOption);
        }
        // Must come before the registration below, which reads it through GetOwnerId. It is 0 when
        // there is no view or no owner.
        m_ownerPlayerId = m_networkView.OrNull()?.Owner?.Number ?? 0;
        PlayerManager.Instance.BodyPartModelSpawned(this);
    }

    protected override void OnDestroyed()
    {
        GameSettings.Instance.OrNull()?.RemoveOnPhysicsHandsChangedListener(ApplyPhysicsOption);
        // Whose user left at once may never have begun.
        if (HasStarted)
            PlayerManager.Instance.OrNull()?.BodyPartModelDespawned(this);
        base.OnDestroyed();
    }

    protected override void OnFrame()
    {
        // Other people's copies stop here: the pose is driven by the owner, and just while the
        // hand is active and has a rig.
        if (!IsNetworkViewMine || !m_isActive.Value || !m_3DModelRig.IsAlive())
            return;
        if (m_myBodyPart.OrNull() is not { } part)
            return;
        m_physics.SetWorldPosition(part.GetPosition());
        m_physics.SetWorldRotation(part.GetRotation());
        if (m_3DModelRig.IsPhysicallyInteracting())
            m_myBodyPart.OrNull()?.TempDisablePointer();
        m_3DModelRig.AdjustForWorldScale(GameManager.s_worldScale);
        // Ends the passing once its time is over. As this is polled, it waits for as long as the
        // checks above return early.
        if (!m_passingTime.IsOnCooldown())
            SetPassesThings(false);
    }

    /// <summary>Number of the player it belongs to; known from its start on.</summary>
    public int GetOwnerId() => m_ownerPlayerId;

    /// <summary>Takes over the slot and how its device holds the pointer.</summary>
    public void ConfigureWith(BPNode node)
    {
        m_bodypartNode.Set(node);
        // Keeps the former part when there is no local player or it has none for this node.
        if (IsNetworkViewMine)
            m_myBodyPart = PlayerManager.Instance.GetLocalPlayer().OrNull()?.GetBodyPart(node) ?? m_myBodyPart;
        BodyPartManager.Instance.GetCursorConfig(node, out BodyPartCursorConfig config);
        m_modelPosition.Set(config.localPositionOffset);
        m_modelRotation.Set(config.localRotationOffset);
        m_cursorPosition.Set(config.localPositionOffset);
        m_cursorRotation.Set(config.localRotationOffset);
    }

    public void SetActiveState(bool isActive)
    {
        // The head has its slot also while that doesn't point.
        if (isActive != m_isActive.Value && !IsHead)
            m_isActive.Set(isActive);
    }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.PLAYER_BODYPART_MODEL;
    public int GetDataModelVersion() => 0;

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) =>
        throw new NotImplementedException("Body part models have no older data");

    public void OnPropertiesChanged(PropertyTable propertiesThatChanged) => m_shared.Take(propertiesThatChanged);
}
