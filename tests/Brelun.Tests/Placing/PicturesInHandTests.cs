using Brelun.Content;
using Brelun.Controls;
using Brelun.House;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Placing;

/// <summary>Pictures that the mouse carries between walls, furniture and table.</summary>
public sealed class PicturesInHandTests : DraggingTest
{
    /// <summary>However soon it is let go: it is still on its way then.</summary>
    [Theory]
    [InlineData(0.8f)]
    [InlineData(0)]
    public void A_picture_is_hung_on_the_wall_under_the_mouse(float seconds)
    {
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.05f, 1), turn: 25);
        DragOver(picture, new Vector3(-0.6f, 1.6f, 3.5f), seconds);

        Vector3 place = picture.Transform.Position;
        World.Physics.Raycast(new Ray(place - Vector3.UnitZ, Vector3.UnitZ), 2, out RayHit behind, triggers: false, filter: collider =>
            !collider.SceneObject.IsBelow(picture.SceneObject));
        Assert.InRange(behind.Point.Z - place.Z, 0.002f, 0.01f);
        Assert.True(Vector3.Dot(picture.Transform.Forward, -behind.Normal) > 0.9999f, $"it looks {-picture.Transform.Forward}");
        Assert.True(Vector2.Distance(Desk.Mouse, Desk.ToWindow(place)) < 15);
    }

    /// <summary>On the crown it would sink into the leaves.</summary>
    [Theory]
    [InlineData(245, 130)]
    [InlineData(790, 150)]
    public void Pointed_at_a_tree_a_picture_stands_before_that_in_the_grass(int x, int y)
    {
        GoOutdoors();
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.05f, 1), turn: 0);
        DragTo(picture, new Vector2(x, y), 0.5f);
        Assert.Equal(0, BoxOf(picture).Min.Y, 0.01f);
        Assert.InRange(Vector2.Distance(Desk.ToWindow(picture.Transform.Position), new Vector2(x, y)), 0, 160);
    }

    [Fact]
    public void Pointed_at_a_toy_a_picture_comes_beside_that()
    {
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(0.1f, k_top, 1.05f));
        Interactible picture = PutPicture(new Vector3(-0.5f, k_top + 0.05f, 1), turn: 0);
        Vector2 seen = Desk.ToWindow(robot.Transform.Position);
        DragTo(picture, seen, 0.5f);
        Bounds box = BoxOf(picture);
        Assert.InRange(MathF.Abs(Desk.ToWindow(box.Center).X - seen.X), 35, 200);
        Assert.Equal(k_top, box.Min.Y, 0.01f);
    }

    [Theory]
    [InlineData(0, 0.8f, false)]
    [InlineData(140, 0, false)]
    [InlineData(140, 0.8f, false)]
    [InlineData(-140, 0.8f, false)]
    [InlineData(0, 0.8f, true)]
    [InlineData(140, 0, true)]
    [InlineData(-60, 0.8f, true)]
    [InlineData(-100, 0.8f, true)]
    [InlineData(-140, 0.8f, true)]
    [InlineData(-180, 0.8f, true)]
    [InlineData(40, 0.8f, true)]
    [InlineData(80, 0.8f, true)]
    public void Let_go_before_the_menu_a_picture_is_where_that_does_not_hide_it(int aside, float seconds, bool isFromWall)
    {
        Interactible picture = PutPicture(isFromWall ? new Vector3(0.8f, 1.6f, 3.88f) : new Vector3(0.3f, k_top + 0.05f, 1), turn: 0);
        DragTo(picture, OpenMenu() + aside * Vector2.UnitX, seconds);
        using World.Visit visit = World.Enter();
        Assert.Equal(0, HeldThing.Measure(picture, []).CountBehindWindows(picture.Transform.Position));
    }

    /// <summary>It has room only beside all of them.</summary>
    [Fact]
    public void Among_others_a_picture_is_held_where_one_points()
    {
        for (int i = 0; i < 9; i++)
            PutFigure(Figures.Robot, new Vector3(i % 3 * 0.2f - 0.2f, k_top, 0.75f + i / 3 * 0.2f));
        Interactible picture = PutPicture(new Vector3(0.7f, k_top + 0.05f, 1), turn: 0);
        Take(picture);
        MoveMouse(Desk.ToWindow(new Vector3(0, k_top + 0.1f, 0.95f)), 0.5f);
        Run(0.8f);
        Assert.InRange(Vector2.Distance(Desk.Mouse, Desk.ToWindow(BoxOf(picture).Center)), 0, 30);
        Vector3 shown = Ring!.Value;
        Assert.InRange(World.FindAll<MeshRenderer>().First(static ring => ring.SceneObject.Name == "Landing spot").Transform.WorldScale.X, 0.05f, 0.3f);
        Desk.Release(Key.MouseLeft);
        Run(1);
        Assert.InRange(((BoxOf(picture).Center - shown) with { Y = 0 }).Length(), 0, 0.01f);
    }

    /// <summary>The floor before that is hidden by the table.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.5f)]
    public void Before_the_sofa_a_picture_comes_to_its_seat(float seconds)
    {
        Interactible picture = PutPicture(new Vector3(-0.114f, k_top + 0.051f, 0.942f), turn: 0);
        DragOver(picture, new Vector3(0.3f, 0.3f, 2.94f), seconds);
        Assert.Equal(0.475f, BoxOf(picture).Min.Y, 0.004f);
    }

    /// <summary>Whether it was held by its middle last, as on a wall, or by its foot.</summary>
    [Theory]
    [InlineData(0.5f)]
    [InlineData(0.1f)]
    [InlineData(0)]
    public void At_the_edge_of_the_shelf_a_picture_comes_to_the_same_place_however_soon_it_is_let_go(float seconds)
    {
        Interactible picture = PutPicture(new Vector3(0.1f, k_top + 0.05f, 1), turn: 0);
        Take(picture);
        MoveMouse(Desk.ToWindow(new Vector3(2.23f, 0.52f, 3.49f)), 0.8f);
        Run(seconds);
        Desk.Release(Key.MouseLeft);
        Run(2);
        Assert.Equal(2.51f, picture.Transform.Position.X, 0.05f);
    }

    /// <summary>As large as there it would hide all toys.</summary>
    [Theory]
    [InlineData(0.5f)]
    [InlineData(0)]
    public void A_large_picture_from_the_wall_has_its_usual_size_on_the_table_and_its_own_there_again(float seconds)
    {
        Interactible picture = PutPicture(new Vector3(-0.6f, 1.6f, 3.88f), turn: 0);
        float usual = BoxOf(picture).Size.X;
        using (World.Enter())
            picture.LocalScaleTo(picture.m_currentScale * 3);
        Run(0.2f);
        var place = new Vector3(0.3f, k_top, 0.9f);
        DragOver(picture, place, seconds);
        Assert.Equal(usual, BoxOf(picture).Size.X, 0.02f);
        Assert.Equal(k_top, BoxOf(picture).Min.Y, 0.005f);
        Assert.InRange(Vector3.Distance(place, picture.Transform.Position), 0, 0.15f);

        DragOver(picture, new Vector3(-0.6f, 1.6f, 3.88f), seconds);
        Assert.Equal(3 * usual, BoxOf(picture).Size.X, 0.05f);
    }

    [Fact]
    public void A_picture_seems_as_large_all_the_way_between_wall_and_table()
    {
        Interactible picture = PutPicture(new Vector3(0.2f, 1.6f, 3.88f), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(picture.m_currentScale * 2.6f);
        Run(0.5f);
        foreach (Vector2 to in (ReadOnlySpan<Vector2>)[new(850, 620), new(800, 170)])
        {
            float first = WidthOf(), least = first, most = first;
            Take(picture);
            Vector2 from = Desk.Mouse;
            for (int i = 1; i <= 60; i++)
            {
                Desk.Move(Vector2.Lerp(from, to, MathF.Min(i / 18f, 1)));
                Run(0);
                (least, most) = (MathF.Min(least, WidthOf()), MathF.Max(most, WidthOf()));
            }
            Desk.Release(Key.MouseLeft);
            Run(1.5f);
            Assert.InRange(least, 0.8f * MathF.Min(first, WidthOf()), 1);
            Assert.InRange(most, 0, 1.2f * MathF.Max(first, WidthOf()));
        }

        float WidthOf()
        {
            using World.Visit visit = World.Enter();
            return AreaOf(picture.SceneObject).Width;
        }
    }

    /// <summary>Past the model one sees the wall.</summary>
    [Theory]
    [InlineData(1150, 290)]
    [InlineData(1150, 250)]
    [InlineData(1150, 340)]
    public void A_picture_from_the_wall_stays_small_on_a_large_model(float x, float y)
    {
        Interactible picture = PutPicture(new Vector3(-0.3f, 1.6f, 3.88f), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(picture.m_currentScale * 2.6f);
        PutLargeBox(new Vector3(0.95f, k_top + 0.251f, 1.25f), new Vector3(5));
        DragOver(picture, new Vector3(0.5f, k_top, 0.75f));
        float scale = picture.m_currentScale;
        DragTo(picture, new Vector2(x, y), 0);
        Assert.Equal(scale, picture.m_currentScale, 0.15f * scale);
    }

    /// <summary>One looks at the side of the shelf from before it, as at a picture that stands a little askew.</summary>
    [Theory]
    [InlineData(-20)]
    [InlineData(20)]
    public void A_picture_that_is_hung_on_the_side_of_the_shelf_shows_its_front(float turn)
    {
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.05f, 1), turn);
        MoveMouse(Desk.ToWindow(picture.Transform.Position), 0.2f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
        MoveMouse(Desk.ToWindow(new Vector3(2.22f, 1, 3.7f)), 0.4f);
        Run(0.8f);
        Desk.Release(Key.MouseLeft);
        Run(0.3f);
        Assert.True(picture.Transform.Forward.X > 0.99f, $"it looks {-picture.Transform.Forward}");
    }

    /// <summary>A large one has room there only once it is turned, and smaller.</summary>
    [Fact]
    public void A_large_picture_hangs_on_the_side_of_the_shelf_and_looks_at_its_user_again_on_the_sofa()
    {
        Interactible picture = PutPicture(new Vector3(0.3f, 1.28f, 3.88f), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(picture.m_currentScale * 3);
        DragTo(picture, new Vector2(1110, 80), 0.6f);
        Assert.True(picture.Transform.Forward.X > 0.99f && picture.Transform.Position.Y > 1.5f, $"it looks {-picture.Transform.Forward}");
        Assert.InRange(BoxOf(picture).Min.Z, 3.49f, 3.6f);
        DragTo(picture, new Vector2(900, 330), 0.6f);
        Assert.True(picture.Transform.Forward.Z > 0.95f && picture.Transform.Position.Y < 0.9f, $"it looks {-picture.Transform.Forward}");
    }

    /// <summary>The mouse points past that at the sofa, where the picture would be larger.</summary>
    [Fact]
    public void A_picture_that_comes_to_the_table_before_a_toy_stands_on_that()
    {
        PutFigure(Figures.Owl, new Vector3(0.318f, k_top, 1.165f), 198);
        Interactible picture = PutPicture(new Vector3(0.38f, k_top + 0.1f, 0.96f), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(picture.m_currentScale * 1.5f);
        DragFrom(new Vector2(902, 500), new Vector2(860, 400), 0.6f);
        Bounds box = BoxOf(picture);
        Assert.True(World.Physics.Raycast(new Ray(box.Center with { Y = box.Min.Y + 0.005f }, -Vector3.UnitY), 0.02f, out _, Layers.k_room), $"it hangs at {box}");
    }

    /// <summary>Only a strip of the floor is seen there. It isn't as far away as the place at which the mouse points.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.6f)]
    public void A_picture_from_the_floor_behind_the_table_is_no_larger_on_that_again(float seconds)
    {
        Interactible picture = PutPicture(new Vector3(0, k_top + 0.1f, 0.9f), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(picture.m_currentScale * 2);
        float usual = BoxOf(picture).Size.X;
        DragTo(picture, new Vector2(450, 405), seconds);
        Assert.Equal(0, BoxOf(picture).Min.Y, 0.01f);
        DragFrom(Desk.ToWindow(BoxOf(picture).Center with { Y = BoxOf(picture).Max.Y - 0.02f }), new Vector2(640, 650), 0.5f);
        Assert.InRange(BoxOf(picture).Size.X, 0.6f * usual, 1.1f * usual);
    }

    /// <summary>The mouse points at the seat, the back, and a cushion before that.</summary>
    [Theory]
    [InlineData(0.95f, 0.48f, 3.2f)]
    [InlineData(1, 0.65f, 3.5f)]
    [InlineData(1.6f, 0.65f, 3.4f)]
    public void A_picture_on_the_sofa_stands_on_its_seat_and_goes_from_there_to_the_wall(float x, float y, float z)
    {
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.05f, 1), turn: 0);
        DragOver(picture, new Vector3(x, y, z));
        Bounds box = picture.SceneObject.ColliderWorldBounds(static _ => true)!.Value;
        Assert.Equal(0.475f, box.Min.Y, 0.01f);
        Assert.InRange(MathF.Abs(box.Center.X - x), 0, 0.15f);
        Assert.True(SightLine.IsClear(World, World.Find<Camera>()!.Transform.Position, box.Center - 0.02f * Vector3.UnitZ), "it is seen");

        DragOver(picture, new Vector3(-0.6f, 1.6f, 3.5f));
        Assert.True(picture.Transform.Position is { Y: > 1.3f, Z: > 3.8f }, $"it hangs at {picture.Transform.Position}");
    }

    /// <summary>The mouse is at the lower end of the stage's glass wall, which nobody sees.</summary>
    [Theory]
    [InlineData(205)]
    [InlineData(220)]
    public void A_picture_goes_from_the_table_to_the_far_meadow(float y)
    {
        GoOutdoors();
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.05f, 0.8f), turn: 0);
        DragTo(picture, new Vector2(560, y), 0.5f);
        Assert.InRange(picture.Transform.Position.Z, 5, 9);
    }

    [Theory]
    [InlineData(3.4f)]
    [InlineData(3.5f)]
    [InlineData(3.55f)]
    public void From_the_wall_a_picture_comes_before_the_back_of_the_sofa_and_not_into_that(float z)
    {
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.05f, 1), turn: 0);
        DragOver(picture, new Vector3(-2.7f, 1.05f, 3.62f), 0.5f);
        DragFrom(Desk.ToWindow(picture.Transform.Position), Desk.ToWindow(new Vector3(1, 0.475f, z)), 0.5f);
        Bounds box = BoxOf(picture);
        Assert.Equal(0.475f, box.Min.Y, 0.01f);
        Assert.False(IsInFurniture(box.Center, box.Extents, Quaternion.Identity), $"it is at {box}");
    }

    /// <summary>The mouse points at the wall beside the arm of the sofa, which the picture touches before that.</summary>
    [Fact]
    public void A_large_picture_beside_the_sofa_hangs_on_the_wall_or_stands_on_something()
    {
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.08f, 1), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(0.3f);
        DragOver(picture, new Vector3(-0.22f, 0.54f, 3.5f));
        Bounds box = picture.SceneObject.ColliderWorldBounds()!.Value;
        Assert.True(World.Physics.Raycast(new Ray(box.Center with { Y = box.Min.Y }, -Vector3.UnitY), 0.01f, out _, Layers.k_room)
            || World.Physics.Raycast(new Ray(box.Center, Vector3.UnitZ), 0.02f, out _, Layers.k_room), $"it hangs at {box}");
    }

    [Fact]
    public void A_picture_is_put_on_nothing_where_it_would_hide_another_thing()
    {
        Vector3 eye = World.Find<Camera>()!.Transform.Position, onBrick = new(0, k_top + 3 * k_half, 0.8f);
        Put(new Vector3(0, k_top, 0.8f));
        PhysicsComponent small = Put(eye + (onBrick - eye) * ((eye.Y - k_top) / (eye.Y - onBrick.Y)));
        small.Transform.LocalScale = new Vector3(0.4f);
        Interactible picture = PutPicture(new Vector3(0.4f, k_top + 0.05f, 0.9f), turn: 0);
        DragOver(picture, onBrick - new Vector3(0, k_half, 0));
        Assert.True(SightLine.IsClear(World, eye, small.Transform.Position, part => part.SceneObject.IsBelow(picture.SceneObject)),
            $"it is hidden by {picture.Transform.Position}");
    }

    /// <summary>On its way it would be below the table, and behind what stands there.</summary>
    [Fact]
    public void A_picture_from_the_wall_is_soon_on_the_table_with_its_foot_where_the_mouse_points()
    {
        PutFigure(Figures.Owl, new Vector3(0.3f, k_top, 1.1f));
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.06f, 0.8f), turn: 0);
        Take(picture);
        MoveMouse(Desk.ToWindow(new Vector3(-0.6f, 1.6f, 3.5f)), 0.3f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(0.5f);
        Assert.True(picture.Transform.Position.Z > 3.4f, $"it hangs at {picture.Transform.Position}");

        Take(picture);
        var pointed = new Vector3(0.3f, k_top, 0.9f);
        MoveMouse(Desk.ToWindow(pointed), 0.2f);
        Assert.Equal(picture.SceneObject, World.Find<Camera>()!.Foreground);
        Assert.InRange(Vector2.Distance(Desk.Mouse, Desk.ToWindow(picture.Transform.Position)), 0, 60);
        Run(0.6f);
        Assert.Null(World.Find<Camera>()!.Foreground);
        Vector3 held = picture.Transform.Position;
        Desk.Release(Key.MouseLeft);
        Run(0.5f);
        Bounds box = picture.SceneObject.ColliderWorldBounds(static _ => true)!.Value;
        Assert.InRange(Vector3.Distance(held, picture.Transform.Position), 0, 0.01f);
        Assert.InRange(Vector3.Distance(pointed, box.Center with { Y = box.Min.Y }), 0, 0.02f);
    }

    /// <summary>Between two boards there is room for a smaller one only.</summary>
    [Theory]
    [InlineData(0.95f, 0.873f)]
    [InlineData(1.35f, 1.253f)]
    [InlineData(1.7f, 1.613f)]
    public void On_the_shelf_a_picture_stands_on_the_board_at_which_one_points_and_has_its_own_size_on_the_wall_again(float height, float board)
    {
        Interactible picture = PutPicture(new Vector3(-0.3f, 1.6f, 3.88f), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(picture.m_currentScale * 4);
        float own = BoxOf(picture).Size.X;
        DragOver(picture, new Vector3(2.6f, height, 3.74f), 0.5f);
        Bounds box = BoxOf(picture);
        Assert.Equal(board, box.Min.Y, 0.01f);
        Assert.InRange(box.Center.X, 2.3f, 3.15f);
        Assert.InRange(box.Size.Y, 0.15f, 0.36f);

        DragOver(picture, new Vector3(-0.3f, 1.6f, 3.88f), 0.5f);
        Assert.Equal(own, BoxOf(picture).Size.X, 0.05f);
    }

    /// <summary>It came out of the menu straight there, and so nobody has seen it larger.</summary>
    [Fact]
    public void From_the_shelf_over_the_table_to_the_wall_a_picture_is_as_large_as_others_there()
    {
        Interactible picture = PutPicture(new Vector3(2.7f, 0.873f + 0.052f, 3.6f), turn: 0);
        float first = BoxOf(picture).Size.X;
        DragOver(picture, new Vector3(0.1f, k_top, 1), 0.5f);
        Assert.Equal(first, BoxOf(picture).Size.X, 0.02f);
        DragOver(picture, new Vector3(-0.3f, 1.6f, 3.88f), 0.5f);
        Assert.InRange(BoxOf(picture).Size.X, 2 * first, 3 * first);
    }

    /// <summary>In the corner of the room, below the ceiling, above the sofa, and behind the plant.</summary>
    [Theory]
    [InlineData(-2.35f, 0.7f)]
    [InlineData(-2.63f, 1.4f)]
    [InlineData(0.3f, 2.2f)]
    [InlineData(0.6f, 0.9f)]
    public void A_picture_hangs_whole_on_the_wall_beside_what_stands_out_there(float x, float y)
    {
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.05f, 1), turn: 20);
        DragOver(picture, new Vector3(x, y, 3.9f), 0.5f);
        Bounds box = BoxOf(picture);
        Assert.True(box.Min.Z > 3.8f && box.Min.X > HomeShell.s_min.X && box.Max.Y < HomeShell.s_max.Y, $"it hangs at {box}");
        using World.Visit visit = World.Enter();
        Assert.Equal(0, HeldThing.Measure(picture, []).CountHidden(picture.Transform.Position));
    }

    [Fact]
    public void Between_window_and_corner_a_picture_is_as_large_as_there_is_room_and_has_its_own_size_elsewhere()
    {
        Interactible picture = PutPicture(new Vector3(-0.6f, 1.6f, 3.88f), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(picture.m_currentScale * 6);
        Run(0.2f);
        float own = BoxOf(picture).Size.X;
        DragTo(picture, new Vector2(80, 190), 0.5f);
        Bounds box = BoxOf(picture);
        Assert.True(box.Max.X < HomeShell.s_min.X + 0.1f && box.Max.Z < HomeShell.s_max.Z, $"it hangs at {box}");
        Assert.InRange(Vector2.Distance(new Vector2(80, 190), Desk.ToWindow(box.Center)), 0, 60);

        DragOver(picture, new Vector3(-0.6f, 1.6f, 3.88f), 0.5f);
        Assert.Equal(own, BoxOf(picture).Size.X, 0.05f);
    }

    [Fact]
    public void A_picture_is_taken_from_between_the_leaves_of_a_plant()
    {
        Interactible picture = PutPicture(new Vector3(-2.45f, 0.75f, 3.88f), turn: 0);
        DragOver(picture, new Vector3(-0.6f, 1.6f, 3.88f), 0.5f);
        Assert.Equal(-0.6f, picture.Transform.Position.X, 0.05f);
    }

    /// <summary>It would have room on the back of the sofa, too.</summary>
    [Fact]
    public void A_picture_from_the_wall_comes_to_the_seat_on_which_a_toy_sits()
    {
        PutFigure(Figures.Owl, new Vector3(0.26f, 0.475f, 3.28f));
        Interactible picture = PutPicture(new Vector3(0.3f, 1.3f, 3.88f), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(picture.m_currentScale * 3);
        Run(0.2f);
        DragOver(picture, new Vector3(0.26f, 0.7f, 3.36f), 0.5f);
        Assert.Equal(0.475f, BoxOf(picture).Min.Y, 0.02f);
    }

    [Theory]
    [InlineData(Key.Left)]
    [InlineData(Key.RightBracket)]
    public void Turned_or_resized_before_the_wall_a_picture_hangs_there(Key key)
    {
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.05f, 1), turn: 0);
        Take(picture);
        MoveMouse(Desk.ToWindow(new Vector3(-0.6f, 1.6f, 3.88f)), 0.5f);
        Run(0.5f);
        Desk.Press(key);
        Run(0.3f);
        Desk.Release(key);
        Run(0.3f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.InRange(Vector2.Distance(Desk.Mouse, Desk.ToWindow(picture.Transform.Position)), 0, 30);
        Assert.InRange(picture.Transform.Position.Z, 3.5f, 3.9f);
    }

    [Fact]
    public void Pointed_at_the_back_of_a_horse_a_small_picture_does_not_stand_on_that()
    {
        PhysicsComponent horse = PutToy(ToysItems.Horse, new Vector3(0.16f, k_top + 0.01f, 0.89f), 240);
        Interactible picture = PutPicture(new Vector3(-0.5f, k_top + 0.05f, 1), turn: 0);
        using (World.Enter())
            picture.LocalScaleTo(0.5f * picture.m_currentScale);
        Run(0.3f);
        DragOver(picture, horse.Transform.Position + new Vector3(0.03f, 0.17f, 0), 0.5f);
        Assert.Equal(k_top, BoxOf(picture).Min.Y, 0.01f);
    }

    /// <summary>It is smaller there.</summary>
    [Fact]
    public void Led_beside_a_frame_on_the_wall_a_picture_does_not_hang_over_that()
    {
        const float frame = 1.7f;
        Interactible picture = PutPicture(new Vector3(0.3f, k_top + 0.05f, 1), turn: 0);
        DragOver(picture, new Vector3(frame + 0.2f, 1.5f, 3.9f), 0.5f);
        Assert.InRange(BoxOf(picture).Min.X, frame - 0.01f, frame + 0.2f);
    }

    /// <summary>The wheel may have left it there.</summary>
    [Fact]
    public void A_picture_that_hangs_in_the_air_goes_to_the_wall_again()
    {
        Interactible picture = PutPicture(new Vector3(0.3f, 1.35f, 1.1f), turn: 0);
        DragOver(picture, new Vector3(-0.6f, 1.6f, 3.88f), 0.5f);
        Assert.InRange(picture.Transform.Position.Z, 3.8f, 3.9f);
    }

    private Bounds BoxOf(Interactible picture)
    {
        using World.Visit visit = World.Enter();
        return picture.SceneObject.ColliderWorldBounds()!.Value;
    }
}
