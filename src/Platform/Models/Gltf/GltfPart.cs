namespace Platform.Models.Gltf;

/// <summary>What becomes one part of a mesh, with vertices of its own. Lists are empty or have one entry for each vertex.</summary>
internal sealed class GltfPart
{
    internal required Material Material { get; init; }
    internal required Vector3[] Vertices { get; set; }
    internal required int[] Corners { get; init; }
    internal Vector3[] Normals { get; set; } = [];
    internal Vector2[] TexturePoints { get; init; } = [];
    internal Vector2[] SecondPoints { get; init; } = [];
    internal Colour32[] Colours { get; init; } = [];
    internal BoneWeights[] Bones { get; init; } = [];
    internal MorphTarget[] Morphs { get; set; } = [];

    /// <summary>Takes the given shares of the other shapes for good.</summary>
    internal void Settle(float[] weights)
    {
        for (int i = 0; i < Math.Min(weights.Length, Morphs.Length); i++)
            if (weights[i] != 0)
            {
                Vertices = Mix(Vertices, Morphs[i].Vertices, weights[i]);
                Normals = Mix(Normals, Morphs[i].Normals, weights[i]);
            }
        Morphs = [];
    }

    private static Vector3[] Mix(Vector3[] from, Vector3[] way, float share) =>
        way.Length == 0 ? from : [.. from.Select((v, i) => v + way[i] * share)];
}
