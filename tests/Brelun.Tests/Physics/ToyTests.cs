using System.Numerics;
using Brelun.Core;
using Brelun.Physics;
using Platform.Physics;
using Platform.Scene;

namespace Brelun.Tests.Physics;

public class ToyTests : RoomTest
{
    public static TheoryData<ToysItems> Toys =>
    [
        ToysItems.Horse, ToysItems.Biplane, ToysItems.Glider, ToysItems.Harrier, ToysItems.FlyingCar, ToysItems.SoccerCar, ToysItems.BlueDragon, ToysItems.SoccerBall,
    ];

    /// <summary>Also that its colliders are where its picture is: else it would float or sink in.</summary>
    [Theory]
    [MemberData(nameof(Toys))]
    public void Each_toy_falls_on_its_feet_and_rests(ToysItems item)
    {
        World world = Start();
        SceneObject toy = In(world, () =>
        {
            SceneObject floor = world.CreateObject("floor");
            floor.Layer = Layers.Floor;
            floor.Transform.Position = new Vector3(0, 99.5f, 0);
            floor.Add<BoxCollider>(box => box.Size = new Vector3(10, 1, 10));
            return ItemManager.Instance.Spawn((int)item, ItemType.Toys, new Vector3(0, 100.1f, 0), Quaternion.Identity, 0)!;
        });
        Run(4);
        Assert.True(toy.Transform.Up.Y > 0.9f, $"it lies on its side: {toy.Transform.Up}");
        Assert.True(toy.Get<PhysicsComponent>()!.IsSleeping(), $"it still moves: {toy.Get<PhysicsComponent>()!.GetVelocity()}");
        float lowest = toy.GetAllBelow<Platform.Graphics.MeshRenderer>().SelectMany(part => part.Mesh!.Vertices.Select(part.Transform.ToWorldPoint)).Min(point => point.Y);
        Assert.Equal(100, lowest, 0.004f);
    }
}
