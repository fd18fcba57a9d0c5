namespace Desktop.Graphics;

/// <summary>One part of one thing to draw: a mesh part, or a run of vertices made for this frame.</summary>
internal struct DrawItem
{
    internal GpuMesh? Mesh;
    internal int Part;

    /// <summary>Neighbouring parts that share the material are drawn as one.</summary>
    internal int PartCount;

    internal int FirstVertex;
    internal int VertexCount;
    internal Material Material;
    internal int PipelineKey;

    /// <summary>What takes the place of the material's colours while they change.</summary>
    internal InterfaceBlend? Blend;

    /// <summary>Where the frame's data on the thing's own shape begin: shares of other shapes, then bones.</summary>
    internal int ShapeData;

    internal Matrix4x4 ToWorld;

    /// <summary>How far it reaches from its middle to its farthest point, along the view.</summary>
    internal float Reach;

    /// <summary>Drawn after all else, so that films can have the picture without it.</summary>
    internal bool IsBeforeCamera;

    /// <summary>Whether both can be instances of the same draw.</summary>
    internal readonly bool IsLike(in DrawItem other) =>
        Mesh is not null && Mesh == other.Mesh && Part == other.Part && PartCount == other.PartCount && PipelineKey == other.PipelineKey
            && Material.Texture == other.Material.Texture && Material.Detail == other.Material.Detail;
}
