using Brelun.VoxelEngine;
using static Brelun.VoxelEditor.VoxelEditorService;
using static Brelun.VoxelEditor.VoxelEditorService.ConcreteVoxelOperationBase;

namespace Brelun.VoxelEditor;

/// <summary>
/// Puts the brush where the mouse points. A hand holds it a fixed way before itself: so the ray begins that way before the
/// place, and runs along an axis of the model, for brushes turn with it. Places are in cells of the model, and always the
/// middle of one: between two the brush would flicker.
/// </summary>
internal sealed partial class MouseBrush(VoxelEditorService service) : I_DeskTool
{
    private const float k_lightPull = 0.4f;

    /// <summary>Cells beside the box where the brush still shows: its rim may reach in.</summary>
    private const float k_margin = 6;

    private Vector3 m_place;

    /// <summary>A press that began elsewhere draws nothing here.</summary>
    private bool m_isPressedElsewhere;

    private VoxelVolume Volume => service.EditedVolume!;
    private Frame Frame => Volume.GetCurrentFrame();

    /// <summary>
    /// Whether the brush adds voxels, and so lies on the free side of a surface. Else it lies in the surface: colours are
    /// picked there, also by the hand's menu.
    /// </summary>
    private bool IsSculpting => !service.IsPickingColour && !DeskControls.IsOnHandMenu
        && service.Tool.Deed == VoxelOperationType.ADD_VOXEL;

    /// <summary>Whether the wheel pushes the far side of a box away from the user: what is taken out of a wall gets deeper.</summary>
    private bool DigsIn => m_stroke is { Start.IsOnModel: true }
        && service.Tool is { Shape.MouseWay: MouseWay.Corner, Deed: VoxelOperationType.REMOVE_VOXEL or VoxelOperationType.PAINT_VOXEL };

    /// <summary>The brush lies where the mouse is, and the mouse is on no window.</summary>
    public bool IsLeading { get; private set; }

    public SceneObject? Work => service.EditedVolume.OrNull()?.SceneObject;

    public bool CustomRaycast(Vector3 origin, Vector3 direction, out CursorHit hit, float maxDistance, out int hitLayer) =>
        service.CustomRaycast(origin, direction, out hit, maxDistance, out hitLayer);

    public DeskStroke? FindStroke(in HandInput input, bool isPressed)
    {
        m_isPressedElsewhere &= isPressed;
        IsLeading = service.EditedVolume is not null && service.GetEditMode() != EditMode.GRAB && !IsGrabbing && PlaceBrush(input, isPressed);
        m_isPressedElsewhere |= isPressed && !IsLeading;
        // Back on the surface, in case the wheel was turned by mistake.
        if (!IsLeading)
            (m_stroke, m_lift) = (null, 0);
        return IsLeading ? MakeStroke(input.Head) : null;
    }

    internal void Reset()
    {
        (m_stroke, m_lift, m_rise, m_quarters, m_isPressedElsewhere, IsLeading) = (null, 0, Vector3.Zero, 0, false, false);
        m_place = Volume.Size.ToVector() / 2;
        RememberVoxels();
    }

    private bool PlaceBrush(in HandInput input, bool isPressed)
    {
        (Ray sight, Vector3 ahead) = (ToCells(input.Aim.Ray), Frame.Transform.ToLocalDirection(input.Head.Forward));
        int notches = m_circle.IsHeld ? 0 : (int)m_move.Notches;
        if (m_stroke is not null)
        {
            // Also in the frame of the release, which a slow machine may reach without another one before.
            m_stroke.Height += DigsIn ? -notches : notches;
            m_place = Continue(sight, ahead);
            if (!isPressed)
                m_stroke = null;
            return true;
        }
        if (input.Aim.IsOnWidget || m_isPressedElsewhere)
            return false;
        m_lift = Math.Clamp(m_lift + notches, 0, k_highestLift);
        if (FindSpot(sight, Frame.GetActiveVoxelArray()!) is { } spot)
            m_place = PlaceAt(spot);
        else if (Meet(sight, m_place, ahead) is { } free && IsNearBox(free))
            (spot, m_place, m_rise) = (new Spot(free, -BrushSnap.MainAxis(ahead), false), free, Vector3.Zero);
        else
        {
            // Once for each press.
            if (isPressed && !input.Aim.IsOnThing)
                FloatingTextManager.Instance.DisplayAnswer("Draw inside the blue box");
            return false;
        }
        if (isPressed)
            BeginStroke(spot);
        return true;
    }

    private DeskStroke MakeStroke(Pose head)
    {
        Vector3 place = Frame.Transform.ToWorldPoint(m_place * Volume.VoxelSize);
        Quaternion turn = Volume.Transform.Rotation * Rotation.FromEuler(0, 90 * (NearestQuarter(head) + m_quarters), 0);
        Vector3 start = place - turn.Rotate(Vector3.UnitZ) * service.GetBrushDistance();
        return new DeskStroke(new Pose(start, turn), place, m_light.IsHeld ? k_lightPull : 1);
    }

    /// <summary>Which side of the upright model the user looks at.</summary>
    private float NearestQuarter(Pose head)
    {
        Vector3 ahead = Volume.Transform.ToLocalDirection(head.Forward);
        return MathF.Round(MathF.Atan2(ahead.X, ahead.Z) * Scalar.k_radToDeg / 90);
    }

    private Ray ToCells(in Ray ray)
    {
        float size = Volume.VoxelSize;
        return new Ray(Frame.Transform.ToLocalPoint(ray.Origin) / size, Frame.Transform.ToLocalVector(ray.Direction) / size);
    }

    private bool IsInBox(Vector3 place) => DistanceToBox(place) == 0;

    private bool IsNearBox(Vector3 place) => DistanceToBox(place) < k_margin;

    private float DistanceToBox(Vector3 place) => Vector3.Distance(Vector3.Clamp(place, Vector3.Zero, Volume.Size.ToVector()), place);
}
