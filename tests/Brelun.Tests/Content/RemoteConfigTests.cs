/*
 * Tests the settings that are read from a file or a web address, and when a fetch counts as an
 * update. Start stores the source in the world's preferences and then makes the configuration,
 * which looks it up there. Fetch asks for the data and lets one step pass, after which the values
 * can be compared. The temporary file is rewritten between fetches to play a changing source.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Brelun.Content.Cloud;

namespace Brelun.Tests.Content;

public sealed class RemoteConfigTests : WorldTest
{
    private readonly string m_file = Path.GetTempFileName();

    public override void Dispose()
    {
        File.Delete(m_file);
        base.Dispose();
    }

    private RemoteConfigBrelun Start(string source, string versionKey = "VERSION")
    {
        World.Data.Preferences.Set(RemoteConfigBrelun.k_sourceKey, source);
        using World.Visit visit = World.Enter();
        return new RemoteConfigBrelun(versionKey, "MOTD");
    }

    private void Fetch(RemoteConfigBrelun config)
    {
        config.FetchData();
        Step();
    }

    [Fact]
    public void Only_a_change_counts_as_an_update_and_a_failure_changes_nothing()
    {
        RemoteConfigBrelun config = Start(m_file);
        // The version is a number here and is given back as the text 1.2. The list and the null
        // must not spoil the entries beside them.
        File.WriteAllText(m_file, """{"MOTD": "Hello", "VERSION": 1.2, "LIST": [1], "NONE": null}""");
        Fetch(config);
        Assert.Equal(("Hello", "1.2"), (config.GetMOTD(), config.GetLatestVersion()));
        float updated = config.GetLastUpdatedTime();
        Assert.True(updated > 0);

        Fetch(config);
        Assert.Equal(updated, config.GetLastUpdatedTime());

        File.WriteAllText(m_file, "nonsense");
        Fetch(config);
        Assert.Equal(("Hello", updated), (config.GetMOTD(), config.GetLastUpdatedTime()));

        // Half of a surrogate pair is no valid text, so the fetch fails as a whole and the old
        // greeting stays.
        File.WriteAllText(m_file, """{"MOTD": "half a letter: \ud83d"}""");
        Fetch(config);
        Assert.Equal("Hello", config.GetMOTD());

        // A good fetch replaces everything: the version that is no longer there becomes empty and
        // doesn't stay 1.2.
        File.WriteAllText(m_file, """{"MOTD": "Bye"}""");
        Fetch(config);
        Assert.Equal(("Bye", ""), (config.GetMOTD(), config.GetLatestVersion()));
        Assert.True(config.GetLastUpdatedTime() > updated);
    }

    [Fact]
    public async Task It_comes_from_a_web_address_too()
    {
        // Port 0 lets the system choose a free one, which is known only after Start.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        RemoteConfigBrelun config = Start($"http://{listener.LocalEndpoint}/config", versionKey: "");
        Task answering = Task.Run(async () =>
        {
            using TcpClient client = await listener.AcceptTcpClientAsync();
            using var request = new StreamReader(client.GetStream());
            // The request ends with an empty line, and the answer waits for it. Its body has 15
            // bytes, as its header says.
            while (await request.ReadLineAsync() is { Length: > 0 })
            {
            }
            await client.GetStream().WriteAsync(Encoding.ASCII.GetBytes("HTTP/1.1 200 OK\r\nContent-Length: 15\r\nConnection: close\r\n\r\n{\"MOTD\": \"Web\"}"));
        });
        Fetch(config);
        await answering;
        Assert.Equal(("Web", null), (config.GetMOTD(), config.GetLatestVersion()));
    }
}
