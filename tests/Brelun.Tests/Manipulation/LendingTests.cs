using Brelun.Manipulation;
using Brelun.UI;

namespace Brelun.Tests.Manipulation;

/// <summary>A widget lends a window or a page to the hand that points at it.</summary>
public sealed class LendingTests : HandTest
{
    private static readonly Template s_panel = Ui.Window<UIWindow3D>("Panel", 0, (_, ui) =>
    {
        ui.Frame(0.3f);
        ui.Button("Colours", Icons.Paint, () => { });
    });

    private static readonly Template s_lentWindow = Ui.Window<UIWindow3D>("Colours", 0, (window, ui) =>
    {
        ui.Frame("Colours", 0.2f);
        window.SetTitle("Colours");
    });

    private static readonly Template s_lentPage = Ui.Part<HandUIPageEquipment>("Brush", (page, _) => page.SetTitle("Brush"));

    [Fact]
    public void A_window_opens_beside_the_hand_until_it_is_dismissed()
    {
        World world = StartWithThings();
        Lender lender = Offer(world, s_lentWindow, isEquippable: false);
        Assert.IsType<HandUIPageForUIContext>(PageOf(world));

        PressSecond(world);
        Assert.True(lender.Lent!.IsActiveInHierarchy);
        Look(world, away: true);
        Assert.IsType<HandUIPageDismissContext>(PageOf(world));

        PressSecond(world);
        Assert.True(lender.IsAtHome);
        Assert.False(lender.Lent.IsActive);
        Assert.Null(PageOf(world));
    }

    [Fact]
    public void A_page_is_worn_until_its_widget_is_pressed_again()
    {
        World world = StartWithThings();
        Lender lender = Offer(world, s_lentPage, isEquippable: true);
        Assert.IsType<HandUIEquipPage>(PageOf(world));

        PressSecond(world);
        Assert.IsType<HandUIPageEquipment>(PageOf(world));
        Run(0.3f);
        Assert.IsType<HandUIPageEquipment>(PageOf(world));

        Look(world, away: true);
        Look(world, away: false);
        Assert.IsType<HandUIUnequipPage>(PageOf(world));
        PressSecond(world);
        Assert.True(lender.IsAtHome);
        Assert.IsType<HandUIEquipPage>(PageOf(world));
    }

    private Lender Offer(World world, Template lent, bool isEquippable)
    {
        Lender lender = In(world, () =>
        {
            SceneObject panel = world.Instantiate(s_panel);
            panel.Transform.Position = Panel;
            var lender = panel.Add<Lender>();
            lender.Lent = world.Instantiate(lent, panel);
            lender.Lent.SetActive(false);
            var button = panel.GetAllBelow<UIButton3D>().First();
            button.SceneObject.Add<UIContextOptionContainer>(container =>
            {
                container.m_isEquippable = isEquippable;
                container.SetContextResponder(lender);
            });
            return lender;
        });
        Look(world, away: false);
        return lender;
    }

    private static Vector3 Panel => new(0.2f, 1.4f, 1);

    private void Look(World world, bool away)
    {
        Aim(world, Panel + (away ? new Vector3(0.25f, 0.2f, 0) : Vector3.Zero));
        Run(0.3f);
    }

    private sealed class Lender : Component, I_UIContextOptionLender
    {
        internal SceneObject? Lent;
        internal bool IsAtHome = true;

        public SceneObject? GetContextWithID(object? contextId, I_UIContextOptionBorrower borrower, BPNode bodyPartNode, out Transform? targetTransform)
        {
            targetTransform = Transform;
            if (!IsAtHome)
                return null;
            IsAtHome = false;
            return Lent;
        }

        public bool IsContextAvailable(object? contextId) => IsAtHome;

        public void TakeContextMenuBack(SceneObject aContext, object? contextId)
        {
            aContext.SetParent(SceneObject);
            IsAtHome = true;
        }
    }
}
