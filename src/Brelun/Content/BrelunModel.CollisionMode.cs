namespace Brelun.Content;

public partial class BrelunModel
{
    /// <summary>What colliders a content model gets. Stored as numbers, which are not those of voxel models.</summary>
    public enum CollisionMode
    {
        /// <summary>It can be pointed at and touches nothing.</summary>
        None = 0,

        BasicBox = 1,
        BasicSphere = 2,
        MeshColliderConvex = 3,

        /// <summary>The exact shape, which nothing that moves can have.</summary>
        MeshColliderConcave = 4,
    }
}
