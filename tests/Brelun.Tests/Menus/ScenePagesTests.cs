using Brelun.Menus;
using Brelun.Physics;
using Brelun.UI;
using Platform.Graphics;

namespace Brelun.Tests.Menus;

public sealed class ScenePagesTests : RoomTest
{
    [Fact]
    public void A_scene_is_saved_cleared_and_loaded_by_the_menu()
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Assert.Contains("Can't save an empty Scene", Drive(world, "click Scene\nclick \"Save scene\"\nclick Save\nwait 0.1\ntexts"));

        Spawn(world, new Vector3(0.5f, 1, 1));
        Assert.Contains("Saved to A - 01, today", Drive(world, """
            click Save
            wait 0.3
            click "01 Empty"
            wait 0.3
            texts
            """));

        In(world, () => StageOf(world).SetBoundarySize(new Vector3(4, 3, 4)));
        string afterwards = Drive(world, "click \"Clear scene\"\nclick Clear\nwait 0.3\ntexts");
        Assert.Contains("Scene cleared", afterwards);
        Assert.Contains("Go on with your scene", afterwards);
        Assert.Contains("The table is empty", afterwards);
        Assert.Equal(0, In(world, () => StageOf(world).GetItemCount()));
        Assert.Equal(new Vector3(16, 5, 16), In(world, () => StageOf(world).GetBoundarySize()));

        Drive(world, """
            click Home
            click Inventory
            click Scenes
            wait 0.3
            click 01
            wait 0.3
            click Yes
            wait 0.2
            """);
        Assert.DoesNotContain("Scene cleared", Drive(world, "texts"));
        Assert.DoesNotContain("The table is empty", Drive(world, "wait 1\nclick Home\nwait 0.2\ntexts"));
        Assert.Equal(new Vector3(0.5f, 1, 1), Assert.Single(world.FindAll<Probe>()).Transform.LocalPosition);
    }

    [Fact]
    public void The_menu_says_what_stands_in_the_room()
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        string texts = Drive(world, """
            spawn Glider 0 1 1
            spawn SoccerCar -0.3 1 1
            spawn SoccerCar 0.3 1 1
            click Scene
            click "Room items"
            wait 0.2
            texts
            """);
        Assert.Contains("2 x Soccer car", texts);
        Assert.Contains("Glider", texts);
    }

    [Fact]
    public void Things_are_counted_while_others_clear_the_scene()
    {
        World reader = StartOnline(), other = StartOnline();
        In(reader, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(reader, "spawn SoccerCar 0 1 1\nclick Scene\nclick \"Room items\"\nuntil 2 \"Items on stage: 1\"");
        In(other, () => NetManager.Instance.RequestBecomeMaster());
        Run(1);
        Drive(other, "clear");
        Drive(reader, "until 2 \"Items on stage: 0\"");
    }

    [Fact]
    public void The_page_that_saves_shows_all_that_will_be_saved()
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, "spawn SoccerCar -0.3 1 1\nclick Scene\nclick \"Save scene\"\nwait 0.2");
        int one = CountShown();
        Drive(world, "spawn SoccerCar 0.3 1 1\nwait 0.7");
        Assert.Equal((2 * one, true), (CountShown(), one > 0));
        Drive(world, "clear\nuntil 2 \"Nothing was placed yet.\"");

        int CountShown() => In(world, () => UIManager.Instance.GetMainMenu()!.m_saveScenePage.SceneObject.GetBelow<UICase>()!.Thing!.GetAllBelow<MeshRenderer>().Count());
    }

    [Theory]
    [InlineData("0 1.6 0", false)]
    [InlineData("-2 1.6 -1.5", true)]
    public void The_middle_of_the_scene_comes_closer_only_from_afar(string head, bool comes)
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, $"head {head}\nwait 0.1");
        In(world, () => MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true));
        Drive(world, $"wait 0.5\nclick Scene\nclick \"Room centre\"\nwait 0.3\nclick \"Move closer\"\nwait 0.3");
        Assert.Equal(comes, StageOf(world).Transform.Position != Vector3.Zero);
    }

    [Fact]
    public void Only_the_master_changes_the_room_and_looking_at_its_walls_changes_nothing()
    {
        World master = StartOnline(), guest = StartOnline();
        In(master, () => StageOf(master).SetBoundarySize(new Vector3(7.3f, 3.1f, 7)));
        foreach (World world in (World[])[master, guest])
        {
            In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
            Drive(world, "click Scene\nclick Walls\nwait 0.5");
        }
        Assert.Equal((true, false), (IsAllowed(master), IsAllowed(guest)));
        Assert.Equal(new Vector3(7.3f, 3.1f, 7), In(guest, () => StageOf(guest).GetBoundarySize()));

        Drive(guest, "click \"Become master\"\nwait 0.5");
        Assert.Equal((false, true), (IsAllowed(master), IsAllowed(guest)));
        Drive(guest, "click \"Walls around the scene\"\nwait 0.3");
        Assert.Equal(-1, In(master, () => StageOf(master).GetBoundarySize().X));

        Drive(guest, "click Physics\nclick Mega\nwait 0.3");
        Assert.Equal(3, In(master, () => PhysicsManager.Instance.GetCurrentQualityLevel()));
        Drive(master, "click Physics\nwait 0.2");
        Assert.Equal(3, In(master, () => UIManager.Instance.GetMainMenu()!.m_physicsPage.m_qualityToggleGroup.GetActiveToggleIndex()));
    }

    [Fact]
    public void A_double_click_on_become_master_clears_nothing()
    {
        World master = StartOnline(), guest = StartOnline();
        Spawn(master);
        In(guest, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(guest, "click Scene\nclick \"Clear scene\"\nmouse 640 300\nwait 0.6\nmouseclick \"Become master\"\nkeyboard MouseLeft 0.1\nwait 1");
        Assert.True(guest.Room.IsMaster);
        Assert.Single(master.FindAll<Probe>());
    }

    [Fact]
    public void One_side_of_the_room_changes_alone()
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        In(world, () => StageOf(world).SetBoundarySize(new Vector3(7, 3, 9)));
        Drive(world, "click Scene\nclick Walls\nwait 0.5");
        In(world, () => UIManager.Instance.GetMainMenu()!.m_wallsPage.m_heightSlider.IncreaseValue());
        Run(0.2f);
        Vector3 size = StageOf(world).GetBoundarySize();
        Assert.True(size is { X: 7, Y: > 3 and < 5, Z: 9 }, $"{size}");
    }

    private static bool IsAllowed(World world) =>
        In(world, () => UIManager.Instance.GetMainMenu()!.m_wallsPage.m_allowedToOperateContent.IsActive);
}
