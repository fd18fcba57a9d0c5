using Brelun.Manipulation;
using Brelun.UI;
using Platform.Rooms;
using Platform.Xr;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Tests.Manipulation;

public sealed class DrivingTests : HandTest
{
    /// <summary>A toy that wants a stick and a key for all to see, and a key that is the driver's own.</summary>
    private sealed class Cart : Component
    {
        internal List<string> Heard { get; } = [];
        internal InputSocket Socket => Get<InputSocket>()!;

        protected override void OnCreated()
        {
            Socket.RegisterAxisUse(InputCodeAxis.R_HORIZ, transmitToOthers: true, deadZone: 0.1f);
            Socket.RegisterAxisUse(InputCodeAxis.R_HORIZ, transmitToOthers: true, deadZone: 0.5f);
            Socket.RegisterKeyUse(InputCodeKey.B_R_DOWN, transmitToOthers: true);
            Socket.RegisterKeyUse(InputCodeKey.B_R_UP, transmitToOthers: false);
        }

        [Notice] private void InputConnectedEvent() => Heard.Add("on");
        [Notice] private void InputDisconnectedEvent() => Heard.Add("off");

        [Template("Tests/Cart")]
        private static void Build(BuildScope scope)
        {
            scope.Add<NetView>();
            scope.Add<Persistence>();
            scope.Add<PropertyClass>();
            scope.Add<Interactible>();
            scope.Add<InputSocket>();
            scope.Add<Cart>();
            scope.Add<NetworkObject>();
            scope.Child("Model");
        }
    }

    private const ToysItems k_cart = (ToysItems)4714;

    private World Join()
    {
        World world = StartOnline();
        In(world, () =>
        {
            ItemDatabaseV32 catalogue = ItemSystemUtility.itemDatabase;
            catalogue.autoVidLists.autoToys.Add(new ItemToy
            {
                itemID = (int)k_cart, itemName = "Cart", itemType = ItemType.Toys, resourcePath = "Tests/", itemPrefab = world.Options.Templates.Find("Tests/Cart"),
            });
            catalogue.AddMissingIDs();
        });
        return world;
    }

    private static Cart PutCart(World world) => SpawnToy<Cart>(world, k_cart, new Vector3(0, 1, 1));

    private static Cart CopyOf(World world, Cart cart) => SeenBy(world, cart.Get<NetworkObject>()!)!.Get<Cart>()!;

    private static Player PlayerOf(World world) => In(world, () => PlayerManager.Instance.GetLocalPlayer()!);

    /// <summary>A cart driven by the first of three users, as each of them sees it; the last one came later.</summary>
    private Cart[] DriveAmongThree()
    {
        World a = Join(), b = Join();
        Cart cart = PutCart(b);
        Run(0.2f);
        Cart driven = CopyOf(a, cart);
        Board(a, driven);
        Run(1);
        return [driven, cart, CopyOf(Join(), cart)];
    }

    [Fact]
    public void A_driven_toy_is_its_drivers_alone()
    {
        Cart[] all = DriveAmongThree();
        Assert.False(In(World, () => BeaconTrackerManager.Instance.IsInEditMode()));
        Assert.All(all, each => Assert.True(each.Socket.IsConnected() && each.Get<Interactible>()!.GetBeacon()!.IsLocked()));
        Assert.False(all[0].Get<Interactible>()!.GetBeacon()!.Unlock(null));
    }

    [Fact]
    public void Others_see_those_inputs_that_the_toy_shares()
    {
        Cart[] all = DriveAmongThree();
        World.Xr.Rig.Gamepad.RightStick = new Vector2(1, 0);
        World.Xr.Rig.Gamepad.Buttons = GamepadButtons.A | GamepadButtons.Y;
        Run(0.3f);
        Assert.All(all, each => Assert.Equal(0.99f, In(each.World, () => each.Socket.GetAxis(InputCodeAxis.R_HORIZ)), 1e-4f));
        Assert.All(all, each => Assert.True(In(each.World, () => each.Socket.GetKey(InputCodeKey.B_R_DOWN))));
        Assert.Equal([true, false, false], all.Select(each => In(each.World, () => each.Socket.GetKey(InputCodeKey.B_R_UP))));
        Assert.True(In(World, () => all[0].Socket.GetKeyPress(InputCodeKey.B_R_DOWN)));
        Assert.False(In(World, () => all[0].Socket.GetKeyPress(InputCodeKey.B_R_DOWN)));
    }

    [Fact]
    public void Who_reaches_for_something_with_the_mouse_does_not_drive_off()
    {
        World world = StartOnline();
        Drive(world, "mouse 640 300\nwait 0.2\nspawn SoccerCar 0 0.95 1\nwait 1\nride /Stage/SoccerCar\nwait 0.5");
        Assert.InRange(MeasureWay("mouse 700 300\nkeyboard MouseLeft 0.5"), 0, 0.01f);
        Assert.True(MeasureWay("keyboard W 0.5") > 0.05f);

        float MeasureWay(string deed)
        {
            Transform car = world.FindObject("/Stage/SoccerCar")!.Transform;
            Vector3 before = car.Position;
            Drive(world, $"{deed}\nwait 0.2");
            return Vector3.Distance(before, car.Position);
        }
    }

    [Fact]
    public void The_menu_button_ends_the_drive()
    {
        Cart[] all = DriveAmongThree();
        World.Xr.Rig.Right.Set(HandButtons.Menu, true);
        Run(0.2f);
        Assert.True(In(World, () => BeaconTrackerManager.Instance.IsInEditMode()));
        Assert.All(all, each => Assert.False(each.Socket.IsConnected() || each.Get<Interactible>()!.GetBeacon()!.IsLocked()));
        Assert.All(all, each => Assert.Equal("off", each.Heard[^1]));
    }

    [Fact]
    public void Who_drives_a_toy_that_is_destroyed_has_free_hands_again()
    {
        World a = Join();
        Cart cart = PutCart(a);
        Run(0.2f);
        Board(a, cart);
        Run(0.5f);
        In(a, () => NetManager.Instance.DestroyNetworkObject(cart.SceneObject));
        Run(0.2f);
        Assert.True(In(a, () => BeaconTrackerManager.Instance.IsInEditMode()));
    }

    [Fact]
    public void A_driver_reads_that_somebody_else_has_removed_his_toy()
    {
        Cart[] all = DriveAmongThree();
        In(all[1].World, () =>
        {
            all[1].Get<NetView>()!.TryTakeOver();
            NetManager.Instance.DestroyNetworkObject(all[1].SceneObject);
        });
        Run(1);
        Assert.Null(World.Find<Cart>());
        Assert.Contains(World.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("what you drove"));
    }

    [Fact]
    public void Of_two_who_want_it_at_once_one_drives()
    {
        World a = Join(), b = Join();
        Cart cart = PutCart(a);
        Run(0.2f);
        Cart copy = CopyOf(b, cart);
        Log.Expect("attempted remote connect but this view is mine");
        Board(a, cart);
        Board(b, copy);
        Run(4);
        Assert.False(In(b, () => BeaconTrackerManager.Instance.IsInEditMode()));
        Assert.True(In(a, () => BeaconTrackerManager.Instance.IsInEditMode()));
        b.Xr.Rig.Gamepad.RightStick = new Vector2(1, 0);
        Run(0.3f);
        Assert.All([cart, copy], each => Assert.Equal(0.99f, In(each.World, () => each.Socket.GetAxis(InputCodeAxis.R_HORIZ)), 1e-4f));

        Log.Expect("Somebody else drives it");
        Board(a, cart);
        Run(1);
        Assert.True(copy.Socket.IsConnected() && copy.Get<NetView>()!.IsMine);
    }

    [Fact]
    public void A_driver_whose_toy_was_taken_gives_it_free_for_all()
    {
        Cart[] seen = DriveAmongThree();
        In(seen[1].World, () => seen[1].Get<NetView>()!.TryTakeOver());
        Run(0.2f);
        In(seen[0].World, () => PlayerManager.Instance.GetLocalPlayer()!.DisconnectFromBeacon());
        Run(0.2f);
        Assert.All(seen, cart => Assert.False(cart.Socket.IsConnected() || cart.Get<Interactible>()!.GetBeacon()!.IsLocked()));
    }

    [Fact]
    public void A_toy_that_is_not_given_away_stays_without_driver()
    {
        World a = Join(), b = Join();
        Cart cart = PutCart(a);
        Run(0.2f);
        Cart copy = CopyOf(b, cart);
        copy.Get<NetView>()!.AllowsTakeover = false;
        Log.Expect("network object ownership transfer is not takeover");
        Log.Expect("Couldn't connect to socket after retrying.");
        Board(b, copy);
        Run(3);
        Assert.Equal(3, Log.Count("network object ownership transfer is not takeover"));
        Assert.False(copy.Socket.IsConnected());
        Assert.True(In(b, () => BeaconTrackerManager.Instance.IsInEditMode()));
    }

    [Fact]
    public void Nobody_is_plugged_in_by_somebody_else()
    {
        World a = Join(), b = Join();
        Cart cart = PutCart(a);
        Run(0.2f);
        In(a, () => cart.Get<NetView>()!.Call("OnRemoteConnect", To.Others, PlayerOf(b).GetName()));
        Run(0.2f);
        Assert.False(CopyOf(b, cart).Socket.IsConnected());
    }

    [Fact]
    public void A_driver_whose_toy_is_cleared_away_has_hands_again()
    {
        World a = Join(), b = Join();
        Cart cart = PutCart(b);
        Run(0.2f);
        Board(b, cart);
        Run(0.2f);
        Assert.False(In(b, () => BeaconTrackerManager.Instance.IsInEditMode()));
        In(a, () => StageOf(a).ClearStage());
        Run(0.5f);
        Assert.False(cart.IsAlive());
        Assert.Equal("off", cart.Heard[^1]);
        Assert.True(In(b, () => BeaconTrackerManager.Instance.IsInEditMode()));
    }

    [Fact]
    public void A_driver_who_leaves_gives_the_toy_free()
    {
        World a = Join(), b = Join();
        Cart cart = PutCart(a);
        Run(0.2f);
        Board(a, cart);
        Run(0.2f);
        Cart copy = CopyOf(b, cart);
        Assert.True(copy.Socket.IsConnected());
        Relay.Cut(a.Room);
        Run(1);
        Assert.False(copy.Socket.IsConnected() || copy.Get<Interactible>()!.GetBeacon()!.IsLocked());
    }
}
