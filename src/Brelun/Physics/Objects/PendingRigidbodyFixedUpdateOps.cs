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
    private int m_moveToInFrame;
    private Vector3 m_pendingMoveTo;
    private int m_rotateToInFrame;
    private Quaternion m_pendingMoveRot = Quaternion.Identity;
    private Vector3? m_customVelocityToApply;
    private Vector3? m_customAngularVelocityToApply;
    private bool m_hackHardSetPositionPending;
    private bool m_hackHardSetRotationPending;

    private int Frame => m_myBody.World.Clock.Frame;

    public void MovePosition(Vector3 position)
    {
        if (!position.IsFinite())
            return;
        m_pendingMoveTo = position;
        m_moveToInFrame = Frame + 1;
        m_hackHardSetPositionPending = true;
    }

    public void MoveRotation(Quaternion rotation)
    {
        if (!rotation.IsFinite())
            return;
        m_pendingMoveRot = rotation.Sane();
        m_rotateToInFrame = Frame + 1;
        m_hackHardSetRotationPending = true;
    }

    public void ApplyVelocity(Vector3 velocity) => m_customVelocityToApply = velocity;
    public void ApplyAngularVelocity(Vector3 velocity) => m_customAngularVelocityToApply = velocity;

    public void Reset()
    {
        m_customVelocityToApply = null;
        m_customAngularVelocityToApply = null;
        m_hackHardSetPositionPending = false;
        m_hackHardSetRotationPending = false;
        m_moveToInFrame = 0;
        m_rotateToInFrame = 0;
    }

    /// <summary>First thing in each physics step of the owner.</summary>
    public void Operate()
    {
        if (m_customVelocityToApply is { } velocity)
            m_myBody.Velocity = velocity;
        if (m_customAngularVelocityToApply is { } angularVelocity)
            m_myBody.AngularVelocity = angularVelocity;
        m_customVelocityToApply = null;
        m_customAngularVelocityToApply = null;
        Move();
        Turn();
    }

    /// <summary>For a body that is taken away: whatever is left of the way.</summary>
    public void FinishWith(Transform transform)
    {
        if (m_hackHardSetPositionPending)
            transform.Position = m_pendingMoveTo;
        if (m_hackHardSetRotationPending)
            transform.Rotation = m_pendingMoveRot;
        Reset();
    }

    private void Move()
    {
        if (m_moveToInFrame == Frame)
        {
            m_myBody.MovePosition(m_myBody.Position.LerpTo(m_pendingMoveTo, m_myBody.World.Clock.Delta * k_approach));
            return;
        }
        if (m_hackHardSetPositionPending)
            m_myBody.MovePosition(m_pendingMoveTo);
        m_hackHardSetPositionPending = false;
    }

    private void Turn()
    {
        if (m_rotateToInFrame == Frame)
        {
            m_myBody.MoveRotation(m_myBody.Rotation.LerpTo(m_pendingMoveRot, m_myBody.World.Clock.Delta * k_approach));
            return;
        }
        if (m_hackHardSetRotationPending)
            m_myBody.MoveRotation(m_pendingMoveRot);
        m_hackHardSetRotationPending = false;
    }
}
