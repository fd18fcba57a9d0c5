namespace Brelun.Tests.Sharing;

public sealed class RestingPlayerTests : RoomTest
{
    [Fact]
    public void Who_rests_among_others_has_nothing_to_say()
    {
        World[] worlds = [StartOnline(), StartOnline()];
        foreach (World world in worlds)
            In(world, () => _ = new Controls.Desk(world));
        Run(3);
        long[] before = Count();
        Run(1);
        Assert.Equal(before, Count());

        long[] Count() => [.. worlds.Select(world => world.Room.Traffic.MessagesOut)];
    }
}
