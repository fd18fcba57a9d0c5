/*
 * Adds the things that stand or float in the landscape to mesh builders: trees, clouds, a mill and
 * a balloon. A thing notes the builder's vertex count, appends solids in plain colours and, if
 * built round the origin, is moved into place. PaintFrom then lights everything added since that
 * count, so it has to come last: sun and air depend on the final normals and positions. Clouds
 * skip it and are shaded from their own normals.
 */
namespace Brelun.Xr;

/// <summary>Trees, clouds, and the two by which one knows where one is: mill and balloon.</summary>
internal static partial class Meadow
{
    /// <summary>
    /// Build pushes the shades of trees the opposite way with the same 0.638 and 0.399, so these
    /// numbers must change together.
    /// </summary>
    private static readonly Vector3 s_toSun = Vector3.Normalize(new Vector3(-0.638f, 0.658f, -0.399f));
    private static readonly Colour s_air = Colour.Hex("#F1F3EC"), s_trunk = Colour.Hex("#A06E4E");

    /// <summary>
    /// Taken in turn by the tree's number: tree 8 gets entry 8 % 7 = 1, the tall crown.
    /// </summary>
    private static readonly (string Colour, bool IsTall)[] s_crowns =
        [("#97C37E", false), ("#86B98C", true), ("#A4CB8C", false), ("#E7B36E", false), ("#97C37E", false), ("#86B98C", false), ("#E6A594", false)];

    private static void AddTree(MeshBuilder builder, Vector3 foot, float height, int number)
    {
        (string colour, bool isTall) = s_crowns[number % s_crowns.Length];
        int first = builder.VertexCount, sides = Vector3.Distance(foot, s_middle) < 12 ? 16 : 10;
        builder.Colour = s_trunk.ToBytes();
        // Starts 5 cm below the foot, so that no gap opens on a slope, and ends inside the crown.
        Solids.AddRod(builder, height * 0.032f, foot - Vector3.UnitY * 0.05f, foot + Vector3.UnitY * height * 0.5f);
        builder.Colour = Colour.Hex(colour).ToBytes();
        if (isTall)
            Solids.AddBall(builder, new Vector3(0.2f, 0.36f, 0.2f) * height, foot + Vector3.UnitY * height * 0.64f, sides);
        else
        {
            Solids.AddBall(builder, new Vector3(0.27f, 0.26f, 0.27f) * height, foot + Vector3.UnitY * height * 0.62f, sides);
            Solids.AddBall(builder, new Vector3(0.19f, 0.17f, 0.19f) * height, foot + new Vector3(0.04f, 0.84f, 0.02f) * height, sides);
        }
        PaintFrom(builder, first);
    }

    /// <summary>Higher than any airplane gets: from above they would lie on the grass.</summary>
    private static void AddClouds(Func<Vector3, MeshBuilder> sectorOf)
    {
        const int near = 6, count = 18;
        // A fixed seed keeps the clouds where they are from run to run; only the far ones draw
        // from it, first height, then size.
        var random = new Random(4);
        for (int i = 0; i < count; i++)
        {
            // Steps of 2.4 radians, about 137 degrees, spread clouds that follow each other round
            // the sky. The near six are 13 to 23 m away, the others 47.6 to 65.2 m.
            float angle = i * 2.4f + 0.9f, distance = i < near ? 13 + 2 * i : 38 + 1.6f * i;
            var place = new Vector3(MathF.Sin(angle) * distance, i < near ? 6.5f + 0.5f * i : 10 + random.NextSingle() * 10, MathF.Cos(angle) * distance);
            AddCloud(sectorOf(place), place, i < near ? 0.95f : 3 + 1.4f * random.NextSingle(), angle);
        }
    }

    /// <summary>Heaped up, flat below, and broad for whoever stands in the middle.</summary>
    private static void AddCloud(MeshBuilder builder, Vector3 place, float size, float angle)
    {
        int first = builder.VertexCount;
        foreach ((float aside, float radius) in (ReadOnlySpan<(float, float)>)[(-1.35f, 0.3f), (-0.8f, 0.5f), (-0.05f, 0.78f), (0.65f, 0.58f), (1.25f, 0.36f)])
            Solids.AddBall(builder, new Vector3(1.15f, 1, 0.9f) * radius, new Vector3(aside, 0, 0), 14);
        // This works only while the cloud is still round the origin, where Y below 0 is its
        // underside: a vertex at -0.6 goes up to -0.09. The colours use the normals of the round
        // balls.
        for (int i = first; i < builder.VertexCount; i++)
        {
            builder.Colours[i] = Colour.Lerp(Colour.Hex("#D6DCF0"), Colour.White, 0.35f + 0.9f * builder.Normals[i].Y).ToBytes();
            if (builder.Vertices[i].Y < 0)
                builder.Vertices[i].Y *= 0.15f;
        }
        // Scaled, turned, then moved, in that order; the turn lays the cloud's long X axis across
        // the line from the origin.
        builder.Transform(Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(angle) * Matrix4x4.CreateTranslation(place), first);
    }

    private static void AddMill(MeshBuilder builder)
    {
        const float size = 0.68f;
        int first = builder.VertexCount;
        builder.Colour = Colour.Hex("#F6EDDF").ToBytes();
        // The wall begins at -0.2, which is 0.14 m after scaling, so the foot stays in the ground
        // although the hill falls away round it.
        Solids.AddLathe(builder, [new(1.15f, -0.2f), new(0.75f, 3.4f), new(0, 3.4f)], default, Quaternion.Identity, 14);
        builder.Colour = Colour.Hex("#E09A88").ToBytes();
        Solids.AddLathe(builder, [new(0.85f, 3.4f), new(0, 4.3f)], default, Quaternion.Identity, 14);
        builder.Colour = Colour.Hex("#F0E4CB").ToBytes();
        for (int i = 0; i < 4; i++)
        {
            // The same turn places a sail round the hub and tilts it, so the four stay a cross 90
            // degrees apart.
            Quaternion turn = Rotation.FromEuler(0, 25, 20 + 90 * i);
            Solids.AddBox(builder, new Vector3(0.34f, 1.9f, 0.04f), new Vector3(-0.4f, 3.5f, -0.95f) + turn.Rotate(new Vector3(0, 1.05f, 0)), turn);
        }
        builder.Transform(Matrix4x4.CreateScale(size) * Matrix4x4.CreateTranslation(s_mill with { Y = HeightAt(s_mill) }), first);
        PaintFrom(builder, first);
    }

    private static void AddBalloon(MeshBuilder builder)
    {
        const float radius = 1.15f;
        const int stripes = 12;
        int first = builder.VertexCount;
        // Degrees of latitude: open at the bottom from -78, closed at 90, where the upper corners
        // of a face meet in one point.
        ReadOnlySpan<float> rings = [-78, -62, -44, -26, -8, 10, 30, 50, 70, 90];
        for (int ring = 0; ring + 1 < rings.Length; ring++)
            for (int i = 0; i < 2 * stripes; i++)
            {
                // A stripe is two steps wide, so 24 steps give 12; an even count lets the last
                // differ from the first. The band from -8 to 10 has one colour all round.
                builder.Colour = Colour.Hex(rings[ring] == -8 ? "#EBD9B0" : i / 2 % 2 == 0 ? "#E8907C" : "#F8F0E4").ToBytes();
                int corner = builder.VertexCount;
                builder.AddFace(At(rings[ring], i), At(rings[ring + 1], i), At(rings[ring + 1], i + 1), At(rings[ring], i + 1));
                // Normals straight out from the middle replace those of the faces, so that the
                // light runs smoothly over the edges.
                for (; corner < builder.VertexCount; corner++)
                    builder.Normals[corner] = Vector3.Normalize(builder.Vertices[corner] - s_balloon);
            }
        builder.Colour = Colour.Hex("#B98D62").ToBytes();
        Vector3 basket = s_balloon - Vector3.UnitY * 2.05f;
        Solids.AddBox(builder, new Vector3(0.36f, 0.24f, 0.36f), basket, Quaternion.Identity);
        foreach ((float x, float z) in (ReadOnlySpan<(float, float)>)[(1, 1), (1, -1), (-1, 1), (-1, -1)])
            Solids.AddRod(builder, 0.012f, basket + new Vector3(0.16f * x, 0.1f, 0.16f * z), s_balloon + new Vector3(0.3f * x, -1.2f, 0.3f * z));
        PaintFrom(builder, first);

        // Longer below than above.
        Vector3 At(float up, int step)
        {
            (float rise, float reach) = MathF.SinCos(up * Scalar.k_degToRad);
            (float sine, float cosine) = MathF.SinCos(-step * MathF.Tau / (2 * stripes));
            return s_balloon + new Vector3(sine * reach, rise * (rise < 0 ? 1.22f : 1), cosine * reach) * radius;
        }
    }

    private static void PaintFrom(MeshBuilder builder, int first)
    {
        // Reads the plain colour and overwrites it with the lit one, so a vertex must pass here
        // only once.
        for (int i = first; i < builder.VertexCount; i++)
            builder.Colours[i] = Paint(Colour.FromBytes(builder.Colours[i].R, builder.Colours[i].G, builder.Colours[i].B), builder.Normals[i], builder.Vertices[i]);
    }
}
