namespace Platform.Text;

/// <summary>
/// Copies the letters of a text into a mesh: part 0 holds the faces, part 1 the walls. Arrays that are long enough are
/// used again; what is left of them holds empty triangles.
/// </summary>
internal ref struct TextMeshWriter
{
    /// <summary>
    /// Metres: letters that are less deep get no walls. Those would be thinner than a pixel where a text can be read, and more than half of its triangles.
    /// </summary>
    private const float k_leastWall = 0.001f;

    /// <summary>How deep the plates of solid letters lie in them, from both sides, as a part of their depth.</summary>
    private const float k_plateAt = 0.28f;

    /// <summary>The faces of solid letters take light as if they leaned back by 35 degrees: bright ones stay bright in the shade.</summary>
    private static readonly Vector3 s_solidFront = new(0, 0.574f, -0.819f), s_solidBack = new(0, 0.574f, 0.819f);

    private readonly Mesh m_mesh;
    private readonly TextStyle m_style;
    private readonly Colour32 m_sideColour;
    private readonly Span<Vector3> m_points;
    private readonly Span<Vector3> m_normals;
    private readonly Span<Colour32> m_colours;
    private readonly Span<int> m_faces;
    private readonly Span<int> m_walls;
    private int m_pointCount;
    private int m_faceCount;
    private int m_wallCount;

    private TextMeshWriter(Mesh mesh, in TextStyle style, int points, int faces, int walls)
    {
        m_mesh = mesh;
        m_style = style;
        m_sideColour = style.SideColour.ToBytes();
        // Triangles that are left over need a corner.
        bool isExact = style.IsSolid || points == 0;
        m_points = mesh.Vertices = Fit(mesh.Vertices, points, isExact);
        m_normals = mesh.Normals = Fit(mesh.Normals, mesh.Vertices.Length, true);
        m_colours = mesh.Colours = Fit(mesh.Colours, mesh.Vertices.Length, true);
        bool isNew = mesh.SubMeshes.Length != 2;
        int[] faceIndices = Fit(isNew ? [] : mesh.SubMeshes[0], faces, isExact);
        int[] wallIndices = Fit(isNew ? [] : mesh.SubMeshes[1], walls, isExact);
        if (isNew || faceIndices != mesh.SubMeshes[0] || wallIndices != mesh.SubMeshes[1])
            mesh.SubMeshes = [faceIndices, wallIndices];
        m_faces = faceIndices;
        m_walls = wallIndices;
    }

    internal static void Write(ReadOnlySpan<PlacedLetter> letters, in TextStyle style, Mesh mesh)
    {
        int points = 0, faces = 0, walls = 0;
        foreach (ref readonly PlacedLetter letter in letters)
        {
            GlyphShape shape = letter.Shape;
            int sides = style.IsSolid ? 2 : 1;
            GlyphShape plate = PlateOf(letter, style);
            points += CountPoints(shape, letter, style) + plate.FacePoints.Length;
            faces += shape.FaceIndices.Length * sides + plate.FaceIndices.Length;
            if (HasWalls(letter, style))
                walls += shape.WallEdges.Length * 3;
        }
        var writer = new TextMeshWriter(mesh, style, points, faces, walls);
        foreach (ref readonly PlacedLetter letter in letters)
            writer.Add(letter);
        writer.Finish();
    }

    /// <summary>Counts the points of solid letters with their plates, before anything is written.</summary>
    internal static long CountPoints(ReadOnlySpan<PlacedLetter> letters, in TextStyle style)
    {
        long points = 0;
        foreach (ref readonly PlacedLetter letter in letters)
            points += CountPoints(letter.Shape, letter, style) + CountPoints(letter.Plate, letter, style);
        return points;
    }

    private static int CountPoints(GlyphShape shape, in PlacedLetter letter, in TextStyle style) =>
        shape.FacePoints.Length * (style.IsSolid ? 2 : 1) + (HasWalls(letter, style) ? shape.WallPoints.Length * 2 : 0);

    /// <summary>The plates of solid letters, which are a mesh of their own: only the letters are measured and touched.</summary>
    internal static void WritePlates(ReadOnlySpan<PlacedLetter> letters, in TextStyle style, Mesh mesh)
    {
        PlacedLetter[] plates = letters.ToArray();
        foreach (ref PlacedLetter plate in plates.AsSpan())
        {
            plate.Shape = plate.Plate;
            float depth = plate.Look.Depth;
            plate.Look = plate.Look with
            {
                Depth = depth * (1 - 2 * k_plateAt),
                Z = plate.Look.Z + depth * k_plateAt * (1 - (int)style.ZAnchor),
                Colour = style.PlateColour.ToBytes(),
            };
        }
        Write(plates, style with { SideColour = style.PlateColour }, mesh);
    }

    private static GlyphShape PlateOf(in PlacedLetter letter, in TextStyle style) => style.IsSolid ? GlyphShape.s_empty : letter.Plate;

    private void Add(in PlacedLetter letter)
    {
        float front = letter.Look.Z - letter.Look.Depth * (int)m_style.ZAnchor / 2, back = front + letter.Look.Depth;
        AddFace(letter, letter.Shape, front, m_style.IsSolid ? s_solidFront : -Vector3.UnitZ, letter.Look.Colour);
        if (m_style.IsSolid)
            AddFace(letter, letter.Shape, back, s_solidBack, letter.Look.Colour);
        AddFace(letter, PlateOf(letter, m_style), back, -Vector3.UnitZ, m_style.PlateColour.ToBytes());
        if (HasWalls(letter, m_style))
            AddWalls(letter, front, back);
    }

    private static bool HasWalls(in PlacedLetter letter, in TextStyle style) =>
        letter.Look.Depth >= k_leastWall || style.IsSolid && letter.Look.Depth > 0;

    private void AddFace(in PlacedLetter letter, GlyphShape shape, float z, Vector3 normal, Colour32 colour)
    {
        int first = m_pointCount;
        foreach (Vector2 p in shape.FacePoints)
            AddPoint(letter, p, z, normal, colour);
        ReadOnlySpan<int> indices = shape.FaceIndices;
        bool isBack = normal.Z > 0;
        for (int i = 0; i < indices.Length; i += 3)
        {
            m_faces[m_faceCount++] = first + indices[i];
            m_faces[m_faceCount++] = first + indices[isBack ? i + 2 : i + 1];
            m_faces[m_faceCount++] = first + indices[isBack ? i + 1 : i + 2];
        }
    }

    private void AddWalls(in PlacedLetter letter, float front, float back)
    {
        GlyphShape shape = letter.Shape;
        int first = m_pointCount;
        for (int i = 0; i < shape.WallPoints.Length; i++)
        {
            var normal = new Vector3(shape.WallNormals[i], 0);
            AddPoint(letter, shape.WallPoints[i], front, normal, m_sideColour);
            AddPoint(letter, shape.WallPoints[i], back, normal, m_sideColour);
        }
        ReadOnlySpan<int> edges = shape.WallEdges;
        for (int i = 0; i < edges.Length; i += 2)
        {
            int a = first + edges[i] * 2, b = first + edges[i + 1] * 2;
            m_walls[m_wallCount++] = a;
            m_walls[m_wallCount++] = b;
            m_walls[m_wallCount++] = b + 1;
            m_walls[m_wallCount++] = a;
            m_walls[m_wallCount++] = b + 1;
            m_walls[m_wallCount++] = a + 1;
        }
    }

    private void AddPoint(in PlacedLetter letter, Vector2 p, float z, Vector3 normal, Colour32 colour)
    {
        m_points[m_pointCount] = new Vector3(letter.Position + p * letter.Scale, z);
        m_normals[m_pointCount] = normal;
        m_colours[m_pointCount++] = colour;
    }

    private void Finish()
    {
        if (m_pointCount > 0)
            m_points[m_pointCount..].Fill(m_points[0]);
        else
            m_points.Clear();
        m_faces[m_faceCount..].Clear();
        m_walls[m_wallCount..].Clear();
        m_mesh.Changed();
    }

    private static T[] Fit<T>(T[] old, int needed, bool isExact)
    {
        if (old.Length == needed || !isExact && old.Length > needed && old.Length < needed * 4 + 256)
            return old;
        // The first text of a mesh often stays the only one; one that grows is likely to go on growing. Whole triangles only.
        return new T[isExact || old.Length == 0 ? needed : needed + needed / 12 * 3];
    }
}
