using Brelun.Content;
using Brelun.Content.Cloud;
using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Cloud.Script;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Menus;

public sealed class ImportWindowTests : CloudTest
{
    private readonly Host m_host = new();

    [Fact]
    public void A_picture_tells_its_size_and_can_be_pulled_out_twice()
    {
        (World world, ImportWindow window) = OpenWindow();
        Script.Answer("GET /files/a.png", new ScriptedAnswer(200, PictureFile.ToPng(6, 4, new byte[6 * 4 * 4])));
        ImportWindowImageContent picture = window.m_imageContent;
        Show(world, new BrelunImport { data = "/files/a.png", title = new string('x', 50), author = "REDDIT:" });
        Assert.False(picture.m_loadedContent.IsActive);
        Step(6);

        Assert.Equal("Image Import", window.m_windowTitleText.GetTextString());
        Assert.Equal(new string('x', 38) + '…', picture.m_titleText.GetTextString());
        Assert.Equal("6 x 4 - 0 MB", picture.m_fileSizeText.GetTextString());
        Assert.True(picture.m_redditLogo.IsActive && !picture.m_giphyLogo.IsActive);
        Assert.Equal("Box", picture.m_colliderPopupButton.m_myText!.GetTextString());
        Assert.True(picture.m_deployableButton.m_myModel!.SceneObject.IsActive);

        for (int i = 1; i <= 2; i++)
        {
            In(world, () =>
            {
                picture.DeploymentStarted(out Action<Vector3, Quaternion>? place);
                Assert.StartsWith("Where would you like", picture.m_hintText.GetTextString());
                place!(new Vector3(i, 1, 0), Quaternion.Identity);
                picture.DeploymentComplete(default, default);
            });
            Step(2);
            Assert.Equal(i, world.FindAll<ImageNetworkObject>().Count);
        }
    }

    [Fact]
    public void A_picture_can_be_pulled_out_before_it_has_come()
    {
        (World world, ImportWindow window) = OpenWindow();
        byte[] file = PictureFile.ToPng(6, 4, new byte[6 * 4 * 4]);
        Script.Answer("GET /files/a.png", new ScriptedAnswer(200, file), new ScriptedAnswer(200, file));
        Show(world, new BrelunImport { data = "/files/a.png" });
        ImportWindowImageContent picture = window.m_imageContent;
        Assert.True(picture.m_loadingRing.SceneObject.IsActive && picture.m_deployableButton.m_myModel!.SceneObject.IsActive);
        In(world, () =>
        {
            picture.DeploymentStarted(out Action<Vector3, Quaternion>? place);
            place!(default, default);
            picture.DeploymentComplete(default, default);
        });
        Run(0.5f);
        Assert.True(Assert.Single(world.FindAll<ImageNetworkObject>()).ModelIsReady);
    }

    [Fact]
    public void What_is_pulled_out_twice_stands_twice_and_upright_for_everybody()
    {
        (World world, ImportWindow window) = OpenWindow();
        World other = StartWithCloud();
        foreach (World peer in (World[])[world, other])
            EnterDen(peer);
        Run(3);
        byte[] file = PictureFile.ToPng(6, 4, new byte[6 * 4 * 4]);
        for (int i = 0; i < 3; i++)
            Script.Answer("GET /files/a.png", new ScriptedAnswer(200, file));
        Show(world, new BrelunImport { data = "/files/a.png" });
        Step(6);
        for (int i = 0; i < 2; i++)
            In(world, () =>
            {
                window.m_imageContent.DeploymentStarted(out Action<Vector3, Quaternion>? place);
                place!(default, default);
                window.m_imageContent.DeploymentComplete(default, default);
            });
        Run(1);
        List<ImageNetworkObject> seen = other.FindAll<ImageNetworkObject>();
        Assert.Equal(2, seen.Count);
        Assert.All(seen, picture =>
        {
            Assert.True(picture.ModelIsReady);
            PropertyTable shared = picture.Get<PropertyClass>()!.GetProperties(picture)!;
            Assert.Equal(("/files/a.png", 1), (shared["I_URL"], shared["I_CO"]));
            Assert.Equal(1, picture.Transform.Up.Y, 0.001f);
            Assert.Contains(picture.SceneObject.GetAllBelow<Platform.Physics.BoxCollider>(), box => !box.IsTrigger);
        });
    }

    [Fact]
    public void Windows_step_aside_while_something_is_pulled_out_and_come_back()
    {
        (World world, ImportWindow window) = OpenWindow();
        Script.Answer("GET /files/a.png", new ScriptedAnswer(200, PictureFile.ToPng(6, 4, new byte[6 * 4 * 4])));
        ShowBesideMenu(world);
        Step(6);
        Vector3 place = window.Transform.Position;
        ImportWindowImageContent picture = window.m_imageContent;
        SceneObject frame = picture.m_previewModel.SceneObject, home = frame.Parent!;
        In(world, () => picture.DeploymentStarted(out _));
        Step(2);
        Assert.Same(home, frame.Parent);
        frame.Transform.Position += new Vector3(0.5f, 0, 0);
        Step(2);
        Assert.True(window.Transform.Position.Y < -50);
        Assert.Equal(0.2f, picture.m_previewModel.Size.X * picture.m_previewModel.m_body.Transform.WorldScale.X, 0.001f);
        In(world, picture.DeploymentCancelled);
        Assert.Same(home, frame.Parent);
        Assert.Equal(place, window.Transform.Position);
    }

    [Fact]
    public void The_window_is_there_again_after_a_question()
    {
        (World world, ImportWindow window) = OpenWindow();
        ShowBesideMenu(world);
        In(world, () => OptionsMenuGenerator.Instance.QuitGame());
        Run(0.5f);
        Assert.False(window.SceneObject.IsActive);
        Drive(world, "click No\nwait 0.2");
        Assert.True(window.SceneObject.IsActive);
        Assert.Equal("A horse", window.m_imageContent.m_titleText.GetTextString());
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(800, 600)]
    public void Messages_lie_on_neither_of_the_two_windows(int width, int height)
    {
        (World world, ImportWindow window) = OpenWindow();
        using World.Visit visit = world.Enter();
        Drive(world, "mouse 640 200\nwait 0.1");
        (GameCamera.main.Aspect, GameCamera.main.Height) = ((float)width / height, height);
        Run(0.1f);
        ShowBesideMenu(world);
        Run(1);
        FloatingTextManager.Instance.Display("This kind of file can't be shown.<br>Pictures: PNG, JPEG, GIF.<br>Models: GLB and glTF, also in a zip.");
        MeshRenderer plate = Assert.Single(world.FindAll<FloatingText>()).m_ground;
        for (int i = 0; i < 5; i++)
        {
            Run(0.4f);
            Rect text = SeenAs(plate.Mesh!.Bounds, plate.Transform);
            Assert.True(text.Width > 0.1f && text.X > -GameCamera.main.HalfHeight * GameCamera.main.Aspect && text.Y > -GameCamera.main.HalfHeight);
            foreach (SceneObject other in (SceneObject[])[UIManager.Instance.GetMainMenu()!.SceneObject, window.SceneObject])
            {
                BoxCollider ground = UIWindowBody.GroundOf(other)!;
                Rect room = SeenAs(Bounds.FromSize(ground.Center, ground.Size), ground.Transform);
                Assert.True(text.MaxX < room.X || text.X > room.MaxX || text.MaxY < room.Y || text.Y > room.MaxY, $"{text} lies on {other.Name}, {room}");
            }
        }

        static Rect SeenAs(Bounds box, Transform frame)
        {
            (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(box, 1, frame);
            return new Rect(least.X, least.Y, most.X - least.X, most.Y - least.Y);
        }
    }

    /// <summary>Places of the thing across the picture.</summary>
    [Theory]
    [InlineData(0.5f)]
    [InlineData(0.6f)]
    [InlineData(0.75f)]
    [InlineData(0.95f)]
    public void The_window_steps_aside_for_what_was_put_down_but_stays_beside_the_menu(float place)
    {
        (World world, ImportWindow window) = OpenWindow();
        using World.Visit visit = world.Enter();
        Camera eye = GameCamera.main;
        ShowBesideMenu(world);
        Step(2);
        Vector3 home = eye.Transform.ToLocalPoint(window.Transform.Position);
        Vector3 thing = eye.Transform.ToWorldPoint(new Vector3((place * 2 - 1) * eye.HalfHeight * eye.Aspect, home.Y / home.Z, 1));
        window.StandBeside(new Bounds(thing, new Vector3(0.03f)));
        Step(2);

        Vector3 beside = eye.Transform.ToLocalPoint(window.Transform.Position);
        Assert.Equal(home.Z, beside.Z, 0.002f);
        Assert.InRange(beside.X, home.X - 0.001f, 1);
        Rect room = UIWindowBody.ShownRoomOf(window.SceneObject);
        float left = XAt(room.X), right = XAt(room.MaxX);
        Assert.InRange(right, 0, 1);
        Assert.True(left > place || right < place, $"{left} to {right} hides it");

        float XAt(float x) => eye.ToViewport(window.Transform.ToWorldPoint(new Vector3(x, 0, 0))).X;
    }

    [Theory]
    [InlineData("/files/a.webp", 200, "Error", "Invalid file format: webp")]
    [InlineData("/files/a.png", 404, "Error", "Image not found")]
    [InlineData("/files/a.png", 0, "Error", "Download failed<br>Server unreachable")]
    [InlineData("/files/a.png", 503, "Error", "Download failed, Code: 503")]
    [InlineData("/files/a.png", 200, "Error", "Empty image")]
    [InlineData("", 200, "Internal Error", "Corrupted import")]
    public void A_picture_that_does_not_come_says_why(string url, int code, string title, string description)
    {
        (World world, ImportWindow window) = OpenWindow();
        Script.Answer($"GET {url}", new ScriptedAnswer(code, []) { CutAfter = code == 0 ? 0 : null });
        Show(world, new BrelunImport { data = url });
        Step(6);
        Assert.True(window.m_errorPage.IsActive);
        Assert.Equal((title, description), (window.m_errorText.m_what.GetTextString(), window.m_errorText.m_details.GetTextString()));
    }

    [Fact]
    public void Of_two_pictures_only_the_last_one_is_waited_for()
    {
        (World world, ImportWindow window) = OpenWindow();
        Script.Answer("GET /files/a.png", 404);
        Script.Answer("GET /files/b.png", new ScriptedAnswer(200, PictureFile.ToPng(2, 2, new byte[16])));
        Show(world, new BrelunImport { data = "/files/a.png" });
        Show(world, new BrelunImport { data = "/files/b.png", title = "b" });
        Step(8);
        Assert.False(window.m_errorPage.IsActive);
        Assert.Equal("b", window.m_imageContent.m_titleText.GetTextString());
    }

    [Fact]
    public void Closing_the_window_asks_its_page_once_and_hides_it()
    {
        (World world, ImportWindow window) = OpenWindow();
        Show(world, new BrelunImport { type = BrelunImport.ImportType.FONT, data = "x" });
        Assert.Equal("Invalid import type", window.m_errorText.m_details.GetTextString());
        In(world, window.DismissButtonPressed);
        Assert.Equal(["attached", "close", "detached"], m_host.Heard);
        Assert.False(window.SceneObject.IsActive);
    }

    [Theory]
    [InlineData(52_428_800, 100_000, false)]
    [InlineData(53_477_376, 100_000, true)]
    [InlineData(52_428_800, 101_000, true)]
    public void Large_models_carry_a_warning(int bytes, int faces, bool isLarge)
    {
        (World world, ImportWindow window) = OpenWindow();
        ShowModel(world, $$$"""
            {"uid":"m1","name":"Horse","faceCount":{{{faces}}},"vertexCount":9,"isDownloadable":true,
             "archives":{"gltf":{"size":{{{bytes}}} } },"license":{"label":"CC","fullName":"CC Attribution","requirements":"Name the author."}}
            """);
        Assert.Equal(isLarge, window.m_sketchfabContent.m_warningsPopup.IsActive);
        Assert.Equal($"Polys: {faces / 1000}K", window.m_sketchfabContent.m_trianglesText.GetTextString());
        Assert.True(window.m_sketchfabContent.m_deployableButton.m_myModel!.SceneObject.IsActive);
    }

    [Fact]
    public void Restricted_models_are_shown_to_those_who_agree()
    {
        (World world, ImportWindow window) = OpenWindow();
        ShowModel(world, """
            {"uid":"m1","name":"Horse","faceCount":2000,"vertexCount":9,"isDownloadable":true,"isAgeRestricted":true,
             "archives":{"gltf":{"size":5}},"license":{"label":"CC","fullName":"CC Attribution"}}
            """);
        Assert.True(window.m_confirmPage.IsActive);
        In(world, window.CancelButtonPressed);
        Assert.Equal("Restricted content", window.m_errorText.m_what.GetTextString());
    }

    [Fact]
    public void The_model_library_wants_a_login()
    {
        (World world, ImportWindow window) = OpenWindow();
        In(world, () => SketchfabManager.Instance.Logout());
        Show(world, new BrelunImport { type = BrelunImport.ImportType.SKETCHFAB, data = "m1" });
        Assert.Equal("Login required", window.m_errorText.m_what.GetTextString());
        Assert.True(window.m_tooltipContainer.IsActive);
    }

    private (World World, ImportWindow Window) OpenWindow()
    {
        World world = StartWithCloud();
        In(world, () => m_host.Place = world.CreateObject("Place").Transform);
        return (world, world.Find<ImportWindow>(inactiveToo: true)!);
    }

    private static void ShowBesideMenu(World world) => In(world, () =>
    {
        MainMenuWindow menu = UIManager.Instance.GetMainMenu()!;
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
        menu.ShowMainMenuPage(menu.m_browsePage);
        UIManager.Instance.AttachImportWindowTo(menu.m_browsePage.m_searchPage, new BrelunImport { data = "/files/a.png", title = "A horse" });
    });

    private void Show(World world, BrelunImport import) => In(world, () => UIManager.Instance.AttachImportWindowTo(m_host, import));

    private void ShowModel(World world, string details)
    {
        Script.Answer("POST /library/oauth2/token/", 200, """{"access_token":"0123456789-0123456789-0123456789"}""");
        Script.Answer("GET /library/v3/me", 200, """{"username":"ann","displayName":"Ann"}""");
        In(world, () => SketchfabManager.Instance.Login("ann@brelun.example", "secret", m_host));
        Step(8);
        Script.Answer("GET /models/v3/models/m1", 200, details);
        Show(world, new BrelunImport { type = BrelunImport.ImportType.SKETCHFAB, data = "m1" });
        Step(8);
    }

    private sealed class Host : I_ImportWindowReceiver, I_SketchfabLoginCallback
    {
        public List<string> Heard { get; } = [];
        public Transform Place { private get; set; } = null!;

        public void OnImportWindowAttached(SceneObject theWindow) => Heard.Add("attached");
        public void OnImportWindowDetached() => Heard.Add("detached");

        public void OnImportWindowCloseRequest()
        {
            Heard.Add("close");
            UIManager.Instance.OrNull()?.DetachImportWindowFrom(this);
        }

        public Transform GetAttachmentTransform() => Place;
        public void LoginResult(bool didLogin, string errorMessage) => Assert.True(didLogin, errorMessage);
    }
}
