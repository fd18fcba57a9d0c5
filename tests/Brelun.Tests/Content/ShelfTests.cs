using System.Net;
using System.Text.RegularExpressions;
using Cloud;
using Cloud.Shelves;
using Platform.Storage;
using Platform.Web;

namespace Brelun.Tests.Content;

/// <summary>What there is to find in the services from the start.</summary>
public sealed class ShelfTests : CloudTest
{
    private static readonly byte[] s_file = "some film or archive"u8.ToArray();

    private readonly HttpClient m_http;
    private string? m_folder;

    public ShelfTests() => m_http = new HttpClient { BaseAddress = Server.Home };

    protected override string? ShelfFolder => m_folder ??= MakeShelf();

    public override void Dispose()
    {
        m_http.Dispose();
        base.Dispose();
        Directory.Delete(m_folder!, recursive: true);
    }

    private static string MakeShelf()
    {
        string folder = Directory.CreateTempSubdirectory("shelf").FullName, film = ContentFiles.NameOf(s_file, "mp4"), archive = ContentFiles.NameOf(s_file, "zip");
        File.WriteAllBytes(Path.Combine(folder, film), s_file);
        File.WriteAllBytes(Path.Combine(folder, archive), s_file);
        new Shelf
        {
            Pictures = [.. Enumerable.Range(0, 30)
                .Select(i => new ShelfPicture($"{i}.gif", i == 20 ? "A horse" : $"Thing {i}", "Ann", "CC0", "", i < 3 ? ["aww"] : [], film))],
            Films = [new ShelfFilm("f1", "A ball", "Ann", "", "soccer", "PT3S", "p.png", []),
                new ShelfFilm("f2", "A horse", "Ann", "", "", "PT3S", "p.png", [new ShelfStream(360, film)])],
            Models = [new ShelfModel("m1", "Box", "", "Ann", "CC0", "", "Things", archive, s_file.Length, "p.png", 256, 8, 12, 0, true),
                new ShelfModel("m2", "Tower", "", "Ann", "CC0", "", "Things", archive, 1, "p.png", 256, 8, 60_000, 1, false)],
        }.Save(folder);
        return folder;
    }

    private async Task<Json> Ask(string path, string? token = null)
    {
        using var question = new HttpRequestMessage(HttpMethod.Get, path);
        if (token is not null)
            question.Headers.Authorization = new("Bearer", token);
        return Json.Parse(await (await m_http.SendAsync(question)).Content.ReadAsStringAsync());
    }

    [Fact]
    public async Task A_search_finds_what_has_to_do_with_it_and_without_words_everything()
    {
        Json gifs = await Ask("/gifs/v1/gifs/search?q=&limit=24&offset=0");
        Assert.Equal((24, 30), (gifs["data"].Items.Count(), gifs["pagination"]["total_count"].Number));
        Assert.Equal(6, (await Ask("/gifs/v1/gifs/search?q=&limit=24&offset=24"))["data"].Items.Count());
        Assert.Equal(["A horse by Ann"], (await Ask("/gifs/v1/gifs/search?q=a+brown+Horses&limit=24&offset=0"))["data"].Items.Select(gif => gif["title"].Text));
        Assert.Empty((await Ask("/gifs/v1/gifs/search?q=orse&limit=24&offset=0"))["data"].Items);
        Assert.Single((await Ask("/links/r/horse/.json?limit=9"))["data"]["children"].Items);
        Json posts = await Ask("/links/r/aww/.json?limit=2");
        Assert.Equal((2, "2"), (posts["data"]["children"].Items.Count(), posts["data"]["after"].Text));
        Assert.False((await Ask("/links/r/aww/.json?limit=2&after=2"))["data"]["after"].Exists);
        Assert.Equal("f2", (await Ask("/videos/youtube/v3/search/?q=horse&maxResults=24"))["items"].Items.First()["id"]["videoId"].Text);
        Assert.Equal(["m1"], (await Ask("/models/v3/search?type=models&downloadable=true&&max_face_count=50000"))["results"].Items.Select(model => model["uid"].Text));
    }

    [Fact]
    public async Task Films_are_found_behind_their_pages()
    {
        string page = await m_http.GetStringAsync("/pictures/files/7.gifv");
        Assert.Equal(s_file, await m_http.GetByteArrayAsync(Regex.Match(page, "\"([^\"]*\\.mp4)\"").Groups[1].Value));
        Json film = await Ask("/films/watch?v=f2");
        Assert.Equal(s_file, await m_http.GetByteArrayAsync(film["streams"].Items.Single()["url"].Text));
    }

    [Fact]
    public async Task What_was_there_once_stays_known_when_the_program_is_renewed()
    {
        string data = Directory.CreateTempSubdirectory("services").FullName;
        for (int start = 0; start < 2; start++)
        {
            using var folder = DataFolder.Open(data);
            using CloudServer server = CloudServer.Start(new CloudOptions { Data = folder, Shelf = start == 0 ? ShelfFolder : null });
            using var http = new HttpClient { BaseAddress = server.Home };
            // It is kept beside all else.
            while (start == 0 && folder.Files.FilesBelow(folder.PathOf("cloud")).Count(file => file.Size == s_file.Length) < 2)
                await Task.Delay(10);
            Assert.Equal("Box", Json.Parse(await http.GetStringAsync("/models/v3/models/m1"))["name"].Text);
            Assert.Equal(s_file, await http.GetByteArrayAsync($"/files/{ContentFiles.NameOf(s_file, "mp4")}"));
        }
        Directory.Delete(data, recursive: true);
    }

    [Fact]
    public async Task Guests_get_an_archive_by_an_address_that_ends()
    {
        Assert.False((await Ask("/models/v3/models/m1/download"))["gltf"].Exists);
        string guest = (await Ask("/library/guest"))["access_token"].Text!;
        string address = (await Ask("/models/v3/models/m1/download", guest))["gltf"]["url"].Text!;
        Assert.Equal(s_file, await m_http.GetByteArrayAsync(address));
        Clock.Ahead = TimeSpan.FromSeconds(301);
        Assert.Equal(HttpStatusCode.Forbidden, (await m_http.GetAsync(address)).StatusCode);
    }
}
