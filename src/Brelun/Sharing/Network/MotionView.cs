namespace Brelun.Sharing;

/// <summary>
/// Streams where an object is within its parent and how fast it moves. The copies on the other peers ease towards that,
/// or jump when they are too far off.
/// </summary>
public sealed class MotionView : RoomListener, I_DataStreamComponent
{
    private const float k_easing = 5;
    private const float k_closeEnough = 0.0005f;
    private const float k_closeEnoughAngle = 0.1f;

    /// <summary>Seconds for which a copy goes on by itself; beyond them the owner has fallen silent.</summary>
    private const float k_longestPrediction = 0.5f;

    private NetView? m_myNetworkView;
    private RigidBody? m_myBody;
    private Vector3 m_lastPosition;
    private double m_lastPositionTime;
    private bool m_ownsSlot;

    private bool m_receivedNetworkUpdate;
    private Vector3 m_remotePos;
    private Quaternion m_remoteRot = Quaternion.Identity;
    private Vector3 m_remoteVelocity;
    private double m_remoteUpdateTime;

    // Both ends must agree on these: they come from the object's template.
    [Authored] public bool m_sendVelocity = true;
    [Authored] public bool m_useRigidBodyVelocity = true;
    [Authored] public bool m_syncVelocity;

    /// <summary>Distance from the original from which on a copy jumps.</summary>
    [Authored] public float m_maxDistanceError = 0.4f;

    private bool StreamsBodyVelocity => m_sendVelocity && m_useRigidBodyVelocity;

    protected override void OnCreated()
    {
        m_myNetworkView = Get<NetView>();
        if (m_myNetworkView.OrNull() is { } view && !view.IsDataStreamInUse(NetView.ReservedDataStreams.SOCKET_2_MOTIONVIEW))
        {
            view.AddDataStreamComponent(this, NetView.ReservedDataStreams.SOCKET_2_MOTIONVIEW);
            m_ownsSlot = true;
        }
        if (StreamsBodyVelocity)
            m_myBody = Get<RigidBody>();
        m_lastPosition = Transform.LocalPosition;
        m_lastPositionTime = World.Clock.Time;
    }

    protected override void OnDestroyed()
    {
        if (m_ownsSlot)
            m_myNetworkView!.RemoveDataStreamObserver(this, NetView.ReservedDataStreams.SOCKET_2_MOTIONVIEW);
    }

    bool I_DataStreamComponent.ReadyToWrite() => true;

    void I_DataStreamComponent.OnDataStreamSerialize(StateWriter stream)
    {
        stream.Write(Transform.LocalPosition);
        stream.Write(Transform.LocalRotation);
        if (m_sendVelocity)
            stream.Write(m_useRigidBodyVelocity ? BodyVelocityInStage() : VelocityFromPositions());
    }

    void I_DataStreamComponent.OnDataStreamSerialize(StateReader stream)
    {
        m_receivedNetworkUpdate = true;
        m_remotePos = stream.ReadVector3();
        m_remoteRot = stream.ReadQuaternion();
        m_remoteVelocity = Vector3.Zero;
        if (m_sendVelocity)
            m_remoteVelocity = m_useRigidBodyVelocity ? GameUtils.StageToWorld(stream.ReadVector3()) : stream.ReadVector3();
        m_remoteUpdateTime = World.Clock.Time;
    }

    protected override void OnPhysicsStep()
    {
        if (!m_receivedNetworkUpdate || m_myNetworkView.OrNull() is null or { IsMine: true })
            return;
        if (!m_sendVelocity || Vector3.Distance(Transform.LocalPosition, m_remotePos) >= m_maxDistanceError)
        {
            m_receivedNetworkUpdate = false;
            MoveTo(m_remotePos, m_remoteRot);
            return;
        }
        Vector3 velocity = m_useRigidBodyVelocity ? ToParent(m_remoteVelocity) : m_remoteVelocity;
        float ahead = MathF.Min((float)(World.Clock.Time - m_remoteUpdateTime), k_longestPrediction);
        Vector3 predicted = m_remotePos + velocity * ahead;
        float fraction = World.Clock.StepTime * k_easing;
        // An object at rest sends nothing more: its copies go on until they are there.
        if (IsThere(predicted))
        {
            fraction = 1;
            m_receivedNetworkUpdate = false;
        }
        MoveTo(Transform.LocalPosition.LerpTo(predicted, fraction), Transform.LocalRotation.LerpTo(m_remoteRot, fraction));
        if (m_syncVelocity && m_myBody.IsAlive())
            m_myBody.Velocity = m_remoteVelocity;
    }

    private bool IsThere(Vector3 localPosition) =>
        Vector3.Distance(Transform.LocalPosition, localPosition) < k_closeEnough && Transform.LocalRotation.AngleTo(m_remoteRot) < k_closeEnoughAngle;

    /// <summary>Lets the new copy start from where it stands and wait for the new owner's word.</summary>
    protected override void OnOwnershipTransferred(RoomView view, RoomPlayer? before)
    {
        if (view != m_myNetworkView)
            return;
        m_receivedNetworkUpdate = false;
        if (view.IsMine)
            return;
        m_remotePos = Transform.LocalPosition;
        m_remoteRot = Transform.LocalRotation;
        m_remoteVelocity = m_myBody.OrNull()?.Velocity ?? Vector3.Zero;
        m_remoteUpdateTime = World.Clock.Time;
    }

    /// <summary>Puts every copy exactly where this one is.</summary>
    [Agreed]
    public void ForceSync() => m_myNetworkView.OrNull()?.Call(nameof(OnForceSync), To.Others,
        Transform.LocalPosition, m_useRigidBodyVelocity ? BodyVelocityInStage() : Vector3.Zero);

    [RemoteCall]
    private void OnForceSync(Vector3 localPosition, Vector3 velocityInStage)
    {
        Transform.LocalPosition = localPosition;
        if (m_useRigidBodyVelocity && m_myBody.IsAlive())
            m_myBody.Velocity = GameUtils.StageToWorld(velocityInStage);
    }

    private Vector3 BodyVelocityInStage() => GameUtils.WorldToStage(m_myBody.OrNull()?.Velocity ?? Vector3.Zero);

    /// <summary>Velocity since the last time it was written, which may be several frames ago.</summary>
    private Vector3 VelocityFromPositions()
    {
        float passed = (float)(World.Clock.Time - m_lastPositionTime);
        Vector3 velocity = passed > 0 ? (Transform.LocalPosition - m_lastPosition) / passed : Vector3.Zero;
        m_lastPosition = Transform.LocalPosition;
        m_lastPositionTime = World.Clock.Time;
        return velocity;
    }

    private Vector3 ToParent(Vector3 velocity) => Transform.Parent is { } parent ? parent.ToLocalVector(velocity) : velocity;

    private void MoveTo(Vector3 localPosition, Quaternion localRotation)
    {
        if (!m_myBody.IsAlive())
        {
            Transform.SetLocalPose(localPosition, localRotation);
            return;
        }
        m_myBody.MovePosition(Transform.ParentToWorld(localPosition));
        m_myBody.MoveRotation(Transform.ParentToWorld(localRotation));
    }
}
