namespace Brelun.UI;

/// <summary>Puts its pieces one below the other from the left edge on, each as wide as the column if it can grow.</summary>
internal sealed class UiColumn : UiContainer
{
    protected override float LeastInnerWidth() => WidestPart;

    protected override float InnerHeightFor(float width)
    {
        float height = 0;
        for (int i = 0; i < Parts.Count; i++)
            height += Parts[i].HeightFor(width) + GapBefore(i);
        return height;
    }

    protected override void PlaceParts(Vector2 corner, Vector2 size)
    {
        float spare = MathF.Max(0, size.Y - InnerHeightFor(size.X));
        int growing = Parts.Count(part => part.GrowsHigh);
        for (int i = 0; i < Parts.Count; i++)
        {
            corner.Y -= GapBefore(i);
            float width = Parts[i].GrowsWide ? size.X : Parts[i].LeastWidth;
            var room = new Vector2(width, Parts[i].HeightFor(width) + (Parts[i].GrowsHigh ? spare / growing : 0));
            Parts[i].Place(MiddleOf(corner, room), room);
            corner.Y -= room.Y;
        }
    }
}
