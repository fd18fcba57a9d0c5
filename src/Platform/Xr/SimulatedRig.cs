namespace Platform.Xr;

/// <summary>
/// Head, hands, game controller and phone of the person at the desk, as plain state. A person writes it through the
/// window's controls, a script through the driver; <see cref="XrDevices"/> and
/// <see cref="Input.NamedInputs"/> show it to everybody else as devices.
/// </summary>
public sealed class SimulatedRig
{
    /// <summary>Where the eyes are, and which way they look.</summary>
    public Pose Head { get; set; } = new(new Vector3(0, 1.6f, 0), Quaternion.Identity);

    /// <summary>Where the person starts and comes back to.</summary>
    public Pose Place { get; set; } = new(new Vector3(0, 1.6f, 0), Rotation.FromEuler(20, 0, 0));

    public SimulatedHand Left { get; } = new(isLeft: true);
    public SimulatedHand Right { get; } = new(isLeft: false) { IsRaised = true };
    public SimulatedGamepad Gamepad { get; } = new();
    public SimulatedPhone Phone { get; } = new();

    public bool HasBareHands { get; set; }

    public bool IsLedByMouse => Right.IsLedByMouse || Left.IsLedByMouse;

    public SimulatedHand Hand(bool isLeft) => isLeft ? Left : Right;

    /// <summary>Moves the head; the hands go along as they are held.</summary>
    public void MoveTo(Pose head)
    {
        foreach (SimulatedHand hand in (ReadOnlySpan<SimulatedHand>)[Left, Right])
            hand.Pose = head.ToWorld(Head.ToLocal(hand.Pose));
        Head = head;
    }
}
