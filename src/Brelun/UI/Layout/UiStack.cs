namespace Brelun.UI;

/// <summary>All in one place, for pieces of which one is shown at a time.</summary>
internal sealed class UiStack : UiContainer
{
    protected override float LeastInnerWidth() => WidestPart;
    protected override float InnerHeightFor(float width) => Parts.Count == 0 ? 0 : Parts.Max(part => part.HeightFor(width));

    protected override void PlaceParts(Vector2 corner, Vector2 size)
    {
        foreach (UiBox part in Parts)
            part.Place(MiddleOf(corner, size), size);
    }
}
