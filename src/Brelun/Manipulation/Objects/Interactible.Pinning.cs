namespace Brelun.Manipulation;

/// <summary>
/// What is pinned nobody moves. One pins what one has in hand: messages alone could pin a whole scene, again and again.
/// </summary>
public partial class Interactible
{
    private RoomOrder m_lockOrder;

    /// <summary>Whether it is pinned by what the room has said so far.</summary>
    private bool m_isAgreedLocked;

    /// <summary>Who has unpinned it last: they may pin it also from afar, as its maker does before. It is unpinned for a moment while it is saved.</summary>
    private int? m_unpinnedBy;

    /// <summary>Takes the word of others for it, being new here.</summary>
    private bool IsBeingTold => m_unpinnedBy is null && PlayerManager.Instance.GetLocalPlayer() is not { IsNew: false };

    public void SetIsLockedLocal(bool isLocked)
    {
        NoteWork(isMove: false);
        if (m_networkView.IsAlive())
            m_lockOrder.Send(m_networkView, nameof(TransfLock), isLocked);
        TransfLock(isLocked);
    }

    public virtual void TransfLock(bool isLocked)
    {
        m_isLockedToTransform = isLocked;
        m_myBeacon.OrNull()?.MarkAsLockedToUserTransform(isLocked);
    }

    /// <summary>All judge each word in the order of the room, also their own, and so they agree.</summary>
    [RemoteCall(ForNewcomers = true)]
    private void TransfLock(bool isLocked, Sender sender)
    {
        if (!m_networkView!.Believes(sender))
            return;
        bool isNews = m_lockOrder.Takes(sender);
        if (m_isAgreedLocked && !isLocked)
            m_unpinnedBy = sender.PlayerNumber;
        AgreeOnLock(isLocked && (m_isAgreedLocked || sender.IsWhisper || MayPin(sender.PlayerNumber)));
        if (isNews)
            m_networkView.RepeatForNewcomers(TellLock);
    }

    private void TellLock(Player newcomer) => m_networkView!.RPC_Player(nameof(TransfLock), newcomer, m_isLockedToTransform);

    private void AgreeOnLock(bool isLocked)
    {
        m_isAgreedLocked = isLocked;
        if (!m_lockOrder.HasSent && m_isLockedToTransform != isLocked)
            TransfLock(isLocked);
    }

    private bool MayPin(int player) =>
        player == (m_unpinnedBy ?? m_networkView!.Maker)
        || (IsBeingTold && player == m_networkView!.Owner?.Number)
        || (player == m_holderId && World.Service<Grips>().MayPin(player, World));
}
