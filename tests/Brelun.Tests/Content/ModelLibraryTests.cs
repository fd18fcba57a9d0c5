using Brelun.Content;
using Brelun.Content.Cloud;
using Brelun.Sketchfab;
using Cloud.Script;
using Platform.Graphics;
using Platform.Storage;

namespace Brelun.Tests.Content;

public sealed class ModelLibraryTests : CloudTest
{
    private const string k_token = "0123456789-0123456789-0123456789";
    private const string k_user =
        """{"username":"ann","displayName":"Ann","account":"pro","avatar":{"images":[{"width":32,"url":"/a/32"},{"width":100,"url":"/a/100"}]}}""";

    private static readonly byte[] s_picture = PictureFile.ToPng(256, 64, [.. Enumerable.Repeat((byte)200, 256 * 64 * 4)]);

    private World m_world = null!;

    private sealed class Caller : I_SketchfabLoginCallback, I_SketchfabModelInfoCallback
    {
        public List<string> Heard { get; } = [];
        public bool Fails { get; init; }
        public SketchfabModel? Model { get; private set; }

        public void LoginResult(bool didLogin, string errorMessage) => Heard.Add($"{didLogin} {errorMessage}");

        public void ModelDetailsRetrieved(SketchfabModel? aModel, int responseCode)
        {
            Heard.Add($"{aModel?.uid} {responseCode}");
            Model = aModel;
            if (Fails)
                throw new InvalidOperationException("Broken caller");
        }
    }

    private SketchfabManager Library => In(m_world, () => SketchfabManager.Instance);

    [Fact]
    public void A_login_lasts_and_its_token_goes_to_the_library_alone()
    {
        m_world = StartWithCloud();
        Script.Answer("POST /library/oauth2/token/", 200, $$"""{"access_token":"{{k_token}}"}""");
        Script.Answer("GET /library/v3/me", 200, k_user.Replace("/a/100", "http://127.0.0.1:9/a"));
        var caller = new Caller();
        Assert.True(In(m_world, () => Library.Login("ann@brelun.example", "secret", caller)));
        Step(10);

        Assert.Equal(["True "], caller.Heard);
        Assert.Equal(("Ann", "PRO"), (Library.GetProfile()!.displayName, Library.GetProfile()!.accountLabel));
        ReceivedRequest login = Script.Received.Single(request => request.Method == "POST");
        Assert.Contains("secret", System.Text.Encoding.UTF8.GetString(login.Body));
        Assert.DoesNotContain(Script.Received, request => request.Path.Contains("secret"));
        Assert.Equal($"Bearer {k_token}", Script.Received.Single(request => request.Path == "/library/v3/me").Headers["Authorization"]);
        Assert.False(In(m_world, () => SketchfabManager.Urls.IsOwn(m_world, "http://127.0.0.1:9/a")));
        Assert.True(In(m_world, () => SketchfabManager.Urls.IsOwn(m_world, "/a")));
        Log.Expect("0 ");
    }

    [Theory]
    [InlineData(401, """{"error_description":"Wrong password"}""", "False Wrong password")]
    [InlineData(500, "{}", "False Unknown Sketchfab error")]
    [InlineData(403, "", "False No internet?")]
    public void A_refused_login_says_why(int code, string answer, string heard)
    {
        m_world = StartWithCloud();
        Script.Answer("POST /library/oauth2/token/", code, answer);
        var caller = new Caller();
        In(m_world, () => Library.Login("ann@brelun.example", "secret", caller));
        Step(5);

        Assert.Equal([heard], caller.Heard);
        Assert.False(Library.IsLoggedIn());
    }

    /// <summary>Whose login the library refuses is a guest again.</summary>
    [Theory]
    [InlineData(503, true)]
    [InlineData(401, false)]
    public void Only_a_refusal_ends_the_stored_login(int code, bool lasts)
    {
        m_world = StartWithCloud();
        m_world.Data.Secrets.Set(SketchfabLogger.accessTokenKey, k_token);
        Script.Answer("GET /library/v3/me", code);
        SketchfabManager next = In(m_world, () => m_world.CreateObject("Next start").Add<SketchfabManager>());
        Step(10);

        Assert.Equal(lasts, m_world.Data.Secrets.Get(SketchfabLogger.accessTokenKey) == k_token);
        Assert.Equal(!lasts, next.IsLoggedIn());
    }

    [Fact]
    public void A_search_asks_for_what_was_chosen_and_turns_its_pages()
    {
        m_world = StartWithCloud();
        var pages = new List<string>();
        Script.Answer("GET /models/v3/search", 200, Page("null", "\"24\"", "a", "b"));
        Script.Answer("GET /models/v3/search", 200, Page("null", "\"72\"", "b", "c"));
        Script.Answer("GET /models/v3/search", 200, "{}");
        Script.Answer("GET /models/v3/search", 500);
        Search("red & blue");
        Assert.Equal(
            "/models/v3/search?type=models&downloadable=true&&q=red%20%26%20blue&max_face_count=50000&staffpicked=true&sort_by=-likeCount",
            LastSearch());
        Assert.True(Library.HasNextSearchResults());
        Assert.False(Library.HasPreviousSearchResults());

        In(m_world, () => Library.RequestNextSearchResults());
        Step(5);
        Assert.EndsWith("&cursor=24", LastSearch());
        In(m_world, () => Library.RequestPreviousSearchResults());
        Step(5);
        Assert.EndsWith("&cursor=24", LastSearch());
        Search("");
        Assert.Equal(["200 a b", "200 b c", "200 ", "500 none"], pages);

        string LastSearch() => Script.Received.Last(request => request.Path.StartsWith("/models/v3/search")).Path;

        void Search(string text)
        {
            In(m_world, () => Library.PerformSearch(text, true, false, SORT_BY.LIKES, TRIANGLES_FILTER.K50,
                (code, models) => pages.Add($"{code} {(models is null ? "none" : string.Join(' ', models.Select(model => model.uid)))}")));
            Step(5);
        }
    }

    [Fact]
    public void Models_in_use_keep_their_pictures()
    {
        m_world = StartWithCloud();
        SketchfabModel[] models = [];
        foreach (string uid in new[] { "a", "b" })
            Script.Answer($"GET /{uid}.png", new ScriptedAnswer(200, s_picture));
        for (int i = 0; i < 2; i++)
            Script.Answer("GET /models/v3/search", 200, Page("null", "null", "a", "b", "c"));
        Search();
        Assert.Equal([(256, 128), (256, 128)], models[..2].Select(model => (model._preview!.Width, model._thumbnail.Width)));
        // The third has no picture: who waits for one is called all the same.
        int calls = 0;
        In(m_world, () => models[2].FetchPreview(_ => calls++));
        Step(3);
        Assert.Equal(1, calls);

        models[0].MarkAsInUse();
        Search();
        Assert.NotNull(models[0]._preview);
        Assert.Null(models[1]._preview);

        void Search()
        {
            In(m_world, () => Library.PerformSearch("", false, false, SORT_BY.RELEVANCE, TRIANGLES_FILTER.ANY, (_, found) => models = [.. found ?? []]));
            Step(10);
        }
    }

    /// <summary>Fetched once: the next start has the picture.</summary>
    [Fact]
    public void Own_models_have_a_picture_before_they_were_in_a_room()
    {
        m_world = StartWithCloud();
        byte[] file = In(m_world, () => ModelObjectTests.WriteBox(m_world)).ToBytes();
        string name = ContentFiles.NameOf(file, "glb"), uid = Path.GetFileNameWithoutExtension(name);
        In(m_world, () => SharedFiles.Instance.Share(ContentFiles.k_address + name, file));
        Step(5);
        byte[] first = LookAtPicture();
        m_world = StartWithCloud(m_world.Data);
        Assert.Equal(first, LookAtPicture());
        Assert.Single(Script.Received, request => request.Method == "GET" && request.Path == ContentFiles.k_address + name);
        Assert.False(In(m_world, () => SketchfabNetworkObject.IsCached(uid, out _)));

        byte[] LookAtPicture()
        {
            var caller = new Caller();
            In(m_world, () => Library.FetchModelDetails(uid, caller));
            Step(5);
            caller.Model!.MarkAsInUse();
            bool hasCome = false;
            In(m_world, () => caller.Model.FetchPreview(_ => hasCome = true));
            Step(10);
            Assert.True(hasCome);
            Assert.NotNull(caller.Model._preview);
            return caller.Model._preview.Pixels;
        }
    }

    [Fact]
    public void Each_caller_hears_once_of_the_model_it_asked_for()
    {
        m_world = StartWithCloud();
        Script.Answer("GET /models/v3/models/a", 200, Model("a"));
        Script.Answer("GET /models/v3/models/a", 200, Model("a"));
        Script.Answer("GET /models/v3/models/gone", 404);
        Script.Answer("GET /models/v3/models/slow",
            new ScriptedAnswer(200, System.Text.Encoding.UTF8.GetBytes(Model("slow"))) { Delay = TimeSpan.FromMilliseconds(100) });
        Caller broken = new() { Fails = true }, second = new(), gone = new(), slow = new();
        Log.Expect("exception at m_completedModelInfoCallbacks");
        Ask("a", broken);
        Ask("a", second);
        Ask("gone", gone);
        Ask("slow", slow);
        Step(10);
        Ask("a", second);

        Assert.Equal(["a 200"], broken.Heard);
        Assert.Equal(["a 200", "a 200"], second.Heard);
        Assert.Equal(["gone 404"], gone.Heard);
        Assert.Equal(["slow 200"], slow.Heard);

        void Ask(string uid, Caller caller) => In(m_world, () => Library.FetchModelDetails(uid, caller));
    }

    [Fact]
    public void A_download_address_is_asked_for_once_and_ends()
    {
        m_world = StartWithCloud();
        Script.Answer("GET /models/v3/models/a", 200, Model("a"));
        Script.Answer("GET /models/v3/models/a/download", 200, """{"gltf":{"url":"/a.zip","expires":2,"size":77}}""");
        SketchfabModel? model = null;
        var caller = new Caller();
        In(m_world, () => Library.FetchModelDetails("a", caller));
        Step(5);
        Script.Answer("GET /models/v3/search", 200, Page("null", "null", "a"));
        In(m_world, () => Library.PerformSearch("", false, false, SORT_BY.RELEVANCE, TRIANGLES_FILTER.ANY, (_, found) => model = found![0]));
        Step(10);
        int answers = 0;
        for (int i = 0; i < 2; i++)
            In(m_world, () => model!.FetchDownloadURL(() => answers++, null));
        Step(5);

        Assert.Equal((2, 77, true), (answers, model!.archiveSize, model.HasDownloadURL()));
        Run(2.1f);
        Assert.False(model.HasDownloadURL());
    }

    [Theory]
    [InlineData("", "")]
    [InlineData("One. Two", "One.\nTwo.\n")]
    [InlineData("One. Two.", "One.\nTwo..\n")]
    [InlineData(". . .", "..\n")]
    public void Sentences_get_lines_of_their_own(string text, string lines) => Assert.Equal(lines, SketchfabManager.SplitPeriodsAsNewLines(text));

    private static string Page(string previous, string next, params string[] models) =>
        "{\"results\":[" + string.Join(',', models.Select(Model)) + $"],\"cursors\":{{\"previous\":{previous},\"next\":{next}}}}}";

    /// <summary>"c" has no picture that is small enough.</summary>
    private static string Model(string uid) =>
        $$$"""{"uid":"{{{uid}}}","name":"{{{uid}}}","animationCount":1,"license":{"label":"CC0"},"""
        + $$$"""  "thumbnails":{"images":[{"width":{{{(uid == "c" ? 999 : 256)}}},"url":"/{{{uid}}}.png"},{"width":720,"url":"/large"}]}}""";
}
