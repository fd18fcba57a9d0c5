using Brelun.Manipulation;
using Brelun.UI;
using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.UI;

public sealed class CanvasTests : RoomTest
{
    private const int k_itemId = 4719;

    private static readonly Template s_switch = Ui.Part<UIPage3D>("Switch", (_, ui) => ui.Column(0.08f, () => ui.Toggle("Red", () => { })));

    /// <summary>A flat panel with a switch that stands for a colour.</summary>
    [Template("Tests/Canvas")]
    private static void Build(BuildScope scope)
    {
        TestProps.BuildCube(scope, Layers.DynamicObj, 0.1f);
        SceneObject widget = scope.Child(s_switch);
        scope.Add<UIColorToggle>(toggle =>
        {
            toggle.m_myToggle = widget.GetBelow<UIToggle3D>(inactiveToo: true)!;
            toggle.m_colorImage = scope.Child("Colour").Add<MeshRenderer>();
        });
        scope.Child("Panel").Add<UIWindow>(window => window.m_sizeDelta = new Vector2(0.2f));
    }

    [Fact]
    public void A_switch_stands_alike_for_everybody()
    {
        World a = StartOnline(), b = StartOnline();
        foreach (World world in (World[])[a, b])
            In(world, () => TestProps.Add(k_itemId, "Canvas"));
        NetworkObject panel = In(a, () => ItemManager.Instance.Spawn(k_itemId, ItemType.Props, new Vector3(0, 1, 1), Quaternion.Identity, 0)!.Get<NetworkObject>()!);
        Run(0.3f);
        UIColorToggle toggle = panel.Get<UIColorToggle>()!, seen = SeenBy(b, panel)!.Get<UIColorToggle>()!;
        var picked = new List<Colour>();
        seen.m_onColorPicked.Add(picked.Add);
        In(b, () => seen.SetColor(Colour.Hex("#FF0000")));
        In(a, () => toggle.SetToggleVisual(true));
        Run(0.2f);
        Assert.True(seen.IsToggled());
        Assert.Equal([Colour.Hex("#FF0000")], picked);

        // Only its owner decides.
        In(b, () => seen.SetToggleVisual(false));
        Run(0.2f);
        Assert.True(toggle.IsToggled());
    }

    [Fact]
    public void Hands_find_a_panel_as_large_as_its_content()
    {
        World world = Start();
        In(world, () => TestProps.Add(k_itemId, "Canvas"));
        SceneObject panel = In(world, () => ItemManager.Instance.Spawn(k_itemId, ItemType.Props, new Vector3(0, 1, 1), Quaternion.Identity, 0)!);
        Run(0.2f);
        UIWindow window = panel.GetBelow<UIWindow>()!;
        UIWindow content = In(world, () => world.CreateObject("Content", panel).Add<UIWindow>(inner => inner.m_sizeDelta = new Vector2(0.4f, 0.3f)));
        In(world, () => window.ContentChanged(content));
        Assert.Equal(new Rect(0, 0, 0.4f, 0.3f), window.GetRect());
        Assert.Contains(world.FindAll<Beacon>(), beacon => beacon.GetBounds().Size == new Vector3(0.4f, 0.3f, 0.01f));
    }
}
