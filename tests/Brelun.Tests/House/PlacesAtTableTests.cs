using Brelun.Xr;
using Platform.Maths;

namespace Brelun.Tests.House;

public sealed class PlacesAtTableTests : RoomTest
{
    [Fact]
    public void Everybody_stands_apart_and_looks_at_the_table()
    {
        World[] worlds = [.. Enumerable.Range(0, 10).Select(_ => StartOnline())];
        Pose[] heads = [.. worlds.Select(world => In(world, () => new Pose(GameCamera.main.Transform.Position, GameCamera.main.Transform.Rotation)))];
        for (int i = 0; i < heads.Length; i++)
        {
            Vector3 toTable = Vector3.Normalize(HomeRoom.TableTop with { Y = 0 } - heads[i].Position with { Y = 0 });
            Assert.InRange(Vector3.Dot(Vector3.Normalize(heads[i].Forward with { Y = 0 }), toTable), 0.95f, 1.01f);
            Assert.All(heads.Take(i), other => Assert.True(Vector3.Distance(other.Position, heads[i].Position) > 0.6f));
        }

        // Their own place is not theirs to keep in another room.
        In(worlds[1], () => NetManager.Instance.GoOffline());
        Run(3);
        Assert.Equal(Vector3.Zero, worlds[1].Xr.Rig.Head.Position with { Y = 0 });
    }

    [Fact]
    public void Who_is_first_in_a_room_stays_where_they_went()
    {
        World world = Start();
        var there = new Pose(new Vector3(1, 1.5f, -1), Quaternion.Identity);
        world.Xr.Rig.MoveTo(there);
        EnterDen(world);
        Run(3);
        Assert.Equal(there, world.Xr.Rig.Head);
    }
}
