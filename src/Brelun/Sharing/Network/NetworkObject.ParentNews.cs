namespace Brelun.Sharing;

/// <summary>Peers tell each other where an object hangs.</summary>
public partial class NetworkObject
{
    private bool m_hasBroadcastedNewParent;
    private bool m_isFollowingOthers;
    private RoomOrder m_parentOrder;

    /// <summary>Views of the parents that the others have been told of, until all of that has come back from the room.</summary>
    private readonly List<int> m_parentsOnTheirWay = [];

    /// <summary>View of the parent that all have agreed on, by what the room has said so far; null while that is where it was spawned.</summary>
    private int? m_agreedParent;

    /// <summary>Where others have put it, until it hangs there.</summary>
    private (Vector3 Position, Quaternion Rotation)? m_placeToTake;

    /// <summary>Seconds after which whoever has it in hand tells where it hangs, if others want it elsewhere.</summary>
    private const float k_timeToKeepParent = 0.5f;

    private bool m_isKeepingParent;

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
        // Somebody else may own it, and say that it hangs elsewhere.
        if (isWhereSpawned && !m_hasBroadcastedNewParent && view.IsMasterOfView())
            return;
        object?[] arguments = [parent.GetNetworkViewId(), Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale];
        if (newcomer is null)
        {
            m_placeToTake = null;
            World.Service<Handiwork>().Note(Handiwork.DEED.CHANGED, view);
            m_parentsOnTheirWay.Add(parent.GetNetworkViewId());
            m_parentOrder.Send(view, nameof(OnNewParent), arguments);
        }
        else
            view.RPC_Player(nameof(OnNewParent), newcomer, arguments);
        m_hasBroadcastedNewParent = true;
    }

    private void TellParent(Player newcomer)
    {
        if (m_myParent.OrNull() is { } parent)
            AnnounceParent(parent, newcomer);
    }

    /// <param name="localScale">Not taken: how large a thing is tells its interactible, which has limits.</param>
    [RemoteCall(ForNewcomers = true)]
    private void OnNewParent(int parentViewId, Vector3 localPosition, Quaternion localRotation, Vector3 localScale, Sender sender)
    {
        if (this is Stage || (IsPartOfPerson && !IsFromOwner(sender)) || parentViewId == GetNetworkViewId() || !m_networkView!.Believes(sender))
            return;
        // Of where it is there, only its owner has the latest.
        if (sender.IsWhisper && !IsFromOwner(sender) && parentViewId == m_myParent.OrNull()?.GetNetworkViewId())
            return;
        bool isNews = m_parentOrder.Takes(sender);
        if (!m_parentOrder.HasSent)
            m_parentsOnTheirWay.Clear();
        if (Get<I_Keeper>()?.IsKeptFrom(sender.PlayerNumber) == true || Get<I_EditLock>()?.IsEditedByAnotherThan(sender.PlayerNumber) == true)
        {
            KeepParent();
            return;
        }
        World.Service<Handiwork>().WarnOf(m_networkView!, Handiwork.DEED.MOVED);
        m_agreedParent = parentViewId;
        m_hasBroadcastedNewParent = true;
        OpenCircle();
        List<NetworkObject> moving = World.Service<Moving>().Things;
        if (isNews)
        {
            m_placeToTake = (localPosition, localRotation);
            if (!moving.Contains(this))
                moving.Add(this);
        }
        moving.RemoveAll(thing => !thing.IsAlive());
        // One may have to leave before another can take its place.
        while (moving.Exists(thing => thing.TakesPlace()))
        {
        }
        moving.RemoveAll(thing => thing.m_placeToTake is null);
        if (isNews)
            m_networkView!.RepeatForNewcomers(TellParent);
    }

    /// <summary>
    /// Opens a circle of groups that several have put into each other at the same moment. All hear of it in the same
    /// order, so they go by what was said and not by what they see: the part right below the latest to move goes back
    /// to the stage.
    /// </summary>
    private void OpenCircle()
    {
        NetworkObject? link = FindAgreed(m_agreedParent);
        for (int depth = 0; depth <= k_maxDepth && link is not null; depth++)
        {
            NetworkObject? above = link.AgreedParent;
            if (above != this)
            {
                link = above;
                continue;
            }
            (link.m_agreedParent, link.m_placeToTake) = (0, null);
            if (!link.m_parentOrder.HasSent)
                link.FollowToStage();
            return;
        }
    }

    /// <summary>The objects that others have put somewhere where they don't hang yet: few of all that stand.</summary>
    private sealed class Moving
    {
        internal readonly List<NetworkObject> Things = [];
    }

    /// <summary>Views of all that it may hang below for the others, also when that is gone here. 0 is the stage.</summary>
    internal IEnumerable<int> ToldParentIds => m_parentsOnTheirWay.Prepend(AgreedParentId ?? 0)
        .Select(static view => view == GameManager.Instance.m_stage.OrNull()?.GetNetworkViewId() ? 0 : view);

    private int? AgreedParentId => m_agreedParent ?? m_networkView.OrNull()?.GetSpawnData()?.parentViewId;

    /// <summary>Null for the stage, too.</summary>
    private NetworkObject? AgreedParent => FindAgreed(AgreedParentId);

    private static NetworkObject? FindAgreed(int? viewId) => NetManager.Instance.FindNetviewById(viewId ?? 0)?.Get<NetworkObject>();

    /// <summary>Hangs it where all have agreed, unless an own change that is still on its way stands against that.</summary>
    private bool TakesPlace()
    {
        if (m_placeToTake is not var (position, rotation) || m_parentOrder.HasSent)
            return false;
        NetworkObject? parent = AgreedParent ?? GameManager.Instance.m_stage;
        if (parent.OrNull()?.FindLinkTo(this) is not null)
            return false;
        m_placeToTake = null;
        if (parent == m_myParent)
            Place(position, rotation, Vector3.Zero);
        else
            Follow(parent, position, rotation);
        return true;
    }

    /// <summary>
    /// Leaves it where it hung when somebody took it, boarded it or began to edit it. All refuse alike what came later, and whoever has it says so for those
    /// who didn't know yet.
    /// </summary>
    private void KeepParent()
    {
        NetworkObject? parent = AgreedParent ?? GameManager.Instance.m_stage;
        if (parent != m_myParent && !m_parentOrder.HasSent && m_placeToTake is null)
            FollowTo(parent);
        m_hasBroadcastedNewParent = true;
        if (m_isKeepingParent || !IsNetworkViewMine)
            return;
        m_isKeepingParent = true;
        After(k_timeToKeepParent, TellKeptParent);
    }

    private void TellKeptParent()
    {
        m_isKeepingParent = false;
        if (m_myParent.OrNull() is { } parent)
            AnnounceParent(parent, newcomer: null);
    }

    /// <summary>Goes to the stage if its parent was removed. What hangs below something that stays, stays with it.</summary>
    internal void LeaveRemovedParent()
    {
        if (NetManager.Instance.FindNetviewById(m_myParent.OrNull()?.GetNetworkViewId() ?? 0) is null)
            FollowToStage();
    }

    private void FollowToStage() => FollowTo(GameManager.Instance.m_stage);

    /// <summary>Hangs it there. It stays where it is in the room.</summary>
    private void FollowTo(NetworkObject? parent)
    {
        if (parent.OrNull()?.Transform is { } place)
            Follow(parent, place.ToLocalPoint(Transform.Position), place.Rotation.Inverse() * Transform.Rotation);
    }

    /// <summary>Hangs it where another peer has put it, which is no news for anybody. What may not hang there stays where it is, for all.</summary>
    private void Follow(NetworkObject? parent, Vector3 localPosition, Quaternion localRotation)
    {
        m_isFollowingOthers = true;
        parent.OrNull()?.AdoptChild(this, localPosition, localRotation, Vector3.Zero);
        m_isFollowingOthers = false;
        if (m_myParent != parent)
            m_agreedParent = m_myParent.OrNull()?.GetNetworkViewId() ?? 0;
    }
}
