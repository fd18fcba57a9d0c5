/*
 * Builds the box's parts: six grid walls and twelve edge lines, with their shared materials. Walls
 * get only their rotation here, and edges only a note of where they belong in a unit cube;
 * SetPrintParameters later gives both their place and size.
 */
namespace Brelun.VoxelEditor;

public partial class VoxelPrintEnclosure
{
    /// <summary>
    /// Thickness of an edge line; it is not multiplied by the model's scale.
    /// </summary>
    private const float k_edge = 0.0012f;

    private static readonly Colour s_yColor = Colour.Hex("#86CDF5"), s_zColor = Colour.Hex("#B39CFF"), s_xColor = Colour.Hex("#7E84FF");

    /// <summary>
    /// One material for all walls: each GridSurface clones it, as tint and tiling differ from wall
    /// to wall.
    /// </summary>
    private static readonly Material s_wall = new(Shading.Grid, Colour.White) { IsTransparent = true };
    private static readonly Material s_floorEdge = new(Shading.Unlit, s_yColor), s_edge = new(Shading.Unlit, s_xColor);

    /// <summary>Walls are seen from inside only: near ones would hide the model.</summary>
    internal static readonly Template Template = new("Print enclosure", scope => scope.Add<VoxelPrintEnclosure>(box =>
    {
        // An unturned plane faces up, into the box. The other turns make each wall face inwards
        // too, such as 180 degrees about X for the top.
        box.m_bottomSurface = Wall(scope, "Bottom", default);
        box.m_topSurface = Wall(scope, "Top", new Vector3(180, 0, 0));
        box.m_backSurface = Wall(scope, "Back", new Vector3(-90, 0, 0));
        box.m_frontSurface = Wall(scope, "Front", new Vector3(90, 0, 0));
        box.m_leftSurface = Wall(scope, "Left", new Vector3(0, 0, -90));
        box.m_rightSurface = Wall(scope, "Right", new Vector3(0, 0, 90));
        box.m_edges = [.. AllEdges(scope)];
    }));

    private static GridSurface Wall(BuildScope scope, string name, Vector3 turn)
    {
        SceneObject wall = scope.Child(name);
        wall.Transform.LocalRotation = Rotation.FromEuler(turn);
        Show(wall, Primitives.Plane, s_wall);
        return wall.Add<GridSurface>();
    }

    private static IEnumerable<Edge> AllEdges(BuildScope scope)
    {
        for (int axis = 0; axis < 3; axis++)
            for (int corner = 0; corner < 4; corner++)
            {
                // Halfway along the axis, and at 0 or 1 on the two others. The bits of corner
                // choose the end: 2 gives 0 and 1, 3 gives 1 and 1.
                Vector3 middle = Axes.From(axis, 0.5f, corner & 1, corner >> 1);
                SceneObject line = scope.Child("Edge");
                // Exact comparison works, as Y is just 0, 0.5 or 1. Upright edges have 0.5, so
                // only the four lines around the floor get its colour.
                Show(line, Primitives.Box, middle.Y == 0 ? s_floorEdge : s_edge);
                yield return new Edge(line.Transform, middle, axis);
            }
    }

    private static void Show(SceneObject part, Mesh mesh, Material material) => part.Add<MeshRenderer>(renderer =>
    {
        (renderer.Mesh, renderer.Material) = (mesh, material);
        renderer.CastsShadows = renderer.ReceivesShadows = false;
    });
}
