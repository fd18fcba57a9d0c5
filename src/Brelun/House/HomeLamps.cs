/*
 * Builds two meshes from the lamps in HomeFurniture.s_all: the shades themselves, and soft discs
 * of light on wall or ceiling. Both start from PlaceOf, so shade and glow follow a piece that is
 * moved or turned. Ball is different: HomeFurniture calls it while s_all is still being made, so
 * it must not read that list.
 */
namespace Brelun.House;

/// <summary>Shades that shine, and the soft light that they throw on the walls.</summary>
internal static class HomeLamps
{
    private const int k_sides = 24;

    internal static readonly Material s_shade = new(Shading.Unlit, Colour.White) { IsDoubleSided = true };
    /// <summary>
    /// Drawn after the room's shell, whose order is 2100, as it is blended over the walls.
    /// </summary>
    internal static readonly Material s_glow = new(Shading.Unlit, Colour.Hex("#FFE6C2").WithAlpha(0.56f)) { IsTransparent = true, DrawOrder = 2504 };

    private static readonly Colour s_middle = Colour.Hex("#FFF6E2"), s_rim = Colour.Hex("#F3D9AC");

    internal static Mesh MakeShades()
    {
        var builder = new MeshBuilder();
        foreach (Furniture piece in HomeFurniture.s_all)
            if (piece.Lamp is { } lamp)
                AddRings(builder, PlaceOf(piece, lamp), lamp.Rings);
        return builder.ToMesh("Lamp shades");
    }

    /// <summary>Makes the light on the walls behind lamps, and on the ceiling above the one that hangs there.</summary>
    internal static Mesh MakeGlow()
    {
        const float off = 0.004f;
        var builder = new MeshBuilder();
        Mesh disc = SoftDisc.Make("Glow", 32, (0.02f, 1), (0.25f, 0.72f), (0.5f, 0.3f), (0.72f, 0.08f), (0.9f, 0));
        foreach (Furniture piece in HomeFurniture.s_all)
        {
            if (piece.Lamp is not { } lamp)
                continue;
            // With no wall within Furniture's limit of 0.7, the light goes to the ceiling, facing
            // down.
            Vector3 foot = PlaceOf(piece, lamp);
            (Vector3 middle, Vector3 inward) = Furniture.FindWallAt(foot) is { } wall
                ? (wall.Point with { Y = lamp.LightHeight }, wall.Inward)
                : (foot with { Y = HomeShell.s_max.Y }, -Vector3.UnitY);
            // Keeps the discs of earlier lamps from being moved again.
            int first = builder.VertexCount;
            builder.Add(disc);
            // Turns first, then shifts: the other way round, the disc would swing about the room's
            // origin. The small offset keeps it from flickering in the wall's plane.
            builder.Transform(Matrix4x4.CreateFromQuaternion(Rotation.FromTo(Vector3.UnitY, inward)) * Matrix4x4.CreateTranslation(middle + inward * off), first);
        }
        return builder.ToMesh("Glow");
    }

    /// <summary>The rings of a ball of paper that hangs from the ceiling.</summary>
    internal static (float Radius, float Height, float Light)[] Ball(float radius, float middle, float ceiling)
    {
        const int rings = 17;
        const float wire = 0.003f;
        return
        [
            .. Enumerable.Range(0, rings).Select(i =>
            {
                (float sine, float cosine) = MathF.SinCos(MathF.PI * i / (rings - 1));
                // From the bottom up, as AddRings joins neighbours: ring 0 is a point at middle -
                // radius, ring 8 the full radius with light 1, ring 16 a point again, where the
                // wire begins.
                return (radius * sine, middle - radius * cosine, 1 - MathF.Abs(cosine));
            }),
            (wire, middle + radius, 0), (wire, ceiling, 0),
        ];
    }

    /// <summary>
    /// Pieces stand at height 0. MakeGlow relies on it, taking LightHeight as a height in the room,
    /// while AddRings adds to the foot's.
    /// </summary>
    private static Vector3 PlaceOf(Furniture piece, Lamp lamp) => piece.Place + Rotation.FromEuler(0, piece.Turn, 0).Rotate(lamp.Foot);

    /// <summary>Adds a shade that is made of rings.</summary>
    /// <param name="rings">Radius, height, and how near to the light.</param>
    private static void AddRings(MeshBuilder builder, Vector3 foot, params ReadOnlySpan<(float Radius, float Height, float Light)> rings)
    {
        int first = builder.VertexCount;
        foreach ((float radius, float height, float light) in rings)
        {
            builder.Colour = Colour.Lerp(s_rim, s_middle, light).ToBytes();
            for (int i = 0; i < k_sides; i++)
            {
                (float sine, float cosine) = MathF.SinCos(i * MathF.Tau / k_sides);
                builder.AddVertex(foot + new Vector3(radius * sine, height, radius * cosine), new Vector3(sine, 0, cosine));
            }
        }
        for (int ring = 0; ring < rings.Length - 1; ring++)
            for (int i = 0; i < k_sides; i++)
            {
                // The last side closes onto the first: for ring 1 and i = 23, the corners are 47,
                // 71, 48 and 24 after first.
                int next = (i + 1) % k_sides, at = first + ring * k_sides;
                builder.AddQuad(at + i, at + k_sides + i, at + k_sides + next, at + next);
            }
    }
}
