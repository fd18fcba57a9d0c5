/*
 * Keeps one hand alike for all players. The owner's side moves it to the tracked slot in each
 * frame and publishes offsets, active state and the like as properties; OnPropertiesChanged turns
 * arriving properties into the rig's and the beam's state. OnCreated registers with the property
 * store, OnStart fills it once through InitialValues, and from then on Share sends single changes.
 */
using Brelun.Physics;

namespace Brelun.Players;

/// <summary>A user's hand as everybody sees it: the model that its device brings, and its tractor beam.</summary>
public sealed partial class PlayerBodyPartModel : NetworkObject, I_PropertyClassComponent
{
    /// <summary>
    /// Writer and reader must agree on key and type: OnPropertiesChanged silently passes over a
    /// value of another type.
    /// </summary>
    private const string k_nodeKey = "PBP_N";
    private const string k_modelPositionKey = "PBP_MPOFF";
    private const string k_modelRotationKey = "PBP_MROFF";
    private const string k_cursorPositionKey = "PBP_CPOFF";
    private const string k_cursorRotationKey = "PBP_CROFF";
    private const string k_cursorLengthKey = "PBP_CL";
    private const string k_activeKey = "PBP_A";
    private const string k_passingKey = "PBP_P";

    [Authored] private TractorBeam m_tractorBeam = null!;

    private PropertyClass m_myProperties = null!;
    private PhysicsComponent m_physics = null!;
    /// <summary>
    /// Looked up in ConfigureWith on the owner's side only, so it may be null.
    /// </summary>
    private BodyPart? m_myBodyPart;
    private BPNode m_bodypartNode = BPNode.None;
    private Pose m_modelOffset = Pose.Identity;
    private Pose m_cursorOffset = Pose.Identity;
    private bool m_isActive = true;
    private int m_ownerPlayerId;

    public override bool HasModel => true;
    public override bool ModelCanHavePhysics => true;
    public override bool ModelIsReady => true;

    private bool HasInitialValues => m_myProperties.HasInitializedValues(this);

    protected override void OnCreated()
    {
        base.OnCreated();
        m_physics = Get<PhysicsComponent>()!;
        // OnFrame sets the place directly, so the physics must not move it as well.
        m_physics.SetIsFrozen(true);
        m_myProperties = Get<PropertyClass>()!;
        m_myProperties.RegisterComponent(this);
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (IsNetworkViewMine)
        {
            // Values that are already there are kept and only reported, not overwritten.
            if (HasInitialValues)
                Log.Error("How did this happen?, we don't load bodypart models from saves yet");
            else
                m_myProperties.SetProperties(this, InitialValues());
            GameSettings.Instance.AddOnPhysicsHandsChangedListener(ApplyPhysicsOption);
        }
        // Set before the manager hears of this model, so that GetOwnerId can already answer. It is
        // 0 when there is no owner.
        m_ownerPlayerId = m_networkView?.Owner?.Number ?? 0;
        PlayerManager.Instance.BodyPartModelSpawned(this);
    }

    protected override void OnDestroyed()
    {
        // Either singleton may already be gone when everything is torn down.
        GameSettings.Instance.OrNull()?.RemoveOnPhysicsHandsChangedListener(ApplyPhysicsOption);
        PlayerManager.Instance.OrNull()?.BodyPartModelDespawned(this);
        base.OnDestroyed();
    }

    protected override void OnFrame()
    {
        // Copies of other players' hands don't follow the local device.
        if (!IsNetworkViewMine || !m_isActive || !m_3DModelRig.IsAlive())
            return;
        m_physics.SetWorldPosition(BodyPartManager.Instance.GetPosition(m_bodypartNode));
        m_physics.SetWorldRotation(BodyPartManager.Instance.GetRotation(m_bodypartNode));
        // Asked again in each frame for as long as the touch lasts.
        if (m_3DModelRig.IsPhysicallyInteracting())
            m_myBodyPart.OrNull()?.TempDisablePointer();
        m_3DModelRig.AdjustForWorldScale(GameManager.s_worldScale);
        // Called in each frame once the time has run out, not just in the first.
        if (!m_passingTime.IsOnCooldown())
            SetPassesThings(false);
    }

    /// <summary>Number of the player it belongs to; known from its start on.</summary>
    public int GetOwnerId() => m_ownerPlayerId;

    /// <summary>Takes over the slot and how its device holds the pointer.</summary>
    public void ConfigureWith(BPNode node)
    {
        m_bodypartNode = node;
        // Without a local player, or without such a part, the earlier one stays.
        if (IsNetworkViewMine)
            m_myBodyPart = PlayerManager.Instance.GetLocalPlayer().OrNull()?.GetBodyPart(node) ?? m_myBodyPart;
        BodyPartManager.Instance.GetCursorConfig(node, out BodyPartCursorConfig config);
        // Model and pointer start from the same offset, but travel under separate keys and may
        // differ later.
        m_modelOffset = m_cursorOffset = new Pose(config.localPositionOffset, config.localRotationOffset);
        Share(k_modelPositionKey, m_modelOffset.Position);
        Share(k_modelRotationKey, m_modelOffset.Rotation);
        Share(k_cursorPositionKey, m_cursorOffset.Position);
        Share(k_cursorRotationKey, m_cursorOffset.Rotation);
    }

    public void SetActiveState(bool isActive)
    {
        if (isActive == m_isActive)
            return;
        // The rig isn't touched here; OnPropertiesChanged shows or hides it when the property
        // arrives.
        m_isActive = isActive;
        Share(k_activeKey, isActive);
    }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.PLAYER_BODYPART_MODEL;
    public int GetDataModelVersion() => 0;
    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) =>
        throw new NotImplementedException("Body part models have no older data");

    /// <summary>The offsets come first: the rig is then built in its right place at once.</summary>
    public void OnPropertiesChanged(PropertyTable propertiesThatChanged)
    {
        // The table may hold only some of the keys; what is missing keeps its last value.
        ReadOffset(propertiesThatChanged, k_modelPositionKey, k_modelRotationKey, ref m_modelOffset);
        ReadOffset(propertiesThatChanged, k_cursorPositionKey, k_cursorRotationKey, ref m_cursorOffset);
        if (m_isRigOurs)
            m_3DModelRig.OrNull()?.Transform.SetLocalPose(m_modelOffset.Position, m_modelOffset.Rotation);
        // One's own beam has just been put into the hand.
        if (!IsNetworkViewMine)
            m_tractorBeam.Transform.SetLocalPose(m_cursorOffset.Position, m_cursorOffset.Rotation);

        // A missing key gives null and fails the test, as do -1 and BPNode.Count itself; slot and
        // rig then stay as they are.
        if (propertiesThatChanged.GetValueOrDefault(k_nodeKey) is int node and >= 0 and < (int)BPNode.Count)
        {
            m_bodypartNode = (BPNode)node;
            RebuildRig();
        }
        if (propertiesThatChanged.GetValueOrDefault(k_cursorLengthKey) is float length && float.IsFinite(length))
            ShowRemoteBeam(length);
        // Comes after RebuildRig, so that a rig just built from the same table gets the state too.
        if (propertiesThatChanged.GetValueOrDefault(k_activeKey) is bool isActive)
        {
            m_isActive = isActive;
            m_3DModelRig.OrNull()?.SetActive(isActive);
        }
        // The owner decides this itself and doesn't let an arriving value override it.
        if (!IsNetworkViewMine && propertiesThatChanged.GetValueOrDefault(k_passingKey) is bool passes)
        {
            m_passesThings = passes;
            ApplyPassing();
        }
    }

    /// <summary>
    /// Has an entry for each key that OnPropertiesChanged reads. It takes the fields as they are at
    /// the start, including what ConfigureWith set before.
    /// </summary>
    private PropertyTable InitialValues() => new()
    {
        [k_nodeKey] = (int)m_bodypartNode,
        [k_modelPositionKey] = m_modelOffset.Position,
        [k_modelRotationKey] = m_modelOffset.Rotation,
        [k_cursorPositionKey] = m_cursorOffset.Position,
        [k_cursorRotationKey] = m_cursorOffset.Rotation,
        [k_cursorLengthKey] = m_remoteCursorLen,
        [k_activeKey] = m_isActive,
        [k_passingKey] = m_passesThings,
    };

    /// <summary>Before the start everything still travels with the initial values.</summary>
    private void Share(string key, object value)
    {
        // Callers set their field first: a value dropped here before the start goes out only
        // because InitialValues reads that field.
        if (IsNetworkViewMine && HasInitialValues)
            m_myProperties.UpdateProperty(this, key, value);
    }

    /// <summary>
    /// Position and rotation are taken separately: a table with only a position moves the offset
    /// and keeps its rotation. Values that aren't finite are ignored.
    /// </summary>
    private static void ReadOffset(PropertyTable table, string positionKey, string rotationKey, ref Pose offset)
    {
        if (table.GetValueOrDefault(positionKey) is Vector3 position && position.IsFinite())
            offset = offset with { Position = position };
        if (table.GetValueOrDefault(rotationKey) is Quaternion rotation && rotation.IsFinite())
            offset = offset with { Rotation = rotation.Sane() };
    }
}
