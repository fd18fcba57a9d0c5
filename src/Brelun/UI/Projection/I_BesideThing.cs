namespace Brelun.UI;

/// <summary>A window that belongs to a thing and must not hide it.</summary>
public interface I_BesideThing
{
    BoxCollider? Thing { get; }

    /// <summary>They are rather not hidden either.</summary>
    IEnumerable<BoxCollider> Others { get; }

    /// <summary>It can't but hide something: other windows may step aside for it.</summary>
    void MakeRoom();

    /// <summary>What the window takes, around its place.</summary>
    Rect Room { get; }
}
