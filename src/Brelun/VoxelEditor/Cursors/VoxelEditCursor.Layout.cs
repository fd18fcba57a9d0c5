/*
 * Builds the edit cursor's object tree and the materials it starts from. The brush object carries
 * the model mesh and the middle sphere, so both move when the cursor places the brush at the
 * snapped voxel. Six guide rays are made beside the brush, one for each direction, and are handed
 * to the cursor together with the meshes and materials.
 */
namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditCursor
{
    private static readonly Colour s_carved = Colour.Hex("#FF6A3D");

    /// <summary>
    /// Shared by all cursors built from the template. The cursor clones the add, paint, remove and
    /// middle materials in OnCreated, so its colour changes stay its own.
    /// </summary>
    private static readonly Material s_add = new(Shading.Lit, Colour.White) { Roughness = 0.8f };
    private static readonly Material s_paint = new(Shading.Rim, Colour.White) { IsTransparent = true };
    private static readonly Material s_remove = new(Shading.Rim, s_carved.WithAlpha(0.35f)) { IsTransparent = true, Accent = s_carved.WithAlpha(0.8f) };
    /// <summary>
    /// Ignores depth, so that the sphere can be seen although it lies inside the brush mesh.
    /// </summary>
    private static readonly Material s_middle = new(Shading.Unlit, Colour.White) { IgnoresDepth = true, IsTransparent = true };
    private static readonly Material s_guide = new(Shading.Unlit, UiStyle.s_periwinkle.WithAlpha(0.5f)) { IsTransparent = true };

    /// <summary>They look along the six directions.</summary>
    private static readonly Vector3[] s_directions = [new(0, 0, 0), new(0, 180, 0), new(0, 90, 0), new(0, -90, 0), new(90, 0, 0), new(-90, 0, 0)];

    internal static readonly Template Template = new("Edit cursor", scope =>
    {
        SceneObject brush = scope.Child("Brush"), model = scope.Child("Model", parent: brush), middle = scope.Child("Middle", parent: brush);
        VoxelCursorRaycaster[] rays = [.. s_directions.Select(turn => AddRay(scope, turn))];
        scope.Add<VoxelEditCursor>(cursor =>
        {
            cursor.m_defaultMesh = Primitives.Box;
            cursor.m_cursorParent = brush;
            cursor.m_cursorModel = Show(model, Primitives.Box, s_add);
            cursor.m_centerCircle = Show(middle, Primitives.Sphere, s_middle);
            (cursor.m_addMaterial, cursor.m_removeMaterial, cursor.m_paintMaterial) = (s_add, s_remove, s_paint);
            cursor.m_raycasters = rays;
        });
    });

    /// <summary>
    /// The turn is given to the ray object, because the raycaster looks along its own forward
    /// direction; the marker is a child that it moves to the hit.
    /// </summary>
    private static VoxelCursorRaycaster AddRay(BuildScope scope, Vector3 turn)
    {
        SceneObject ray = scope.Child("Guide ray", rotation: Rotation.FromEuler(turn)), marker = scope.Child("Mark", parent: ray);
        Show(marker, Primitives.Box, s_guide);
        LineRenderer line = ray.Add<LineRenderer>(line =>
        {
            line.Material = s_guide;
            line.CastsShadows = false;
        });
        // The line has to exist by now, since the raycaster takes it as a field.
        return ray.Add<VoxelCursorRaycaster>(caster => (caster.m_wallMarker, caster.m_myLine) = (marker, line));
    }

    private static MeshRenderer Show(SceneObject part, Mesh mesh, Material material) => part.Add<MeshRenderer>(renderer =>
    {
        (renderer.Mesh, renderer.Material) = (mesh, material);
        renderer.CastsShadows = false;
    });
}
