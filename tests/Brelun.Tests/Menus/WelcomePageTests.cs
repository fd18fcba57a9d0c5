using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Platform.Maths;

namespace Brelun.Tests.Menus;

public sealed class WelcomePageTests : HandTest
{
    [Fact]
    public void One_press_leads_into_the_car_and_the_menu_is_back_after_the_ride()
    {
        World world = Start();
        Drive(world, "click \"Drive the car\"\nwait 1");
        Assert.StartsWith("FlyingCar", In(world, () => GameManager.Instance.m_localConnectedToy!.Name));
        Assert.False(IsMenuShown(world));
        Drive(world, "ride off\nwait 1.5");
        Assert.True(IsMenuShown(world));
        Assert.Single(In(world, Toys));

        Drive(world, "press right menu\nwait 0.2\nride /Stage/FlyingCar\nwait 1\nride off\nwait 1.5");
        Assert.False(IsMenuShown(world));
    }

    [Fact]
    public void The_ball_lies_ready_with_a_hint_until_it_is_taken()
    {
        World world = Start();
        Drive(world, "click \"Throw the ball\"\nwait 0.5");
        Assert.Contains("Hold it, swing, let go", Drive(world, "texts"));
        Assert.False(IsMenuShown(world));
        SceneObject ball = In(world, () => Assert.Single(Toys()));
        Grab(world, ball.Get<Interactible>()!);
        Assert.DoesNotContain("Hold it, swing, let go", Drive(world, "texts"));
        world.Xr.Rig.Right.PullTrigger(0);
        Run(3.2f);
        Assert.True(IsMenuShown(world));
    }

    [Fact]
    public void Who_opens_the_menu_instead_of_throwing_reads_no_more_of_the_ball()
    {
        World world = Start();
        Drive(world, "click \"Throw the ball\"\nwait 0.5");
        In(world, () => MainMenuManager.Instance.MenuButtonPressed(BPNode.RightHand));
        Run(0.2f);
        Assert.True(IsMenuShown(world));
        Assert.DoesNotContain("Hold it, swing, let go", Drive(world, "texts"));
    }

    [Fact]
    public void Who_drives_instead_of_throwing_reads_no_more_of_the_ball()
    {
        World world = Start();
        Drive(world, "spawn FlyingCar 0 1 1\nclick \"Throw the ball\"\nwait 0.5\nride /Stage/FlyingCar\nwait 0.2");
        Assert.DoesNotContain("Hold it, swing, let go", Drive(world, "texts"));
    }

    [Theory]
    [InlineData("Horse 0 0.3 1.1", "Horse is under the table.<br>Shall it be on the table again?")]
    [InlineData("SoccerBall -0.3 0.3 -1.4", "Ball is behind you.<br>Shall it be on the table again?")]
    [InlineData("SoccerBall 1.5 0.3 0\nhead 0 1.6 0 90 20", "Ball is in front of you.<br>Shall it be on the table again?")]
    [InlineData("Biplane 0 0.3 -9", "Biplane is outside.<br>Shall it be on the table again?")]
    [InlineData("Horse 1.9 0.3 0.3\nspawn FlyingCar 0.1 0.3 2", "Horse is at your right,<br>Flying car behind the table.")]
    public void What_lies_on_the_floor_is_named_and_comes_back_with_one_press(string things, string words)
    {
        World world = Start();
        Drive(world, $"spawn SoccerCar 0 1 1\nwait 1.2");
        MainMenuWelcomePage page = In(world, () => UIManager.Instance.GetMainMenu()!.m_welcomePage);
        Assert.False(page.m_lostText.SceneObject.IsActiveInHierarchy);
        Drive(world, $"spawn {things}\nwait 2.2");
        Assert.Equal(words, page.m_lostText.GetTextString());
        Drive(world, "click \"Bring back\"\nwait 1.2");
        Assert.All(In(world, Toys), toy => Assert.True(toy.Transform.Position.Y > HomeRoom.TableTop.Y - 0.01f));
        Assert.True(page.m_hintText.SceneObject.IsActiveInHierarchy);
    }

    /// <summary>What somebody has put onto the sofa is where he sees it, until he turns away.</summary>
    [Fact]
    public void What_stands_on_furniture_is_named_only_out_of_sight()
    {
        World world = Start();
        Drive(world, "spawn Horse 0.9 0.55 3.2\nwait 2.2");
        MainMenuWelcomePage page = In(world, () => UIManager.Instance.GetMainMenu()!.m_welcomePage);
        Assert.False(page.m_lostText.SceneObject.IsActiveInHierarchy);
        Drive(world, "spawn SoccerBall 3.07 1 -0.55\nwait 2.2");
        Assert.Equal("Ball is at your right.<br>Shall it be on the table again?", page.m_lostText.GetTextString());
    }

    [Fact]
    public void What_comes_back_stands_in_the_middle_and_never_shows_its_back()
    {
        const float near = 0.15f, sideways = 95;
        World world = Start();
        Drive(world, "spawn Horse 0 0.3 1.1\nwait 2.2\nclick \"Bring back\"\nwait 1.2");
        In(world, () =>
        {
            Transform horse = Assert.Single(Toys()).Transform;
            Assert.True(Vector3.Distance(horse.Position, HomeRoom.TableTop) < near, $"{horse.Position}");
            Assert.True(horse.Forward.AngleTo(GameCamera.Head.Position - horse.Position with { Y = GameCamera.Head.Position.Y }) < sideways);
        });
    }

    [Fact]
    public void Each_mode_has_its_own_beginnings()
    {
        World world = Start();
        Assert.Equal(["Drive the car", "Throw the ball", "Find something"], Captions(world));
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Assert.Equal(["Make a figure", "Write a word", "Find something"], Captions(world));
        Drive(world, "click \"Find something\"\nwait 0.2");
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Assert.Same(menu.m_browsePage, menu.m_pagesCentralWindow.GetCurrentActivePage());
    }

    [Fact]
    public void Keys_on_request_take_the_place_of_the_menu()
    {
        World world = Start();
        Drive(world, "click Inventory\nkeyboard F1\nwait 0.2");
        Assert.False(IsMenuShown(world));
        Drive(world, "keyboard F1\nwait 0.2");
        Assert.True(IsMenuShown(world));
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Assert.Same(menu.m_inventoryPage, menu.m_pagesCentralWindow.GetCurrentActivePage());
    }

    /// <summary>A higher page would make all of them higher.</summary>
    [Fact]
    public void The_menu_leaves_the_toys_in_sight()
    {
        World world = Start();
        Assert.InRange(In(world, () => UIWindowBody.GroundOf(UIManager.Instance.GetMainMenu()!.SceneObject)!.Size.Y), 0.2f, 0.243f);
    }

    private static string[] Captions(World world) =>
        In(world, () => Array.ConvertAll(UIManager.Instance.GetMainMenu()!.m_welcomePage.m_tiles, tile => tile.m_myText!.GetTextString()));

    private static SceneObject[] Toys() =>
        [.. GameManager.Instance.GetStage()!.GetChildren().Where(thing => !thing.IsPartOfPerson).Select(thing => thing.SceneObject)];

    private static bool IsMenuShown(World world) => In(world, () => UIManager.Instance.GetMainMenu()!.SceneObject.IsActiveInHierarchy);
}
