using Brelun.Content;
using Brelun.Manipulation;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models.Gltf;

namespace Brelun.Tests.Voxels;

public sealed class ScanningTests : RoomTest
{
    [Theory]
    [InlineData(1024, 1, 1, 1, 10, 10, 10)]
    [InlineData(2048, 2, 1, 0, 64, 32, 1)]
    [InlineData(2048, 0, 1, 2, 1, 32, 64)]
    [InlineData(7, 0, 0, 3, 1, 1, 7)]
    public void The_grid_keeps_proportions_within_the_budget(int budget, float width, float height, float depth, int x, int y, int z)
    {
        SceneObjectVoxelScanner.CalculateSizesForBudget(budget, 1, new Vector3(width, height, depth), out int sizeX, out int sizeY, out int sizeZ, out float voxelSize);
        Assert.Equal((x, y, z), (sizeX, sizeY, sizeZ));
        Assert.Equal(1f / Math.Max(x, Math.Max(y, z)), voxelSize, 1e-6f);
    }

    /// <summary>Turned and scaled things give the same model as those that stand straight.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void A_box_becomes_its_walls_or_a_solid_block(bool fillInside, bool isWaitedFor)
    {
        World world = Start();
        var waiter = new Waiter();
        VoxelVolume volume = In(world, () =>
        {
            SceneObject box = MakeBox(world);
            box.Transform.SetPose(new Vector3(3, 1, 2), Rotation.FromEuler(20, 50, 70));
            box.Transform.LocalScale = new Vector3(2, 1, 1);
            VoxelVolume volume = MakeVolume(world);
            new SceneObjectVoxelScanner().Scan(box, 2000, true, 0.2f, fillInside, Colour.White, false, volume, false, isWaitedFor ? waiter : null);
            return volume;
        });
        for (int i = 0; isWaitedFor && i < 500 && !waiter.IsDone; i++)
        {
            Step();
            Thread.Sleep(1);
        }
        Assert.Equal(isWaitedFor, waiter.IsDone);
        In(world, volume.GetCurrentFrame().ForceComplete);
        Assert.Equal(new VoxelGrid(20, 10, 10), volume.Size);
        Assert.Equal(0.01f, volume.VoxelSize, 1e-6f);
        int solid = 0;
        for (int x = 0; x < 20; x++)
            for (int y = 0; y < 10; y++)
                for (int z = 0; z < 10; z++)
                    solid += volume.GetVoxelExistsAtArrayPosition(x, y, z) ? 1 : 0;
        Assert.Equal(fillInside, volume.GetVoxelExistsAtArrayPosition(10, 5, 5));
        Assert.InRange(solid, fillInside ? 1300 : 700, fillInside ? 2000 : 1100);
        Assert.Equal(new Colour32(255, 128, 0), FirstOn(volume).Color);
        if (fillInside)
            Assert.Equal(Colour32.White, volume.GetVoxelAtArrayPosition(10, 5, 5)!.Value.Color);
    }

    [Fact]
    public void Saved_things_get_a_preview_that_buttons_show_again()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        var toy = ItemManager.Instance.Spawn((int)ToysItems.Horse, ItemType.Toys, new Vector3(0, 1, 1), Quaternion.Identity, 0)!;
        var preview = PoolManager.Instance.GetVoxelPreviewInstance().Get<VoxelPreviewController>()!;
        Assert.False(preview.Scan(toy, serializeVolumeToo: false, null));
        Assert.False(preview.Scan(toy, serializeVolumeToo: true, null));
        Run(0.1f);
        toy.Get<Interactible>()!.GetBeacon()!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT);
        Assert.True(preview.Scan(toy, serializeVolumeToo: true, null));
        preview.ForceCompleteScan();
        VoxelPreview record = preview.GetSerializedPreview()!;
        Assert.InRange(record.serializedVolume!.ySize, 25, 40);
        Assert.True(preview.Get<VoxelVolume>()!.GetTriangleCount() > 200);

        SceneObject ball = ItemManager.Instance.Spawn((int)ToysItems.SoccerBall, ItemType.Toys, new Vector3(0, 1, 2), Quaternion.Identity, 0)!;
        Run(0.1f);
        ball.Get<Interactible>()!.GetBeacon()!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT);
        var other = PoolManager.Instance.GetVoxelPreviewInstance().Get<VoxelPreviewController>()!;
        other.SceneObject.SetParent(null);
        other.SceneObject.SetActive(true);
        // What it showed before must not come after it.
        Assert.True(other.Scan(ball, serializeVolumeToo: true, null));
        other.LoadPreview(record);
        Run(1);
        Assert.Equal(preview.Get<VoxelVolume>()!.GetTriangleCount(), other.Get<VoxelVolume>()!.GetTriangleCount());
    }

    [Fact]
    public void A_picture_becomes_one_layer_with_its_colours_in_place()
    {
        World world = Start();
        // Rows from the top: red, green, blue and white fields.
        byte[][] colours = [[255, 0, 0, 255], [0, 255, 0, 255], [0, 0, 255, 255], [255, 255, 255, 255]];
        byte[] pixels = [.. Enumerable.Range(0, 64).SelectMany(i => colours[i / 32 * 2 + i % 8 / 4])];
        var picture = In(world, () => world.Instantiate(BrelunImageModel.Template).Get<BrelunImageModel>()!);
        In(world, () => picture.InitializeWith(PictureFile.ToPng(8, 8, pixels), "png", null));
        Run(0.1f);
        VoxelVolume volume = In(world, () =>
        {
            VoxelVolume made = MakeVolume(world);
            new SceneObjectVoxelScanner().Scan(picture.SceneObject, 64, true, 0.2f, false, Colour.White, false, made, false, null);
            return made;
        });
        In(world, volume.GetCurrentFrame().ForceComplete);
        Assert.Equal(new VoxelGrid(8, 8, 1), volume.Size);
        Assert.Equal(["#FF0000", "#00FF00", "#0000FF", "#FFFFFF"], new[] { (1, 6), (6, 6), (1, 1), (6, 1) }.Select(place =>
        {
            Colour32 colour = volume.GetVoxelAtArrayPosition(place.Item1, place.Item2, 0)!.Value.Color;
            return $"#{colour.R:X2}{colour.G:X2}{colour.B:X2}";
        }));
    }

    [Fact]
    public void Specks_that_fly_from_a_thing_are_no_part_of_it()
    {
        World world = Start();
        SceneObject box = In(world, () =>
        {
            SceneObject made = MakeBox(world);
            world.CreateObject("Sparks", made).Add<ParticleSystem>(specks => (specks.StartSpeed, specks.Material) = (10, new Material(Shading.Unlit, Colour.White)));
            return made;
        });
        Run(0.3f);
        Assert.Equal(Vector3.One, In(world, () => SceneObjectVoxelScanner.Measure(box)).Size);
        var writer = new GltfWriter();
        In(world, () => writer.Add(box));
        Assert.Single(writer.Root.LogicalMeshes);
    }

    [Fact]
    public void A_long_scan_shows_what_it_has_found_so_far()
    {
        World world = Start();
        var scanner = new SceneObjectVoxelScanner();
        VoxelVolume volume = In(world, () =>
        {
            VoxelVolume made = MakeVolume(world);
            scanner.Scan(MakeBox(world), 4_000_000, false, 1, true, Colour.White, false, made, true, new Waiter());
            return made;
        });
        Step(28, frameTime: 0.1f);
        Assert.False(volume.GetCurrentFrame().HasVoxels());
        Step(6, frameTime: 0.1f);
        Assert.Equal((true, true), (scanner.IsScanning(), volume.GetCurrentFrame().HasVoxels()));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_moves_stands_still_while_it_is_scanned(bool isCancelled)
    {
        World world = Start();
        var scanner = new SceneObjectVoxelScanner();
        Dancer dancer = In(world, () => MakeBox(world).Add<Dancer>());
        In(world, () => scanner.Scan(dancer.SceneObject, 2000, true, 0.2f, false, Colour.White, false, MakeVolume(world), false, new Waiter()));
        Assert.False(dancer.IsPlayingAnimation());
        if (isCancelled)
            In(world, scanner.CancelScan);
        else
            Run(1);
        Assert.True(dancer.IsPlayingAnimation());
    }

    [Fact]
    public void A_model_that_waits_for_its_frames_shows_nothing_yet()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        SceneObject model = world.Instantiate(VoxelTemplates.Model);
        var preview = PoolManager.Instance.GetVoxelPreviewInstance().Get<VoxelPreviewController>()!;
        Assert.False(preview.Scan(model, serializeVolumeToo: false, null));
    }

    /// <summary>A ray along one of its faces can meet it again and again at places that round to the same.</summary>
    [Fact]
    public void A_cube_that_is_not_quite_true_becomes_voxels_from_wherever_it_is_seen()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        SceneObject cube = MakeBox(world);
        Mesh box = Primitives.Box;
        Vector3[] corners = [.. box.Vertices.Select(corner => 2 * corner switch
        {
            { X: > 0, Y: > 0, Z: > 0 } => corner + new Vector3(-5e-7f, 0, 5e-7f),
            { X: > 0, Y: > 0 } => corner + new Vector3(0, 0, 5e-7f),
            _ => corner,
        })];
        cube.Get<MeshRenderer>()!.Mesh = new Mesh { Vertices = corners, Normals = box.Normals, SubMeshes = box.SubMeshes };
        VoxelVolume volume = MakeVolume(world);
        var random = new Random(1);
        for (int i = 0; i < 1000; i++)
        {
            var angles = new Vector3(random.Next(-180, 180), random.Next(-180, 180), random.Next(-180, 180));
            var place = new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle());
            cube.Transform.SetPose(place * 4, i % 4 > 0 ? Quaternion.Identity : Rotation.FromEuler(angles.X, angles.Y, angles.Z));
            cube.Transform.LocalScale = new Vector3(0.1f + random.NextSingle());
            new SceneObjectVoxelScanner().Scan(cube, 343, true, 0.16f, fillInside: i % 2 == 0, Colour.White, false, volume, false, null);
        }
        volume.GetCurrentFrame().ForceComplete();
        Assert.True(volume.GetCurrentFrame().HasVoxels());
    }

    private static SceneObject MakeBox(World world)
    {
        SceneObject box = world.CreateObject("Box");
        box.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (Primitives.Box, new Material(Shading.Lit, new Colour(1, 0.5f, 0))));
        return box;
    }

    private static VoxelVolume MakeVolume(World world)
    {
        VoxelVolume volume = world.Instantiate(VoxelTemplates.Model).Get<VoxelVolume>()!;
        volume.AddFrame(0);
        return volume;
    }

    private static Voxel FirstOn(VoxelVolume volume) => volume.GetCurrentFrame().VoxelArray!.First(voxel => voxel.Active);

    private sealed class Dancer : Component, I_ScannedModel
    {
        private bool m_isDancing = true;

        public bool IsPlayingAnimation() => m_isDancing;
        public void StopAnimation() => m_isDancing = false;
        public void PlayAnimation() => m_isDancing = true;
        public void PrepareForScan() { }
        public void ScanComplete() { }
    }

    private sealed class Waiter : I_VoxelScannerCallback
    {
        internal bool IsDone { get; private set; }

        public void ScanComplete() => IsDone = true;
        public void ProgressUpdate(float progress) => Assert.InRange(progress, 0, 1);
    }
}
