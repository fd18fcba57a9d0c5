namespace Brelun.UI;

/// <summary>Arranges further pieces. With an object of its own it can be shown, hidden and moved as a whole.</summary>
internal abstract class UiContainer : UiBox
{
    private float? m_leastWidth;

    internal List<UiBox> Parts { get; } = [];

    /// <summary>Its kind, which decides how far its neighbours are; by default that of its pieces.</summary>
    internal UiKind? OwnKind { get; init; }

    internal override UiKind Kind =>
        OwnKind ?? (Parts.Select(part => part.Kind).Where(kind => kind != UiKind.Space).Distinct().Take(2).ToArray() is [var only] ? only : UiKind.Mixed);

    internal Vector2 Padding { get; init; }

    /// <summary>How far its ground stands above the ground around.</summary>
    internal float Lift { get; init; }

    /// <summary>Overrides what the pieces need.</summary>
    internal float? Width { get; set; }

    /// <summary>Height that is kept free for what may come, so that states don't change the size of a window.</summary>
    internal float LeastHeight { get; init; }

    /// <summary>Of all that is in it, if it has an object of its own: what matters most may be larger than the rest.</summary>
    internal float Scale { get; init; } = 1;

    /// <summary>Called with its size when it is put in its place.</summary>
    internal Action<Vector2>? OnPlaced { get; set; }

    internal sealed override float LeastWidth => m_leastWidth ??= Width ?? (LeastInnerWidth() + 2 * Padding.X) * Scale;
    internal sealed override float HeightFor(float width) => MathF.Max(LeastHeight, (InnerHeightFor(width / Scale - 2 * Padding.X) + 2 * Padding.Y) * Scale);

    internal sealed override void Place(Vector2 middle, Vector2 size)
    {
        if (Object.IsAlive())
        {
            Object.Transform.LocalPosition = new Vector3(middle, -Lift);
            Object.Transform.LocalScale = new Vector3(Scale);
            size /= Scale;
            middle = Vector2.Zero;
        }
        OnPlaced?.Invoke(size);
        Vector2 inner = size - 2 * Padding;
        PlaceParts(middle + new Vector2(-inner.X, inner.Y) / 2, inner);
    }

    protected abstract float LeastInnerWidth();
    protected abstract float InnerHeightFor(float width);

    /// <param name="corner">The upper left one.</param>
    protected abstract void PlaceParts(Vector2 corner, Vector2 size);

    protected float WidestPart => Parts.Count == 0 ? 0 : Parts.Max(part => part.LeastWidth);

    protected float GapBefore(int i) => i == 0 ? 0 : GapBetween(Parts[i - 1], Parts[i]);

    private static float GapBetween(UiBox a, UiBox b) => (a.Kind, b.Kind) switch
    {
        (UiKind.Title, _) => UiStyle.k_belowTitle,
        (UiKind.Text, UiKind.Text) => UiStyle.k_betweenTexts,
        // A text says what the widget below it is for.
        (UiKind.Text, UiKind.Slab or UiKind.Tray) => UiStyle.k_belowText,
        (UiKind.Space, _) or (_, UiKind.Space) => 0,
        (UiKind.Slider, UiKind.Slider) => UiStyle.k_betweenSliders,
        (UiKind.Column, UiKind.Column) => UiStyle.k_betweenColumns,
        _ => a.Kind == b.Kind ? UiStyle.k_betweenEquals : UiStyle.k_betweenGroups,
    };

    internal static Vector2 MiddleOf(Vector2 corner, Vector2 size) => corner + new Vector2(size.X, -size.Y) / 2;
}
