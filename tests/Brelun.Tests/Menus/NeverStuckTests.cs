using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Platform.Xr;

namespace Brelun.Tests.Menus;

/// <summary>What came before never takes away the menus of a person with mouse and keyboard.</summary>
public sealed class NeverStuckTests : RoomTest
{
    private const string k_pointAndPressF = """
        wait 0.3
        mouse /Stage/Horse
        wait 0.5
        keyboard F
        until 1 Connect
        """;

    /// <summary>The mouse has moved once, so that the head is where it belongs.</summary>
    private World StartAtDesk()
    {
        World world = Start();
        Drive(world, "mouse 640 200\nwait 0.2");
        return world;
    }

    [Theory]
    [InlineData("room Den\nwait 3\nroom offline\nwait 1\nuntil 5 /Stage/Horse\nwait 1")]
    [InlineData("mouseclick Mode\nmouseclick Create\nwait 0.3\nmouseclick New\nwait 0.4\nmouseclick \"Text label\"\nwait 1\n"
        + "room Den\nwait 3.5\nspawn Horse 0 0.95 1\nkeyboard Tab")]
    [InlineData("mouse /Stage/Horse\nwait 0.5\nkeyboard MouseLeft down\nwait 0.2\nmouse 700 300 0.3\nkeyboard F3\nwait 0.5\n"
        + "keyboard F3\nwait 0.5\nkeyboard MouseLeft up\nwait 1")]
    [InlineData("save one\nmouse /Stage/Horse\nwait 0.5\nkeyboard MouseLeft down\nwait 0.2\nmouse 700 300 0.3\nload one\nkeyboard MouseLeft up\nwait 0.5")]
    public void F_opens_the_menu_of_a_thing(string after)
    {
        World world = StartAtDesk();
        Drive(world, $"spawn Horse 0 0.95 1\n{k_pointAndPressF}\nkeyboard Escape\nwait 0.3");
        Drive(world, after);
        Drive(world, k_pointAndPressF);
        Assert.Single(world.FindAll<EditModeContextMenu>());
    }

    [Fact]
    public void Other_hands_neither_hide_the_menu_nor_bring_it_back()
    {
        World world = StartAtDesk();
        for (int i = 0; i < 2; i++)
        {
            Drive(world, "keyboard Tab\nwait 0.5");
            bool wasShown = IsShown();
            Drive(world, "keyboard F3\nwait 0.5");
            Assert.Equal(wasShown, IsShown());
        }

        bool IsShown() => In(world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingUI());
    }

    /// <summary>Whatever one does in place of answering, there is a way out of a room whose line is gone.</summary>
    [Theory]
    [InlineData("ride /Stage/Horse\nwait 1\nride off\nwait 1.5\nuntil 1 Offline\nmouseclick Reconnect", "Den")]
    [InlineData("ride /Stage/Horse\nwait 1\nkeyboard Escape\nwait 1.5\nuntil 1 Offline\nmouseclick Offline", "Offline_Room")]
    [InlineData("room Garden", "Garden")]
    [InlineData("room offline", "Offline_Room")]
    public void Nobody_is_locked_into_a_dead_room(string deeds, string room)
    {
        World world = StartAtDesk();
        Drive(world, "room Den\nwait 4\nspawn Horse 0 0.95 1\nwait 0.5");
        Relay.Cut(world.Room);
        Drive(world, $"until 1 Reconnect\n{deeds}\nwait 6");
        Assert.Equal(room, world.Room.RoomName);
        Assert.False(In(world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingModalDialog()));
    }

    /// <summary>Clicks still put things into the group, and nothing else says so.</summary>
    [Theory]
    [InlineData("Tab")]
    [InlineData("Escape")]
    public void Who_hides_the_panel_of_an_editor_reads_how_it_comes_back(string key)
    {
        World world = StartAtDesk();
        Drive(world, "mouseclick Mode\nmouseclick Create\nwait 0.3\nmouseclick New\nwait 0.4\nmouseclick Group\nuntil 2 \"Edit Group\"\nwait 0.3");
        Assert.DoesNotContain("Back to editing", Drive(world, "texts"));
        Drive(world, $"keyboard Tab\nuntil 1 \"Back to editing\"\nkeyboard {key}\nuntil 1 \"Edit Group\"");
    }

    [Theory]
    [InlineData("D1")]
    [InlineData("D2")]
    [InlineData("D3")]
    [InlineData("D0")]
    public void Tab_shows_and_hides_the_menu_whatever_points(string hands)
    {
        World world = StartAtDesk();
        Drive(world, $"keyboard {hands}\nwait 0.3\nkeyboard Tab\nwait 0.5");
        for (int i = 0; i < 3; i++)
        {
            bool wasShown = IsShown();
            Drive(world, "keyboard Tab\nwait 0.5");
            Assert.NotEqual(wasShown, IsShown());
        }

        bool IsShown() => In(world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingUI());
    }

    [Fact]
    public void A_view_that_is_held_still_is_left_by_its_switches()
    {
        World world = StartAtDesk();
        Drive(world, """
            mouseclick Mode
            mouseclick Create
            mouseclick Settings
            wait 0.3
            mouseclick "Steady horizon"
            mouseclick "Hold it still"
            wait 0.3
            keyboard MouseRight down
            mouse 440 205 0.5
            keyboard MouseRight up
            wait 0.3
            """);
        TrackedPoseDriver view = Assert.Single(world.FindAll<TrackedPoseDriver>(), driver => driver.PoseProvider is not null);
        Drive(world, "mouseclick \"Hold it still\"\nwait 0.3\nmouseclick \"Steady horizon\"\nwait 0.3");
        Assert.Null(view.PoseProvider);
    }

    /// <summary>Enter gives the first answer, Esc the other, and Esc leaves whatever else is open, the newest first.</summary>
    [Fact]
    public void Questions_menus_and_windows_are_answered_and_left_by_keys()
    {
        World world = Start(isFirstStart: true);
        Drive(world, "keyboard Escape\nwait 1\nkeyboard Tab\nwait 0.5\nuntil 1 Inventory");
        var answers = new List<string>();
        Ask("Yes", "No");
        Drive(world, "wait 0.5\nkeyboard Enter\nwait 0.3");
        Ask("Ok", "Ok");
        Drive(world, "wait 0.5\nkeyboard Escape\nwait 0.3");
        // A notice leaves the next question both of its buttons.
        Ask("Yes", "No");
        Drive(world, "wait 0.5\nmouseclick No\nwait 0.3");
        Assert.Equal(["left", "left", "right"], answers);

        Drive(world, "mouseclick Settings\nwait 0.3\nkeyboard Escape\nwait 0.3");
        Assert.False(In(world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingUI()));

        void Ask(string left, string right) => In(world, () => PlayerManager.Instance.GetLocalPlayer()!.ShowTwoButtonModalDialog(
            "Well?", "", left, right, UIManager.Instance.m_confirmIconPrefab, UIManager.Instance.m_cancelIconPrefab,
            () => answers.Add("left"), () => answers.Add("right")));
    }

    [Fact]
    public void A_click_beside_a_menu_closes_it_and_a_double_click_takes_nothing_behind_it()
    {
        World world = StartAtDesk();
        Drive(world, $"spawn Horse 0 0.95 1\n{k_pointAndPressF}\nmouseclick /Stage/Horse");
        Assert.Empty(world.FindAll<EditModeContextMenu>());
        Assert.False(IsHolding());
        Drive(world, $"{k_pointAndPressF}\nmouseclick Remove\nspawn Horse 0 0.95 1\nmouse /Stage/Horse\nkeyboard MouseLeft down\nwait 0.2");
        Assert.False(IsHolding());
        Drive(world, "keyboard MouseLeft up\nwait 0.5\nkeyboard MouseLeft down\nwait 0.5");
        Assert.True(IsHolding());

        bool IsHolding() => In(world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPart(BPNode.RightHand)!.IsHoldingThing);
    }

    [Fact]
    public void A_view_that_is_held_still_is_the_one_that_the_mouse_points_in_also_after_a_ride()
    {
        World world = StartAtDesk();
        In(world, () =>
        {
            GameCamera.Instance.SetUseCinematicCamera(true);
            GameCamera.Instance.FreezeCinematicCameraRotation(true);
        });
        Vector3 seen = In(world, () => GameCamera.main.Transform.Forward);
        Drive(world, "spawn Horse 0 0.95 1\nwait 0.3\nride /Stage/Horse\nwait 1.5\nride off\nwait 1.5\nkeyboard MouseRight down\n"
            + "mouse 300 400 0.3\nkeyboard MouseRight up\nmouse 640 360\nwait 0.5");
        Assert.True(Vector3.Distance(seen, In(world, () => GameCamera.main.Transform.Forward)) < 0.01f);
        Vector3 target = In(world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPartCursor(BPNode.RightHand)!.GetCursorPosition());
        Vector3 way = Vector3.Normalize(target - In(world, () => GameCamera.main.Transform.Position));
        Assert.True(Vector3.Distance(seen, way) < 0.02f, $"the hand points at {target}");
    }

    [Fact]
    public void Keys_type_no_more_once_their_field_is_gone()
    {
        World world = StartAtDesk();
        UIInputTextField field = In(world, () =>
        {
            SceneObject window = world.Instantiate(Ui.Window<UIWindow3D>("Form", 0, (_, ui) => ui.TextField("Name", () => { })));
            UIInputTextField made = window.GetBelow<UIInputTextField>()!;
            UIManager.Instance.ConnectKeyboardTo(made);
            return made;
        });
        Run(0.2f);
        Assert.NotNull(world.Text.Receiver);
        In(world, () => field.SceneObject.Destroy());
        Run(0.2f);
        Assert.Null(world.Text.Receiver);
    }

    [Fact]
    public void Who_looks_to_point_opens_menus_of_things_and_presses_widgets()
    {
        World world = StartAtDesk();
        Drive(world, "keyboard D0\nspawn Horse 0 0.95 1\nkeyboard Tab\nwait 0.5");
        Vector3 horse = In(world, () => world.FindObject("/Stage/Horse")!.GetBelow<Beacon>()!.Transform.Position);
        LookAt(horse);
        Run(0.5f);
        Drive(world, "keyboard F\nuntil 1 Remove");
        LookAt(In(world, () => world.FindAll<UIText3D>().First(text => text.GetTextString() == "Remove").Transform.Position));
        Run(0.5f);
        Drive(world, "keyboard MouseLeft 0.1\nwait 0.5");
        Assert.Null(world.FindObject("/Stage/Horse"));

        void LookAt(Vector3 target)
        {
            SimulatedRig rig = world.Xr.Rig;
            rig.Head = new Platform.Maths.Pose(rig.Head.Position, Platform.Maths.Rotation.LookRotation(target - rig.Head.Position));
        }
    }
}
