namespace Platform.Xr;

/// <summary>A phone in the right hand that serves as a controller.</summary>
public sealed class SimulatedPhone
{
    /// <summary>Where a finger touches the pad on its screen, -1 to 1 from its middle, right and up.</summary>
    public Vector2? Touch { get; set; }

    public PhoneButtons Buttons { get; set; }
}

[Flags]
public enum PhoneButtons
{
    None = 0,
    Trigger = 1,
    App = 2,
    Home = 4,
}
