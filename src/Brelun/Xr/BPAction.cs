namespace Brelun.Xr;

/// <summary>What a body part can do besides pointing.</summary>
public enum BPAction
{
    Menu = 0,

    /// <summary>The trigger, or a pinch.</summary>
    Select = 1,

    /// <summary>Grip button or fist.</summary>
    Grab = 2,

    TouchpadPress = 3,
    SecondarySelect = 4,
    Cancel = 5,
    Count = 6,
}
