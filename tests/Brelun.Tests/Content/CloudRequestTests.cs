using Brelun.Content.Cloud;
using Cloud.Script;

namespace Brelun.Tests.Content;

public sealed class CloudRequestTests : CloudTest, I_DownloadFileCallback, I_ExportToQRCallback
{
    private const string k_share = "GET /cloud/v1/share";
    private const string k_graphQL = "POST /cloud/v1/graphql";

    private readonly List<string> m_told = [];
    private readonly List<float> m_progress = [];

    void I_DownloadFileCallback.DownloadProgress(float progress) => m_progress.Add(progress);
    void I_DownloadFileCallback.DownloadFileComplete(long httpCode, byte[]? data, string url) => m_told.Add($"{httpCode} {data?.Length} {url}");
    void I_ExportToQRCallback.ExportProgress(float progress) => m_progress.Add(progress);
    void I_ExportToQRCallback.QRCodeExportComplete(bool success, string assetId, string errorMessage) => m_told.Add($"{success} {assetId} {errorMessage}");

    [Theory]
    [InlineData("""{"data":{"item":{"type":1,"meta":{"title":"T","description":"D","version":"0.1"},"status":"PUBLISHED","links":"""
        + """[{"type":"prev","url":"P"},{"type":"dat","url":"Q"}],"owner":{"nickname":"Zoë"}}}}""", "OK ROOM_SCENE T P Q Zoë")]
    [InlineData("""{"data":{"item":{"type":"7","meta":{"title":"T","description":"D"},"status":"INIT"}}}""", "NOT_PUBLISHED MODEL T   ")]
    [InlineData("""{"data":{"item":{"meta":{"title":"\n T\nIt is safe\u0007","description":"D"},"status":"INIT"}}}""", "NOT_PUBLISHED MODEL T It is safe   ")]
    [InlineData("""{"data":{"item":{"meta":{"title":"T","description":"D","version":"9.0"},"status":"PUBLISHED"}}}""", "OUTDATED_VERSION MODEL T   ")]
    [InlineData("""{"data":{"item":{"meta":{"title":"T","description":"D","version":"soon"},"status":"PUBLISHED"}}}""", "INVALID MODEL T   ")]
    [InlineData("""{"data":{"item":{"meta":{"title":"T","description":"D"},"status":"BLOCKED"}}}""", "BLOCKED MODEL T   ")]
    [InlineData("""{"data":{"item":{"meta":{"title":"T","description":"D"},"status":"PUBLISHED","links":[{"type":"prev","url":"P"},"""
        + """{"type":"x"},{"type":"dat","url":"Q"}]}}}""", "INVALID MODEL T P  ")]
    [InlineData("""{"data":{"item":{"meta":{"title":"T"},"status":"PUBLISHED"}}}""", "INVALID MODEL T   ")]
    [InlineData("""{"data":{"item":null}}""", "INVALID MODEL    ")]
    [InlineData("[1", "INVALID MODEL    ")]
    public void Asset_details_are_read_as_far_as_they_make_sense(string answer, string expected)
    {
        var details = new RemoteAssetDetails();
        using (World.Enter())
            details.LoadFromJSON("7", answer);
        Assert.Equal(expected, $"{details.status} {details.assetType} {details.title} {details.data1} {details.data2} {details.ownerName}");
    }

    [Fact]
    public void A_featured_thing_that_needs_a_newer_program_or_says_nothing_is_incompatible()
    {
        var list = new RemoteFeaturedItemsList();
        using (World.Enter())
            list.LoadFromJSON("""{"data":{"featured":[{"uid":"a","meta":{"version":"0.1.0"}},{"uid":"b"},{"uid":"c","meta":{"version":"9.0"}}]}}""");
        Assert.Equal(RemoteFeaturedItemsList.RequestStatus.OK, list.status);
        Assert.Equal([("a", true), ("b", false), ("c", false)], list.m_featuredItems.Select(item => (item.assetId!, item.compatibleGameVersion)));
    }

    [Fact]
    public void A_download_tells_how_it_ended_and_a_cancelled_one_nothing()
    {
        World world = StartWithCloud();
        Script.Answer("GET /files/a.png", new ScriptedAnswer(200, new byte[5]));
        Script.Answer("GET /files/b.png", 404, "gone");
        Script.Answer("GET /files/c.png", new ScriptedAnswer { CutAfter = 0 });
        Download("/files/a.png", "/files/b.png", "/files/c.png");
        Step(4);
        Assert.Equal(["0  /files/c.png", "200 5 /files/a.png", "404  /files/b.png"], m_told.Order());

        m_told.Clear();
        Script.Answer("GET /files/a.png", new ScriptedAnswer(200, new byte[5]));
        Download("/files/a.png");
        In(world, () => CloudManager.Instance.CancelCloudRequest(world.Find<DownloadFileCloudRequest>()));
        Step(4);
        Assert.Empty(m_told);
        Assert.Null(world.Find<DownloadFileCloudRequest>());

        void Download(params string[] urls) => In(world, () =>
        {
            foreach (string url in urls)
                Assert.True(CloudManager.Instance.PerformCloudRequest(DownloadFileCloudRequest.CreateRequest(url, this)));
        });
    }

    [Fact]
    public void An_export_whose_login_ends_on_the_way_uploads_both_files_again_and_publishes_once()
    {
        World world = StartLoggedIn();
        for (int i = 0; i < 4; i++)
            Script.Answer(k_share, 200, i % 2 == 0 ? "/uploads/1" : "\"/uploads/1\"");
        Script.Answer("PUT /uploads/1", 200);
        Script.Answer("PUT /uploads/1", 401);
        Script.Answer("PUT /uploads/1", 200);
        Script.Answer("PUT /uploads/1", 200);
        Script.Answer("POST /cloud/v1/refresh", 200, Refreshed("ann"));
        Script.Answer(k_graphQL, 200, """{"data":{"publishAsset":{"uid":"7"}}}""");
        Export(world);
        Step(30);

        Assert.Equal(["True 7 "], m_told);
        Assert.Equal(1, m_progress[^1]);
        ReceivedRequest[] uploads = [.. Script.Received.Where(request => request.Method == "PUT")];
        Assert.Equal([3, 2, 3, 2], uploads.Select(upload => upload.Body.Length));
        Assert.All(uploads, upload => Assert.False(upload.Headers.ContainsKey("Authorization") || upload.Headers.ContainsKey("Content-Type")));
        Assert.Contains("""input:{type:\u00221\u0022,version:""", Assert.Single(Script.Received, request => request.ToString() == k_graphQL).Text);
    }

    [Theory]
    [InlineData(403, 200, "", "False 7 Publish Failed", 1)]
    [InlineData(200, 200, """{"errors":[{"message":"full"}]}""", "False 7 Publish Failed", 2)]
    [InlineData(200, 500, "", "False 7 Publish Failed", 2)]
    public void An_export_that_fails_says_so_and_goes_no_further(int uploadCode, int publishCode, string publishAnswer, string expected, int uploads)
    {
        World world = StartLoggedIn();
        Script.Answer(k_share, 200, "/uploads/1");
        Script.Answer(k_share, 200, "/uploads/1");
        Script.Answer("PUT /uploads/1", uploadCode);
        Script.Answer("PUT /uploads/1", 200);
        Script.Answer(k_graphQL, publishCode, publishAnswer);
        Export(world);
        Step(20);
        Assert.Equal([expected], m_told);
        Assert.Equal(uploads, Script.Received.Count(request => request.Method == "PUT"));
    }

    private void Export(World world) => In(world, () =>
        Assert.True(CloudManager.Instance.PerformCloudRequest(ExportAssetCloudRequest.CreateRequest("7", 1, new byte[2], new byte[3], this))));
}
