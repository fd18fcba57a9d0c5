namespace Platform.Xr;

/// <summary>A hand with or without a controller in it.</summary>
public sealed class SimulatedHand(bool isLeft)
{
    public bool IsLeft { get; } = isLeft;

    /// <summary>Where it points from and to; for a bare hand the web between thumb and index.</summary>
    public Pose Pose { get; set; } = new(new Vector3(isLeft ? -0.175f : 0.175f, 1.42f, 0.55f), Quaternion.Identity);

    /// <summary>
    /// The pointer that a mouse has chosen, in the hand's frame; none where the hand itself points. Usually the two are
    /// one; past what stands before the hand and not before the eyes, it points from elsewhere.
    /// </summary>
    public Pose? Pointer { get; set; }

    /// <summary>How a bare hand's palm is turned against where it points.</summary>
    public Quaternion PalmTurn { get; set; } = Quaternion.Identity;

    /// <summary>The hand is in view of the tracking.</summary>
    public bool IsRaised { get; set; }

    public HandButtons Buttons { get; set; }

    /// <summary>How far the trigger is pulled, 0 to 1.</summary>
    public float Trigger { get; set; }

    /// <summary>Where the thumb touches the touchpad, in its unit disc, y up.</summary>
    public Vector2? Thumb { get; set; }

    /// <summary>A bare hand stretches its index finger to touch something.</summary>
    public bool IsTouching { get; set; }

    /// <summary>Metres before the real hand, along its palm, at which a bare one is shown and counts.</summary>
    public float Lead { get; set; }

    /// <summary>Where the program sees it.</summary>
    public Pose Seen => Pose with { Position = Pose.ToWorld(LocalLead) };

    /// <summary>The tip of the index finger in the hand's frame, as it is seen.</summary>
    public Vector3 Fingertip => HandSkeleton.FindFingertip(this);

    public Vector3 LocalLead => PalmTurn.Rotate(new Vector3(0, 0, Lead));

    /// <summary>It points wherever it is held, and touches no widget that its finger comes near.</summary>
    public bool IsLedByMouse { get; set; }

    public bool Has(HandButtons button) => (Buttons & button) != 0;

    public void Set(HandButtons button, bool isHeld) => Buttons = isHeld ? Buttons | button : Buttons & ~button;

    /// <summary>Pulls the trigger, 0 to 1, and its button with it: whoever sees the one sees the other.</summary>
    public void PullTrigger(float strength)
    {
        Trigger = strength;
        Set(HandButtons.Select, strength > 0);
    }

    public void ReleaseAll()
    {
        Buttons = HandButtons.None;
        Trigger = 0;
        IsTouching = false;
        Thumb = null;
    }
}

[Flags]
public enum HandButtons
{
    None = 0,
    Select = 1,
    Grab = 2,
    Menu = 4,
    Cancel = 8,
    SecondSelect = 16,
    TouchpadPress = 32,
}
