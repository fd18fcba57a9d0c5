using System.Net;
using System.Net.Http.Json;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Brelun.Content.Cloud;
using Cloud.Files;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models.Gltf;
using Platform.Web;

namespace Brelun.Tests.Content;

/// <summary>The services themselves, mostly as the program asks them.</summary>
public sealed class CloudServiceTests : CloudTest, I_LoginCallback, I_CreateAssetCallback, I_ExportToQRCallback, I_FetchRemoteAssetDetailsCallback, I_GetImportsCallback
{
    private readonly List<string> m_told = [];
    private readonly HttpClient m_http;
    private RemoteAssetDetails m_details = new();

    public CloudServiceTests() => m_http = new HttpClient { BaseAddress = Server.Home };

    public override void Dispose()
    {
        m_http.Dispose();
        base.Dispose();
    }

    void I_LoginCallback.LoginResult(bool didLogin, int resultCode) => m_told.Add($"login {didLogin} {resultCode}");
    void I_CreateAssetCallback.RequestComplete(CreateAssetResult result) => m_told.Add(result.assetId ?? $"{result.result}");
    void I_ExportToQRCallback.ExportProgress(float progress) { }
    void I_ExportToQRCallback.QRCodeExportComplete(bool success, string assetId, string errorMessage) => m_told.Add($"exported {success} {errorMessage}");
    void I_FetchRemoteAssetDetailsCallback.FetchRemoteAssetDetailsComplete(RemoteAssetDetails details) => m_details = details;
    void I_GetImportsCallback.FetchImportsComplete(GetImportsResult result) => m_told.Add($"{result.result} {result.GetImportList().Count}");

    private World LogIn(string email)
    {
        World world = StartWithCloud();
        Ask(world, LoginRequestAccessCodeCloudRequest.CreateRequest, email);
        In(world, () => Assert.True(CloudManager.Instance.Login(email, Codes[email].ToLowerInvariant().Insert(4, " "), this)));
        Step(5);
        Assert.Equal(email, In(world, () => CloudManager.Instance.GetEmail()));
        m_told.Clear();
        return world;
    }

    private void Ask(World world, Func<string, I_LoginRequestAccessCodeCallback, I_CloudRequest> make, string email) =>
        Perform(world, () => make(email, new Deaf()));

    private void Perform(World world, Func<I_CloudRequest> make, int frames = 4)
    {
        In(world, () => Assert.True(CloudManager.Instance.PerformCloudRequest(make())));
        Step(frames);
    }

    private sealed class Deaf : I_LoginRequestAccessCodeCallback
    {
        public void RequestAccessCodeComplete(bool requestSuccess, bool isOnTerminal, int resultCode) => Assert.True(requestSuccess);
    }

    [Fact]
    public void A_thing_goes_from_its_maker_to_everybody_once_it_is_published()
    {
        World ann = LogIn("ann@brelun.example"), bob = StartWithCloud();
        Perform(ann, () => CreateRemoteAssetCloudRequest.CreateRequest("Größe 🐴", "\"quoted\"\n", this));
        string id = Assert.Single(m_told);
        Look(ann);
        Assert.Equal((RemoteAssetDetails.RemoteAssetCodeStatus.NOT_PUBLISHED, null), (m_details.status, m_details.data1));
        Look(bob);
        Assert.Equal(RemoteAssetDetails.RemoteAssetCodeStatus.INVALID, m_details.status);

        Perform(ann, () => ExportAssetCloudRequest.CreateRequest(id, 1, "data"u8.ToArray(), "preview"u8.ToArray(), this), frames: 20);
        Assert.Equal("exported True ", m_told[^1]);
        Look(bob);
        Assert.Equal((RemoteAssetDetails.RemoteAssetCodeStatus.OK, RemoteAssetDetails.RemoteAssetType.ROOM_SCENE, "Größe 🐴", "\"quoted\"\n", "ann"),
            (m_details.status, m_details.assetType, m_details.title, m_details.description, m_details.ownerName));
        WebTransfer preview = bob.Web.Get(this, m_details.data1!), data = bob.Web.Get(this, m_details.data2!);
        Step();
        Assert.Equal(("preview", "data"), (preview.Text, data.Text));
        Assert.StartsWith("attachment", data.Header("Content-Disposition"));

        void Look(World world) => Perform(world, () => FetchAssetDetailsCloudRequest.CreateRequest(id, 0, this));
    }

    [Fact]
    public void A_login_goes_on_by_itself_until_it_ends_and_no_code_lives_for_long()
    {
        World world = LogIn("ann@brelun.example");
        Clock.Ahead = TimeSpan.FromHours(2);
        Perform(world, () => GetImportsCloudRequest.CreateRequest(this), frames: 8);
        Assert.Equal(["SUCCESS 0"], m_told);
        Clock.Ahead = TimeSpan.FromDays(400);
        Perform(world, () => GetImportsCloudRequest.CreateRequest(this), frames: 8);
        Assert.Equal("UNAUTHORIZED 0", m_told[^1]);
        Assert.Equal("", world.Data.Secrets.Get("CloudRT"));
    }

    [Theory]
    [InlineData(0, 0, HttpStatusCode.OK)]
    [InlineData(0, 4.9, HttpStatusCode.OK)]
    [InlineData(0, 5.1, HttpStatusCode.BadRequest)]
    [InlineData(4, 0, HttpStatusCode.OK)]
    [InlineData(5, 0, HttpStatusCode.BadRequest)]
    public async Task A_code_lives_five_minutes_and_five_tries(int wrongTries, double minutes, HttpStatusCode expected)
    {
        await Post("/cloud/v1/login", new { email = "ann@brelun.example" });
        string code = Codes["ann@brelun.example"];
        Assert.Matches("^[A-Z0-9]{8}$", code);
        for (int i = 0; i < wrongTries; i++)
            Assert.Equal(HttpStatusCode.BadRequest, (await Post("/cloud/v1/verify", new { email = "ann@brelun.example", code = "WRONG" })).StatusCode);
        Clock.Ahead = TimeSpan.FromMinutes(minutes);
        Assert.Equal(expected, (await Post("/cloud/v1/verify", new { email = "ann@brelun.example", code })).StatusCode);
        Assert.Equal(HttpStatusCode.BadRequest, (await Post("/cloud/v1/verify", new { email = "ann@brelun.example", code })).StatusCode);
    }

    [Fact]
    public async Task A_stranger_on_another_machine_keeps_nobody_out()
    {
        await Post("/cloud/v1/login", new { email = "ann@brelun.example" });
        string code = Codes["ann@brelun.example"];
        using var stranger = new HttpClient(new SocketsHttpHandler { ConnectCallback = ConnectFromElsewhere }) { BaseAddress = Server.Home };
        for (int i = 0; i < 9; i++)
        {
            await stranger.PostAsJsonAsync("/cloud/v1/login", new { email = "ann@brelun.example" });
            await stranger.PostAsJsonAsync("/cloud/v1/verify", new { email = "ann@brelun.example", code = "WRONG" });
        }
        Assert.Equal(HttpStatusCode.BadRequest, (await stranger.PostAsJsonAsync("/cloud/v1/verify", new { email = "ann@brelun.example", code })).StatusCode);
        Assert.Equal(HttpStatusCode.OK, (await Post("/cloud/v1/login", new { email = "ann@brelun.example" })).StatusCode);
        Assert.Equal(HttpStatusCode.OK, (await Post("/cloud/v1/verify", new { email = "ann@brelun.example", code })).StatusCode);

        static async ValueTask<Stream> ConnectFromElsewhere(SocketsHttpConnectionContext context, CancellationToken cancel)
        {
            var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
            socket.Bind(new IPEndPoint(IPAddress.Parse("127.0.0.2"), 0));
            await socket.ConnectAsync(context.DnsEndPoint, cancel);
            return new NetworkStream(socket, ownsSocket: true);
        }
    }

    [Fact]
    public async Task A_class_that_mistypes_gets_in_and_who_guesses_does_not()
    {
        for (int i = 0; i < 30; i++)
        {
            await Post("/cloud/v1/login", new { email = $"{i}@brelun.example" });
            string[] codes = ["TYPO", "TYPO", Codes[$"{i}@brelun.example"]];
            foreach (string code in codes)
                Assert.Equal(code == "TYPO" ? HttpStatusCode.BadRequest : HttpStatusCode.OK, await Try(i, code));
        }
        await Post("/cloud/v1/login", new { email = "0@brelun.example" });
        for (int i = 30; i < 100; i++)
            await Try(i, "GUESS");
        Assert.Equal(HttpStatusCode.TooManyRequests, await Try(0, Codes["0@brelun.example"]));
        Clock.Ahead = TimeSpan.FromMinutes(5.1);
        await Post("/cloud/v1/login", new { email = "0@brelun.example" });
        Assert.Equal(HttpStatusCode.OK, await Try(0, Codes["0@brelun.example"]));

        async Task<HttpStatusCode> Try(int who, string code) => (await Post("/cloud/v1/verify", new { email = $"{who}@brelun.example", code })).StatusCode;
    }

    [Fact]
    public async Task Nobody_gets_in_with_a_forged_token_or_another_ones_name()
    {
        string ann = await TokenOf("ann@brelun.example"), bob = await TokenOf("bob@brelun.example");
        string uid = await MakeThing(ann);
        Assert.NotEmpty(uid);

        Assert.True((await AskGraphQL(bob, $$"""{user(uid:"{{SubjectOf(ann)}}"){imports{uid} } }"""))["errors"].Exists);
        Assert.True((await AskGraphQL(bob, $$"""mutation{publishAsset(user_uid:"{{SubjectOf(bob)}}",asset_uid:"{{uid}}",input:"""
            + $$"""{type:"0",version:"1.0",status:"PUBLISHED"}){uid} }"""))["errors"].Exists);
        Assert.Equal(HttpStatusCode.Forbidden, (await Get($"/cloud/v1/share?asset_uid={uid}&asset_type=prev", bob)).StatusCode);
        Assert.Equal(HttpStatusCode.Unauthorized, (await Get($"/cloud/v1/share?asset_uid={uid}&asset_type=prev", ann[..^2])).StatusCode);
        Assert.Equal(HttpStatusCode.Unauthorized, (await Get($"/cloud/v1/share?asset_uid={uid}&asset_type=prev", "")).StatusCode);

        string place = await (await Get($"/cloud/v1/share?asset_uid={uid}&asset_type=prev", ann)).Content.ReadAsStringAsync();
        Clock.Ahead = TimeSpan.FromMinutes(59);
        Assert.Equal(HttpStatusCode.OK, (await m_http.PutAsync(place, new ByteArrayContent([1]))).StatusCode);
        Assert.Equal(HttpStatusCode.Forbidden, (await m_http.PutAsync(place, new ByteArrayContent([2]))).StatusCode);
        place = await (await Get($"/cloud/v1/share?asset_uid={uid}&asset_type=dat", ann)).Content.ReadAsStringAsync();
        Clock.Ahead = TimeSpan.FromMinutes(121);
        Assert.Equal(HttpStatusCode.Forbidden, (await m_http.PutAsync(place, new ByteArrayContent([1]))).StatusCode);
    }

    [Fact]
    public async Task What_is_ready_is_published_by_its_maker_alone()
    {
        string ann = await TokenOf("ann@brelun.example"), bob = await TokenOf("bob@brelun.example"), uid = await MakeThing(ann);
        foreach (string kind in (string[])["prev", "dat"])
        {
            string place = await (await Get($"/cloud/v1/share?asset_uid={uid}&asset_type={kind}", ann)).Content.ReadAsStringAsync();
            Assert.Equal(HttpStatusCode.OK, (await m_http.PutAsync(place, new ByteArrayContent([1]))).StatusCode);
        }
        Assert.True((await Publish(bob))["errors"].Exists);
        Assert.False((await Publish(ann))["errors"].Exists);

        // Anybody may ask for its picture as often as they like.
        int painted = 0;
        Paint = record =>
        {
            Interlocked.Increment(ref painted);
            Thread.Sleep(50);
            return record;
        };
        HttpResponseMessage[] answers = await Task.WhenAll(Enumerable.Range(0, 20).Select(_ => m_http.GetAsync($"/share/asset/{uid}/picture.png")));
        foreach (HttpResponseMessage answer in answers)
            Assert.Equal([1], await answer.Content.ReadAsByteArrayAsync());
        Assert.Equal(1, painted);

        Task<Json> Publish(string who) => AskGraphQL(who, $$"""mutation{publishAsset(user_uid:"{{SubjectOf(who)}}",asset_uid:"{{uid}}",input:"""
            + """{type:"0",version:"1.0",status:"PUBLISHED"}){uid} }""");
    }

    [Fact]
    public async Task A_preview_that_would_fill_the_memory_of_each_view_is_refused()
    {
        string ann = await TokenOf("ann@brelun.example");
        string uid = await MakeThing(ann);
        foreach ((string kind, HttpStatusCode code) in new[] { ("prev", HttpStatusCode.RequestEntityTooLarge), ("dat", HttpStatusCode.OK) })
        {
            string place = await (await Get($"/cloud/v1/share?asset_uid={uid}&asset_type={kind}", ann)).Content.ReadAsStringAsync();
            Assert.Equal(code, (await m_http.PutAsync(place, new ByteArrayContent(new byte[2_000_000]))).StatusCode);
        }
    }

    [Fact]
    public async Task Files_are_what_their_name_says_and_never_a_page()
    {
        byte[] page = "<html><script>alert(1)</script>"u8.ToArray();
        string hash = Convert.ToHexString(SHA256.HashData(page));
        Assert.Equal(HttpStatusCode.NotFound, (await Get($"/files/{hash}.html")).StatusCode);
        Assert.Equal(HttpStatusCode.BadRequest, (await Put(hash.Replace(hash[0], hash[0] == 'A' ? 'B' : 'A') + ".html")).StatusCode);
        Assert.Equal(HttpStatusCode.BadRequest, (await Put("..%2F..%2Fkey")).StatusCode);
        Assert.Equal(HttpStatusCode.OK, (await Put($"{hash}.html")).StatusCode);
        HttpResponseMessage answer = await Get($"/files/{hash}.html");
        Assert.Equal(("application/octet-stream", "attachment"),
            (answer.Content.Headers.ContentType?.MediaType, answer.Content.Headers.ContentDisposition?.DispositionType));
        Assert.Equal(page, await answer.Content.ReadAsByteArrayAsync());

        using var part = new HttpRequestMessage(HttpMethod.Get, $"/files/{hash}.html") { Headers = { { "Range", "bytes=1-4" } } };
        HttpResponseMessage piece = await m_http.SendAsync(part);
        Assert.Equal((HttpStatusCode.PartialContent, "html"), (piece.StatusCode, await piece.Content.ReadAsStringAsync()));

        Task<HttpResponseMessage> Put(string name) => m_http.PutAsync($"/files/{name}", new ByteArrayContent(page));
    }

    [Fact]
    public async Task A_model_that_somebody_brought_is_described_like_those_of_the_library()
    {
        var writer = new GltfWriter();
        SceneObject box = World.CreateObject("Box");
        var renderer = box.Add<MeshRenderer>();
        (renderer.Mesh, renderer.Materials) = (Primitives.Box, [new Material(Shading.Lit, Colour.White)]);
        writer.Add(box);
        byte[] boastful = [.. "glTF--------"u8, 150, 0, 0, 0, .. "JSON"u8, .. Encoding.UTF8.GetBytes(
            """{"accessors":[{"count":2000000000}],"meshes":[{"primitives":[{"attributes":{"POSITION":0}},{"attributes":{"POSITION":0}}]}]}""".PadRight(150))];
        foreach ((byte[] file, int faces) in ((byte[], int)[])[(writer.ToBytes(), 12), (writer.ToArchive(), 12),
            ("glTF and nothing more behind it"u8.ToArray(), 0), (boastful, 0)])
        {
            string uid = Convert.ToHexString(SHA256.HashData(file));
            await m_http.PutAsync($"/files/{uid}.glb", new ByteArrayContent(file));
            Json model = await Read(await Get($"/models/v3/models/{uid}"));
            Assert.Equal((uid, file.Length, faces), (model["uid"].Text, model["archives"]["gltf"]["size"].Number, model["faceCount"].Number));
        }
    }

    [Fact]
    public async Task Who_asks_for_many_large_models_keeps_nobody_else_waiting()
    {
        using var isAnswered = new ManualResetEventSlim();
        int begun = 0;
        var counts = new ModelCounts(Open, Server.Data);
        Task[] many = [.. Enumerable.Range(0, 4).Select(i => Task.Run(() => Count($"large {i}", "stranger")))];
        Assert.True(SpinWait.SpinUntil(() => begun > 0, TimeSpan.FromSeconds(30)));
        // One of them may share the stranger's line by chance.
        await Task.WhenAny(Enumerable.Range(0, 5).Select(i => Task.Run(() => Count("small", $"machine {i}"))));
        Assert.Equal(1, begun);
        isAnswered.Set();
        await Task.WhenAll(many);
        Assert.Equal(4, begun);

        Task<ModelFacts> Count(string file, string machine) => counts.Of(file, machine, TestContext.Current.CancellationToken);

        Stream Open(string file)
        {
            if (file != "small")
            {
                Interlocked.Increment(ref begun);
                isAnswered.Wait(TimeSpan.FromSeconds(60));
            }
            return new MemoryStream();
        }
    }

    [Fact]
    public async Task Nobody_can_fill_the_disk_in_a_day()
    {
        byte[] file = [1, 2, 3];
        string address = $"/files/{Convert.ToHexString(SHA256.HashData(file))}.png";
        Server.Data.Execute($"insert into files values ('earlier.png', '127.0.0.1', {4L * 1024 * 1024 * 1024}, {Clock.GetUtcNow().ToUnixTimeSeconds()})");
        Assert.Equal(HttpStatusCode.TooManyRequests, (await m_http.PutAsync(address, new ByteArrayContent(file))).StatusCode);
        Clock.Ahead = TimeSpan.FromDays(1.1);
        Assert.Equal(HttpStatusCode.OK, (await m_http.PutAsync(address, new ByteArrayContent(file))).StatusCode);
    }

    [Fact]
    public async Task A_page_from_elsewhere_can_not_use_the_programs_own_service()
    {
        using var foreign = new HttpRequestMessage(HttpMethod.Get, "/links/r/pics/.json") { Headers = { Host = "evil.example" } };
        Assert.Equal(HttpStatusCode.Forbidden, (await m_http.SendAsync(foreign)).StatusCode);
        Assert.Equal(HttpStatusCode.OK, (await Get("/links/r/pics/.json")).StatusCode);
    }

    [Fact]
    public async Task The_first_login_to_the_library_sets_the_password_until_a_code_shows_whose_address_it_is()
    {
        Assert.Equal(HttpStatusCode.OK, (await LogInToLibrary("secret")).StatusCode);
        HttpResponseMessage wrong = await LogInToLibrary("guessed");
        Assert.Equal(HttpStatusCode.Unauthorized, wrong.StatusCode);
        Assert.Equal("Wrong e-mail or password", (await Read(wrong))["error_description"].Text);
        string token = (await Read(await LogInToLibrary("secret")))["access_token"].Text!;
        Assert.Equal("ann@brelun.example", (await Read(await Get("/library/v3/me", token)))["username"].Text);
        Assert.Equal(HttpStatusCode.Unauthorized, (await Get("/library/v3/me", await TokenOf("eve@brelun.example"))).StatusCode);
        for (int i = 0; i < 7; i++)
            await LogInToLibrary("guessed");
        Assert.Equal(HttpStatusCode.TooManyRequests, (await LogInToLibrary("secret")).StatusCode);
        Clock.Ahead = TimeSpan.FromMinutes(6);
        Assert.Equal(HttpStatusCode.OK, (await LogInToLibrary("secret")).StatusCode);
        // Somebody else may have come first.
        await TokenOf("ann@brelun.example");
        Assert.Equal(HttpStatusCode.OK, (await LogInToLibrary("mine")).StatusCode);
        Assert.Equal(HttpStatusCode.Unauthorized, (await LogInToLibrary("secret")).StatusCode);
        Assert.Equal(HttpStatusCode.OK, (await LogInToLibrary("mine")).StatusCode);

        Task<HttpResponseMessage> LogInToLibrary(string password) => m_http.PostAsync("/library/oauth2/token/?grant_type=password&client_id=C",
            new MultipartFormDataContent { { new StringContent("ann@brelun.example"), "username" }, { new StringContent(password), "password" } });
    }

    private Task<HttpResponseMessage> Post(string path, object body) => m_http.PostAsJsonAsync(path, body);

    private Task<HttpResponseMessage> Get(string path, string? token = null)
    {
        var request = new HttpRequestMessage(HttpMethod.Get, path);
        if (token is not null)
            request.Headers.TryAddWithoutValidation("Authorization", $"Bearer {token}");
        return m_http.SendAsync(request);
    }

    private async Task<Json> AskGraphQL(string token, string document)
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, "/cloud/v1/graphql") { Content = JsonContent.Create(new { query = document }) };
        request.Headers.Authorization = new("Bearer", token);
        return await Read(await m_http.SendAsync(request));
    }

    private async Task<string> MakeThing(string token)
    {
        string question = $$"""mutation{createAsset(user_uid:"{{SubjectOf(token)}}",input:{title:"YQ==",description:"YQ=="}){uid} }""";
        return (await AskGraphQL(token, question))["data"]["createAsset"]["uid"].Text!;
    }

    private async Task<string> TokenOf(string email)
    {
        await Post("/cloud/v1/login", new { email });
        return (await Read(await Post("/cloud/v1/verify", new { email, code = Codes[email] })))["AuthenticationResult"]["IdToken"].Text!;
    }

    private static string SubjectOf(string token) =>
        Json.Parse(Encoding.UTF8.GetString(System.Buffers.Text.Base64Url.DecodeFromChars(token.Split('.')[1])))["cognito:username"].Text!;

    private static async Task<Json> Read(HttpResponseMessage answer) => Json.Parse(await answer.Content.ReadAsStringAsync());

    [Fact]
    public async Task Nobody_is_flooded_with_codes()
    {
        for (int i = 0; i < 5; i++)
            Assert.Equal(HttpStatusCode.OK, await AskFor("ann@brelun.example"));
        string last = Codes["ann@brelun.example"];
        Assert.Equal(HttpStatusCode.TooManyRequests, await AskFor(" Ann@brelun.example"));
        Assert.Equal(last, Codes["ann@brelun.example"]);
        Assert.Equal(HttpStatusCode.OK, await AskFor("ben@brelun.example"));
        Clock.Ahead = TimeSpan.FromMinutes(6);
        Assert.Equal(HttpStatusCode.OK, await AskFor("ann@brelun.example"));

        async Task<HttpStatusCode> AskFor(string email) => (await m_http.PostAsJsonAsync("/cloud/v1/login", new { email })).StatusCode;
    }

    [Fact]
    public void The_services_have_a_message_of_the_day()
    {
        Script.Answer("GET /config", 200, """{"MOTD":"Welcome to the club"}""");
        World world = StartWithCloud();
        In(world, () => world.NotifyAll("OnServicesChanged"));
        Step(4);
        Assert.Equal("Welcome to the club", In(world, () => GameManager.Instance.GetRemoteConfig().GetMOTD()));
    }
}
