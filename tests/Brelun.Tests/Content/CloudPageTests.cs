using System.Net;
using System.Net.Http.Json;
using Brelun.Content.Cloud;
using Cloud;
using Platform.Graphics;
using Platform.Web;

namespace Brelun.Tests.Content;

/// <summary>What a browser sees of the services.</summary>
public sealed class CloudPageTests : CloudTest
{
    private const string k_email = "ann@brelun.example";

    private readonly HttpClient m_browser;

    public CloudPageTests() => m_browser = new HttpClient { BaseAddress = Server.Home };

    public override void Dispose()
    {
        m_browser.Dispose();
        base.Dispose();
    }

    private Task<HttpResponseMessage> Send(string path, params (string Name, string Value)[] fields) =>
        m_browser.PostAsync(path, new FormUrlEncodedContent(fields.ToDictionary(field => field.Name, field => field.Value)));

    [Fact]
    public async Task What_is_dropped_on_the_page_waits_in_the_program()
    {
        await Send("/imports/login", ("email", k_email));
        await Send("/imports/verify", ("email", k_email), ("code", Codes[k_email]));
        byte[] picture = PictureFile.ToPng(1, 1, [1, 2, 3, 255]), large = PictureFile.ToPng(100, 100, [.. Enumerable.Range(0, 40000).Select(static i => (byte)(i * i))]);
        var form = new MultipartFormDataContent
        {
            { new ByteArrayContent(picture), "files", "<b>cat.png" },
            { new ByteArrayContent("<script>"u8.ToArray()), "files", "page.png" },
            { new ByteArrayContent(Convert.FromBase64String("UEsFBgAAAAAAAAAAAAAAAAAAAAAAAA==")), "files", "empty.zip" },
            { new ByteArrayContent(large[..(large.Length / 2)]), "files", "half.png" },
            { new ByteArrayContent(PictureFile.ToPng(8, 8, new byte[256])), "files", "clear.png" },
            { new ByteArrayContent([.. "glTF"u8, 2, 0, 0, 0, 200, 0, 0, 0, 1, 2, 3]), "files", "half.glb" },
        };
        string page = await (await m_browser.PostAsync("/imports/add", form)).Content.ReadAsStringAsync();
        Assert.Contains("can&#39;t be shown in the program: page.png, empty.zip, half.png, clear.png, half.glb", page);
        Assert.Contains("&lt;b&gt;cat", page);
        Assert.DoesNotContain("<b>cat", page);
        Assert.Equal(HttpStatusCode.NotFound, (await m_browser.GetAsync("/share/asset/7")).StatusCode);

        Assert.StartsWith("/files/", Assert.Single(await ListImports()));
    }

    /// <summary>Who has no address could never log in here by a code.</summary>
    [Fact]
    public async Task The_program_opens_the_page_for_its_own_user_once()
    {
        World world = StartWithCloud();
        HttpResponseMessage guest = await m_browser.PostAsync("/cloud/v1/guest", null);
        string token = Json.Parse(await guest.Content.ReadAsStringAsync())["token"].Text!, page = "";
        In(world, () => CloudManager.Instance.HandleNewRefreshToken(token));
        Step(4);
        Clock.Ahead = TimeSpan.FromHours(2);
        In(world, () => CloudManager.Instance.FindImportPage(found => page = found));
        Step(8);
        using var other = new HttpClient();
        Assert.Contains("In the program under Web imports", await m_browser.GetStringAsync(page));
        Assert.Contains("Send me a code", await other.GetStringAsync(page));
    }

    [Fact]
    public async Task A_link_to_anothers_imports_asks_whoever_may_be_somebody_else()
    {
        var pages = new List<string>();
        string ann = await MakeGuest("Ann's cat"), ben = await MakeGuest("Ben's dog");
        foreach (string guest in (string[])[ann, ann, ben])
            pages.Add(await m_browser.GetStringAsync(await LinkOf(guest)));
        pages.Add(await m_browser.GetStringAsync("/imports"));
        pages.Add(await (await Send("/imports/for")).Content.ReadAsStringAsync());
        Assert.Equal(["cat", "cat", "asks", "cat", "dog"], pages.Select(Name));

        // So do browsers come that another site has sent.
        using var forgetful = new HttpClient(new HttpClientHandler { UseCookies = false }) { BaseAddress = Server.Home };
        Assert.Equal("asks", Name(await forgetful.GetStringAsync(await LinkOf(ben))));

        static string Name(string page) => page.Contains("Whose imports?") ? "asks" : page.Contains("s cat") ? "cat" : page.Contains("s dog") ? "dog" : "nothing";
    }

    [Fact]
    public async Task Who_was_never_here_reads_whose_imports_a_link_has_opened()
    {
        Assert.Contains("Whose imports are these?", await m_browser.GetStringAsync(await LinkOf(await MakeGuest("Ann's cat"))));
        using var other = new HttpClient { BaseAddress = Server.Home };
        Assert.Contains($"<strong>{k_email}</strong>", await other.GetStringAsync(await LinkOf(await LogIn())));
    }

    /// <summary>Gives the token of a guest who has one import.</summary>
    private async Task<string> MakeGuest(string import)
    {
        string welcome = (await Ask("/cloud/v1/guest", new { }))["token"].Text!;
        string token = (await Ask("/cloud/v1/refresh", new { token = welcome }))["AuthenticationResult"]["IdToken"].Text!;
        await Ask("/cloud/v1/graphql", new { query = $$"""mutation{createImport(name:"{{import}}",data:"x",type:"0"){status} }""" }, token);
        return token;
    }

    private async Task<string> LinkOf(string token) => $"/share/for/{(await Ask("/cloud/v1/page", new { }, token))["key"].Text}";

    private async Task<Json> Ask(string path, object body, string token = "")
    {
        using var question = new HttpRequestMessage(HttpMethod.Post, path) { Content = JsonContent.Create(body) };
        question.Headers.Authorization = new("Bearer", token);
        return Json.Parse(await (await m_browser.SendAsync(question)).Content.ReadAsStringAsync());
    }

    [Fact]
    public async Task A_form_has_no_end_of_files()
    {
        await m_browser.GetAsync(await LinkOf(await MakeGuest("Ann's cat")));
        var form = new MultipartFormDataContent();
        for (int i = 0; i < 1001; i++)
            form.Add(new ByteArrayContent([]), "files", $"{i}.png");
        string page = await (await m_browser.PostAsync("/imports/add", form)).Content.ReadAsStringAsync();
        Assert.Contains("too many files at once", page);
    }

    [Fact]
    public async Task A_large_model_may_be_dropped_too()
    {
        await Send("/imports/login", ("email", k_email));
        await Send("/imports/verify", ("email", k_email), ("code", Codes[k_email]));
        var form = new MultipartFormDataContent { { new ByteArrayContent(new byte[130 * 1024 * 1024]), "files", "broken.glb" } };
        Assert.Contains("can&#39;t be shown in the program: broken.glb", await (await m_browser.PostAsync("/imports/add", form)).Content.ReadAsStringAsync());
    }

    /// <summary>As the program asks for them.</summary>
    private async Task<string[]> ListImports()
    {
        Json answer = await Ask("/cloud/v1/graphql", new { query = "{user{imports{data} } }" }, await LogIn());
        return [.. answer["data"]["user"]["imports"].Items.Select(import => import["data"].Text!)];
    }

    /// <summary>Gives the token of a program whose user has an address.</summary>
    private async Task<string> LogIn()
    {
        await Ask("/cloud/v1/login", new { email = k_email });
        return (await Ask("/cloud/v1/verify", new { email = k_email, code = Codes[k_email] }))["AuthenticationResult"]["IdToken"].Text!;
    }

    [Theory]
    [InlineData("/imports/login", "text/plain")]
    [InlineData("/imports/login", "multipart/form-data")]
    [InlineData("/library/oauth2/token/", "application/x-www-form-urlencoded")]
    public async Task A_broken_form_is_the_askers_fault(string path, string kind)
    {
        var form = new StringContent("%00=1");
        form.Headers.ContentType = new(kind);
        Assert.Equal(HttpStatusCode.BadRequest, (await m_browser.PostAsync(path, form)).StatusCode);
    }

    [Theory]
    [InlineData("http://evil.example", null, false)]
    [InlineData("http://evil.example", "cross-site", false)]
    [InlineData("null", null, false)]
    [InlineData("https://club.example", "same-origin", true)]
    [InlineData("https://club.example", null, true)]
    public async Task Another_site_can_not_act_in_the_users_name(string origin, string? site, bool isTaken)
    {
        using CloudServer club = CloudServer.Start(new CloudOptions { Address = IPAddress.Any });
        using var form = new HttpRequestMessage(HttpMethod.Post, new Uri(club.Home, "/imports/add")) { Content = new FormUrlEncodedContent([new("link", "BRL:A:7")]) };
        form.Headers.Host = "club.example";
        form.Headers.Add("Origin", origin);
        if (site is not null)
            form.Headers.Add("Sec-Fetch-Site", site);
        HttpResponseMessage answer = await m_browser.SendAsync(form);
        Assert.Equal(isTaken ? HttpStatusCode.OK : HttpStatusCode.Forbidden, answer.StatusCode);
        Assert.Equal(isTaken, (await answer.Content.ReadAsStringAsync()).Contains("Log in first"));
    }
}
