using Brelun.Manipulation;
using Brelun.UI;

namespace Brelun.Tests.Sharing;

/// <summary>
/// Somebody comes in while another works on things. What their owner tells the newcomer may then be older than what he has
/// just heard from whoever changes them.
/// </summary>
public sealed class NewcomerTests : RoomTest
{
    /// <summary>Frames, one thing of each kind in each: the owner hears of the newcomer in the middle of them.</summary>
    private const int k_moments = 15;

    private const NETWORK_COMPONENT_ID k_surface = NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT;

    private static readonly string[] s_changes = ["value", "author", "surface", "parent", "scale", "lock"];

    /// <summary>All of it reaches the others within a frame.</summary>
    [Fact]
    public void Who_comes_and_goes_while_nobody_looks_leaves_no_trace()
    {
        World stays = StartOnline(), slow = StartOnline();
        Asleep.Add(slow);
        GoHome(StartOnline());
        Run(1);
        Asleep.Remove(slow);
        Run(1);
        Assert.Equal((2, 2), (stays.FindAll<Player>().Count(), slow.FindAll<Player>().Count()));
    }

    /// <summary>The relay knows of the things there, but not what they are.</summary>
    [Fact]
    public void Who_was_alone_and_is_back_right_after_a_crash_finds_all_of_the_scene()
    {
        World crashed = StartOnline();
        Probe probe = Spawn(crashed, Vector3.UnitX);
        In(crashed, () => probe.Write("UM", 7));
        Run(30);
        Asleep.Add(crashed);
        World back = Start(data: crashed.Data);
        EnterDen(back);
        for (int i = 0; i < 60; i++)
        {
            Run(0.1f);
            Assert.DoesNotContain(back.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().StartsWith("The scene may lack", StringComparison.Ordinal));
        }
        Assert.Equal(7, Assert.Single(back.FindAll<Probe>()).Values["UM"]);
    }

    [Fact]
    public void Who_comes_in_while_things_change_sees_them_as_everybody_does()
    {
        World other = StartOnline(), owner = StartOnline(), newcomer = Start();
        World[] worlds = [other, owner, newcomer];
        Array.ForEach(worlds, world => In(world, Cube.AddToCatalogue));
        int[] groups = [Spawn(owner).GetNetworkViewId(), Spawn(owner).GetNetworkViewId()];
        (string What, int Thing)[][] moments =
            [.. Enumerable.Range(0, k_moments).Select(_ => s_changes.Select(what => (what, SpawnFor(what))).ToArray())];
        Array.ForEach(moments, things => Change(owner, things, isFirst: true));
        Run(2);

        Relay.Delay = 0.1;
        EnterDen(newcomer);
        while (!newcomer.Room.IsInRoom)
            Step();
        foreach ((string, int)[] things in moments)
        {
            Change(other, things, isFirst: false);
            Step();
        }
        Run(3);
        string[] seen = [.. worlds.Select(world => In(world, () => string.Join('\n', moments.SelectMany(things => things).Select(Describe))))];
        Assert.Equal(seen[0], seen[1]);
        Assert.Equal(seen[0], seen[2]);

        int SpawnFor(string what) => what == "value"
            ? Spawn(owner).GetNetworkViewId()
            : In(owner, () => Cube.Spawn(Vector3.UnitY).Get<NetworkObject>()!.GetNetworkViewId());

        void Change(World world, (string, int)[] things, bool isFirst) => In(world, () =>
        {
            foreach ((string what, int thing) in things)
                ChangeOne(what, Find(thing), Find(groups[isFirst ? 0 : 1]), isFirst);
        });
    }

    private static void ChangeOne(string what, NetworkObject thing, NetworkObject group, bool isFirst)
    {
        if (what is "surface" or "parent")
            thing.Get<NetView>()!.TryTakeOver();
        switch (what)
        {
            case "value": ((Probe)thing).Write("UM", isFirst ? 1 : 2); break;
            case "author": thing.AddAuthor(new ObjectAuthor(ObjectAuthor.Source_Type.BRELUN, isFirst ? "first" : "second")); break;
            case "surface" when isFirst: thing.AttachComponent(k_surface); break;
            case "surface": thing.DetachComponent(k_surface); break;
            case "parent": group.AdoptChild(thing, Vector3.UnitY, Quaternion.Identity, Vector3.Zero); break;
            case "scale": thing.Get<Interactible>()!.LocalScaleTo(isFirst ? 2 : 3); break;
            case "lock": thing.Get<Interactible>()!.SetIsLockedLocal(isFirst); break;
        }
    }

    private static string Describe((string What, int Id) thing)
    {
        NetworkObject seen = Find(thing.Id);
        object? value = thing.What switch
        {
            "value" => ((Probe)seen).Values.GetValueOrDefault("UM"),
            "author" => string.Join(',', seen.GetAuthorsListSerialized()),
            "surface" => seen.IsComponentAttached(k_surface),
            "parent" => seen.GetParent()?.GetNetworkViewId(),
            "scale" => seen.Get<Interactible>()!.m_currentScale,
            _ => seen.Get<Interactible>()!.m_isLockedToTransform,
        };
        return $"{thing.What} {thing.Id} {value}";
    }

    private static NetworkObject Find(int id) => NetManager.Instance.FindNetviewById(id)!.Get<NetworkObject>()!;
}
