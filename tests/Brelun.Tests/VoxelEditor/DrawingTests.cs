using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;
using Platform.Xr;
using static Brelun.VoxelEditor.VoxelEditorService;

namespace Brelun.Tests.VoxelEditor;

public sealed class DrawingTests : EditorTest
{
    [Fact]
    public void A_hasty_stroke_has_no_gaps_and_can_be_undone_six_times()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        In(world, () => EditorOf(world).SetPointBrushSize(1));
        Draw(world, (5, 10), (38, 30));
        List<VoxelPoint> stroke = SetVoxels(model);
        Assert.All(stroke, voxel => Assert.Equal(0, voxel.Y));
        Assert.Equal([.. Enumerable.Range(5, 34)], stroke.Select(voxel => voxel.X).Distinct().Order());
        Assert.Equal(34, stroke.Count);

        for (int i = 0; i < 7; i++)
            Draw(world, (3, 36 + i), (8, 36 + i));
        int all = SetVoxels(model).Count;
        for (int i = 0; i < 6; i++)
            In(world, EditorOf(world).PerformUndo);
        Assert.Equal(40, SetVoxels(model).Count);
        Assert.False(In(world, EditorOf(world).CanUndo));
        for (int i = 0; i < 6; i++)
            In(world, EditorOf(world).PerformRedo);
        Assert.Equal(all, SetVoxels(model).Count);
    }

    [Fact]
    public void Who_finds_no_colour_to_pick_can_go_on_drawing()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        List<Colour> picked = [];
        In(world, () => EditorOf(world).PickColourOnNextPress(picked.Add));
        Draw(world, (5, 10), (9, 10));
        Assert.Empty(SetVoxels(model));
        Draw(world, (5, 10), (9, 10));
        int drawn = SetVoxels(model).Count;
        Assert.NotEqual(0, drawn);

        In(world, () => EditorOf(world).PickColourOnNextPress(picked.Add));
        SetMode(world, EditMode.REMOVE);
        Draw(world, (5, 10), (9, 10));
        Assert.InRange(SetVoxels(model).Count, 0, drawn - 1);
        Assert.Empty(picked);
    }

    /// <summary>However often the brush passes a voxel within a stroke, it is adjusted once.</summary>
    [Fact]
    public void A_stroke_that_adjusts_looks_the_same_at_any_frame_rate()
    {
        Voxel[][] results = [.. new[] { 20f, 144 }.Select(rate =>
        {
            World world = Start();
            VoxelVolumeController model = Create(world);
            SetMode(world, EditMode.BOX_ADD);
            DrawHigh(world, (5, 5), (40, 30), height: 2);
            SetMode(world, EditMode.ADJUST_COLORS);
            In(world, () => EditorOf(world).SetAdjustment(0.8f, 0.5f, 60));
            In(world, () => EditorOf(world).SetPointBrushSize(5));
            PointAt(world, (10, 15));
            DeskOf(world).Press(Key.MouseLeft);
            for (float time = 0; time < 1; time += 1 / rate)
            {
                DeskOf(world).Move(WindowPlaceOf(world, (10 + (int)(20 * time), 15)));
                world.Step(1 / rate);
            }
            DeskOf(world).Move(WindowPlaceOf(world, (30, 15)));
            Step(5);
            DeskOf(world).Release(Key.MouseLeft);
            Step(10);
            return model.GetVoxelVolume().GetCurrentFrame().VoxelArray!.ToArray();
        })];
        Assert.Equal(results[0], results[1]);
        Assert.Equal(2, results[0].Where(voxel => voxel.Active).Select(voxel => voxel.Color).Distinct().Count());
    }

    [Fact]
    public void A_box_fills_what_it_spans_and_Esc_gives_it_up()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        SetMode(world, EditMode.BOX_ADD);
        PointAt(world, (10, 10));
        DeskOf(world).Press(Key.MouseLeft);
        Step(3);
        PointAt(world, (20, 30));
        Step(100);
        Press(world, Key.Escape);
        DeskOf(world).Release(Key.MouseLeft);
        Step(10);
        Assert.Empty(SetVoxels(model));

        DrawHigh(world, (10, 10), (14, 16), height: 2);
        List<VoxelPoint> box = SetVoxels(model);
        Assert.Equal(5 * 3 * 7, box.Count);
        Assert.Equal((new VoxelPoint(10, 0, 10), new VoxelPoint(14, 2, 16)), (box[0], box[^1]));
    }

    [Fact]
    public void A_box_is_whole_though_its_end_comes_within_a_single_frame()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        SetMode(world, EditMode.BOX_ADD);
        PointAt(world, (10, 10));
        DeskOf(world).Press(Key.MouseLeft);
        Step(1);
        DeskOf(world).Move(WindowPlaceOf(world, (14, 16)));
        DeskOf(world).Wheel(2);
        DeskOf(world).Release(Key.MouseLeft);
        Step(5);
        Assert.Equal(5 * 3 * 7, SetVoxels(model).Count);
    }

    [Fact]
    public void A_stroke_goes_on_to_where_the_button_was_let_go()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        In(world, () => EditorOf(world).SetPointBrushSize(1));
        PointAt(world, (5, 10));
        DeskOf(world).Press(Key.MouseLeft);
        Step(10);
        DeskOf(world).Move(WindowPlaceOf(world, (30, 10)));
        DeskOf(world).Release(Key.MouseLeft);
        DeskOf(world).Move(WindowPlaceOf(world, (10, 30)));
        Step(10);
        Assert.Equal(26, SetVoxels(model).Count);
    }

    [Fact]
    public void A_stroke_turns_the_corner_from_a_wall_of_the_box_to_the_floor()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        VoxelVolume volume = model.GetVoxelVolume();
        In(world, () => EditorOf(world).SetPointBrushSize(1));
        int back = volume.ZSize - 1;
        PointAtWall(8);
        DeskOf(world).Press(Key.MouseLeft);
        Step(3);
        PointAtWall(0);
        PointAt(world, (20, back));
        PointAt(world, (20, back - 8));
        DeskOf(world).Release(Key.MouseLeft);
        Step(5);
        Assert.Equal([.. Enumerable.Range(back - 8, 8).Select(z => new VoxelPoint(20, 0, z)), .. Enumerable.Range(0, 9).Select(y => new VoxelPoint(20, y, back))],
            SetVoxels(model));

        void PointAtWall(int height)
        {
            Vector3 toWall = volume.Transform.Rotation.Rotate(Vector3.UnitZ) * volume.VoxelSize / 2;
            DeskOf(world).Move(DeskOf(world).ToWindow(In(world, () => volume.GetVoxelWorldPosition(20, height, back)) + toWall));
            Step(3);
        }
    }

    [Fact]
    public void A_line_up_from_the_ground_stands_upright()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        In(world, () => EditorOf(world).SetPointBrushSize(1));
        SetMode(world, EditMode.LINE_ADD);
        PointAt(world, (20, 20));
        DeskOf(world).Press(Key.MouseLeft);
        Step(3);
        DeskOf(world).Move(DeskOf(world).ToWindow(In(world, () => model.GetVoxelVolume().GetVoxelWorldPosition(20, 15, 20))));
        Step(3);
        DeskOf(world).Release(Key.MouseLeft);
        Step(5);
        Assert.Equal([.. Enumerable.Range(0, 16).Select(y => new VoxelPoint(20, y, 20))], SetVoxels(model));
    }

    [Fact]
    public void Nothing_is_left_to_see_of_a_line_with_a_large_brush_that_was_given_up()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        SetMode(world, EditMode.BOX_ADD);
        Draw(world, (10, 10), (18, 10));
        SetMode(world, EditMode.COPY);
        Draw(world, (10, 10), (18, 10));
        In(world, EditorOf(world).PerformUndo);
        In(world, () =>
        {
            EditorOf(world).SetBrushType(useCustom: true);
            EditorOf(world).SetCustomBrushScale(4);
        });
        SetMode(world, EditMode.LINE_ADD);
        PointAt(world, (5, 20));
        DeskOf(world).Press(Key.MouseLeft);
        Step(3);
        PointAt(world, (5, 24));
        Step(100);
        Assert.NotEqual(0, model.GetTriangleCount());
        Press(world, Key.Escape);
        DeskOf(world).Release(Key.MouseLeft);
        Step(20);
        Assert.Equal(0, model.GetTriangleCount());
    }

    [Fact]
    public void Who_has_no_mouse_draws_in_several_places()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        In(world, () => EditorOf(world).SetPointBrushSize(1));
        PointAt(world, (10, 10));
        Press(world, Key.Enter);
        Assert.Empty(SetVoxels(model));
        for (int i = 0; i < 2; i++)
        {
            Hold(world, Key.Right, frames: 20);
            Press(world, Key.Enter);
        }
        Assert.Equal(2, SetVoxels(model).Count);
        Assert.True(SetVoxels(model)[1].X - SetVoxels(model)[0].X > 5);
    }

    private void Hold(World world, Key key, int frames)
    {
        DeskOf(world).Press(key);
        Step(frames);
        DeskOf(world).Release(key);
        Step(2);
    }

    [Fact]
    public void A_single_click_draws_one_voxel_with_every_shape_of_the_window()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        In(world, () => EditorOf(world).SetPointBrushSize(1));
        int count = 0;
        foreach (EditShape shape in EditTool.Shapes)
        {
            Drive(world, $"mouseclick {shape.Name}");
            Assert.Same(shape, EditorOf(world).Tool.Shape);
            Draw(world, (8 + 6 * count, 12));
            Assert.Equal(++count, SetVoxels(model).Count);
        }
    }

    [Fact]
    public void A_copied_part_becomes_a_brush_of_its_size_and_colours()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        In(world, () => EditorOf(world).SetColor(new Colour(1, 0, 0)));
        SetMode(world, EditMode.BOX_ADD);
        Draw(world, (4, 9), (6, 12));
        SetMode(world, EditMode.COPY);
        Draw(world, (1, 2), (20, 30));
        VoxelBrushController brush = In(world, EditorOf(world).GetCustomBrush);
        Assert.Equal((new VoxelPoint(3, 1, 4), ColorBlendMode.NONE), (brush.GetBrushSize(), brush.GetBlendMode()));
        Assert.All(brush.GetBrushVoxels(), voxel => Assert.Equal(Voxel.Solid(new Colour32(255, 0, 0)), voxel));

        Assert.True(In(world, () =>
        {
            brush.PrepareForSave();
            return PersistenceManager.Instance.SaveToDisk("brushes/A/01/01", brush.SceneObject, null);
        }));
        SetMode(world, EditMode.COPY);
        Draw(world, (4, 9), (4, 9));
        Assert.Equal(new VoxelPoint(1, 1, 1), brush.GetBrushSize());
        In(world, () => EditorOf(world).LoadCustomBrushFromSave("brushes/A/01/01"));
        Assert.Equal(new VoxelPoint(3, 1, 4), brush.GetBrushSize());
    }

    [Fact]
    public void A_click_stamps_a_tall_copy_once_and_whole()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        SetMode(world, EditMode.BOX_ADD);
        Draw(world, (1, 1), (43, 43));
        DrawHigh(world, (8, 30), (14, 32), height: 14);
        SetMode(world, EditMode.COPY);
        DrawHigh(world, (17, 26), (5, 36), height: 14);
        SetMode(world, EditMode.ADD);
        In(world, () => EditorOf(world).SetBrushType(useCustom: true));
        // The second time by the wall of the box.
        foreach ((int, int) place in (ReadOnlySpan<(int, int)>)[(28, 20), (42, 8)])
        {
            int before = SetVoxels(model).Count;
            Draw(world, place);
            Assert.Equal(In(world, EditorOf(world).GetCustomBrush).GetBrushVoxels().Count(voxel => voxel.Active), SetVoxels(model).Count - before);
        }
    }

    [Fact]
    public void A_copy_is_turned_by_a_quarter_at_each_press_and_stands_as_before_after_four()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        SetMode(world, EditMode.BOX_ADD);
        Draw(world, (4, 8), (9, 8));
        SetMode(world, EditMode.COPY);
        Draw(world, (4, 8), (9, 8));
        SetMode(world, EditMode.ADD);
        In(world, () =>
        {
            EditorOf(world).SetBrushType(useCustom: true);
            EditorOf(world).Brush.SetTurnsFreely(true);
        });
        var sizes = new List<(int, int)>();
        for (int turns = 0; turns <= 4; turns++)
        {
            List<VoxelPoint> before = SetVoxels(model);
            Draw(world, (20 + turns % 2 * 10, 10 + turns * 7));
            VoxelPoint[] stamped = [.. SetVoxels(model).Except(before)];
            sizes.Add((stamped.Max(at => at.X) - stamped.Min(at => at.X) + 1, stamped.Max(at => at.Z) - stamped.Min(at => at.Z) + 1));
            Press(world, Key.R);
        }
        Assert.Equal([(6, 1), (1, 6), (6, 1), (1, 6), (6, 1)], sizes);
    }

    [Fact]
    public void The_next_model_doesnt_open_in_the_last_one()
    {
        World world = Start();
        VoxelVolumeController first = Create(world);
        SetMode(world, EditMode.BOX_ADD);
        DrawHigh(world, (4, 4), (40, 40), height: 20);
        In(world, EditorOf(world).QuitServiceRequest);
        Run(1.5f);
        VoxelVolumeController second = Create(world);
        var inside = new Collider?[1];
        Assert.Equal(0, world.Physics.OverlapBox(second.Transform.Position, new Vector3(0.22f), second.Transform.Rotation, inside, Layers.k_solid, triggers: false));
    }

    [Fact]
    public void The_next_painting_doesnt_hide_behind_the_last_one()
    {
        World world = Start();
        VoxelVolumeController first = Create(world, isPainting: true);
        In(world, EditorOf(world).QuitServiceRequest);
        Run(1.5f);
        VoxelVolumeController second = Create(world, isPainting: true);
        Vector3 eye = In(world, () => GameCamera.main.Transform.Position);
        Vector3 way = second.Transform.Position - eye;
        Assert.False(world.Physics.Raycast(new Ray(eye, Vector3.Normalize(way)), way.Length(), out RayHit before) && before.SceneObject.IsBelow(first.SceneObject));
    }

    [Fact]
    public void A_painting_is_full_and_flat()
    {
        World world = Start();
        VoxelVolumeController model = Create(world, isPainting: true);
        Assert.Equal((new VoxelGrid(256, 256, 1), 0.001f, true), (model.GetVoxelVolume().Size, model.GetVoxelVolume().VoxelSize, EditorOf(world).VolumeIs2D()));
        Assert.Equal(256 * 256, SetVoxels(model).Count);
        Assert.Equal(EditMode.PAINT_VOXEL, EditorOf(world).GetEditMode());
    }

    [Fact]
    public void A_thing_that_falls_never_leaves_the_editor_without_a_collider_that_falls()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        SetMode(world, EditMode.BOX_ADD);
        Draw(world, (4, 9), (16, 22));
        In(world, () =>
        {
            model.SceneObject.Add<PhysicsComponent>();
            EditorOf(world).SetCollisionMode(CollisionMode.MeshColliderConcave);
            EditorOf(world).QuitServiceRequest();
        });
        Log.Expect("Invalid collision mode on a physics object detected MeshColliderConcave");
        Assert.Equal(CollisionMode.MeshColliderConvex, model.GetVoxelVolume().m_collisionMode);
        Assert.False(EditorOf(world).IsConnected());
    }

    [Fact]
    public void A_hand_before_an_empty_model_draws_in_it()
    {
        World world = Start();
        VoxelVolumeController model = Create(world, hasMouse: false);
        In(world, () => EditorOf(world).SetPointBrushSize(1));
        Hold(world, model, world.Xr.Rig.Right, new VoxelPoint(22, 22, 3));
        Run(1);
        world.Xr.Rig.Right.PullTrigger(1);
        Run(0.2f);
        world.Xr.Rig.Right.PullTrigger(0);
        Run(0.2f);
        Assert.Equal([new VoxelPoint(22, 22, 3)], SetVoxels(model));
    }

    [Fact]
    public void A_second_hand_waits_until_the_first_one_is_done()
    {
        World world = Start();
        VoxelVolumeController model = Create(world, hasMouse: false);
        In(world, () => EditorOf(world).SetPointBrushSize(1));
        (SimulatedHand left, SimulatedHand right) = (world.Xr.Rig.Left, world.Xr.Rig.Right);
        Hold(world, model, left, new VoxelPoint(8, 22, 3));
        Hold(world, model, right, new VoxelPoint(36, 22, 3));
        Run(1);
        right.PullTrigger(1);
        Run(0.2f);
        left.PullTrigger(1);
        Run(0.2f);
        Assert.Equal([new VoxelPoint(36, 22, 3)], SetVoxels(model));
        right.PullTrigger(0);
        Run(0.2f);
        Assert.Equal([new VoxelPoint(8, 22, 3), new VoxelPoint(36, 22, 3)], SetVoxels(model));
    }

    [Fact]
    public void A_hand_paints_as_gently_as_it_presses_whatever_the_other_one_does()
    {
        Assert.Equal(Paint(isOtherPressed: false), Paint(isOtherPressed: true));

        Colour32 Paint(bool isOtherPressed)
        {
            World world = Start();
            VoxelVolumeController model = Create(world, hasMouse: false);
            In(world, () => EditorOf(world).SetPointBrushSize(1));
            (SimulatedHand left, SimulatedHand right) = (world.Xr.Rig.Left, world.Xr.Rig.Right);
            Hold(world, model, left, new VoxelPoint(8, 22, 3));
            Hold(world, model, right, new VoxelPoint(36, 22, 3));
            Run(1);
            Pull(right, 1);
            Pull(right, 0);
            SetMode(world, EditMode.PAINT_VOXEL);
            In(world, () => EditorOf(world).SetColor(Colour.Black));
            Pull(right, 0.4f);
            Pull(left, isOtherPressed ? 1 : 0);
            VoxelPoint place = Assert.Single(SetVoxels(model));
            return model.GetVoxelVolume().GetVoxelAtArrayPosition(place.X, place.Y, place.Z)!.Value.Color;
        }

        void Pull(SimulatedHand hand, float strength)
        {
            hand.PullTrigger(strength);
            Run(0.2f);
        }
    }

    /// <summary>So that it draws there. It stays before the box, which its ray only passes through.</summary>
    private static void Hold(World world, VoxelVolumeController model, SimulatedHand hand, VoxelPoint voxel)
    {
        VoxelVolume volume = model.GetVoxelVolume();
        Vector3 place = In(world, () => volume.GetVoxelWorldPosition(voxel.X, voxel.Y, voxel.Z)), ahead = volume.Transform.Rotation.Rotate(Vector3.UnitZ);
        hand.IsRaised = true;
        hand.Pose = new Pose(place - ahead * EditorOf(world).GetBrushDistance(), Rotation.LookRotation(ahead));
    }

    [Fact]
    public void A_figure_made_on_the_table_stays_beside_its_neighbour()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        Bounds box = model.GetVoxelVolume().Hitbox.WorldBounds;
        Assert.Equal(HomeRoom.TableTop.Y, box.Min.Y, 0.005f);
        SetMode(world, EditMode.BOX_ADD);
        DrawHigh(world, (0, 20), (4, 24), 6);
        SpawnToy<NetworkObject>(world, ToysItems.SoccerBall, new Vector3(box.Min.X - 0.034f, HomeRoom.TableTop.Y + 0.05f, box.Center.Z));
        Run(0.5f);
        Vector3 before = model.Transform.Position;
        In(world, EditorOf(world).QuitServiceRequest);
        Run(0.1f);
        Assert.Equal(before.X, model.Transform.Position.X, 0.005f);
    }

    [Fact]
    public void A_larger_box_closes_round_no_thing()
    {
        World world = Start();
        In(world, () => new Desk(world));
        Run(0.2f);
        In(world, () => ServiceManager.Instance.DisplayCreateNewServiceItemInterface(1, 0, default, Vector3.One, Quaternion.Identity));
        Run(0.2f);
        var creator = world.Find<VoxelCreatorController>()!;
        Transform box = creator.Transform;
        NetworkObject ball = SpawnToy<NetworkObject>(world, ToysItems.SoccerBall, box.ToWorldPoint(new Vector3(0.55f, 0.05f, 0.2f)));
        Run(0.5f);
        Assert.True(IsInLargerBox());
        In(world, () => creator.GetControlPanel().GetAllBelow<UISlider3D>()[0].SetValue(70));
        Run(0.1f);
        Assert.False(IsInLargerBox());

        bool IsInLargerBox() => Bounds.FromSize(new Vector3(0.35f, 0.225f, 0.225f), new Vector3(0.7f, 0.45f, 0.45f)).Contains(box.ToLocalPoint(ball.Transform.Position));
    }

    [Fact]
    public void A_figure_made_beyond_the_table_comes_to_it()
    {
        World world = Start();
        VoxelVolumeController model = Create(world, size: 90);
        SetMode(world, EditMode.BOX_ADD);
        DrawHigh(world, (40, 82), (46, 86), 6);
        Assert.NotEmpty(SetVoxels(model));
        In(world, EditorOf(world).QuitServiceRequest);
        Run(1);
        Bounds found = model.Get<Interactible>()!.GetBeacon()!.GetCollider().WorldBounds;
        Assert.Equal(HomeRoom.TableTop.Y, found.Min.Y, 0.005f);
        Assert.True(world.Physics.Raycast(new Ray(found.Center, -Vector3.UnitY), 0.1f, out _, Layers.k_room));
    }

    /// <summary>It is low in its box, and something stands before it.</summary>
    [Fact]
    public void A_figure_that_is_taken_up_again_is_in_sight()
    {
        World world = Start();
        VoxelVolumeController model = Create(world);
        SetMode(world, EditMode.BOX_ADD);
        DrawHigh(world, (14, 14), (30, 18), 2);
        In(world, EditorOf(world).QuitServiceRequest);
        Run(1);
        Vector3 figure = model.Get<Interactible>()!.GetBeacon()!.GetCollider().WorldBounds.Center;
        SceneObject wall = In(world, () => world.CreateObject("Wall"));
        wall.Layer = Layers.StaticObj;
        wall.Transform.Position = figure + Vector3.Normalize((world.Xr.Rig.Head.Position - figure) with { Y = 0 }) * 0.12f;
        wall.Transform.Rotation = Rotation.LookRotation(wall.Transform.Position - figure);
        In(world, () => wall.Add<BoxCollider>(box => box.Size = new Vector3(0.5f, 0.3f, 0.02f)));
        In(world, () => ServiceManager.Instance.StartEditingItem(model.SceneObject, isNewItem: false, 1));
        Run(1);
        Assert.True(In(world, () => SightLine.IsClear(world, world.Xr.Rig.Head.Position, figure, collider => collider.SceneObject == wall)));
    }

    [Fact]
    public void The_thumbnail_of_a_scene_shows_the_face_of_its_figure()
    {
        World world = Start();
        Create(world);
        SetMode(world, EditMode.BOX_ADD);
        DrawHigh(world, (10, 10), (14, 14), 6);
        In(world, EditorOf(world).QuitServiceRequest);
        Run(1);
        VoxelPreview? thumbnail = In(world, () => VoxelPreviewController.MakeThumbnail(GameManager.Instance.GetStage()!.SceneObject));
        Assert.Equal(0, thumbnail!.m_frontAngle);
    }

    [Fact]
    public void The_box_for_a_new_figure_stands_on_a_large_thing_and_not_in_it()
    {
        World world = Start();
        Bounds thing = Bounds.FromSize(HomeRoom.TableTop + new Vector3(0, 0.45f, 0), new Vector3(1.4f, 0.9f, 0.9f));
        In(world, () =>
        {
            SceneObject model = world.CreateObject("Large model");
            (model.Layer, model.Transform.Position) = (Layers.StaticObj, thing.Center);
            model.Add<BoxCollider>(box => box.Size = thing.Size);
        });
        Assert.InRange(Create(world).GetVoxelVolume().Hitbox.WorldBounds.Min.Y - thing.Max.Y, 0, 0.01f);
    }

    [Fact]
    public void A_figure_made_above_the_toys_comes_down_beside_them()
    {
        World world = Start();
        for (int i = 0; i < 12; i++)
            SpawnToy<NetworkObject>(world, ToysItems.Horse, HomeRoom.TableTop + new Vector3(i % 6 * 0.32f - 0.8f, 0.01f, i / 6 * 0.4f - 0.2f));
        Run(1);
        VoxelVolumeController model = Create(world);
        Bounds box = model.GetVoxelVolume().Hitbox.WorldBounds;
        Assert.True(box.Min.Y > HomeRoom.TableTop.Y + 0.1f);
        SetMode(world, EditMode.BOX_ADD);
        DrawHigh(world, (20, 20), (24, 24), 6);
        In(world, EditorOf(world).QuitServiceRequest);
        Run(1);
        Bounds found = model.Get<Interactible>()!.GetBeacon()!.GetCollider().WorldBounds;
        Assert.Equal(HomeRoom.TableTop.Y, found.Min.Y, 0.005f);
        // Hands find the figure, not all of the box that it was made in.
        Assert.InRange(found.Size.Y, 0.05f, 0.09f);
    }
}
