using Brelun.Manipulation;
using Brelun.UI;
using static Brelun.Manipulation.OptionsMenuGenerator;

namespace Brelun.Tests.Manipulation;

public sealed class RoundMenuTests : RoomTest
{
    [Theory]
    [InlineData(7, 8, 7, 8, 0.08f)]
    [InlineData(2, 9, 2, 3, 0.08f)]
    [InlineData(3, 9, 1, 6, 0.135f)]
    [InlineData(8, 9, 6, 6, 0.135f)]
    public void Many_buttons_share_two_rings(int button, int of, int place, int onRing, float outerRadius)
    {
        ButtonLayerLayout layout = GetButtonLayout(button, of);
        Assert.Equal((place, onRing, outerRadius), (layout.buttonIdx, layout.totalButtonsThisLayer, layout.outerRadius));
    }

    [Fact]
    public void Buttons_lead_to_pages_and_back_or_act()
    {
        var heard = new List<string>();
        World world = Start();
        using World.Visit visit = world.Enter();
        var colours = new MenuPage { title = "Colours", onClickAction = () => heard.Add("never") };
        colours.childPages.Add(new MenuPage { title = "Red", metadata1 = 7, onClickAction = () => heard.Add("red") });
        var root = new MenuPage { title = "Options", centerButtonTitle = "Close", onClickAction = () => heard.Add("close") };
        root.childPages.Add(colours);
        UIWindow3D window = OptionsMenuGenerator.Instance.GenerateOptionsMenuFromData(root, "Menu", WindowThemeManager.Instance.GetWindowTheme(2));
        Step(2);

        Press("Colours");
        Press("Red");
        Assert.Equal(7, Find("Red").GetMetadata1());
        Press("Back");
        Press("Close");
        Assert.Equal(["red", "close"], heard);
        Assert.Equal("Options", window.GetCurrentActivePage()!.GetTitle());

        UIButton3D Find(string name) => window.GetCurrentActivePage()!.GetSceneObject().GetAllBelow<UIButton3D>().Single(button => button.SceneObject.Name == name);
        void Press(string name) => Find(name).OnPointerClick(null!);
    }
}
