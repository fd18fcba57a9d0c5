namespace Brelun.Content;

public partial class BrelunModel
{
    /// <summary>What colliders a content model gets. Stored as numbers, which are not those of voxel models.</summary>
    public enum CollisionMode
    {
        None = 0,
        BasicBox = 1,
        BasicSphere = 2,
        MeshColliderConvex = 3,
        MeshColliderConcave = 4,
    }
}
