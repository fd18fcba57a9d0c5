namespace Brelun.House;

/// <summary>Walls, ceiling and boards of the floor. Vertex alpha tells how much light from around reaches a place.</summary>
internal static class HomeShell
{
    private const float k_cell = 0.35f;
    private const float k_dado = 0.86f;

    internal static readonly Vector3 s_min = new(-2.7f, 0, -2.9f);
    internal static readonly Vector3 s_max = new(3.3f, 2.8f, 3.9f);

    /// <summary>The board at the foot of the walls and the rail along them: where they begin, how high they are, and how far they reach into the room.</summary>
    internal static readonly (float Foot, float Height, float Depth)[] s_trims = [(0, 0.1f, 0.014f), (k_dado - 0.0175f, 0.035f, 0.018f)];

    private static readonly Colour s_upperWall = Colour.Hex("F5EBDA");
    private static readonly Colour s_lowerWall = Colour.Hex("E6D4BA");
    private static readonly Colour s_ceiling = Colour.Hex("F4EBDB");
    private static readonly Colour s_trim = Colour.Hex("F7EFE0");

    /// <summary>Colour of the gaps between boards. They are wide and faint: thin dark lines would break into dots from afar.</summary>
    private static readonly Colour s_gap = Colour.Hex("A47B55");
    private static readonly Colour[] s_boards = [Colour.Hex("B98D62"), Colour.Hex("C0956A"), Colour.Hex("B2865C"), Colour.Hex("C59B70")];

    private static readonly Lazy<Mesh[]> s_walls = new(MakeWalls), s_floor = new(() => [.. MakeFloor()]);

    /// <summary>Walls and ceiling, in pieces that each lie in another light, and of which furniture hides some whole.</summary>
    internal static Mesh[] Walls => s_walls.Value;

    /// <summary>The boards of the floor, in pieces that furniture may hide whole.</summary>
    internal static Mesh[] Floor => s_floor.Value;

    private static Mesh[] MakeWalls()
    {
        Vector3 size = s_max - s_min, across = Vector3.UnitX * size.X, along = Vector3.UnitZ * size.Z;
        return
        [
            .. MakeWall(s_min, along),
            .. MakeWall(s_min + along, across),
            .. MakeWall(s_max with { Y = 0 }, -along),
            .. MakeWall(s_min + across, -across),
            MakeCeiling(s_min + Vector3.UnitY * size.Y, across, along),
        ];
    }

    /// <summary>Makes a wall from one corner to the next, clockwise seen from above, so that it faces the room.</summary>
    private static IEnumerable<Mesh> MakeWall(Vector3 from, Vector3 way)
    {
        const int pieces = 5;
        return Enumerable.Range(0, pieces).Select(i => MakePiece(from + way * ((float)i / pieces), way / pieces));
    }

    private static Mesh MakePiece(Vector3 corner, Vector3 way)
    {
        var builder = new MeshBuilder();
        Vector3 up = Vector3.UnitY, inward = Vector3.Normalize(Vector3.Cross(up, way));
        Vector4[] holes = inward.X > 0.5f ? [.. HomeWindows.Holes] : [];
        AddBands(0, k_dado, s_lowerWall);
        AddBands(k_dado, s_max.Y, s_upperWall);
        foreach ((float foot, float width, float depth) in s_trims)
            AddTrim(foot, width, depth);
        // The rail's shade.
        AddStrip(up * (k_dado - 0.034f) + inward * 0.001f, up * 0.0165f, s_lowerWall * 0.8f);
        return builder.ToMesh("Wall");

        // From one edge of a window to the next, so that each band is whole or cut from top to bottom.
        void AddBands(float foot, float top, Colour colour)
        {
            float[] edges = [foot, .. holes.SelectMany(hole => (float[])[hole.Z, hole.W]).Where(edge => edge > foot && edge < top).Distinct().Order(), top];
            for (int i = 0; i + 1 < edges.Length; i++)
                AddStrip(up * edges[i], up * (edges[i + 1] - edges[i]), colour);
        }

        // All along the piece but where a window is.
        void AddStrip(Vector3 foot, Vector3 side, Colour colour)
        {
            float height = foot.Y + side.Y / 2, at = corner.Z, end = corner.Z + way.Z;
            foreach (Vector4 hole in holes.Where(hole => height > hole.Z && height < hole.W && hole.X < end && hole.Y > at).OrderBy(hole => hole.X))
            {
                if (hole.X > at)
                    AddArea(builder, foot + corner with { Z = at }, side, way with { Z = hole.X - at }, colour);
                at = hole.Y;
            }
            if (holes.Length == 0)
                AddArea(builder, foot + corner, side, way, colour);
            else if (at < end)
                AddArea(builder, foot + corner with { Z = at }, side, way with { Z = end - at }, colour);
        }

        void AddTrim(float height, float width, float depth)
        {
            Vector3 foot = up * height + inward * depth;
            AddStrip(foot, up * width, s_trim);
            AddStrip(foot + up * width, -inward * depth, s_trim);
            if (height > 0)
                AddStrip(foot - inward * depth, inward * depth, s_trim);
        }
    }

    private static Mesh MakeCeiling(Vector3 from, Vector3 across, Vector3 along)
    {
        var builder = new MeshBuilder();
        AddArea(builder, from, across, along, s_ceiling);
        return builder.ToMesh("Ceiling");
    }

    private static IEnumerable<Mesh> MakeFloor()
    {
        const float width = 0.15f, gap = 0.005f, piece = 1.05f;
        var random = new Random(11);
        var pieces = new Dictionary<(int, int), MeshBuilder>();
        for (float x = s_min.X; x < s_max.X - 0.01f; x += width)
            for (float z = s_min.Z - random.NextSingle(); z < s_max.Z;)
            {
                float end = z + 1.1f + 0.9f * random.NextSingle(), from = MathF.Max(z, s_min.Z), to = MathF.Min(end, s_max.Z);
                z = end;
                if (to <= from + gap)
                    continue;
                (int, int) place = ((int)((x - s_min.X) / piece + 0.01f), (int)(((from + to) / 2 - s_min.Z) / piece));
                if (!pieces.TryGetValue(place, out MeshBuilder? builder))
                    pieces[place] = builder = new MeshBuilder();
                Vector3 corner = new(x, 0, from), along = Vector3.UnitZ * (to - from - gap), across = Vector3.UnitX * (width - gap);
                AddArea(builder, corner, along, across, s_boards[random.Next(s_boards.Length)]);
                AddArea(builder, corner + across, along, Vector3.UnitX * gap, s_gap, cell: 2);
                AddArea(builder, corner + along, Vector3.UnitZ * gap, Vector3.UnitX * width, s_gap, cell: 2);
            }
        // Boards of different lengths leave points open between them: below lies no light.
        var ground = new MeshBuilder();
        Vector3 size = s_max - s_min;
        AddArea(ground, s_min with { Y = -gap }, Vector3.UnitZ * size.Z, Vector3.UnitX * size.X, s_gap, cell: 2);
        return pieces.Values.Append(ground).Select(builder => builder.ToMesh("Floor"));
    }

    /// <summary>Adds a rectangle in cells small enough for its shade. It faces the cross product of its sides.</summary>
    private static void AddArea(MeshBuilder builder, Vector3 from, Vector3 up, Vector3 way, Colour colour, float cell = k_cell)
    {
        int rows = (int)MathF.Ceiling(up.Length() / cell), columns = (int)MathF.Ceiling(way.Length() / cell), first = builder.VertexCount;
        Vector3 normal = Vector3.Normalize(Vector3.Cross(up, way));
        for (int row = 0; row <= rows; row++)
            for (int column = 0; column <= columns; column++)
            {
                Vector3 place = from + up * ((float)row / rows) + way * ((float)column / columns);
                builder.Colour = colour.WithAlpha(OpennessAt(place, normal)).ToBytes();
                builder.AddVertex(place, normal);
            }
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
            {
                int at = first + row * (columns + 1) + column, above = at + columns + 1;
                builder.AddQuad(at, above, above + 1, at + 1);
            }
    }

    /// <summary>How much light comes to a place: half as much in corners as 70 cm away from them, and less below furniture.</summary>
    private static float OpennessAt(Vector3 place, Vector3 normal)
    {
        bool isFloor = normal.Y > 0.5f && place.Y < 0.01f;
        if (normal.Y > 0.5f && !isFloor)
            return 1;
        float open = isFloor ? 0.8f : 1;
        for (int axis = 0; axis < 3; axis++)
            if (MathF.Abs(normal[axis]) < 0.5f)
                open *= Corner(place[axis] - s_min[axis]) * Corner(s_max[axis] - place[axis]);
        if (isFloor)
            open *= Below(place, HomeRoom.TableTop, new Vector2(0.9f, 0.4f), 0.75f);
        foreach (Furniture piece in HomeFurniture.s_all)
            if (isFloor && piece.DarkFloor is { } below)
                open *= Below(place, piece.Place, below.Half, below.Open);
        return MathF.Max(open, 0.3f);

        static float Corner(float distance) => Scalar.Lerp(0.5f, 1, MathF.Sqrt(Scalar.Clamp01(distance / 0.7f)));
    }

    private static float Below(Vector3 place, Vector3 middle, Vector2 half, float open)
    {
        Vector3 away = Vector3.Abs(place - middle);
        Vector2 outside = Vector2.Max(away.FromAbove() - half, Vector2.Zero);
        return Scalar.Lerp(open, 1, outside.Length() / 0.4f);
    }
}
