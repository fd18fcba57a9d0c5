using System.Numerics;
using Brelun.Core;
using Brelun.UI;
using Desktop.Input;
using Desktop.Window;
using Platform.Scene;

namespace Desktop.Tests.Input;

/// <summary>The whole way of a click: mouse, hand, ray, widget.</summary>
[Collection(WindowCollection.k_name)]
public sealed class ClickTests : WorldTest
{
    private readonly List<int> m_clicked = [];

    [Fact]
    public void Fifty_hasty_clicks_on_small_buttons_hit_fifty_times()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        World world = AddWorld(new WorldOptions { Templates = templates });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        using var window = new GameWindow(new WindowOptions { IsHeadless = true });
        using var controls = new DesktopControls(world, window, new ProductHost());
        var desk = new Desk(world, controls);
        var buttons = new List<UIButton3D>();
        SceneObject board = world.Instantiate(Ui.Window<Board>("Board", theme: 0, (_, ui) => ui.Grid(8, () =>
        {
            for (int i = 0; i < 40; i++)
            {
                int number = i;
                buttons.Add(ui.IconButton(Icons.Copy, "", () => m_clicked.Add(number)));
            }
        })));
        board.Transform.Position = new Vector3(0, 1.4f, 0.5f);
        Step(72);

        var random = new Random(3);
        for (int round = 0; round < 50; round++)
        {
            int wanted = random.Next(buttons.Count);
            m_clicked.Clear();
            desk.Move(desk.ToWindow(buttons[wanted].Transform.Position));
            desk.Button(1, true);
            desk.Button(1, false);
            Step(20);
            Assert.Equal([wanted], m_clicked);
        }
    }

    public sealed class Board : UIWindow3D;

    private sealed class ProductHost : ControlsTests.Host
    {
        public override int PointerMask => Layers.k_pointable;
        public override int InterfaceMask => Layers.k_interface;
    }
}
