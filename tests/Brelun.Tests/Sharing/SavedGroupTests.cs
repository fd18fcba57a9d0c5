using Brelun.Manipulation;
using Brelun.VoxelEngine;
using Platform.Maths;

namespace Brelun.Tests.Sharing;

public sealed class SavedGroupTests : RoomTest
{
    [Fact]
    public void What_lay_still_lies_there_again_after_loading()
    {
        World world = Start();
        ClearFloor(world);
        // They come to lean on an ear, and would fall over at a touch.
        for (int x = -3; x <= 3; x++)
            for (int z = -3; z <= 3; z++)
                In(world, () => Figures.Owl.Spawn(new Vector3(x, 1, z), 0));
        Run(8);
        Pose[] before = Poses();
        Assert.True(In(world, () => PersistenceManager.Instance.SaveToDisk("owls", StageOf(world).SceneObject, null)));
        In(world, () => StageOf(world).LoadStage("owls"));
        Run(6);

        Pose[] after = Poses();
        for (int i = 0; i < before.Length; i++)
        {
            Assert.True(Vector3.Distance(before[i].Position, after[i].Position) < 0.005f);
            Assert.True(before[i].Rotation.AngleTo(after[i].Rotation) < 2);
        }

        Pose[] Poses() => [.. world.FindAll<VoxelVolumeController>().Select(owl => new Pose(owl.Transform.Position, owl.Transform.Rotation))];
    }

    [Fact]
    public void A_locked_group_is_saved_unlocked_with_one_copy_of_equal_voxels()
    {
        World world = Start();
        NetworkObject group = In(world, () =>
        {
            var made = ItemManager.Instance.Spawn((int)InternalItems.EmptyGroup, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0)!.Get<NetworkObject>()!;
            made.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT);
            return made;
        });
        for (int i = 0; i < 2; i++)
        {
            NetworkObject model = In(world, () => Figures.Owl.Spawn(new Vector3(i, 0, 0), 0).Get<NetworkObject>()!);
            Run(1);
            In(world, () => group.AdoptChild(model, new Vector3(i, 0, 0), Quaternion.Identity, Vector3.Zero));
        }
        var interactible = group.Get<Interactible>()!;
        In(world, () => interactible.SetIsLockedLocal(true));
        Run(1);

        Assert.True(In(world, () => PersistenceManager.Instance.SaveToDisk("group", group.SceneObject, null)));

        Assert.True(interactible.IsLockedForTransform());
        DataSave save = In(world, () => PersistenceManager.Instance.LoadDataFromDisk("group"))!;
        Assert.Equal(false, save.persistentData.data!["INT_LK"]);
        Assert.Equal(2, save.persistentData.childPersistentData!.Count);
        string key = Assert.Single(save.binaryDataRepository.binaryDataHashmap.Keys);
        Assert.Matches("^[0-9A-F]{64}$", key);

        SceneObject copy = In(world, () => ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.Zero, Quaternion.Identity, 0))!;
        Run(1);
        using World.Visit visit = world.Enter();
        Assert.False(copy.Get<Interactible>()!.IsLockedForTransform());
        Assert.True(copy.Get<NetworkObject>()!.IsComponentAttached(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT));
        Assert.All(copy.GetAllBelow<VoxelVolumeController>(), model => Assert.True(model.GetTriangleCount() > 0));
        Assert.Equal(2, copy.GetAllBelow<VoxelVolumeController>().Count);
    }
}
