using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>The strokes of the brush, from press to release.</summary>
internal sealed partial class MouseBrush
{
    private Stroke? m_stroke;

    /// <summary>The voxels as they were at the press: a stroke neither climbs on itself nor digs on.</summary>
    private Voxel[] m_voxels = [];

    /// <param name="Place">Where it began.</param>
    private sealed record Stroke(Spot Start, Vector3 Place)
    {
        /// <summary>A point of the face that was pressed.</summary>
        internal Vector3 Face => Start.Cell + Start.Normal * (Start.IsOnModel ? 0.5f : -0.5f);

        /// <summary>Cells that the second corner stands above the pressed face.</summary>
        internal float Height { get; set; }

        /// <summary>Height of the plane in which the second corner follows the mouse. The wheel lifts the corner off it, straight up.</summary>
        internal float PlaneHeight { get; set; }

        /// <summary>It goes on in the air: it has left its surface, or began beside the box.</summary>
        internal bool IsFree { get; set; }
    }

    /// <summary>Whether there was a shape to give up.</summary>
    internal bool GiveUp()
    {
        if (m_stroke is null)
            return false;
        service.CancelAllOperators();
        return true;
    }

    private void BeginStroke(in Spot start)
    {
        RememberVoxels();
        m_stroke = new Stroke(start, m_place) { IsFree = !IsInBox(start.Cell) };
    }

    private void RememberVoxels()
    {
        Voxel[] voxels = Frame.GetActiveVoxelArray() ?? [];
        if (m_voxels.Length != voxels.Length)
            m_voxels = GC.AllocateUninitializedArray<Voxel>(voxels.Length);
        voxels.CopyTo(m_voxels, 0);
    }

    private Vector3 Continue(in Ray sight, Vector3 ahead) => service.Tool.Shape.MouseWay switch
    {
        MouseWay.Corner => MoveCorner(sight),
        MouseWay.Rim => Meet(sight, m_stroke!.Place, ahead) ?? m_place,
        MouseWay.End => MoveEnd(sight, ahead),
        _ => Follow(sight, ahead),
    };

    /// <summary>
    /// Where the second corner is now: in the plane of the face that was pressed, and up from there by the wheel or with
    /// Shift held.
    /// </summary>
    private Vector3 MoveCorner(in Ray sight)
    {
        (Stroke stroke, Vector3 normal) = (m_stroke!, m_stroke!.Start.Normal);
        Vector3 foot = m_place - normal * Vector3.Dot(m_place - stroke.Place, normal);
        if (m_raise.IsHeld)
            stroke.Height = stroke.PlaneHeight = HeightUnder(sight, foot, normal);
        else if (MeetFace(sight, stroke) is { } place)
            foot = place;
        Vector3 corner = foot + normal * MathF.Round(stroke.Height);
        return Vector3.Clamp(corner, new Vector3(0.5f), Volume.Size.ToVector() - new Vector3(0.5f));
    }

    /// <summary>
    /// Where the end of a line is now: on the model; beside it in the plane of the pressed face, or straight off that
    /// face: a trunk that is drawn up from the ground doesn't lean on the wall of the box behind it.
    /// </summary>
    private Vector3 MoveEnd(in Ray sight, Vector3 ahead)
    {
        (Stroke stroke, Vector3 normal) = (m_stroke!, m_stroke!.Start.Normal);
        Spot? spot = FindSpot(sight, m_voxels);
        if (spot is { IsOnModel: true } onModel)
            return PlaceAt(onModel);
        bool isBesideFace = (spot?.Normal ?? -BrushSnap.MainAxis(ahead)) == normal;
        return (isBesideFace ? MeetFace(sight, stroke) : Meet(sight, stroke.Place, ahead - normal * Vector3.Dot(ahead, normal))) ?? m_place;
    }

    /// <summary>The place under the mouse, in the layer where the stroke began; null where the sight misses it.</summary>
    private static Vector3? MeetFace(in Ray sight, Stroke stroke)
    {
        Vector3 normal = stroke.Start.Normal;
        return Meet(sight, stroke.Face + normal * stroke.PlaneHeight, normal) is { } place ? place - normal * Vector3.Dot(place - stroke.Place, normal) : null;
    }

    /// <summary>Height above a foot of the point that is nearest to the sight.</summary>
    private static float HeightUnder(in Ray sight, Vector3 foot, Vector3 up)
    {
        Vector3 direction = Vector3.Normalize(sight.Direction), way = foot - sight.Origin;
        float along = Vector3.Dot(direction, up), least = 1 - along * along;
        return least < 1e-3f ? 0 : (along * Vector3.Dot(way, direction) - Vector3.Dot(way, up)) / least;
    }

    /// <summary>Takes the stroke on to the wall of the box under the mouse, also behind the model.</summary>
    private void TurnCorner(in Ray sight)
    {
        if (FindSpot(sight, voxels: null) is { } wall && wall.Normal != m_stroke!.Start.Normal)
            m_stroke = m_stroke with { Start = wall, Place = PlaceAt(wall) };
    }

    /// <summary>
    /// Where the brush is now: over the model or the walls where the stroke began, or on in the air until the surface
    /// under the mouse is near again.
    /// </summary>
    private Vector3 Follow(in Ray sight, Vector3 ahead)
    {
        Stroke stroke = m_stroke!;
        if (!stroke.Start.IsOnModel)
        {
            if (IsSculpting && !stroke.IsFree)
                TurnCorner(sight);
            return MeetFace(sight, m_stroke!) ?? m_place;
        }
        Vector3 last = m_place - m_rise, free = Meet(sight, last, ahead) ?? last;
        if (FindSpot(sight, m_voxels) is { IsOnModel: true } spot && IsNear(GroundAt(spot)))
        {
            stroke.IsFree = false;
            return PlaceAt(spot);
        }
        stroke.IsFree = true;
        return free + m_rise;

        bool IsNear(Vector3 ground) => stroke.IsFree ? Vector3.Distance(ground, free) <= k_near + 1 : FollowsSurface(last, ground, m_voxels);
    }
}
