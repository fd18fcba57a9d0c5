/*
 * Keeps a state and a key mapping for each body part slot, in two arrays indexed by BPNode, and
 * answers questions about pose, cursor and menu from them. OnCreated fills both arrays before it
 * subscribes to the XR events, because the handlers and the frame loop index straight into them.
 * Each frame OnFrame brings the engine's node poses into the states, or hands a slot to TakeHand
 * when BareHands finds hands for it. While a hand tracking module is alive, it replaces the
 * mapping or the stored pose in several answers about hands.
 */
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>Head and motion controllers of any headset that the engine layer's XR devices speak for.</summary>
[FrameOrder(FrameOrder.BodyPartProviders)]
public partial class BodyPartManagerGenericXRImplementation : Component, I_BodyPartManagerImplementation
{
    /// <summary>
    /// Indexed by the number of the BPNode, so a slot must lie below BPNode.Count; a value outside
    /// that range throws.
    /// </summary>
    private readonly BodyPartKeyMapping[] m_bodyPartToKeymappingArray = new BodyPartKeyMapping[(int)BPNode.Count];
    private readonly BodypartNodeState[] m_nodeStateArray = new BodypartNodeState[(int)BPNode.Count];

    [Authored] private protected BodyPartKeyMapping[] m_keyMappings = [];

    /// <summary>Off for hands that do not tremble: smoothing would only make them lag.</summary>
    [Authored] private protected bool m_stabilizesHands = true;

    private protected AbstractInputController? m_localInput;

    protected override void OnCreated()
    {
        // Slots that no mapping names keep None, so MappingOf has a value to give for each of
        // them. If two mappings name the same body part, the later one wins.
        Array.Fill(m_bodyPartToKeymappingArray, BodyPartKeyMapping.None);
        foreach (BodyPartKeyMapping mapping in m_keyMappings)
            m_bodyPartToKeymappingArray[(int)mapping.bodypart] = mapping;
        // The array starts out full of nulls, and each slot needs an object of its own. Only the
        // two hands may be smoothed, and only if m_stabilizesHands is set; the head follows its
        // pose directly.
        for (int i = 0; i < m_nodeStateArray.Length; i++)
            m_nodeStateArray[i] = new BodypartNodeState { shouldStabilize = m_stabilizesHands && (BPNode)i is BPNode.LeftHand or BPNode.RightHand };
        World.Xr.TrackingAcquired += OnTrackingAquired;
        World.Xr.TrackingLost += OnTrackingLost;
        World.Xr.NodeAdded += OnBodyPartAdded;
        World.Xr.NodeRemoved += OnBodyPartRemoved;
        // The game manager may not exist yet, which leaves the input null until
        // OnLocalPlayerSpawned fetches it.
        m_localInput = GameManager.Instance.OrNull()?.GetLocalInput();
    }

    /// <summary>
    /// Takes back each subscription made in OnCreated; otherwise the XR events would go on calling
    /// a destroyed component.
    /// </summary>
    protected override void OnDestroyed()
    {
        World.Xr.TrackingAcquired -= OnTrackingAquired;
        World.Xr.TrackingLost -= OnTrackingLost;
        World.Xr.NodeAdded -= OnBodyPartAdded;
        World.Xr.NodeRemoved -= OnBodyPartRemoved;
    }

    [Notice]
    private void OnLocalPlayerSpawned(Player newPlayer) => m_localInput = GameManager.Instance.GetLocalInput();

    [Notice]
    private void OnLocalPlayerDespawned() => m_localInput = null;

    protected override void OnFrame()
    {
        foreach (XrNodeState state in World.Xr.Nodes)
        {
            // The cast works by number alone, so XrNode and BPNode must agree on the values of the
            // nodes that arrive here.
            var bodyPart = (BPNode)state.Node;
            if (BareHands(bodyPart) is { } hands)
            {
                TakeHand(hands, bodyPart);
                continue;
            }
            BodypartNodeState node = NodeOf(bodyPart);
            node.isTracked = state.IsTracked;
            node.inPointingPose = true;
            // An untracked node keeps its last pose and only its flag changes, so GetPosition and
            // GetRotation go on answering with where it was last seen.
            if (state.IsTracked)
                node.Follow(state.Position, state.Rotation, World.Clock.Delta);
        }
    }

    protected virtual void OnTrackingAquired(XrNodeState state) { }
    /// <summary>
    /// Clears the flag at once, without waiting for the next frame, and leaves the pose alone.
    /// </summary>
    protected virtual void OnTrackingLost(XrNodeState state) => NodeOf((BPNode)state.Node).isTracked = false;
    protected virtual void OnBodyPartAdded(XrNodeState state) { }
    protected virtual void OnBodyPartRemoved(XrNodeState state) => NodeOf((BPNode)state.Node).isTracked = false;

    private protected BodypartNodeState NodeOf(BPNode bodyPart) => m_nodeStateArray[(int)bodyPart];
    private protected BodyPartKeyMapping MappingOf(BPNode bodyPart) => m_bodyPartToKeymappingArray[(int)bodyPart];

    public virtual bool IsBodyPartActive(BPNode bodyPart) => NodeOf(bodyPart).isTracked;

    /// <summary>
    /// The order of the tests matters: a slot that is no hand is a Gamepad even while the hand
    /// tracking module is alive.
    /// </summary>
    public BPInputType GetBodyPartInputType(BPNode bodyPart) =>
        !IsHand(bodyPart) ? BPInputType.Gamepad : m_handTrackingModule.IsAlive() ? BPInputType.Hand : BPInputType.MotionControl;

    public virtual Vector3 GetPosition(BPNode bodyPart) => NodeOf(bodyPart).effectivePosition;
    public virtual Quaternion GetRotation(BPNode bodyPart) => NodeOf(bodyPart).effectiveRotation;

    public virtual Pose? GetPointer(BPNode bodyPart) =>
        IsHand(bodyPart) ? World.Xr.Rig.Hand(bodyPart == BPNode.LeftHand).Pointer : null;

    public virtual bool IsInPointingState(BPNode bodyPart) => NodeOf(bodyPart).inPointingPose;

    public bool GetIndexFingerPosition(BPNode bodyPart, out Vector3 position)
    {
        // The out value must be set first, because without a module the call is skipped and the
        // method returns false with a zero position.
        position = Vector3.Zero;
        return m_handTrackingModule.OrNull()?.GetIndexFingerPosition(bodyPart, out position) ?? false;
    }

    public bool GetCursorForHandDrawing(BPNode bodyPart, out Quaternion handToPinchCenterRotation, out Vector3 cursorOrigin)
    {
        if (m_handTrackingModule.OrNull() is { } module)
            return module.GetCursorForHandDrawing(bodyPart, out handToPinchCenterRotation, out cursorOrigin);
        // Without a module the cursor starts at the slot's own pose, and the answer is still true.
        handToPinchCenterRotation = GetRotation(bodyPart);
        cursorOrigin = GetPosition(bodyPart);
        return true;
    }

    public virtual Template? Get3DModelRig(BPNode bodyPart, bool forRemotePeer, out bool doParentAndManage)
    {
        // A tracked hand stands in its module already.
        doParentAndManage = forRemotePeer || !m_handTrackingModule.IsAlive();
        return null;
    }

    public void GetCursorConfig(BPNode bodyPart, out BodyPartCursorConfig cursorConfig)
    {
        BodyPartKeyMapping mapping = MappingOf(bodyPart);
        cursorConfig = new BodyPartCursorConfig
        {
            inputType = GetBodyPartInputType(bodyPart),
            idealUIDistance = mapping.m_idealUIdistance,
            idealContextUIDistance = mapping.m_idealContextUIdistance,
            minUIDistance = mapping.m_minUIDistance,
            cursorLerpFactor = mapping.m_cursorLerpFactor,
            cursorLerpBoost = mapping.m_cursorLerpBoost,
            cursorNumSamples = mapping.m_cursorNumSamples,
            usesTouchpadCursor = IsHand(bodyPart),
            localPositionOffset = mapping.m_positionOffset,
            localRotationOffset = Rotation.FromEuler(mapping.m_rotationOffset),
        };
        // Comes last, so that FitToBareHand receives a config which already holds the mapping's
        // distances and offsets.
        if (IsHand(bodyPart) && m_handTrackingModule.OrNull() is { } module)
            FitToBareHand(cursorConfig, module, bodyPart == BPNode.LeftHand);
    }

    public void GetHandUIConfig(BPNode bodyPart, out Vector3 localPositionOffset, out Quaternion localRotationOffset, out Transform? handUIParent)
    {
        // Set before the branch, as both ways out need it: neither the module's offsets nor the
        // mapping's come with a parent.
        handUIParent = null;
        if (IsHand(bodyPart) && m_handTrackingModule.OrNull() is { } module)
        {
            module.GetCHUIOffsets(bodyPart, out localPositionOffset, out localRotationOffset);
            return;
        }
        localPositionOffset = MappingOf(bodyPart).m_CHUIPositionOffset;
        localRotationOffset = Rotation.FromEuler(MappingOf(bodyPart).m_CHUIRotationOffset);
    }

    public Template? GetEditHandUIPrefabFor(BPNode bodyPart) =>
        bodyPart is BPNode.CenterEye or BPNode.LeftHand or BPNode.RightHand ? MappingOf(bodyPart).m_handUIPrefab : null;

    public bool SupportsEyeTracking() => false;
}
