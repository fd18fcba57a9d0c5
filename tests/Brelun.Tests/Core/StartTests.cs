using Brelun.Core;
using Brelun.Xr;
using Platform.Scene;

namespace Brelun.Tests.Core;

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
}
