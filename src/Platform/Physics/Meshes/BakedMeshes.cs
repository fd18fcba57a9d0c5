using System.Runtime.CompilerServices;
using Jitter2.Collision.Shapes;

namespace Platform.Physics;

/// <summary>
/// What colliders need of a mesh, made once for each mesh and shared. Baking it on a worker beforehand makes the
/// first collider cheap; every member may be called from any thread.
/// </summary>
public sealed class BakedMeshes
{
    private readonly ConditionalWeakTable<Mesh, Entry> m_entries = [];

    internal BakedMeshes() { }

    public void Bake(Mesh mesh, bool convex)
    {
        if (convex)
            HullPoints(mesh);
        else
            _ = Triangles(mesh).Edges;
    }

    /// <summary>The triangles of a mesh with the means to find them.</summary>
    public TriangleTree Triangles(Mesh mesh)
    {
        Entry entry = Fresh(mesh);
        lock (entry)
            return entry.Triangles ??= new TriangleTree(mesh);
    }

    /// <summary>A hull for this scale, shared by all colliders that ask for the same; null for an empty mesh.</summary>
    internal RigidBodyShape? Hull(Mesh mesh, Vector3 scale)
    {
        Vector3[] points = HullPoints(mesh);
        if (points.Length == 0)
            return null;
        Entry entry = Fresh(mesh);
        lock (entry)
        {
            if (entry.Hulls.TryGetValue(scale, out WeakReference<RigidBodyShape>? known) && known.TryGetTarget(out RigidBodyShape? hull))
                return hull;
            hull = HullBaker.MakeShape(points, scale);
            entry.Hulls[scale] = new WeakReference<RigidBodyShape>(hull);
            return hull;
        }
    }

    private Vector3[] HullPoints(Mesh mesh)
    {
        Entry entry = Fresh(mesh);
        lock (entry)
            return entry.HullPoints ??= HullBaker.Reduce(mesh);
    }

    private Entry Fresh(Mesh mesh)
    {
        Entry entry = m_entries.GetValue(mesh, static _ => new Entry());
        lock (entry)
            if (entry.Version != mesh.Version)
            {
                entry.Version = mesh.Version;
                entry.Triangles = null;
                entry.HullPoints = null;
                entry.Hulls.Clear();
            }
        return entry;
    }

    private sealed class Entry
    {
        internal readonly Dictionary<Vector3, WeakReference<RigidBodyShape>> Hulls = [];
        internal int Version = -1;
        internal TriangleTree? Triangles;
        internal Vector3[]? HullPoints;
    }
}
