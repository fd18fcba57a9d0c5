/*
 * Builds two meshes for the lamps of the room, each with a material to go with it. MakeShades
 * stacks rings of vertices into shades through AddRings, with the light baked in as vertex
 * colours, so the unlit material needs no lamp. MakeGlow lays two soft discs upright against the
 * walls, at the same places along them as the floor and table lamps. Positions are fixed in
 * metres, and only the walls and the ceiling come from HomeShell, so a lamp that moves needs its
 * glow moved as well.
 */
namespace Brelun.Xr;

/// <summary>Shades that shine, and the soft light that they throw on the walls.</summary>
internal static class HomeLamps
{
    private const int k_sides = 24;

    internal static readonly Material s_shade = new(Shading.Unlit, Colour.White) { IsDoubleSided = true };
    internal static readonly Material s_glow = new(Shading.Unlit, Colour.Hex("#FFE6C2").WithAlpha(0.56f)) { IsTransparent = true, DrawOrder = 2504 };

    private static readonly Colour s_middle = Colour.Hex("#FFF6E2"), s_rim = Colour.Hex("#F3D9AC");

    /// <summary>Of the floor lamp, the table lamp and the paper lamp below the ceiling.</summary>
    internal static Mesh MakeShades()
    {
        var builder = new MeshBuilder();
        AddRings(builder, new Vector3(-1.28f, 0, -2.62f), (0.205f, 1.36f, 0), (0.18f, 1.49f, 1), (0.15f, 1.62f, 0));
        AddRings(builder, new Vector3(3.07f, 0, -1.17f), (0.15f, 0.93f, 0), (0.13f, 1.03f, 1), (0.108f, 1.12f, 0));
        const float radius = 0.2f;
        // Nine rings from the bottom of the ball to its top. Ring 0 has no radius, a height of
        // 2.08 and no light; ring 4 is the widest, at 2.28 with full light; ring 8 closes the ball
        // at 2.48.
        var ball = new (float, float, float)[9];
        for (int i = 0; i < ball.Length; i++)
        {
            (float sine, float cosine) = MathF.SinCos(MathF.PI * i / (ball.Length - 1));
            ball[i] = (radius * sine, 2.28f - radius * cosine, 1 - MathF.Abs(cosine));
        }
        AddRings(builder, new Vector3(0.3f, 0, -1.3f), ball);
        // The cord: a thin tube from the top of the ball to the ceiling.
        AddRings(builder, new Vector3(0.3f, 0, -1.3f), (0.003f, 2.48f, 0), (0.003f, HomeShell.s_max.Y, 0));
        return builder.ToMesh("Lamp shades");
    }

    /// <summary>On the walls behind the two lamps.</summary>
    internal static Mesh MakeGlow()
    {
        const float off = 0.004f;
        var builder = new MeshBuilder();
        Mesh disc = SoftDisc.Make("Glow", 32, (0.02f, 1), (0.25f, 0.72f), (0.5f, 0.3f), (0.72f, 0.08f), (0.9f, 0));
        // The disc lies flat when made, so it is tipped up to face into the room before it is
        // moved. The small offset keeps it in front of the wall.
        AddDisc(Matrix4x4.CreateRotationX(MathF.PI / 2) * Matrix4x4.CreateTranslation(-1.28f, 1.52f, HomeShell.s_min.Z + off));
        AddDisc(Matrix4x4.CreateRotationZ(MathF.PI / 2) * Matrix4x4.CreateTranslation(HomeShell.s_max.X - off, 1.08f, -1.17f));
        return builder.ToMesh("Glow");

        void AddDisc(Matrix4x4 place)
        {
            // Remembers where the new vertices begin, so that the transform leaves the disc placed
            // before alone.
            int first = builder.VertexCount;
            builder.Add(disc);
            builder.Transform(place, first);
        }
    }

    /// <param name="rings">Radius, height, and how near to the light.</param>
    private static void AddRings(MeshBuilder builder, Vector3 foot, params ReadOnlySpan<(float Radius, float Height, float Light)> rings)
    {
        int first = builder.VertexCount;
        foreach ((float radius, float height, float light) in rings)
        {
            // Set before the vertices of the ring are added, as they take the builder's current
            // colour.
            builder.Colour = Colour.Lerp(s_rim, s_middle, light).ToBytes();
            for (int i = 0; i < k_sides; i++)
            {
                (float sine, float cosine) = MathF.SinCos(i * MathF.Tau / k_sides);
                builder.AddVertex(foot + new Vector3(radius * sine, height, radius * cosine), new Vector3(sine, 0, cosine));
            }
        }
        // Each ring is joined to the next, so three rings give two bands of 24 quads. The ends
        // stay open.
        for (int ring = 0; ring < rings.Length - 1; ring++)
            for (int i = 0; i < k_sides; i++)
            {
                // Wraps around: side 23 joins side 0 and closes the band without doubled vertices.
                int next = (i + 1) % k_sides, at = first + ring * k_sides;
                builder.AddQuad(at + i, at + k_sides + i, at + k_sides + next, at + next);
            }
    }
}
