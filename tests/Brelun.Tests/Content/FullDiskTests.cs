/*
 * Runs a cloud server on files in memory and a world that is signed in to it, then takes away the
 * room and looks at what requests answer. Perform sends one request, steps on and returns the
 * newest entry of m_told, which the callbacks fill. Records are stopped by a page limit in the
 * database, files by one change that fails.
 */
using Brelun.Content.Cloud;
using Cloud;
using Platform.Storage;

namespace Brelun.Tests.Content;

/// <summary>Services whose disk is full say so, keep what they have, and go on when there is room again.</summary>
public sealed class FullDiskTests : RoomTest, I_CreateAssetCallback, I_ExportToQRCallback, I_GetImportsCallback
{
    /// <summary>After the service's own key the first upload is written.</summary>
    private readonly FaultyFiles m_files = new(new MemoryFiles(), failingChange: 6, stops: false);

    private readonly CloudServer m_server;
    private readonly List<string> m_told = [];
    private readonly World m_world;

    public FullDiskTests()
    {
        m_server = CloudServer.Start(new CloudOptions { Data = new DataFolder("/data", m_files) });
        m_world = Start();
        m_world.Web.Home = Task.FromResult<Uri?>(m_server.Home);
        In(m_world, () => CloudManager.Instance.HandleNewRefreshToken(m_server.Welcome("ann@brelun.example")));
        Step(4);
    }

    public override void Dispose()
    {
        base.Dispose();
        m_server.Dispose();
    }

    /// <summary>
    /// Gives the id on success and the name of the result otherwise, so a test can tell "ERROR"
    /// from an id.
    /// </summary>
    void I_CreateAssetCallback.RequestComplete(CreateAssetResult result) => m_told.Add(result.assetId ?? $"{result.result}");
    void I_ExportToQRCallback.ExportProgress(float progress) { }
    void I_ExportToQRCallback.QRCodeExportComplete(bool success, string assetId, string errorMessage) => m_told.Add($"{success} {errorMessage}");
    void I_GetImportsCallback.FetchImportsComplete(GetImportsResult result) => m_told.Add($"{result.result}");

    /// <summary>
    /// The callback has to come within these steps, since the last entry is taken whatever request
    /// it belongs to.
    /// </summary>
    private string Perform(Func<I_CloudRequest> make)
    {
        In(m_world, () => Assert.True(CloudManager.Instance.PerformCloudRequest(make())));
        Step(20);
        return m_told[^1];
    }

    private string Create() => Perform(() => CreateRemoteAssetCloudRequest.CreateRequest("Title", new string('x', 4000), this));

    [Fact]
    public void No_room_for_a_record()
    {
        Create();
        // SQLite doesn't lower the limit below the present size, so records still fit until the
        // pages in use are full; hence the loop.
        m_server.Data.Execute($"pragma max_page_count = 1");
        string answer = "";
        for (int i = 0; i < 20 && answer != "ERROR"; i++)
            answer = Create();
        Assert.Equal("ERROR", answer);
        // Reading needs no new page and goes on.
        Assert.Equal("SUCCESS", Perform(() => GetImportsCloudRequest.CreateRequest(this)));

        m_server.Data.Execute($"pragma max_page_count = 100000");
        Assert.NotEqual("ERROR", Create());
    }

    [Fact]
    public void No_room_for_a_file()
    {
        string id = Create();
        Assert.False(m_files.HasFailed);
        Assert.Equal("False Publish Failed", Export());
        Assert.True(m_files.HasFailed);
        // Only one change fails, so the same request succeeds now, with an empty message after
        // "True".
        Assert.Equal("True ", Export());

        string Export() => Perform(() => ExportAssetCloudRequest.CreateRequest(id, 0, new byte[10], new byte[20], this));
    }
}
