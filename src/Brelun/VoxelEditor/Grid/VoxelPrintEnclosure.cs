/*
 * Fits a box of grid walls and edge lines around a voxel model, with one grid cell for each voxel.
 * SetPrintParameters does the layout: it takes places in a cube from 0 to 1, stretches them to the
 * model's size, moves them by the pivot and multiplies by the scale. Tints are set in OnStart, and
 * again whenever SetMaterial replaces the walls' material.
 */
namespace Brelun.VoxelEditor;

/// <summary>The open box around a voxel model that is made or edited: one cell of its walls for each voxel.</summary>
public sealed partial class VoxelPrintEnclosure : Component
{
    /// <summary>A wall's surface at scale 1.</summary>
    private const float k_wallSide = 10;

    [Authored] public GridSurface m_bottomSurface = null!, m_topSurface = null!, m_frontSurface = null!, m_backSurface = null!, m_leftSurface = null!,
        m_rightSurface = null!;
    [Authored] private Edge[] m_edges = null!;

    /// <summary>
    /// The last accepted layout. It starts with voxel size 0, which the checks refuse, so the first
    /// valid call always does its work.
    /// </summary>
    private (float VoxelSize, int X, int Y, int Z, Vector3 Pivot, float Scale) m_current;

    /// <summary>A line of the box: its place and direction are corners of a cube from 0 to 1.</summary>
    private readonly record struct Edge(Transform Line, Vector3 Middle, int Axis);

    protected override void OnStart()
    {
        // The scale is part of each wall's and edge's own size and place, so the box itself has to
        // stay at 1 or it would count twice.
        Transform.LocalScale = Vector3.One;
        m_bottomSurface.SetTint(s_yColor.WithAlpha(0.14f), 0.5f);
        m_topSurface.SetTint(s_yColor.WithAlpha(0.06f), 0.3f);
        m_frontSurface.SetTint(s_zColor.WithAlpha(0.06f), 0.3f);
        m_backSurface.SetTint(s_zColor.WithAlpha(0.06f), 0.3f);
        m_leftSurface.SetTint(s_xColor.WithAlpha(0.06f), 0.3f);
        m_rightSurface.SetTint(s_xColor.WithAlpha(0.06f), 0.3f);
    }

    /// <param name="pivot">The place of this object within the box, at scale 1.</param>
    public void SetPrintParameters(float voxelSize, int XSize, int YSize, int ZSize, Vector3 pivot, float currentScale)
    {
        // Written as a negated comparison so that NaN is refused as well. After a refusal the
        // former layout stays.
        if (!(voxelSize > 0 && currentScale > 0) || XSize <= 0 || YSize <= 0 || ZSize <= 0)
        {
            Log.Error("print enclosure rcv invalid param");
            return;
        }
        if (m_current == (voxelSize, XSize, YSize, ZSize, pivot, currentScale))
            return;
        m_current = (voxelSize, XSize, YSize, ZSize, pivot, currentScale);
        // Size at scale 1: 20 voxels of 0.05 make 1.
        Vector3 size = new Vector3(XSize, YSize, ZSize) * voxelSize;
        Place(m_bottomSurface, size.FromAbove(), new Vector3(0.5f, 0, 0.5f), XSize, ZSize);
        Place(m_topSurface, size.FromAbove(), new Vector3(0.5f, 1, 0.5f), XSize, ZSize);
        // Front and back are turned about X, so the plane's own Z runs along the height: width
        // comes first, then height.
        Place(m_backSurface, new Vector2(size.X, size.Y), new Vector3(0.5f, 0.5f, 1), XSize, YSize);
        Place(m_frontSurface, new Vector2(size.X, size.Y), new Vector3(0.5f, 0.5f, 0), XSize, YSize);
        // Left and right are turned about Z, so the plane's own X runs along the height. Height
        // therefore comes first, for the side as for the cells.
        Place(m_leftSurface, new Vector2(size.Y, size.Z), new Vector3(0, 0.5f, 0.5f), YSize, ZSize);
        Place(m_rightSurface, new Vector2(size.Y, size.Z), new Vector3(1, 0.5f, 0.5f), YSize, ZSize);
        foreach (Edge edge in m_edges)
        {
            // Only the length follows the scale; the thickness stays k_edge.
            edge.Line.LocalScale = new Vector3(k_edge) + Axes.Along(edge.Axis, size[edge.Axis] * currentScale);
            // With width 1, pivot X 0.5 and scale 2, an edge at X = 1 lands at (1 - 0.5) * 2 = 1.
            edge.Line.LocalPosition = (size * edge.Middle - pivot) * currentScale;
        }

        void Place(GridSurface wall, Vector2 side, Vector3 middle, int cellsX, int cellsY)
        {
            // The plane is 10 wide at scale 1, so a side of 1 needs a scale of 0.1.
            wall.Transform.LocalScale = new Vector3(side.X / k_wallSide, 1, side.Y / k_wallSide) * currentScale;
            wall.Transform.LocalPosition = (size * middle - pivot) * currentScale;
            wall.SetGrid(cellsX, cellsY);
        }
    }

    /// <summary>Shows the upright walls from outside, or from inside.</summary>
    public void SetWallsInverted(bool inverted)
    {
        // Bottom and top are left out and keep their rotation.
        foreach (GridSurface wall in (ReadOnlySpan<GridSurface>)[m_frontSurface, m_backSurface, m_leftSurface, m_rightSurface])
            SetYRotation(wall.Transform, inverted ? 180 : 0);
    }

    [Agreed]
    public void SetMaterial(Material material)
    {
        foreach (GridSurface wall in (ReadOnlySpan<GridSurface>)[m_bottomSurface, m_topSurface, m_frontSurface, m_backSurface, m_leftSurface, m_rightSurface])
            wall.SetMaterial(material);
        // A wall carries its tiling over to the new clone but not its colours, so the tints have
        // to be set again.
        OnStart();
    }

    private static void SetYRotation(Transform wall, float angle)
    {
        Vector3 euler = wall.LocalRotation.ToEuler();
        wall.LocalRotation = Rotation.FromEuler(euler.X, angle, euler.Z);
    }
}
