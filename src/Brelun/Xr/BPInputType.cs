namespace Brelun.Xr;

/// <summary>What kind of device drives a body part.</summary>
public enum BPInputType
{
    Hand = 0,
    MotionControl = 1,
    PhoneScreen = 2,
    Gamepad = 3,

    /// <summary>Fed by an <see cref="I_BodyPartVirtualDataSource"/>.</summary>
    Virtual = 4,

    Count = 5,
}

public enum BPAxis
{
    Vertical = 0,
    Horizontal = 1,
}
