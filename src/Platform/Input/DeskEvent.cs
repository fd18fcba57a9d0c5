namespace Platform.Input;

public enum DeskEventKind { Move, Wheel, KeyDown, KeyRepeat, KeyUp, ButtonDown, ButtonUp, Text, File, FocusLost }

/// <summary>One movement or press of mouse or keyboard.</summary>
public readonly record struct DeskEvent(DeskEventKind Kind)
{
    /// <summary>The least way that a hand moves the mouse, in parts of the window's height: a table may tremble.</summary>
    private const float k_leastWay = 0.002f;

    /// <summary>The key or mouse button.</summary>
    public Key Key { get; init; }

    /// <summary>The key that has this letter on an English keyboard.</summary>
    public Key Letter { get; init; }

    /// <summary>Where the mouse is, 0 to 1 from the window's lower left.</summary>
    public Vector2 Position { get; init; }

    /// <summary>How far the mouse has gone since its last event, in parts of the window's height; turns of the wheel in y.</summary>
    public Vector2 Way { get; init; }

    /// <summary>What was typed, or the path of a dropped file.</summary>
    public string? Text { get; init; }

    /// <summary>Whether somebody has the mouse in the hand.</summary>
    public bool IsByMouse => Kind is DeskEventKind.ButtonDown or DeskEventKind.Wheel || Kind == DeskEventKind.Move && Way.Length() >= k_leastWay;

    /// <summary>It presses or lets go of something: at most one such event counts in a frame.</summary>
    public bool IsEdge => Kind is DeskEventKind.KeyDown or DeskEventKind.KeyUp or DeskEventKind.ButtonDown or DeskEventKind.ButtonUp;
}
