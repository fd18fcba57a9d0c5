namespace Platform.Xr;

/// <summary>Tracked places of a headset. Only these are reported.</summary>
public enum XrNode
{
    LeftEye = 0,
    RightEye = 1,
    CenterEye = 2,
    Head = 3,
    LeftHand = 4,
    RightHand = 5,
}

/// <summary>What the tracking knows of a node in this frame.</summary>
public readonly record struct XrNodeState(XrNode Node, bool IsTracked, Vector3? Position, Quaternion? Rotation);
