using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;

namespace Brelun.Tests.Manipulation;

public sealed class ObjectMenuTests : HandTest, I_UIContextOptionBorrower
{
    private readonly World m_world, m_other;
    private readonly Interactible m_cube;
    private readonly EditModeContextMenu m_menu;
    private SceneObject? m_lent;

    public ObjectMenuTests()
    {
        m_world = StartWithThings(online: true);
        m_other = StartWithThings(online: true);
        m_cube = In(m_world, () => Cube.Spawn(new Vector3(0, 1, 1)));
        Run(0.2f);
        m_menu = Open(m_cube)!;
    }

    private Interactible? Copy => SeenBy(m_other, m_cube);

    /// <summary>As hand menus do it.</summary>
    void I_UIContextOptionBorrower.ReturnContextMenuBack(I_UIContextOptionLender lender)
    {
        (SceneObject lent, m_lent) = (m_lent!, null);
        lender.TakeContextMenuBack(lent, null);
    }

    private EditModeContextMenu? Open(Interactible thing)
    {
        m_lent = In(m_world, () => EditModeBeaconContextMenuLender.Instance.GetContextWithID(thing.GetBeacon(), this, BPNode.RightHand, out _));
        Run(0.2f);
        return m_lent?.Get<EditModeContextMenu>();
    }

    private static List<UIButton3D> ButtonsOf(EditModeContextMenu menu) => menu.GetCurrentActivePage()!.GetSceneObject().GetAllBelow<UIButton3D>();
    private string[] Entries => [.. ButtonsOf(m_menu).Select(button => button.SceneObject.Name).Reverse()];

    private void Press(string entry) => PressIn(m_menu, entry);

    private void PressIn(EditModeContextMenu menu, string entry)
    {
        In(m_world, () => ButtonsOf(menu).Single(button => button.SceneObject.Name == entry).OnPointerClick(null!));
        Run(0.3f);
    }

    [Fact]
    public void It_offers_what_the_mode_allows()
    {
        Assert.Equal(["Save", "Publish", "Remove", "Lock", "Placement", ""], Entries);
        In(m_world, () => GameSettings.Instance.SetEnablePlayMode(true));
        Run(1.2f);
        Assert.Equal(["Save", "Remove", ""], Entries);
        Press("");
    }

    [Fact]
    public void A_locked_thing_can_only_be_unlocked()
    {
        Interactible copy = Copy!;
        Press("Lock");
        Assert.True(copy.IsLockedForTransform());
        Press("Remove");
        Assert.True(m_menu.IsAlive() && m_cube.IsAlive());
        Press("Unlock");
        Press("Remove");
        Assert.False(m_menu.IsAlive() || m_cube.IsAlive() || copy.IsAlive());
    }

    [Fact]
    public void What_somebody_keeps_for_himself_is_not_removed_and_the_user_hears_why()
    {
        Press("");
        Interactible kept = In(m_other, () => Cube.Spawn(new Vector3(0.5f, 1, 1)));
        Run(0.2f);
        Interactible copy = SeenBy(m_world, kept)!;
        copy.Get<NetView>()!.AllowsTakeover = false;
        Log.Expect("network object ownership transfer is not takeover");
        PressIn(Open(copy)!, "Remove");
        Assert.True(copy.IsAlive() && kept.IsAlive());
        Assert.Contains(m_world.FindAll<UIText3D>(), text => text.m_text == "Somebody else has it");
    }

    [Fact]
    public void It_holds_the_thing_until_it_closes()
    {
        Assert.True(m_cube.GetBeacon()!.IsLocked() && Copy!.GetBeacon()!.IsLocked());
        Press("");
        Assert.False(m_menu.IsAlive());
        Assert.False(m_cube.GetBeacon()!.IsLocked() || Copy!.GetBeacon()!.IsLocked());
    }

    [Fact]
    public void The_placement_window_takes_the_thing_over()
    {
        Press("Placement");
        Assert.False(m_menu.IsAlive());
        Assert.True(Copy!.GetBeacon()!.IsLocked());
        In(m_world, () => m_world.FindAll<TransformWindow>().Single().StopTransforming());
        Run(0.3f);
        Assert.False(Copy!.GetBeacon()!.IsLocked());
    }

    [Fact]
    public void A_thing_is_saved_from_its_menu_which_then_closes()
    {
        Press("Save");
        In(m_world, () => m_menu.SceneObject.GetAllBelow<InventoryBox>().Single().SetToggleState(true, performCallbacks: true));
        Run(0.2f);
        Press("01 Empty");
        Assert.NotNull(m_world.Data.Read("items/A/01/01.dat"));
        Assert.False(m_menu.IsAlive() || m_cube.GetBeacon()!.IsLocked());
    }

    [Fact]
    public void A_group_is_edited_from_its_menu()
    {
        Press("");
        Interactible group = SpawnItem<Interactible>(m_world, InternalItems.EmptyGroup, Vector3.One);
        In(m_world, () => group.Get<NetworkObject>()!.AdoptChild(m_cube.Get<NetworkObject>()!, Vector3.Zero, Quaternion.Identity, Vector3.Zero));
        Run(0.2f);
        PressIn(Open(group)!, "Edit Group");
        Assert.True(In(m_world, () => ServiceManager.Instance.GetServiceById(ServiceManager.SERVICE_IDS.GROUP_EDIT)!.IsConnected()));
    }

    [Fact]
    public void The_middle_of_a_toys_menu_is_its_wheel()
    {
        Press("");
        var car = SpawnToy<Interactible>(m_world, ToysItems.FlyingCar, HomeRoom.TableTop);
        Run(0.2f);
        EditModeContextMenu menu = Open(car)!;
        PressIn(menu, "Connect");
        Run(1);
        Assert.False(menu.IsAlive());
        Assert.True(car.Get<InputSocket>()!.IsConnected());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void It_closes_when_the_thing_is_gone(bool isPlacing)
    {
        if (isPlacing)
            Press("Placement");
        In(m_world, () => NetManager.Instance.DestroyNetworkObject(m_cube.SceneObject));
        Run(0.2f);
        Assert.False(m_menu.IsAlive() || m_world.FindAll<TransformWindow>().Count > 0);
        Assert.False(In(m_world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPart(BPNode.RightHand)!.IsHoldingThing));
    }
}
