/*
 * Draws see-through shapes over the space that an edit will cover: a box and a sphere, each a
 * component with its own template. PreviewShapes gives both their renderer, and on creation each
 * takes a private copy of the shared material. After that, DrawWith sets place and size, and
 * SetBoxColor tints only that one shape.
 */
namespace Brelun.VoxelEditor;

/// <summary>Shows what a box, a line or a copy will cover, before it is done.</summary>
public sealed class VoxelPreviewBox : Component
{
    internal static readonly Template Template = new("Preview box", scope => PreviewShapes.Add<VoxelPreviewBox>(scope, Primitives.Box, PreviewShapes.s_edged));

    /// <summary>
    /// Filled in OnCreated, so SetBoxColor can be called only after that.
    /// </summary>
    private Material m_myMaterial = null!;

    protected override void OnCreated() => m_myMaterial = PreviewShapes.TakeMaterial(this);

    /// <param name="padding">In voxels, as the sizes.</param>
    public void DrawWith(Vector3 center, float xSize, float ySize, float zSize, float voxelSize, float goScale, float padding)
    {
        Transform.Position = center;
        // Padding is added while sizes are still in voxels, so it grows with them: 3 voxels with
        // padding 0.1, voxel size 0.05 and scale 2 give 3.1 * 0.1 = 0.31.
        Transform.LocalScale = (new Vector3(xSize, ySize, zSize) + new Vector3(padding)) * (voxelSize * goScale);
    }

    public void SetBoxColor(Colour aColor)
    {
        m_myMaterial.Colour = aColor.WithAlpha(0.25f);
        m_myMaterial.Accent = GameUtils.GetComplimentaryColor(aColor.WithAlpha(0.25f));
    }
}

/// <summary>Shows what a sphere will cover, before it is done.</summary>
public sealed class VoxelPreviewSphere : Component
{
    internal static readonly Template Template = new("Preview sphere", scope => PreviewShapes.Add<VoxelPreviewSphere>(scope, Primitives.Sphere, PreviewShapes.s_round));

    private Material m_myMaterial = null!;

    protected override void OnCreated() => m_myMaterial = PreviewShapes.TakeMaterial(this);

    /// <param name="radius">In the room.</param>
    /// <param name="padding">In voxels.</param>
    public void DrawWith(Vector3 center, float radius, float voxelSize, float goScale, float padding)
    {
        Transform.Position = center;
        // The radius is already in room units, so only the padding is multiplied by voxel size and
        // scale. Radius 0.2, voxel size 0.05, scale 1 and padding 1 give a diameter of 0.45.
        Transform.LocalScale = new Vector3(2 * radius + voxelSize * goScale * padding);
    }

    public void SetBoxColor(Colour aColor) => m_myMaterial.Colour = aColor.WithAlpha(0.25f);
}

internal static class PreviewShapes
{
    internal static readonly Material s_edged = new(Shading.Grid, Colour.White) { IsTransparent = true };
    internal static readonly Material s_round = new(Shading.Rim, Colour.White) { IsTransparent = true };

    internal static void Add<T>(BuildScope scope, Mesh mesh, Material material) where T : Component, new()
    {
        scope.Add<MeshRenderer>(renderer =>
        {
            (renderer.Mesh, renderer.Material) = (mesh, material);
            renderer.CastsShadows = false;
        });
        // Added after the renderer, which the shape looks up in OnCreated through TakeMaterial.
        scope.Add<T>();
    }

    /// <summary>
    /// Puts a clone on the renderer and returns that same clone. Without it, tinting one preview
    /// would tint every shape that shares the static material.
    /// </summary>
    internal static Material TakeMaterial(Component shape)
    {
        var renderer = shape.Get<MeshRenderer>()!;
        return renderer.Material = renderer.Material!.Clone();
    }
}
