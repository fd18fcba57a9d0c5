namespace Brelun.Tests.Sharing;

/// <summary>Three users reach for the same things at once, over a slow line.</summary>
public sealed class SameMomentTests : RoomTest
{
    private const int k_sessions = 15;
    private const NETWORK_COMPONENT_ID k_surface = NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT;

    [Fact]
    public void Whatever_users_do_at_the_same_moment_all_of_them_and_newcomers_see_the_same_scene()
    {
        World[] worlds = [StartOnline(), StartOnline(), StartOnline()];
        Relay.Delay = 0.08;
        for (int seed = 0; seed < k_sessions; seed++)
        {
            var random = new Random(seed);
            int[] groups = [Spawn(worlds[0]).GetNetworkViewId(), Spawn(worlds[1]).GetNetworkViewId()];
            Run(0.5f);
            for (int i = 0; i < 30; i++)
            {
                World world = worlds[random.Next(worlds.Length)];
                In(world, () => ActAtRandom(world, random, groups));
                Step(random.Next(4));
            }
            World returning = worlds[seed % worlds.Length];
            GoHome(returning);
            Run(3);
            EnterDen(returning);
            Run(6);
            Assert.Single(worlds.Select(Describe).Distinct());
            World master = worlds.First(world => In(world, () => NetManager.Instance.IsMasterClient));
            In(master, () => StageOf(master).ClearStage());
            Run(0.5f);
            Assert.All(worlds, world => Assert.Empty(world.FindAll<Probe>()));
        }
    }

    [Fact]
    public void Of_two_own_changes_the_second_stays_though_somebody_else_writes_between_them()
    {
        World a = StartOnline(), b = StartOnline();
        Probe mine = Spawn(a);
        Run(0.5f);
        Probe copy = SeenBy(b, mine)!;
        Relay.Delay = 0.1;
        mine.Write("UM", 1);
        Step(3);
        copy.Write("UM", 50);
        Step(3);
        mine.Write("UM", 2);
        Run(2);
        Assert.Equal((2, 2), ((int)mine.Values["UM"]!, (int)copy.Values["UM"]!));
    }

    /// <summary>Each step is a user, what he takes and where he puts it: into another thing, or onto the stage (s).</summary>
    [Theory]
    [InlineData("0ab 1ba")]
    [InlineData("0ab 1bc 2ca 0bs")]
    [InlineData("0cb 2ba 2bd 0ac 2ac")]
    public void Groups_that_users_put_into_each_other_end_alike_for_all(string steps)
    {
        World[] worlds = [StartOnline(), StartOnline(), StartOnline()];
        int[] things = [.. Enumerable.Range(0, 4).Select(i => Spawn(worlds[i % 3], new Vector3(i, 0, 0)).GetNetworkViewId())];
        Run(0.5f);
        Relay.Delay = 0.1;
        foreach (string step in steps.Split(' '))
            In(worlds[step[0] - '0'], () =>
            {
                NetworkObject thing = Find(step[1]), place = Find(step[2]);
                thing.Get<NetView>()!.TryTakeOver();
                place.AdoptChild(thing, Vector3.UnitY, Quaternion.Identity, Vector3.Zero);
            });
        Run(3);
        Assert.Single(worlds.Select(Describe).Distinct());

        NetworkObject Find(char name) => name == 's' ? GameManager.Instance.GetStage()! : NetManager.Instance.FindNetviewById(things[name - 'a'])!.Get<NetworkObject>()!;
    }

    private static void ActAtRandom(World world, Random random, int[] groups)
    {
        List<Probe> probes = world.FindAll<Probe>();
        probes.RemoveAll(probe => groups.Contains(probe.GetNetworkViewId()));
        NetworkObject place = random.Next(3) == 0 ? StageOf(world) : NetManager.Instance.FindNetviewById(groups[random.Next(2)])!.Get<NetworkObject>()!;
        int action = random.Next(8);
        if (action <= 1 || probes.Count == 0)
        {
            Spawn(world, parent: place);
            return;
        }
        Probe probe = probes[random.Next(probes.Count)];
        probe.Get<NetView>()!.TryTakeOver();
        switch (action)
        {
            case 2 or 3 when !place.ContainsChild(probe):
                place.AdoptChild(probe, new Vector3(random.Next(5), 0, 0), Quaternion.Identity, Vector3.Zero);
                break;
            case 4:
                probe.Write("UM", random.Next(100));
                break;
            case 5:
                probe.Write(Probe.Blob, new byte[random.Next(1, 5000)]);
                break;
            case 6 when probe.IsComponentAttached(k_surface):
                probe.DetachComponent(k_surface);
                break;
            case 6:
                probe.AttachComponent(k_surface);
                break;
            case 7 when random.Next(3) == 0:
                NetManager.Instance.DestroyNetworkObject(probe.SceneObject);
                break;
        }
    }

    private static string Describe(World world) => In(world, () => string.Join("\n", world.FindAll<Probe>().OrderBy(probe => probe.GetNetworkViewId()).Select(probe =>
        $"{probe.GetNetworkViewId()} below {(probe.GetParent() as Probe)?.GetNetworkViewId()} {probe.IsComponentAttached(k_surface)} "
        + string.Join(' ', probe.Values.OrderBy(pair => pair.Key).Select(pair => $"{pair.Key}={(pair.Value is byte[] bytes ? bytes.Length : pair.Value)}")))));
}
