/*
 * Tests the searches for pictures and films and the reading of pasted links. A test scripts the
 * service's answer, performs a request with itself as the callback and lets some steps pass. The
 * callbacks turn results into lines of text through Note, so one comparison covers the outcome,
 * the order and the fields of the imports. The paths that the script received show how the
 * question was put.
 */
using Brelun.Content.Cloud;

namespace Brelun.Tests.Content;

public sealed class SearchRequestTests : CloudTest, I_GiphySearchCallback, I_RedditSearchCallback, I_YoutubeSearchCallback, I_YoutubeInfoCallback
{
    private const string k_gifs = "GET /gifs/v1/gifs/search", k_pics = "GET /links/r/pics/.json";

    /// <summary>
    /// Holds one line for the outcome of each finished request, followed by one for each import. It
    /// stays empty when no callback is called.
    /// </summary>
    private readonly List<string> m_told = [];

    void I_GiphySearchCallback.SearchComplete(GiphySearchResults results) =>
        Note($"{results.httpCode} {results.status} {results.pageOffset}+{results.thisPageCount}/{results.total_results}", results.GetResults());

    void I_RedditSearchCallback.SearchComplete(RedditSearchResults results) => Note($"{results.httpCode} {results.status}", results.GetResults());

    /// <summary>
    /// A missing page token is written as a dash, which keeps it apart from an empty one.
    /// </summary>
    void I_YoutubeSearchCallback.SearchComplete(YoutubeSearchResults results) =>
        Note($"{results.httpCode} {results.status} {results.previousPageToken ?? "-"} {results.nextPageToken ?? "-"}", results.GetResults());

    void I_YoutubeInfoCallback.YoutubeInfoComplete(YoutubeInfoResult result) => Note($"{result.httpCode} {result.videoId}", result.GetResults());

    [Theory]
    [InlineData("https://club.example/share/asset/k7q", "BRELUN_ASSET BRL:A:k7q")]
    [InlineData("https://club.example/library/3d-models/red-horse-0a1b", "SKETCHFAB 0a1b")]
    [InlineData("https://club.example/films/watch?t=4&v=abc&list=1", "YOUTUBE abc")]
    [InlineData("https://club.example/short/abc?t=30", "YOUTUBE abc")]
    [InlineData("https://elsewhere.example/photo.PNG", "IMAGE https://elsewhere.example/photo.PNG")]
    [InlineData("https://elsewhere.example/photo.jpeg?width=640", "IMAGE https://elsewhere.example/photo.jpeg?width=640")]
    [InlineData("https://club.example/pictures/x7", "IMAGE /pictures/files/x7.gifv")]
    [InlineData("https://club.example/pictures/a/x7", null)]
    [InlineData("https://club.example/share/asset/", null)]
    [InlineData("https://elsewhere.example/story", null)]
    [InlineData("", null)]
    [InlineData(null, null)]
    public void Links_say_what_can_be_imported(string? link, string? expected)
    {
        // Endings of pictures count in capitals too and with a query behind them. A model's id is
        // what follows the last hyphen, so red-horse-0a1b gives 0a1b. A share link without an id
        // gives nothing, like a page of an unknown site.
        BrelunImport? import = new ImportLinks(new ServiceAddresses()).Read(link);
        Assert.Equal(expected, import is null ? null : $"{import.type} {import.data}");
    }

    [Fact]
    public void A_page_of_GIFs_keeps_what_has_a_picture()
    {
        World world = StartWithCloud();
        // The last two entries have no address for a picture and are dropped. The answer also
        // lacks a total, for which the largest int stands in the result.
        Script.Answer(k_gifs, 200, """
            {"data":[
              {"title":"Horse 🐴 by Ann","username":"ann","images":{"downsized":{"url":"/a.gif"},"preview_gif":{"url":"/a_small.gif"}}},
              {"title":"Horse by Ann","username":"","images":{"downsized":{"url":"/b.gif"}}},
              {"title":"No picture","images":{"downsized":{}}},
              {"title":"Nothing"}],
             "pagination":{"offset":24,"count":2}}
            """);
        In(world, () => CloudManager.Instance.PerformCloudRequest(
            SearchGiphyCloudRequest.CreateRequest(this, "red  horse & rider", false, SearchGiphyCloudRequest.CONTENT_RATING.PG13, 24, 24)));
        Step(4);
        // The emoji is taken out and, where a username is known, so is the ending "by Ann", which
        // leaves "Horse" and a space. The second entry has no username and keeps its title whole.
        // Its small picture is missing, so the line ends with a space.
        Assert.Equal(["200 OK 24+2/2147483647", "Horse  GIPHY:ann /a.gif /a_small.gif", "Horse by Ann GIPHY: /b.gif "], m_told);
        string asked = Assert.Single(Script.Received).Path;
        Assert.Contains("?q=red++horse+%26+rider&", asked);
        Assert.EndsWith("&limit=24&offset=24&rating=pg-13", asked);
    }

    [Fact]
    public void Posts_of_earlier_pages_stand_in_for_a_page_that_never_comes()
    {
        World world = StartWithCloud();
        // Just the first post passes: the second is for adults, the third was removed and the
        // fourth doesn't link to a picture. The mark t3 promises a further page.
        Script.Answer(k_pics, 200, """
            {"data":{"after":"t3","children":[
              {"data":{"url":"https://a.example/1.png","title":"One","author":"ann","thumbnail":"https://a.example/1s.jpg","over_18":false,"removed_by_category":null}},
              {"data":{"url":"https://a.example/2.png","title":"Two","author":"ann","thumbnail":"self","over_18":true}},
              {"data":{"url":"https://a.example/3.png","title":"Three","author":"ann","removed_by_category":"moderator"}},
              {"data":{"url":"https://a.example/story","title":"Four","author":"ann"}}]}}
            """);
        // The next page is tried four times and fails each time, which makes five requests with
        // the first. The search still ends as 200 OK, with what it had.
        for (int i = 0; i < 4; i++)
            Script.Answer(k_pics, 503);
        In(world, () => CloudManager.Instance.PerformCloudRequest(SearchRedditCloudRequest.CreateRequest(this, null, "pics")));
        Step(12);
        Assert.Equal(["200 OK", "One REDDIT:ann https://a.example/1.png https://a.example/1s.jpg"], m_told);
        Assert.Equal(5, Script.Received.Length);
        Assert.All(Script.Received[1..], page => Assert.EndsWith("limit=100&after=t3", page.Path));
    }

    [Fact]
    public void Films_are_read_with_plain_titles_and_without_what_the_service_leaves_out()
    {
        World world = StartWithCloud();
        // The second film has neither channel nor thumbnail, and its fields stay empty without the
        // film being dropped.
        Script.Answer("GET /videos/youtube/v3/search/", 200, """
            {"nextPageToken":"N","items":[
              {"id":{"videoId":"a"},"snippet":{"title":"Cars 🚗 &amp; toys","channelTitle":"Table","thumbnails":{"default":{"url":"/a.jpg","width":120}}}},
              {"id":{"videoId":"b"},"snippet":{"title":"B"}}]}
            """);
        Script.Answer("GET /videos/youtube/v3/videos/", 200,
            """{"items":[{"id":"c","snippet":{"title":"C"},"contentDetails":{"contentRating":{"ytRating":"ytAgeRestricted"}}}]}""");
        In(world, () => CloudManager.Instance.PerformCloudRequest(SearchYoutubeCloudRequest.CreateRequest(this, "cars & toys", "P", 24)));
        Step(4);
        In(world, () => CloudManager.Instance.PerformCloudRequest(YouTubeInfoCloudRequest.CreateRequest(this, "c")));
        Step(4);
        // The title is decoded from HTML and loses its emoji, whose two neighbouring spaces
        // remain. The film with an age rating is still reported when asked for by its id.
        Assert.Equal(["200 OK - N", "Cars  & toys YT:Table a /a.jpg", "B YT: b ", "200 c", "C YT: c "], m_told);
        // Spaces are sent as %20 here, where the search for GIFs sends a plus sign.
        Assert.Contains("?q=cars%20%26%20toys&type=video&maxResults=24&part=snippet,id&", Script.Received[0].Path);
        Assert.EndsWith("&pageToken=P", Script.Received[0].Path);
    }

    [Fact]
    public void A_cancelled_search_tells_nobody()
    {
        World world = StartWithCloud();
        In(world, () =>
        {
            I_CloudRequest gifs = SearchGiphyCloudRequest.CreateRequest(this, "horse", false, SearchGiphyCloudRequest.CONTENT_RATING.G, 24, 0);
            I_CloudRequest links = SearchRedditCloudRequest.CreateRequest(this, null, "pics");
            // Both requests are accepted and cancelled within one visit, before a step could
            // finish them. The steps that follow give a late callback the chance to show itself.
            foreach (I_CloudRequest request in (I_CloudRequest[])[gifs, links])
            {
                Assert.True(CloudManager.Instance.PerformCloudRequest(request));
                CloudManager.Instance.CancelCloudRequest(request);
            }
        });
        Step(4);
        Assert.Empty(m_told);
    }

    /// <summary>
    /// Joins title, author, data and extra data with spaces. A missing value leaves nothing between
    /// them, so expected lines can have double spaces or one at the end.
    /// </summary>
    private void Note(string outcome, IReadOnlyList<BrelunImport> imports) =>
        m_told.AddRange([outcome, .. imports.Select(import => $"{import.title} {import.author} {import.data} {import.extraData}")]);
}
