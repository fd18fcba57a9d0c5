/*
 * Turns short text lines into meshes with their materials, or into solid boxes alone. Read and
 * ReadBoxes split the text in the same way, strip a leading "2 " and hand each line to a new
 * ShapeLine, which parses it at once into a shape name, colours and rows of numbers. Read then
 * lets AddTo pass the numbers on to Solids, Limbs or ToyParts, which write to one MeshBuilder, so
 * the part must be set before the shape is added. ReadBoxes builds no mesh and asks only for Box.
 */
using System.Globalization;

namespace Platform.Graphics;

/// <summary>A colour by its name, and how rough what wears it is.</summary>
public readonly record struct ShapeColour(Colour Colour, float Roughness);

/// <summary>
/// Builds models from short lines: <c>[2] shape colour numbers, more rows</c>. A 2 in front adds a second one, mirrored
/// at x = 0.
/// </summary>
public sealed class ShapeReader(IReadOnlyDictionary<string, ShapeColour> palette)
{
    private readonly Dictionary<float, Material> m_materials = [];

    /// <summary>The mesh, with a part for each roughness, and the materials of the parts, which all models share.</summary>
    public (Mesh Mesh, Material[] Materials) Read(string name, string lines)
    {
        var builder = new MeshBuilder();
        // The place of a roughness in this list is its part number: lines of 0.4, 0.9 and 0.4 go
        // to parts 0, 1 and 0. The materials are returned in the same order, so the list may only
        // grow at its end.
        var roughnesses = new List<float>();
        foreach (string line in lines.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            bool isTwin = line.StartsWith("2 ", StringComparison.Ordinal);
            var shape = new ShapeLine(isTwin ? line[2..] : line, palette);
            if (!roughnesses.Contains(shape.Roughness))
                roughnesses.Add(shape.Roughness);
            builder.Part = roughnesses.IndexOf(shape.Roughness);
            shape.AddTo(builder);
            if (!isTwin)
                continue;
            // The twin is built anew and only the vertices from here on are mirrored, so the first
            // one stays in place: a ball at x = 0.3 gets its twin at x = -0.3.
            int first = builder.VertexCount;
            shape.AddTo(builder);
            builder.Transform(Matrix4x4.CreateScale(-1, 1, 1), first);
        }
        return (builder.ToMesh(name), [.. roughnesses.Select(MaterialOf)]);
    }

    /// <summary>The boxes alone, for whoever asks where a model is solid.</summary>
    public IReadOnlyList<SolidBox> ReadBoxes(string lines)
    {
        var boxes = new List<SolidBox>();
        foreach (string line in lines.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            bool isTwin = line.StartsWith("2 ", StringComparison.Ordinal);
            // The line is parsed in full even if it is no box, so an unknown colour fails here
            // too, while an unknown shape name is passed over.
            if (new ShapeLine(isTwin ? line[2..] : line, palette).Box is not { } box)
                continue;
            boxes.Add(box);
            if (isTwin)
                boxes.Add(box.Mirrored);
        }
        return boxes;
    }

    private Material MaterialOf(float roughness)
    {
        // White, because the colours come from the builder; these materials differ in roughness
        // only.
        if (!m_materials.TryGetValue(roughness, out Material? material))
            m_materials[roughness] = material = new Material(Shading.Lit, Colour.White) { Roughness = roughness };
        return material;
    }
}

/// <summary>One line: the name of a shape, its colours, then rows of numbers.</summary>
internal sealed class ShapeLine
{
    private readonly string m_shape;
    private readonly List<Colour32> m_colours = [];
    /// <summary>
    /// The first row is what stands between the colours and the first comma. Tubes, sleeves and
    /// spikes read it like the later ones; for hulls, lathes, plates, webs and cubes it holds
    /// single values, and their list begins with the second row.
    /// </summary>
    private readonly float[][] m_rows;
    private readonly IReadOnlyDictionary<string, ShapeColour> m_palette;

    internal ShapeLine(string line, IReadOnlyDictionary<string, ShapeColour> palette)
    {
        m_palette = palette;
        string[] rows = line.Split(',');
        string[] words = rows[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        m_shape = words[0];
        int at = 1;
        // A word that begins with a letter counts as a colour until the first number, so an axis
        // letter can only stand after a number.
        for (; at < words.Length && char.IsLetter(words[at][0]); at++)
        {
            ShapeColour colour = palette[words[at]];
            if (m_colours.Count == 0)
                Roughness = colour.Roughness;
            m_colours.Add(colour.Colour.ToBytes());
        }
        // An axis letter becomes its character code, which Axis turns back: "drum red 0.3 0.1 x 0
        // 1 0" gives the row 0.3, 0.1, 120, 0, 1, 0.
        m_rows = [Numbers(words[at..]), .. rows.Skip(1).Select(row => Numbers(row.Split(' ', StringSplitOptions.RemoveEmptyEntries)))];
    }

    internal float Roughness { get; }

    /// <summary>
    /// Reads the same numbers in the same order as the "box" case of AddTo; the two must change
    /// together, or a model would be solid where it isn't seen.
    /// </summary>
    internal SolidBox? Box => m_shape == "box" ? new SolidBox(Vector(m_rows[0], 0), Vector(m_rows[0], 3), Turn(m_rows[0], 6)) : null;

    internal void AddTo(MeshBuilder builder)
    {
        // Needs at least one colour in the line, even for shapes that set colours of their own.
        builder.Colour = m_colours[0];
        float[] n = m_rows[0];
        switch (m_shape)
        {
            case "box": Solids.AddBox(builder, Vector(n, 0), Vector(n, 3), Turn(n, 6)); break;
            case "cab": Solids.AddBox(builder, Vector(n, 0), Vector(n, 3), Turn(n, 6), topWidth: 0.88f, topLength: 0.74f); break;
            case "ball": Solids.AddBall(builder, Vector(n, 0), Vector(n, 3)); break;
            // The right factor works first: the drum is laid along its axis, then tilted about x
            // by the seventh number in degrees, or not at all if that is missing.
            case "drum": Solids.AddDrum(builder, n[0], n[1], Vector(n, 3), Rotation.FromEuler(At(n, 6), 0, 0) * Axis(n[2])); break;
            case "ring": Solids.AddRing(builder, n[0], n[1], Vector(n, 3), Axis(n[2])); break;
            case "hoop": AddHoop(builder, n[0], n[1], n[2], Vector(n, 3)); break;
            case "rod": Solids.AddRod(builder, n[0], Vector(n, 1), Vector(n, 4)); break;
            case "tube": Limbs.AddTube(builder, TubeRows()); break;
            case "sleeve": Limbs.AddTube(builder, TubeRows(), roundEnds: false); break;
            case "hull": Limbs.AddHull(builder, n[0], [.. m_rows.Skip(1).Select(row => new Vector4(row[0], row[1], row[2], row[3]))]); break;
            case "lathe":
                // The widest radius decides the number of sides, from 16 to 28: 0.02 gives 22.
                Solids.AddLathe(builder, Solids.Soften(Profile()), Vector(n, 0), Quaternion.Identity, Solids.Corners(Profile().Max(point => point.X), least: 16));
                break;
            case "plate": ToyParts.AddPlate(builder, n[0], Vector(n, 1), Rotation.FromEuler(0, 0, At(n, 4)), Profile()); break;
            case "web": ToyParts.AddWeb(builder, n[0], [.. m_rows.Skip(1).Select(row => Vector(row, 0))]); break;
            // The first number is the x of the unturned tip, not a length: 2.5 with a root at x =
            // 0.3 makes a wing 2.2 long.
            case "wing": ToyParts.AddWing(builder, n[0] - n[4], n[1], n[2], n[7], Vector(n, 4), Rotation.FromEuler(0, 0, n[3]), m_colours); break;
            case "fin": ToyParts.AddWing(builder, n[0], n[1], n[2], 0.62f, Vector(n, 3), Rotation.FromEuler(0, 0, 90), m_colours); break;
            case "blades": ToyParts.AddBlades(builder, (int)n[0], n[1], n[2], Vector(n, 3)); break;
            case "wheel": ToyParts.AddWheel(builder, n[0], n[1], Vector(n, 2), Named("night"), m_colours[0], Named("gold")); break;
            case "peg": ToyParts.AddPeg(builder, n[0], Vector(n, 1), Named("skin"), m_colours[0], Named("night")); break;
            case "dots": ToyParts.AddDottedBall(builder, n[0], n[1], m_colours[0], m_colours[^1]); break;
            case "cubes":
                // A row holds from and to for x, y and z in turn, both included: "0 3 0 1 0 0" is
                // 4 by 2 by 1 cells.
                foreach (float[] row in m_rows.Skip(1))
                    ToyParts.AddCubes(builder, n[0], Vector([row[0], row[2], row[4]], 0), Vector([row[1], row[3], row[5]], 0));
                break;
            case "spikes":
                foreach (float[] row in m_rows)
                    ToyParts.AddSpike(builder, new Vector3(0, row[0], row[1]), row[2], row[3]);
                break;
            default: throw new FormatException($"Unknown shape: {m_shape}");
        }
    }

    /// <summary>
    /// The outline runs down the inside, out, up the outside and back, since AddLathe takes the
    /// side a face looks to from the order of the points. Its corners are cut by 0.3 of the wall,
    /// so the depth must be at least 0.6 of the wall or the outline would cross itself. The turn
    /// lays the axis along z.
    /// </summary>
    private static void AddHoop(MeshBuilder builder, float inner, float outer, float depth, Vector3 center)
    {
        float half = depth / 2, round = (outer - inner) * 0.3f;
        Solids.AddLathe(builder,
            [
                new(inner, half - round), new(inner, round - half), new(inner + round, -half), new(outer - round, -half),
                new(outer, round - half), new(outer, half - round), new(outer - round, half), new(inner + round, half), new(inner, half - round),
            ],
            center, Rotation.FromEuler(90, 0, 0), 28);
    }

    private List<(Vector3, Vector2)> TubeRows() =>
        [.. m_rows.Select(row => (Vector(row, 0), new Vector2(row[3], row.Length > 4 ? row[4] : row[3])))];

    private Vector2[] Profile() => [.. m_rows.Skip(1).Select(row => new Vector2(row[0], row[1]))];

    private Colour32 Named(string name) => m_palette[name].Colour.ToBytes();

    private static Vector3 Vector(float[] n, int at) => new(n[at], n[at + 1], n[at + 2]);

    /// <summary>
    /// Takes three angles or none: a box row of nine numbers is turned, one of eight is not.
    /// </summary>
    private static Quaternion Turn(float[] n, int at) => n.Length > at + 2 ? Rotation.FromEuler(n[at], n[at + 1], n[at + 2]) : Quaternion.Identity;

    private static float At(float[] n, int at) => at < n.Length ? n[at] : 0;

    /// <summary>Turns the y axis to the named one.</summary>
    private static Quaternion Axis(float letter) => (char)letter switch
    {
        'x' => Rotation.FromEuler(0, 0, -90),
        'z' => Rotation.FromEuler(90, 0, 0),
        _ => Quaternion.Identity,
    };

    /// <summary>Reads words as numbers, among which an axis stands as its letter.</summary>
    private static float[] Numbers(string[] words) =>
        [.. words.Select(word => word is "x" or "y" or "z" ? word[0] : float.Parse(word, CultureInfo.InvariantCulture))];
}
