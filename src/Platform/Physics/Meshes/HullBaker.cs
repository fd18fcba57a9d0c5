using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Platform.Physics;

internal static class HullBaker
{
    /// <summary>More corners than these cost more in every contact than they show.</summary>
    private const int k_mostPoints = 100;

    /// <summary>The used corners of a mesh, thinned out when there are many.</summary>
    internal static Vector3[] Reduce(Mesh mesh)
    {
        var seen = new HashSet<Vector3>();
        foreach (int[] indices in mesh.SubMeshes)
            foreach (int index in indices)
                if (mesh.Vertices[index].IsInReach())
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

    internal static RigidBodyShape MakeShape(Vector3[] points, Vector3 scale)
    {
        // Flattened to nothing it still has a body.
        Vector3 least = new Vector3(Collider.k_thinnest) / Bounds.FromPoints(points).Size;
        scale = Vector3.CopySign(Vector3.Max(Vector3.Abs(scale), least), scale);
        var scaled = new JVector[points.Length];
        for (int i = 0; i < points.Length; i++)
            scaled[i] = (points[i] * scale).ToUnits();
        return new PointCloudShape(scaled);
    }

    /// <summary>Flat meshes, as discs and panels, get a body of a thousandth of their size.</summary>
    private static Vector3[] Thicken(Vector3[] points)
    {
        Bounds bounds = Bounds.FromPoints(points);
        float size = MathF.Max(bounds.Size.LargestComponent(), 0.001f);
        Vector3 normal = FlatNormal(points, size);
        if (normal == Vector3.Zero)
            return points;
        Vector3 half = normal * (size * 0.0005f);
        return [.. points.Select(point => point + half), .. points.Select(point => point - half)];
    }

    /// <summary>Zero unless all points lie in one plane.</summary>
    private static Vector3 FlatNormal(Vector3[] points, float size)
    {
        Vector3 origin = points[0];
        Vector3 farthest = points.MaxBy(point => Vector3.DistanceSquared(point, origin)) - origin;
        Vector3 normal = points.Select(point => Vector3.Cross(farthest, point - origin)).MaxBy(cross => cross.LengthSquared());
        if (normal.Length() < size * size * 1e-4f)
            return Vector3.UnitY;
        normal = Vector3.Normalize(normal);
        return points.All(point => MathF.Abs(Vector3.Dot(point - origin, normal)) < size * 1e-4f) ? normal : Vector3.Zero;
    }
}
