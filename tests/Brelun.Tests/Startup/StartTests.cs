namespace Brelun.Tests.Startup;

public sealed class StartTests : RoomTest
{
    [Fact]
    public void A_program_starts_in_the_offline_room_with_one_stage_and_one_player()
    {
        World world = Start();

        In(world, () =>
        {
            Assert.False(NetManager.Instance.IsOnline);
            Assert.True(NetManager.Instance.IsMasterClient);
            Assert.Equal("Offline_Room", world.Room.RoomName);
            Assert.Single(world.FindAll<Stage>());
            Player player = Assert.Single(world.FindAll<Player>());
            Assert.Equal("Player1", player.GetName());
            Assert.Equal("/Stage/Players/Player1", player.SceneObject.Path);
            Assert.Equal(0, GameManager.Instance.m_stage!.GetItemCount());
        });
    }

    [Fact]
    public void A_program_may_start_in_an_online_room()
    {
        World first = Start("Den"), second = Start("Den");

        Assert.True(In(first, () => NetManager.Instance is { IsOnline: true, IsMasterClient: true }));
        Assert.Equal("Den", second.Room.RoomName);
        Assert.Single(second.FindAll<Stage>());
        Assert.Equal(2, second.FindAll<Player>().Count);

        Relay.ShutDown();
        World alone = Start("Den");
        Run(3);
        Assert.Equal("Offline_Room", alone.Room.RoomName);
    }
}
