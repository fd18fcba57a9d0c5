/*
 * Drags boxes, figures and toys by a simulated mouse through a room with a table, a shelf and a
 * sofa, and checks where they come to stand and at what scale. Most targets are points of the
 * world that Desk.ToWindow turns into points of the window. Plain cases use DragTo; those that
 * need a key, the wheel or a look at the thing in the hand go step by step through Take, MoveMouse
 * and Run, then release the left button and run on until the thing has settled. Many of them rest
 * on one rule: a model shrinks where it has little room, but its own size is kept and comes back
 * where there is enough.
 */
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Placing;
using Brelun.Sharing;
using Brelun.UI;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Placing;

/// <summary>Large models that the mouse carries among others.</summary>
public sealed class ModelsInHandTests : DraggingTest
{
    /// <summary>
    /// The scale of the model from PutModel. A box of scale 1 is 2 * k_half wide, about 0.1, so
    /// this one is about 0.39 wide.
    /// </summary>
    private const float k_size = 3.9f;

    /// <summary>The mouse may rest and let go within a few frames.</summary>
    [Theory]
    [InlineData(72)]
    [InlineData(10)]
    public void Among_others_a_large_model_is_as_small_as_it_has_room_and_has_its_own_size_elsewhere(int framesPerSecond)
    {
        // At 10 frames per second a frame lasts 0.1 seconds, so a drag of half a second has only
        // about five of them.
        FrameTime = 1f / framesPerSecond;
        Interactible model = PutAmongOthers();
        // The limit is 0.71 * 3.9, or about 2.77.
        Assert.True(model.m_currentScale < 0.71f * k_size, $"it is {model.m_currentScale} large at {model.Transform.Position}");
        // Height is left out here, as the middle of a smaller model lies lower. The next check
        // looks at its foot instead.
        Assert.InRange(((model.Transform.Position - new Vector3(0.1f, 0, 0.95f)) with { Y = 0 }).Length(), 0, 0.2f);
        Assert.Equal(k_top, model.Transform.Position.Y - model.m_currentScale * k_half, 0.01f);

        DragTo(model, Desk.ToWindow(new Vector3(-0.55f, k_top, 0.9f)), 0.5f);
        Assert.Equal(k_size, model.m_currentScale, 0.01f);
    }

    /// <summary>Nobody means the floor that the menu hides.</summary>
    [Theory]
    [InlineData(-120, 0)]
    [InlineData(60, 60)]
    public void Let_go_before_the_menu_a_model_stands_on_the_table(int aside, int below)
    {
        NetworkObject model = PutLargeBox(new Vector3(0.3f, k_top + k_half, 0.9f), Vector3.One);
        // The offsets are pixels of the window, added to the point that OpenMenu returns.
        DragTo(model, OpenMenu() + new Vector2(aside, below), 0.8f);
        Assert.Equal(k_top + k_half, model.Transform.Position.Y, 0.01f);
    }

    /// <summary>From there nobody sees where he presses it.</summary>
    [Fact]
    public void A_small_model_from_afar_is_under_the_mouse_wherever_it_was_pressed()
    {
        var start = new Vector3(-0.9f, k_half, 3.6f);
        // The box reaches about 0.05 to either side of its middle, so both presses hit it close to
        // an edge.
        foreach (float aside in (ReadOnlySpan<float>)[-0.04f, 0.04f])
        {
            NetworkObject model = PutLargeBox(start, Vector3.One);
            Vector2 pointed = Desk.ToWindow(new Vector3(0.2f, k_top + k_half, 0.9f));
            DragFrom(Desk.ToWindow(start + new Vector3(aside, 0, 0)), pointed, 0.5f);
            // The middle has to be within 10 pixels of the mouse, although it was pressed 0.04
            // beside that.
            Assert.InRange(Vector2.Distance(pointed, Desk.ToWindow(model.Transform.Position)), 0, 10);
            using World.Visit visit = World.Enter();
            // The next round puts its model at the same start, which has to be free by then.
            model.SceneObject.Destroy();
        }
    }

    /// <summary>Held by its middle, it would be cut off by the lower edge of the picture there, and a little farther back by its side.</summary>
    [Theory]
    [InlineData(-0.05f)]
    [InlineData(0)]
    [InlineData(0.05f)]
    public void Beside_another_thing_a_large_model_goes_back_only_as_far_as_it_is_cut_off(float side)
    {
        PutFigure(Figures.Snail, new Vector3(-0.2f, k_top, 1.05f));
        Interactible model = PutModel();
        // First it goes far back, as the drag that is tested has to begin there.
        DragTo(model, Desk.ToWindow(new Vector3(-1.2f, 0.3f, 3.3f)), 0.5f);
        // Where it came to stand is read from the model, not assumed, and the press is then moved
        // by side to hold it at its middle or beside that.
        Vector3 middle = model.Transform.Position + new Vector3(side, 0, 0);
        DragFrom(Desk.ToWindow(middle), Desk.ToWindow(new Vector3(-0.51f, k_top, 0.99f)), 0.5f);
        Assert.InRange(model.Transform.Position.Z, 0.8f, 1.1f);
    }

    [Fact]
    public void Opened_again_a_model_that_was_among_others_has_its_own_size_where_it_has_room()
    {
        Interactible model = PutAmongOthers();
        using (World.Enter())
        {
            Stage stage = World.Find<Stage>()!;
            // It is saved while it is small, so its own size has to be in the save as well, or the
            // last check would find the small one.
            Assert.True(PersistenceManager.Instance.BuildDataSave(stage.SceneObject, out DataSave save));
            stage.LoadStageFromDataSave(save, loadFast: true);
        }
        Run(1);
        // Loading makes a new object, which is sought by its traits: it is not the old one, has no
        // PhysicsComponent and is larger than 1.5. Single throws if none or more than one fits.
        Interactible again = World.FindAll<Interactible>().Single(thing => thing != model && thing.Get<PhysicsComponent>() is null && thing.m_currentScale > 1.5f);
        Assert.InRange(again.m_currentScale, 0, 0.71f * k_size);
        DragTo(again, Desk.ToWindow(new Vector3(-0.55f, k_top, 0.9f)), 0.5f);
        Assert.Equal(k_size, again.m_currentScale, 0.01f);
    }

    [Fact]
    public void In_the_hand_a_large_model_is_where_one_points_and_drawn_before_all_others()
    {
        PutCrowd();
        Interactible model = PutModel();
        Take(model);
        MoveMouse(Desk.ToWindow(new Vector3(0.45f, k_top + 0.15f, 0.95f)), 0.5f);
        // The left button is still down, so all that follows looks at a model in the hand.
        Run(0.5f);
        // It is held by a point of its front, and 300 pixels wide.
        Assert.InRange(Vector2.Distance(Desk.Mouse, Desk.ToWindow(model.Transform.Position)), 0, 150);
        using World.Visit visit = World.Enter();
        Assert.Equal(model.SceneObject, GameCamera.main.Foreground);
    }

    [Fact]
    public void A_model_that_somebody_has_resized_keeps_that_size()
    {
        Interactible model = PutAmongOthers();
        // Set while the model is shrunk, this scale has to take the place of the 3.9 that it would
        // else go back to.
        using (World.Enter())
            model.LocalScaleTo(1.7f);
        DragTo(model, Desk.ToWindow(new Vector3(-0.55f, k_top, 0.9f)), 0.5f);
        Assert.Equal(1.7f, model.m_currentScale, 0.01f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.12f)]
    [InlineData(-0.12f)]
    public void What_stands_on_a_model_that_is_taken_away_falls_straight_down(float behind)
    {
        Interactible model = PutModel();
        using (World.Enter())
            model.SceneObject.Add<ComingDown>();
        // Half the height of the model above its middle, and 0.01 more, so that the car is put
        // just above its top and not into it.
        Vector3 top = model.Transform.Position + new Vector3(0.05f, model.m_currentScale * k_half + 0.01f, behind);
        PhysicsComponent car = PutToy(ToysItems.FlyingCar, top, 90);
        // Makes sure that the car stands on the model before that is taken away; else the checks
        // of its fall would mean nothing.
        Assert.True(car.Transform.Position.Y > top.Y - 0.03f, $"it stands at {car.Transform.Position}");
        DragTo(model, Desk.ToWindow(new Vector3(0.4f, k_top, 0.9f)), 0.4f);
        // Only the way to the side counts here: the car may drift by 0.04 while it falls.
        Assert.InRange(((car.Transform.Position - top) with { Y = 0 }).Length(), 0, 0.04f);
        Assert.True(car.Transform.Up.Y > 0.99f, $"it lies {car.Transform.Up}");
        Assert.Equal(k_top, car.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void Made_larger_among_others_a_model_is_larger_than_before_elsewhere()
    {
        Interactible model = PutAmongOthers();
        Take(model);
        // The key is pressed while the model is held in the gap, where it is shown small. What has
        // to grow is its own size, seen only where it has room: at least 1.02 * 3.9, or about
        // 3.98.
        Desk.Press(Key.RightBracket);
        Run(0.2f);
        Desk.Release(Key.RightBracket);
        Run(0.1f);
        MoveMouse(Desk.ToWindow(new Vector3(-0.55f, k_top, 0.9f)), 0.5f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.InRange(model.m_currentScale, 1.02f * k_size, 2 * k_size);
    }

    /// <summary>It has no room on the boards, and others stand before them already.</summary>
    [Fact]
    public void Led_to_the_shelf_a_model_never_stands_on_the_arm_of_the_sofa()
    {
        const float arm = 0.593f;
        // The ones led there before stay, so the second and the third find less room than the
        // first.
        for (int i = 0; i < 3; i++)
        {
            // The box is 2.7 units tall, so its middle is 0.135 above its foot. That is taken off
            // again below to compare the foot with the arm.
            Interactible horse = PutLargeBox(new Vector3(-0.75f, k_top + 0.135f, 0.8f), new Vector3(0.8f, 2.7f, 3.2f)).Get<Interactible>()!;
            DragTo(horse, Desk.ToWindow(new Vector3(2.62f, 1.3f, 3.74f)), 0.5f);
            Assert.NotInRange(horse.Transform.Position.Y - 0.135f, arm - 0.02f, arm + 0.02f);
        }
    }

    [Fact]
    public void Too_tall_for_a_board_a_model_is_as_large_as_it_has_room_there()
    {
        // The shape is given by the size of the box, while its scale begins at 1. So the scale
        // alone tells below how far it has shrunk.
        Interactible tower = PutLargeBox(new Vector3(-0.2f, k_top + 0.25f, 0.95f), new Vector3(1.5f, 5, 1.5f)).Get<Interactible>()!;
        DragTo(tower, Desk.ToWindow(new Vector3(2.6f, 1.05f, 3.74f)), 0.5f);
        Assert.InRange(tower.m_currentScale, 0.5f, 0.75f);
        // The board is 0.873 high. Half the height of the tower is 0.25 times its scale, so at a
        // scale of 0.6 its middle would be 0.15 above the board.
        Assert.Equal(0.873f, tower.Transform.Position.Y - 0.25f * tower.m_currentScale, 0.01f);
        DragTo(tower, Desk.ToWindow(new Vector3(-0.3f, k_top, 0.9f)), 0.5f);
        Assert.Equal(1, tower.m_currentScale, 0.01f);
    }

    [Fact]
    public void What_hangs_stays_when_a_thing_goes_away_that_touched_its_side()
    {
        var place = new Vector3(0.1f, k_top + 0.4f, 1);
        // The halves of the two widths are 0.1 and 0.05, and their middles are 0.149 apart, so
        // they overlap by 0.001 and surely touch.
        NetworkObject hanging = PutLargeBox(place, new Vector3(2)), other = PutLargeBox(place + new Vector3(0.149f, -0.05f, 0), Vector3.One);
        using (World.Enter())
            hanging.SceneObject.Add<ComingDown>();
        // Time passes before the other one moves too, so that the hanging one has to stay both
        // with its neighbour and without it.
        Run(1);
        using (World.Enter())
            other.Transform.Position += new Vector3(0.3f, 0, 0);
        Run(1);
        Assert.Equal(place.Y, hanging.Transform.Position.Y, 0.001f);
    }

    /// <summary>As large as the key makes it, it would have room only behind them.</summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(true, 3)]
    [InlineData(true, -3)]
    [InlineData(false, 0)]
    [InlineData(false, 3)]
    public void Made_larger_between_others_it_stays_there_and_is_as_large_as_it_has_room(bool isToy, int notches)
    {
        // Each is 0.2 wide, so their inner sides are at -0.12 and 0.12. Between them a thing that
        // is 0.1 wide has room up to a scale of about 2.4.
        foreach (float x in (ReadOnlySpan<float>)[-0.22f, 0.22f])
            PutLargeBox(new Vector3(x, k_top + 0.1f, 0.95f), new Vector3(2, 2, 5));
        var start = new Vector3(-0.6f, k_top, 1);
        // Put takes the place of the foot, but PutLargeBox that of the middle, so the box is
        // raised by k_half.
        Interactible thing = isToy ? Put(start).Get<Interactible>()! : PutLargeBox(start + new Vector3(0, k_half, 0), Vector3.One).Get<Interactible>()!;
        var place = new Vector3(0, k_top, 0.85f);
        LeadAndPress(thing, place, Key.RightBracket, 1.6f, notches);
        Assert.InRange(((thing.Transform.Position - place) with { Y = 0 }).Length(), 0, 0.15f);
        Assert.InRange(thing.m_currentScale, 1.3f, 2.9f);
    }

    /// <summary>No place in the picture is left for it, but where it was taken.</summary>
    [Theory]
    [InlineData(0.6f)]
    [InlineData(0.75f)]
    public void Made_too_large_at_the_edge_of_the_table_a_model_does_not_go_back(float x)
    {
        Interactible model = PutLargeBox(new Vector3(-0.5f, k_top + 0.15f, 0.9f), new Vector3(4, 3, 4)).Get<Interactible>()!;
        var place = new Vector3(x, k_top, 0.9f);
        LeadAndPress(model, place, Key.RightBracket, 0.8f);
        // It was taken at x -0.5, which is 1.1 or more away from the place, so a model that went
        // back there would fail.
        Assert.InRange(((model.Transform.Position - place) with { Y = 0 }).Length(), 0, 0.6f);
    }

    /// <summary>It has no room between them any more, and was made larger elsewhere before.</summary>
    [Fact]
    public void Turned_between_others_a_model_does_not_go_back_to_where_it_grew()
    {
        // Each is 0.16 wide, which leaves 0.24 between them, from x 0.18 to 0.42. The plank is 0.1
        // wide and 0.36 long, and so fits in lengthwise but not across.
        foreach (float x in (ReadOnlySpan<float>)[0.1f, 0.5f])
            PutLargeBox(new Vector3(x, k_top + 0.1f, 0.95f), new Vector3(1.6f, 2, 5));
        Interactible plank = PutLargeBox(new Vector3(-0.6f, k_top + k_half, 1), new Vector3(1, 1, 3.6f)).Get<Interactible>()!;
        var place = new Vector3(0.3f, k_top, 0.9f);
        // It grows here, away from the others. This place is 0.7 from the one between them, more
        // than the 0.4 allowed in the end.
        LeadAndPress(plank, new Vector3(-0.4f, k_top, 0.9f), Key.RightBracket, 0.2f);
        LeadAndPress(plank, place, Key.Right, 0.5f);
        Assert.InRange(((plank.Transform.Position - place) with { Y = 0 }).Length(), 0, 0.4f);
    }

    /// <summary>It comes down past that, which is still below it then.</summary>
    [Fact]
    public void A_model_on_another_one_that_becomes_smaller_in_the_hand_does_not_hang_where_that_was()
    {
        Interactible below = PutModel();
        // The halves of both heights, 3.9 and 1.5 times k_half, and a gap of 0.002 put it just
        // above the lower one.
        Interactible above = PutLargeBox(below.Transform.Position + new Vector3(0, (k_size + 1.5f) * k_half + 0.002f, 0), new Vector3(1.5f)).Get<Interactible>()!;
        using (World.Enter())
            Array.ForEach([below, above], static model => model.SceneObject.Add<ComingDown>());
        Run(1);
        Take(below);
        // The lower one shrinks while it is held, so the upper one loses what it stood on before
        // the mouse has moved.
        using (World.Enter())
            below.LocalScaleTo(0.5f * k_size);
        Run(0.5f);
        MoveMouse(Desk.ToWindow(new Vector3(0.4f, k_top, 0.9f)), 0.5f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        // It has to stand on the table itself, with its middle half its own height above that.
        Assert.Equal(k_top + 1.5f * k_half, above.Transform.Position.Y, 0.01f);
    }

    /// <summary>From where the hand is one looks past its parts at the large thing below it.</summary>
    [Fact]
    public void A_press_takes_what_the_eyes_see_however_the_hand_would_see_it()
    {
        // The slab is one unit tall, so its top is 2 * k_half above the table, where the small
        // thing is put next.
        PutLargeBox(new Vector3(0, k_top + k_half, 1), new Vector3(5, 1, 5));
        Interactible model = Put(new Vector3(0.1f, k_top + 2 * k_half, 0.9f)).Get<Interactible>()!;
        using (World.Enter())
            model.SceneObject.Add<SeenByEyes>();
        Take(model);
        Assert.True(model.IsInHand);
    }

    private sealed class SeenByEyes : Component, I_HasGaps
    {
        /// <summary>
        /// Takes the way from the start of the ray to the camera and drops the part along the ray,
        /// which leaves the distance of the camera from its line. Rays that pass within 0.01 of the
        /// eyes meet something solid, and others go through, whatever their length.
        /// </summary>
        public bool IsInGap(in Ray ray, float length) =>
            (GameCamera.main.Transform.Position - ray.Origin).ProjectOnPlane(ray.Direction).Length() > 0.01f;
    }

    /// <summary>It could else be put only beside all of that, as its collider is a box.</summary>
    [Fact]
    public void Between_the_parts_of_another_one_a_model_has_room()
    {
        Interactible corner = PutModel();
        using (World.Enter())
            corner.SceneObject.Add<Corner>();
        Interactible model = PutLargeBox(new Vector3(0.4f, k_top + 1.5f * k_half, 0.9f), new Vector3(1.5f)).Get<Interactible>()!;
        // To the right of the middle and before it, away from both walls. The smaller box reaches
        // 0.075 from its own middle, so it goes to 0.135 at most, well within the 0.195 of the box
        // around the corner.
        Vector3 nook = corner.Transform.Position + new Vector3(0.06f, 0, -0.06f);
        DragTo(model, Desk.ToWindow(nook with { Y = k_top + k_half }), 0.5f);
        Assert.True(((model.Transform.Position - nook) with { Y = 0 }).Length() < 0.12f, $"it stands {model.Transform.Position - nook} beside that");
        Assert.Equal(k_top + 1.5f * k_half, model.Transform.Position.Y, 0.01f);
    }

    /// <summary>To a toy it is as solid as the box around it.</summary>
    [Fact]
    public void A_model_pushes_no_toy_away_for_which_there_is_room_between_its_parts()
    {
        Interactible corner = PutModel();
        using (World.Enter())
            corner.SceneObject.Add<Corner>();
        PhysicsComponent toy = Put(new Vector3(0.3f, k_top, 0.9f));
        // Read after it was put, so that only what the model does to it counts.
        Vector3 place = toy.Transform.Position;
        DragTo(corner, Desk.ToWindow(place + new Vector3(-0.06f, 0, -0.1f)), 0.5f);
        Assert.InRange(Vector3.Distance(place, toy.Transform.Position), 0, 0.005f);
    }

    [Fact]
    public void Drawn_near_by_the_wheel_and_led_on_a_model_comes_to_the_ground_there()
    {
        Interactible model = PutModel();
        Take(model);
        // The wheel is turned before the mouse moves on, and the nearness that it gave must not
        // keep the model from the floor far back.
        Desk.Wheel(-2);
        Run(0.2f);
        MoveMouse(Desk.ToWindow(new Vector3(-1.2f, 0.3f, 3.3f)), 0.5f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.InRange(model.Transform.Position.Z, 2, 4);
    }

    /// <summary>It is soft, and would else swallow the model.</summary>
    [Fact]
    public void Led_to_a_cushion_a_model_stands_beside_or_before_that()
    {
        Interactible model = PutLargeBox(new Vector3(-0.2f, k_top + 1.5f * k_half, 0.9f), new Vector3(1.5f)).Get<Interactible>()!;
        // Of all cushions the one farthest to the right.
        Collider cushion = World.FindAll<BoxCollider>().Where(static part => part.SceneObject.Name == "Cushion").MaxBy(static part => part.WorldBounds.Center.X)!;
        DragTo(model, Desk.ToWindow(cushion.WorldBounds.Center), 0.5f);
        Assert.InRange(model.Transform.Position.Z, 2.9f, 3.8f);
        // The place alone could also be one inside the sofa, so the box of the model is tested
        // against the furniture, with half its size.
        Assert.False(IsInFurniture(model.Transform.Position, new Vector3(1.5f * k_half), model.Transform.Rotation));
    }

    /// <summary>The plant stands before the foot of that wall.</summary>
    [Fact]
    public void Led_to_the_wall_above_the_plant_a_model_comes_to_the_floor_beside_that()
    {
        Interactible model = PutLargeBox(new Vector3(0.3f, k_top + 1.5f * k_half, 0.8f), new Vector3(1.5f)).Get<Interactible>()!;
        // A point of the window itself, not one worked out from the world.
        DragTo(model, new Vector2(80, 200), 0.5f);
        Assert.InRange(model.Transform.Position.Y, 0, 0.1f);
        Assert.InRange(model.Transform.Position.X, -2.75f, -1.5f);
    }

    /// <summary>The way to there is short, and so it would be nearly as near where it was.</summary>
    [Fact]
    public void Led_before_a_small_thing_a_large_model_does_not_stay_behind_that()
    {
        PhysicsComponent small = Put(new Vector3(0.7f, k_top, 0.95f));
        Interactible model = PutModel();
        // Set behind the small thing directly, keeping its height. From there the target is only
        // 0.15 to the left and 0.4 nearer.
        using (World.Enter())
            model.Transform.Position = new Vector3(0.75f, model.Transform.Position.Y, 1.2f);
        Run(0.1f);
        DragTo(model, Desk.ToWindow(new Vector3(0.6f, k_top, 0.8f)), 0.5f);
        Assert.InRange(model.Transform.Position.Z, 0.6f, small.Transform.Position.Z);
    }

    /// <summary>It is too deep for the narrow back, and would else stand on an arm or on the table.</summary>
    [Theory]
    [InlineData(730, 90)]
    [InlineData(850, 110)]
    [InlineData(900, 240)]
    public void Led_to_the_wall_above_the_sofa_a_model_stands_on_the_seat_below(int x, int y)
    {
        Interactible horse = PutLargeBox(new Vector3(-0.2f, k_top + 0.111f, 0.95f), new Vector3(0.6f, 2.2f, 2.8f)).Get<Interactible>()!;
        DragTo(horse, new Vector2(x, y), 0.5f);
        // The seat is 0.475 high, and the foot of the horse is 0.11 below its middle, as it is 2.2
        // units tall.
        Assert.Equal(0.475f, horse.Transform.Position.Y - 0.11f, 0.01f);
    }

    /// <summary>There is room beside the others for a smaller one.</summary>
    [Fact]
    public void Led_onto_a_large_model_a_small_one_is_not_half_hidden_behind_that()
    {
        PutLargeBox(new Vector3(0.3f, k_top + 0.161f, 0.72f), new Vector3(2.4f, 3.2f, 2.4f));
        // These stand close at the left and the right of the large one, so there is no room
        // directly beside it.
        foreach (float x in (ReadOnlySpan<float>)[0.06f, 0.54f])
            PutLargeBox(new Vector3(x, k_top + 0.101f, 0.72f), new Vector3(0.8f, 2, 0.8f));
        Interactible model = PutLargeBox(new Vector3(-0.4f, k_top + 0.073f, 0.95f), new Vector3(1.84f, 1.44f, 1.95f)).Get<Interactible>()!;
        DragTo(model, Desk.ToWindow(new Vector3(0.3f, k_top + 0.1f, 0.6f)), 0.5f);
        using World.Visit visit = World.Enter();
        // Measured on the model as it stands now, at its last place: at most 0.3 of it may be
        // hidden.
        Assert.InRange(HeldThing.Measure(model, []).FindPartHidden(model.Transform.Position), 0, 0.3f);
    }

    [Theory]
    [InlineData(0.02f, false)]
    [InlineData(0.14f, true)]
    public void Pointed_at_the_foot_of_a_thing_a_toy_stands_before_that_and_not_on_its_top(float height, bool isOnTop)
    {
        // It is 0.3 deep around z 1.05, so its front is at z 0.9, and it is 0.16 high. The mouse
        // points at that front: at 0.02 near its foot, at 0.14 just below its upper edge.
        Transform low = PutLargeBox(new Vector3(0.1f, k_top + 0.08f, 1.05f), new Vector3(3, 1.6f, 3)).Transform;
        PhysicsComponent toy = Put(new Vector3(-0.4f, k_top, 0.9f));
        DragTo(toy, Desk.ToWindow(low.Position with { Y = k_top + height, Z = 0.9f }), 0.5f);
        Assert.Equal(isOnTop, toy.Transform.Position.Y > k_top + 0.16f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(30)]
    public void A_toy_stands_between_the_parts_of_a_model_where_one_points(float turn)
    {
        Interactible corner = PutModel();
        using (World.Enter())
        {
            corner.SceneObject.Add<Corner>();
            corner.Transform.Rotation = Rotation.FromEuler(0, turn, 0);
        }
        Run(0.1f);
        PhysicsComponent toy = Put(new Vector3(0.3f, k_top, 0.9f));
        // The offset turns with the model, so it stays between the walls at 30 degrees as well.
        // The with applies to the turned offset and not to the sum, and its Y is chosen so that
        // the sum lies at k_top.
        Vector3 inside = corner.Transform.Position + corner.Transform.Rotation.Rotate(new Vector3(0.06f, 0, -0.06f)) with { Y = k_top - corner.Transform.Position.Y };
        DragTo(toy.Get<Interactible>()!, Desk.ToWindow(inside + new Vector3(0, k_half, 0)), 0.5f);
        Run(1);
        Assert.True(Vector3.Distance(inside, toy.Transform.Position with { Y = k_top }) < 0.06f, $"meant for {inside}, it stands at {toy.Transform.Position}");
        Assert.InRange(toy.Transform.Position.Y, k_top, k_top + 0.1f);
    }

    /// <summary>Nobody has seen it larger.</summary>
    [Fact]
    public void A_model_that_came_into_a_gap_keeps_the_size_that_it_had_there()
    {
        PutCrowd(new Vector3(0.35f, k_top, 0.95f));
        Interactible model = PutModel();
        using (World.Enter())
            PuttingDown.PutNear(model, new Vector3(2 * k_half * k_size), new Vector3(0.35f, k_top + k_half, 0.95f));
        Run(0.5f);
        float size = model.m_currentScale;
        Assert.InRange(size, 0, 0.71f * k_size);
        DragTo(model, Desk.ToWindow(new Vector3(-0.55f, k_top, 0.9f)), 0.5f);
        // It has room here and yet must not grow, unlike a model that was dragged into a gap at
        // its own size: the small size counts as its own.
        Assert.Equal(size, model.m_currentScale, 0.01f);
    }

    /// <summary>It would else swing away from the mouse.</summary>
    [Fact]
    public void Turned_by_keys_a_model_comes_to_where_the_mouse_points_however_it_was_taken()
    {
        Interactible model = PutModel();
        // Half the model is 0.195, so it is taken close to its right front edge, where a turn
        // about the held point would move its middle the most.
        MoveMouse(Desk.ToWindow(model.Transform.Position + new Vector3(0.17f, 0, -0.19f)), 0.2f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
        Desk.Press(Key.Left);
        Run(0.8f);
        Desk.Release(Key.Left);
        MoveMouse(Desk.ToWindow(new Vector3(0.2f, k_top + 0.15f, 1)), 0.5f);
        Run(1);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        // The mouse has to be at its middle now, within 20 pixels, and no longer at the edge by
        // which it was taken.
        Assert.InRange(Vector2.Distance(Desk.Mouse, Desk.ToWindow(model.Transform.Position)), 0, 20);
    }

    /// <summary>Behind it stands another one, and so it comes nearer.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.4f)]
    public void Made_larger_where_it_stands_a_model_stays_there(float seconds)
    {
        // Its front is at z 1, and the back of the horse at 0.95. If the horse grew about its
        // middle, it would touch that at a scale of about 1.36.
        PutLargeBox(new Vector3(-0.25f, k_top + 0.1f, 1.08f), new Vector3(2, 2, 1.6f));
        Interactible horse = PutLargeBox(new Vector3(-0.28f, k_top + 0.111f, 0.81f), new Vector3(0.6f, 2.2f, 2.8f)).Get<Interactible>()!;
        Take(horse);
        Desk.Press(Key.RightBracket);
        Run(seconds);
        Desk.Release(Key.RightBracket);
        Run(0.5f);
        // Checked in the hand first, where it may move by 0.03 only. Once let go it may come
        // nearer by up to 0.12 to find room.
        Assert.InRange(WayFromThere(), 0, 0.03f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.InRange(horse.m_currentScale, 1.05f, 2);
        Assert.InRange(WayFromThere(), 0, 0.12f);

        float WayFromThere() => ((horse.Transform.Position - new Vector3(-0.28f, 0, 0.81f)) with { Y = 0 }).Length();
    }

    /// <summary>In the hand it would else fill the picture before the eyes.</summary>
    [Theory]
    [InlineData(3.5f)]
    [InlineData(4)]
    public void Too_deep_for_the_shelf_a_model_stands_before_that_and_is_held_as_far_away(float size)
    {
        Interactible model = PutLargeBox(new Vector3(-0.4f, k_top + size * k_half, 0.95f), new Vector3(size)).Get<Interactible>()!;
        Take(model);
        MoveMouse(Desk.ToWindow(new Vector3(2.75f, 0.9f, 3.7f)), 0.6f);
        Run(0.6f);
        // Read before the button is released, as it tells how far away the model was held, not
        // where it stands later.
        float held = model.Transform.Position.Z;
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.InRange(model.Transform.Position.Y, 0, 0.3f);
        Assert.InRange(model.Transform.Position.X, 2.2f, 3);
        Assert.InRange(held, 2.5f, 3.8f);
    }

    /// <summary>As the wing of an airplane that stands behind it.</summary>
    [Fact]
    public void Led_onto_a_thing_below_a_part_of_another_one_a_toy_does_not_come_onto_that()
    {
        const float size = 1.95f;
        NetworkObject roof = PutLargeBox(new Vector3(0.1f, k_top + size * k_half, 1), new Vector3(size));
        using (World.Enter())
        {
            roof.SceneObject.Add<Corner>();
            // This turns the left wall to the top, so that it becomes a roof over what is put
            // below.
            roof.Transform.Rotation = Rotation.FromEuler(0, 0, -90);
        }
        PutLargeBox(new Vector3(0.1f, k_top + 0.072f, 0.95f), new Vector3(1.4f));
        PhysicsComponent toy = Put(new Vector3(-0.4f, k_top, 0.9f));
        DragTo(toy, Desk.ToWindow(new Vector3(0.1f, k_top + 0.13f, 0.88f)), 0.5f);
        // The top of the roof is 2 * 1.95 * k_half above the table, about 0.195, so a toy on it
        // would be above this limit.
        Assert.InRange(toy.Transform.Position.Y, k_top, k_top + 0.19f);
    }

    /// <summary>Two walls, behind and at the left.</summary>
    private sealed class Corner : Component, I_HasGaps
    {
        private const float k_thick = 0.2f * k_half;

        /// <summary>
        /// Given in the space of the model, where its box reaches from -k_half to k_half, so the
        /// walls move, turn and grow with it.
        /// </summary>
        public IReadOnlyList<Bounds> Boxes { get; } =
        [
            new Bounds(new Vector3(0, 0, k_half - k_thick), new Vector3(k_half, k_half, k_thick)),
            new Bounds(new Vector3(k_thick - k_half, 0, 0), new Vector3(k_thick, k_half, k_half)),
        ];

        /// <summary>
        /// The ray is brought into the space of the walls first. A wall that is hit only beyond the
        /// length does not count: with a hit at 0.3 and a length of 0.2 the ray is still in a gap.
        /// </summary>
        public bool IsInGap(in Ray ray, float length)
        {
            var own = new Ray(Transform.ToLocalPoint(ray.Origin), Transform.ToLocalVector(ray.Direction));
            return !Boxes.Any(box => box.Raycast(own, out float way) && way < length);
        }

        protected override void OnCreated()
        {
            // The collider may have a transform of its own, so the walls go from the model to the
            // world and from there into its space. This is done once, as later moves of the whole
            // model change nothing between the two.
            BoxCollider box = SceneObject.GetBelow<BoxCollider>()!;
            Matrix4x4.Invert(box.Transform.ToWorld, out Matrix4x4 toBox);
            box.Solids = [.. Boxes.Select(part => part.Transformed(Transform.ToWorld * toBox))];
        }
    }

    [Fact]
    public void In_the_last_row_of_a_full_table_a_large_model_is_as_small_as_its_gap()
    {
        // This leaves out two robots of the last row, at x 0.25 and 0.45.
        PutCrowd(new Vector3(0.35f, k_top, 1.35f));
        Interactible model = PutModel();
        DragTo(model, Desk.ToWindow(new Vector3(0.35f, k_top, 1.42f)), 0.5f);
        // The free left end of the table, around x -0.55, would be an easy way out, and is ruled
        // out by this.
        Assert.True(model.Transform.Position.X > 0.1f, $"it is {model.m_currentScale} large at {model.Transform.Position}");
    }

    /// <summary>It has room only at the other end of the table.</summary>
    [Theory]
    [InlineData(2.75f, 0.9f)]
    [InlineData(2.75f, 0.5f)]
    public void Pointed_at_the_shelf_behind_a_full_table_a_large_model_stands_before_that(float x, float height)
    {
        PutCrowd();
        Interactible model = PutModel();
        DragTo(model, Desk.ToWindow(new Vector3(x, height, 3.7f)), 0.5f);
        Assert.InRange(model.Transform.Position.X, x - 0.5f, x + 0.5f);
        Assert.InRange(model.Transform.Position.Y, 0, 0.3f);
    }

    /// <summary>A little of its back reaches over the edge, as far as the books leave it room.</summary>
    [Fact]
    public void A_model_that_is_nearly_as_deep_as_a_board_stands_on_that()
    {
        Interactible horse = PutLargeBox(new Vector3(-0.2f, k_top + 0.111f, 0.95f), new Vector3(0.6f, 2.2f, 2.8f)).Get<Interactible>()!;
        DragTo(horse, Desk.ToWindow(new Vector3(2.6f, 1.05f, 3.74f)), 0.5f);
        // The same board as for the tower, but here with the full height of the horse: it must not
        // have shrunk.
        Assert.Equal(0.873f, horse.Transform.Position.Y - 0.11f, 0.01f);
    }

    /// <summary>It would else stand behind all of them.</summary>
    [Fact]
    public void Led_into_a_gap_that_is_too_small_a_toy_becomes_smaller_too()
    {
        PutCrowd(new Vector3(0.35f, k_top, 0.95f));
        Interactible toy = Put(new Vector3(-0.55f, k_top, 0.9f)).Get<Interactible>()!;
        // Made larger where it stands free, so that 3 is its own size before it comes to the gap.
        using (World.Enter())
            toy.LocalScaleTo(3);
        Run(0.5f);
        var gap = new Vector3(0.35f, k_top, 0.95f);
        DragTo(toy, Desk.ToWindow(gap), 0.5f);
        Assert.True(((toy.Transform.Position - gap) with { Y = 0 }).Length() < 0.15f, $"it is {toy.m_currentScale} large at {toy.Transform.Position}");
    }

    /// <summary>Fills all of the table but its left end.</summary>
    private void PutCrowd(Vector3 gap = default)
    {
        // Four rows of five, without those nearer than 0.15 to the gap. The default gap is the
        // origin, which is farther than that from all of them, so none is left out. As height
        // counts in the distance, a gap has to be given at k_top.
        foreach (float z in (ReadOnlySpan<float>)[0.75f, 0.95f, 1.15f, 1.35f])
            foreach (float x in (ReadOnlySpan<float>)[-0.15f, 0.05f, 0.25f, 0.45f, 0.65f])
                if (Vector3.Distance(new Vector3(x, k_top, z), gap) > 0.15f)
                    PutFigure(Figures.Robot, new Vector3(x, k_top, z));
    }

    /// <summary>Drags a model into a gap that is too small for it.</summary>
    private Interactible PutAmongOthers()
    {
        // The target at x 0.1 lies between the first two, whose middles are 0.4 apart, hardly more
        // than the 0.39 of the model.
        foreach (float x in (ReadOnlySpan<float>)[-0.1f, 0.3f, 0.5f])
            PutFigure(Figures.Robot, new Vector3(x, k_top, 0.95f));
        Interactible model = PutModel();
        DragTo(model, Desk.ToWindow(new Vector3(0.1f, k_top, 0.95f)), 0.5f);
        return model;
    }

    /// <summary>Drags a thing, and holds a key before it is let go.</summary>
    /// <param name="notches">By which the wheel then moves it farther.</param>
    private void LeadAndPress(Component thing, Vector3 place, Key key, float seconds, int notches = 0)
    {
        Take(thing);
        MoveMouse(Desk.ToWindow(place), 0.6f);
        // The thing has to be at its place before the key acts on it, and the key is up again
        // before the wheel turns and the button is released. So the key and the wheel both act on
        // a thing in the hand.
        Run(0.3f);
        Desk.Press(key);
        Run(seconds);
        Desk.Release(key);
        Run(0.3f);
        if (notches != 0)
            Desk.Wheel(notches);
        Run(0.3f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
    }

    private Interactible PutModel()
    {
        // At its scale of 3.9 half its height is about 0.195, so with its middle 0.2 above the
        // table it ends just above that and not in it.
        Interactible model = PutLargeBox(new Vector3(-0.55f, k_top + 0.2f, 0.9f)).Get<Interactible>()!;
        using (World.Enter())
            model.LocalScaleTo(k_size);
        Run(0.3f);
        return model;
    }
}
