using System.Numerics;
using Brelun.Core;
using Brelun.Physics;
using Platform.Maths;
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

    [Fact]
    public void Toys_thrown_about_the_room_stay_in_it_and_come_to_rest()
    {
        World world = Start();
        var random = new Random(5);
        Vector3 Somewhere(float reach) => (new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * 2 - Vector3.One) * reach;
        var toys = new List<PhysicsComponent>();
        foreach (ToysItems item in Enumerable.Repeat(Toys, 5).SelectMany(all => all.Select(row => row.Data)))
            toys.Add(In(world, () => ItemManager.Instance.Spawn((int)item, ItemType.Toys, new Vector3(0, 1.7f, 0.8f) + Somewhere(0.7f), Rotation.FromEuler(Somewhere(180)), 0)!.Get<PhysicsComponent>()!));
        Run(0.1f);
        foreach (PhysicsComponent toy in toys)
            In(world, () => toy.SetVelocity_FixedUpdate(Somewhere(9)));
        Run(12);
        var room = Bounds.FromMinMax(new Vector3(-2.7f, 0, -2.9f), new Vector3(3.3f, 2.8f, 3.9f));
        Assert.All(toys, toy => Assert.True(room.Grown(0.01f).Contains(toy.GetPhysicsWorldPosition()), $"{toy} at {toy.GetPhysicsWorldPosition()}"));
        Assert.All(toys, toy => Assert.True(toy.GetVelocity().Length() < 0.1f, $"{toy} still moves by {toy.GetVelocity()}"));
    }
}
