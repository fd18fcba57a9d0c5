using Brelun.Physics;

namespace Brelun.Manipulation;

/// <summary>Where the owner puts it, seen by the others, and what newcomers are told.</summary>
public partial class Interactible : I_DataStreamComponent
{
    private Vector3? m_posToBroadcast;
    private Quaternion? m_rotToBroadcast;
    private RoomOrder m_scaleOrder;
    private RoomOrder m_lockOrder;

    public virtual bool ReadyToWrite() => m_posToBroadcast is not null || m_rotToBroadcast is not null;

    public virtual void OnDataStreamSerialize(StateWriter stream)
    {
        stream.Write(m_posToBroadcast ?? Transform.LocalPosition);
        stream.Write(m_rotToBroadcast ?? Transform.LocalRotation);
        (m_posToBroadcast, m_rotToBroadcast) = (null, null);
    }

    public virtual void OnDataStreamSerialize(StateReader stream) =>
        PosePlayback.Of(SceneObject).Add(stream.ReadVector3(), stream.ReadQuaternion(), stream.Age);

    [RemoteCall]
    public virtual void SyncValues(Vector3 localPos, Quaternion localRot, float currentScale, bool isTransformLocked)
    {
        m_remoteSyncValuesRCV = true;
        Get<PosePlayback>()?.Stop();
        Transform.SetLocalPose(localPos, localRot);
        if (!m_scaleOrder.HasSent)
            RestoreScale(currentScale);
        if (!m_lockOrder.HasSent)
            TransfLock(isTransformLocked);
    }

    /// <summary>Somebody else is scaling it.</summary>
    internal bool IsScaledByOthers { get; private set; }

    /// <summary>Whoever takes it over says where it is: the last word of the owner before may not have reached everybody.</summary>
    internal void ShareWhereItIs()
    {
        if (Get<PhysicsComponent>() is not null)
            return;
        Get<PosePlayback>()?.Finish();
        (m_posToBroadcast, m_rotToBroadcast) = (Transform.LocalPosition, Transform.LocalRotation);
    }

    /// <summary>After a change that each peer worked out for itself.</summary>
    internal void ShareValues() => m_networkView.OrNull()?.Call(nameof(SyncValues), To.Others, Transform.LocalPosition, Transform.LocalRotation, m_currentScale, m_isLockedToTransform);

    [RemoteCall]
    private void ScaleTo(float newScale, Sender sender)
    {
        if (m_scaleOrder.Takes(sender))
        {
            IsScaledByOthers = true;
            ScaleTo(newScale);
            IsScaledByOthers = false;
            m_networkView!.RepeatForNewcomers(TellScaleAndLock);
        }
        else if (sender.PlayerNumber == World.Room.LocalPlayer.Number && !m_scaleOrder.HasSent)
        {
            m_extensions.Tell(extension => extension.ScaleIsKnown());
        }
    }

    [RemoteCall]
    private void RestoreScale(float scale, Sender sender)
    {
        if (m_scaleOrder.Takes(sender))
            RestoreScale(scale);
    }

    [RemoteCall]
    private void TransfLock(bool isLocked, Sender sender)
    {
        if (!m_lockOrder.Takes(sender))
            return;
        TransfLock(isLocked);
        m_networkView!.RepeatForNewcomers(TellScaleAndLock);
    }

    private void TellScaleAndLock(Player newcomer)
    {
        m_networkView!.RPC_Player(nameof(RestoreScale), newcomer, m_currentScale);
        m_networkView.RPC_Player(nameof(TransfLock), newcomer, m_isLockedToTransform);
    }

    [Notice]
    private void OnRemotePlayerSpawned(Player newPlayer)
    {
        if (m_networkView.IsAlive() && m_networkView.IsMasterOfView())
            m_networkView.RPC_Player(nameof(SyncValues), newPlayer, Transform.LocalPosition, Transform.LocalRotation, m_currentScale, m_isLockedToTransform);
    }

    private void TakeDataStreamSlot()
    {
        const int slot = NetView.ReservedDataStreams.SOCKET_0_INTERACTIBLE;
        if (m_networkView!.IsDataStreamInUse(slot))
            return;
        m_networkView.AddDataStreamComponent(this, slot);
        m_ownsSlot = true;
    }
}
