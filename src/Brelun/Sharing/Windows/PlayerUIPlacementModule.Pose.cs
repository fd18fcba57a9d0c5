namespace Brelun.Sharing;

public sealed partial class PlayerUIPlacementModule
{
    /// <summary>Degrees by which a window may look past the player before it turns, and how exactly it then turns.</summary>
    private const float k_turnFrom = 110, k_turnUntil = 7;

    /// <summary>Degrees of roll that nobody minds.</summary>
    private const float k_smallRoll = 1;

    /// <summary>What counts as level, in degrees. Windows beside the view of someone who looks down stand as that view does.</summary>
    private float m_levelRoll;

    /// <summary>Metres from its ideal place at which a window counts as there.</summary>
    private const float k_there = 0.005f;

    /// <summary>The window was out of view and is on its way to the place where it opened.</summary>
    private bool m_isComingBack;

    /// <summary>A full turn towards the player is under way.</summary>
    private bool m_adjustingRotation;

    public void RecalculateUIPosition() => UpdateUITransform(positionImmediately: true);

    /// <summary>Puts the window somewhere. It stays as it is put, also where that is not upright.</summary>
    public void MoveUI(in Pose pose)
    {
        if (Shown is not { } shown)
            return;
        shown.Transform.SetPose(pose.Position, pose.Rotation);
        m_levelRoll = shown.Transform.Euler.Z;
    }

    private void UpdateUITransform(bool positionImmediately)
    {
        if (m_targetUITransform is { } followed && (!followed.SceneObject.IsAlive() || !followed.SceneObject.IsActiveInHierarchy))
            m_targetUITransform = null;
        if (Shown is not { } shown)
            return;
        Transform window = shown.Transform;
        float part = m_myPlayer.World.Clock.FrameDelta * m_trackingSpeed;
        Move(window, positionImmediately, part);
        if (!m_autoUIRotation)
            window.Rotation = m_targetUITransform?.Rotation ?? window.Rotation;
        else if (m_fixedUIRotation)
            TurnAsFixed(window, positionImmediately, part);
        else
            TurnToPlayer(window, positionImmediately, part);
    }

    private void Move(Transform window, bool immediately, float part)
    {
        if (m_targetUITransform is { } target)
        {
            window.Position = immediately ? target.Position : window.Position.LerpTo(target.Position, part);
            m_adjustingRotation |= !immediately;
        }
        else if (immediately)
        {
            window.Position = IdealPosition(window);
            m_isComingBack = false;
        }
        else if (m_keepInView && (m_isComingBack || !GameCamera.main.HasInPicture(window.Position)))
        {
            Vector3 place = IdealPosition(window);
            window.Position = window.Position.LerpTo(place, part);
            m_isComingBack = Vector3.Distance(window.Position, place) > k_there;
            m_adjustingRotation = true;
        }
    }

    private Vector3 IdealPosition(Transform window)
    {
        if (m_assistant.OrNull() is not { } assistant)
            return window.Position;
        Vector3 place = assistant.GetIdealUIPosition();
        return m_fixedUIRotation ? WindowsInView.KeepWhole(UIWindowBody.RoomOf(window.SceneObject), new Pose(place, assistant.GetUIRotation())) : place;
    }

    private void TurnToPlayer(Transform window, bool immediately, float part)
    {
        Quaternion desired = Rotation.LookRotation(window.Position - m_myPlayer.Transform.Position);
        if (immediately)
        {
            (window.Rotation, m_levelRoll) = (desired, 0);
            return;
        }
        float angle = window.Rotation.AngleTo(desired);
        if (angle > k_turnFrom)
            m_adjustingRotation = true;
        else if (angle < k_turnUntil)
            m_adjustingRotation = false;
        if (m_adjustingRotation)
            window.Rotation = window.Rotation.LerpTo(desired, part);
        else
            LevelOut(window, part);
    }

    private void TurnAsFixed(Transform window, bool immediately, float part)
    {
        if (!immediately && !m_isComingBack)
        {
            LevelOut(window, part);
            return;
        }
        Quaternion there = m_assistant.OrNull()?.GetUIRotation() ?? window.Rotation;
        window.Rotation = immediately ? there : window.Rotation.LerpTo(there, part);
        m_levelRoll = window.Euler.Z;
    }

    private void LevelOut(Transform window, float part)
    {
        Vector3 angles = window.Euler;
        float roll = Scalar.TurnBetween(m_levelRoll, angles.Z);
        if (MathF.Abs(roll) > k_smallRoll)
            window.Rotation = window.Rotation.LerpTo(Rotation.FromEuler(angles.X, angles.Y, m_levelRoll), part * 2);
    }
}
