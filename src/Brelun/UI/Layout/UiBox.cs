namespace Brelun.UI;

/// <summary>What decides how much room two neighbours keep between them.</summary>
internal enum UiKind { Slab, Tray, Slider, Title, Text, Picture, Column, Mixed, Space }

/// <summary>
/// A piece of a layout. First it is asked how wide it must be and how high it then gets, then it is put in its place.
/// Lengths are in metres.
/// </summary>
internal abstract class UiBox
{
    internal abstract UiKind Kind { get; }

    /// <summary>Shows, hides and moves the piece as a whole. Containers without one put their pieces below the object around.</summary>
    internal SceneObject? Object { get; init; }

    /// <summary>Takes its share of spare width in a row.</summary>
    internal bool GrowsWide { get; init; } = true;

    /// <summary>Takes its share of spare height in a column.</summary>
    internal bool GrowsHigh { get; init; }

    internal abstract float LeastWidth { get; }
    internal abstract float HeightFor(float width);

    /// <param name="middle">In the frame of the object that the piece hangs below.</param>
    internal abstract void Place(Vector2 middle, Vector2 size);
}

/// <summary>A piece without pieces of its own.</summary>
internal sealed class UiLeaf(UiKind kind, float leastWidth, Func<float, float> heightFor, Action<Vector2, Vector2> place) : UiBox
{
    internal UiLeaf(UiKind kind, float leastWidth, float height, Action<Vector2, Vector2> place) : this(kind, leastWidth, _ => height, place) { }

    internal override UiKind Kind => kind;
    internal override float LeastWidth => leastWidth;
    internal override float HeightFor(float width) => heightFor(width);
    internal override void Place(Vector2 middle, Vector2 size) => place(middle, size);
}
