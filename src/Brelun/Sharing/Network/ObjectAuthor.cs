/*
 * Pairs an author's ID with the source it belongs to, and turns the pair into text and back.
 * ToSerializedString writes a letter, a colon and the ID, which the string constructor splits
 * again. The CSV helpers join such texts into one and part them. Two authors are equal only when
 * both have an ID and ID and source match.
 */
using Brelun.Content.Cloud;

namespace Brelun.Sharing;

/// <summary>Who made a piece of content, and where that person is known.</summary>
public sealed class ObjectAuthor : IEquatable<ObjectAuthor>
{
    public readonly Source_Type m_contentSource;
    public readonly string? m_authorID;

    public enum Source_Type { BRELUN = 0, SKETCHFAB = 1, YOUTUBE = 2 }

    public ObjectAuthor(Source_Type contentSource, string? authorId)
    {
        m_contentSource = contentSource;
        m_authorID = authorId;
    }

    public ObjectAuthor(string serializedAuthor)
    {
        // Exactly one colon is accepted: "S:abc" gives SKETCHFAB and "abc", while "S:a:b" makes
        // three parts, is logged and leaves BRELUN (0) with a null ID.
        string[] parts = serializedAuthor.Split(':');
        if (parts.Length != 2)
        {
            Log.Error($"Invalid serialized author {serializedAuthor}");
            return;
        }
        m_contentSource = parts[0] switch
        {
            "S" => Source_Type.SKETCHFAB,
            "Y" => Source_Type.YOUTUBE,
            _ => Source_Type.BRELUN,
        };
        m_authorID = parts[1];
    }

    /// <summary>The signed-in user, or null.</summary>
    public static ObjectAuthor? MakeCurrentAuthor() =>
        CloudManager.Instance.OrNull()?.m_userID is { } userId ? new ObjectAuthor(Source_Type.BRELUN, userId) : null;

    [Agreed]
    public static string? ToCSVList(List<string>? serializedAuthors) =>
        serializedAuthors is { Count: > 0 } ? string.Join(',', serializedAuthors) : null;

    /// <summary>
    /// Nothing is escaped, so an entry that contains a comma comes back as two.
    /// </summary>
    public static List<string>? FromCSVList(string? list) => string.IsNullOrEmpty(list) ? null : [.. list.Split(',')];

    public string ToSerializedString() => m_contentSource switch
    {
        Source_Type.SKETCHFAB => "S:",
        Source_Type.YOUTUBE => "Y:",
        _ => "B:",
    } + m_authorID;

    public bool Equals(ObjectAuthor? other)
    {
        if (other is null)
            return false;
        if (m_authorID is null || other.m_authorID is null)
        {
            Log.Error($"authors null {m_authorID} other {other.m_authorID}");
            return false;
        }
        return m_authorID == other.m_authorID && m_contentSource == other.m_contentSource;
    }

    public override bool Equals(object? obj) => Equals(obj as ObjectAuthor);
    /// <summary>
    /// The source is left out: equal authors still share a hash, and Equals tells the rest apart.
    /// </summary>
    public override int GetHashCode() => m_authorID?.GetHashCode() ?? 0;
}
