using Brelun.Physics;

namespace Brelun.Manipulation;

/// <summary>Where the owner puts it, seen by the others, and what newcomers are told.</summary>
public partial class Interactible : I_DataStreamComponent
{
    private const float k_timeToSettle = 1;

    /// <summary>Seconds between two words of where it is.</summary>
    private const double k_timeBetweenWords = 0.1;

    private double m_nextWord;
    private double? m_settlesAt;

    /// <summary>All members of a group follow each time.</summary>
    private readonly OnceAFrame m_scaling = new();

    private Vector3? m_posToBroadcast;
    private Quaternion? m_rotToBroadcast;
    private RoomOrder m_scaleOrder;

    public virtual bool ReadyToWrite() => m_posToBroadcast is not null || m_rotToBroadcast is not null;

    public virtual void OnDataStreamSerialize(StateWriter stream)
    {
        stream.Write(m_posToBroadcast ?? Transform.LocalPosition);
        stream.Write(m_rotToBroadcast ?? Transform.LocalRotation);
        (m_posToBroadcast, m_rotToBroadcast) = (null, null);
    }

    public virtual void OnDataStreamSerialize(StateReader stream) =>
        PosePlayback.Of(SceneObject).Add(stream.ReadVector3(), stream.ReadQuaternion(), stream.Age);

    private void WarnOfMove() => World.Service<Handiwork>().WarnOf(m_networkView!, Handiwork.DEED.MOVED);

    /// <summary>
    /// Tells the others by a call where it is: while somebody takes it over again and again, nothing else of who uses it gets through.
    /// </summary>
    public void InsistOnPlace()
    {
        if (World.Clock.Time < m_nextWord)
            return;
        m_nextWord = World.Clock.Time + k_timeBetweenWords;
        CallSyncValues();
    }

    private void CallSyncValues() =>
        m_networkView!.Call(nameof(SyncValues), To.Others, Transform.LocalPosition, Transform.LocalRotation, m_currentScale, m_isLockedToTransform);

    [RemoteCall(ForNewcomers = true)]
    private void SyncValues(Vector3 localPos, Quaternion localRot, float currentScale, bool isTransformLocked, Sender sender)
    {
        if (sender.IsWhisper ? m_networkView!.Believes(sender) : !m_remoteSyncValuesRCV || !IsKeptFrom(sender.PlayerNumber))
            SyncValues(localPos, localRot, currentScale, isTransformLocked);
    }

    public virtual void SyncValues(Vector3 localPos, Quaternion localRot, float currentScale, bool isTransformLocked)
    {
        if (m_networkView.OrNull() is { IsMine: true })
        {
            // From the owner before, who didn't know yet.
            SettleLater();
            return;
        }
        WarnOfMove();
        m_remoteSyncValuesRCV = true;
        Get<PosePlayback>()?.Stop();
        Transform.SetLocalPose(localPos, localRot);
        if (!m_scaleOrder.HasSent)
            RestoreScale(currentScale);
        if (IsBeingTold)
            AgreeOnLock(isTransformLocked);
    }

    /// <summary>Whether its physics tell the others where it is.</summary>
    internal bool MovesFreely => Get<PhysicsComponent>() is { IsPartOfGroup: false };

    /// <summary>Tells the others where it is, for whoever takes it over: the last word of the owner before may not have reached everybody.</summary>
    internal void ShareWhereItIs()
    {
        SettleLater();
        if (MovesFreely)
            return;
        FinishMotion();
        (m_posToBroadcast, m_rotToBroadcast) = (Transform.LocalPosition, Transform.LocalRotation);
    }

    /// <summary>
    /// Has the owner tell everybody where it is, a little after the last change: what a group does to its members, each
    /// peer works out for itself, and some may not have known yet who was a member.
    /// </summary>
    internal void SettleLater()
    {
        if (!m_networkView.IsAlive() || !NetManager.Instance.IsOnline)
            return;
        // Only the first one sets a timer: a large group calls it for each member while it grows.
        if (!m_settlesAt.HasValue)
            After(k_timeToSettle, Settle);
        m_settlesAt = World.Clock.Time + k_timeToSettle;
    }

    private void Settle()
    {
        float left = (float)(m_settlesAt!.Value - World.Clock.Time);
        if (left > k_hair)
        {
            After(left, Settle);
            return;
        }
        m_settlesAt = null;
        if (!m_networkView!.IsMasterOfView())
            return;
        if (m_holderId != 0)
            SettleLater();
        else if (MovesFreely)
            m_networkView.Call(nameof(RestoreScale), To.Others, m_currentScale);
        else
        {
            FinishMotion();
            // The relay shows the last state to newcomers and to who takes it too late: a call alone leaves it the one from before.
            (m_posToBroadcast, m_rotToBroadcast) = (Transform.LocalPosition, Transform.LocalRotation);
            CallSyncValues();
        }
    }

    /// <summary>Brings it to its place at once: a new owner may still be shown how the one before moved it.</summary>
    private void FinishMotion() => Get<PosePlayback>()?.Finish();

    [RemoteCall]
    private void ScaleTo(float newScale, Sender sender)
    {
        if (!m_scaleOrder.Takes(sender))
            return;
        WarnOfMove();
        m_scaling.Do(() => TakeScale(newScale), After);
    }

    private void TakeScale(float scale)
    {
        if (!m_scaleOrder.HasSent)
            ScaleTo(scale);
    }

    [RemoteCall]
    private void RestoreScale(float scale, Sender sender)
    {
        if (!m_scaleOrder.Takes(sender))
            return;
        WarnOfMove();
        RestoreScale(scale);
    }

    [Notice]
    private void OnRemotePlayerSpawned(Player newPlayer)
    {
        if (!m_networkView.IsAlive())
            return;
        if (m_networkView.Tells(newPlayer))
        {
            if (!MovesFreely)
                FinishMotion();
            TellLetGo(newPlayer);
            TellOwnScale(newPlayer);
            m_networkView.RPC_Player(nameof(SyncValues), newPlayer, Transform.LocalPosition, Transform.LocalRotation, m_currentScale, m_isLockedToTransform);
            if (m_placesBefore.Length > 0)
                m_networkView.RPC_Player(nameof(TakePlaces), newPlayer, PlaceBefore.Write(m_placesBefore));
            // Who is believed more may not have known the latest.
            if (!m_networkView.IsWitness)
                SettleLater();
        }
        TellHolder(newPlayer);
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
