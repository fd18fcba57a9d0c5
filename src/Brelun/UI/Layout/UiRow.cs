namespace Brelun.UI;

/// <summary>Puts its pieces side by side. Spare width goes to those that grow, so that they become equally wide where they can.</summary>
internal sealed class UiRow : UiContainer
{
    protected override float LeastInnerWidth() => Parts.Sum(part => part.LeastWidth) + Gaps();

    protected override float InnerHeightFor(float width)
    {
        float[] widths = Share(width);
        float height = 0;
        for (int i = 0; i < Parts.Count; i++)
            height = MathF.Max(height, Parts[i].HeightFor(widths[i]));
        return height;
    }

    protected override void PlaceParts(Vector2 corner, Vector2 size)
    {
        float[] widths = Share(size.X);
        for (int i = 0; i < Parts.Count; i++)
        {
            corner.X += GapBefore(i);
            // Columns reach from top to bottom, single widgets stand in the middle of the row.
            bool isHigh = Parts[i].Kind == UiKind.Column || Parts[i].GrowsHigh;
            var room = new Vector2(widths[i], isHigh ? size.Y : Parts[i].HeightFor(widths[i]));
            Parts[i].Place(MiddleOf(corner, new Vector2(widths[i], size.Y)), room);
            corner.X += widths[i];
        }
    }

    private float[] Share(float width)
    {
        float[] widths = [.. Parts.Select(part => part.LeastWidth)];
        var growing = Enumerable.Range(0, Parts.Count).Where(i => Parts[i].GrowsWide).ToList();
        float room = width - Gaps() - Parts.Where(part => !part.GrowsWide).Sum(part => part.LeastWidth);
        // Who needs more than an equal share keeps what it needs; the others share the rest.
        while (growing.Count > 0 && growing.FindIndex(i => widths[i] > room / growing.Count) is var wide and >= 0)
        {
            room -= widths[growing[wide]];
            growing.RemoveAt(wide);
        }
        foreach (int i in growing)
            widths[i] = room / growing.Count;
        return widths;
    }

    private float Gaps()
    {
        float sum = 0;
        for (int i = 1; i < Parts.Count; i++)
            sum += GapBefore(i);
        return sum;
    }
}
