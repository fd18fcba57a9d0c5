namespace Brelun.Controls;

/// <summary>What decides over a driven hand in one frame.</summary>
internal readonly record struct HandInput
{
    internal required World World { get; init; }
    internal required Aim Aim { get; init; }

    /// <summary>Where in the window the user points. What is carried may be on its way there.</summary>
    internal required Vector2 PointedAt { get; init; }

    internal required Pose Head { get; init; }
    internal required float Delta { get; init; }

    /// <summary>This hand as the scene knows it; null until there is a player.</summary>
    internal BodyPart? BodyPart { get; init; }

    /// <summary>The tracker by which the hand takes things.</summary>
    internal BeaconTrackerEdit? Tracker { get; init; }

    /// <summary>A click has put something into the hand, which stays there until the next one.</summary>
    internal bool KeepsThing { get; init; }

    /// <summary>The user already takes something else: what is let go is at its place at once.</summary>
    internal bool IsHurried { get; init; }

    internal bool HoldsThing => BodyPart.OrNull() is { IsHoldingThing: true };

    /// <summary>Turns of the wheel: nearer or farther.</summary>
    internal float Push { get; init; }

    /// <summary>The user looks at the menu on the hand.</summary>
    internal bool ShowsMenu { get; init; }

    /// <summary>How much the held thing has grown since the last frame.</summary>
    internal float Growth { get; init; }

    /// <summary>How the wrist was turned since the last frame; null while it is not being turned.</summary>
    internal Quaternion? WristTurn { get; init; }

    /// <summary>When both hands take one thing, each stands this far beside its middle.</summary>
    internal Vector3 Spread { get; init; }
}
