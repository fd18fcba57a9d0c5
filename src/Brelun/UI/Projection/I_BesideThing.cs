namespace Brelun.UI;

/// <summary>A window that belongs to a thing and must not hide it.</summary>
public interface I_BesideThing
{
    BoxCollider? Thing { get; }

    /// <summary>Boxes of other things that the window should rather not hide either.</summary>
    IEnumerable<BoxCollider> Others { get; }

    /// <summary>Called when the window can't but hide something: others may step aside for it.</summary>
    void MakeRoom();

    /// <summary>What the window takes, around its place.</summary>
    Rect Room { get; }
}
