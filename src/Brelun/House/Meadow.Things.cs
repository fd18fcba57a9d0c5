/*
 * Adds what stands in the sky, and holds the sun's direction and the colour of the air, which the
 * painting of ground and plants uses too. Clouds are built around the origin, coloured by their
 * normals and then moved to their places. The balloon is built where it hangs, and gets its final
 * colours from PaintFrom, as the mill does.
 */
namespace Brelun.House;

/// <summary>Trees, clouds and the balloon, by which one knows where one is.</summary>
internal static partial class Meadow
{
    /// <summary>
    /// Points from the ground to the sun, so a normal's dot product with it is greatest on the lit
    /// side.
    /// </summary>
    private static readonly Vector3 s_toSun = Vector3.Normalize(new Vector3(-0.638f, 0.658f, -0.399f));
    private static readonly Colour s_air = Colour.Hex("#F1F3EC");

    /// <summary>Adds clouds, far away and above all that flies.</summary>
    private static void AddClouds(Func<Vector3, MeshBuilder> sectorOf)
    {
        const int count = 12;
        var random = new Random(4);
        for (int i = 0; i < count; i++)
        {
            // A step of 2.4 radians, about 137 degrees, keeps clouds that follow each other well
            // apart, while distances grow from 47.6 to 65.2.
            float angle = i * 2.4f + 15.3f, distance = 47.6f + 1.6f * i;
            var place = new Vector3(MathF.Sin(angle) * distance, 8 + random.NextSingle() * 11, MathF.Cos(angle) * distance);
            AddCloud(sectorOf(place), place, 3 + 1.4f * random.NextSingle(), angle);
        }
    }

    /// <summary>Adds a cloud: heaped up, flat below, and broad for whoever stands in the middle, who never sees its far side.</summary>
    private static void AddCloud(MeshBuilder builder, Vector3 place, float size, float angle)
    {
        var cloud = new MeshBuilder();
        AddHeap(cloud,
        [
            (new(0.42f, 0.32f, 0.3f), new(-1.35f, 0, 0)), (new(0.62f, 0.56f, 0.5f), new(-0.78f, 0, 0)), (new(0.84f, 0.9f, 0.7f), new(0, 0, 0)),
            (new(0.66f, 0.64f, 0.55f), new(0.75f, 0, 0)), (new(0.46f, 0.36f, 0.34f), new(1.35f, 0, 0)),
        ]);
        // Before it is turned, a cloud's +Z points away from the middle, and the rotation by angle
        // keeps it so. A triangle goes only if all three of its normals look that way.
        cloud.RemoveTriangles((a, b, c) => MathF.Min(cloud.Normals[a].Z, MathF.Min(cloud.Normals[b].Z, cloud.Normals[c].Z)) > 0.4f);
        for (int i = 0; i < cloud.VertexCount; i++)
        {
            cloud.Colours[i] = Colour.Lerp(Colour.Hex("#D6DCF0"), Colour.White, 0.35f + 0.9f * cloud.Normals[i].Y).ToBytes();
            // All balls have their middles at height 0, so this flattens each below its widest
            // part. It must come before the cloud is moved, and after AddHeap has compared the
            // balls in their full shape.
            if (cloud.Vertices[i].Y < 0)
                cloud.Vertices[i].Y *= 0.15f;
        }
        cloud.Transform(Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(angle) * Matrix4x4.CreateTranslation(place));
        builder.Add(cloud.ToMesh());
    }

    /// <summary>Adds balls grown together: what lies within another one is left out.</summary>
    private static void AddHeap(MeshBuilder builder, (Vector3 HalfAxes, Vector3 Middle)[] balls)
    {
        var heap = new MeshBuilder { Colour = builder.Colour };
        foreach ((Vector3 halfAxes, Vector3 middle) in balls)
            Solids.AddBall(heap, halfAxes, middle, 18);
        // One ball must hold all three corners: triangles that cross a seam stay, so no gap opens
        // there.
        heap.RemoveTriangles((a, b, c) => Array.Exists(balls, ball => IsWithin(ball, a) && IsWithin(ball, b) && IsWithin(ball, c)));
        builder.Add(heap.ToMesh());

        // Divided by its half axes, a ball becomes one of radius 1. Its own corners lie at about
        // 1, beyond 0.98, so it does not remove itself.
        bool IsWithin((Vector3 HalfAxes, Vector3 Middle) ball, int corner) => ((heap.Vertices[corner] - ball.Middle) / ball.HalfAxes).LengthSquared() < 0.98f;
    }

    private static void AddBalloon(MeshBuilder builder)
    {
        const float radius = 1.15f;
        const int stripes = 12, sides = 3 * stripes;
        int first = builder.VertexCount;
        // Degrees above the balloon's equator. It stays open below -78, and at 90 the faces close
        // to a point.
        ReadOnlySpan<float> rings = [-78, -68, -56, -44, -32, -20, -8, 10, 22, 34, 46, 58, 70, 90];
        for (int ring = 0; ring + 1 < rings.Length; ring++)
            for (int i = 0; i < sides; i++)
            {
                // The ring that starts at exactly -8 is the plain band. Elsewhere three sides make
                // a stripe: side 4 gives 4 / 3 = 1, which is odd and so pale.
                builder.Colour = Colour.Hex(rings[ring] == -8 ? "#EBD9B0" : i / 3 % 2 == 0 ? "#E8907C" : "#F8F0E4").ToBytes();
                int corner = builder.VertexCount;
                builder.AddFace(At(rings[ring], i), At(rings[ring + 1], i), At(rings[ring + 1], i + 1), At(rings[ring], i + 1));
                // Normals away from the middle are alike where faces meet, so the light shows no
                // edges. PaintFrom needs them.
                for (; corner < builder.VertexCount; corner++)
                    builder.Normals[corner] = Vector3.Normalize(builder.Vertices[corner] - s_balloon);
            }
        builder.Colour = Colour.Hex("#B98D62").ToBytes();
        Vector3 basket = s_balloon - Vector3.UnitY * 2.05f;
        Solids.AddBox(builder, new Vector3(0.36f, 0.24f, 0.36f), basket, Quaternion.Identity);
        // The ropes end 0.42 from the axis, where the balloon's radius is about 0.6, so their ends
        // are hidden inside.
        foreach ((float x, float z) in (ReadOnlySpan<(float, float)>)[(1, 1), (1, -1), (-1, 1), (-1, -1)])
            Solids.AddRod(builder, 0.012f, basket + new Vector3(0.16f * x, 0.1f, 0.16f * z), s_balloon + new Vector3(0.3f * x, -1.2f, 0.3f * z));
        PaintFrom(builder, first);

        // Longer below than above.
        Vector3 At(float up, int step)
        {
            (float rise, float reach) = MathF.SinCos(up * Scalar.k_degToRad);
            (float sine, float cosine) = MathF.SinCos(-step * MathF.Tau / sides);
            return s_balloon + new Vector3(sine * reach, rise * (rise < 0 ? 1.22f : 1), cosine * reach) * radius;
        }
    }

    /// <summary>
    /// Replaces each plain colour from first on by what Paint makes of it, its normal and its
    /// place. Call it once, when corners and normals are final: a second call would paint what is
    /// already painted.
    /// </summary>
    private static void PaintFrom(MeshBuilder builder, int first)
    {
        for (int i = first; i < builder.VertexCount; i++)
            builder.Colours[i] = Paint(Colour.FromBytes(builder.Colours[i].R, builder.Colours[i].G, builder.Colours[i].B), builder.Normals[i], builder.Vertices[i]);
    }
}
