namespace Platform.Xr;

/// <summary>
/// The headset as a world sees it: tracked nodes, input devices and room services. Behind it stands the
/// <see cref="SimulatedRig"/>. Refreshed once a frame, before anything acts.
/// </summary>
public sealed class XrDevices
{
    private readonly XrNodeState[] m_nodes = new XrNodeState[6];
    private readonly XrDevice[] m_devices;

    internal XrDevices()
    {
        m_devices =
        [
            new XrDevice(this, Rig.Left, XrDeviceKinds.Controller),
            new XrDevice(this, Rig.Right, XrDeviceKinds.Controller),
            new XrDevice(this, Rig.Left, XrDeviceKinds.HandTracking),
            new XrDevice(this, Rig.Right, XrDeviceKinds.HandTracking),
        ];
        for (int i = 0; i < m_nodes.Length; i++)
            m_nodes[i] = new XrNodeState((XrNode)i, false, null, null);
        Refresh();
    }

    public event Action<XrNodeState>? TrackingAcquired;
    public event Action<XrNodeState>? TrackingLost;
    public event Action<XrNodeState>? NodeAdded;
    public event Action<XrNodeState>? NodeRemoved;

    /// <summary>A controller was asked to buzz.</summary>
    public event Action<XrImpulse>? ImpulseSent;

    public SimulatedRig Rig { get; } = new();

    /// <summary>Keeps anchors in the room; null on devices that can't.</summary>
    public I_AnchorSubsystem? Anchors { get; set; }

    /// <summary>Scans the room; null on devices that can't.</summary>
    public I_MeshSubsystem? Meshes { get; set; }

    /// <summary>Finds the planes of the room; null on devices that can't.</summary>
    public I_PlaneSubsystem? Planes { get; set; }

    /// <summary>Heights are measured from the floor.</summary>
    public bool HasFloorOrigin => true;

    public ReadOnlySpan<XrNodeState> Nodes => m_nodes;

    /// <summary>The first device that is there and has all of these kinds.</summary>
    public XrDevice? FindDevice(XrDeviceKinds kinds) =>
        Array.Find(m_devices, device => device.IsValid && (device.Kinds & kinds) == kinds);

    public XrDevice? DeviceAt(XrNode node) => Array.Find(m_devices, device => device.IsValid && device.Node == node);

    /// <summary>Answers which parts of the pose are known.</summary>
    public PoseParts GetHeadPose(out Pose pose)
    {
        pose = Rig.Head;
        return PoseParts.Position | PoseParts.Rotation;
    }

    internal void Refresh()
    {
        for (XrNode node = XrNode.LeftEye; node <= XrNode.Head; node++)
            Set(node, isTracked: true, Rig.Head);
        Set(XrNode.LeftHand, Rig.Left.IsRaised, Rig.Left.Pose);
        Set(XrNode.RightHand, Rig.Right.IsRaised, Rig.Right.Pose);
    }

    internal void Pulse(XrImpulse impulse) => ImpulseSent?.Invoke(impulse);

    private void Set(XrNode node, bool isTracked, Pose pose)
    {
        ref XrNodeState state = ref m_nodes[(int)node];
        bool wasTracked = state.IsTracked;
        state = new XrNodeState(node, isTracked, isTracked ? pose.Position : null, isTracked ? pose.Rotation : null);
        if (isTracked == wasTracked)
            return;
        (isTracked ? NodeAdded : TrackingLost)?.Invoke(state);
        (isTracked ? TrackingAcquired : NodeRemoved)?.Invoke(state);
    }
}

[Flags]
public enum PoseParts
{
    None = 0,
    Position = 1,
    Rotation = 2,
}
