namespace Platform.Graphics;

/// <summary>Another shape of a mesh: how far each vertex and normal is from the mesh's own. Normals may be missing.</summary>
public sealed class MorphTarget(Vector3[] vertices, Vector3[] normals)
{
    public Vector3[] Vertices => vertices;
    public Vector3[] Normals => normals;

    /// <summary>How far any vertex is moved, to either side.</summary>
    public Bounds Reach { get; } = Bounds.FromPoints(vertices);
}
