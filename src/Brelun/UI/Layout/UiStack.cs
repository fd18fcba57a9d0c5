namespace Brelun.UI;

/// <summary>Puts all its pieces in one place: one of them is shown at a time.</summary>
internal sealed class UiStack : UiContainer
{
    /// <summary>Larger parts with the same upper left corner. They have no say in the size.</summary>
    internal List<UiBox> WideParts { get; } = [];

    /// <summary>Puts a wide piece in its place, given its corner and the size of the others.</summary>
    internal Action<UiBox, Vector2, Vector2>? PlaceWide { get; init; }

    protected override float LeastInnerWidth() => WidestPart;
    protected override float InnerHeightFor(float width) => Parts.Count == 0 ? 0 : Parts.Max(part => part.HeightFor(width));

    protected override void PlaceParts(Vector2 corner, Vector2 size)
    {
        foreach (UiBox part in Parts)
            part.Place(MiddleOf(corner, size), size);
        foreach (UiBox part in WideParts)
            PlaceWide!(part, corner, size);
    }
}
