namespace Platform.Maths;

/// <summary>A few boxes around a shape, which leave out the room between its parts, as below wings and between legs.</summary>
public static class FewBoxes
{
    /// <summary>Parts of each side in which the shape is measured.</summary>
    private const int k_cells = 5;

    /// <summary>Parts of each cell's side in which it is measured whether there is a way out of the shape.</summary>
    private const int k_finer = 3;

    /// <summary>Part of the whole by which two boxes may grow to become one, though there might be more.</summary>
    private const float k_mayGrow = 0.01f;

    /// <summary>Part of the longest side that a box is thick at least: what is flat would else count for nothing.</summary>
    private const float k_thinnest = 0.02f;

    /// <param name="pieces">Boxes around all that belongs to the shape, as its triangles.</param>
    /// <param name="most">Boxes at most.</param>
    public static List<Bounds> Around(IReadOnlyCollection<Bounds> pieces, int most)
    {
        if (pieces.Count == 0)
            return [];
        Bounds whole = pieces.Aggregate(static (all, piece) => all.With(piece));
        var thinnest = new Vector3(k_thinnest * MathF.Max(whole.Size.X, MathF.Max(whole.Size.Y, whole.Size.Z)));
        Vector3 cell = Vector3.Max(whole.Size, thinnest) / k_cells;
        List<Bounds> boxes = Cut([.. pieces, .. FindInside(pieces, whole.Min, cell / k_finer)], whole.Min, cell);
        while (boxes.Count > 1 && FindPair(boxes, thinnest) is var pair && (boxes.Count > most || pair.Growth < k_mayGrow * RoomOf(whole, thinnest)))
        {
            boxes[pair.First] = boxes[pair.First].With(boxes[pair.Second]);
            boxes.RemoveAt(pair.Second);
        }
        return boxes;
    }

    /// <summary>A box for each cell around what lies in it.</summary>
    private static List<Bounds> Cut(IEnumerable<Bounds> pieces, Vector3 corner, Vector3 cell)
    {
        var cells = new Dictionary<Vector3, Bounds>();
        foreach (Bounds piece in pieces)
            foreach (Vector3 place in FindCells(piece, corner, cell, k_cells))
            {
                Vector3 min = corner + place * cell;
                Bounds part = Bounds.FromMinMax(Vector3.Max(piece.Min, min), Vector3.Min(piece.Max, min + cell));
                cells[place] = cells.TryGetValue(place, out Bounds others) ? others.With(part) : part;
            }
        return [.. cells.Values];
    }

    /// <summary>What the pieces enclose: of a closed shape they are only its skin.</summary>
    private static IEnumerable<Bounds> FindInside(IEnumerable<Bounds> pieces, Vector3 corner, Vector3 cell)
    {
        const int count = k_cells * k_finer;
        HashSet<Vector3> seen = [.. pieces.SelectMany(piece => FindCells(piece, corner, cell, count))];
        var outside = new Stack<Vector3>([new Vector3(-1)]);
        while (outside.TryPop(out Vector3 place))
            foreach (Vector3 way in (ReadOnlySpan<Vector3>)[Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitX, -Vector3.UnitY, -Vector3.UnitZ])
                if (Vector3.Clamp(place + way, new Vector3(-1), new Vector3(count)) == place + way && seen.Add(place + way))
                    outside.Push(place + way);
        return FindCells(new Bounds(corner, new Vector3(float.PositiveInfinity)), corner, cell, count).Where(place => !seen.Contains(place))
            .Select(place => Bounds.FromMinMax(corner + place * cell, corner + (place + Vector3.One) * cell));
    }

    /// <summary>The cells in which a piece lies.</summary>
    /// <param name="count">On each side.</param>
    private static IEnumerable<Vector3> FindCells(Bounds piece, Vector3 corner, Vector3 cell, int count)
    {
        Vector3 first = CellOf(piece.Min), last = CellOf(piece.Max);
        for (float x = first.X; x <= last.X; x++)
            for (float y = first.Y; y <= last.Y; y++)
                for (float z = first.Z; z <= last.Z; z++)
                    yield return new Vector3(x, y, z);

        Vector3 CellOf(Vector3 point)
        {
            Vector3 at = Vector3.Clamp((point - corner) / cell, Vector3.Zero, new Vector3(count - 1));
            return new Vector3(MathF.Floor(at.X), MathF.Floor(at.Y), MathF.Floor(at.Z));
        }
    }

    /// <summary>The two boxes that grow least if they become one.</summary>
    private static (int First, int Second, float Growth) FindPair(List<Bounds> boxes, Vector3 thinnest)
    {
        (int First, int Second, float Growth) best = (0, 1, float.PositiveInfinity);
        float[] rooms = [.. boxes.Select(box => RoomOf(box, thinnest))];
        for (int i = 0; i < boxes.Count; i++)
            for (int j = i + 1; j < boxes.Count; j++)
                if (RoomOf(boxes[i].With(boxes[j]), thinnest) - rooms[i] - rooms[j] is var growth && growth < best.Growth)
                    best = (i, j, growth);
        return best;
    }

    private static float RoomOf(Bounds box, Vector3 thinnest)
    {
        Vector3 size = Vector3.Max(box.Size, thinnest);
        return size.X * size.Y * size.Z;
    }
}
