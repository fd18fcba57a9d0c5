/*
 * Numbers the modes of the editor and titles them for the hand menus. A title is found by its
 * position, so both lists must change together.
 */
namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    /// <summary>
    /// The numbers run from 0 without gaps: BOX_ADD = 4 takes the fifth title, Sculpt Box.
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

    /// <summary>By mode, for the hand menus.</summary>
    private static readonly string[] s_titles =
    [
        "Grab<br>Mode",
        "Sculpt<br>Brush", "Carve<br>Brush", "Paint<br>Brush",
        "Sculpt<br>Box", "Carve<br>Box", "Paint<br>Box",
        "Sculpt<br>Line", "Carve<br>Line", "Paint<br>Line",
        "Sculpt<br>Sphere", "Carve<br>Sphere", "Paint<br>Sphere",
        "Copy into<br>Brush", "Adjust<br>Colors",
    ];
}
