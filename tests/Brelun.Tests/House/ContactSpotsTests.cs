using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.House;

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

    /// <summary>One flies over the table, where the sun's shadow of it is seen, the other where the sun doesn't get.</summary>
    [Fact]
    public void What_flies_in_the_sun_has_one_shadow()
    {
        World world = Start();
        world.Xr.Rig.Head = new Pose(new Vector3(0, 1.6f, 0), Rotation.FromEuler(30, 0, 0));
        SpawnToy<RigidBody>(world, ToysItems.SoccerBall, new Vector3(-0.1f, 1.4f, 1));
        RigidBody inShade = SpawnToy<RigidBody>(world, ToysItems.SoccerBall, new Vector3(0.3f, 1.4f, -1.35f));
        Run(0.1f);
        MeshRenderer spot = Assert.Single(world.FindAll<MeshRenderer>(), look => look is { IsEnabled: true, SceneObject.Name: "Spot" });
        Assert.True(Vector3.Distance(spot.Transform.Position, inShade.Position with { Y = 0 }) < 0.02f);
    }

    /// <summary>Rows of the picture follow each other from the tail to the nose.</summary>
    [Fact]
    public void An_airplane_throws_the_shadow_of_its_wings()
    {
        World world = Start();
        SpawnToy<RigidBody>(world, ToysItems.Biplane, new Vector3(0.3f, 1.2f, -1.35f));
        Run(0.1f);
        MeshRenderer spot = Assert.Single(world.FindAll<MeshRenderer>(), look => look is { IsEnabled: true, SceneObject.Name: "Spot" });
        Texture shadow = spot.Material!.Texture!;
        int[] widths = [.. shadow.Pixels.Chunk(4 * shadow.Width).Select(static row => row.Chunk(4).Count(static point => point[3] > 100))];
        int wings = Array.IndexOf(widths, widths.Max());
        Assert.InRange(wings, shadow.Height / 2, shadow.Height * 3 / 4);
        Assert.InRange(widths[wings - shadow.Height / 4], 1, widths[wings] / 3);
        // The first row is seen where the upper edge of a picture is.
        Mesh plate = spot.Mesh!;
        Assert.All(plate.Vertices.Zip(plate.TexturePoints), static corner => Assert.Equal(corner.First.Z > 0 ? 0 : 1, corner.Second.Y));
    }

    [Fact]
    public void Each_member_of_a_group_has_a_spot_of_its_own()
    {
        World world = Start();
        NetworkObject group = SpawnItem<NetworkObject>(world, InternalItems.EmptyGroup, new Vector3(0, 0.05f, -1.2f));
        foreach (float x in (float[])[-0.5f, 0.5f])
        {
            NetworkObject ball = SpawnToy<NetworkObject>(world, ToysItems.SoccerBall, new Vector3(x, 0.05f, -1.2f));
            In(world, () => group.AdoptChild(ball, new Vector3(x, 0, 0), Quaternion.Identity, Vector3.Zero));
        }
        In(world, () => group.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT));
        Run(1);
        MeshRenderer[] spots = [.. world.FindAll<MeshRenderer>().Where(look => look is { IsEnabled: true, SceneObject.Name: "Spot" })];
        Assert.Equal(2, spots.Length);
        Assert.All(spots, spot => Assert.True(spot.Transform.LocalScale.X < 0.1f));
    }
}
