using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// The convex hull of a mesh. It is worked out once, for a size of a metre; every scale only stretches it, so that a
/// thing of many parts can grow and shrink in the hand.
/// </summary>
internal sealed class Hull
{
    /// <summary>Most corners of a hull: more cost more in every contact than they show.</summary>
    private const int k_mostPoints = 100;

    private readonly PointCloudShape? m_shape;
    private readonly float m_stretch;

    internal Hull(Mesh mesh)
    {
        Vector3[] points = Reduce(mesh);
        if (points.Length == 0)
            return;
        Bounds = Bounds.FromPoints(points);
        m_stretch = Bounds.Size.LargestComponent();
        try
        {
            m_shape = new PointCloudShape(Array.ConvertAll(points, point => (point / m_stretch).ToUnits()));
        }
        catch (InvalidOperationException)
        {
            // So small and so far from its origin that single precision can't tell its corners apart.
        }
    }

    /// <summary>The box around it, in the frame of the mesh.</summary>
    internal Bounds Bounds { get; }

    /// <summary>The solver's shape at this scale. Null for an empty mesh. Flattened to nothing it still has a body.</summary>
    internal RigidBodyShape? At(Vector3 scale)
    {
        if (m_shape is null)
            return null;
        scale = Vector3.CopySign(Vector3.Max(Vector3.Abs(scale), new Vector3(Collider.k_thinnest) / Bounds.Size), scale) * m_stretch;
        return new TransformedShape(m_shape, JMatrix.CreateScale(scale.X, scale.Y, scale.Z));
    }

    /// <summary>The used corners of a mesh, thinned out when there are many.</summary>
    private static Vector3[] Reduce(Mesh mesh)
    {
        var seen = new HashSet<Vector3>();
        foreach (int[] indices in mesh.SubMeshes)
            foreach (int index in indices)
                if (mesh.Vertices[index].IsMeasure())
                    seen.Add(mesh.Vertices[index]);
        if (seen.Count == 0)
            return [];
        Vector3[] points = Thicken([.. seen]);
        if (points.Length <= k_mostPoints)
            return points;
        // The sampler has fixed tolerances, so it gets a cloud of a few units whatever the mesh measures.
        Bounds bounds = Bounds.FromPoints(points);
        float scale = 10 / bounds.Size.LargestComponent();
        JVector[] scaled = Array.ConvertAll(points, point => ((point - bounds.Center) * scale).ToJitter());
        return [.. ShapeHelper.SampleHull(scaled, 3).ConvertAll(point => point.Plain() / scale + bounds.Center).Distinct()];
    }

    /// <summary>Gives flat meshes, as discs and panels, a body of a thousandth of their size; lines and points grow step by step.</summary>
    private static Vector3[] Thicken(Vector3[] points, int steps = 3)
    {
        float size = Bounds.FromPoints(points).Size.LargestComponent();
        if (size == 0)
            return Thicken([points[0], points[0] + new Vector3(0.001f, 0, 0)], steps - 1);
        Vector3 normal = steps > 0 ? FlatNormal(points, size) : Vector3.Zero;
        if (normal == Vector3.Zero)
            return points;
        Vector3 half = normal * (size * 0.0005f);
        return Thicken([.. points.Select(point => point + half), .. points.Select(point => point - half)], steps - 1);
    }

    /// <summary>Direction in which a flat mesh looks. Zero unless all points lie in one plane; any direction across a line.</summary>
    private static Vector3 FlatNormal(Vector3[] points, float size)
    {
        Vector3 origin = points[0];
        Vector3 farthest = points.MaxBy(point => Vector3.DistanceSquared(point, origin)) - origin;
        Vector3 normal = points.Select(point => Vector3.Cross(farthest, point - origin)).MaxBy(cross => cross.LengthSquared());
        if (normal.Length() < size * size * 1e-4f)
            return Vector3.Normalize(Vector3.Cross(farthest, MathF.Abs(farthest.X) < size / 2 ? Vector3.UnitX : Vector3.UnitY));
        normal = Vector3.Normalize(normal);
        return points.All(point => MathF.Abs(Vector3.Dot(point - origin, normal)) < size * 1e-4f) ? normal : Vector3.Zero;
    }
}
