using System.Runtime.CompilerServices;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Voxels;

public class FrameTests : VoxelTest
{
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
            $"{renderer.SceneObject.Name}: {string.Join(' ', renderer.Mesh?.Vertices ?? [])} {string.Join(' ', renderer.Mesh?.Normals ?? [])}"
            + $" {string.Join(' ', renderer.Mesh?.Colours ?? [])}").Order()];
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
                volume.SetVoxelAtArrayPosition(i, 0, 0, Voxel.Solid(Colour32.White));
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
    public void Undo_passes_over_strokes_that_met_nothing()
    {
        World world = Start();
        VoxelVolume volume = SpawnModel(world).GetVoxelVolume();
        In(world, () =>
        {
            for (int i = 0; i < 12; i++)
            {
                volume.RecordUndoForCurrentFrame();
                if (i % 3 == 0)
                    volume.SetVoxelAtArrayPosition(i, 0, 0, Voxel.Solid(Colour32.White));
            }
            for (int left = 3; left >= 0; left--)
            {
                volume.PerformUndoForCurrentFrame();
                Assert.Equal(left, volume.GetCurrentFrame().VoxelArray!.Count(voxel => voxel.Active));
            }
        });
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
        MeshRenderer picture = Assert.Single(Shown(model));
        Texture texture = picture.Material!.Texture!;
        Assert.Equal((8, 6), (texture.Width, texture.Height));
        // Quads show the first row below.
        Assert.Equal([255, 0, 0, 255], texture.Pixels[((5 * 8 + 3) * 4)..((5 * 8 + 4) * 4)]);
        // What is clear beside it would darken its rim otherwise.
        Assert.Equal([255, 0, 0, 0], texture.Pixels[((4 * 8 + 2) * 4)..((4 * 8 + 3) * 4)]);
        Assert.Equal(new Vector3(0.08f, 0.06f, 1), picture.Transform.LocalScale);
        In(world, model.StartedEditing);
        Assert.StartsWith("Ch ", Assert.Single(Shown(model)).SceneObject.Name);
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
        Voxel red = Voxel.Solid(new Colour32(255, 0, 0));
        byte[] blob = FrameBlob.Compress([red, default], new VoxelGrid(2, 1, 1), Voxel.SERIALIZATION_FORMAT.SRGB);
        using var plain = new MemoryStream();
        using (var gzip = new System.IO.Compression.GZipStream(new MemoryStream(blob), System.IO.Compression.CompressionMode.Decompress))
            gzip.CopyTo(plain);
        Assert.Equal([1, 255, 0, 0, 0, 0, 0, 0], plain.ToArray());
        Voxel[] order = [.. Enumerable.Range(1, 24).Select(i => new Voxel((VoxelState)(i % 3), i % 3 == 0 ? default : new Colour32((byte)i, 2, 3)))];
        Assert.Equal(order, FrameBlob.Decompress(FrameBlob.Compress(order, new VoxelGrid(2, 3, 4), default), new VoxelGrid(2, 3, 4), default));
    }

    [Fact]
    public void Frames_are_copied_moved_and_removed()
    {
        World world = Start();
        VoxelVolume volume = SpawnModel(world).GetVoxelVolume();
        In(world, () =>
        {
            // Each new frame is a copy of the one before it, with a voxel more.
            for (int i = 0; i < 3; i++)
            {
                if (i > 0)
                    volume.AddFrame(i);
                volume.SetVoxelAtArrayPosition(i, 0, 0, Voxel.Solid(Colour32.White));
            }
            Assert.Equal("1 2 [3]", Frames());
            volume.NextFrame();
            Assert.Equal("[1] 2 3", Frames());
            volume.MoveFrameLeft();
            volume.MoveFrameRight();
            Assert.Equal("2 [1] 3", Frames());
            volume.PrevFrame();
            volume.DestroyCurrentFrame();
            Assert.Equal("[1] 3", Frames());
            volume.SetFrame(1);
            volume.DestroyCurrentFrame();
            volume.DestroyCurrentFrame();
            Assert.Equal("[1]", Frames());
            volume.DestroyAllFrames();
            Assert.False(volume.IsReady());
        });

        string Frames()
        {
            Assert.Equal(Enumerable.Range(1, volume.NumFrames).Select(i => $"Frame {i}"), volume.Frames.Select(frame => frame.SceneObject.Name));
            return string.Join(' ', volume.Frames.Select(frame =>
                string.Format(frame.SceneObject.IsActive ? "[{0}]" : "{0}", frame.VoxelArray!.Count(voxel => voxel.Active))));
        }
    }

    /// <summary>Editors take the colliders away. Whoever opens and closes one without a stroke gets them back, and the picture too.</summary>
    [Fact]
    public void After_an_edit_colliders_and_pictures_return_even_if_nothing_was_drawn()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world, setUp: volume => volume.GetCurrentFrame().GenerateBasic(FillMode.AllVoxels));
        Run(0.5f);
        int colliders = Colliders();
        Assert.True(colliders > 1);
        In(world, () =>
        {
            model.StartedEditing();
            model.GetVoxelVolume().ChangeCollisionMode(CollisionMode.None, evaluateImmediately: true);
        });
        Assert.Equal(0, Colliders());
        In(world, () =>
        {
            model.GetVoxelVolume().ChangeCollisionMode(CollisionMode.MeshColliderConvex, evaluateImmediately: false);
            model.FinishedEditing();
        });
        Run(0.5f);
        Assert.Equal(colliders, Colliders());

        int Colliders() => model.SceneObject.GetAllBelow<MeshCollider>().Count();
    }

    /// <summary>Tools resize models, draw in them and make chunks in any order, while edits are still being applied.</summary>
    [Fact]
    public void Sizes_may_change_at_any_time()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world);
        VoxelVolume volume = model.GetVoxelVolume();
        Run(0.5f);
        foreach ((int size, int maxChunk) in new[] { (30, 4), (3, 32), (17, 9), (17, 3) })
            In(world, () =>
            {
                Edit(model, queue => queue.SetAddSphere(new(5, 5, 5), 4, Colour.White));
                Edit(model, queue => queue.SetAddSphere(new(2, 2, 2), 3, Colour.White));
                volume.UpdateCurrentFrameSize(size, size, size, clearData: true);
                volume.SetVoxelAtArrayPosition(size - 1, size - 1, size - 1, Voxel.Solid(Colour32.White));
                model.SetMaxChunkSize(maxChunk);
                if (size != 3)
                    volume.CreateChunks(onlyAllocate: false);
                world.Step(1 / 72f);
            });
        Run(0.5f);
        In(world, () => volume.UpdateCurrentFrameSize(4, 4, 4, clearData: true));
        In(world, () => volume.SetVoxelAtArrayPosition(3, 3, 3, Voxel.Solid(Colour32.White)));
        Run(0.5f);
        Assert.True(volume.IsReady());
        Assert.Equal(12, volume.GetTriangleCount());
    }

    [Fact]
    public void Edits_handed_over_before_a_preview_outlast_it()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world);
        Frame frame = model.GetVoxelVolume().GetCurrentFrame();
        In(world, () =>
        {
            for (int i = 0; i < 3; i++)
                Edit(model, queue => queue.SetVoxel(Colour.White, new(i, 0, 0)));
            frame.StartUsingPreviewBufer();
            Edit(model, queue => queue.SetAddBox(new(0, 5, 0), new(11, 11, 11), Colour.White));
            frame.ForceComplete();
            Assert.Equal(3, VoxelsOf(model).Count(voxel => voxel.Active));
            // A line's box reaches past the model.
            frame.RevertChangesToPreviewBuffer(new VoxelBox(-3, 6, -3, 12, 12, 12));
            frame.ApplyPreviewChangesToRealBuffer(new VoxelBox(0, 0, 0, 12, 12, 12));
            frame.StopUsingPreviewBuffer();
        });
        Assert.Equal(3 + 144, VoxelsOf(model).Count(voxel => voxel.Active));
    }

    /// <summary>A brush is saved, something else is copied into it, and the saved one comes back.</summary>
    [Theory]
    [InlineData(3, 1, 4)]
    [InlineData(2, 3, 2)]
    public void A_snapshot_restores_a_model_that_has_changed_since(int x, int y, int z)
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world);
        VoxelVolume volume = model.GetVoxelVolume();
        var receiver = new SnapshotReceiver();
        In(world, () =>
        {
            volume.UpdateCurrentFrameSize(3, 1, 4, clearData: true);
            volume.CreateChunks(onlyAllocate: true);
            TestModels.Random(new VoxelGrid(3, 1, 4), 5).CopyTo(volume.GetCurrentFrame().VoxelArray!, 0);
            volume.GenerateSerializedVolume(receiver);
            volume.ForceCompleteSerializeVolume();
            volume.UpdateCurrentFrameSize(x, y, z, clearData: true);
            volume.LoadFromSerializedVolume(receiver.Result!, useThreading: false);
        });
        Assert.Equal(TestModels.Random(new VoxelGrid(3, 1, 4), 5), VoxelsOf(model));
    }

    /// <summary>Then the stroke is neither lost nor left out of what is saved: it waits until it can be compressed.</summary>
    [Fact]
    public void A_frame_that_fails_to_compress_is_shared_and_saved_later()
    {
        World ann = StartOnline(), ben = StartOnline();
        VoxelVolumeController model = SpawnModel(ann);
        Frame frame = model.GetVoxelVolume().GetCurrentFrame();
        In(ann, () =>
        {
            model.StartedEditing();
            Edit(model, queue => queue.SetAddBox(new(0, 0, 0), new(2, 2, 2), Colour.White));
            FormatOf(frame) = (Voxel.SERIALIZATION_FORMAT)99;
            model.FinishedEditing();
        });
        foreach (string error in (string[])["A task in the background failed", "invalid voxel format", "can't be compressed", "Couldn't save"])
            Log.Expect(error);
        Run(1);
        Assert.True(frame.IsDirty);
        Assert.False(In(ann, () => PersistenceManager.Instance.BuildDataSave(model.SceneObject, out _)));
        var receiver = new SnapshotReceiver();
        In(ann, () => model.GetVoxelVolume().GenerateSerializedVolume(receiver));
        Run(1);
        Assert.True(receiver is { HasHeard: true, Result: null });

        FormatOf(frame) = Voxel.SERIALIZATION_FORMAT.SRGB;
        Assert.True(In(ann, () => PersistenceManager.Instance.BuildDataSave(model.SceneObject, out _)));
        Run(1);
        Assert.Equal(27, VoxelsOf(On(ben, model)).Count(voxel => voxel.Active));
    }

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "m_serializationFormat")]
    private static extern ref Voxel.SERIALIZATION_FORMAT FormatOf(Frame frame);

    private sealed class SnapshotReceiver : I_VoxelVolumeSerializationComplete
    {
        internal SerializedVoxelVolume? Result { get; private set; }

        internal bool HasHeard { get; private set; }

        public void VolumeSerializationComplete(SerializedVoxelVolume? serializedVolume) => (HasHeard, Result) = (true, serializedVolume);
    }
}
