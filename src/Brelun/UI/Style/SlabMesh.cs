using System.Runtime.InteropServices;

namespace Brelun.UI;

/// <summary>Makes the mesh of a <see cref="Slab"/>.</summary>
internal sealed class SlabMesh
{
    /// <summary>Ways from the outline to the rings of a shadow in multiples of its softness, and how dark they are.</summary>
    private static readonly (float Way, float Darkness)[] s_shadowRings = [(-0.5f, 0.84f), (0.25f, 0.32f), (1, 0)];

    private readonly Slab m_slab;
    private readonly List<Vector3> m_points = [];
    private readonly List<Vector3> m_normals = [];
    private readonly List<Colour32> m_colours = [];
    private readonly List<int> m_body = [];
    private readonly List<int> m_shadow = [];
    private readonly Vector2[] m_corners;
    private readonly Vector2[] m_directions;

    private SlabMesh(Slab slab)
    {
        m_slab = slab;
        float radius = MathF.Min(slab.Radius, MathF.Min(slab.Width, slab.Height) / 2);
        int steps = Math.Clamp((int)MathF.Ceiling(MathF.Sqrt(radius / 0.0004f)), 1, 8);
        m_corners = new Vector2[4 * (steps + 1)];
        m_directions = new Vector2[m_corners.Length];
        // Clockwise from the upper left.
        for (int i = 0; i < m_corners.Length; i++)
        {
            int corner = i / (steps + 1);
            float angle = (1 - corner - (float)(i % (steps + 1)) / steps) * MathF.PI / 2 + MathF.PI / 2;
            m_directions[i] = new Vector2(MathF.Cos(angle), MathF.Sin(angle));
            var middle = new Vector2((slab.Width / 2 - radius) * (corner is 1 or 2 ? 1 : -1), (slab.Height / 2 - radius) * (corner < 2 ? 1 : -1));
            m_corners[i] = middle + m_directions[i] * radius;
        }
    }

    internal static Mesh Make(Slab slab)
    {
        var maker = new SlabMesh(slab);
        maker.AddFace();
        if (slab.Bevel > 0)
            maker.AddBand(maker.m_body, -slab.Bevel, 0, 0, slab.IsHollow ? 0 : slab.Bevel, -1);
        if (slab.Thickness > slab.Bevel)
            maker.AddBand(maker.m_body, 0, slab.Bevel, 0, slab.Thickness, 0);
        if (slab.IsHollow)
            maker.AddHollow();
        if (slab.Shadow > 0)
            maker.AddShadow();
        return new Mesh("Slab")
        {
            Vertices = [.. maker.m_points],
            Normals = [.. maker.m_normals],
            Colours = [.. maker.m_colours],
            SubMeshes = slab.Shadow > 0 ? [[.. maker.m_body], [.. maker.m_shadow]] : [[.. maker.m_body]],
        };
    }

    private void AddFace()
    {
        for (int i = 0; i < m_corners.Length; i++)
            AddPoint(i, -m_slab.Bevel, 0, -Vector3.UnitZ);
        // A strip between the left and the right half, so that the fade runs straight down.
        for (int low = m_corners.Length - 1, high = 0; high + 1 < low; high++, low--)
        {
            m_body.AddRange([high, high + 1, low]);
            if (high + 2 < low)
                m_body.AddRange([high + 1, low - 1, low]);
        }
    }

    /// <summary>Between two outlines, given by their way outwards and their depth.</summary>
    private void AddBand(List<int> triangles, float from, float fromDepth, float to, float toDepth, float normalZ)
    {
        int first = m_points.Count;
        for (int i = 0; i < m_corners.Length; i++)
        {
            // The edges of a hollow look inwards: dark above, light below.
            var normal = Vector3.Normalize(new Vector3(m_slab.IsHollow ? -m_directions[i] : m_directions[i], normalZ));
            AddPoint(i, from, fromDepth, normal);
            AddPoint(i, to, toDepth, normal);
        }
        Connect(triangles, first);
    }

    private void Connect(List<int> triangles, int first)
    {
        for (int i = 0; i < m_corners.Length; i++)
        {
            int a = first + i * 2, b = first + (i + 1) % m_corners.Length * 2;
            triangles.AddRange([a, a + 1, b + 1, a, b + 1, b]);
        }
    }

    /// <summary>The upper edge throws a shadow into the hollow.</summary>
    private void AddHollow()
    {
        const float reach = 0.0011f, above = 0.00005f;
        int first = m_points.Count;
        for (int i = 0; i < m_corners.Length / 2; i++)
        {
            AddPoint(i, 0, -above, -Vector3.UnitZ);
            AddPoint(i, 0, -above, -Vector3.UnitZ);
            CollectionsMarshal.AsSpan(m_points)[^1].Y -= reach;
            m_colours[^1] = m_colours[^2] = new Colour32(128, 128, 128);
        }
        for (int a = first; a + 3 < m_points.Count; a += 2)
            m_body.AddRange([a, a + 2, a + 3, a, a + 3, a + 1]);
    }

    private void AddShadow()
    {
        float softness = 0.001f + 0.65f * m_slab.Thickness, drop = 0.42f * m_slab.Thickness;
        // A hair above the ground.
        float depth = m_slab.Thickness - 0.0001f;
        for (int ring = 0; ring + 1 < s_shadowRings.Length; ring++)
        {
            int first = m_points.Count;
            for (int i = 0; i < m_corners.Length; i++)
                foreach ((float way, float darkness) in s_shadowRings.AsSpan(ring, 2))
                {
                    AddPoint(i, way * softness, depth, -Vector3.UnitZ);
                    CollectionsMarshal.AsSpan(m_points)[^1].Y -= drop;
                    m_colours[^1] = Colour32.White with { A = (byte)(255 * darkness * m_slab.Shadow) };
                }
            Connect(m_shadow, first);
        }
    }

    private void AddPoint(int corner, float outwards, float depth, Vector3 normal)
    {
        Vector2 p = m_corners[corner] + m_directions[corner] * outwards;
        m_points.Add(new Vector3(p, depth));
        m_normals.Add(normal);
        float down = 0.5f - p.Y / m_slab.Height;
        byte shade = (byte)(255 * (1 - m_slab.Fade * Scalar.Clamp01(down)));
        m_colours.Add(new Colour32(shade, shade, shade));
    }
}
