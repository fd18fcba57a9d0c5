namespace Brelun.UI;

/// <summary>What is seen of a piece of a ring: a slab with rounded corners, a little smaller than its exact body.</summary>
internal static class ArcLook
{
    private const float k_joint = 0.0008f;
    private const float k_cornerRadius = 0.003f;
    private const float k_rim = 0.0008f;

    /// <summary>Thinner rings are frames: they have no room for joints and bevels.</summary>
    private const float k_leastWidth = 0.004f;

    internal static Mesh Make(ArcModelGenerator arc)
    {
        float reach = arc.outerRadius - arc.innerRadius;
        bool isFrame = reach < k_leastWidth;
        var slab = new Slab(2 * arc.outerRadius, 2 * arc.outerRadius, 0)
        {
            Thickness = arc.width,
            Bevel = isFrame ? 0 : MathF.Min(UiStyle.k_slabBevel, arc.width),
            Shadow = 0,
        };
        if (arc.segments < 1 || reach <= 0)
            return new Mesh("Arc");
        SlabOutline[] outlines = arc.segments == 1 ? Ring(arc) : Sector(arc, arc.parts / arc.segments, isFrame);
        int[] face = Outlines.Triangulate([.. outlines.Select(outline => Inset(outline, slab.Bevel))]);
        Mesh mesh = SlabMesh.Make(slab, outlines, face);
        // The exact body lies half in front of its plane.
        for (int i = 0; i < mesh.Vertices.Length; i++)
            mesh.Vertices[i].Z -= arc.width / 2;
        mesh.Changed();
        return mesh;
    }

    /// <summary>The outline of what a picture on a piece may cover, from the x axis on: a rim of the piece stays to be seen.</summary>
    /// <param name="pieces">How many such pictures a ring has room for.</param>
    internal static Vector2[] FindFace(ArcModelGenerator arc, int pieces) => Inset(Sector(arc, arc.parts / pieces, isFrame: false)[0], k_rim);

    private static SlabOutline[] Ring(ArcModelGenerator arc)
    {
        Vector2[] outer = Arc(arc, arc.outerRadius, arc.parts);
        SlabOutline edge = SlabOutline.Around([.. outer.SkipLast(1).Reverse()]);
        if (arc.innerRadius <= 0)
            return [edge];
        return [edge, SlabOutline.Around([.. Arc(arc, arc.innerRadius, arc.parts).SkipLast(1)])];
    }

    private static SlabOutline[] Sector(ArcModelGenerator arc, int steps, bool isFrame)
    {
        Vector2[] inner = arc.innerRadius > 0 ? Arc(arc, arc.innerRadius, steps) : [Vector2.Zero];
        Vector2[] outline = [.. Arc(arc, arc.outerRadius, steps), .. inner.Reverse()];
        if (!isFrame)
        {
            float corner = MathF.Min(k_cornerRadius, (arc.outerRadius - arc.innerRadius) / 2 - k_joint - 0.0002f);
            Vector2[] smaller = Outlines.Shrink(outline, k_joint, corner);
            outline = smaller.Length > 0 ? smaller : outline;
        }
        return [SlabOutline.Around([.. outline.Reverse()])];
    }

    private static Vector2[] Arc(ArcModelGenerator arc, float radius, int steps) =>
        [.. Enumerable.Range(0, steps + 1).Select(k => radius * new Vector2(MathF.Cos(2 * MathF.PI * k / arc.parts), MathF.Sin(2 * MathF.PI * k / arc.parts)))];

    private static Vector2[] Inset(SlabOutline outline, float way) => [.. outline.Points.Select((_, i) => outline.At(i, -way))];
}
