using Brelun.Manipulation;
using Brelun.UI;
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.VoxelEditor;

public sealed class VoxelizingTests : EditorTest
{
    private static readonly Colour32 s_orange = new(255, 128, 0);

    [Fact]
    public void A_toy_becomes_a_figure_beside_it_that_others_see_too()
    {
        World a = StartOnline(), b = StartOnline();
        SceneObject ball = In(a, () => ItemManager.Instance.Spawn((int)ToysItems.SoccerBall, ItemType.Toys, new Vector3(0.2f, 1, 1.1f), Quaternion.Identity, 0)!);
        Run(1);
        Assert.Contains((int)ServiceManager.SERVICE_IDS.MODEL_SCANNER,
            In(a, () => ServiceManager.Instance.GetServicesThatEditBeacon(ball.Get<Interactible>()!.GetBeacon()!.GetSupportedOperationsMask())));
        ModelScannerControlPanel panel = Open(a, ball);
        In(a, panel.ScanPressed);
        Run(1);
        VoxelVolumeController figure = In(a, () => a.FindAll<VoxelVolumeController>().Single());
        Assert.True(SetVoxels(figure).Count > 1000);
        Assert.Empty(figure.GetVoxelVolume().GetCurrentFrame().SceneObject.GetAllBelow<Collider>(inactiveToo: true));

        // Another scan with other settings fills the same figure.
        int before = figure.GetVoxelVolume().Size.Count;
        In(a, () => SliderOf(panel).SetValue(8));
        In(a, panel.ScanPressed);
        Run(1);
        Assert.Same(figure, In(a, () => a.FindAll<VoxelVolumeController>().Single()));
        Assert.InRange(figure.GetVoxelVolume().Size.Count, 7000, before / 2);

        In(a, panel.ClosePressed);
        Run(1.5f);
        VoxelVolumeController seen = SeenBy(b, figure)!;
        Assert.Equal(SetVoxels(figure), SetVoxels(seen));
        Assert.Equal(CollisionMode.MeshColliderConvex, seen.GetVoxelVolume().m_collisionMode);
        Assert.True(Vector3.Distance(figure.Transform.Position, ball.Transform.Position) > 0.05f);
        Assert.False(In(a, () => ServiceOf(a).IsConnected()));
    }

    [Fact]
    public void Half_a_metre_becomes_51_voxels_with_its_colour_and_the_inside_that_was_asked_for()
    {
        World world = Start();
        SceneObject box = SpawnBox(world, new Vector3(0.5f));
        ModelScannerControlPanel panel = Open(world, box);
        In(world, () => SliderOf(panel).SetValue(128));
        Assert.Equal((51, 51, 51), (panel.GetGridParameters().X, panel.GetGridParameters().Y, panel.GetGridParameters().Z));
        Assert.Equal(9.8039f, panel.GetGridParameters().VoxelSize * 1000, 1e-4f);
        Assert.Contains("Unit size: 9.8039 mm", In(world, () => panel.SceneObject.GetAllBelow<UIText3D>().Select(text => text.m_text)));

        In(world, () => ServiceOf(world).BeginScan(panel.GetVoxelBudget(), subSample: false, scanInside: true, new Colour(0, 0, 1)));
        Run(2);
        VoxelVolume figure = In(world, () => world.FindAll<VoxelVolumeController>().Single().GetVoxelVolume());
        Assert.Equal(new Colour32(0, 0, 255), figure.GetVoxelAtArrayPosition(25, 25, 25)!.Value.Color);
        Assert.Contains(Voxel.Solid(s_orange), figure.GetCurrentFrame().VoxelArray!);
    }

    [Fact]
    public void A_scan_that_is_stopped_at_once_leaves_nothing_behind()
    {
        World world = Start();
        SceneObject box = SpawnBox(world, new Vector3(0.5f));
        ModelScannerControlPanel panel = Open(world, box);
        In(world, panel.ScanPressed);
        In(world, panel.CancelPressed);
        In(world, panel.ClosePressed);
        Run(0.5f);
        Assert.Empty(In(world, () => world.FindAll<VoxelVolumeController>()));

        // Whoever takes the thing away ends it as well.
        Open(world, box);
        In(world, () => box.Get<Interactible>()!.DespawnRequest());
        Run(0.2f);
        Assert.False(In(world, () => ServiceOf(world).IsConnected()));
    }

    [Fact]
    public void The_panel_opens_wholly_in_view_wherever_the_menu_stood()
    {
        World world = Start();
        SceneObject box = SpawnBox(world, new Vector3(0.1f));
        world.Xr.Rig.MoveTo(world.Xr.Rig.Head with { Rotation = Rotation.FromEuler(38, 0, 0) });
        Run(0.1f);
        Transform panel = Open(world, box).Transform;
        Rect room = UIWindowBody.RoomOf(panel.SceneObject);
        Assert.All((Vector2[])[new(room.X, room.Y), new(room.MaxX, room.Y), new(room.X, room.MaxY), new(room.MaxX, room.MaxY)], corner =>
            Assert.True(In(world, () => GameUtils.IsInCameraView(panel.ToWorldPoint(new Vector3(corner, 0)), GameCamera.main, 0)), $"{corner}"));
    }

    [Fact]
    public void Neither_a_large_thing_nor_its_figure_stands_before_the_panel()
    {
        World world = Start();
        SceneObject box = SpawnBox(world, new Vector3(0.3f));
        ModelScannerControlPanel panel = Open(world, box);
        Vector3 usual = panel.Transform.Position;
        In(world, panel.ClosePressed);
        In(world, () => box.Transform.Position = usual);
        Open(world, box);
        In(world, panel.ScanPressed);
        Run(1);
        VoxelVolumeController figure = In(world, () => world.FindAll<VoxelVolumeController>().Single());
        Assert.All([box, figure.SceneObject], thing =>
            Assert.False(In(world, () => MainMenuManager.Instance.IsHiddenBy(GameUtils.GetBounds(thing.Transform, useOnlyRenderables: true)))));
    }

    /// <summary>As the house of the first scene: its foot stands below the panel's place, its roof behind it.</summary>
    [Fact]
    public void Who_edits_a_thing_sees_its_top_too()
    {
        World world = Start();
        SceneObject box = SpawnBox(world, new Vector3(0.2f, 0.5f, 0.2f));
        ModelScannerControlPanel panel = Open(world, box);
        Transform eye = In(world, () => GameCamera.main.Transform);
        Vector3 edge = panel.Transform.ToWorldPoint(new Vector3(0, UIWindowBody.RoomOf(panel.SceneObject).Y, 0));
        Assert.True(HidesTop(In(world, () => WindowsInView.AreaOf(panel.SceneObject))));
        In(world, panel.ClosePressed);
        In(world, () => box.Transform.Position = eye.Position + (edge - eye.Position) * 2.5f - Vector3.UnitY * 0.1f);
        Open(world, box);
        Assert.False(HidesTop(In(world, () => WindowsInView.AreaOf(panel.SceneObject))));

        bool HidesTop(Rect hidden)
        {
            Vector3 top = eye.ToLocalPoint(eye.Position + (edge - eye.Position) * 2.5f + Vector3.UnitY * 0.15f);
            return hidden.SharedWith(new Rect(top.X / top.Z, top.Y / top.Z, 0.001f, 0.001f)) > 0;
        }
    }

    [Fact]
    public void The_figure_of_what_stands_at_an_edge_stands_on_the_table_too()
    {
        World world = Start();
        SceneObject box = SpawnBox(world, new Vector3(0.15f));
        In(world, () => box.Transform.Position = HomeRoom.TableTop + new Vector3(0.86f, 0.076f, 0.33f));
        ModelScannerControlPanel panel = Open(world, box);
        In(world, panel.ScanPressed);
        Run(1);
        Vector3 place = In(world, () => world.FindAll<VoxelVolumeController>().Single()).Transform.Position - HomeRoom.TableTop;
        Assert.InRange(place.X, 0, 0.9f);
        Assert.InRange(place.Z, -0.4f, 0.4f);
        Assert.InRange(place.Y, 0.07f, 0.09f);
    }

    [Fact]
    public void A_figure_hides_behind_nothing()
    {
        World world = Start();
        SceneObject box = SpawnBox(world, new Vector3(0.4f));
        Transform eye = In(world, () => GameCamera.main.Transform);
        Vector3 usual = Make(), way = usual - eye.Position;
        In(world, () =>
        {
            SceneObject painting = world.CreateObject("Painting");
            painting.Layer = Layers.StaticObj;
            painting.Transform.SetPose(eye.Position + way * 0.7f, Rotation.LookRotation(way));
            painting.Add<BoxCollider>(box => box.Size = new Vector3(0.1f, 0.1f, 0.01f));
        });
        Assert.True(Vector3.Distance(usual, Make()) > 0.05f);

        Vector3 Make()
        {
            ModelScannerControlPanel panel = Open(world, box);
            In(world, panel.ScanPressed);
            Run(1);
            SceneObject figure = In(world, () => world.FindAll<VoxelVolumeController>().Single()).SceneObject;
            Vector3 place = figure.Transform.Position;
            In(world, panel.ClosePressed);
            In(world, () => figure.Get<Interactible>()!.DespawnRequest());
            Run(0.5f);
            return place;
        }
    }

    [Fact]
    public void A_flat_thing_becomes_a_flat_figure()
    {
        World world = Start();
        ModelScannerControlPanel panel = Open(world, SpawnBox(world, new Vector3(0.4f, 0.2f, 0)));
        Assert.Equal(256, SliderOf(panel).m_maxXValue);
        Assert.Equal(CollisionMode.BasicBox, panel.GetCollisionMode());
        In(world, panel.ScanPressed);
        Run(1);
        VoxelVolumeController figure = In(world, () => world.FindAll<VoxelVolumeController>().Single());
        In(world, panel.ClosePressed);
        Assert.Equal((1, true, CollisionMode.BasicBox), (figure.GetVoxelVolume().ZSize, figure.GetVoxelVolume().Is2DVoxel(), figure.GetVoxelVolume().m_collisionMode));
    }

    [Fact]
    public void The_room_within_the_grid_becomes_voxels_and_one_undo_takes_them_back()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        // The edge of the table runs through its middle.
        In(world, () => model.Transform.SetPose(new Vector3(0.08f, 0.92f, 1.08f - 0.425f), Quaternion.Identity));
        Run(0.1f);
        In(world, EditorOf(world).StartScanning);
        Assert.True(EditorOf(world).IsScanning());
        Run(3 * 47 / 72f);
        Assert.False(EditorOf(world).IsScanning());
        List<VoxelPoint> found = SetVoxels(model);
        // The top lies in the middle of the grid, and reaches from its middle to its back.
        Assert.True(found.Count(voxel => voxel.Y is 21 or 22) > 45 * 20);
        Assert.DoesNotContain(found, voxel => voxel.Y > 23 || voxel.Z < 21);
        In(world, EditorOf(world).PerformUndo);
        Assert.Empty(SetVoxels(model));
    }

    private static ModelScanningService ServiceOf(World world) => (ModelScanningService)ServiceManager.Instance.GetServiceById(ServiceManager.SERVICE_IDS.MODEL_SCANNER)!;

    private static UISlider3D SliderOf(ModelScannerControlPanel panel) => panel.SceneObject.GetBelow<UISlider3D>(inactiveToo: true)!;

    private ModelScannerControlPanel Open(World world, SceneObject thing)
    {
        In(world, () => ServiceManager.Instance.StartEditingItem(thing, isNewItem: false, (int)ServiceManager.SERVICE_IDS.MODEL_SCANNER));
        Run(0.2f);
        return In(world, () => world.Find<ModelScannerControlPanel>()!);
    }

    private SceneObject SpawnBox(World world, Vector3 size)
    {
        In(world, Cube.AddToCatalogue);
        SceneObject box = In(world, () => Cube.Spawn(new Vector3(0, 1.5f, 2)).SceneObject);
        In(world, () =>
        {
            box.GetAllBelow<MeshRenderer>().ForEach(renderer => renderer.IsEnabled = false);
            SceneObject looks = world.CreateObject("Looks", box);
            looks.Transform.LocalScale = size.Z > 0 ? size : size with { Z = 1 };
            looks.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) =
                (size.Z > 0 ? Primitives.Box : Primitives.Quad, new Material(Shading.Lit, new Colour(1, 0.5f, 0))));
        });
        Run(0.1f);
        return box;
    }
}
