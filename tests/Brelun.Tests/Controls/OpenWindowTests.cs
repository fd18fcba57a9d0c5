using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Controls;

/// <summary>What is open on a desk hides no toys, and goes only when its user wants it to.</summary>
public sealed class OpenWindowTests : ArrivingTest
{
    [Theory]
    [MemberData(nameof(EveryShapeWindowTests.Shapes), MemberType = typeof(EveryShapeWindowTests))]
    public void The_window_of_something_found_hides_no_toy(int width, int height)
    {
        World me = StartBeforeToys(width, height);
        Drive(me, Find("Pictures", "Image") + $"mouseclick \"{CardOf("Image")}\"\nwait 1");

        In(me, () => AssertHidesNoToy(me.Find<ImportWindow>()!.SceneObject));
    }

    [Theory]
    [MemberData(nameof(EveryShapeWindowTests.Shapes), MemberType = typeof(EveryShapeWindowTests))]
    public void The_menu_hides_no_toy(int width, int height)
    {
        World me = StartBeforeToys(width, height);
        In(me, () => AssertHidesNoToy(UIManager.Instance.GetMainMenu()!.SceneObject));
        Drive(me, "mouseclick Discover\nwait 0.5");
        In(me, () => AssertHidesNoToy(UIManager.Instance.GetMainMenu()!.SceneObject));
    }

    /// <summary>Whoever presses from habit hits the same button as before.</summary>
    [Fact]
    public void After_an_editor_the_menu_is_where_it_stood()
    {
        World me = StartBeforeToys(1280, 720);
        In(me, () => GameSettings.Instance.SetEnablePlayMode(false));
        Transform menu = In(me, () => UIManager.Instance.GetMainMenu()!.Transform);
        Vector3 usual = menu.Position, moved = usual + new Vector3(0.02f, -0.03f, 0.01f);
        foreach (Vector3 place in (Vector3[])[usual, moved])
        {
            In(me, () => PlayerManager.Instance.GetLocalPlayer()!.MoveUI(new Pose(place, menu.Rotation)));
            foreach (string editor in (string[])["Edit Model", "Edit Physics"])
            {
                Drive(me, $"mouse /Stage/VoxelVolume\nwait 0.5\nkeyboard F\nwait 0.6\nmouseclick \"{editor}\"\nwait 1.5\n"
                    + "keyboard F1\nwait 0.3\nkeyboard F1\nwait 0.3\nkeyboard Escape\nwait 1.5");
                Assert.Equal(0, Vector3.Distance(place, menu.Position), 0.0005f);
                Assert.True(menu.SceneObject.IsActive);
            }
        }
    }

    /// <summary>Where it was copied it has no room, and the nearest is beyond others.</summary>
    [Fact]
    public void A_pasted_placement_pushes_nothing()
    {
        World me = StartBeforeToys(1280, 720);
        In(me, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(me, "mouse 830 470\nwait 0.5\nkeyboard F\nwait 1\nmouseclick Placement\nwait 0.8\nmouseclick Copy\nwait 1\nkeyboard Escape\nwait 1.5");
        Drive(me, "mouse /Stage/Horse\nwait 0.5\nkeyboard F\nwait 1\nmouseclick Placement\nwait 0.8\nmouse Paste\nwait 0.5");
        Transform horse = me.Find<HorseCharacterController>()!.Transform;
        (Transform Thing, Vector3 Place)[] before = [.. In(me, StageOf(me).GetChildren).Select(thing => (thing.Transform, thing.Transform.Position))];
        Drive(me, "mouseclick Paste\nwait 0.5");
        Assert.All(before, thing => Assert.True(thing.Thing == horse == Vector3.Distance(thing.Place, thing.Thing.Position) > 0.02f,
            $"{thing.Thing.SceneObject.Name} came from {thing.Place} to {thing.Thing.Position}"));
    }

    /// <summary>Whoever presses once more would lock or remove the thing.</summary>
    [Fact]
    public void The_menu_of_what_is_carried_over_a_window_opens_beside_the_mouse()
    {
        World me = StartBeforeToys(1280, 720);
        In(me, () => GameSettings.Instance.SetEnablePlayMode(false));
        foreach (string place in (string[])["450 300", "300 200"])
        {
            Drive(me, $"mouse /Stage/VoxelVolume\nwait 0.5\nmouseclick /Stage/VoxelVolume\nwait 0.5\nmouse {place} 0.3\nwait 0.5\nkeyboard F\nwait 1");
            EditModeContextMenu menu = Assert.Single(me.FindAll<EditModeContextMenu>());
            Assert.False(In(me, () => Aim.Find(me, me.Desk.Position).Hit.OrNull()?.IsBelow(menu.SceneObject) == true));
            Drive(me, "keyboard Escape\nwait 1");
        }
    }

    [Fact]
    public void A_question_that_comes_up_while_somebody_writes_takes_none_of_the_keys_for_an_answer()
    {
        World me = StartBeforeToys(1280, 720);
        var answers = new List<string>();
        In(me, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(me, "mouseclick New\nwait 0.5\nmouseclick \"Text label\"\nwait 1\nkeyboard G\nkeyboard O");
        In(me, () => PlayerManager.Instance.GetLocalPlayer()!.ShowTwoButtonModalDialog(
            "Disconnected", "", "Reconnect", "Offline", null, null, () => answers.Add("Reconnect"), () => answers.Add("Offline")));
        Drive(me, "wait 0.5\nkeyboard O\nwait 0.4\nkeyboard D\nwait 0.6\nkeyboard Escape\nwait 0.3");
        Assert.Empty(answers);
        Drive(me, "keyboard Escape\nwait 0.3");
        Assert.Equal(["Offline"], answers);
    }

    [Theory]
    [InlineData(800, 600)]
    [InlineData(600, 1000)]
    public void Where_there_is_no_room_for_both_the_menu_gives_way_to_what_was_found(int width, int height)
    {
        World me = StartBeforeToys(width, height);
        Drive(me, Find("Pictures", "Image") + $"mouseclick \"{CardOf("Image")}\"\nwait 1");
        MainMenuWindow menu = In(me, () => UIManager.Instance.GetMainMenu()!);
        ImportWindow window = me.Find<ImportWindow>()!;
        Assert.True(window.SceneObject.IsActive && !menu.SceneObject.IsActive);

        Drive(me, Lines("mouse \"/UI container/Import window/Picture/Hollow/Model\"", "wait 0.3", "keyboard MouseLeft down", "wait 0.3",
            "mouse 640 420 0.6", "wait 0.3"));
        Assert.True(window.Transform.Position.Y < -50);
        Drive(me, "keyboard MouseLeft up\nwait 1");
        Assert.Single(me.FindAll<ImageNetworkObject>());
        Assert.True(menu.SceneObject.IsActive && !window.SceneObject.IsActive);
        Assert.Same(menu.m_browsePage, menu.m_pagesCentralWindow.GetCurrentActivePage());
        Assert.NotEmpty(menu.m_browsePage.m_searchPage.m_gridDisplay.GetGridItems());

        Drive(me, $"mouseclick \"{CardOf("Image")}\"\nwait 1\nkeyboard Tab\nwait 0.3");
        Assert.True(menu.SceneObject.IsActive && !window.SceneObject.IsActive);
    }

    [Fact]
    public void The_mouse_passes_over_other_windows_on_its_way_to_the_menu_of_a_thing()
    {
        World me = StartBeforeToys(1900, 560);
        Drive(me, "mouse /Stage/Horse\nwait 0.6\nkeyboard F\nwait 0.6");
        Assert.NotNull(me.Find<EditModeContextMenu>());
        Drive(me, "mouse 100 200 0.3\nwait 0.5");
        Assert.NotNull(me.Find<EditModeContextMenu>());
        Drive(me, "mouseclick 100 700\nwait 0.5");
        Assert.Null(me.Find<EditModeContextMenu>());
    }

    [Fact]
    public void A_click_of_the_right_button_on_a_thing_opens_its_menu_while_somebody_types()
    {
        World me = StartBeforeToys(1280, 720);
        Drive(me, Lines("mouseclick Import", "mouseclick \"Enter a code\"", "mouseclick BRL:A:...", "keyboard MouseRight 0.1"));
        Assert.NotNull(me.Text.Receiver);
        Drive(me, "mouse /Stage/Horse\nwait 0.5\nkeyboard MouseRight 0.1\nwait 0.8");
        Assert.Null(me.Text.Receiver);
        Assert.NotNull(me.Find<EditModeContextMenu>());
    }

    [Theory]
    [InlineData("mouseclick New\nwait 0.5\nmouseclick \"Text label\"\nwait 1\ntype \"Go\"\nwait 0.3")]
    [InlineData("mouse /Stage/VoxelVolume\nwait 0.5\nkeyboard F\nwait 0.6\nmouseclick \"Edit Physics\"\nwait 1.5")]
    public void Who_edits_a_text_or_physics_gets_the_menus_of_other_things_and_is_done_when_driving_one(string edit)
    {
        World me = StartBeforeToys(1280, 720);
        In(me, () => GameSettings.Instance.SetEnablePlayMode(false));
        const string menu = "mouse /Stage/Horse\nwait 0.5\nkeyboard MouseRight 0.1\nuntil 1 Lock\nwait 0.3\n";
        Drive(me, $"{edit}\n{menu}mouseclick Remove\nwait 0.5");
        Assert.Null(In(me, () => me.FindObject("/Stage/Horse")));
        Drive(me, "keyboard LeftControl down\nkeyboard Z\nkeyboard LeftControl up\nwait 1");
        Assert.NotNull(In(me, () => me.FindObject("/Stage/Horse")));
        Assert.True(In(me, static () => MainMenuManager.Instance.IsEditing));
        Drive(me, $"{menu}mouseclick Connect\nwait 2");
        Assert.False(In(me, static () => MainMenuManager.Instance.IsEditing));
        Assert.True(In(me, () => PlayerManager.Instance.GetLocalPlayer()!.m_inputPlug!.IsConnected()));
    }

    /// <summary>Whoever presses twice closes nothing, and reads afterwards where the thing went.</summary>
    [Fact]
    public void The_menu_of_a_thing_opens_near_it_and_its_pages_stay_under_the_mouse()
    {
        World me = StartBeforeToys(1280, 720);
        Drive(me, "mouseclick Discover\nwait 0.8\nmouse /Stage/Horse\nwait 0.5\nkeyboard F\nwait 0.8");
        SceneObject menu = me.Find<EditModeContextMenu>()!.SceneObject;
        In(me, () => AssertIsNearItsThing(menu));
        foreach (string button in (string[])["Save", "A"])
        {
            Drive(me, $"mouseclick {button}\nwait 0.8");
            Assert.True(In(me, () => Aim.Find(me, me.Desk.Position).Hit?.IsBelow(menu)));
        }
        Drive(me, "mouseclick \"04 Empty\"\nwait 0.5");
        In(me, () =>
        {
            FloatingText message = Assert.Single(me.FindAll<FloatingText>());
            Rect area = WindowsInView.AreaSeenFrom(GameUtils.EyePose, message.m_ground.Mesh!.Bounds, message.m_ground.Transform);
            Assert.Equal(area.Surface, area.SharedWith(WindowsInView.Picture), 1e-5f);
            Assert.All(WindowsInView.FindAreas(WindowsInView.FindBodies(me)), window => Assert.Equal(0, area.SharedWith(window), 1e-5f));
        });
    }

    /// <summary>At the other side of the picture it would seem to belong to the toys there.</summary>
    [Fact]
    public void Where_words_and_pictures_leave_no_room_the_menu_of_a_thing_rather_hides_them()
    {
        World me = StartBeforeToys(1280, 720);
        string picture = Path.GetTempFileName();
        File.WriteAllBytes(picture, PictureFile.ToPng(14, 10, [.. Enumerable.Repeat((byte)200, 560)]));
        Drive(me, Lines("mouseclick New", "mouseclick \"Text label\"", "type \"Hello Oma\"", "keyboard Escape", "keyboard Escape")
            + $"drop {picture} 1000 120\nwait 3\nkeyboard Tab\nwait 1\nmouse 830 470\nwait 0.4\ndrag 1200 480 0.6\nwait 1\nkeyboard F\nwait 1");
        File.Delete(picture);
        In(me, () => AssertIsNearItsThing(me.Find<EditModeContextMenu>()!.SceneObject));
    }

    private static void AssertIsNearItsThing(SceneObject menu)
    {
        Rect ring = WindowsInView.AreaOf(menu), thing = WindowsInView.AreaSeenFrom(GameUtils.EyePose, ((I_BesideThing)menu.Get<EditModeContextMenu>()!).Thing!);
        Assert.True(ring.GrownBy(ring.Width / 3).Touches(thing), $"{ring} is far from {thing}");
    }

    /// <summary>Beside the owl the hand finds the airplane, too.</summary>
    [Fact]
    public void While_a_menu_is_open_its_key_closes_it_though_another_thing_is_near()
    {
        World me = StartBeforeToys(1280, 720);
        Drive(me, "mouse 850 470\nwait 0.7\nkeyboard MouseRight 0.1\nwait 1.2");
        Assert.NotNull(me.Find<EditModeContextMenu>());
        Drive(me, "keyboard F\nwait 0.8");
        Assert.Null(me.Find<EditModeContextMenu>());
    }

    [Fact]
    public void What_one_types_over_the_window_that_publishes_is_the_title()
    {
        World me = StartBeforeToys(1280, 720);
        Drive(me, "mouse 820 470\nwait 0.7\nkeyboard F\nwait 0.8\nmouseclick Publish\nwait 1\nmouse Description\nwait 0.5\nkeyboard O\nwait 0.2\ntype wl\nwait 0.2");
        Assert.EndsWith("wl", me.Find<AssetExportWindow>()!.m_titleInput.GetTextString());
    }

    [Fact]
    public void What_comes_back_to_a_full_table_is_seen_whole()
    {
        const float radius = 0.028f;
        World me = StartBeforeToys(1280, 720);
        In(me, () => GameSettings.Instance.SetEnablePlayMode(true));
        Drive(me, "spawn SoccerBall 0 0.3 1.1\nwait 2.5\nmouseclick \"Bring back\"\nwait 1.5");
        In(me, () =>
        {
            SceneObject ball = me.FindObject("/Stage/SoccerBall")!;
            for (int angle = 0; angle < 360; angle += 45)
                Assert.True(SightLine.IsClear(me, GameUtils.EyePose.Position, ball.Transform.Position + radius * GameUtils.EyePose.Rotation.Rotate(
                    Rotation.FromEuler(0, 0, angle).Rotate(Vector3.UnitX)), part => !part.SceneObject.IsBelow(ball)), $"hidden at {angle} degrees");
        });
    }

    [Fact]
    public void Who_types_a_code_goes_on_when_somebody_clears_the_scene()
    {
        (World me, World friend) = StartTogether();
        Welcome(friend);
        Drive(friend, Lines("mouse 640 300", "mouseclick Import", "mouseclick \"Enter a code\"", "mouseclick BRL:A:...", "type BRL:A:ow"));
        Drive(me, "clear\nwait 1");
        Drive(friend, "type l\nwait 0.3");
        Assert.Equal("BRL:A:owl", friend.Find<MainMenuScanQRPage>()?.MainField.GetTextString());
    }

    private static void AssertHidesNoToy(SceneObject window)
    {
        Assert.True(window.IsActive);
        Camera eye = GameCamera.main;
        BoxCollider body = UIWindowBody.GroundOf(window)!;
        for (float x = -0.5f; x <= 0.5f; x += 0.02f)
            for (float y = -0.5f; y <= 0.5f; y += 0.02f)
            {
                Vector3 point = body.Transform.ToWorldPoint(new Vector3(x * body.Size.X, y * body.Size.Y, 0));
                Assert.True(GameUtils.IsInCameraView(point, eye, 0), $"{eye.ToViewport(point)}");
                var sight = new Ray(eye.Transform.Position, Vector3.Normalize(point - eye.Transform.Position));
                NetworkObject? hidden = window.World.Physics.Raycast(sight, 3, out RayHit hit, Layers.k_solid, triggers: false)
                    ? hit.SceneObject.GetAbove<NetworkObject>() : null;
                Assert.True(hidden is null or Stage or { IsPartOfPerson: true }, $"it hides {hidden?.SceneObject.Name} at {x}, {y}");
            }
    }

    private World StartBeforeToys(int width, int height)
    {
        (World me, _) = StartTogether();
        In(me, () => LoadFirstScene(me));
        Drive(me, "mouse 640 300\nwait 1");
        In(me, () => (GameCamera.main.Aspect, GameCamera.main.Height) = ((float)width / height, height));
        Run(0.2f);
        // It opened before the head was where it is.
        In(me, () => MainMenuManager.Instance.BringWindowAlong());
        return me;
    }
}
