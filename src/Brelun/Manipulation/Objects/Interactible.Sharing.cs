using Brelun.Physics;

namespace Brelun.Manipulation;

/// <summary>Where the owner puts it, seen by the others, and what newcomers are told.</summary>
public partial class Interactible : I_DataStreamComponent
{
    private Vector3? m_posToBroadcast;
    private Quaternion? m_rotToBroadcast;

    public virtual bool ReadyToWrite() => m_posToBroadcast is not null || m_rotToBroadcast is not null;

    public virtual void OnDataStreamSerialize(StateWriter stream)
    {
        stream.Write(m_posToBroadcast ?? Transform.LocalPosition);
        stream.Write(m_rotToBroadcast ?? Transform.LocalRotation);
        (m_posToBroadcast, m_rotToBroadcast) = (null, null);
    }

    public virtual void OnDataStreamSerialize(StateReader stream) =>
        PosePlayback.Of(SceneObject).Add(stream.ReadVector3(), stream.ReadQuaternion(), stream.Age);

    public virtual void SyncValues(Vector3 localPos, Quaternion localRot, float currentScale, bool isTransformLocked)
    {
        m_remoteSyncValuesRCV = true;
        Get<PosePlayback>()?.Stop();
        Transform.SetLocalPose(localPos, localRot);
        RestoreScale(currentScale);
        TransfLock(isTransformLocked);
    }

    [RemoteCall]
    private void SyncValues(Vector3 localPos, Quaternion localRot, float currentScale, bool isTransformLocked, Sender sender)
    {
        bool isFromMaster = m_networkView.OrNull()?.Owner is { } owner ? owner.Number == sender.PlayerNumber : NetManager.Instance.IsFromMaster(sender);
        if (isFromMaster)
            SyncValues(localPos, localRot, currentScale, isTransformLocked);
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
