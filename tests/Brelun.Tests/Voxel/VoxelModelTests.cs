using Brelun.Manipulation;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;
using Platform.Scene;

namespace Brelun.Tests.Voxel;

public class VoxelModelTests : RoomTest
{
    private static VoxelVolumeController SpawnModel(World world, int size = 12, int maxChunk = 5, Action<VoxelVolume>? setUp = null) => In(world, () =>
    {
        var model = ItemManager.Instance.Spawn((int)InternalItems.VoxelVolume, ItemType.Internal, Vector3.Zero, Quaternion.Identity, 0)!.Get<VoxelVolumeController>()!;
        VoxelVolume volume = model.GetVoxelVolume();
        volume.VoxelSize = 0.01f;
        volume.UpdateCurrentFrameSize(size, size, size, clearData: true);
        volume.AddFrame(0);
        model.SetMaxChunkSize(maxChunk);
        setUp?.Invoke(volume);
        volume.CreateChunks(onlyAllocate: true);
        return model;
    });

    private static void Edit(VoxelVolumeController model, Action<VoxelPendingOperationQueue> fill)
    {
        VoxelPendingOperationQueue queue = model.GetVoxelVolume().GetNewPendingOperationsQueue(64);
        fill(queue);
        model.GetVoxelVolume().ApplyPendingOperationQueue(queue);
    }

    private static VoxelVolumeController On(World world, VoxelVolumeController model) =>
        In(world, () => world.Room.FindView(model.GetNetworkViewId())!.Get<VoxelVolumeController>()!);

    private static VoxelEngine.Voxel[] VoxelsOf(VoxelVolumeController model) =>
        [.. model.GetVoxelVolume().GetCurrentFrame().VoxelArray!.Select(voxel => voxel.Active ? voxel : default)];

    /// <summary>What every stroke leaves on screen must be what meshing everything anew would show.</summary>
    [Theory]
    [InlineData(MeshingMode.Greedy)]
    [InlineData(MeshingMode.Marching)]
    [InlineData(MeshingMode.Smooth)]
    public void Chunks_meshed_stroke_by_stroke_equal_a_fresh_model(MeshingMode mode)
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world, setUp: volume => volume.MeshingMode = mode);
        var random = new Random(4);
        for (int stroke = 0; stroke < 30; stroke++)
        {
            In(world, () => Edit(model, queue =>
            {
                VoxelPoint a = Point(), b = Point();
                var colour = new Colour(random.NextSingle(), 0.5f, 0.5f);
                switch (random.Next(4))
                {
                    case 0: queue.SetAddBox(new VoxelBox(a, b).BottomLeftFront, new VoxelBox(a, b).TopRightBack, colour); break;
                    case 1: queue.SetRemoveSphere(a, random.NextSingle() * 4); break;
                    case 2: queue.SetAddSphere(a, random.NextSingle() * 3, colour); break;
                    default: queue.SetVoxel(colour, a); break;
                }
            }));
            Step(1 + stroke % 3);
        }
        Step(10);
        Assert.Equal(Meshes(), In(world, () =>
        {
            model.GetVoxelVolume().CreateChunks(onlyAllocate: false);
            return Meshes();
        }));

        VoxelPoint Point() => new(random.Next(12), random.Next(12), random.Next(12));

        string[] Meshes() => [.. model.SceneObject.GetAllBelow<MeshRenderer>(inactiveToo: true).Select(renderer =>
            $"{renderer.SceneObject.Name}: {string.Join(' ', renderer.Mesh?.Vertices ?? [])} {string.Join(' ', renderer.Mesh?.Normals ?? [])} {string.Join(' ', renderer.Mesh?.Colours ?? [])}").Order()];
    }

    [Fact]
    public void Peers_see_a_finished_edit_and_late_ones_too()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = SpawnModel(a);
        Run(1);
        In(a, () =>
        {
            model.StartedEditing();
            Edit(model, queue => queue.SetAddSphere(new(6, 6, 6), 4, new Colour(1, 0.5f, 0)));
        });
        Run(0.5f);
        Assert.All(VoxelsOf(On(b, model)), voxel => Assert.False(voxel.Active));
        In(a, model.FinishedEditing);
        Run(2);
        World late = StartOnline();
        Run(3);
        foreach (World peer in new[] { b, late })
        {
            VoxelVolumeController copy = On(peer, model);
            Assert.Equal(VoxelsOf(model), VoxelsOf(copy));
            Assert.True(copy.IsReady);
            Assert.Equal(model.GetTriangleCount(), copy.GetTriangleCount());
            Assert.Equal(new Vector3(0.06f), copy.GetVoxelVolume().Pivot);
        }
    }

    [Fact]
    public void Another_scale_factor_leaves_a_model_as_large_as_it_was()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world, setUp: volume => volume.GetCurrentFrame().GenerateBasic(FillMode.BaseOnly));
        Interactible interactible = model.Get<Interactible>()!;
        In(world, () => interactible.LocalScaleTo(2));
        Run(1);
        Vector3 size = interactible.GetMeshBounds(false).Size;
        float voxel = model.GetVoxelVolume().VoxelSize;
        Assert.True(interactible.GetBeacon()!.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_VOXEL));

        In(world, () => model.ResetModelScale(1));
        Run(1);
        Assert.Equal(1, interactible.m_currentScale);
        Assert.Equal(voxel * 2, model.GetVoxelVolume().VoxelSize, 1e-5f);
        Assert.Equal(size.X, interactible.GetMeshBounds(false).Size.X, 1e-3f);
        Assert.True(size.X > 0.1f);
    }

    [Fact]
    public void A_change_of_all_colours_alone_survives_saving()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world, setUp: volume => volume.GetCurrentFrame().GenerateBasic(FillMode.BaseOnly));
        Run(1);
        VoxelEngine.Voxel[] changed = In(world, () =>
        {
            model.StartedEditing();
            Edit(model, queue => queue.SetAdjustAllColors(0.5f, 1, 0));
            model.GetVoxelVolume().GetCurrentFrame().ForceComplete();
            model.FinishedEditing();
            Assert.True(PersistenceManager.Instance.SaveToDisk("model", model.SceneObject, null));
            return VoxelsOf(model);
        });
        Assert.Equal(144, changed.Count(voxel => voxel.Color == new Colour32(128, 128, 128)));

        DataSave save = In(world, () => PersistenceManager.Instance.LoadDataFromDisk("model")!);
        VoxelVolumeController loaded = In(world, () => ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.One, Quaternion.Identity, 0)!.Get<VoxelVolumeController>()!);
        Run(1);
        Assert.Equal(changed, VoxelsOf(loaded));
    }

    [Fact]
    public void With_a_body_a_model_falls_and_rests_alike_on_both_peers()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = SpawnModel(a, setUp: volume => volume.GetCurrentFrame().GenerateBasic(FillMode.AllVoxels));
        Run(1);
        In(a, () =>
        {
            model.Transform.LocalPosition = new Vector3(-1, 0.5f, 0);
            model.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT);
        });
        Run(3);
        Transform copy = On(b, model).Transform;
        Assert.Equal(0.06f, model.Transform.LocalPosition.Y, 0.005f);
        Assert.True(Vector3.Distance(model.Transform.LocalPosition, copy.LocalPosition) < 0.01f, $"{model.Transform.LocalPosition} {copy.LocalPosition}");
    }

    [Fact]
    public void Undo_keeps_six_steps_and_a_new_step_ends_redo()
    {
        World world = Start();
        VoxelVolume volume = SpawnModel(world).GetVoxelVolume();
        In(world, () =>
        {
            for (int i = 0; i < 10; i++)
            {
                volume.RecordUndoForCurrentFrame();
                volume.SetVoxelAtArrayPosition(i, 0, 0, VoxelEngine.Voxel.Solid(Colour32.White));
            }
            for (int i = 0; i < 8; i++)
                volume.PerformUndoForCurrentFrame();
            Assert.False(volume.CanUndoCurrentFrame());
            Assert.Equal(4, Count());
            volume.PerformRedoForCurrentFrame();
            Assert.Equal(5, Count());
            volume.RecordUndoForCurrentFrame();
            Assert.False(volume.CanRedoCurrentFrame());
        });

        int Count() => volume.GetCurrentFrame().VoxelArray!.Count(voxel => voxel.Active);
    }

    [Fact]
    public void A_painting_is_one_picture_until_it_is_edited()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world);
        In(world, () =>
        {
            VoxelVolume volume = model.GetVoxelVolume();
            volume.UpdateCurrentFrameSize(8, 6, 1, clearData: true);
            model.SetMaxChunkSize(96);
            model.SetIs2DVoxel(true);
            volume.CreateChunks(onlyAllocate: true);
            Edit(model, queue => queue.SetVoxel(new Colour(1, 0, 0), new(3, 5, 0)));
        });
        Run(0.5f);
        MeshRenderer picture = Assert.Single(Shown());
        Texture texture = picture.Material!.Texture!;
        Assert.Equal((8, 6), (texture.Width, texture.Height));
        Assert.Equal([255, 0, 0, 255], texture.Pixels[(3 * 4)..(4 * 4)]);
        Assert.Equal(new Vector3(0.08f, 0.06f, 1), picture.Transform.LocalScale);
        In(world, model.StartedEditing);
        Assert.StartsWith("Ch ", Assert.Single(Shown()).SceneObject.Name);

        List<MeshRenderer> Shown() => [.. model.SceneObject.GetAllBelow<MeshRenderer>().Where(renderer => renderer.IsEnabled)];
    }

    [Fact]
    public void Rubbish_from_outside_changes_nothing()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world);
        Run(0.5f);
        Log.Expect("read");
        In(world, () =>
        {
            foreach (object? rubbish in new object?[] { new Vector3(float.NaN), new Vector3(5000), new Vector3(0, 1, 1), "text", null })
                model.OnPropertiesChanged(new PropertyTable { ["VOX_VOL_S"] = rubbish, ["VOX_CHU_S"] = rubbish });
            model.OnPropertiesChanged(new PropertyTable { ["VOX_N_F"] = int.MaxValue });
            model.OnPropertiesChanged(new PropertyTable { ["VOX_F-0"] = new byte[] { 1, 2, 3 } });
        });
        Run(0.5f);
        Assert.Equal(new VoxelGrid(12, 12, 12), model.GetVoxelVolume().Size);
        Assert.True(model.IsReady);
    }

    [Theory]
    [InlineData(45, 32, 23)]
    [InlineData(45, 16, 15)]
    [InlineData(32, 32, 32)]
    [InlineData(33, 32, 17)]
    [InlineData(90, 32, 30)]
    [InlineData(97, 32, 25)]
    [InlineData(40, 16, 14)]
    [InlineData(256, 96, 86)]
    [InlineData(7, 32, 7)]
    [InlineData(1, 32, 1)]
    public void Chunks_are_cut_so_that_the_last_is_nearly_full(int axis, int max, int expected) =>
        Assert.Equal(expected, Volume.CalculateOptimalChunkSizeFor(axis, max));

    [Fact]
    public void Blocks_hold_one_record_a_voxel_and_zeros_behind()
    {
        VoxelEngine.Voxel red = VoxelEngine.Voxel.Solid(new Colour32(255, 0, 0));
        byte[] blob = FrameBlob.Compress([red, default], new VoxelGrid(2, 1, 1), VoxelEngine.Voxel.SERIALIZATION_FORMAT.SRGB);
        using var plain = new MemoryStream();
        using (var gzip = new System.IO.Compression.GZipStream(new MemoryStream(blob), System.IO.Compression.CompressionMode.Decompress))
            gzip.CopyTo(plain);
        Assert.Equal([1, 255, 0, 0, 0, 0, 0, 0], plain.ToArray());
        VoxelEngine.Voxel[] order = [.. Enumerable.Range(1, 24).Select(i => new VoxelEngine.Voxel((VoxelState)(i % 3), i % 3 == 0 ? default : new Colour32((byte)i, 2, 3)))];
        Assert.Equal(order, FrameBlob.Decompress(FrameBlob.Compress(order, new VoxelGrid(2, 3, 4), default), new VoxelGrid(2, 3, 4), default));
    }

    [Theory]
    [InlineData(0, 1, 128, 128, 0, "C=1 CHM=32 CHU=<1, 64, 64> M=0 SH=0 2=True ME=2")]
    [InlineData(0, 45, 45, 45, 1, "C=1 CHM=32 CHU=<23, 23, 23> M=0 SH=0.2 2=False ME=0")]
    [InlineData(8, 86, 1, 86, 0, "C=2 CHM= CHU= M= SH= 2=True ME=2")]
    [InlineData(8, 85, 1, 86, 0, "C=2 CHM= CHU= M= SH= 2=False ME=0")]
    public void Old_models_are_brought_up_to_date(int version, int x, int y, int z, int mode, string expected)
    {
        VoxelVolumeController model = SpawnModel(Start());
        PropertyTable table = model.PerformDataModelConversion(version, new PropertyTable { ["VOX_VOL_S"] = new Vector3(x, y, z), ["VOX_C"] = 2, ["VOX_ME_R"] = mode })!;
        Assert.Equal(expected, $"C={Get("C")} CHM={Get("CHM")} CHU={Get("CHU_S")} M={Get("M")} SH={Get("SH")} 2={Get("2")} ME={Get("ME_R")}");

        object? Get(string key) => table.GetValueOrDefault("VOX_" + key);
    }
}
