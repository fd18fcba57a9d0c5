using System.Net;
using System.Net.Sockets;
using System.Text.RegularExpressions;
using Cloud;
using Cloud.Script;
using Platform.Graphics;
using Platform.Web;

namespace Brelun.Tests.Content;

/// <summary>Links as people copy them, given to the page for imports.</summary>
public sealed class ImportLinkTests : IDisposable
{
    private const string k_email = "ann@brelun.example";

    private readonly CloudScript m_script = new();
    private readonly CloudServer m_elsewhere, m_club;
    private readonly HttpClient m_browser;
    private string m_code = "";

    public ImportLinkTests()
    {
        m_elsewhere = CloudServer.Start(new CloudOptions { Address = IPAddress.Any, Script = m_script });
        m_club = CloudServer.Start(new CloudOptions
        {
            DeliverCode = (_, code) => m_code = code,
            Web = new SocketsHttpHandler { UseProxy = false, ConnectCallback = Connect },
        });
        m_browser = new HttpClient { BaseAddress = m_club.Home };
    }

    public void Dispose()
    {
        m_browser.Dispose();
        m_club.Dispose();
        m_elsewhere.Dispose();
    }

    /// <summary>All that ends in "example" is the other server; for the rest the rules of the internet hold.</summary>
    private async ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken cancel)
    {
        if (!context.DnsEndPoint.Host.EndsWith(".example", StringComparison.Ordinal))
            return await PublicWeb.Connect(context, cancel);
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        await socket.ConnectAsync(IPAddress.Loopback, m_elsewhere.Port, cancel);
        return new NetworkStream(socket, ownsSocket: true);
    }

    [Theory]
    [InlineData("http://pictures.example/cat.jpeg", "cat")]
    [InlineData("http://pictures.example/Cat.PNG?width=640&auto=webp", "Cat")]
    [InlineData("http://pictures.example/photo/12345", "12345")]
    [InlineData("http://pictures.example/a%20cat.png#top", "a cat")]
    [InlineData("http://pictures.example/", "pictures.example")]
    [InlineData("http://moved.example/cat", "cat")]
    [InlineData("http://pictures.example/cats.html", "There is no picture and no 3D model at pictures.example")]
    [InlineData("http://pictures.example/gone.png", "pictures.example answers with an error: 404")]
    [InlineData("http://near.example/cat", "this machine or its network")]
    [InlineData("http://127.0.0.1/cat.png", "this machine or its network")]
    [InlineData("http://printer.local/cat.png", "this machine or its network")]
    [InlineData("file:///etc/passwd", "This is no link")]
    [InlineData("cat.png", "This is no link")]
    [InlineData("https://films.example/watch?v=nobodyknows", "This video isn&#39;t known here")]
    [InlineData("BRL:A:7", "This thing isn&#39;t known here")]
    public async Task It_becomes_a_picture_or_a_clear_word(string link, string expected)
    {
        byte[] picture = PictureFile.ToPng(1, 1, [1, 2, 3, 255]);
        foreach (string path in (string[])["/cat.jpeg", "/Cat.PNG", "/photo/12345", "/a%20cat.png", "/"])
            m_script.Answer("GET " + path, new ScriptedAnswer(200, picture));
        m_script.Answer("GET /cats.html", 200, "<html>");
        string place = link.Contains("near") ? $"http://127.0.0.1:{m_elsewhere.Port}/cat.jpeg" : "http://pictures.example/cat.jpeg";
        m_script.Answer("GET /cat", new ScriptedAnswer(302) { Headers = [("Location", place)] });
        await Send("login", ("email", k_email));
        await Send("verify", ("email", k_email), ("code", m_code));

        string page = await Send("add", ("link", link));
        bool isTaken = Regex.IsMatch(page, $"<li><img [^>]* src=\"/files/[0-9A-F]{{64}}\\.png\" alt=\"\">\\s*<form[^>]*><span[^>]*>{expected}</span>");
        Assert.True(isTaken || Regex.IsMatch(page, $"role=alert>[^<]*{expected}"), page[page.IndexOf("<main>", StringComparison.Ordinal)..]);
        Assert.Equal(!isTaken, page.Contains($"value=\"{WebUtility.HtmlEncode(link)}\""));
    }

    private async Task<string> Send(string form, params (string Name, string Value)[] fields)
    {
        var parts = new MultipartFormDataContent();
        foreach ((string name, string value) in fields)
            parts.Add(new StringContent(value), name);
        return await (await m_browser.PostAsync($"/imports/{form}", parts)).Content.ReadAsStringAsync();
    }
}
