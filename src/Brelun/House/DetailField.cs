namespace Brelun.House;

/// <summary>
/// The small things on the ground around a place that moves on. Only what comes near is worked out, and takes the room of what went out of sight behind;
/// everything else just grows or shrinks.
/// </summary>
internal sealed class DetailField
{
    /// <summary>Squares to each side, a power of two: more than are ever seen.</summary>
    private const int k_side = 32;

    /// <summary>Sides of what is round.</summary>
    private const int k_sides = 8;

    /// <summary>Corners of both sides of a blade, clockwise, those of something round, whose middle comes last, and those of a stone, which has two rims.</summary>
    private static readonly int[] s_blade = [0, 1, 2, 0, 2, 3, 3, 2, 1, 3, 1, 0],
        s_round = [.. Enumerable.Range(0, k_sides).SelectMany(static i => (int[])[k_sides, i, (i + 1) % k_sides])],
        s_stone = [.. Enumerable.Range(0, k_sides).SelectMany(static i => CornersOfStone(i, (i + 1) % k_sides))];

    private static readonly Vector3[] s_around = [.. Enumerable.Range(0, k_sides).Select(static i => Rotation.FromEuler(0, 360f * i / k_sides, 0).Rotate(Vector3.UnitZ))];

    private static readonly Colour32 s_heart = Colour.Hex("#F0BE4C").ToBytes(), s_heartRim = Colour.Hex("#D99A3C").ToBytes(),
        s_shade = GrassShades.s_colour.WithAlpha(0.45f).ToBytes();

    private readonly (int X, int Z)?[] m_squares = new (int, int)?[k_side * k_side];
    private readonly Meadow.Detail[] m_details = new Meadow.Detail[k_side * k_side * Meadow.k_inCell];
    private readonly Vector3[] m_round = new Vector3[k_sides + 1];
    private readonly DetailMesh m_things = new("Details of the ground"), m_spots = new("Soft spots on the ground");

    /// <summary>All that stands or lies there, as one mesh that changes.</summary>
    internal Mesh Things => m_things.Mesh;

    /// <summary>The shades below them, and moss: what has soft edges.</summary>
    internal Mesh Spots => m_spots.Mesh;

    /// <summary>Shows what lies around a place: ever less farther away, so that no edge is seen.</summary>
    internal void Show(Vector3 middle, float reach)
    {
        middle.Y = 0;
        int squares = (int)MathF.Ceiling(reach / Meadow.k_cell), column = (int)MathF.Floor(middle.X / Meadow.k_cell), row = (int)MathF.Floor(middle.Z / Meadow.k_cell);
        for (int x = column - squares; x <= column + squares; x++)
            for (int z = row - squares; z <= row + squares; z++)
                if (Vector3.Distance(new Vector3(x + 0.5f, 0, z + 0.5f) * Meadow.k_cell, middle) <= reach + Meadow.k_cell)
                    foreach (ref readonly Meadow.Detail detail in DetailsIn(x, z))
                        Add(detail, middle, reach);
        m_things.Finish(middle);
        m_spots.Finish(middle);
    }

    private ReadOnlySpan<Meadow.Detail> DetailsIn(int x, int z)
    {
        int square = (x & k_side - 1) * k_side + (z & k_side - 1);
        Span<Meadow.Detail> details = m_details.AsSpan(square * Meadow.k_inCell, Meadow.k_inCell);
        if (m_squares[square] != (x, z))
        {
            m_squares[square] = (x, z);
            Meadow.FindDetails(x, z, details);
        }
        return details;
    }

    private void Add(in Meadow.Detail detail, Vector3 middle, float reach)
    {
        float near = MathF.Max(1 - Vector3.Distance(detail.Foot with { Y = 0 }, middle) / reach, 0);
        float size = detail.Size * Scalar.Clamp01(near * near * detail.Gain - detail.Delay);
        if (size <= 0)
            return;
        switch (detail.Kind)
        {
            case Meadow.DetailKind.Tuft:
                AddSoft(detail.Foot + Meadow.s_shadeWay * (0.008f * size), 0.018f * size, s_shade);
                AddTuft(detail, size);
                break;
            case Meadow.DetailKind.Daisy:
                AddSoft(detail.Foot + Meadow.s_shadeWay * (0.004f * size), 0.013f * size, s_shade);
                AddDaisy(detail, size);
                break;
            case Meadow.DetailKind.Moss:
                AddSoft(detail.Foot, 0.07f * size, detail.Colour);
                break;
            default:
                AddSoft(detail.Foot + Meadow.s_shadeWay * (0.004f * size), 0.013f * size, s_shade);
                AddPebble(detail, 0.009f * size);
                break;
        }
    }

    /// <summary>Adds three blades that lean apart.</summary>
    private void AddTuft(in Meadow.Detail detail, float size)
    {
        Vector3 aside = detail.Aside, across = new(aside.Z, 0, -aside.X);
        for (int i = -1; i <= 1; i++)
        {
            Vector3 lean = i == 0 ? 0.4f * aside : 0.45f * i * across - 0.25f * aside;
            AddBlade(detail.Foot + 0.004f * size * lean, 0.028f * size * (lean + Vector3.UnitY * (1 - 0.25f * MathF.Abs(i))), 0.0032f * size, detail);
        }
    }

    private void AddDaisy(in Meadow.Detail detail, float size)
    {
        Vector3 middle = detail.Foot + 0.004f * size * Vector3.UnitY;
        foreach (Vector3 way in s_around)
            AddBlade(middle, 0.0085f * size * (way + 0.2f * Vector3.UnitY), 0.0026f * size, detail);
        AddRound(m_things, middle + 0.0015f * size * Vector3.UnitY, 0.003f * size, s_heart, s_heartRim);
    }

    private static int[] CornersOfStone(int i, int next) =>
        [2 * k_sides, k_sides + i, k_sides + next, k_sides + i, i, next, k_sides + i, next, k_sides + next];

    /// <summary>Adds a stone, longer than wide and rounded, with light on the sun's side.</summary>
    private void AddPebble(in Meadow.Detail detail, float radius)
    {
        Span<Vector3> places = stackalloc Vector3[2 * k_sides + 1];
        Span<Colour32> colours = stackalloc Colour32[places.Length];
        for (int i = 0; i < k_sides; i++)
        {
            Vector3 aside = s_around[i], rim = (aside + 0.4f * Vector3.Dot(aside, detail.Aside) * detail.Aside) * radius;
            (places[i], places[k_sides + i]) = (detail.Foot + rim, detail.Foot + 0.7f * rim + 0.45f * radius * Vector3.UnitY);
            (colours[i], colours[k_sides + i]) = (detail.Root, Vector3.Dot(aside, Meadow.s_shadeWay) > 0.3f ? detail.Root : detail.Colour);
        }
        (places[^1], colours[^1]) = (detail.Foot + 0.6f * radius * Vector3.UnitY, detail.Colour);
        m_things.Add(places, s_stone, colours);
    }

    /// <summary>Adds a blade or a petal, pointed at both ends, and lighter towards its tip and on one side.</summary>
    private void AddBlade(Vector3 foot, Vector3 length, float halfWidth, in Meadow.Detail detail)
    {
        Vector3 half = Vector3.Normalize(new Vector3(length.Z, 0, -length.X)) * halfWidth;
        m_things.Add([foot, foot + 0.5f * length - half, foot + length, foot + 0.4f * length + half], s_blade, [detail.Root, detail.Colour, detail.Colour, detail.Root]);
    }

    /// <summary>Adds something that fades towards its rim.</summary>
    private void AddSoft(Vector3 middle, float radius, Colour32 colour) => AddRound(m_spots, middle, radius, colour, colour with { A = 0 });

    private void AddRound(DetailMesh mesh, Vector3 middle, float radius, Colour32 colour, Colour32 rim)
    {
        for (int i = 0; i < k_sides; i++)
            m_round[i] = middle + s_around[i] * radius;
        m_round[k_sides] = middle;
        Span<Colour32> colours = stackalloc Colour32[k_sides + 1];
        colours.Fill(rim);
        colours[k_sides] = colour;
        mesh.Add(m_round, s_round, colours);
    }
}
