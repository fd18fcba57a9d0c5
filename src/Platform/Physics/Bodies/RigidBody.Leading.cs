namespace Platform.Physics;

/// <summary>A body that is led by a pointer which reaches over others: it is there at once, and touches nothing on its way.</summary>
public sealed partial class RigidBody
{
    private int m_ledFrame;

    [AnyThread] internal bool IsLed { get; private set; }

    /// <summary>Puts the body where its pointer has it, in each frame. A kinematic body that isn't led any more pushes others again.</summary>
    /// <param name="mayFly">Let go now, it keeps the speed of its way.</param>
    public void LeadTo(Vector3 position, Quaternion rotation, bool mayFly)
    {
        const float still = 1e-4f;
        if (m_solid is null || !m_isKinematic || !this.AcceptsPlace(position))
            return;
        Vector3 way = position - m_position, turn = TurnBetween(m_rotation, rotation);
        // What stands on it stays there until it is moved.
        if (!IsLed && way.Length() + turn.Length() < still)
            return;
        m_ledFrame = World.Clock.Frame;
        if (!IsLed)
            m_track.Clear();
        IsLed = true;
        if (mayFly)
            m_track.Add(World.Clock.Delta, way, turn);
        else
            m_track.Clear();
        (m_solid.Velocity, m_solid.AngularVelocity) = (default, default);
        Transform.SetPose(position, rotation);
        TakePose();
    }

    /// <summary>Whether it is led: true for the steps of a frame before which it was.</summary>
    private bool IsStillLed()
    {
        if (IsLed && m_ledFrame < World.Clock.Frame - 1)
            EndLeading();
        return IsLed;
    }

    private void EndLeading()
    {
        IsLed = false;
        Space.Crowd.Note(this);
    }
}
