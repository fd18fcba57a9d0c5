namespace Brelun.VoxelEngine;

/// <summary>Prepares a mesh for a mesh collider. Nobody may change or destroy the mesh meanwhile.</summary>
public sealed class BakeMeshJob(BakedMeshes baked, Mesh mesh, bool isConvex) : I_Job
{
    public void Execute() => baked.Bake(mesh, isConvex);
}
