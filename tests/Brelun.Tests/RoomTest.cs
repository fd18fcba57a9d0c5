using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Driver;
using Platform.Rooms;
using Platform.Storage;

namespace Brelun.Tests;

/// <summary>Programs without a window, each a world of its own, that can meet in an online room.</summary>
public abstract class RoomTest : WorldTest
{
    protected static readonly RoomDetails s_den = new("Den", "The den", "", "");

    protected MemoryRelay Relay { get; } = new();

    /// <summary>A program in its offline room, or in an online one from the start, its player ready.</summary>
    /// <param name="data">What an earlier program left.</param>
    /// <param name="isFirstStart">The first window asks whether to show the tutorial.</param>
    protected World Start(string room = "", bool isFirstStart = false, DataFolder? data = null, Action<World>? prepare = null,
        string device = DesktopDevice.k_name, ShippedFiles? shipped = null)
    {
        TemplateCatalogue templates = Product.FindTemplates().AddFrom(typeof(Probe).Assembly);
        var options = new WorldOptions { Templates = templates, Data = data };
        World world = AddWorld(shipped is null ? options : options with { Shipped = shipped });
        world.Room.Network = Relay;
        prepare?.Invoke(world);
        using (world.Enter())
        {
            Product.Start(world, device);
            Probe.AddToCatalogue();
            NetManager.Instance.StartRoom = room;
            if (!isFirstStart)
                GameSettings.Instance.SetPreferenceTutorialAtStart(false);
        }
        Run(0.5f);
        return world;
    }

    /// <summary>A program in the online room that all of them share.</summary>
    protected World StartOnline()
    {
        World world = Start();
        EnterDen(world);
        Run(3);
        Assert.True(In(world, () => NetManager.Instance is { IsOnline: true, State: NetManager.NET_MANAGER_STATE.IN_ROOM }));
        return world;
    }

    protected static void EnterDen(World world) => In(world, () => NetManager.Instance.ConnectToOnlineRoom(s_den));

    protected static void GoHome(World world) => In(world, () => NetManager.Instance.GoOffline());

    protected void BecomeMaster(World world)
    {
        if (In(world, () => NetManager.Instance.IsMasterClient))
            return;
        In(world, () => NetManager.Instance.RequestBecomeMaster());
        Run(0.5f);
    }

    /// <summary>Clears the table for everybody.</summary>
    protected void ClearTable(World world)
    {
        BecomeMaster(world);
        In(world, StageOf(world).ClearStage);
    }

    protected void Run(float seconds) => Step((int)MathF.Ceiling(seconds * 72));

    protected static void In(World world, Action action)
    {
        using (world.Enter())
            action();
    }

    protected static T In<T>(World world, Func<T> question)
    {
        using (world.Enter())
            return question();
    }

    /// <summary>For what needs all of the floor: the furniture that stands on it is not solid.</summary>
    protected static void ClearFloor(World world)
    {
        SceneObject solids = world.Find<HomeRoom>()!.SceneObject.FindChild("Solids")!;
        foreach (SceneObject piece in solids.Children.Where(piece => piece.Name is "door" or "sideboard" or "armchair" or "lamp" or "stool" or "pot"))
            piece.SetActive(false);
    }

    protected static Stage StageOf(World world) => In(world, () => GameManager.Instance.GetStage()!);

    /// <summary>A new object under the stage, or under another one.</summary>
    protected static Probe Spawn(World world, Vector3 localPosition = default, NetworkObject? parent = null) =>
        In(world, () => ItemManager.Instance.Spawn(Probe.ItemId, ItemType.Props, localPosition, Quaternion.Identity, parent?.GetNetworkViewId() ?? 0)!.Get<Probe>()!);

    /// <summary>How far to the right of the middle each of a world's probes is.</summary>
    protected static float[] ProbePlaces(World world) => [.. world.FindAll<Probe>().Select(probe => probe.Transform.LocalPosition.X).Order()];

    /// <summary>How far to the right the things are in each scene of the inventory.</summary>
    protected static float[][] ScenesInInventory(World world) => In<float[][]>(world, () =>
    {
        var scenes = new InventoryStorage(InventoryManager.m_scenesIdKey);
        return
        [
            .. from box in scenes.GetBoxes(onlyWithContents: true)
               from slot in scenes.GetBoxContents(box.boxId, includeEmptySlots: false)
               let scene = PersistenceManager.Instance.LoadDataFromDisk(scenes.GetContentFilename(box.boxId, slot.contentId)!)!
               select (float[])[.. scene.persistentData.childPersistentData!.Select(thing => thing.localPosition.X).Order()],
        ];
    });

    protected static T SpawnToy<T>(World world, ToysItems toy, Vector3 localPosition, Quaternion? localRotation = null) where T : class =>
        In(world, () => ItemManager.Instance.Spawn((int)toy, ItemType.Toys, localPosition, localRotation ?? Quaternion.Identity, 0)!.Get<T>()!);

    protected static T SpawnItem<T>(World world, InternalItems item, Vector3 localPosition) where T : class =>
        In(world, () => ItemManager.Instance.Spawn((int)item, ItemType.Internal, localPosition, Quaternion.Identity, 0)!.Get<T>()!);

    /// <summary>Takes the controls of a toy.</summary>
    protected static void Board(World world, Component toy) =>
        In(world, () => PlayerManager.Instance.GetLocalPlayer()!.ConnectToBeacon(toy.Get<Interactible>()!.GetBeacon(), BPNode.RightHand));

    /// <summary>The same object as another peer sees it; null when it isn't there.</summary>
    protected static T? SeenBy<T>(World world, T original) where T : NetworkObject =>
        In(world, () => NetManager.Instance.FindNetviewById(original.GetNetworkViewId())?.Get<T>());

    /// <summary>Uses a program by a script, of which every command must succeed, and returns its answers.</summary>
    protected string Drive(World world, string script)
    {
        var answers = new StringWriter();
        var driver = new ScriptDriver(world, new ScriptSource(script.Split('\n')), answers, Product.FindCommands());
        for (int i = 0; i < 2000 && !driver.IsDone; i++)
        {
            driver.Advance();
            Step();
        }
        Assert.True(driver.IsDone && !driver.HasFailed, $"{script}\n\n{answers}");
        return answers.ToString();
    }
}
