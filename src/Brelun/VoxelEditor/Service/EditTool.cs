/*
 * Ties each mode of the editor to its title, to what it does to voxels, and to the shape it works
 * with. One table, written in the order of the shapes' buttons, feeds two views: a copy sorted by
 * mode, for lookup by number, and the shapes that can be sculpted. The static fields are filled
 * from top to bottom, so the table must stay above what is derived from it.
 */
using static Brelun.VoxelEditor.VoxelEditorService;
using static Brelun.VoxelEditor.VoxelEditorService.ConcreteVoxelOperationBase;

namespace Brelun.VoxelEditor;

/// <summary>What a mode of the editor means: the one list of what hands can do to a model.</summary>
/// <param name="Title">On the menus that hands wear.</param>
/// <param name="Deed">What becomes of the voxels; null if they stay as they are.</param>
internal sealed record EditTool(EditMode Mode, string Title, VoxelOperationType? Deed, EditShape Shape)
{
    /// <summary>The shapes stand in the order of their buttons.</summary>
    private static readonly EditTool[] s_all =
    [
        new(EditMode.GRAB, "Grab<br>Mode", null, VoxelOperatorBase.s_grab),
        new(EditMode.ADD, "Sculpt<br>Brush", VoxelOperationType.ADD_VOXEL, VoxelFreeHandOperator.s_point),
        new(EditMode.REMOVE, "Carve<br>Brush", VoxelOperationType.REMOVE_VOXEL, VoxelFreeHandOperator.s_point),
        new(EditMode.PAINT_VOXEL, "Paint<br>Brush", VoxelOperationType.PAINT_VOXEL, VoxelFreeHandOperator.s_point),
        new(EditMode.LINE_ADD, "Sculpt<br>Line", VoxelOperationType.ADD_VOXEL, LineOperator.s_line),
        new(EditMode.LINE_REMOVE, "Carve<br>Line", VoxelOperationType.REMOVE_VOXEL, LineOperator.s_line),
        new(EditMode.LINE_PAINT, "Paint<br>Line", VoxelOperationType.PAINT_VOXEL, LineOperator.s_line),
        new(EditMode.BOX_ADD, "Sculpt<br>Box", VoxelOperationType.ADD_VOXEL, BoxOperator.s_box),
        new(EditMode.BOX_REMOVE, "Carve<br>Box", VoxelOperationType.REMOVE_VOXEL, BoxOperator.s_box),
        new(EditMode.BOX_PAINT, "Paint<br>Box", VoxelOperationType.PAINT_VOXEL, BoxOperator.s_box),
        new(EditMode.SPHERE_ADD, "Sculpt<br>Sphere", VoxelOperationType.ADD_VOXEL, SphereOperator.s_sphere),
        new(EditMode.SPHERE_REMOVE, "Carve<br>Sphere", VoxelOperationType.REMOVE_VOXEL, SphereOperator.s_sphere),
        new(EditMode.SPHERE_PAINT, "Paint<br>Sphere", VoxelOperationType.PAINT_VOXEL, SphereOperator.s_sphere),
        new(EditMode.COPY, "Copy into<br>Brush", null, CopyOperator.s_copy),
        new(EditMode.ADJUST_COLORS, "Adjust<br>Colors", VoxelOperationType.ADJUST_COLOR, AdjustColorsOperator.s_adjust),
    ];

    /// <summary>
    /// Sorted, so that the number of a mode is its index. LINE_ADD stands at index 4 in s_all but
    /// has the number 7, and lands at 7 here. This holds only while each number from 0 up has
    /// exactly one entry.
    /// </summary>
    private static readonly EditTool[] s_byMode = [.. s_all.OrderBy(tool => tool.Mode)];

    /// <summary>All that can be sculpted, as the window offers them.</summary>
    internal static EditShape[] Shapes { get; } = [.. s_all.Where(tool => tool.Deed == VoxelOperationType.ADD_VOXEL).Select(tool => tool.Shape)];

    /// <summary>
    /// BuildBodyPart makes the operators of a hand in this order, so a mode indexes them, too.
    /// </summary>
    internal static IReadOnlyList<EditTool> ByMode => s_byMode;

    internal static EditTool Of(EditMode mode) => s_byMode[(int)mode];

    /// <summary>
    /// Grabbing and copying have no deed and cannot be found this way. A pair that is not in the
    /// table gives null in spite of the return type.
    /// </summary>
    internal static EditTool Of(VoxelOperationType deed, EditShape shape) => Array.Find(s_all, tool => tool.Deed == deed && tool.Shape == shape)!;
}

public sealed partial class VoxelEditorService
{
    /// <summary>
    /// Used as indexes into ByMode and the operators of each hand.
    /// </summary>
    public enum EditMode
    {
        GRAB = 0,
        ADD = 1,
        REMOVE = 2,
        PAINT_VOXEL = 3,
        BOX_ADD = 4,
        BOX_REMOVE = 5,
        BOX_PAINT = 6,
        LINE_ADD = 7,
        LINE_REMOVE = 8,
        LINE_PAINT = 9,
        SPHERE_ADD = 10,
        SPHERE_REMOVE = 11,
        SPHERE_PAINT = 12,
        COPY = 13,
        ADJUST_COLORS = 14,
    }
}
