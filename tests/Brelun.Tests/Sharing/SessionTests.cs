using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Maths;

namespace Brelun.Tests.Sharing;

/// <summary>
/// Three users and whoever drops in do what they like, all at once and over a bad line. One of them stands still for a
/// while, and may lose the line meanwhile. In the end all see the same.
/// BRELUN_SESSIONS says how many such sessions are played.
/// </summary>
public sealed class SessionTests : RoomTest
{
    private const int k_steps = 60;
    private const NETWORK_COMPONENT_ID k_surface = NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT;

    private static readonly int s_sessions = int.Parse(Environment.GetEnvironmentVariable("BRELUN_SESSIONS") ?? "20");
    private static readonly int s_first = int.Parse(Environment.GetEnvironmentVariable("BRELUN_FIRST_SESSION") ?? "0");

    [Fact]
    public void Saving_loading_grouping_scaling_and_newcomers_leave_everybody_the_same_scene()
    {
        World[] worlds = [StartWithCubes(), StartWithCubes(), StartWithCubes(), StartWithCubes()];
        foreach (World world in worlds[..3])
            GoOnline(world);
        Run(4);
        var different = new List<string>();
        for (int seed = s_first; seed < s_first + s_sessions; seed++)
        {
            (Relay.Delay, Relay.Loss) = (0.1, 0.05);
            Play(worlds, new Random(seed));
            string[] scenes = [.. worlds.Select(Describe)];
            if (scenes.Distinct().Count() > 1 || !AreAtSamePlaces(worlds))
                different.Add($"session {seed}\n{string.Join("\n--\n", worlds.Select((world, i) => $"{scenes[i]}\n{string.Join(' ', Places(world))}"))}");
            Relay.Delay = 0;
            In(worlds[3], () => NetManager.Instance.GoOffline());
            Run(0.5f);
            World master = worlds[..3].First(world => In(world, () => NetManager.Instance.IsMasterClient));
            In(master, StageOf(master).ClearStage);
            Run(3);
        }
        Assert.True(different.Count == 0, $"{different.Count} of {s_sessions} differ\n{string.Join("\n\n", different.Take(5))}");
    }

    private World StartWithCubes()
    {
        World world = Start();
        In(world, Cube.AddToCatalogue);
        return world;
    }

    private static void GoOnline(World world) => EnterDen(world);

    private void Play(World[] worlds, Random random)
    {
        int arrival = random.Next(60), sleep = random.Next(50), waking = sleep + random.Next(2, 25);
        int cut = random.Next(3) == 0 ? -1 : random.Next(sleep, Math.Min(waking, k_steps));
        World sleeper = worlds[random.Next(3)];
        for (int i = 0; i < k_steps; i++)
        {
            // On its way for two seconds, in which the others go on.
            if (i == arrival)
                GoOnline(worlds[3]);
            if (i == sleep)
                Asleep.Add(sleeper);
            if (i == cut)
                Relay.Cut(sleeper.Room);
            if (i == waking)
                Asleep.Clear();
            World world = worlds[random.Next(3)];
            if (!Asleep.Contains(world) && world.Room.IsInRoom)
                In(world, () => Act(world, random));
            Step(random.Next(10));
        }
        Asleep.Clear();
        Run(1);
        if (cut >= 0)
            Drive(sleeper, "click Reconnect");
        Run(10);
    }

    private static void Act(World world, Random random)
    {
        Stage stage = GameManager.Instance.GetStage()!;
        NetworkObject[] things = Things(world);
        NetworkObject[] groups = [.. things.Where(thing => thing is GroupController)];
        NetworkObject place = groups.Length > 0 && random.Next(3) > 0 ? groups[random.Next(groups.Length)] : stage;
        int action = random.Next(100);
        if (things.Length == 0 || action < 15)
        {
            var at = new Vector3(random.Next(-9, 9) * 0.1f, 1, random.Next(-9, 9) * 0.1f);
            if (random.Next(4) == 0)
                ItemManager.Instance.Spawn((int)InternalItems.EmptyGroup, ItemType.Internal, at, Quaternion.Identity, 0);
            else if (random.Next(2) == 0)
                Cube.Spawn(at);
            else
                Spawn(world, at, place);
            return;
        }
        if (action < 18)
            Save(stage);
        else if (action < 21)
            Load(stage);
        else if (action < 23)
            AskForMastership();
        else
            Change(things[random.Next(things.Length)], place, action, random);
    }

    private static void Save(Stage stage)
    {
        if (!stage.AwaitsChildren)
            PersistenceManager.Instance.SaveToDisk("session", stage.SceneObject, null);
    }

    private static void Load(Stage stage)
    {
        if (NetManager.Instance.IsMasterClient)
            stage.LoadStage("session");
    }

    private static void AskForMastership()
    {
        if (!NetManager.Instance.IsMasterClient)
            NetManager.Instance.RequestBecomeMaster();
    }

    private static void Change(NetworkObject thing, NetworkObject place, int action, Random random)
    {
        var hand = thing.Get<Interactible>();
        thing.Get<NetView>()!.TryTakeOver();
        switch (action)
        {
            case < 40 when !place.ContainsChild(thing) && !IsWithin(place, thing):
                place.AdoptChild(thing, place.Transform.ToLocalPoint(thing.Transform.Position),
                    place.Transform.Rotation.Inverse() * thing.Transform.Rotation, Vector3.Zero);
                break;
            case < 60:
                hand?.LocalScaleTo(random.Next(1, 20) / 5f);
                break;
            case < 65:
                hand?.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: true);
                hand?.SetIsLockedLocal(random.Next(2) == 0);
                hand?.LocalInteractionEnd(BPNode.RightHand);
                break;
            case < 70:
                thing.AddAuthor(new ObjectAuthor(ObjectAuthor.Source_Type.BRELUN, $"author{random.Next(5)}"));
                break;
            case < 78:
                (thing as Probe)?.Write("UM", random.Next(100));
                break;
            case < 84:
                (thing as Probe)?.Write(Probe.Blob, new byte[random.Next(1, 50_000)]);
                break;
            case < 88 when thing.IsComponentAttached(k_surface):
                thing.DetachComponent(k_surface);
                break;
            case < 88:
                thing.AttachComponent(k_surface);
                break;
            case < 94:
                hand?.LocalTranslateTo(new Vector3(random.Next(-9, 9) * 0.1f, 1, random.Next(-9, 9) * 0.1f));
                break;
            case < 97:
                NetManager.Instance.DestroyNetworkObject(thing.SceneObject);
                break;
        }
    }

    private static bool IsWithin(NetworkObject? place, NetworkObject thing) => place is not null && (place == thing || IsWithin(place.GetParent(), thing));

    private static bool AreAtSamePlaces(World[] worlds)
    {
        Vector3[][] places = [.. worlds.Select(Places)];
        return places.All(seen => seen.Zip(places[0]).All(pair => Vector3.Distance(pair.First, pair.Second) < 0.01f));
    }

    private static Vector3[] Places(World world) =>
        In(world, () => Things(world).Select(thing => GameUtils.WorldToStagePoint(thing.Transform.Position)).ToArray());

    private static NetworkObject[] Things(World world) =>
        [.. world.FindAll<NetworkObject>().Where(thing => thing is not Stage && !thing.IsPartOfPerson && thing.IsAlive()).OrderBy(thing => thing.GetNetworkViewId())];

    private static string Describe(World world) => In(world, () => string.Join("\n", Things(world).Select(Describe)));

    private static string Describe(NetworkObject thing)
    {
        var hand = thing.Get<Interactible>();
        string values = thing is Probe probe
            ? string.Join(' ', probe.Values.OrderBy(pair => pair.Key).Select(pair => $"{pair.Key}={(pair.Value is byte[] bytes ? bytes.Length : pair.Value)}"))
            : "";
        return $"{thing.GetNetworkViewId()} {thing.GetType().Name} below {thing.GetParent()?.GetNetworkViewId()}"
            + $" scale {hand?.m_currentScale:f2} {hand?.m_isLockedToTransform} {thing.IsComponentAttached(k_surface)} "
            + $"by {string.Join(',', thing.GetAuthorsListSerialized())} {values}";
    }
}
