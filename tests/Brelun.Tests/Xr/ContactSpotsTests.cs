using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Xr;

public sealed class ContactSpotsTests : RoomTest
{
    /// <summary>Over the bare floor, and over the rug, which nothing touches.</summary>
    [Theory]
    [InlineData(0.3f, -1.35f)]
    [InlineData(-1.9f, 0.2f)]
    public void Below_what_flies_a_spot_is_seen_where_it_will_land(float x, float z)
    {
        World world = Start();
        RigidBody ball = SpawnToy<RigidBody>(world, ToysItems.SoccerBall, new Vector3(x, 1.2f, z));
        Run(0.1f);
        Assert.True(ball.Position.Y > 0.9f);
        MeshRenderer spot = Assert.Single(world.FindAll<MeshRenderer>(), look => look is { IsEnabled: true, SceneObject.Name: "Spot" });
        Vector3 place = spot.Transform.Position;
        Assert.True(Vector3.Distance(place, new Vector3(x, 0, z)) < 0.02f, $"{place}");
        Assert.True(place.Y > HomeRug.HeightNear(new Vector3(x, 0, z), 0));
        Assert.InRange(spot.Transform.LocalScale.X, 0.02f, 0.08f);
    }
}
