/*
 * Gives a frame the colliders for its volume's collision mode. Mesh colliders sit on the chunks, a
 * box or sphere on the frame's own object, and choosing one kind removes the other.
 * EvaluateCollisionMode decides and can be repeated: it runs when chunks are created, when a round
 * of meshing ends, when editing begins and when the physic material changes.
 */
namespace Brelun.VoxelEngine;

public partial class Frame
{
    public void SetCollisionLayer(int layer)
    {
        SceneObject.Layer = layer;
        ChunkContainer.Layer = layer;
        foreach (Chunk chunk in m_chunks ?? [])
            chunk.SetCollisionLayer(layer);
    }

    public void SetPhysicMaterial()
    {
        // A basic collider gets the material directly, since the evaluation below leaves it as it
        // is while chunks are pending. Mesh colliders get theirs through that evaluation.
        if (SceneObject.Get<Collider>() is { } basic)
            basic.Material = ParentVolume.GetPhysicMaterial();
        EvaluateCollisionMode();
    }

    /// <summary>
    /// Gives the frame the colliders that its model asks for. Basic ones need the finished meshes. Where it is edited it
    /// has none, and nobody else knows of that.
    /// </summary>
    public void EvaluateCollisionMode()
    {
        CollisionMode mode = m_beingEdited ? CollisionMode.None : ParentVolume.m_collisionMode;
        switch (mode)
        {
            case CollisionMode.MeshColliderConvex or CollisionMode.MeshColliderConcave:
                // Mesh colliders stay, so that a change between convex and concave only alters the
                // ones the chunks already have.
                DestroyColliders(destroyMeshColliders: false, destroyBasicColliders: true);
                foreach (Chunk chunk in m_chunks ?? [])
                    chunk.EnableMeshColliders(ParentVolume.CollisionTrigger, mode == CollisionMode.MeshColliderConvex, ParentVolume.GetPhysicMaterial());
                break;
            case CollisionMode.None:
                DestroyColliders(destroyMeshColliders: true, destroyBasicColliders: true);
                break;
            case CollisionMode.BasicSphere or CollisionMode.BasicBox:
                // While chunks are pending the present colliders stay as they are; OnChunkFinished
                // evaluates again.
                if (AllChunksReady)
                    AddBasicCollider(mode);
                break;
            default:
                Log.Error($"unknown collision mode: {mode}");
                break;
        }
    }

    public void DestroyColliders(bool destroyMeshColliders, bool destroyBasicColliders)
    {
        if (destroyMeshColliders)
            foreach (Chunk chunk in m_chunks ?? [])
                chunk.DisableMeshColliders();
        if (destroyBasicColliders)
            SceneObject.Get<Collider>()?.DestroyNow();
    }

    private void AddBasicCollider(CollisionMode mode)
    {
        // Takes away an earlier box or sphere as well, so repeated evaluation doesn't pile up
        // colliders.
        DestroyColliders(destroyMeshColliders: true, destroyBasicColliders: true);
        Bounds box = MeshBounds();
        // The sphere takes the smallest half side and so stays within the box: extents of 0.06,
        // 0.128 and 0.044 give a radius of 0.044, and the longer sides reach out of it.
        if (mode == CollisionMode.BasicBox)
            SceneObject.Add<BoxCollider>(collider => (collider.Center, collider.Size) = (box.Center, box.Size)).Material = ParentVolume.GetPhysicMaterial();
        else
            SceneObject.Add<SphereCollider>(collider => (collider.Center, collider.Radius) =
                (box.Center, MathF.Min(box.Extents.X, MathF.Min(box.Extents.Y, box.Extents.Z)))).Material = ParentVolume.GetPhysicMaterial();
        SceneObject.Get<Collider>()!.IsTrigger = ParentVolume.CollisionTrigger;
    }

    /// <summary>The box around all chunk meshes in the frame's own space, or that of the whole empty model.</summary>
    private Bounds MeshBounds()
    {
        // Starts as null and not as an empty box, which would draw the frame's origin into the
        // result.
        Bounds? box = null;
        foreach (Chunk chunk in m_chunks ?? [])
            if (chunk.GetMesh() is { } mesh)
            {
                // Mesh bounds count from the chunk's own corner. With voxels of 0.008, a chunk
                // whose first x is 12 is moved by 0.096.
                Vector3 place = chunk.First.ToFloatVector() * ParentVolume.VoxelSize;
                var bounds = new Bounds(mesh.Bounds.Center + place, mesh.Bounds.Extents);
                box = box?.With(bounds) ?? bounds;
            }
        return box ?? Bounds.FromSize(ParentVolume.Pivot, Size.ToVector() * ParentVolume.VoxelSize);
    }
}
