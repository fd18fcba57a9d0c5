/*
 * Turns nodes of the video service's JSON answers into records, and the records of one film into a
 * BrelunImport. Each Set method reads a single node and hands back a finished record through its
 * out parameter; they share no state, so their order doesn't matter. A caller joins the records in
 * a YTData and calls ToImport, which takes its texts from the id and the snippet and carries the
 * whole YTData along as metaData.
 */
using System.Net;
using Platform.Web;

namespace Brelun.Content.Cloud;

/// <summary>What the video service says about a film. Texts are null where it says nothing.</summary>
[Agreed]
public sealed record YTData(string? id, YTSnippet snippet, YTContentDetails? contentDetails = null, YTStatus? status = null, YTStatistics? statistics = null)
{
    /// <summary>
    /// Missing title, id or picture address become empty texts, so the import gets no null from
    /// them. The author keeps its prefix even without a channel: "Ann" gives "YT:Ann", null gives
    /// just "YT:".
    /// </summary>
    internal BrelunImport ToImport() => new()
    {
        type = BrelunImport.ImportType.YOUTUBE,
        title = snippet.title ?? "",
        author = "YT:" + snippet.channelTitle,
        data = id ?? "",
        extraData = snippet.thumbnails.defaultThumbnail.url ?? "",
        metaData = this,
    };
}

public sealed record YTSnippet
{
    public string? publishedAt { get; init; }
    public string? channelId { get; init; }
    public string? title { get; init; }
    public string? description { get; init; }
    /// <summary>
    /// Starts with four empty thumbnails rather than null, because ToImport reads
    /// defaultThumbnail.url without checking what lies before it.
    /// </summary>
    public YTTumbnails thumbnails { get; init; } = new(new(null, null, null), new(null, null, null), new(null, null, null), new(null, null, null));
    public string? channelTitle { get; init; }
    /// <summary>
    /// Record equality compares this array by reference: two snippets with equal tags in separate
    /// arrays are not equal.
    /// </summary>
    public string?[] tags { get; init; } = [];
    public string? categoryId { get; init; }

    /// <summary>"live", "upcoming" or "none".</summary>
    public string? liveBroadcastContent { get; init; }
}

[Agreed]
public sealed record YTTumbnails(YTThumbnailData defaultThumbnail, YTThumbnailData mediumThumbnail, YTThumbnailData highThumbnail, YTThumbnailData standardThumbnail);

[Agreed]
public sealed record YTThumbnailData(string? url, string? width, string? height);

[Agreed]
public sealed record YTContentDetails(string? duration, string? dimension, string? definition, string? caption, string? licensedContent,
    string? projection, bool ageRestrict);

[Agreed]
public sealed record YTStatus(string? license, bool embeddable, bool madeForKids);

[Agreed]
public sealed record YTStatistics(string? viewCount, string? likeCount, string? dislikeCount, string? favoriteCount, string? commentCount);

/// <summary>
/// Here likeCount is a number, whereas YTStatistics keeps its counts as text.
/// </summary>
[Agreed]
public sealed record YTComments(string? authorDisplayName, string? authorProfileImageUrl, string? authorChannelUrl, string? authorChannelId, string? videoId,
    string? textDisplay, string? textOriginal, bool canRate, string? viewerRating, int likeCount, string? publishedAt, string? updatedAt);

/// <summary>Reads the records from the service's answers.</summary>
public static class YouTubeDataStructures
{
    /// <summary>
    /// Title and description pass through Readable first and are then HTML-decoded, so "Tom
    /// &amp;amp; Ann" ends as "Tom &amp; Ann"; a null stays null through both steps. The channel's
    /// title and the tags are taken as they come.
    /// </summary>
    public static void SetSnippet(Json node, out YTSnippet snippet) => snippet = new YTSnippet
    {
        publishedAt = node["publishedAt"].Text,
        channelId = Readable(node["channelId"]),
        title = WebUtility.HtmlDecode(Readable(node["title"])),
        description = WebUtility.HtmlDecode(Readable(node["description"])),
        thumbnails = ReadThumbnails(node["thumbnails"]),
        channelTitle = node["channelTitle"].Text,
        tags = [.. node["tags"].Items.Select(static tag => tag.Text)],
        categoryId = node["categoryId"].Text,
        liveBroadcastContent = node["liveBroadcastContent"].Text,
    };

    /// <summary>
    /// The service's rating text is reduced to a flag: only exactly "ytAgeRestricted" gives true,
    /// while another text or none gives false.
    /// </summary>
    public static void SetContentDetails(Json node, out YTContentDetails details) => details = new YTContentDetails(
        node["duration"].Text, node["dimension"].Text, node["definition"].Text, node["caption"].Text, node["licensedContent"].Text, node["projection"].Text,
        node["contentRating"]["ytRating"].Text == "ytAgeRestricted");

    public static void SetStatus(Json node, out YTStatus status) => status = new YTStatus(node["license"].Text, node["embeddable"].Flag, node["madeForKids"].Flag);

    [Agreed]
    public static void SetStatistics(Json node, out YTStatistics statistics) => statistics = new YTStatistics(
        node["viewCount"].Text, node["likeCount"].Text, node["dislikeCount"].Text, node["favoriteCount"].Text, node["commentCount"].Text);

    [Agreed]
    public static void SetComment(Json node, out YTComments comment)
    {
        // The comment's own fields lie two levels down, but videoId is read from the outer node.
        // The author's channel id is wrapped once more, in "value".
        Json top = node["topLevelComment"]["snippet"];
        comment = new YTComments(
            top["authorDisplayName"].Text, top["authorProfileImageUrl"].Text, top["authorChannelUrl"].Text, top["authorChannelId"]["value"].Text, node["videoId"].Text,
            top["textDisplay"].Text, top["textOriginal"].Text, top["canRate"].Flag, top["viewerRating"].Text, top["likeCount"].Number,
            top["publishedAt"].Text, top["updatedAt"].Text);
    }

    /// <summary>
    /// Keeps null apart from text, so ReadableText is only called with something to work on.
    /// </summary>
    private static string? Readable(Json node) => node.Text is { } text ? SearchAnswers.ReadableText(text) : null;

    private static YTTumbnails ReadThumbnails(Json node)
    {
        // The service's key "default" is a C# keyword, hence the longer property names. The order
        // must match the constructor's, since all four have the same type and a swap would still
        // compile.
        return new YTTumbnails(Read("default"), Read("medium"), Read("high"), Read("standard"));

        YTThumbnailData Read(string size) => new(node[size]["url"].Text, node[size]["width"].Text, node[size]["height"].Text);
    }
}
