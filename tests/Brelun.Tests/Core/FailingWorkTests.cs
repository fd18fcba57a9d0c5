using System.Runtime.CompilerServices;
using Brelun.Content;
using Brelun.UI;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.Core;

/// <summary>Whatever goes wrong beside the scene, its user hears of it and can go on.</summary>
public sealed class FailingWorkTests : VoxelTest
{
    private const string k_failure = "no luck";

    [Fact]
    public void A_moving_picture_that_cannot_be_read_ends_in_a_message()
    {
        World world = Start();
        byte[] dance = new GifSketch(20, 10).Add(10).Add(20).ToFile();
        (bool isShown, bool hasFailed) = (false, false);
        BrelunImageModel picture = In(world, () => world.Instantiate(BrelunImageModel.Template).Get<BrelunImageModel>()!);
        FailIn(world, () => picture.InitializeWith(dance, "gif", () => isShown = true, () => hasFailed = true));
        Assert.Equal((false, true), (isShown, hasFailed));

        In(world, () => picture.InitializeWith(dance, "gif", () => isShown = true));
        Run(0.1f);
        Assert.True(isShown);
    }

    [Fact]
    public void A_stroke_that_cannot_be_packed_is_told_and_comes_with_the_next()
    {
        World ann = StartOnline(), ben = StartOnline();
        VoxelVolumeController model = SpawnModel(ann);
        FailIn(ann, () => Draw(model, 0));
        Assert.Contains("can't be<br>shared or saved yet", ToldTo(ann));
        In(ann, () => Draw(model, 1));
        Run(0.5f);
        Assert.Equal(2, VoxelsOf(On(ben, model)).Count(voxel => voxel.Active));
    }

    [Fact]
    public void A_figure_that_cannot_be_unpacked_is_told_and_the_next_stroke_brings_it()
    {
        World ann = StartOnline(), ben = StartOnline();
        VoxelVolumeController model = SpawnModel(ann);
        Run(0.5f);
        FailIn(ben, () => In(ann, () => Draw(model, 0)));
        Assert.Contains("A part of a figure<br>can't be read", ToldTo(ben));
        In(ann, () => Draw(model, 1));
        Run(0.5f);
        Assert.Equal(2, VoxelsOf(On(ben, model)).Count(voxel => voxel.Active));
    }

    [Fact]
    public void A_thumbnail_that_cannot_be_read_gives_way_to_the_sign_for_a_missing_one()
    {
        World world = Start();
        Probe thing = Spawn(world);
        In(world, () => PersistenceManager.Instance.SaveToDisk("items/A/01", thing.SceneObject, new VoxelPreview { title = "Thing" }));
        In(world, () => PersistenceManager.Instance.FinishWrites());
        byte[] whole = world.Data.Read("items/A/01.prev")!;
        var reader = new Reader();
        Log.Expect("Load data - Failed");
        foreach (byte[] content in (byte[][])[[1, 2, 3], whole])
        {
            world.Data.Write("items/A/01.prev", content);
            In(world, () => PersistenceManager.Instance.LoadPreviewFromDiskAsync("items/A/01", reader, null));
            Run(0.1f);
        }
        Assert.Equal([null, "Thing"], reader.Titles);
    }

    [Fact]
    public void A_thing_that_cannot_be_scanned_whole_ends_the_scan()
    {
        World world = Start();
        var scanner = new SceneObjectVoxelScanner();
        var mesh = new Mesh("broken") { Vertices = Primitives.Box.Vertices, SubMeshes = Primitives.Box.SubMeshes, Colours = [default] };
        Log.Expect("A mesh can't be made into voxels");
        In(world, () =>
        {
            SceneObject thing = world.CreateObject("Thing");
            thing.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (mesh, new Material(Shading.Lit, Colour.White)));
            VoxelVolume volume = world.Instantiate(VoxelTemplates.Model).Get<VoxelVolume>()!;
            volume.AddFrame(0);
            scanner.Scan(thing, 2000, true, 0.2f, false, Colour.White, false, volume, false, new Waiter());
        });
        Run(0.5f);
        Assert.Equal((false, true), (scanner.IsScanning(), scanner.HasFailed));
    }

    private static void Draw(VoxelVolumeController model, int x)
    {
        model.StartedEditing();
        Edit(model, queue => queue.SetVoxel(Colour.White, new(x, 0, 0)));
        model.FinishedEditing();
    }

    private static string ToldTo(World world) => string.Join('\n', world.FindAll<FloatingText>().Select(text => text.m_myText!.m_text));

    /// <summary>All that the world begins in the background meanwhile throws.</summary>
    private void FailIn(World world, Action action)
    {
        MultithreadedTaskManager tasks = In(world, () => MultithreadedTaskManager.Instance);
        TaskScheduler workers = WorkersOf(tasks);
        WorkersOf(tasks) = new FailingWorkers();
        Log.Expect(k_failure);
        In(world, action);
        Run(0.2f);
        WorkersOf(tasks) = workers;
    }

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "m_workers")]
    private static extern ref TaskScheduler WorkersOf(MultithreadedTaskManager tasks);

    private sealed class FailingWorkers : TaskScheduler
    {
        protected override void QueueTask(Task task)
        {
            ActionOf(task) = new Action(static () => throw new InvalidOperationException(k_failure));
            ThreadPool.QueueUserWorkItem(_ => TryExecuteTask(task));
        }

        protected override bool TryExecuteTaskInline(Task task, bool taskWasPreviouslyQueued) => false;
        protected override IEnumerable<Task> GetScheduledTasks() => [];

        [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "m_action")]
        private static extern ref Delegate? ActionOf(Task task);
    }

    private sealed class Reader : I_PersistenceAsyncCallback
    {
        internal List<string?> Titles { get; } = [];

        public void PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters) =>
            Titles.Add((result as VoxelPreview)?.title);
    }

    private sealed class Waiter : I_VoxelScannerCallback
    {
        public void ProgressUpdate(float progress) { }
        public void ScanComplete() { }
    }
}
