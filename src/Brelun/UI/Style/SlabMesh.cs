/*
 * Collects points, normals, colours and triangles in lists, and turns them into a mesh at the end.
 * Make adds the face first, then as the slab asks for them the bevel, walls, back, hollow and
 * shadow. Depth grows along z away from the viewer, with the face at 0. The shadow has triangles
 * of its own, so that it can be drawn with another material than the body.
 */
namespace Brelun.UI;

/// <summary>Makes the mesh of a <see cref="Slab"/>, or of a slab with another outline.</summary>
internal sealed class SlabMesh
{
    /// <summary>Ways from the outline to the rings of a shadow in multiples of its softness, and how dark they are.</summary>
    private static readonly (float Way, float Darkness)[] s_shadowRings = [(-0.5f, 0.84f), (0.25f, 0.32f), (1, 0)];

    private readonly Slab m_slab;
    private readonly SlabOutline[] m_outlines;
    /// <summary>
    /// Points, normals and colours run in step: one index means the same corner in all three, so
    /// they grow only through AddPoint.
    /// </summary>
    private readonly List<Vector3> m_points = [];
    private readonly List<Vector3> m_normals = [];
    private readonly List<Colour32> m_colours = [];
    private readonly List<int> m_body = [];
    private readonly List<int> m_shadow = [];

    private SlabMesh(Slab slab, SlabOutline[] outlines)
    {
        m_slab = slab;
        m_outlines = outlines;
    }

    internal static Mesh Make(Slab slab)
    {
        SlabOutline outline = SlabOutline.RoundedBox(slab.Width, slab.Height, slab.Radius);
        return Make(slab, [outline], outline.Strips());
    }

    /// <param name="face">Triangles of the face in the points of all outlines.</param>
    internal static Mesh Make(Slab slab, SlabOutline[] outlines, int[] face)
    {
        var maker = new SlabMesh(slab, outlines);
        // Has to come first: the face's indices count from 0 and are taken over unchanged.
        maker.AddFace(face);
        if (slab.Bevel > 0)
            maker.AddBand(-slab.Bevel, 0, 0, slab.IsHollow ? 0 : slab.Bevel, -1);
        // The walls begin where the bevel ends; a slab no thicker than its bevel has none.
        if (slab.Thickness > slab.Bevel)
            maker.AddBand(0, slab.Bevel, 0, slab.Thickness, 0);
        if (slab.HasBack)
            maker.AddBack(face);
        if (slab.IsHollow)
            maker.AddHollow(outlines[0]);
        if (slab.Shadow > 0)
            maker.AddShadow(outlines[0]);
        return new Mesh("Slab")
        {
            Vertices = [.. maker.m_points],
            Normals = [.. maker.m_normals],
            Colours = [.. maker.m_colours],
            SubMeshes = slab.Shadow > 0 ? [[.. maker.m_body], [.. maker.m_shadow]] : [[.. maker.m_body]],
        };
    }

    private void AddFace(int[] triangles)
    {
        foreach (SlabOutline outline in m_outlines)
            for (int i = 0; i < outline.Count; i++)
                AddPoint(outline.At(i, -m_slab.Bevel), 0, -Vector3.UnitZ);
        m_body.AddRange(triangles);
    }

    private void AddBack(int[] face)
    {
        int first = m_points.Count;
        foreach (SlabOutline outline in m_outlines)
            for (int i = 0; i < outline.Count; i++)
                AddPoint(outline.At(i, 0), m_slab.Thickness, Vector3.UnitZ);
        // The same triangles, moved on to the new points and reversed, so that they face the other
        // way.
        m_body.AddRange(face.Reverse().Select(point => first + point));
    }

    /// <summary>Adds the faces between two lines around the slab, given by their way outwards and their depth.</summary>
    private void AddBand(float from, float fromDepth, float to, float toDepth, float normalZ)
    {
        foreach (SlabOutline outline in m_outlines)
        {
            int first = m_points.Count;
            for (int i = 0; i < outline.Count; i++)
            {
                // The edge of a hollow looks to the side everywhere: where light from above met it, so thin a line would fray.
                Vector2 outwards = m_slab.IsHollow ? Vector2.UnitX : outline.Directions[i];
                // With -1 the normal leans halfway between outwards and the viewer, as a bevel of
                // equal width and depth does; with 0 it points straight to the side.
                var normal = Vector3.Normalize(new Vector3(outwards, normalZ));
                AddPoint(outline.At(i, from), fromDepth, normal);
                AddPoint(outline.At(i, to), toDepth, normal);
            }
            Connect(m_body, first, outline.Count);
        }
    }

    /// <summary>
    /// Expects points in pairs, one from each line, and closes the ring by the remainder. With
    /// first 10 and count 4 the last step joins pair 16, 17 to pair 10, 11.
    /// </summary>
    internal static void Connect(List<int> triangles, int first, int count)
    {
        for (int i = 0; i < count; i++)
        {
            int a = first + i * 2, b = first + (i + 1) % count * 2;
            triangles.AddRange([a, a + 1, b + 1, a, b + 1, b]);
        }
    }

    /// <summary>Adds the shadow that the upper edge throws into a hollow.</summary>
    private void AddHollow(SlabOutline outline)
    {
        const float reach = 0.0011f, above = -0.00005f;
        int first = m_points.Count;
        // The first half of a rounded box's outline is its two upper corners, so only the upper
        // edge throws a shadow.
        for (int i = 0; i < outline.Count / 2; i++)
        {
            Vector2 point = outline.At(i, m_slab.IsOutlined ? -m_slab.Bevel : 0);
            AddPoint(point, above, -Vector3.UnitZ);
            AddPoint(point - new Vector2(0, reach), above, -Vector3.UnitZ);
            // Replaces the shades that AddPoint has just given both points.
            m_colours[^1] = m_colours[^2] = new Colour32(128, 128, 128);
        }
        // Unlike Connect this leaves the strip open: four pairs give three quads.
        for (int a = first; a + 3 < m_points.Count; a += 2)
            m_body.AddRange([a, a + 2, a + 3, a, a + 3, a + 1]);
    }

    private void AddShadow(SlabOutline outline)
    {
        // Without values of its own, a slab 0.01 thick gets a softness of 0.0075 and a drop of
        // 0.0042.
        float softness = m_slab.ShadowReach ?? 0.001f + 0.65f * m_slab.Thickness;
        var drop = new Vector2(0, m_slab.ShadowDrop ?? 0.42f * m_slab.Thickness);
        // A hair above the ground.
        float depth = m_slab.Thickness - 0.0001f;
        // Three rings make two bands. The middle ring is added twice, since Connect wants both
        // lines of a band side by side.
        for (int ring = 0; ring + 1 < s_shadowRings.Length; ring++)
        {
            int first = m_points.Count;
            for (int i = 0; i < outline.Count; i++)
                foreach ((float way, float darkness) in s_shadowRings.AsSpan(ring, 2))
                {
                    AddPoint(outline.At(i, way * softness) - drop, depth, -Vector3.UnitZ);
                    // Darkness goes into alpha: at a strength of 0.5 the innermost ring gets 107
                    // and the outermost 0.
                    m_colours[^1] = Colour32.White with { A = (byte)(255 * darkness * m_slab.Shadow) };
                }
            Connect(m_shadow, first, outline.Count);
        }
    }

    private void AddPoint(Vector2 p, float depth, Vector3 normal)
    {
        m_points.Add(new Vector3(p, depth));
        m_normals.Add(normal);
        // Runs from 0 at the upper edge to 1 at the lower one; points beyond, as in the shadow,
        // are clamped. With a fade of 0.5 the shade is 255 at the top, 191 in the middle and 127
        // at the bottom.
        float down = 0.5f - p.Y / m_slab.Height;
        byte shade = (byte)(255 * (1 - m_slab.Fade * Scalar.Clamp01(down)));
        m_colours.Add(new Colour32(shade, shade, shade));
    }
}
