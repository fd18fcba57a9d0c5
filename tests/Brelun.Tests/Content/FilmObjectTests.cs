/*
 * Checks that films in a world fetch their list of streams from a test server, play the right one,
 * and share pause, position and volume with the other people in the room. Spawn puts a film into
 * one world, SeenBy finds the same film in the other, and AssertAt compares where they are. The
 * film "green" comes from a shelf folder that the tests share; other streams and failures are
 * queued in Script before the spawn. Work on a world goes through In, and its effects are checked
 * after Run has let time pass.
 */
using System.Security.Cryptography;
using Brelun.Content;
using Brelun.Manipulation;
using Cloud;
using Cloud.Script;
using Cloud.Shelves;
using static Brelun.Content.YoutubePlayerModel;

namespace Brelun.Tests.Content;

public sealed class FilmObjectTests : CloudTest
{
    /// <summary>As long as the films of the shelf.</summary>
    private const float k_length = 40;

    private const string k_bar = "/Stage/Youtubeobject/Controls/Bar";

    /// <summary>
    /// Filled at the first use and then kept, because the test framework makes a new instance of
    /// the class for each test.
    /// </summary>
    private static readonly Lazy<string> s_shelf = new(FillShelf);

    protected override string? ShelfFolder => s_shelf.Value;

    private static string FillShelf()
    {
        string folder = Directory.CreateTempSubdirectory("brelun-shelf").FullName;
        // No single test may delete the folder, since the next one still reads it; it goes when
        // the process ends.
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        byte[] content = File.ReadAllBytes(TestFilm.Long);
        // The file is named after the hash of its own content, and the same name goes into the
        // stream's entry below, so the two must agree.
        string file = $"{Convert.ToHexString(SHA256.HashData(content))}.mp4";
        File.WriteAllBytes(Path.Combine(folder, file), content);
        // PT40S is forty seconds in ISO 8601 and has to match k_length.
        new Shelf { Films = [new ShelfFilm("green", "Forty seconds of green for everybody who is in a hurry", "Brelun", "", "", "PT40S", "",
            [new ShelfStream(360, file)])] }.Save(folder);
        return folder;
    }

    /// <summary>
    /// Returns the film as the given world holds it, before anything has loaded. Callers must Run
    /// before they use its Model.
    /// </summary>
    private static YoutubeNetworkObject Spawn(World world, string id = "green", YoutubeQuality quality = YoutubeQuality.p360) => In(world, () =>
    {
        var film = ItemManager.Instance.Spawn((int)InternalItems.Youtubeobject, ItemType.Internal, new Vector3(0, 1.2f, 1), Quaternion.Identity, 0)!
            .Get<YoutubeNetworkObject>()!;
        film.InitializeWith(id, "Brelun");
        film.LocalSetQuality(quality);
        return film;
    });

    /// <summary>
    /// The shared status is the position as a part of the whole length, with 100 added while the
    /// film plays: 0.5 is paused at 20 seconds, 100.5 plays on from there, and 100 plays from the
    /// beginning.
    /// </summary>
    private static float StatusOf(YoutubeNetworkObject film) => (float)film.Get<PropertyClass>()!.GetProperties(film)!["YT_P"]!;

    /// <summary>
    /// Allows 0.3 seconds to either side, as the worlds don't keep exactly the same time.
    /// </summary>
    private static void AssertAt(float seconds, bool isPlaying, params YoutubeNetworkObject[] films) => Assert.All(films, film =>
    {
        Assert.InRange(film.Model!.GetCurrentTime(), seconds - 0.3f, seconds + 0.3f);
        Assert.Equal(isPlaying, film.Model.IsPlaying());
    });

    [Fact]
    public void Who_pauses_plays_or_saves_does_it_for_everybody()
    {
        World[] worlds = StartTwo();
        YoutubeNetworkObject film = Spawn(worlds[0]);
        Run(1);
        YoutubeNetworkObject other = SeenBy(worlds[1], film)!;
        // The first film's own time is the measure here, so this asks that the other one runs
        // along with it.
        AssertAt(film.Model!.GetCurrentTime(), isPlaying: true, film, other);
        Assert.Contains("Forty seconds of green for everybody", Drive(worlds[1], "texts"));

        In(worlds[0], () => film.Model.SkipTo(0.5f));
        Drive(worlds[0], $"click {k_bar}/Pause");
        Run(0.3f);
        float middle = StatusOf(other);
        // Some time passes between the skip and the click; 0.03 of forty seconds leaves 1.2
        // seconds for it.
        Assert.InRange(middle, 0.5f, 0.53f);
        AssertAt(middle * k_length, isPlaying: false, film, other);

        // The other one may go on.
        Drive(worlds[1], $"click {k_bar}/Pause");
        // The status holds the place from which the film went on, not the running time, so it is
        // the old value plus 100.
        Assert.Equal(100 + middle, StatusOf(film), 0.001f);
        AssertAt(middle * k_length, isPlaying: true, film, other);

        // Saving while the film is about where the status says leaves the status alone.
        In(worlds[0], () => PersistenceManager.Instance.BuildDataSave(film.SceneObject, out _));
        Run(0.1f);
        Assert.Equal(100 + middle, StatusOf(film), 0.001f);
        // Now the film is at 10 seconds, far from the shared place near 20. The save that follows
        // sets the status to 100, so both films begin anew and are 0.2 seconds in after the last
        // Run.
        In(worlds[0], () => film.Model.SkipTo(10 / k_length));
        Run(0.1f);
        In(worlds[0], () => PersistenceManager.Instance.BuildDataSave(film.SceneObject, out _));
        Run(0.2f);
        Assert.Equal(100, StatusOf(other));
        AssertAt(0.2f, isPlaying: true, film, other);
    }

    [Fact]
    public void After_its_end_it_begins_again_for_everybody_each_time()
    {
        World[] worlds = StartTwo();
        YoutubeNetworkObject film = Spawn(worlds[0]);
        // With looping on the film would not stay at its end, which the first check in the loop
        // needs.
        In(worlds[0], () => film.SetLooping(false));
        Run(1);
        YoutubeNetworkObject other = SeenBy(worlds[1], film)!;
        for (int round = 0; round < 2; round++)
        {
            // Each film is moved in the world it belongs to, so the end is reached on both sides
            // without sharing the skip.
            foreach ((World world, YoutubeNetworkObject seen) in worlds.Zip([film, other]))
                In(world, () => seen.Model!.SkipTo(1));
            Run(1);
            AssertAt(k_length, isPlaying: false, film, other);
            // The first round presses in one world and the second in the other, so beginning again
            // works from either side and more than once.
            Drive(worlds[round], $"click {k_bar}/Pause");
            Run(0.5f);
            AssertAt(0.5f, isPlaying: true, film, other);
        }
    }

    [Fact]
    public void The_volume_is_ones_own_until_the_slider_is_released()
    {
        World[] worlds = StartTwo();
        YoutubeNetworkObject film = Spawn(worlds[0]);
        Run(1);
        YoutubeNetworkObject other = SeenBy(worlds[1], film)!;
        // The select button is pressed but not let go, so the slider is still held when the
        // volumes are compared.
        Drive(worlds[0], $"click {k_bar}/Options\nwait 0.3\naim right {k_bar}/Options/Popup/Slider\nwait 0.3\ndown right select\nwait 0.1");
        Assert.InRange(film.Model!.GetVolume(), 0.4f, 0.6f);
        Assert.Equal(1, other.Model!.GetVolume());
        Drive(worlds[0], "up right select\nwait 0.2");
        // Compared exactly, because the released value itself is what the other world takes over.
        Assert.Equal(film.Model.GetVolume(), other.Model.GetVolume());
    }

    [Fact]
    public void A_saved_film_keeps_size_and_place_and_an_old_one_starts_anew()
    {
        World world = StartWithCloud();
        YoutubeNetworkObject film = Spawn(world);
        Run(1);
        // 0.75 of forty seconds is 30. The film plays on for 0.2 seconds before it is paused,
        // which stays within the 0.3 that AssertAt allows.
        In(world, () => film.Model!.SkipTo(0.75f));
        Run(0.2f);
        In(world, () => film.ShareStatus(isPlaying: false));
        In(world, () => film.Get<Interactible>()!.LocalScaleTo(1.7f));
        Run(0.2f);
        DataSave save = In(world, () => PersistenceManager.Instance.BuildDataSave(film.SceneObject, out DataSave built) ? built : null)!;
        // The first film goes before the save is loaded, so what is measured later can only come
        // from the save.
        In(world, () => film.Get<Interactible>()!.DespawnRequest());
        Run(0.2f);
        var loaded = In(world, () => ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.Zero, Quaternion.Identity, 0)!
            .Get<YoutubeNetworkObject>()!);
        Run(1);
        AssertAt(30, isPlaying: false, loaded);
        Assert.Equal(1.7f * YoutubeNetworkObject.k_height, In(world, () => GameUtils.GetBounds(loaded.Model!.Transform, useOnlyRenderables: true).Size.Y), 0.01f);
        // A status from data version 0 is not carried over: 0.3 becomes 100, which plays from the
        // beginning.
        Assert.Equal(100f, loaded.PerformDataModelConversion(0, new PropertyTable { ["YT_P"] = 0.3f })!["YT_P"]);
    }

    [Fact]
    public void It_plays_the_best_stream_that_user_and_device_allow()
    {
        World world = StartWithCloud();
        // The lower of the two limits counts. The first film asks for 4k and gets 1080 because of
        // the device; the second gets the 720 it asks for.
        In(world, () => DeviceManager.Instance.GetDeviceConfiguration().maximumVideoQuality = YoutubeQuality.p1080);
        string streams = string.Join(',', ((int[])[360, 720, 1080, 1440, 2160]).Select(lines => $"{{\"height\":{lines},\"url\":\"/lines/{lines}.mp4\"}}"));
        // Queued twice, once for each film that is spawned.
        Script.Answer("GET /films/watch", 200, $"{{\"title\":\"x\",\"streams\":[{streams}]}}");
        Script.Answer("GET /films/watch", 200, $"{{\"title\":\"x\",\"streams\":[{streams}]}}");
        Spawn(world, "a&v=b", YoutubeQuality.p4k);
        Spawn(world, "c", YoutubeQuality.p720);
        Run(1);
        // The id contains & and =, which would begin a second parameter if they were not escaped.
        Assert.Contains(Script.Received, request => request.Path == "/films/watch?v=a%26v%3Db");
        // A stream may be asked for several times, hence Distinct. The paths are sorted as text,
        // which puts 1080 before 720.
        Assert.Equal(["/lines/1080.mp4", "/lines/720.mp4"],
            Script.Received.Select(request => request.Path).Where(path => path.StartsWith("/lines", StringComparison.Ordinal)).Distinct().Order());
    }

    [Fact]
    public void A_server_that_sends_all_or_nothing_will_do()
    {
        World world = StartWithCloud();
        Script.Answer("GET /films/watch", 200, """{"title":"x","streams":[{"height":360,"url":"/whole.mp4"}]}""");
        // Every request gets the whole film with a plain 200, never a part of it, and there are
        // answers enough for a player that asks repeatedly. Skipping to 20 seconds must still
        // work, so half a second later it is at 20.5.
        Script.Answer("GET /whole.mp4", [.. Enumerable.Repeat(new ScriptedAnswer(200, File.ReadAllBytes(TestFilm.Long)), 20)]);
        YoutubeNetworkObject film = Spawn(world, "whole");
        Run(1);
        In(world, () => film.Model!.SkipTo(0.5f));
        Run(0.5f);
        AssertAt(k_length / 2 + 0.5f, isPlaying: true, film);
    }

    [Theory]
    [InlineData("nobody", 404, "", "There is no such video")]
    [InlineData("green", 200, "{\"streams\":[{\"height\":360,\"url\":\"file:///etc/hostname\"}]}", "There is nothing to play")]
    public void What_cannot_be_played_says_why(string id, int code, string answer, string reason)
    {
        World world = StartWithCloud();
        // The script is asked before the shelf: "green" lies there, yet this answer decides. Its
        // only stream has a file address and is left out, so nothing remains to play although the
        // code is 200.
        Script.Answer("GET /films/watch", code, answer);
        YoutubeNetworkObject film = Spawn(world, id);
        Run(1);
        Assert.False(film.ModelIsReady);
        string texts = Drive(world, "texts");
        Assert.Contains($"Error code {code}", texts);
        Assert.Contains(reason, texts);
    }

    /// <summary>A film whose end is missing has lost its table of contents.</summary>
    [Theory]
    [InlineData(200, "This film can't be read")]
    [InlineData(404, "It can't be fetched")]
    public void A_film_that_doesnt_come_whole_says_why_in_plain_words(int code, string reason)
    {
        World world = StartWithCloud();
        byte[] film = File.ReadAllBytes(TestFilm.Long);
        Script.Answer("GET /films/watch", 200, """{"title":"x","streams":[{"height":360,"url":"/cut.mp4"}]}""");
        // Both cases send the same half; only the code decides whether the film is opened at all
        // or given up as not fetched.
        Script.Answer("GET /cut.mp4", [.. Enumerable.Repeat(new ScriptedAnswer(code, film[..(film.Length / 2)]), 20)]);
        Spawn(world, "cut");
        Run(1);
        Assert.Contains(reason, Drive(world, "texts"));
    }

    [Fact]
    public void A_page_with_a_short_film_plays_it_like_a_picture()
    {
        World world = StartWithCloud();
        ImageNetworkObject image = SpawnPage(world, $"{Server.Home}files/{Path.GetFileName(Directory.GetFiles(s_shelf.Value, "*.mp4")[0])}");
        Assert.Equal(ImageNetworkObject.ObjectState.SUCCESS, image.GetState());
        // One frame at four bytes a pixel is counted, however long the film is.
        Assert.Equal(TestFilm.k_width * TestFilm.k_height * 4, image.GetMemoryUse());
        BrelunImageModel model = image.SceneObject.GetBelow<BrelunImageModel>()!;
        Assert.True(model.IsPlayingAnimation());
        Assert.Equal((TestFilm.k_width, TestFilm.k_height), model.GetTextureSize());
        In(world, () => image.Get<Interactible>()!.DespawnRequest());
        Run(0.2f);
        Assert.Null(world.Find<Platform.Video.VideoPlayer>());
    }

    [Theory]
    [InlineData("file:///etc/hostname.mp4")]
    [InlineData("-i.mp4")]
    [InlineData("/etc/x.mp4")]
    [InlineData("concat:http://a/b.mp4")]
    [InlineData("nothing")]
    public void Pages_lead_to_films_on_the_web_only(string link)
    {
        // The failure is written to the log, so it is announced before it happens.
        Log.Expect("failed to load image");
        World world = StartWithCloud();
        ImageNetworkObject image = SpawnPage(world, link);
        Assert.Equal(ImageNetworkObject.ObjectState.ERROR, image.GetState());
        Assert.Null(world.Find<Platform.Video.VideoPlayer>());
    }

    [Fact]
    public void No_film_calls_this_machine()
    {
        Log.Expect("failed to load image");
        // A second server with a script of its own, so that requests which reach it are told apart
        // from those to the first.
        var script = new CloudScript();
        using CloudServer printer = CloudServer.Start(new CloudOptions { Script = script });
        Script.Answer("GET /away.mp4", new ScriptedAnswer(302, []) { Headers = [("Location", $"{printer.Home}print.mp4")] });
        ImageNetworkObject image = SpawnPage(StartWithCloud(), $"{Server.Home}away.mp4");
        Assert.Equal(ImageNetworkObject.ObjectState.ERROR, image.GetState());
        // Shows that the link was really followed up to the redirect; without this the empty list
        // below would prove nothing.
        Assert.Contains(Script.Received, request => request.ToString() == "GET /away.mp4");
        Assert.Empty(script.Received);
    }

    /// <summary>
    /// Serves a small web page with a video under a .gifv address and spawns an image with that
    /// address, so the image has to find the film through the page. It returns after a second in
    /// whatever state the image is, and callers check that themselves.
    /// </summary>
    private ImageNetworkObject SpawnPage(World world, string link)
    {
        const string page = "/pictures/files/sea.gifv";
        Script.Answer("GET " + page, 200, $"<!doctype html><title>Sea</title><video loop src=\"{link}\"></video>");
        var image = In(world, () =>
        {
            var image = ItemManager.Instance.Spawn(GameManager.m_imageObjectItemId, ItemType.Internal, new Vector3(0, 1, 1), Quaternion.Identity, 0)!
                .Get<ImageNetworkObject>()!;
            image.InitializeWith(page);
            return image;
        });
        Run(1);
        return image;
    }
}
