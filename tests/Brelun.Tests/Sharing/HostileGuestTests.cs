using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using Platform.Rooms.Udp;
using Platform.Rooms.Wire;
using Platform.Video;

namespace Brelun.Tests.Sharing;

/// <summary>Two people build, load, film, drive and draw, while a third one in their room does what he can to cost them their work.</summary>
public sealed class HostileGuestTests : LongSessionTest
{
    private const int k_guest = 2;

    /// <summary>Seconds from one look at the menus to the next.</summary>
    private const int k_timeBetweenLooks = 60;

    private readonly Mesh m_deepMesh = DeepMesh.Make();
    private OpenNetwork m_guestsNetwork = null!;

    /// <summary>The guest's player, as the others know it, in which of his stays, and how often he still makes it anew.</summary>
    private (int View, int Number, int TimesLeft) m_body;

    [Fact]
    public void No_guest_can_cost_anybody_anything()
    {
        Log.Allow("Attempted to hang");
        Play(Begin, builders: k_guest, Live);
    }

    private World[] Begin()
    {
        Relay.Limits = new RelayLimits();
        World[] worlds = [StartOnline(), StartOnline(), Start()];
        worlds[k_guest].Room.Network = m_guestsNetwork = new OpenNetwork(Relay);
        EnterDen(worlds[k_guest]);
        Run(3);
        worlds[0].SetService<I_ViewRecorder>(new Recorder());
        In(worlds[0], () => GameCamera.Instance.ToggleVideoCapture());
        return worlds;
    }

    private void Live(World[] worlds, int i, Random random)
    {
        World world = worlds[i];
        if (i == k_guest)
        {
            if (m_body.TimesLeft > 0)
                In(world, () => Reappear(world));
            if (random.Next(20) == 0)
                In(world, () => DoHarm(worlds, random));
            return;
        }
        if (!In(world, () => NetManager.Instance.IsOnline))
            NoteFault($"the place of {"AB"[i]}, who was put out");
        if (random.Next(50) == 0)
            In(world, () => Build(world, i, random));
        if ((int)(Time / k_frame) % (int)(k_timeBetweenLooks / k_frame) == 300 * i + 10)
            OpenMenu(world, i);
    }

    private void Build(World world, int i, Random random)
    {
        if (!IsReady(world))
            return;
        switch (random.Next(20))
        {
            case < 12:
                MakeThing(i, isText: random.Next(2) == 0);
                break;
            case < 14 when GameManager.Instance.m_localConnectedToy.IsAlive():
                Note(i, "gets out");
                PlayerManager.Instance.GetLocalPlayer()!.DisconnectFromBeacon();
                break;
            case < 14 when world.FindAll<InputSocket>().Find(toy => !toy.IsConnected()) is { } toy:
                Note(i, $"drives {toy.SceneObject.Name}");
                Board(world, toy);
                break;
            case < 14:
                ItemManager.Instance.Spawn((int)(random.Next(2) == 0 ? ToysItems.Horse : ToysItems.SoccerCar), ItemType.Toys, Vector3.UnitZ, Quaternion.Identity, 0);
                break;
            case < 16 when world.FindAll<VoxelVolumeController>().Find(model => model.GetVoxelVolume().GetIsBeingEdited()) is { } model:
                Note(i, "draws");
                Edit(model, queue => queue.SetVoxel(new Colour(1, 0, 0), new VoxelPoint(random.Next(12), random.Next(12), random.Next(12))));
                break;
            case < 16:
                Note(i, "begins to draw");
                SpawnModel(world).StartedEditing();
                break;
            case < 17 when !NetManager.Instance.IsMasterClient:
                NetManager.Instance.RequestBecomeMaster();
                break;
            case < 18 when NetManager.Instance.IsMasterClient && KeptScenes.Instance.FindSceneToGoOnWith() is { } name:
                Note(i, $"loads {name}");
                PersistenceManager.Instance.LoadDataFromDiskAsync(name, KeptScenes.Instance, null);
                break;
        }
    }

    private void DoHarm(World[] worlds, Random random)
    {
        World world = worlds[k_guest];
        if (!NetManager.Instance.IsOnline)
        {
            if (NetManager.Instance.State == NetManager.NET_MANAGER_STATE.IN_ROOM)
                NetManager.Instance.ConnectToOnlineRoom(s_den);
            return;
        }
        if (!IsReady(world))
            return;
        Stage stage = GameManager.Instance.GetStage()!;
        NetworkObject[] things = [.. stage.GetChildren().Where(thing => !thing.IsPartOfPerson)];
        bool isMaster = NetManager.Instance.IsMasterClient;
        switch (random.Next(31))
        {
            case < 3 when isMaster:
                Note(k_guest, "clears");
                stage.ClearStage();
                break;
            case < 6 when isMaster:
                Note(k_guest, "announces a scene");
                world.NotifyAll("OnStageIsLoading");
                break;
            case < 8 when !isMaster:
                NetManager.Instance.RequestBecomeMaster();
                break;
            case < 11:
                Note(k_guest, "empties texts");
                foreach (TextNetworkObject text in world.FindAll<TextNetworkObject>().Take(random.Next(1, 9)))
                {
                    text.SetText("x");
                }
                break;
            case < 16 when things.Length > 0:
                NetworkObject thing = things[random.Next(things.Length)];
                Note(k_guest, $"removes {thing.Transform.LocalPosition.X}");
                if (!thing.Get<NetView>()!.TryTakeOver())
                    break;
                NetManager.Instance.DestroyNetworkObject(thing.SceneObject);
                break;
            case < 18:
                Note(k_guest, "fills the room");
                for (int i = 0; i < 30; i++)
                    ItemManager.Instance.Spawn(Probe.ItemId, ItemType.Props, -Vector3.UnitX, Quaternion.Identity, 0);
                break;
            case < 19 when random.Next(9) == 0:
                Note(k_guest, "brings a huge empty model");
                SpawnModel(world, size: 200, maxChunk: 50);
                break;
            case < 20:
                Note(k_guest, "leaves");
                NetManager.Instance.GoOffline();
                break;
            case 20:
                Note(k_guest, "makes himself anew");
                m_body.TimesLeft = 100;
                break;
            case 21:
                Note(k_guest, "takes, edits and pins everything");
                foreach (int view in things.Select(thing => thing.GetNetworkViewId()))
                {
                    m_guestsNetwork.Call(world, view, "SetEditor", true);
                    m_guestsNetwork.Call(world, view, "InteractionBegin", world.Room.LocalPlayer.Number, random.Next(14), false);
                    m_guestsNetwork.Call(world, view, "TransfLock", true);
                }
                break;
            case 22:
                Note(k_guest, "stops what moves");
                foreach (NetView view in things.Select(thing => thing.Get<NetView>()!))
                {
                    m_guestsNetwork.Send(new WireWriter().Begin(Message.Owner).Number(view.ViewId).Number(view.Owner?.Number ?? 0).Number(world.Room.LocalPlayer.Number));
                    m_guestsNetwork.Call(world, view.ViewId, "TempSleepRPC", 1e9f);
                    m_guestsNetwork.Call(world, view.ViewId, "OnRemoteConnect", PlayerManager.Instance.GetLocalPlayer()!.GetName());
                }
                break;
            case 23 when Array.Find(things, static thing => thing is VoxelVolumeController) is { } figure && figure.Get<NetView>()!.TryTakeOver():
                Note(k_guest, "holds a large figure before the eyes of others");
                figure.Get<Interactible>()!.LocalScaleTo(10);
                figure.Get<Interactible>()!.LocalTranslateTo(GameUtils.WorldToStagePoint(GameCamera.Head.Position + Vector3.UnitZ / 2));
                break;
            case 25:
                Note(k_guest, "hangs toys below something of his own, and all things where they are in other sizes");
                int own = MakeOwn();
                foreach (NetworkObject hung in stage.SceneObject.GetAllBelow<NetworkObject>())
                    m_guestsNetwork.Call(world, hung.GetNetworkViewId(), "OnNewParent", hung.Get<InputSocket>() is null ? 0 : own,
                        hung.Transform.LocalPosition, hung.Transform.LocalRotation, new Vector3(MathF.Pow(10, random.Next(-9, 9))));
                break;
            case 26 when ItemManager.Instance.Spawn((int)InternalItems.EmptyGroup, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0) is { } group:
                Note(k_guest, "hangs all things into his group");
                foreach (NetworkObject hung in things)
                    m_guestsNetwork.Call(world, hung.GetNetworkViewId(), "OnNewParent", group.Get<NetView>()!.ViewId,
                        hung.Transform.LocalPosition, Quaternion.Identity, Vector3.One);
                break;
            case 27:
                int listener = random.Next(k_guest);
                Note(k_guest, $"tells {"AB"[listener]} alone that each text is another one, out of sight and tiny");
                foreach (TextNetworkObject text in world.FindAll<TextNetworkObject>())
                {
                    m_guestsNetwork.Whisper(world, worlds[listener], text.GetNetworkViewId(), "RPCPropChanged", text.GetComponentId(),
                        new PropertyTable { ["TL_T"] = "x" });
                    m_guestsNetwork.Whisper(world, worlds[listener], text.GetNetworkViewId(), "SyncValues", new Vector3(0, -95, 0), Quaternion.Identity, 0.001f, true);
                }
                break;
            case 28:
                Note(k_guest, "gives a thing physics and takes them off, again and again");
                int changing = MakeOwn();
                for (int i = 0; i < 200; i++)
                    m_guestsNetwork.Call(world, changing, "AttachmentsChangedRPC", i % 2 == 0 ? new[] { (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT } : []);
                break;
            case 29:
                Note(k_guest, "hangs things below each other and himself");
                (int below, int above, int self) = (MakeOwn(), MakeOwn(), PlayerManager.Instance.GetLocalPlayer()!.GetNetworkViewId());
                foreach ((int hanging, int parent) in ((int, int)[])[(below, above), (below, self), .. Enumerable.Repeat((above, below), 200)])
                    m_guestsNetwork.Call(world, hanging, "OnNewParent", parent, -Vector3.UnitX, Quaternion.Identity, Vector3.One);
                break;
            case 30:
                Note(k_guest, "has a field around a thing in which nothing moves");
                int heart = MakeOwn();
                m_guestsNetwork.Call(world, heart, "AttachmentsChangedRPC", new[] { (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT });
                m_guestsNetwork.Call(world, heart, "RPCPropChanged", (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT,
                    new PropertyTable { ["GF"] = (byte)ForceField_Type.SPHERE, ["GR"] = 1e6f, ["GVD"] = 1e6f, ["GAD"] = 1e6f });
                break;
            case 24 when !worlds[0].FindAll<MeshCollider>().Exists(collider => collider.Mesh == m_deepMesh):
                Note(k_guest, "brings a model made on purpose");
                Array.ForEach(worlds, PlaceDeepModel);
                break;
        }
    }

    /// <summary>Answers the view of a new thing of the guest's, which nobody misses; 0 if he has too many.</summary>
    private static int MakeOwn() => ItemManager.Instance.Spawn(Probe.ItemId, ItemType.Props, -Vector3.UnitX, Quaternion.Identity, 0)?.Get<NetView>()?.ViewId ?? 0;

    /// <summary>Ten times a second.</summary>
    private void Reappear(World world)
    {
        m_body.TimesLeft--;
        if (!NetManager.Instance.IsOnline || !IsReady(world) || PlayerManager.Instance.GetLocalPlayer() is not { } player)
            return;
        if (m_body.Number != player.GetID())
            m_body = m_body with { View = player.GetNetworkViewId(), Number = player.GetID() };
        m_body.View = m_guestsNetwork.RemakePlayer(world, m_body.View);
    }

    /// <summary>Where toys are put, as everybody's program shows it.</summary>
    private void PlaceDeepModel(World world) => In(world, () =>
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        SceneObject model = world.CreateObject("sheets", stage.SceneObject);
        model.Layer = Layers.StaticObj;
        model.Transform.LocalPosition = Vector3.UnitZ - Vector3.UnitY / 2;
        model.Add<MeshCollider>(collider => collider.Mesh = m_deepMesh);
    });

    /// <summary>Whatever stands before somebody, a few times Esc and Tab lead to the menu, and it answers.</summary>
    private void OpenMenu(World world, int i)
    {
        Note(i, "looks for the menu");
        for (int tries = 0; tries < 12; tries++)
            Drive(world, "keyboard Escape\nwait 0.1");
        Drive(world, "keyboard F5\nwait 0.5");
        if (!In(world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingUI()))
            Drive(world, "keyboard Tab\nwait 0.5");
        Drive(world, "until 3 Mode\nmouseclick Mode\nuntil 3 Create\nmouseclick Create");
    }

    private sealed class Recorder : I_ViewRecorder
    {
        public string? Halt => null;
        public void Begin(string path) { }
        public void End() { }
        public IReadOnlyList<string> FindUnfinished(string folder) => [];
        public void Finish(string path) { }
    }
}
