using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <param name="Box">In the thing's own frame, at its size in the room.</param>
internal readonly record struct ScannedThing(Bounds Box, int Triangles, long Memory)
{
    /// <summary>A place, a direction, a point on the picture.</summary>
    private const int k_bytesOfVertex = 32;

    internal static ScannedThing Measure(SceneObject thing)
    {
        Bounds box = SceneObjectVoxelScanner.Measure(thing);
        return thing.Get<NetworkObject>() is { } known && known.GetTriangleCount() is > 0 and var triangles
            ? new ScannedThing(box, triangles, known.GetMemoryUse())
            : Count(thing) with { Box = box };
    }

    /// <summary>Counts what is drawn of a thing. Its box stays empty: toys don't know how large they are.</summary>
    private static ScannedThing Count(SceneObject thing)
    {
        List<SurfaceRenderer> surfaces = thing.GetAllBelow<SurfaceRenderer>();
        List<Mesh> meshes = [.. surfaces.Select(surface => surface.Mesh).OfType<Mesh>()];
        long memory = meshes.Distinct().Sum(mesh => mesh.Vertices.Length * (long)k_bytesOfVertex + mesh.TriangleCount * 3L * sizeof(int));
        memory += surfaces.SelectMany(surface => surface.Materials).Select(material => material.Texture).OfType<Texture>().Distinct().Sum(GameUtils.GetTextureMemoryUse);
        return new ScannedThing(default, meshes.Sum(mesh => mesh.TriangleCount), memory);
    }
}
