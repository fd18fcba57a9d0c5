namespace Brelun.Manipulation;

/// <summary>Leads an object by the stick of a game controller, on all axes or on one, and shows on it what is being changed.</summary>
internal sealed class StickHandle(BeaconTrackerBase owner)
{
    private const float k_fineGrid = 0.005f;
    private const float k_turnGrid = 5;
    private const float k_turnSpeed = 90;

    /// <summary>Part of the way to the grid in a second, once the stick is let go.</summary>
    private const float k_settling = 10;

    private readonly PuttingDown m_puttingDown = new();
    private readonly CameraRelativeControl m_camRelative = new();
    private Axes m_axes;
    private ManipulatorIcon? m_translateIcon, m_rotateIcon, m_scaleIcon;

    /// <summary>Where the stick has led the object, within its parent: the object itself follows a little later.</summary>
    private Pose? m_pose;

    /// <summary>The parent within which <see cref="m_pose"/> is given: what is pulled out of a window changes it.</summary>
    private Transform? m_parent;

    /// <summary>The stick has moved the object, which may be in the air now.</summary>
    private bool m_isLed;

    private enum Axes { ALL, X, Y, Z, COUNT }

    /// <summary>The stick is pushed: let go now, the object flies on.</summary>
    internal bool IsMoving { get; private set; }

    internal void LetGo()
    {
        (m_pose, m_isLed, IsMoving) = (null, false, false);
        m_puttingDown.Cancel();
    }

    /// <summary>
    /// Brings what was moved to where it can stand, through whatever is on its way. To be called in each frame from then on
    /// until the edit ends. True while it is still to come there.
    /// </summary>
    internal bool PutDown(Interactible interactible)
    {
        Transform held = interactible.Transform;
        if (!m_isLed || m_pose is not { } pose || m_parent != held.Parent || m_puttingDown.Next(interactible, held.Position) is not { } place)
        {
            LetGo();
            return false;
        }
        IsMoving = false;
        m_pose = pose with { Position = held.WorldToParent(place) };
        LeadTo(interactible, place, held.Rotation);
        return m_puttingDown.IsOnWay;
    }

    /// <summary>Puts the object somewhere past others, which it doesn't push away.</summary>
    private void LeadTo(Interactible interactible, Vector3 place, Quaternion rotation)
    {
        if (interactible.LocalTranslateTo(interactible.Transform.WorldToParent(place)))
            interactible.Get<RigidBody>()?.LeadTo(place, rotation, mayFly: IsMoving);
    }

    internal void FreeAxes() => m_axes = Axes.ALL;

    internal void Move(Interactible interactible, Beacon beacon)
    {
        Vector3 input = GameManager.Instance.GetLocalInputMotionVector(0.05f, useAxialDeadzone: false);
        Transform camera = GameCamera.main.Transform, held = interactible.Transform;
        float distance = MathF.Max(0.5f, Vector3.Distance(beacon.Transform.Position, camera.Position));
        Vector3 way = m_camRelative.MakeCamRelative(input, camera) * (owner.World.Clock.Delta * 0.25f * distance);
        way = KeepAxes(held.Parent?.ToLocalVector(way) ?? way);
        Pose pose = FindPose(held);
        Vector3 place = pose.Position + way;
        bool isPushed = way.Length() >= 0.00007f;
        m_isLed |= isPushed;
        if (!isPushed)
            place = place.LerpTo(RoundOnAxes(place, k_fineGrid), owner.World.Clock.Delta * k_settling);
        place = held.WorldToParent(m_puttingDown.KeepOutOfWalls(interactible, SolidGround.Lead(interactible, held.ParentToWorld(place))));
        m_pose = pose with { Position = place };
        Vector3 shown = held.ParentToWorld(place);
        if (m_isLed)
            shown = m_puttingDown.PassOthers(interactible, shown, (shown - held.ParentToWorld(pose.Position)) / owner.World.Clock.Delta, isLifted: input.Y > 0);
        IsMoving = isPushed && !m_puttingDown.IsPassing;
        Quaternion rotation = m_isLed ? m_puttingDown.StandUp(interactible) : held.Rotation;
        if (rotation != held.Rotation)
            interactible.LocalRotateTo(held.WorldToParent(rotation));
        LeadTo(interactible, shown, rotation);
        // Windows, and what is just being pulled out of one, have no place in numbers.
        if (interactible.IsNetworked)
            ShowIcon(m_translateIcon = m_translateIcon.OrNull() ?? MakeIcon(ManipulatorIcon.Move), beacon, held.Rotation, place);
    }

    internal void Turn(Interactible interactible, Beacon beacon, bool axisToggle)
    {
        IsMoving = false;
        Vector3 input = GameManager.Instance.GetLocalInputMotionVector(0.19f, useAxialDeadzone: true);
        Transform held = interactible.Transform;
        if (axisToggle)
            ToggleAxis(interactible);
        Vector3 turn = held.ToLocalDirection(m_camRelative.MakeCamRelative(new Vector3(input.Z, -input.X, -input.Y), GameCamera.main.Transform));
        turn = KeepAxes(turn * Allowed(interactible)) * (owner.World.Clock.Delta * k_turnSpeed);
        Pose pose = FindPose(held);
        Quaternion rotation = pose.Rotation * Rotation.FromEuler(turn);
        Vector3 settled = RoundOnAxes(rotation.ToEuler(), k_turnGrid);
        if (turn.Length() < 0.01f)
            rotation = rotation.LerpTo(Rotation.FromEuler(settled), owner.World.Clock.Delta * k_settling);
        m_pose = pose with { Rotation = rotation };
        interactible.LocalRotateTo(rotation);
        NoteChange(interactible, input);
        ShowIcon(m_rotateIcon = m_rotateIcon.OrNull() ?? MakeIcon(ManipulatorIcon.Turn), beacon, held.Rotation, WithoutWholeTurns(settled));
    }

    internal void Scale(Interactible interactible, Beacon beacon)
    {
        IsMoving = false;
        Vector3 input = GameManager.Instance.GetLocalInputMotionVector(0.19f, useAxialDeadzone: true);
        float scale = interactible.m_currentScale * (input.Z * owner.World.Clock.Delta + 1);
        if (input.Length() < 0.01f)
            scale = Scalar.Lerp(scale, GameUtils.RoundWithStep(scale, BeaconTrackerEdit.StepOfScale(interactible.m_currentScale)), owner.World.Clock.Delta * k_settling);
        interactible.OwnScale *= scale / interactible.m_currentScale;
        interactible.LocalScaleTo(scale);
        Rise(interactible);
        NoteChange(interactible, input);
        ShowIcon(m_scaleIcon = m_scaleIcon.OrNull() ?? MakeIcon(ManipulatorIcon.Scale), beacon, Quaternion.Identity, new Vector3(interactible.m_currentScale));
    }

    /// <summary>What grows about its middle stands on its foot all the same: in the table it would rattle for ever.</summary>
    private void Rise(Interactible interactible)
    {
        Transform held = interactible.Transform;
        Pose pose = FindPose(held);
        Vector3 place = m_puttingDown.KeepOutOfWalls(interactible, SolidGround.Lead(interactible, held.Position));
        if (place == held.Position)
            return;
        Vector3 local = held.WorldToParent(place);
        m_pose = pose with { Position = pose.Position + local - held.LocalPosition };
        interactible.LocalTranslateTo(local);
    }

    private Pose FindPose(Transform held)
    {
        if (m_parent != held.Parent)
            (m_parent, m_pose) = (held.Parent, null);
        return m_pose ??= new Pose(held.LocalPosition, held.LocalRotation);
    }

    /// <summary>What was turned or resized may reach into others, or have no ground any more.</summary>
    private void NoteChange(Interactible interactible, Vector3 input)
    {
        m_isLed |= input != Vector3.Zero;
        if (m_isLed)
            m_puttingDown.ShowRest(interactible);
    }

    /// <summary>Goes on to the next choice: all axes, then one after the other that the object may turn about.</summary>
    private void ToggleAxis(Interactible interactible)
    {
        Vector3 allowed = Allowed(interactible);
        do
            m_axes = (Axes)((int)(m_axes + 1) % (int)Axes.COUNT);
        while (m_axes != Axes.ALL && allowed[(int)m_axes - 1] == 0);
    }

    private static Vector3 Allowed(Interactible interactible) =>
        new(interactible.m_rotationX ? 1 : 0, interactible.m_rotationY ? 1 : 0, interactible.m_rotationZ ? 1 : 0);

    private bool TakesPart(Axes axis) => m_axes == Axes.ALL || m_axes == axis;

    private Vector3 KeepAxes(Vector3 v) =>
        new(TakesPart(Axes.X) ? v.X : 0, TakesPart(Axes.Y) ? v.Y : 0, TakesPart(Axes.Z) ? v.Z : 0);

    private Vector3 RoundOnAxes(Vector3 v, float step) => new(
        TakesPart(Axes.X) ? GameUtils.RoundWithStep(v.X, step) : v.X,
        TakesPart(Axes.Y) ? GameUtils.RoundWithStep(v.Y, step) : v.Y,
        TakesPart(Axes.Z) ? GameUtils.RoundWithStep(v.Z, step) : v.Z);

    private static Vector3 WithoutWholeTurns(Vector3 angles) => new(angles.X % 360, angles.Y % 360, angles.Z % 360);

    private ManipulatorIcon MakeIcon(Template template) => owner.World.Instantiate(template, owner.SceneObject).Get<ManipulatorIcon>()!;

    private void ShowIcon(ManipulatorIcon icon, Beacon beacon, Quaternion rotation, Vector3 values)
    {
        owner.DecorateBeaconWith(icon.SceneObject);
        icon.Transform.SetPose(beacon.Transform.Position, rotation);
        icon.ShowAxes(TakesPart(Axes.X), TakesPart(Axes.Y), TakesPart(Axes.Z));
        icon.SetCurrentValues(values);
    }
}
