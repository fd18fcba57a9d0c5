using Brelun.Content;
using Brelun.Manipulation;
using Brelun.VoxelEngine;
using Platform.Graphics;

namespace Brelun.Tests.Content;

/// <summary>Whoever comes into a room later finds what the others see.</summary>
public sealed class LatecomerTests : CloudTest
{
    [Fact]
    public void They_see_things_of_every_kind_ready_in_their_group_and_who_drives()
    {
        World ann = Enter();
        Drop(ann, In(ann, () => ModelObjectTests.WriteBox(ann).ToBytes()));
        Drop(ann, PictureFile.ToPng(2, 1, [255, 0, 0, 255, 0, 0, 255, 255]));
        In(ann, () => Figures.Owl.Spawn(Vector3.UnitY, 0));
        In(ann, () => Make<TextNetworkObject>(InternalItems.TextLabel).SetText("Hi"));
        foreach (ToysItems toy in EveryToyTests.Toys.Select(row => row.Data))
            SpawnToy<NetworkObject>(ann, toy, Vector3.UnitY);
        Run(2);
        NetworkObject[] things = [.. StageOf(ann).GetChildren().Where(static thing => !thing.IsPartOfPerson)];
        GroupController group = In(ann, () => Make<GroupController>(InternalItems.EmptyGroup));
        for (int i = 0; i < things.Length; i++)
            In(ann, () => group.AdoptChild(things[i], new Vector3(i, 0, 0), Quaternion.Identity, Vector3.Zero));
        var driven = SpawnToy<NetworkObject>(ann, ToysItems.FlyingCar, new Vector3(0, 1, 1));
        Run(1);
        Board(ann, driven);
        Run(1);

        World late = Enter();
        Run(2);
        Assert.True(SeenBy(late, driven)!.Get<InputSocket>()!.IsConnected());
        Assert.True(things.Length > 10);
        Assert.All(things, thing =>
        {
            NetworkObject seen = SeenBy(late, thing)!;
            Assert.Equal(group.GetNetworkViewId(), seen.GetParent()?.GetNetworkViewId());
            Assert.Equal(thing.Transform.LocalPosition, seen.Transform.LocalPosition, static (a, b) => Vector3.Distance(a, b) < 0.01f);
            Assert.True(seen.IsReady, $"{thing}");
        });
    }

    private static T Make<T>(InternalItems item) where T : NetworkObject =>
        ItemManager.Instance.Spawn((int)item, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0)!.Get<T>()!;

    private World Enter()
    {
        World world = StartWithCloud();
        EnterDen(world);
        Run(4);
        return world;
    }

    private void Drop(World world, byte[] file)
    {
        string path = Path.GetTempFileName();
        File.WriteAllBytes(path, file);
        In(world, () => world.DropFile(path));
        Run(2);
        File.Delete(path);
    }
}
