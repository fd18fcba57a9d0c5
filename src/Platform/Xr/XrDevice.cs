namespace Platform.Xr;

[Flags]
public enum XrDeviceKinds
{
    None = 0,
    Left = 1,
    Right = 2,
    Controller = 4,
    HandTracking = 8,
}

/// <summary>An input device of the headset. Its features are asked by name; an unknown one answers false.</summary>
public sealed class XrDevice
{
    private readonly XrDevices m_owner;
    private readonly SimulatedHand m_hand;

    internal XrDevice(XrDevices owner, SimulatedHand hand, XrDeviceKinds kind)
    {
        m_owner = owner;
        m_hand = hand;
        Kinds = kind | (hand.IsLeft ? XrDeviceKinds.Left : XrDeviceKinds.Right);
    }

    public XrDeviceKinds Kinds { get; }
    public XrNode Node => m_hand.IsLeft ? XrNode.LeftHand : XrNode.RightHand;

    /// <summary>It is there: the hand is raised and holds the controller, or holds none.</summary>
    public bool IsValid => m_hand.IsRaised && m_owner.Rig.HasBareHands == ((Kinds & XrDeviceKinds.HandTracking) != 0);

    public bool SupportsImpulse => (Kinds & XrDeviceKinds.Controller) != 0;

    public bool TryGetFeature(string name, out bool value)
    {
        HandButtons button = name switch
        {
            "TriggerButton" or "Pinch" => HandButtons.Select,
            "GripButton" or "Fist" => HandButtons.Grab,
            "MenuButton" => HandButtons.Menu,
            _ => HandButtons.None,
        };
        value = IsValid && m_hand.Has(button);
        return IsValid && (button != HandButtons.None || name == "IsTracked" && (value = true));
    }

    public bool TryGetPose(out Pose pose)
    {
        pose = m_hand.Pose;
        if ((Kinds & XrDeviceKinds.HandTracking) != 0)
            pose = pose with { Rotation = pose.Rotation * m_hand.PalmTurn };
        return IsValid;
    }

    /// <summary>The joints of a bare hand: five fingers of five, thumb first. Its first one is the wrist.</summary>
    public bool TryGetHandBones(Span<Pose> bones)
    {
        if (!IsValid || (Kinds & XrDeviceKinds.HandTracking) == 0)
            return false;
        HandSkeleton.Place(m_hand, bones);
        return true;
    }

    /// <summary>A short buzz. Strength 0 to 1, time in seconds.</summary>
    public void SendImpulse(float strength, float seconds)
    {
        if (SupportsImpulse && IsValid)
            m_owner.Pulse(new XrImpulse(Node, strength, seconds));
    }
}

public readonly record struct XrImpulse(XrNode Node, float Strength, float Seconds);
