namespace Platform.Xr;

/// <summary>A game controller: a real one, keys that stand for one, or both together.</summary>
public sealed class SimulatedGamepad
{
    /// <summary>x right, y up, each -1 to 1.</summary>
    public Vector2 LeftStick { get; set; }

    public Vector2 RightStick { get; set; }

    /// <summary>How far the left trigger is pulled, from 0 to 1.</summary>
    public float LeftTrigger { get; set; }

    public float RightTrigger { get; set; }
    public GamepadButtons Buttons { get; set; }

    public bool Has(GamepadButtons button) => (Buttons & button) != 0;
}

[Flags]
public enum GamepadButtons
{
    None = 0,
    A = 1,
    B = 2,
    X = 4,
    Y = 8,
    LeftBumper = 16,
    RightBumper = 32,
    LeftStick = 64,
    RightStick = 128,
    Back = 256,
    Start = 512,
}
