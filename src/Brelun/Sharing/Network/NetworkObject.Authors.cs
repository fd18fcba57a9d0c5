namespace Brelun.Sharing;

public partial class NetworkObject
{
    public const int m_maxAuthorHistory = 5;
    private const int k_longestAuthor = 200;

    /// <summary>Newest first, in the order in which they reached the room.</summary>
    private List<string> m_serializedAuthors = [];

    /// <summary>Authors that were added here and are still on their way, newest first.</summary>
    private readonly List<string> m_ownAuthors = [];

    public void AddAuthor(ObjectAuthor? author)
    {
        if (author?.m_authorID is null)
        {
            Log.Error("Attempt to add null author");
            return;
        }
        if (author.Equals(GetLatestAuthor()))
            return;
        string serialized = author.ToSerializedString();
        if (m_networkView.OrNull() is not { } view)
        {
            TakeAuthor(serialized);
            return;
        }
        m_ownAuthors.Insert(0, serialized);
        view.Call(nameof(AuthorAddedRPC), To.AllThroughServer, serialized);
    }

    public ObjectAuthor? GetLatestAuthor() => GetAuthorsListSerialized() is [var latest, ..] ? new ObjectAuthor(latest) : null;

    /// <summary>Copies the list of authors, newest first.</summary>
    public List<string> GetAuthorsListSerialized() => [.. m_ownAuthors.Concat(m_serializedAuthors).Take(m_maxAuthorHistory)];

    [RemoteCall]
    private void AuthorAddedRPC(string? serializedAuthor, Sender sender)
    {
        if (serializedAuthor is null)
        {
            Log.Error("null serializedAuthor!");
            return;
        }
        if (sender.PlayerNumber == World.Room.LocalPlayer.Number && m_ownAuthors.Count > 0)
            m_ownAuthors.RemoveAt(m_ownAuthors.Count - 1);
        TakeAuthor(serializedAuthor);
        m_networkView!.RepeatForNewcomers(TellAuthors);
    }

    private void TellAuthors(Player newcomer) =>
        m_networkView!.RPC_Player(nameof(InitAuthorsFromSave), newcomer, (object)m_serializedAuthors.ToArray());

    private void TakeAuthor(string serializedAuthor)
    {
        if (serializedAuthor.Length > k_longestAuthor)
            return;
        m_serializedAuthors.Insert(0, serializedAuthor);
        if (m_serializedAuthors.Count > m_maxAuthorHistory)
            m_serializedAuthors.RemoveAt(m_maxAuthorHistory);
    }

    /// <summary>Who loads a thing says who has made it, and newcomers are told. Anybody else may only add himself.</summary>
    [RemoteCall(ForNewcomers = true)]
    private void InitAuthorsFromSave(string[] serializedAuthors, Sender sender)
    {
        if (IsFromWitness(sender))
            TakeAuthors(serializedAuthors);
    }

    /// <summary>Whether somebody says it who has made the thing, or who is believed by a newcomer: anybody can own it.</summary>
    private bool IsFromWitness(Sender sender) => sender.IsWhisper ? m_networkView!.Believes(sender) : sender.PlayerNumber == m_networkView!.Maker;

    private void TakeAuthors(string[] serializedAuthors) =>
        m_serializedAuthors = [.. serializedAuthors.Where(author => author.Length <= k_longestAuthor).Take(m_maxAuthorHistory)];

    private void SetAuthors(string[] serializedAuthors)
    {
        TakeAuthors(serializedAuthors);
        m_networkView.OrNull()?.Call(nameof(InitAuthorsFromSave), To.Others, (object)serializedAuthors);
    }
}
