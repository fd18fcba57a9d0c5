/*
 * Keeps up to five authors of an object as serialized strings, newest first. AddAuthor enters one
 * here through AuthorAddedRPC, then calls the same method on the other peers; SetAuthors replaces
 * the whole list through InitAuthorsFromSave. Both receiving methods apply the limits on length
 * and count themselves, as every peer holds its own list.
 */
namespace Brelun.Core;

public partial class NetworkObject
{
    public const int m_maxAuthorHistory = 5;
    private const int k_longestAuthor = 200;

    /// <summary>Newest first.</summary>
    private List<string> m_serializedAuthors = [];

    public void AddAuthor(ObjectAuthor? author)
    {
        if (author?.m_authorID is null)
        {
            Log.Error("Attempt to add null author");
            return;
        }
        // Only the newest entry is compared, so authors A, B, A make three entries.
        if (author.Equals(GetLatestAuthor()))
            return;
        string serialized = author.ToSerializedString();
        AuthorAddedRPC(serialized);
        m_networkView.OrNull()?.Call(nameof(AuthorAddedRPC), To.Others, serialized);
    }

    public ObjectAuthor? GetLatestAuthor() => m_serializedAuthors.Count > 0 ? new ObjectAuthor(m_serializedAuthors[0]) : null;

    /// <summary>A copy, newest first.</summary>
    public List<string> GetAuthorsListSerialized() => [.. m_serializedAuthors];

    [RemoteCall]
    private void AuthorAddedRPC(string? serializedAuthor)
    {
        if (serializedAuthor is null)
        {
            Log.Error("null serializedAuthor!");
            return;
        }
        if (serializedAuthor.Length > k_longestAuthor)
            return;
        m_serializedAuthors.Insert(0, serializedAuthor);
        // One insert makes at most six entries, so the oldest is at index 5.
        if (m_serializedAuthors.Count > m_maxAuthorHistory)
            m_serializedAuthors.RemoveAt(m_maxAuthorHistory);
    }

    [RemoteCall]
    private void InitAuthorsFromSave(string[] serializedAuthors) =>
        m_serializedAuthors = [.. serializedAuthors.Where(author => author.Length <= k_longestAuthor).Take(m_maxAuthorHistory)];

    private void SetAuthors(string[] serializedAuthors)
    {
        // The cast to object keeps the array one argument; otherwise its strings would be spread
        // as separate ones.
        if (m_networkView.OrNull() is { } view)
            view.Call(nameof(InitAuthorsFromSave), To.All, (object)serializedAuthors);
        else
            InitAuthorsFromSave(serializedAuthors);
    }
}
