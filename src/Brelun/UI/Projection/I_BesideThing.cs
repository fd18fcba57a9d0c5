namespace Brelun.UI;

/// <summary>A window that belongs to a thing and must not hide it.</summary>
public interface I_BesideThing
{
    /// <summary>In the world.</summary>
    Bounds? Thing { get; }

    /// <summary>What the window takes, around its place.</summary>
    Rect Room { get; }
}
