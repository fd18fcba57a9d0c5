namespace Brelun.Core;

/// <summary>Peers tell each other where an object hangs.</summary>
public partial class NetworkObject
{
    private bool m_hasBroadcastedNewParent;
    private bool m_isFollowingOthers;
    private RoomOrder m_parentOrder;

    /// <summary>
    /// Tells one newcomer or all others where this object hangs now. Nothing to say while it is where its spawn record
    /// put it on every peer.
    /// </summary>
    private void AnnounceParent(NetworkObject parent, Player? newcomer)
    {
        if (parent.GetNetworkViewId() == 0 || m_networkView.OrNull() is not { } view || (newcomer is null && !view.IsMine))
            return;
        if (view.GetSpawnData() is not { } spawnData)
        {
            Log.Info("m_networkView.instantiationData is null, are you just copying voxels?, if so it's ok");
            return;
        }
        bool isWhereSpawned = spawnData.parentViewId == parent.GetNetworkViewId() || (spawnData.parentViewId == 0 && parent is Stage);
        if (isWhereSpawned && !m_hasBroadcastedNewParent)
            return;
        object?[] arguments = [parent.GetNetworkViewId(), Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale];
        if (newcomer is null)
            m_parentOrder.Send(view, nameof(OnNewParent), arguments);
        else
            view.RPC_Player(nameof(OnNewParent), newcomer, arguments);
        m_hasBroadcastedNewParent = true;
    }

    private void TellParent(Player newcomer)
    {
        if (m_myParent.OrNull() is { } parent)
            AnnounceParent(parent, newcomer);
    }

    [RemoteCall]
    private void OnNewParent(int parentViewId, Vector3 localPosition, Quaternion localRotation, Vector3 localScale, Sender sender)
    {
        if (!m_parentOrder.Takes(sender))
            return;
        FollowTo(parentViewId, localPosition, localRotation, localScale);
        m_networkView!.RepeatForNewcomers(TellParent);
    }

    private void FollowTo(int parentViewId, Vector3 localPosition, Quaternion localRotation, Vector3 localScale)
    {
        NetworkObject? parent = NetManager.Instance.FindNetviewById(parentViewId)?.Get<NetworkObject>();
        if (parent is null)
        {
            Log.Warning("Received remote reparenting message but that parent doesn't exist!!!, setting the parent as stage and hoping for the best");
            parent = GameManager.Instance.m_stage;
        }
        else
        {
            m_hasBroadcastedNewParent = true;
        }
        if (parent == m_myParent)
            Place(localPosition, localRotation, localScale);
        else if (parent.OrNull()?.FindLinkTo(this) is not { } link)
            Follow(parent, localPosition, localRotation, localScale);
        // The new parent hangs below this object here. It went away and this is not known yet.
        else if (!link.m_parentOrder.HasSent)
        {
            link.FollowToStage();
            Follow(parent, localPosition, localRotation, localScale);
        }
        // Or that is newer, and closes a circle for the others, who open it at the same place.
        else
        {
            NetworkObject end = parent!.FindLinkTo(link) ?? this;
            end.FollowToStage();
            if (end != this)
                Follow(parent, localPosition, localRotation, localScale);
        }
    }

    /// <summary>What hangs below something that stays, stays with it.</summary>
    internal void LeaveRemovedParent()
    {
        if (NetManager.Instance.FindNetviewById(m_myParent.OrNull()?.GetNetworkViewId() ?? 0) is null)
            FollowToStage();
    }

    private void FollowToStage() =>
        Follow(GameManager.Instance.m_stage, GameUtils.WorldToStagePoint(Transform.Position), GameUtils.WorldToStageRotation(Transform.Rotation), Vector3.Zero);

    /// <summary>Hangs it where another peer has put it, which is no news for anybody.</summary>
    private void Follow(NetworkObject? parent, Vector3 localPosition, Quaternion localRotation, Vector3 localScale)
    {
        m_isFollowingOthers = true;
        parent.OrNull()?.AdoptChild(this, localPosition, localRotation, localScale);
        m_isFollowingOthers = false;
    }
}
