namespace Platform.Xr;

/// <summary>A phone in the right hand that serves as a controller.</summary>
public sealed class SimulatedPhone
{
    /// <summary>Where a finger touches the screen, 0 to 1 from the lower left.</summary>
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
