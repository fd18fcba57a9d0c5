using Brelun.UI;
using Brelun.Xr;

namespace Brelun.Tests.Menus;

public sealed class FirstStartTests : RoomTest
{
    [Fact]
    public void Who_wants_no_tutorial_is_not_asked_again()
    {
        World world = Start(isFirstStart: true);
        Assert.True(In(world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingModalDialog()));

        string answers = Drive(world, """
            click "Don't ask again"
            click No
            wait 0.5
            texts
            """);

        Assert.Contains("Welcome", answers);
        Assert.Contains("Inventory", answers);
        Assert.Equal(0, world.Data.Preferences.Get("GamePref_TUT", 1));
        Assert.True(IsMenuInView(world));
        Assert.Empty(world.FindAll<StartupPlacementWindow>());
    }

    [Fact]
    public void The_question_outlasts_a_scene_that_somebody_else_loads()
    {
        World a = StartOnline(), b = Start(room: s_den.roomId, isFirstStart: true);
        In(a, () => PersistenceManager.Instance.SaveToDisk("layouts/A/01", StageOf(a).SceneObject, null));
        In(a, () => StageOf(a).LoadStage("layouts/A/01"));
        Run(4);
        Assert.Contains("Welcome", Drive(b, "click No\nwait 0.5\ntexts"));
        Assert.True(IsMenuInView(b));
    }

    [Fact]
    public void The_scene_of_a_room_comes_back_behind_the_question()
    {
        World world = StartOnline();
        Spawn(world, Vector3.UnitX);
        In(world, () => KeptScenes.Instance.KeepForNextTime());
        Relay.Cut(world.Room);
        Asleep.Add(world);
        world.Data.Preferences.Set("GamePref_TUT", 1);
        world = Start(s_den.roomId, isFirstStart: true, world.Data);
        Run(4);
        Assert.Equal([1], ProbePlaces(world));
        Assert.True(In(world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingModalDialog()));
        Drive(world, "click No\nwait 3");
        Assert.Equal([1], ProbePlaces(world));
    }

    [Fact]
    public void The_menu_is_there_at_once_when_nothing_is_due()
    {
        World world = Start();
        Assert.True(IsMenuInView(world));
        Assert.Contains("Welcome", Drive(world, "texts"));
    }

    [Fact]
    public void The_tutorial_lets_go_of_the_user_without_its_clip_and_its_item()
    {
        World world = Start(isFirstStart: true);
        Log.Expect("Can't find file");

        string answers = Drive(world, """
            click Yes
            wait 0.2
            texts
            click Next
            wait 0.2
            texts
            click Next
            wait 0.2
            texts
            click Next
            wait 0.2
            texts
            """);

        Assert.Contains("Take and throw", answers);
        Assert.Contains("Change its size", answers);
        Assert.Contains("Remove a thing", answers);
        Assert.Contains("Mode", answers);
        Assert.Equal(1, world.Data.Preferences.Get("GamePref_TUT", 1));
    }

    [Fact]
    public void Esc_ends_the_tutorial_at_any_step()
    {
        World world = Start(isFirstStart: true);
        Log.Expect("Can't find file");
        string answers = Drive(world, "mouse 640 300\nwait 0.6\nkeyboard Enter\nwait 0.5\nkeyboard Escape\nwait 0.5\ntexts");
        Assert.Contains("Welcome", answers);
        Assert.DoesNotContain("Change its size", answers);
    }

    [Fact]
    public void Create_mode_has_a_tab_for_the_scene()
    {
        World world = Start();
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Assert.DoesNotContain("Scene", Drive(world, "texts").Split('\n'));
        Assert.Equal("Play", menu.m_modeButtonText.GetTextString());
        Assert.Equal((-0.05f, 0.05f), (menu.m_homeTabButton.Transform.LocalPosition.X, menu.m_settingsTabButton.Transform.LocalPosition.X));

        Drive(world, "click Mode\nclick Create\nclick Scene\nclick Walls\nwait 0.3\ntexts");
        Assert.Equal("Create", menu.m_modeButtonText.GetTextString());
        Assert.Equal((-0.075f, 0.075f), (menu.m_homeTabButton.Transform.LocalPosition.X, menu.m_settingsTabButton.Transform.LocalPosition.X));
        Assert.Same(menu.m_wallsPage, menu.m_pagesCentralWindow.GetCurrentActivePage());
    }

    [Fact]
    public void A_tab_comes_back_with_its_page_and_the_button_of_that()
    {
        World world = Start();
        Assert.DoesNotContain("Quit", Drive(world, "click Inventory\nclick Settings\nclick Quit\nclick Home\nwait 0.2\ntexts"));
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Assert.Same(menu.m_inventoryPage, menu.m_pagesCentralWindow.GetCurrentActivePage());
        Assert.Equal(["Inventory"], menu.m_homePanel.SceneObject.GetAllBelow<UIToggle3D>().Where(toggle => toggle.IsToggled()).Select(toggle => toggle.SceneObject.Name));
    }

    [Theory]
    [InlineData("New", false)]
    [InlineData("Inventory", true)]
    public void Pages_for_creating_close_when_play_begins(string page, bool stays)
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, $"click {page}\nwait 0.2");
        UIWindow3D pages = In(world, () => UIManager.Instance.GetMainMenu()!.m_pagesCentralWindow);
        I_UIPage shown = pages.GetCurrentActivePage()!;
        In(world, () => GameSettings.Instance.SetEnablePlayMode(true));
        Run(0.2f);
        Assert.Equal(stays, pages.GetCurrentActivePage() == shown);
        Assert.Equal(stays, Drive(world, "texts").Split('\n').Contains(page));
    }

    [Fact]
    public void A_page_for_creating_is_there_again_after_an_editor_that_played_for_a_while()
    {
        World world = Start();
        Drive(world, "click Mode\nclick Create\nclick New\nwait 0.2");
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        In(world, () => GameSettings.Instance.SetEnablePlaymodeOverride(true));
        Run(0.2f);
        In(world, () => GameSettings.Instance.SetEnablePlaymodeOverride(false));
        Run(0.2f);
        Assert.Same(menu.m_newPage, menu.m_pagesCentralWindow.GetCurrentActivePage());
        Assert.Equal(["New"], menu.m_homePanel.SceneObject.GetAllBelow<UIToggle3D>().Where(toggle => toggle.IsToggled()).Select(toggle => toggle.SceneObject.Name));
    }

    [Fact]
    public void The_switch_to_play_leads_from_the_scene_to_a_tab_that_stays()
    {
        World world = Start();
        Drive(world, "click Mode\nclick Create\nclick \"Quick mode switch\"\nclick Scene\nwait 0.2");
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        In(world, () => menu.m_modeSwitchToggleGroup.SetActiveToggleByIndex(0));
        Run(0.2f);
        Assert.True(In(world, () => GameSettings.Instance.GetPlayModeEnabled()));
        Assert.Equal((true, true, false), (menu.m_homePanel.IsActive(), menu.m_homeTabButton.IsToggled(), menu.m_scenePanel.IsActive()));
    }

    [Fact]
    public void The_menu_button_brings_a_menu_that_is_out_of_sight_and_hides_one_that_is_seen()
    {
        World world = Start();
        Drive(world, "head 0 1.6 0 170 0\npress right menu\nwait 0.5");
        Assert.True(IsMenuInView(world));
        Drive(world, "press right menu\nwait 0.3");
        Assert.False(In(world, () => UIManager.Instance.GetMainMenu()!.SceneObject.IsActiveInHierarchy));
        Drive(world, "press right menu\nwait 0.5");
        Assert.True(IsMenuInView(world));
    }

    [Fact]
    public void The_menu_ends_the_program()
    {
        World world = Start();
        Drive(world, "click Settings\nclick Quit\nwait 0.2\nclick \"Quit Brelun\"\nwait 0.1");
        Assert.True(world.IsEnding);
    }

    [Theory]
    [InlineData("0.10.0", "0.9.0", true)]
    [InlineData("0.9.0", "0.10.0", false)]
    [InlineData("1.0.0", "1.0.0", false)]
    [InlineData("2", "1.9.3", true)]
    [InlineData("v1.0.0", "0.9.0", true)]
    [InlineData("1.0.0-beta", "0.9.0", true)]
    [InlineData("1.0.0-beta", "1.0.0", false)]
    [InlineData("1", "1.0.0", false)]
    [InlineData("soon", "1.0.0", false)]
    [InlineData(null, "1.0.0", false)]
    public void Versions_are_compared_number_by_number(string? latest, string own, bool isNewer) =>
        Assert.Equal(isNewer, MainMenuWelcomePage.IsNewer(latest, own));

    private static bool IsMenuInView(World world) => In(world, () =>
    {
        MainMenuWindow menu = UIManager.Instance.GetMainMenu()!;
        return menu.SceneObject.IsActiveInHierarchy && GameUtils.IsInCameraView(menu.Transform.Position, GameCamera.main, 0);
    });
}
