namespace Desktop.Graphics;

/// <summary>One part of one thing to draw: a mesh part, or a run of vertices made for this frame.</summary>
internal struct DrawItem
{
    internal GpuMesh? Mesh;
    internal int Part;
    internal int FirstVertex;
    internal int VertexCount;
    internal Material Material;
    internal int PipelineKey;

    /// <summary>First of the frame's bone matrices, for skinned meshes.</summary>
    internal int FirstBone;

    internal Matrix4x4 ToWorld;

    /// <summary>Whether both can be instances of the same draw.</summary>
    internal readonly bool IsLike(in DrawItem other) =>
        Mesh is not null && Mesh == other.Mesh && Part == other.Part && PipelineKey == other.PipelineKey && Material.Texture == other.Material.Texture;
}
