using Brelun.Manipulation;

namespace Brelun.Tests.Sharing;

/// <summary>Somebody takes things out of a group into which another one hangs them.</summary>
public sealed class UngroupingTests : RoomTest
{
    private readonly World m_maker, m_friend, m_other;
    private readonly Probe[] m_things;
    private readonly GroupController m_group;

    public UngroupingTests()
    {
        (m_maker, m_friend, m_other) = (StartOnline(), StartOnline(), StartOnline());
        m_things = [.. Enumerable.Range(0, 10).Select(i => Spawn(m_maker, new Vector3(i, 0, 0)))];
        m_group = SpawnItem<GroupController>(m_other, InternalItems.EmptyGroup, Vector3.Zero);
        Run(1);
    }

    [Fact]
    public void Who_groups_all_things_again_and_again_soon_has_none()
    {
        int freeTime = 0, timesFreed = 0;
        for (int second = 0; second < 100; second++)
        {
            foreach (Probe thing in m_things)
                Hang(m_other, thing, m_group);
            Run(0.5f);
            if (GroupedFor(m_friend) == m_things.Length)
            {
                timesFreed++;
                foreach (Probe thing in m_things)
                    Hang(m_friend, thing, StageOf(m_friend));
            }
            Run(0.5f);
            if (GroupedFor(m_friend) + GroupedFor(m_maker) == 0)
                freeTime++;
        }
        Assert.InRange(timesFreed, 1, 4);
        Assert.InRange(freeTime, 95, 100);
        // Who made them may group them at any time.
        Hang(m_maker, m_things[0], m_group);
        Run(1);
        Assert.All([m_maker, m_friend, m_other], world => Assert.Equal(1, GroupedFor(world)));
    }

    [Fact]
    public void Friends_who_put_a_thing_into_a_group_and_take_it_out_notice_nothing()
    {
        for (int i = 0; i < 2; i++)
        {
            Hang(m_other, m_things[0], m_group);
            Run(1.5f);
            Assert.All([m_maker, m_friend, m_other], world => Assert.Equal(1, GroupedFor(world)));
            Hang(m_friend, m_things[0], StageOf(m_friend));
            Run(1.5f);
            Assert.All([m_maker, m_friend, m_other], world => Assert.Equal(0, GroupedFor(world)));
        }
    }

    private int GroupedFor(World world) => SeenBy(world, m_group)!.GetChildrenCount();

    private static void Hang(World world, Probe thing, NetworkObject parent) => In(world, () =>
    {
        if (SeenBy(world, thing) is not { } seen || SeenBy(world, parent) is not { } holder || seen.GetParent() == holder)
            return;
        seen.Get<NetView>()!.TryTakeOver();
        holder.AdoptChild(seen, seen.Transform.LocalPosition, Quaternion.Identity, Vector3.Zero);
    });
}
