/*
 * Writes an object's attachments, authors and age restriction into its saved record, reads them
 * back, and spawns the children saved below it. Loading uses the same setters that call the other
 * peers, so values loaded into a shared object can reach them as well. Saved children go another
 * way: TakeChildrenPersistentData holds them until OnStart calls SpawnPendingChildren, while
 * ParseChildrenPersistentData spawns them at once.
 */
namespace Brelun.Sharing;

public partial class NetworkObject
{
    private const string k_attachmentsKey = "NO_A_ID";
    private const string k_authorsKey = "AL_ID";
    private const string k_restrictedKey = "NO_R";

    private List<PersistentData>? m_pendingChildPersistentData;
    private BinarySaveDataRepository? m_pendingChildrenBinaryDataRepository;
    private bool m_isRestricted;

    /// <summary>Marks whether it is not for everybody's age. The word of who has made it counts for all.</summary>
    public void SetIsRestricted(bool isRestricted)
    {
        if (isRestricted == m_isRestricted)
            return;
        m_isRestricted = isRestricted;
        // On a peer that doesn't own the view, or without one, the flag changes only here.
        if (IsNetworkViewMine)
            m_networkView!.Call(nameof(TakeRestriction), To.Others, isRestricted);
    }

    public bool GetIsRestricted() => m_isRestricted;

    /// <summary>
    /// A whisper counts if the view believes its sender, any other call only if it comes from the
    /// maker, so owning the object isn't enough.
    /// </summary>
    [RemoteCall(ForNewcomers = true)]
    private void TakeRestriction(bool isRestricted, Sender sender)
    {
        if (IsFromWitness(sender))
            m_isRestricted = isRestricted;
    }

    /// <summary>Part of what was saved below it is still to come.</summary>
    public virtual bool AwaitsChildren => m_pendingChildPersistentData is not null;

    /// <summary>Takes saved children that are spawned below this object when it starts.</summary>
    public void TakeChildrenPersistentData(List<PersistentData>? childData, BinarySaveDataRepository? repository)
    {
        if (childData is not { Count: > 0 })
        {
            Log.Error("why set empty child persisten data?");
            return;
        }
        // The list is kept, not copied, and a second call before the start replaces the first.
        m_pendingChildPersistentData = childData;
        m_pendingChildrenBinaryDataRepository = repository;
    }

    /// <summary>Spawns saved children below this object now, each at its own saved place.</summary>
    public void ParseChildrenPersistentData(List<PersistentData>? childData, BinarySaveDataRepository? repository)
    {
        if (childData is not { Count: > 0 })
        {
            Log.Error($"why set parse child persisten data? {childData}");
            return;
        }
        foreach (PersistentData child in childData)
            ItemManager.Instance.Spawn(child, repository, child.localPosition, child.localRotation, GetNetworkViewId());
    }

    public virtual void SaveDataEvent(Persistence myPersistence, BinarySaveDataRepository binaryDataRepository)
    {
        if (m_currentAttachments.Length > 0)
            myPersistence.SaveData(k_attachmentsKey, m_currentAttachments);
        // Own authors still on their way are included: one of those and five stored ones give
        // five, without the oldest.
        if (GetAuthorsListSerialized() is { Count: > 0 } authors)
            myPersistence.SaveData(k_authorsKey, authors.ToArray());
        myPersistence.SaveData(k_restrictedKey, m_isRestricted);
    }

    public virtual void LoadDataEvent(Persistence myPersistence, BinarySaveDataRepository binaryDataRepository)
    {
        HasLoadedFromSave = true;
        // SetAttachments has to run before LoadAttached, which finds only components that are
        // already there. Here and below, a value that is null or of another type is skipped and
        // leaves the object as it is.
        if (myPersistence.LoadData(k_attachmentsKey) is int[] attachments)
        {
            SetAttachments(attachments);
            LoadAttached(myPersistence, binaryDataRepository);
        }
        if (myPersistence.LoadData(k_authorsKey) is string[] authors)
            SetAuthors(authors);
        if (myPersistence.LoadData(k_restrictedKey) is bool isRestricted)
            SetIsRestricted(isRestricted);
    }

    /// <summary>Lets attached components load their values: they weren't there yet when the record's load hooks were gathered.</summary>
    private void LoadAttached(Persistence myPersistence, BinarySaveDataRepository binaryDataRepository)
    {
        // Goes by the list that was accepted, not by the saved ids, as some of those may have been
        // refused. A component that throws is logged, and the rest still load.
        foreach (int id in m_currentAttachments)
        {
            try
            {
                (FindAttached(id) as I_LoadHook)?.LoadDataEvent(myPersistence, binaryDataRepository);
            }
            catch (Exception e)
            {
                Log.Error($"exception at SendPersistenceLoadEventToNewlyLoadedRemoteComponents {e}");
            }
        }
    }

    private void SpawnPendingChildren()
    {
        if (m_pendingChildPersistentData is not { } pending)
            return;
        // Cleared before spawning, so the list no longer counts as awaited while its children are
        // spawned, and can't be spawned twice.
        m_pendingChildPersistentData = null;
        ParseChildrenPersistentData(pending, m_pendingChildrenBinaryDataRepository);
        m_pendingChildrenBinaryDataRepository = null;
    }
}
