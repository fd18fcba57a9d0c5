namespace Brelun.Physics;

/// <summary>
/// Moves that frame-time code asks of a rigid body, carried out in the physics steps of the next frame: most of the way
/// in each of them, and exactly once no further move comes.
/// </summary>
public sealed class PendingRigidbodyFixedUpdateOps(RigidBody body)
{
    /// <summary>Part of the way per second of physics: 70 % in a step of 20 ms.</summary>
    private const float k_approach = 35;

    private readonly RigidBody m_myBody = body;
    private PendingTarget<Vector3> m_moveTo;
    private PendingTarget<Quaternion> m_turnTo;
    private Vector3? m_customVelocityToApply;
    private Vector3? m_customAngularVelocityToApply;

    /// <summary>Whether there is a way left to go.</summary>
    internal bool IsMoving => m_moveTo.IsPending || m_turnTo.IsPending;

    private Clock Clock => m_myBody.World.Clock;

    public void MovePosition(Vector3 position)
    {
        if (position.IsFinite())
            m_moveTo.Set(position, Clock);
    }

    public void MoveRotation(Quaternion rotation)
    {
        if (rotation.IsFinite())
            m_turnTo.Set(rotation.Sane(), Clock);
    }

    /// <summary>Velocity of the body's last moves. It keeps that, so that what is let go flies on.</summary>
    [Agreed]
    public Vector3 GetCachedVelocity() => m_myBody.Velocity;

    [Agreed]
    public Vector3 GetCachedAngularVelocity() => m_myBody.AngularVelocity;

    public void ApplyVelocity(Vector3 velocity) => m_customVelocityToApply = velocity;
    public void ApplyAngularVelocity(Vector3 velocity) => m_customAngularVelocityToApply = velocity;

    [Agreed]
    public void ApplyCachedVelocities()
    {
        ApplyVelocity(GetCachedVelocity());
        ApplyAngularVelocity(GetCachedAngularVelocity());
    }

    public void Reset()
    {
        m_customVelocityToApply = null;
        m_customAngularVelocityToApply = null;
        m_moveTo = default;
        m_turnTo = default;
    }

    /// <summary>Moves the body, first thing in each physics step of its owner.</summary>
    public void Operate()
    {
        if (m_customVelocityToApply is { } velocity)
            m_myBody.Velocity = velocity;
        if (m_customAngularVelocityToApply is { } angularVelocity)
            m_myBody.AngularVelocity = angularVelocity;
        m_customVelocityToApply = null;
        m_customAngularVelocityToApply = null;

        float approach = Clock.Delta * k_approach;
        if (m_moveTo.IsOfLastFrame(Clock))
            m_myBody.MovePosition(m_myBody.Position.LerpTo(m_moveTo.Before.LerpTo(m_moveTo.Value, m_moveTo.Progress(Clock)), approach));
        else if (m_moveTo.Finish())
            m_myBody.MovePosition(m_moveTo.Value);
        if (m_turnTo.IsOfLastFrame(Clock))
            m_myBody.MoveRotation(m_myBody.Rotation.LerpTo(m_turnTo.Before.LerpTo(m_turnTo.Value, m_turnTo.Progress(Clock)), approach));
        else if (m_turnTo.Finish())
            m_myBody.MoveRotation(m_turnTo.Value);
    }

    /// <summary>Goes what is left of the way at once, for a body that is taken away.</summary>
    public void FinishWith(Transform transform)
    {
        if (m_moveTo.Finish())
            transform.Position = m_moveTo.Value;
        if (m_turnTo.Finish())
            transform.Rotation = m_turnTo.Value;
        Reset();
    }

    /// <summary>
    /// Where to go, and where to before that. Steps come more or less often than frames, so each aims for the moment
    /// between the two that it stands for: else an even move of the hand would shake.
    /// </summary>
    private struct PendingTarget<T> where T : struct
    {
        private int m_frame;
        private double m_time;

        internal bool IsPending { get; private set; }
        internal T Before { get; private set; }
        internal T Value { get; private set; }

        internal void Set(T value, Clock clock)
        {
            if (m_frame != clock.Frame)
                Before = IsPending && m_frame == clock.Frame - 1 ? Value : value;
            (Value, m_frame, m_time, IsPending) = (value, clock.Frame, clock.Time, true);
        }

        internal readonly bool IsOfLastFrame(Clock clock) => IsPending && m_frame == clock.Frame - 1;

        internal readonly float Progress(Clock clock) => clock.FrameDelta > 0 ? (float)(clock.Time - m_time) / clock.FrameDelta : 1;

        /// <summary>Ends the way. True once, when something is left to do.</summary>
        internal bool Finish()
        {
            bool isPending = IsPending;
            IsPending = false;
            return isPending;
        }
    }
}
