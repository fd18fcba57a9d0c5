using static Brelun.Xr.AbstractInputController;

namespace Brelun.Manipulation;

/// <summary>
/// With a game controller the user looks at an object, and a button held says whether the stick moves, turns or scales it.
/// </summary>
public partial class BeaconTrackerEdit
{
    private const float k_fineGrid = 0.005f;
    private const float k_turnGrid = 5;
    private const float k_turnSpeed = 90;

    /// <summary>Part of the way to the grid in a second, once the stick is let go.</summary>
    private const float k_settling = 10;

    private readonly CameraRelativeControl m_camRelative = new();
    private AxisToggleType m_currentAxisToggle;
    private ManipulatorIcon? m_translateIcon, m_rotateIcon, m_scaleIcon;
    private ManipulatorIcon? m_shownIcon;

    /// <summary>Where the stick has led the object, within its parent: the object itself follows a little later.</summary>
    private Pose? m_stickPose;

    private enum AxisToggleType { ALL, X, Y, Z, COUNT }

    private void HandleXboxControllerManipulation()
    {
        if (GameManager.Instance.GetLocalInput() is not { } input)
            return;
        bool translate = input.GetKey(InputCodeKey.B_R_UP), rotate = input.GetKey(InputCodeKey.B_R_LEFT), scale = input.GetKey(InputCodeKey.B_R_RIGHT);
        bool axisToggle = input.GetKeyUp(InputCodeKey.L_THUMB);
        bool actionDown = input.GetKeyDown(InputCodeKey.B_R_DOWN), actionUp = input.GetKeyUp(InputCodeKey.B_R_DOWN);
        if (IsToggled)
        {
            // It was put into this hand: moving it is all there is to do.
            bool isOver = m_trackedBeacon != m_grabToggledBeacon || translate || actionDown;
            if (isOver)
                DeactivateGrabToggle();
            (translate, rotate, scale, axisToggle, actionDown, actionUp) = (!isOver, isOver && rotate, isOver && scale, isOver && axisToggle, false, false);
        }
        if (IsNearInterface(1))
            actionDown = false;

        if (m_trackedBeacon.OrNull() is not { } beacon)
        {
            m_stickPose = null;
            StopEditingInteractible(forceStop: true);
            SetBeingTransformedState(false);
        }
        else if (translate || rotate || scale || axisToggle || actionDown)
        {
            if (!StartEditingInteractible())
                return;
            Interactible interactible = m_interactibleBeingEdited!;
            if (translate && beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_TRANSLATE))
                MoveByStick(interactible, beacon);
            else if (rotate && beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_ROTATE))
                TurnByStick(interactible, beacon, axisToggle);
            else if (scale && beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_SCALE))
                ScaleByStick(interactible, beacon);
            else
                m_stickPose = null;
            SetBeingTransformedState(translate || rotate || scale);
        }
        else
        {
            m_currentAxisToggle = AxisToggleType.ALL;
            m_stickPose = null;
            StopEditingInteractible(forceStop: false);
            SetBeingTransformedState(false);
        }

        if (actionDown)
            PerformCustomActionDown();
        else if (actionUp)
            PerformCustomActionUp();
    }

    private void MoveByStick(Interactible interactible, Beacon beacon)
    {
        Vector3 input = GameManager.Instance.GetLocalInputMotionVector(0.05f, useAxialDeadzone: false);
        Transform camera = GameCamera.main.Transform, held = interactible.Transform;
        float distance = MathF.Max(0.5f, Vector3.Distance(beacon.Transform.Position, camera.Position));
        Vector3 way = m_camRelative.MakeCamRelative(input, camera) * (World.Clock.Delta * 0.25f * distance);
        way = KeepAxes(held.Parent?.ToLocalVector(way) ?? way);
        Pose pose = m_stickPose ?? new Pose(held.LocalPosition, held.LocalRotation);
        Vector3 place = pose.Position + way;
        if (way.Length() < 0.00007f)
            place = place.LerpTo(RoundOnAxes(place, k_fineGrid), World.Clock.Delta * k_settling);
        place = held.WorldToParent(SolidGround.KeepAbove(interactible, held.ParentToWorld(place)));
        m_stickPose = pose with { Position = place };
        interactible.LocalTranslateTo(place);
        ShowIcon(m_translateIcon = m_translateIcon.OrNull() ?? MakeIcon(ManipulatorIcon.Move), beacon, held.Rotation, place);
    }

    private void TurnByStick(Interactible interactible, Beacon beacon, bool axisToggle)
    {
        Vector3 input = GameManager.Instance.GetLocalInputMotionVector(0.19f, useAxialDeadzone: true);
        Transform held = interactible.Transform;
        if (axisToggle)
            ToggleAxis(interactible);
        Vector3 turn = held.ToLocalDirection(m_camRelative.MakeCamRelative(new Vector3(input.Z, -input.X, -input.Y), GameCamera.main.Transform));
        turn = KeepAxes(turn * Allowed(interactible)) * (World.Clock.Delta * k_turnSpeed);
        Pose pose = m_stickPose ?? new Pose(held.LocalPosition, held.LocalRotation);
        Quaternion rotation = pose.Rotation * Rotation.FromEuler(turn);
        Vector3 settled = RoundOnAxes(rotation.ToEuler(), k_turnGrid);
        if (turn.Length() < 0.01f)
            rotation = rotation.LerpTo(Rotation.FromEuler(settled), World.Clock.Delta * k_settling);
        m_stickPose = pose with { Rotation = rotation };
        interactible.LocalRotateTo(rotation);
        ShowIcon(m_rotateIcon = m_rotateIcon.OrNull() ?? MakeIcon(ManipulatorIcon.Turn), beacon, held.Rotation, settled);
    }

    private void ScaleByStick(Interactible interactible, Beacon beacon)
    {
        Vector3 input = GameManager.Instance.GetLocalInputMotionVector(0.19f, useAxialDeadzone: true);
        float scale = interactible.m_currentScale * (input.Z * World.Clock.Delta + 1);
        if (input.Length() < 0.01f)
            scale = Scalar.Lerp(scale, GameUtils.RoundWithStep(scale, StepOfScale(interactible.m_currentScale)), World.Clock.Delta * k_settling);
        interactible.LocalScaleTo(scale);
        ShowIcon(m_scaleIcon = m_scaleIcon.OrNull() ?? MakeIcon(ManipulatorIcon.Scale), beacon, Quaternion.Identity, new Vector3(interactible.m_currentScale));
    }

    /// <summary>All axes, then one after the other that the object may turn about.</summary>
    private void ToggleAxis(Interactible interactible)
    {
        Vector3 allowed = Allowed(interactible);
        do
            m_currentAxisToggle = (AxisToggleType)((int)(m_currentAxisToggle + 1) % (int)AxisToggleType.COUNT);
        while (m_currentAxisToggle != AxisToggleType.ALL && allowed[(int)m_currentAxisToggle - 1] == 0);
    }

    private static Vector3 Allowed(Interactible interactible) =>
        new(interactible.m_rotationX ? 1 : 0, interactible.m_rotationY ? 1 : 0, interactible.m_rotationZ ? 1 : 0);

    private bool TakesPart(AxisToggleType axis) => m_currentAxisToggle == AxisToggleType.ALL || m_currentAxisToggle == axis;

    private Vector3 KeepAxes(Vector3 v) =>
        new(TakesPart(AxisToggleType.X) ? v.X : 0, TakesPart(AxisToggleType.Y) ? v.Y : 0, TakesPart(AxisToggleType.Z) ? v.Z : 0);

    private Vector3 RoundOnAxes(Vector3 v, float step) => new(
        TakesPart(AxisToggleType.X) ? GameUtils.RoundWithStep(v.X, step) : v.X,
        TakesPart(AxisToggleType.Y) ? GameUtils.RoundWithStep(v.Y, step) : v.Y,
        TakesPart(AxisToggleType.Z) ? GameUtils.RoundWithStep(v.Z, step) : v.Z);

    private ManipulatorIcon MakeIcon(Template template) => World.Instantiate(template, SceneObject).Get<ManipulatorIcon>()!;

    private void ShowIcon(ManipulatorIcon icon, Beacon beacon, Quaternion rotation, Vector3 values)
    {
        if (icon != m_shownIcon)
            HideIcon();
        m_shownIcon = icon;
        icon.SceneObject.SetActive(true);
        icon.Transform.SetPose(beacon.Transform.Position, rotation);
        icon.ShowAxes(TakesPart(AxisToggleType.X), TakesPart(AxisToggleType.Y), TakesPart(AxisToggleType.Z));
        icon.SetCurrentValues(values);
    }

    private void HideIcon()
    {
        m_shownIcon.OrNull()?.SceneObject.SetActive(false);
        m_shownIcon = null;
    }
}
