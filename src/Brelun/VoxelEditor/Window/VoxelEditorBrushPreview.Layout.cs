/*
 * Builds the objects of the brush preview: a round hollow that takes the pointer, and before it a
 * flattened, tilted space for the brush and its direction arrow. AddTo nests them as glass, tilt
 * and arrow, then gives the widget the references it needs; InitializeWith later puts the cursor
 * into the tilt and the arrow into the cursor.
 */
namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorBrushPreview
{
    /// <summary>
    /// Radius of the hollow; the disc is a square of 0.054 whose corners are rounded by 0.027,
    /// which makes it a circle.
    /// </summary>
    private const float k_hollow = 0.027f;

    /// <summary>Depth of the preview, so flat that it stays in its hollow when it is seen from the side.</summary>
    private const float k_depth = 0.08f;

    private static readonly Material s_arrow = new(Shading.Unlit, UiStyle.s_periwinkle);

    /// <summary>Adds the preview in the middle of its parent.</summary>
    internal static VoxelEditorBrushPreview AddTo(SceneObject parent)
    {
        World world = parent.World;
        UiAssets assets = world.Service<UiAssets>();
        SceneObject preview = world.CreateObject("Brush preview", parent), hollow = world.CreateObject("Hollow", preview);
        SceneObject glass = world.CreateObject("Glass", preview), tilt = world.CreateObject("Tilt", glass), arrow = world.CreateObject("Orientation", tilt);
        glass.Transform.LocalPosition = new Vector3(0, 0, -2 * UiStyle.k_grooveHeight - 0.001f);
        // Flattens all below it along Z only: a depth of 0.034 shrinks to 0.00272.
        glass.Transform.LocalScale = new Vector3(1, 1, k_depth);
        // The tilt lies inside the glass, so the brush is turned first and flattened afterwards.
        tilt.Transform.LocalEuler = new Vector3(-20, 0, 0);
        Slab disc = UiStyle.Groove(new Vector2(2 * k_hollow)) with { Radius = k_hollow };
        hollow.Layer = Layers.UI;
        hollow.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material, renderer.CastsShadows) = (assets.MeshOf(disc), assets.Flat(UiStyle.s_groove), false));
        hollow.Add<BoxCollider>(box => box.Size = new Vector3(2 * k_hollow, 2 * k_hollow, UiStyle.k_slabHeight));
        // One material for all three states, so the hollow looks the same when it is pointed at or
        // clicked.
        UI3DModel model = hollow.Add<UI3DModel>(model =>
            model.m_defaultMaterial = model.m_highlightedMaterial = model.m_clickedMaterial = assets.Flat(UiStyle.s_groove));
        SceneObject shaft = world.CreateObject("Shaft", arrow);
        // Half the length of 0.024, so the shaft runs from the arrow's origin to -0.024 on Z and
        // turns about its end, not its middle.
        shaft.Transform.LocalPosition = new Vector3(0, 0, -0.012f);
        shaft.Transform.LocalScale = new Vector3(0.001f, 0.001f, 0.024f);
        shaft.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material, renderer.CastsShadows) = (Primitives.Box, s_arrow, false));
        return preview.Add<VoxelEditorBrushPreview>(widget => (widget.m_myModel, widget.m_cursorParent, widget.m_orientationIndicator) = (model, tilt, arrow));
    }
}
