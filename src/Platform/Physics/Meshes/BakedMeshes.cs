using System.Runtime.CompilerServices;

namespace Platform.Physics;

/// <summary>
/// What colliders need of a mesh, made once for each mesh and shared. Baking it on a worker beforehand makes the
/// first collider cheap.
/// </summary>
[AnyThread]
public sealed class BakedMeshes
{
    private readonly ConditionalWeakTable<Mesh, Entry> m_entries = [];

    internal BakedMeshes() { }

    public void Bake(Mesh mesh, bool convex)
    {
        if (convex)
            Hull(mesh);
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

    /// <summary>Whether a ray meets a mesh, from whichever side.</summary>
    /// <param name="frame">In which the mesh is.</param>
    public bool IsMet(Mesh mesh, Transform frame, in Ray ray, float length)
    {
        Vector3 from = frame.ToLocalPoint(ray.Origin), way = frame.ToLocalPoint(ray.At(length)) - from;
        return Triangles(mesh).IsMet(from, way);
    }

    internal Hull Hull(Mesh mesh)
    {
        Entry entry = Fresh(mesh);
        lock (entry)
            return entry.Hull ??= new Hull(mesh);
    }

    private Entry Fresh(Mesh mesh)
    {
        Entry entry = m_entries.GetValue(mesh, static _ => new Entry());
        lock (entry)
            if (entry.Version != mesh.Version)
            {
                entry.Version = mesh.Version;
                entry.Triangles = null;
                entry.Hull = null;
            }
        return entry;
    }

    private sealed class Entry
    {
        internal int Version = -1;
        internal TriangleTree? Triangles;
        internal Hull? Hull;
    }
}
