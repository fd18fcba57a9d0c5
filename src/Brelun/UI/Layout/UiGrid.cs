/*
 * Divides the width equally among the columns and gives each row the height of the highest piece,
 * so measuring and placing agree.
 */
namespace Brelun.UI;

/// <summary>Puts its pieces into cells of one size, row by row.</summary>
internal sealed class UiGrid(int columns) : UiContainer
{
    private const float k_gap = UiStyle.k_betweenEquals;

    /// <summary>
    /// Rounds up: 7 pieces in 3 columns make (7 + 2) / 3 = 3 rows.
    /// </summary>
    private int Rows => (Parts.Count + columns - 1) / columns;

    protected override float LeastInnerWidth() =>
        WidestPart * columns + k_gap * (columns - 1);

    protected override float InnerHeightFor(float width) => Rows * (CellHeight(width) + k_gap) - k_gap;

    /// <summary>
    /// Spare height stays empty below the last row, as size.Y isn't used.
    /// </summary>
    protected override void PlaceParts(Vector2 corner, Vector2 size)
    {
        var cell = new Vector2(CellWidth(size.X), CellHeight(size.X));
        for (int i = 0; i < Parts.Count; i++)
        {
            // With 3 columns, index 4 lands in column 1, row 1, both counted from 0.
            var place = new Vector2(i % columns * (cell.X + k_gap), -(i / columns) * (cell.Y + k_gap));
            Vector2 room = Parts[i].GrowsWide ? cell : cell with { X = MathF.Min(cell.X, Parts[i].LeastWidth) };
            Parts[i].Place(MiddleOf(corner + place, room), room);
        }
    }

    private float CellWidth(float width) => (width - k_gap * (columns - 1)) / columns;
    private float CellHeight(float width) => Parts.Count == 0 ? 0 : Parts.Max(part => part.HeightFor(CellWidth(width)));
}
