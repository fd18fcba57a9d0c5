/*
 * Drives the room as a person at a desk would, with mouse, wheel, keys and a simulated gamepad,
 * and asserts where things hang, land and can be seen. A typical test puts things in place, takes
 * one, moves the pointer, rests, lets go, runs on until it has settled, and then compares
 * positions, collider boxes or window pixels. Desk, World, FrameTime and Ring are shared through
 * the base class, so a button left pressed or a changed frame time carries on into the later steps
 * of the same test. Time passes only where a step such as Run, Step or MoveMouse is called, so
 * input given without one between falls into the same frame. World points have y up and z away
 * from the user; window points have y growing downwards to 720.
 */
using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;
using Platform.Xr;

namespace Brelun.Tests.Placing;

/// <summary>Things taken, carried and let go with the mouse, in the room as it is.</summary>
public sealed class DraggingTests : DraggingTest
{
    /// <summary>
    /// The three drags follow each other without a reset, so each begins where the last one ended
    /// and a wrong landing spoils the next. The slow and the fast frame rate must give the same
    /// result, which catches movement that depends on the length of a frame.
    /// </summary>
    [Theory]
    [InlineData(72, 0.5f)]
    [InlineData(72, 0.2f)]
    [InlineData(20, 0.5f)]
    public void A_thing_lies_where_it_is_dragged(int framesPerSecond, float seconds)
    {
        // Set before anything is put into the room, so that all frames of the test have this
        // length: 0.05 s at 20 frames per second, about 0.014 s at 72.
        FrameTime = 1f / framesPerSecond;
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top, 1));
        foreach (Vector3 place in (ReadOnlySpan<Vector3>)[new(-0.3f, k_top, 1.2f), new(0, k_top, 0.9f), new(0.4f, k_top, 1.3f)])
        {
            Drag(brick, place, seconds);
            // It is held by its front.
            Assert.True(Vector3.Distance(place, FootOf(brick)) < 2 * k_half && MathF.Abs(place.Y - FootOf(brick).Y) < 0.002f,
                $"meant for {place}, it lies at {FootOf(brick)}");
        }
    }

    /// <summary>
    /// The mouse is led over points more than three metres away, yet the brick has to keep roughly
    /// the depth at which it was taken. Depth is therefore checked apart from the place in the
    /// window, which alone would look right at any distance.
    /// </summary>
    [Fact]
    public void Lifted_it_stays_near_and_in_sight()
    {
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top, 1));
        Take(brick);
        // The sofa and the wall are far behind.
        MoveMouse(Desk.ToWindow(new Vector3(0.9f, 0.5f, 3.2f)), 0.3f);
        // A second, higher aim, so that the brick has to rise clear of the table before its height
        // is checked.
        MoveMouse(Desk.ToWindow(new Vector3(0.5f, 1.5f, 3.2f)), 0.3f);
        Run(0.3f);
        // The pose of the simulated right hand, seen in the same window as the mouse, so that the
        // two can be compared in pixels.
        Vector2 hand = Desk.ToWindow(World.Xr.Rig.Right.Pose.Position);
        Assert.True(brick.Transform.Position is { Y: > k_top + 0.2f, Z: < 1.5f }, $"it is at {brick.Transform.Position}");
        Assert.True(Vector2.Distance(Desk.Mouse, Desk.ToWindow(brick.Transform.Position)) < 20);
        // The brick is within 20 pixels of the mouse while the hand is more than 200 away. The
        // thing therefore follows the mouse, and the hand does not have to be where the thing is.
        Assert.True(Vector2.Distance(Desk.Mouse, hand) > 200, $"the hand is seen at {hand}");

        Desk.Release(Key.MouseLeft);
        Run(1);
        // The mouse still points at z 3.2 when the button is let go. Landing at the height of the
        // table shows that the brick came down there and did not fly to the sofa.
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
    }

    /// <summary>
    /// The brick starts near the far edge of the table and is led to the middle at two heights. Its
    /// foot ends at k_top only if neither the way up nor the fall carried it over that edge;
    /// otherwise it would lie much lower.
    /// </summary>
    [Theory]
    [InlineData(1.4f)]
    [InlineData(1.7f)]
    public void Taken_at_the_side_and_lifted_in_the_middle_it_does_not_fall_behind_the_table(float height)
    {
        PhysicsComponent brick = Put(new Vector3(0.7f, k_top, 1.43f));
        Take(brick);
        MoveMouse(Desk.ToWindow(new Vector3(0.1f, height, 1.4f)), 0.5f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(1);
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
    }

    /// <summary>
    /// The last argument chooses the key that enlarges or the one that shrinks. The mouse rests
    /// from the press to the release, so whatever moves the model comes from its changed size. The
    /// figures beside it are what a growing model could run into.
    /// </summary>
    [Theory]
    [InlineData(0.06f, 1.33f, 3, true)]
    [InlineData(-0.1f, 1.33f, 3, true)]
    [InlineData(-0.6f, 1.2f, 4, false)]
    [InlineData(-0.55f, 1.25f, 4, true)]
    public void A_large_model_of_which_only_the_size_is_changed_stays_on_the_table(float x, float z, float size, bool isLarger)
    {
        PutFigure(Figures.Robot, new Vector3(0.06f, k_top, 1.07f));
        PutFigure(Figures.Owl, new Vector3(0.32f, k_top, 1.16f));
        // The centre lies half the height of the box above the table, plus 1 mm, so that it starts
        // without touching. For size 3 that is k_top + 3 * k_half + 0.001.
        NetworkObject model = PutLargeBox(new Vector3(x, k_top + size * k_half + 0.001f, z), new Vector3(size));
        // Presses high on the near face: 70 percent of the way from the centre to the top, and the
        // full half depth towards the user. For size 3 this is 2.1 * k_half up and 3 * k_half
        // forward.
        MoveMouse(Desk.ToWindow(model.Transform.Position + new Vector3(0, 0.7f * size * k_half, -size * k_half)), 0.2f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
        // The size changes while the button is down, so this is the path for a held thing and not
        // for one that stands on its own.
        Desk.Press(isLarger ? Key.RightBracket : Key.LeftBracket);
        Run(0.8f);
        Desk.Release(isLarger ? Key.RightBracket : Key.LeftBracket);
        Run(0.4f);
        Desk.Release(Key.MouseLeft);
        Run(2);
        using World.Visit visit = World.Enter();
        Bounds box = model.SceneObject.ColliderWorldBounds()!.Value;
        Assert.Equal(k_top, box.Min.Y, 0.01f);
        // The height of the target is replaced by that of the box, so this measures sideways
        // movement alone. The model may give way by up to 0.4 m for its neighbours, but not wander
        // off.
        Assert.InRange((box.Center - new Vector3(x, box.Center.Y, z)).Length(), 0, 0.4f);
    }

    /// <summary>
    /// Three places along the seat, all reached by pointing above it at z 3.5. The model has to
    /// come down to the seat whatever part of the sofa lies behind that point.
    /// </summary>
    [Theory]
    [InlineData(0.7f)]
    [InlineData(0.95f)]
    [InlineData(1.2f)]
    public void A_large_model_goes_from_the_table_to_the_seat_of_the_sofa(float x)
    {
        const float size = 4, half = size * k_half;
        NetworkObject model = PutLargeBox(new Vector3(0.2f, k_top + half + 0.001f, 1.2f), new Vector3(size));
        DragOver(model, new Vector3(x, 0.8f, 3.5f));
        // 0.475 is the height of the seat in these tests. The position of a box is its centre, so
        // it rests there when it is half its height above that.
        Assert.Equal(0.475f + half, model.Transform.Position.Y, 0.01f);
    }

    /// <summary>
    /// What is seen in the hand must be what remains after letting go. The word is compared with
    /// itself before and after the release, and its view is then checked against the horse alone.
    /// </summary>
    [Fact]
    public void Words_that_are_put_on_a_horse_stay_before_its_neck()
    {
        PhysicsComponent horse = PutToy(ToysItems.Horse, new Vector3(0.61f, k_top, 1.43f), 240);
        Interactible word = PutWord(new Vector3(0, 1.2f, 1)).Get<Interactible>()!;
        Run(0.5f);
        using (World.Enter())
            word.LocalScaleTo(word.m_currentScale * 6);
        // Frames pass between scaling and taking, so that the mouse meets the letters at their new
        // size.
        Run(0.1f);
        Take(word);
        MoveMouse(Desk.ToWindow(horse.Transform.Position + new Vector3(0, 0.18f, 0)), 0.5f);
        Run(0.5f);
        // Recorded after half a second of rest and right before the release. Taken earlier it
        // would include movement that still follows the mouse.
        Vector3 held = word.Transform.Position;
        Desk.Release(Key.MouseLeft);
        Run(1);
        Assert.InRange(Vector3.Distance(held, word.Transform.Position), 0, 0.01f);
        using World.Visit visit = World.Enter();
        // The predicate picks the colliders that may block the view, here just those of the horse.
        // A count of 0 means that no measured point of the word is behind its neck, whatever else
        // stands around.
        Assert.Equal(0, HeldThing.Measure(word, [])
            .CountHidden(word.Transform.Position, Layers.k_solid, part => part.SceneObject.IsBelow(horse.SceneObject), HeldThing.k_body));
    }

    /// <summary>Bright letters without their dark rim can't be told from the table.</summary>
    [Fact]
    public void Words_that_are_put_on_the_table_show_all_of_their_rim()
    {
        Interactible word = PutWord(new Vector3(0, 1.2f, 1)).Get<Interactible>()!;
        Run(0.5f);
        Take(word);
        MoveMouse(Desk.ToWindow(new Vector3(-0.4f, k_top, 0.9f)), 0.5f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(0.5f);
        // Uses the bounds of what is drawn and not the colliders, and takes the lowest of all
        // renderers. Below k_top a part would be sunk into the table; more than 2 mm above it the
        // word would hang.
        Assert.InRange(word.SceneObject.GetAllBelow<MeshRenderer>().Min(static part => part.WorldBounds.Min.Y), k_top, k_top + 0.002f);
    }

    /// <summary>It would else seem ever smaller.</summary>
    [Fact]
    public void Led_to_the_table_and_up_again_a_word_is_as_near_as_a_new_one()
    {
        TextNetworkObject word = PutWord(new Vector3(0.1f, 1.4f, 0.6f));
        DragOver(word, new Vector3(0.3f, k_top, 1.1f), 0.5f);
        // The first drag has to take the word away from the eyes to the depth of the table.
        // Without this check the last assertion could pass for a word that had never left its
        // place.
        Assert.InRange(word.Transform.Position.Z, 0.9f, 1.2f);
        // A place high in the window, given in pixels, so nothing in the aim itself tells the word
        // how far away it should be. It has to find its first depth of about 0.6 again.
        DragTo(word, new Vector2(760, 250), 0.5f);
        Assert.InRange(word.Transform.Position.Z, 0.5f, 0.7f);
    }

    /// <summary>
    /// A short and a long text, because a long one is wider and could be pushed farther back to
    /// fit. Both have to stay between 0.3 and 2 m from the head, although the mouse points at z
    /// 3.5.
    /// </summary>
    [Theory]
    [InlineData("Hi")]
    [InlineData("Happy birthday, Anna")]
    public void Words_that_are_dragged_before_the_wall_stay_near_enough_to_be_read(string words)
    {
        TextNetworkObject text = PutWord(new Vector3(0, k_top + 0.02f, 1));
        using (World.Enter())
            text.SetText(words);
        Run(0.5f);
        Take(text);
        MoveMouse(Desk.ToWindow(new Vector3(-0.6f, 1.6f, 3.5f)), 0.4f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(0.5f);
        Assert.InRange(Vector3.Distance(World.Xr.Rig.Head.Position, text.Transform.Position), 0.3f, 2);
    }

    /// <summary>The near edge of the table is below the picture, and the next place beside something is far from there.</summary>
    [Fact]
    public void Words_that_are_dragged_out_of_the_picture_stand_at_its_lower_edge()
    {
        // This brick is the other thing beside which the word could be placed. It gives the search
        // for a place a tempting but distant answer.
        Put(new Vector3(0, k_top, 1));
        Interactible word = PutWord(new Vector3(0.3f, 1.2f, 1)).Get<Interactible>()!;
        Run(0.5f);
        using (World.Enter())
            word.LocalScaleTo(word.m_currentScale * 3);
        Run(0.1f);
        Take(word);
        // The picture is 720 pixels high, so 719 is its last row, in the middle of its width.
        MoveMouse(new Vector2(640, 719), 0.5f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(0.5f);
        Bounds box = word.SceneObject.ColliderWorldBounds()!.Value;
        // The middle of the lower edge of the box, seen in the window. It has to end within 40
        // pixels of the lower border and not beyond it: above 680 it was sent too far up, past 720
        // it is out of sight.
        Assert.InRange(Desk.ToWindow(box.Center with { Y = box.Min.Y }).Y, 680, 720);
    }

    /// <summary>Large things are held back by the edge of the table at first.</summary>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(1, 30)]
    [InlineData(3, 0)]
    public void The_wheel_takes_it_to_what_lies_far_behind(float size, float turn)
    {
        // Put takes the foot of a brick of size 1, so a larger one has to start higher to stand on
        // the table. For size 3 this gives k_top + 2 * k_half as the foot and k_top + 3 * k_half
        // as the centre, which is half the height of the enlarged brick. For size 1 nothing is
        // added.
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top + (size - 1) * k_half, 1));
        brick.Transform.LocalScale = new Vector3(size);
        brick.Transform.Rotation = Rotation.FromEuler(0, turn, 0);
        var sofa = new Vector3(0.9f, 0.475f, 3.2f);
        Take(brick);
        // Points at where the centre of a brick of this size would be if it stood on the seat, so
        // its foot would be seen at the chosen spot.
        MoveMouse(Desk.ToWindow(sofa + new Vector3(0, size * k_half, 0)), 0.5f);
        // Twelve single turns with frames between them, as from a finger on the wheel. The brick
        // has to pass the edge of the table step by step and not by one large jump of the
        // distance.
        for (int i = 0; i < 12; i++)
        {
            Desk.Wheel(1);
            Run(0.1f);
        }
        Run(1);
        Desk.Release(Key.MouseLeft);
        Run(1);
        // The tolerance grows with the brick: one edge length, which is 2 * k_half for size 1 and
        // 6 * k_half for size 3.
        Assert.True(Vector3.Distance(sofa, FootOf(brick)) < 2 * size * k_half, $"it lies at {FootOf(brick)}");
    }

    /// <summary>On the sofa, and on the floor beside the table. The ring is under the mouse; the thing itself stays at its distance until it is let go.</summary>
    [Theory]
    [InlineData(0.5f, 0.475f, 3.1f, null)]
    [InlineData(0.5f, 0.475f, 3.1f, Key.MouseLeft)]
    [InlineData(0.5f, 0.475f, 3.1f, Key.Escape)]
    [InlineData(-2.5f, 0, 3.1f, null)]
    public void Let_go_where_one_points_beyond_the_table_it_stands_there_and_comes_back(float x, float y, float z, Key? click)
    {
        var place = new Vector3(x, y, z);
        // Both ways begin at (0, k_top, 1) and end with the brick in the hand. Without a key the
        // button stays down and its release puts the brick down; with a key a click took it, and
        // pressing that key puts it down.
        PhysicsComponent brick = click is null ? Put(new Vector3(0, k_top, 1)) : TakeByClick();
        if (click is null)
            Take(brick);
        else
            Run(0.5f);
        MoveMouse(Desk.ToWindow(place), 0.6f);
        Run(0.3f);
        // The mouse already points about three metres away, but the brick is still at arm's
        // length. This is the state before the release that the last argument then ends.
        Assert.InRange(Vector3.Distance(World.Xr.Rig.Head.Position, brick.Transform.Position), 0.8f, 1.7f);
        // The ring is found by the name of its scene object. It has to lie within 3 cm of the
        // pointed place, since it is the only thing that tells the user where the brick will land.
        Assert.Contains(World.FindAll<MeshRenderer>(), ring => ring.SceneObject.Name == "Landing spot" && Vector3.Distance(place, ring.Transform.Position) < 0.03f);
        // With a key the left button is up at this moment, so a full click is needed. Without one
        // the button has been down since the brick was taken, and letting it go is enough.
        if (click is { } key)
            Click(key);
        else
            Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.InRange(Vector3.Distance(place, FootOf(brick)), 0, 0.03f);

        // A second drag from out there back to the table. It fails if the first release left the
        // brick held, lost or out of reach of the mouse.
        Drag(brick, new Vector3(0.1f, k_top, 1), 0.5f);
        Assert.InRange(Vector3.Distance(new Vector3(0.1f, k_top, 1), FootOf(brick)), 0, 2 * k_half);
    }

    /// <summary>With its feet it still hangs over the edge of the table.</summary>
    [Theory]
    [InlineData(0.2f)]
    [InlineData(0.9f)]
    public void A_tall_toy_goes_where_one_points_beyond_the_table(float x)
    {
        PhysicsComponent horse = PutToy(ToysItems.Horse, new Vector3(0.61f, k_top, 1.43f), 240);
        var sofa = new Vector3(x, 0.475f, 3.1f);
        // DragFrom takes two window points. The press is 0.1 above the position of the horse, but
        // the goal is the bare spot on the sofa, so the position of the horse and not the pressed
        // point has to arrive there.
        DragFrom(Desk.ToWindow(horse.Transform.Position + new Vector3(0, 0.1f, 0)), Desk.ToWindow(sofa), 0.4f);
        Assert.InRange(Vector3.Distance(sofa, horse.Transform.Position), 0, 0.1f);
    }

    /// <summary>The seat of the sofa, a cushion, the back above the seat, and books, before which there is room for a house, too.</summary>
    [Theory]
    [InlineData(false, 0.71f, 0.475f, 3, 0.475f)]
    [InlineData(false, 0.3f, 0.65f, 3.39f, 0.475f)]
    [InlineData(true, 0.76f, 0.56f, 3.52f, 0.475f)]
    [InlineData(false, 2.8f, 0.56f, 3.74f, 0.473f)]
    [InlineData(false, 2.55f, 1.05f, 3.74f, 0.873f)]
    [InlineData(false, 2.66f, 1.4f, 3.74f, 1.253f)]
    [InlineData(true, 2.55f, 1.05f, 3.74f, 0.873f)]
    [InlineData(false, 2.9f, 1.13f, 3.9f, 0.873f)]
    public void Let_go_before_sofa_or_shelf_it_stands_on_the_seat_or_board_at_which_one_points(bool isHouse, float x, float y, float z, float ground)
    {
        // The snail with its house is wider than the robot, which is why the house cases test
        // whether a board or the seat has room enough in depth.
        PhysicsComponent figure = isHouse ? PutFigure(Figures.Snail, new Vector3(-0.2f, k_top, 1.05f), 224) : PutFigure(Figures.Robot, new Vector3(0.06f, k_top, 1.07f));
        DragOver(figure, new Vector3(x, y, z));
        using World.Visit visit = World.Enter();
        // Triggers are left out, because they reach beyond the solid body and would make the
        // lowest point too low.
        Bounds box = figure.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
        Assert.Equal(ground, box.Min.Y, 0.01f);
        // "with" binds tighter than the minus sign: the target gets the height of the box, so the
        // difference has no vertical part. Up to half a metre sideways is allowed, as the pointed
        // place is often a back or a book on which nothing can stand.
        Assert.InRange((box.Center - new Vector3(x, y, z) with { Y = box.Center.Y }).Length(), 0, 0.5f);
    }

    /// <summary>From afar a few pixels are the whole wing.</summary>
    [Fact]
    public void Pressed_at_its_side_far_away_a_toy_still_comes_to_the_mouse()
    {
        var seat = new Vector3(0.6f, 0.475f, 3.1f);
        PhysicsComponent robot = PutFigure(Figures.Robot, seat);
        var pointed = new Vector3(-0.2f, k_top, 1);
        // Both points are raised by the same 0.13, so the robot is led by the same height at which
        // it is pressed. The extra 0.05 at the start is the press at its side, which must not
        // appear in the result.
        DragFrom(Desk.ToWindow(seat + new Vector3(0.05f, 0.13f, 0)), Desk.ToWindow(pointed + new Vector3(0, 0.13f, 0)), 0.5f);
        // The height of the robot is replaced by k_top, so the 3 cm count along the table alone.
        Assert.InRange(Vector3.Distance(pointed, robot.Transform.Position with { Y = k_top }), 0, 0.03f);
    }

    /// <summary>There it seems to stand on that already, though the mouse points at the side of the shelf behind it.</summary>
    [Fact]
    public void Let_go_right_above_an_armrest_a_toy_comes_to_the_sofa()
    {
        PhysicsComponent horse = PutToy(ToysItems.Horse, new Vector3(0.5f, k_top + 0.1f, 1.3f), 200);
        // The goal is a pixel above the armrest and not a world point, because what matters is
        // what lies behind that spot in the picture.
        DragFrom(Desk.ToWindow(horse.Transform.Position + new Vector3(0, 0.1f, 0)), new Vector2(1085, 300), 0.5f);
        // The table ends near z 1.5, so this range can be reached on the sofa or its surroundings
        // and not by falling back to the start.
        Assert.InRange(horse.Transform.Position.Z, 2.9f, 3.8f);
    }

    /// <summary>It would else stand on the narrow top of the back.</summary>
    [Theory]
    [InlineData(728, 95)]
    [InlineData(770, 200)]
    [InlineData(900, 200)]
    public void Led_from_the_sofa_to_the_wall_above_a_toy_is_put_on_the_seat_again(int x, int y)
    {
        // The toy starts on the sofa itself. Going back to the seat therefore has to come from the
        // choice of a place and not from a return to the table.
        PhysicsComponent toy = PutToy(ToysItems.FlyingCar, new Vector3(1.2f, 0.5f, 3.3f), 180);
        DragTo(toy, new Vector2(x, y), 0.5f);
        // The lowest solid point has to be at the seat. On the top of the back it would be well
        // above 0.475.
        Assert.Equal(0.475f, toy.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value.Min.Y, 0.02f);
    }

    /// <summary>It is above the eyes, and farther back nothing would be seen on it. The car is led onto the ball.</summary>
    [Fact]
    public void On_a_high_board_things_stand_in_front_and_beside_each_other()
    {
        var board = new Vector3(2.6f, 1.613f, 3.72f);
        PhysicsComponent ball = PutToy(ToysItems.SoccerBall, new Vector3(-0.2f, k_top + 0.04f, 0.9f), 0);
        PhysicsComponent car = PutToy(ToysItems.FlyingCar, new Vector3(0.2f, k_top + 0.02f, 0.9f), 180);
        // The aim is higher and farther back than the front of the board. The ball has to end on
        // the board all the same, at the height that the loop below checks.
        DragOver(ball, board with { Y = 1.7f, Z = 3.9f }, 0.5f);
        // The goal is where the ball really came to rest, so the car is led into a place that is
        // taken and has to find another one on the same board.
        DragOver(car, ball.Transform.Position, 0.5f);
        using World.Visit visit = World.Enter();
        foreach (PhysicsComponent toy in (ReadOnlySpan<PhysicsComponent>)[ball, car])
        {
            Bounds box = toy.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
            Assert.Equal(board.Y, box.Min.Y, 0.01f);
            // Without a predicate this counts the hidden points of the toy against what
            // CountHidden looks at by default. A few may be hidden, as the board lies above the
            // eyes and covers the feet.
            Assert.InRange(HeldThing.Measure(toy.Get<Interactible>()!, []).CountHidden(toy.Transform.Position), 0, 4);
        }
    }

    /// <summary>
    /// The pixels lie in the corners of a picture 720 high, where the body of the owl would reach
    /// out of sight if its place were taken literally. It may move by up to 110 pixels to avoid
    /// that.
    /// </summary>
    [Theory]
    [InlineData(1240, 690)]
    [InlineData(1240, 710)]
    [InlineData(40, 710)]
    public void Led_to_a_lower_corner_of_the_picture_it_stands_there_whole(float x, float y)
    {
        PhysicsComponent owl = PutFigure(Figures.Owl, new Vector3(0.32f, k_top, 1.16f), 198);
        DragTo(owl, new Vector2(x, y), 0.5f);
        Assert.InRange(Vector2.Distance(Desk.ToWindow(owl.Transform.Position), new Vector2(x, y)), 0, 110);
        using World.Visit visit = World.Enter();
        // The share of the area of the owl in the window that falls within the picture: overlap
        // divided by its own surface. At least three quarters have to be visible, so 0.75 and not
        // 1 is the lower limit.
        Assert.InRange(AreaOf(owl.SceneObject).SharedWith(WindowsInView.Picture) / AreaOf(owl.SceneObject).Surface, 0.75f, 1);
    }

    /// <summary>
    /// The goals are pixels in the upper part of the window, where the meadow lies beyond the
    /// table. The model has to pass the table on its way down to the ground.
    /// </summary>
    [Theory]
    [InlineData(-0.35f, 1.1f, 480, 220)]
    [InlineData(0.05f, 1, 480, 230)]
    [InlineData(-0.5f, 0.9f, 480, 180)]
    public void A_large_model_goes_from_the_table_to_the_meadow_at_which_one_points(float x, float z, float toX, float toY)
    {
        GoOutdoors();
        NetworkObject model = PutLargeBox(new Vector3(x, k_top + 4 * k_half, z), new Vector3(4));
        DragTo(model, new Vector2(toX, toY), 0.8f);
        // The ground outdoors is at height 0, so a box of size 4 that rests on it has its centre
        // at 4 * k_half.
        Assert.Equal(4 * k_half, model.Transform.Position.Y, 0.02f);
        // Height alone would also hold for a model that dropped beside the table. The pixels make
        // sure that it stands where the mouse points.
        Assert.InRange(Vector2.Distance(Desk.ToWindow(model.Transform.Position), new Vector2(toX, toY)), 0, 100);
    }

    /// <summary>The mouse points at its top or its front, which stands out over the edge of the seat.</summary>
    [Theory]
    [InlineData(0.2f, -0.1f)]
    [InlineData(0.05f, -0.2f)]
    public void A_toy_is_put_onto_a_model_on_the_sofa_too(float above, float before)
    {
        // The box starts 2 mm above the seat, at 0.477 instead of 0.475, so that it does not begin
        // inside the sofa.
        NetworkObject model = PutLargeBox(new Vector3(0.7f, 0.477f + 4 * k_half, 3.1f), new Vector3(4));
        PhysicsComponent owl = PutFigure(Figures.Owl, new Vector3(0.32f, k_top, 1.16f), 198);
        DragOver(owl, model.Transform.Position + new Vector3(0, above, before), 0.5f);
        using World.Visit visit = World.Enter();
        // The upper side of the model is its lower side plus its full height of 8 * k_half. The
        // owl has to stand there for both aims, also when the front is what the mouse meets.
        Assert.Equal(0.477f + 8 * k_half, owl.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value.Min.Y, 0.01f);
    }

    /// <summary>
    /// The owl is led almost to where the robot stands, 2 cm beside the middle of the model against
    /// 9 cm. It has to give way, yet remain on the model and not come down to the table.
    /// </summary>
    [Fact]
    public void On_a_large_model_two_toys_stand_beside_each_other()
    {
        NetworkObject model = PutLargeBox(new Vector3(0.3f, k_top + 4 * k_half + 0.001f, 1.1f), new Vector3(4));
        PhysicsComponent robot = PutFigure(Figures.Robot, model.Transform.Position + new Vector3(0.09f, 4 * k_half, 0));
        PhysicsComponent owl = PutFigure(Figures.Owl, new Vector3(-0.3f, k_top, 1));
        DragOver(owl, model.Transform.Position + new Vector3(0.02f, 4 * k_half, -0.05f), 0.5f);
        // k_top + 8 * k_half is the upper side of the model without the millimetre it started
        // with. Both toys have to be above it, so neither may have been pushed off.
        Assert.All([robot, owl], toy => Assert.True(toy.Transform.Position.Y > k_top + 8 * k_half, $"{toy} is at {toy.Transform.Position}"));
    }

    [Fact]
    public void A_large_model_is_put_onto_another_one()
    {
        const float half = 4 * k_half;
        NetworkObject below = PutLargeBox(new Vector3(-0.4f, k_top + half + 0.001f, 1.1f), new Vector3(4));
        NetworkObject model = PutLargeBox(new Vector3(0.3f, k_top + half + 0.001f, 1.1f), new Vector3(4));
        DragOver(model, below.Transform.Position + new Vector3(0, half, -0.1f), 0.5f);
        // The lower model takes up two halves of its height, and the centre of the upper one lies
        // another half above that, which makes three.
        Assert.Equal(k_top + 3 * half, model.Transform.Position.Y, 0.01f);
    }

    /// <summary>
    /// The flight after the release is watched frame by frame. A right ending is not enough here:
    /// the robot must not first come towards the eyes and then go back to the shelf.
    /// </summary>
    [Fact]
    public void Let_go_before_a_low_board_it_goes_straight_there()
    {
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(0.3f, k_top, 1.1f));
        Take(robot);
        MoveMouse(new Vector2(1160, 342), 0.5f);
        Run(0.6f);
        Desk.Release(Key.MouseLeft);
        Vector3 eye = World.Xr.Rig.Head.Position;
        float away = Vector3.Distance(eye, robot.Transform.Position);
        // 72 single frames. The last distance is renewed after each one, so the brief setback of 1
        // cm is allowed per frame, measured from the frame before.
        for (int i = 0; i < 72; i++)
        {
            Run(0);
            float next = Vector3.Distance(eye, robot.Transform.Position);
            Assert.True(next > away - 0.01f, $"it comes from {away} to {next}");
            away = next;
        }
        // The depth of the shelf. It proves that the robot arrived and did not just hang in place,
        // which would also never come nearer.
        Assert.InRange(robot.Transform.Position.Z, 3.5f, 3.8f);
    }

    /// <summary>The ring lies behind another thing.</summary>
    [Theory]
    [InlineData(Key.Right)]
    [InlineData(Key.RightBracket)]
    public void Turned_or_resized_in_the_hand_it_comes_to_where_the_ring_is(Key key)
    {
        // Stands nearer to the eyes than the horse and is what can hide the ring in the picture.
        PutFigure(Figures.Robot, new Vector3(0.07f, k_top, 0.75f));
        PhysicsComponent horse = PutToy(ToysItems.Horse, new Vector3(-0.35f, k_top, 0.9f), 240);
        TakeAt(Desk.ToWindow(horse.Transform.Position + new Vector3(0, 0.12f, 0)));
        MoveMouse(new Vector2(690, 465), 0.5f);
        Run(0.4f);
        // Two short taps and not one long press, with time between them. The place has to be
        // worked out anew after each change of the turned or enlarged horse.
        for (int i = 0; i < 2; i++)
        {
            Desk.Press(key);
            Run(0.05f);
            Desk.Release(key);
            Run(0.1f);
        }
        Run(0.4f);
        // Read while the horse is still held, as the ring shows a future landing. If no ring is
        // shown the test fails right here.
        Vector3 ring = Ring!.Value;
        Desk.Release(Key.MouseLeft);
        Run(1);
        using World.Visit visit = World.Enter();
        Bounds box = horse.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
        // The middle of the solid box, lowered to its bottom, is the point on which the horse
        // stands. That is what the ring promises, so the two are compared and not the origin of
        // the horse.
        Assert.InRange(Vector3.Distance(ring, box.Center with { Y = box.Min.Y }), 0, 0.03f);
    }

    /// <summary>
    /// A picture and a brick, since a picture stays in the air where it is put while a brick falls.
    /// Both have to end on the table when nothing but sky is behind the mouse.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Let_go_before_the_sky_it_comes_down_to_the_table(bool isPicture)
    {
        GoOutdoors();
        Component thing = isPicture ? PutPicture(new Vector3(0.3f, k_top + 0.05f, 1), turn: 0) : Put(new Vector3(0, k_top, 1));
        // Only 25 pixels below the upper edge of the window, so the line of sight meets no ground.
        DragTo(thing, new Vector2(600, 25), 0.5f);
        using World.Visit visit = World.Enter();
        Assert.Equal(k_top, thing.SceneObject.ColliderWorldBounds()!.Value.Min.Y, 0.01f);
    }

    /// <summary>The edge of the table stops it on its way there.</summary>
    [Fact]
    public void A_large_model_comes_from_the_sofa_to_the_floor_beside_the_table()
    {
        // The same millimetres of clearance above the seat as elsewhere; the size of 4 makes it
        // large enough to catch on the edge of the table.
        NetworkObject model = PutLargeBox(new Vector3(0.5f, 0.477f + 4 * k_half, 3.1f), new Vector3(4));
        DragTo(model, new Vector2(110, 470), 0.5f);
        // The floor of the room is at height 0, so the centre of a standing box of size 4 is at 4
        // * k_half. Any rest on the table would be far higher.
        Assert.Equal(4 * k_half, model.Transform.Position.Y, 0.02f);
    }

    /// <summary>
    /// The aim is a metre left of the middle of the pond. The brick may not stay there: it has to
    /// end between 2 and 3.5 m from the middle, out of the water but still near it.
    /// </summary>
    [Fact]
    public void Pointed_at_the_pond_a_toy_stands_at_its_shore()
    {
        GoOutdoors();
        var pond = new Vector3(5.6f, 0, 6.6f);
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        DragTo(brick, Desk.ToWindow(pond - new Vector3(1, 0, 0)), 0.5f);
        Assert.InRange(Vector3.Distance(pond, FootOf(brick)), 2, 3.5f);
    }

    /// <summary>Farther out nobody would find it again.</summary>
    [Theory]
    [InlineData(7.5f)]
    [InlineData(9.4f)]
    [InlineData(25)]
    public void Whoever_points_far_out_on_the_meadow_finds_it_there_as_far_as_it_is_seen_well(float away)
    {
        // The three distances of the theory all have to end between z 5 and 9. For 25 this means
        // that the brick is put much nearer than where the mouse points.
        GoOutdoors();
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        DragOver(brick, new Vector3(0.5f, 0, away));
        Run(1);
        Assert.True(FootOf(brick) is { Y: < 0.02f, Z: > 5 and < 9 }, $"it lies at {FootOf(brick)}");
    }

    /// <summary>
    /// Two properties in one drag: the brick is back at the table after 36 frames, and in none of
    /// these frames does it jump across the window.
    /// </summary>
    [Theory]
    [InlineData(0.4f, 6)]
    [InlineData(-2, 4)]
    public void Taken_from_the_meadow_it_is_soon_back_on_the_table_without_a_leap(float x, float z)
    {
        GoOutdoors();
        PhysicsComponent brick = Put(new Vector3(x, 0, z));
        Take(brick);
        var pointed = new Vector3(0.1f, k_top, 1);
        MoveMouse(Desk.ToWindow(pointed + new Vector3(0, k_half, 0)), 0.3f);
        for (int i = 0; i < 36; i++)
        {
            // The place before the frame. The camera rests, so the change in pixels is the
            // movement of the brick alone, limited to 40 for each frame.
            Vector2 place = Desk.ToWindow(brick.Transform.Position);
            Run(0);
            Assert.InRange(Vector2.Distance(place, Desk.ToWindow(brick.Transform.Position)), 0, 40);
        }
        // The button is still down here. The brick has to reach the table while it is carried, not
        // by being let go.
        Assert.InRange(Vector3.Distance(pointed, FootOf(brick)), 0, 2 * k_half);
    }

    /// <summary>On the table or in the air above it.</summary>
    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 0)]
    [InlineData(true, 0.3f)]
    public void What_a_hand_keeps_holding_is_put_down_there_wherever_the_other_one_points(bool isClick, float height)
    {
        // Taken by a click or by a pressed button; both ways end with the brick in the hand at the
        // same place, so the rest of the test is shared.
        PhysicsComponent brick = isClick ? TakeByClick() : Put(new Vector3(0, k_top, 1));
        if (!isClick)
            Take(brick);
        MoveMouse(Desk.ToWindow(new Vector3(-0.3f, k_top + k_half + height, 1)), 0.5f);
        Run(0.5f);
        // After this key the brick stays with its hand: the button is released and the mouse goes
        // elsewhere, and neither may take the brick along. The second press further down is what
        // lets go.
        Click(Key.L);
        Desk.Release(Key.MouseLeft);
        MoveMouse(Desk.ToWindow(new Vector3(0.4f, k_top, 1)), 0.5f);
        Run(0.5f);
        // Recorded after the mouse has moved away. It is the place at which the brick has to come
        // down, not the one at which the mouse now points.
        Vector3 kept = FootOf(brick);
        Click(Key.L);
        for (int i = 0; i < 10; i++)
        {
            Run(0.1f);
            // Checked every tenth of a second. The brick may be off by the height from which it
            // comes down plus 3 cm, so with a height of 0 it may hardly move at all.
            Assert.InRange(Vector3.Distance(kept, FootOf(brick)), 0, height + 0.03f);
        }
        Assert.Equal(k_top, FootOf(brick).Y, 0.003f);
        Assert.False(brick.Get<Interactible>()!.IsInHand);
    }

    /// <summary>On its way it hangs above a toy, but nobody has lifted it on purpose.</summary>
    [Theory]
    [InlineData(0.8f)]
    [InlineData(1)]
    public void A_large_model_that_a_hand_has_kept_holding_comes_down_to_the_table(float z)
    {
        // A brick on the way, above which the model hangs before it is let go.
        Put(new Vector3(0.2f, k_top, 1));
        // The height is the seat at 0.475, plus half the model, 0.195 for a size of 3.9, plus 1.5
        // mm to spare.
        NetworkObject model = PutLargeBox(new Vector3(0.265f, 0.6715f, 3.0975f), new Vector3(3.9f));
        Take(model);
        MoveMouse(Desk.ToWindow(new Vector3(0.2f, k_top, z)), 0.7f);
        Run(0.5f);
        Click(Key.L);
        Desk.Release(Key.MouseLeft);
        MoveMouse(Desk.ToWindow(new Vector3(-0.3f, k_top, 1)), 0.4f);
        Click(Key.L);
        Run(2);
        // Again half the height of the model, now above the table. On top of the brick it would be
        // higher by the 2 * k_half of that.
        Assert.Equal(k_top + 0.195f, model.Transform.Position.Y, 0.01f);
    }

    /// <summary>Nothing falls there.</summary>
    [Fact]
    public void A_ball_that_has_rolled_lies_on_the_table_in_Create_mode()
    {
        using (World.Enter())
            GameSettings.Instance.SetEnablePlayMode(false);
        // The ball is turned about two axes after play mode is switched off, so no part of it that
        // was once its foot points down. The place on the table has to come from the turned body.
        PhysicsComponent ball = PutToy(ToysItems.SoccerBall, new Vector3(0, k_top + 0.05f, 1), 0);
        using (World.Enter())
            ball.Get<Interactible>()!.LocalRotateTo(Rotation.FromEuler(45, 0, 35));
        Drag(ball, new Vector3(0.3f, k_top, 0.9f), 0.5f);
        using World.Visit visit = World.Enter();
        // No fall corrects a wrong height here, which is why the tolerance is just 3 mm.
        Assert.Equal(k_top, ball.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value.Min.Y, 0.003f);
    }

    /// <summary>The sofa and the floor are seen there.</summary>
    [Theory]
    [InlineData(-0.3f)]
    [InlineData(0.4f)]
    public void Who_slips_a_little_over_the_far_edge_leaves_it_on_the_table(float x)
    {
        // The goals lie at z 1.505 and 3 cm above the table, barely past its far edge. There the
        // line of sight already goes on to the sofa and the floor, but the brick has to remain on
        // the table.
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        DragOver(brick, new Vector3(x, k_top + 0.03f, 1.505f));
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
    }

    /// <summary>Not on the next board, as if that side were the front of a sofa.</summary>
    [Fact]
    public void Led_to_the_side_of_a_box_on_the_lowest_board_a_toy_stands_beside_that()
    {
        PhysicsComponent brick = Put(new Vector3(0.1f, k_top, 0.9f));
        DragTo(brick, new Vector2(1185, 385), 0.5f);
        // Between the floor and 0.1 the brick is at the level of the lowest board. The next board,
        // at 0.473 in the cases with the shelf, would fail.
        Assert.InRange(FootOf(brick).Y, 0, 0.1f);
    }

    /// <summary>Somebody points at the books, which fill the back of each board.</summary>
    [Theory]
    [InlineData(2.45f, 0.873f)]
    [InlineData(2.7f, 0.473f)]
    public void A_thing_stands_on_a_board_before_the_books(float x, float board)
    {
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top, 1));
        Take(brick);
        MoveMouse(Desk.ToWindow(new Vector3(x, board + 0.1f, 3.74f)), 0.5f);
        // Twenty-five turns at once, about twice what other tests need to reach the sofa. The
        // brick has to stop before the books however far the wheel would take it.
        Desk.Wheel(25);
        Run(1);
        Desk.Release(Key.MouseLeft);
        Run(2);
        // Compares the height of the foot with the board that was pointed at; a landing on the
        // board above or below would be off by 0.4.
        Assert.True(MathF.Abs(FootOf(brick).Y - board) < 0.01f, $"it lies at {FootOf(brick)}");
    }

    /// <summary>
    /// First the brick is turned, then enlarged, and only then put down. Since the mouse does not
    /// move, its place on the table has to come out of the keys alone.
    /// </summary>
    [Fact]
    public void Keys_turn_it_about_the_upright_and_make_it_larger_on_its_ground()
    {
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        Take(brick);
        Desk.Press(Key.Right);
        Run(0.5f);
        Desk.Release(Key.Right);
        Desk.Press(Key.RightBracket);
        Run(0.5f);
        Desk.Release(Key.RightBracket);
        Run(0.1f);
        Desk.Release(Key.MouseLeft);
        Run(0.5f);
        // Its near side went to the right.
        Assert.InRange(brick.Transform.Forward.X, -0.95f, -0.7f);
        // The turn has to be about the upright axis, so the upward direction stays as it was.
        Assert.Equal(1, brick.Transform.Up.Y, 0.001f);
        float size = brick.SceneObject.ColliderWorldBounds(_ => true)!.Value.Size.Y;
        // A brick is 2 * k_half high, so about 3 * k_half means that half a second made it one and
        // a half times as large. The turn does not spoil this, as it leaves the vertical extent
        // alone.
        Assert.InRange(size, 2.8f * k_half, 3.2f * k_half);
        // The centre has risen to half the new height. Had the brick grown about its middle, it
        // would now reach into the table.
        Assert.Equal(k_top + size / 2, brick.Transform.Position.Y, 0.01f);
    }

    /// <summary>
    /// The button stays down while the menu key is pressed. The body of a held thing is kinematic,
    /// so this flag tells that the brick has not been dropped.
    /// </summary>
    [Fact]
    public void The_menu_on_the_hand_leaves_in_it_what_the_button_holds()
    {
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        Take(brick);
        Desk.Press(Key.LeftAlt);
        Run(0.3f);
        Assert.True(brick.GetRigidBody().IsKinematic);
    }

    /// <summary>Nothing falls in Create mode while one is at it: what hung in the air would later come down on others.</summary>
    [Theory]
    [InlineData(Key.MouseLeft, 1)]
    [InlineData(Key.MouseLeft, 20)]
    [InlineData(Key.Escape, 5)]
    public void What_a_click_took_into_the_air_the_next_one_or_Escape_puts_on_the_table(Key key, int frames)
    {
        // The brick is in the hand with no button pressed. The key of the theory is then held for
        // the given number of frames, so a very short and a long press both have to count as one
        // order to put it down.
        PhysicsComponent brick = TakeByClick();
        Run(0.5f);
        MoveMouse(Desk.ToWindow(new Vector3(0.3f, 1.5f, 3.5f)), 0.5f);
        Desk.Press(key);
        // Step takes a number of frames where Run takes seconds, which is needed to hold the key
        // for exactly one frame.
        Step(frames, FrameTime);
        Desk.Release(key);
        Run(1);
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
        // From here on the mouse moves without any button. If the brick were still in the hand, it
        // would follow and the exact comparison would fail.
        Vector3 place = brick.Transform.Position;
        MoveMouse(Desk.Mouse + new Vector2(100, 0), 0.2f);
        Assert.Equal(place, brick.Transform.Position);
    }

    /// <summary>
    /// Shows that the brick is really held after the short press, before Escape ends that.
    /// Otherwise a brick that had never been taken would pass the last check.
    /// </summary>
    [Fact]
    public void Escape_puts_down_what_a_short_press_left_in_the_hand()
    {
        PhysicsComponent brick = TakeByClick();
        Run(0.5f);
        MoveMouse(Desk.Mouse - new Vector2(0, 30), 0.2f);
        // No button is reported by the hand, yet the brick is within 20 pixels of the mouse that
        // moved: it is held without a press.
        Assert.True(World.Xr.Rig.Right.Buttons == 0 && Vector2.Distance(Desk.Mouse, Desk.ToWindow(brick.Transform.Position)) < 20);

        Desk.Press(Key.Escape);
        Run(0.2f);
        Vector3 place = brick.Transform.Position;
        MoveMouse(Desk.Mouse - new Vector2(100, 0), 0.2f);
        // Exact equality, because a thing that has been put down has no reason to move when the
        // mouse does.
        Assert.Equal(place, brick.Transform.Position);
    }

    /// <summary>Between two frames of a machine that stalls lies the whole drag.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void However_short_a_drag_is_it_puts_the_thing_down(int frames)
    {
        // Play mode is off, where a mere click would leave the brick in the hand. Press, movement
        // and release together have to count as a drag and not as such a click.
        using (World.Enter())
            GameSettings.Instance.SetEnablePlayMode(false);
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        MoveMouse(Desk.ToWindow(brick.Transform.Position), 0.2f);
        Desk.Press(Key.MouseLeft);
        // With 0 no frame runs between the press, the movement and the release, so the program
        // sees all three at once. With 3 there are three frames between each of them.
        Step(frames, FrameTime);
        Desk.Move(Desk.Mouse + new Vector2(150, 0));
        Step(frames, FrameTime);
        Desk.Release(Key.MouseLeft);
        Run(1);
        // Far from the start by 150 pixels, the brick has to be where the mouse let go, although
        // the program may never have seen it on the way.
        Assert.True(Vector2.Distance(Desk.Mouse, Desk.ToWindow(brick.Transform.Position)) < 20);
        Vector3 place = brick.Transform.Position;
        // The movement after the drag tells whether the hand is empty, as the brick may not follow
        // it.
        MoveMouse(Desk.Mouse + new Vector2(0, 100), 0.2f);
        Assert.Equal(place, brick.Transform.Position);
    }

    /// <summary>
    /// The reverse of a short drag: here the button is already up when the mouse moves on. However
    /// few frames lie between, the movement does not belong to the press. Play mode is left as the
    /// test finds it, unlike in TakeByClick.
    /// </summary>
    [Fact]
    public void A_click_takes_nothing_along_however_soon_the_mouse_goes_on()
    {
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        Vector3 place = brick.Transform.Position;
        foreach (int frames in (ReadOnlySpan<int>)[0, 1, 3])
        {
            // The brick must not have moved in the last round, so the recorded place is good for
            // each of the three presses.
            Desk.Move(Desk.ToWindow(place));
            Desk.Press(Key.MouseLeft);
            Desk.Release(Key.MouseLeft);
            Step(frames, FrameTime);
            Desk.Move(Desk.Mouse + new Vector2(250, 80));
            Run(1);
            Assert.True(Vector3.Distance(place, brick.Transform.Position) < 0.002f);
        }
    }

    /// <summary>
    /// The three keys take a thing or open its menu. The mouse rests on the brick, jumps to the
    /// bare table, and the key comes 0, 1 or 3 frames later, when a target found for the earlier
    /// place could still be in use.
    /// </summary>
    [Theory]
    [InlineData(Key.MouseLeft)]
    [InlineData(Key.F)]
    [InlineData(Key.MouseRight)]
    public void A_press_beside_a_thing_does_nothing_to_the_one_that_the_mouse_has_just_left(Key key)
    {
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top, 1));
        Vector3 place = brick.Transform.Position;
        foreach (int frames in (ReadOnlySpan<int>)[0, 1, 3])
        {
            MoveMouse(Desk.ToWindow(place), 0.2f);
            Run(0.2f);
            Desk.Move(Desk.ToWindow(new Vector3(-0.3f, k_top, 1.2f)));
            Step(frames, FrameTime);
            Desk.Press(key);
            Run(0.2f);
            // Asked while the key is down. A brick that was taken by mistake would be kinematic
            // now, even if it fell back into place afterwards.
            Assert.False(brick.GetRigidBody().IsKinematic);
            Desk.Release(key);
            Run(0.3f);
            // Neither a menu nor a movement may be left. The brick has to be where it was, because
            // the next round points at the same place again.
            Assert.True(World.FindAll<EditModeContextMenu>().Count == 0 && Vector3.Distance(place, brick.Transform.Position) < 0.002f);
        }
    }

    /// <summary>
    /// Clicks in turn take the box, meet the window, and put the box on the table. The second one
    /// belongs to the window and must not end the holding.
    /// </summary>
    [Fact]
    public void A_click_on_a_window_puts_nothing_behind_it()
    {
        NetworkObject box;
        Vector3 window;
        using (World.Enter())
        {
            GameSettings.Instance.SetEnablePlayMode(false);
            box = Brick.SpawnPlain();
            box.Transform.Position = new Vector3(0.4f, k_top + k_half, 0.8f);
            MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
            Run(1);
            // The place of the window that is shown now. It is asked after a second of running, so
            // that the window has come to its place.
            window = PlayerManager.Instance.GetLocalPlayer()!.GetCurrentlyShowingUI()!.Transform.Position;
        }
        MoveMouse(Desk.ToWindow(box.Transform.Position), 0.2f);
        Click(Key.MouseLeft);
        MoveMouse(Desk.ToWindow(window), 0.5f);
        Click(Key.MouseLeft);
        // The box is still the one that the camera draws in the foreground, which here stands for
        // being held. So the click on the window did not put it down.
        Assert.Equal(box.SceneObject, World.Find<Camera>()!.Foreground);
        MoveMouse(Desk.ToWindow(new Vector3(0.4f, k_top + k_half, 0.9f)), 0.5f);
        Click(Key.MouseLeft);
        Vector3 place = box.Transform.Position;
        MoveMouse(Desk.Mouse + new Vector2(50, 0), 0.2f);
        // The last click was on the table and did put it down, so the following movement of the
        // mouse leaves it alone.
        Assert.Equal(place, box.Transform.Position);
    }

    /// <summary>
    /// The hint has to be visible a quarter of a second after the click, before any further input.
    /// F then opens exactly one menu, without the thing being put down or pointed at first.
    /// </summary>
    [Fact]
    public void What_a_click_has_taken_says_so_at_once_and_its_menu_is_one_key_away()
    {
        TakeByClick();
        Run(0.25f);
        Assert.Contains(World.FindAll<UIText3D>(), text => text.m_text == "Click: put down");
        Click(Key.F);
        Assert.Single(World.FindAll<EditModeContextMenu>());
    }

    /// <summary>
    /// The right button is clicked while the left one is still held. The menu must open once, and
    /// the brick may not stay in the air beside it.
    /// </summary>
    [Fact]
    public void A_thing_whose_menu_is_opened_while_it_is_carried_is_put_down_first()
    {
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top, 1));
        MoveMouse(Desk.ToWindow(brick.Transform.Position), 0.2f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
        MoveMouse(Desk.ToWindow(new Vector3(0, 1.5f, 2)), 0.5f);
        Run(0.3f);
        // Makes sure that the brick is really off the table when the menu is asked for; otherwise
        // its height at the end would prove nothing.
        Assert.True(FootOf(brick).Y > k_top + 0.1f);
        Click(Key.MouseRight);
        Desk.Release(Key.MouseLeft);
        Run(0.5f);
        Assert.Single(World.FindAll<EditModeContextMenu>());
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
    }

    /// <summary>
    /// At z 0.75 the brick is close to the lower edge of the view, where its menu has little room.
    /// The click comes without moving the mouse, so it meets whatever the menu has put under it,
    /// and that must not remove the brick.
    /// </summary>
    [Fact]
    public void At_the_edge_of_the_view_a_hasty_click_into_its_menu_removes_nothing()
    {
        using (World.Enter())
            GameSettings.Instance.SetEnablePlayMode(false);
        PhysicsComponent brick = Put(new Vector3(0, k_top, 0.75f));
        MoveMouse(Desk.ToWindow(brick.Transform.Position), 0.2f);
        Click(Key.F);
        Assert.Single(World.FindAll<EditModeContextMenu>());
        Click(Key.MouseLeft);
        Assert.True(brick.IsAlive());
    }

    /// <summary>
    /// Each brick is led by its middle to the top of the pile: one brick height, 2 * k_half, above
    /// the foot of the lowest, then two of them. The goals are computed from where the lowest brick
    /// is at that time.
    /// </summary>
    [Theory]
    [InlineData(72)]
    [InlineData(20)]
    public void Things_are_stacked_by_dragging_one_onto_another(int framesPerSecond)
    {
        FrameTime = 1f / framesPerSecond;
        PhysicsComponent lowest = Put(new Vector3(-0.3f, k_top, 1)), middle = Put(new Vector3(0, k_top, 1)), highest = Put(new Vector3(0.3f, k_top, 1));
        Drag(middle, FootOf(lowest) + new Vector3(0, 2 * k_half, 0), 0.5f);
        Drag(highest, FootOf(lowest) + new Vector3(0, 4 * k_half, 0), 0.5f);
        // Two bricks of 2 * k_half are below the highest one, so its foot is at 4 * k_half above
        // the table.
        Assert.Equal(k_top + 4 * k_half, FootOf(highest).Y, 0.01f);
        // The lowest one must not have been pushed aside. Otherwise the pile could be right in
        // height but stand somewhere else.
        Assert.True(Vector3.Distance(new Vector3(-0.3f, k_top, 1), FootOf(lowest)) < 0.01f);
    }

    /// <summary>As they come with the first scene, wherever on the owl somebody points.</summary>
    [Theory]
    [InlineData(72, 0)]
    [InlineData(72, 0.06f)]
    [InlineData(20, 0.03f)]
    public void A_ball_rests_on_the_owl_on_the_car(int framesPerSecond, float above)
    {
        FrameTime = 1f / framesPerSecond;
        PhysicsComponent car, owl, ball;
        using (World.Enter())
        {
            car = SpawnToy(ToysItems.FlyingCar, new Vector3(0.04f, k_top + 0.05f, 0.85f), 90);
            ball = SpawnToy(ToysItems.SoccerBall, new Vector3(-0.15f, k_top + 0.05f, 0.87f), 0);
            owl = Figures.Owl.Spawn(new Vector3(0.32f, k_top, 1.16f), 198).Get<PhysicsComponent>()!;
        }
        // Car and ball are spawned 5 cm above the table, so they need this time to drop and come
        // to rest before their positions are used.
        Run(1.5f);
        Drag(owl, car.Transform.Position + new Vector3(0, 0.09f, 0), 0.5f);
        // The aim depends on the given height above the position of the owl, so that its lower and
        // upper parts are both tried.
        Drag(ball, owl.Transform.Position + new Vector3(0, above, 0), 0.5f);
        // Five seconds, so that a ball that rolls off slowly or an owl that tips gradually has
        // time to do so.
        Run(5);
        Vector3 onCar = owl.Transform.Position - car.Transform.Position, onOwl = ball.Transform.Position - owl.Transform.Position;
        // The owl has to be more than 10 cm above the car and upright: an upward component over
        // 0.99 allows a lean of about 8 degrees.
        Assert.True(onCar.Y > 0.1f && owl.Transform.Up.Y > 0.99f, $"the owl is {onCar} from the car, its height {owl.Transform.Up}");
        Assert.True(onOwl.Y > 0.08f, $"the ball is {onOwl} from the owl");
    }

    /// <summary>Not only at its top.</summary>
    [Theory]
    [InlineData(0.02f)]
    [InlineData(0.04f)]
    public void Who_points_at_a_toy_puts_the_other_on_it(float above)
    {
        PhysicsComponent car, owl, robot, ball;
        using (World.Enter())
        {
            car = SpawnToy(ToysItems.FlyingCar, new Vector3(0.04f, k_top + 0.05f, 0.85f), 90);
            ball = SpawnToy(ToysItems.SoccerBall, new Vector3(-0.15f, k_top + 0.05f, 0.87f), 0);
            owl = Figures.Owl.Spawn(new Vector3(0.32f, k_top, 1.16f), 198).Get<PhysicsComponent>()!;
            robot = Figures.Robot.Spawn(new Vector3(-0.2f, k_top, 1.1f), 188).Get<PhysicsComponent>()!;
        }
        Run(1.5f);
        // The aim is 2 or 4 cm above the position of the car and so at its side. The owl must be
        // put on top all the same, which the height difference shows.
        DragOver(owl, car.Transform.Position + new Vector3(0, above, 0));
        Assert.True((owl.Transform.Position - car.Transform.Position).Y > 0.1f, $"the owl is at {owl.Transform.Position}");
        // The ball goes onto the owl first and is then taken from there to the robot, so the
        // second round also tests taking a thing from a raised place.
        foreach (PhysicsComponent below in (PhysicsComponent[])[owl, robot])
        {
            DragOver(ball, below.Transform.Position);
            Run(3);
            Assert.True((ball.Transform.Position - below.Transform.Position).Y > 0.08f, $"the ball is at {ball.Transform.Position}");
        }
    }

    /// <summary>The snail's house has a steep roof.</summary>
    [Fact]
    public void Who_points_at_a_toy_that_carries_nothing_puts_the_other_before_or_beside_it()
    {
        PhysicsComponent snail = PutFigure(Figures.Snail, new Vector3(-0.2f, k_top, 1.15f)), owl = PutFigure(Figures.Owl, new Vector3(0.3f, k_top, 1.15f));
        // The height of the owl while it stands on the table. Coming back to it is the sign that
        // it was not put on the snail.
        float height = owl.Transform.Position.Y;
        DragOver(owl, snail.Transform.Position + new Vector3(0.04f, 0.06f, 0));
        Vector3 way = owl.Transform.Position - snail.Transform.Position;
        // Not behind the snail, with half a brick of play in depth, and not farther than 0.35 m
        // from it. That leaves the places before and beside.
        Assert.True(way.Z < k_half && way.Length() < 0.35f, $"it is {way} from there");
        Assert.Equal(height, owl.Transform.Position.Y, 0.003f);
    }

    /// <summary>The box around its legs would hide more of that than it does.</summary>
    [Fact]
    public void A_horse_that_is_led_to_another_thing_stands_before_that()
    {
        PhysicsComponent snail = PutFigure(Figures.Snail, new Vector3(-0.2f, k_top, 1.05f)), horse = PutToy(ToysItems.Horse, new Vector3(0.59f, k_top, 1.42f), 193);
        // Points 10 cm before the snail, near the table. What counts in the end is just which of
        // the two is nearer to the user.
        DragOver(horse, snail.Transform.Position + new Vector3(0, 0.03f, -0.1f));
        Assert.True(horse.Transform.Position.Z < snail.Transform.Position.Z, $"it is at {horse.Transform.Position}");
    }

    /// <summary>Put down right before a small one it would hide all of that. What it hides by half is no reason to go elsewhere.</summary>
    [Theory]
    [InlineData(false, 0, false)]
    [InlineData(true, 0, false)]
    [InlineData(false, 0.08f, true)]
    public void A_large_thing_leaves_the_small_one_behind_it_in_sight(bool isPicture, float aside, bool staysThere)
    {
        // Shrunk to 0.4 and placed 15 cm behind the pointed spot, so that a thing of size 2.5 put
        // there would cover it.
        PhysicsComponent small = Put(new Vector3(aside, k_top, 1.2f));
        small.Transform.LocalScale = new Vector3(0.4f);
        var pointed = new Vector3(0, k_top, 1.05f);
        // The picture is a thin box, 3 by 2.5 and 0.2 deep, which gets its size when it is made.
        // The brick is made in its normal size.
        SceneObject large = isPicture ? PutLargeBox(new Vector3(-0.5f, k_top + 0.13f, 1), new Vector3(3, 2.5f, 0.2f)).SceneObject
            : Put(new Vector3(-0.5f, k_top + 0.2f, 1)).SceneObject;
        // For the picture this writes back the size it already has; only the brick grows to 2.5.
        large.Transform.LocalScale = isPicture ? large.Transform.LocalScale : new Vector3(2.5f);
        Run(1);
        Take(large.Get<Interactible>()!);
        // Points at the height of the centre of the large thing above the spot, so that it is led
        // level and its foot would come to the spot.
        MoveMouse(Desk.ToWindow(pointed with { Y = large.Transform.Position.Y }), 0.5f);
        Run(0.2f);
        Desk.Release(Key.MouseLeft);
        Run(2);
        using World.Visit visit = World.Enter();
        Vector3 way = (large.Transform.Position - pointed) with { Y = 0 };
        // "with" applies to the difference in brackets here and sets its height to 0. In the third
        // case the small brick is 8 cm aside and half hidden, which is no reason to move away, so
        // the limit is much tighter.
        Assert.True(way.Length() < (staysThere ? 0.08f : 0.35f), $"it is {way} from there");
        Rect seen = AreaOf(small.SceneObject);
        // The part of the small one's area in the window that the rectangle of the large one
        // covers. Up to 80 percent is still accepted as in sight.
        Assert.InRange(seen.SharedWith(AreaOf(large)) / seen.Surface, 0, 0.8f);
    }

    [Fact]
    public void For_a_thing_on_the_floor_far_behind_nothing_steps_aside()
    {
        Vector3 eye = World.Find<Camera>()!.Transform.Position, place = new(-0.3f, k_top, 1.3f), body = place + new Vector3(0, 0.1f, 0);
        // Lengthens the line from the eye through the aimed body until it is k_half above the
        // floor, so that a brick lies exactly behind it in the picture. With an eye at 1.5, a body
        // at 1.0 and a half of 0.05, the factor is 1.45 / 0.5 = 2.9. Put takes the foot, so k_half
        // is taken off again.
        Put(eye + (body - eye) * ((eye.Y - k_half) / (eye.Y - body.Y)) - new Vector3(0, k_half, 0));
        PhysicsComponent large = Put(new Vector3(0.4f, k_top + k_half, 1));
        large.Transform.LocalScale = new Vector3(2);
        Run(0.5f);
        DragOver(large, body);
        // Here "with" changes the target and not the difference, which removes the height from the
        // comparison. The brick may be 12 cm off, far less than it would need to uncover what lies
        // on the floor.
        Assert.InRange((large.Transform.Position - place with { Y = large.Transform.Position.Y }).Length(), 0, 0.12f);
    }

    /// <summary>It has to move a little there anyway, so as not to tip over.</summary>
    [Theory]
    [InlineData(-0.27f, 0.68f, 0.24f)]
    [InlineData(0, 0.66f, 0.2f)]
    [InlineData(0.3f, 0.68f, 0.22f)]
    public void At_the_edge_of_the_table_too_it_leaves_the_small_one_behind_it_in_sight(float x, float z, float before)
    {
        // Despite its name the last argument is added to z, so the small brick stands farther from
        // the user than the pointed spot and could be hidden by the robot.
        PhysicsComponent ball = Put(new Vector3(x, k_top, z + before)), robot = PutFigure(Figures.Robot, new Vector3(x + 0.35f, k_top, 1.25f));
        ball.Transform.LocalScale = new Vector3(0.5f);
        Run(0.5f);
        DragOver(robot, new Vector3(x, k_top, z));
        using World.Visit visit = World.Enter();
        Rect seen = AreaOf(ball.SceneObject);
        // At most 60 percent of the small one may be covered. It must not be bought by going far
        // away, which the next check limits to 20 cm to each side.
        Assert.InRange(seen.SharedWith(AreaOf(robot.SceneObject)) / seen.Surface, 0, 0.6f);
        Assert.InRange(robot.Transform.Position.X, x - 0.2f, x + 0.2f);
    }

    [Fact]
    public void Let_go_in_the_air_a_large_thing_comes_down_beside_a_small_one_that_it_would_hide()
    {
        // The large brick starts 25 cm nearer to the user than the small one and in line with it,
        // so coming straight down would hide it.
        PhysicsComponent small = Put(new Vector3(0, k_top, 1.2f)), large = Put(new Vector3(0, k_top + 0.2f, 0.95f));
        (small.Transform.LocalScale, large.Transform.LocalScale) = (new Vector3(0.4f), new Vector3(2.5f));
        Run(1);
        SimulatedGamepad pad = PointByPadAt(large);
        (pad.Buttons, pad.RightTrigger) = (GamepadButtons.Y, 1);
        // Y holds the thing and the right trigger raises it. The trigger is then released before
        // the button, so that the brick hangs at rest when it is let go.
        Run(0.5f);
        pad.RightTrigger = 0;
        Run(0.3f);
        pad.Buttons = GamepadButtons.None;
        Run(3);
        using World.Visit visit = World.Enter();
        // Two conditions: the large brick stands on the table, and the line from the camera to the
        // small one is free of the large one's colliders. Others are not asked for by the
        // predicate.
        Assert.True(FootOf(large).Y < k_top + 0.01f && SightLine.IsClear(World, GameCamera.main.Transform.Position, small.Transform.Position,
            part => part.SceneObject.IsBelow(large.SceneObject)), $"it is at {large.Transform.Position}");
    }

    [Fact]
    public void Where_something_hangs_above_a_toy_nothing_is_put_on_it()
    {
        // The second brick is the goal. It would carry the first one if nothing hung above it.
        PhysicsComponent brick = Put(new Vector3(-0.3f, k_top, 0.9f)), below = Put(new Vector3(0.2f, k_top, 1));
        Interactible picture = PutPicture(new Vector3(0.2f, 2, 1), 0);
        using (World.Enter())
            picture.LocalScaleTo(4);
        Run(0.5f);
        Bounds box = picture.SceneObject.ColliderWorldBounds(static _ => true)!.Value;
        // Makes sure that the picture has really become large before its place is computed from
        // the box.
        Assert.True(box.Size.Y > 0.5f, $"{box}");
        // Moves the picture so that its lower edge is 3 * k_half above the table. The brick below
        // takes 2 * k_half of that, which leaves k_half, half of what another brick needs.
        picture.Transform.Position -= new Vector3(0, box.Min.Y - k_top - 3 * k_half, 0);
        Run(0.1f);
        // Points low at the front of the brick, a quarter of its height above its foot.
        DragOver(brick, FootOf(below) + new Vector3(0, 0.5f * k_half, 0));
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
    }

    /// <summary>
    /// The owl stands right before the robot. Two ways of coming near it have to leave the owl on
    /// the table: a nudge of 2 cm, and a drag from farther away to the position of the robot
    /// itself.
    /// </summary>
    [Fact]
    public void Moved_a_little_before_another_it_stays_on_the_ground()
    {
        PhysicsComponent robot, owl;
        using (World.Enter())
        {
            robot = Figures.Robot.Spawn(new Vector3(0, k_top, 1.1f), 188).Get<PhysicsComponent>()!;
            owl = Figures.Owl.Spawn(new Vector3(0, k_top, 0.95f), 198).Get<PhysicsComponent>()!;
        }
        Run(0.5f);
        // The height while standing on the table, used as the measure for both drags.
        float height = owl.Transform.Position.Y;
        DragOver(owl, owl.Transform.Position + new Vector3(0.02f, 0, 0));
        Assert.Equal(height, owl.Transform.Position.Y, 0.003f);
        // Takes the owl away first, so that the next drag approaches the robot from elsewhere.
        DragOver(owl, new Vector3(0.3f, k_top, 0.9f));
        DragOver(owl, robot.Transform.Position);
        Assert.Equal(height, owl.Transform.Position.Y, 0.003f);
    }

    /// <summary>Unlike things it has no solid parts.</summary>
    [Fact]
    public void A_window_is_dragged_by_its_bar()
    {
        SceneObject window;
        using (World.Enter())
            window = World.Instantiate(Ui.Window<UIWindow3D>("Notes", 0, static (_, ui) => ui.Frame("Notes", 0.2f, static () => { })));
        window.Transform.Position = new Vector3(0, 1.4f, 0.8f);
        Run(0.1f);
        // The window is not taken by its face but by the handle that belongs to its drag
        // component, whose place is turned into a pixel.
        Vector2 bar = Desk.ToWindow(window.Get<InteractibleWindowDragHandle>()!.m_dragHandle.Transform.Position);
        MoveMouse(bar, 0.3f);
        Run(0.3f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
        MoveMouse(bar + new Vector2(200, 0), 0.5f);
        Run(0.2f);
        // Shows that 200 pixels to the right moved the window by 0.1 to 0.3 m; at first it was at
        // x 0.
        Assert.InRange(window.Transform.Position.X, 0.1f, 0.3f);
    }

    /// <summary>The picture carries nothing.</summary>
    [Fact]
    public void Who_points_past_a_low_thing_puts_the_other_behind_it()
    {
        Interactible picture = PutPicture(new Vector3(0, k_top + 0.051f, 0.85f), 0);
        PhysicsComponent owl;
        using (World.Enter())
            owl = Figures.Owl.Spawn(new Vector3(0.4f, k_top, 1.1f), 198).Get<PhysicsComponent>()!;
        Run(0.5f);
        float height = owl.Transform.Position.Y;
        // Just above the picture, so that the line of sight passes over it and meets the table
        // behind.
        Vector3 pointed = picture.Transform.Position + new Vector3(0, 0.08f, 0);
        DragOver(owl, pointed);
        Assert.Equal(height, owl.Transform.Position.Y, 0.003f);
        Assert.True(owl.Transform.Position.Z > picture.Transform.Position.Z + 0.05f);
        // The owl is farther back than the picture but still within 20 pixels of where the mouse
        // pointed, so it did not simply move to some free place.
        Assert.True(Vector2.Distance(Desk.ToWindow(pointed), Desk.ToWindow(owl.Transform.Position)) < 20);
    }

    /// <summary>New words hang so, nearer than the table is, before the wall or the sofa.</summary>
    [Theory]
    [InlineData(0.9f, 1.2f)]
    [InlineData(0.9f, 0.5f)]
    public void What_hung_before_something_far_behind_comes_down_onto_the_table(float x, float y)
    {
        Vector3 eye = World.Find<Camera>()!.Transform.Position;
        // Hangs the picture at 19 percent of the way from the eye to a point at z 3.2. In the
        // window it covers that far point, although it is nearer than the table, so its depth
        // cannot be read from what lies behind it.
        Interactible picture = PutPicture(Vector3.Lerp(eye, new Vector3(x, y, 3.2f), 0.19f), 0);
        Take(picture);
        var table = new Vector3(0.3f, k_top + 0.05f, 1);
        MoveMouse(Desk.ToWindow(table), 0.5f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(1);
        // Compared with a point 5 cm above the table, since the position of a picture is its
        // middle. The next line checks the lower edge itself.
        Assert.InRange(Vector3.Distance(picture.Transform.Position, table), 0, 0.1f);
        Assert.Equal(k_top, picture.SceneObject.ColliderWorldBounds()!.Value.Min.Y, 0.01f);
    }

    /// <summary>
    /// The same result is asked for in both modes: with play mode on things can fall, without it
    /// the brick has to be led down.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Let_go_on_a_window_it_comes_to_stand_where_all_of_it_is_seen(bool isPlaying)
    {
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top, 1));
        using World.Visit visit = World.Enter();
        GameSettings.Instance.SetEnablePlayMode(isPlaying);
        brick.Get<Interactible>()!.LocalScaleTo(3);
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
        Run(1);
        // Lets go right on the middle of the window, where the brick would be hidden by it.
        DragOver(brick, PlayerManager.Instance.GetLocalPlayer()!.GetCurrentlyShowingUI()!.Transform.Position);
        // The brick was scaled to 3, so it stands on the table when its centre is 3 * k_half above
        // that.
        Assert.Equal(k_top + 3 * k_half, brick.Transform.Position.Y, 0.01f);
        // The points of the brick are tested against the layer of windows alone, and Aim decides
        // which of those count. None may be covered.
        Assert.Equal(0, HeldThing.Measure(brick.Get<Interactible>()!, [])
            .CountHidden(brick.Transform.Position, Layers.k_interface, Aim.s_canPointAt));
    }

    /// <summary>It is held by its foot, which is seen there.</summary>
    [Theory]
    [InlineData(-0.35f)]
    [InlineData(-0.6f)]
    public void Put_down_below_a_window_it_comes_to_where_that_does_not_hide_it(float x)
    {
        const float height = 0.24f;
        // Ten times the height as scale makes the box as high as the constant says, because an
        // unscaled one is 0.1 high. With 0.24 the centre is at k_top + 0.12.
        NetworkObject board = PutLargeBox(new Vector3(0.4f, k_top + height / 2, 0.9f), new Vector3(3, 10 * height, 0.2f));
        using World.Visit visit = World.Enter();
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
        Run(1);
        // From the pressed point up to the centre. 0.45 of the height is 0.108, so the press is
        // 0.012 above the lower edge of the board.
        var middle = new Vector3(0, 0.45f * height, 0);
        MoveMouse(Desk.ToWindow(board.Transform.Position - middle), 0.2f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
        var pointed = new Vector3(x, k_top + 0.01f, 1.35f);
        MoveMouse(Desk.ToWindow(pointed), 0.5f);
        Run(0.2f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        HeldThing held = HeldThing.Measure(board.Get<Interactible>()!, []);
        // Confirms the setting first: with its foot at the pointed spot, the board would be behind
        // the window. If it were not, the next check would pass without anything having been
        // avoided.
        Assert.True(held.IsBehindWindow(pointed + middle), "it would be seen there");
        Assert.False(held.IsBehindWindow(board.Transform.Position), $"it is at {board.Transform.Position}");
        // The board may move to be seen, but not farther than 0.6 m from where it was meant to
        // stand.
        Assert.InRange(Vector3.Distance(pointed + middle, board.Transform.Position), 0, 0.6f);
    }

    [Fact]
    public void Words_that_are_let_go_on_a_window_hang_beside_it()
    {
        Interactible word = PutWord(new Vector3(0.2f, k_top + 0.02f, 1)).Get<Interactible>()!;
        Run(0.5f);
        using World.Visit visit = World.Enter();
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
        Run(1);
        Take(word);
        MoveMouse(Desk.ToWindow(PlayerManager.Instance.GetLocalPlayer()!.GetCurrentlyShowingUI()!.Transform.Position), 0.5f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(1);
        // Measured anew after the release, since the word has moved. No point of it may be behind
        // the window.
        Assert.Equal(0, HeldThing.Measure(word, []).CountHidden(word.Transform.Position, Layers.k_interface, Aim.s_canPointAt));
        // Leaving the picture would also avoid the window, so being inside it is asked for as
        // well.
        Assert.True(World.Find<Camera>()!.HasInPicture(word.Transform.Position));
    }

    [Fact]
    public void Behind_a_window_it_keeps_its_distance_and_is_seen()
    {
        PhysicsComponent brick = Put(new Vector3(0.2f, k_top, 1));
        Vector3 window;
        using (World.Enter())
        {
            MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
            Run(1);
            window = PlayerManager.Instance.GetLocalPlayer()!.GetCurrentlyShowingUI()!.Transform.Position;
        }
        Camera eye = World.Find<Camera>()!;
        Take(brick);
        float distance = Vector3.Distance(eye.Transform.Position, brick.Transform.Position);
        // The setting on which the test rests: the window is at least 20 cm nearer than the brick,
        // and nothing is drawn in the foreground yet, although the brick is already held.
        Assert.True(Vector3.Distance(eye.Transform.Position, window) < distance - 0.2f && eye.Foreground is null);
        MoveMouse(Desk.ToWindow(window), 0.5f);
        Run(0.5f);
        // The brick must not be pulled in front of the window to be seen. It may come nearer by 10
        // cm at most.
        Assert.True(Vector3.Distance(eye.Transform.Position, brick.Transform.Position) > distance - 0.1f, $"it is at {brick.Transform.Position}");
        // The camera draws the held brick over the window instead of moving it. After the release
        // this has to end, or the brick would go on shining through.
        Assert.Equal(brick.SceneObject, eye.Foreground);
        Desk.Release(Key.MouseLeft);
        Run(0.3f);
        Assert.Null(eye.Foreground);
    }

    /// <summary>
    /// The goal overlaps the first brick by 2 cm: the centres would be 2 * k_half - 0.02 apart. The
    /// second one has to yield by just these 2 cm and not climb onto the first or push it.
    /// </summary>
    [Fact]
    public void Put_a_little_into_another_it_stands_beside_it()
    {
        PhysicsComponent first = Put(new Vector3(0, k_top, 1)), second = Put(new Vector3(0.3f, k_top, 1));
        Drag(second, new Vector3(2 * k_half - 0.02f, k_top, 1), 0.5f);
        Assert.Equal(2 * k_half, FootOf(second).X - FootOf(first).X, 0.003f);
        Assert.Equal(k_top, FootOf(second).Y, 0.003f);
        Assert.True(Vector3.Distance(new Vector3(0, k_top, 1), FootOf(first)) < 0.003f);
    }

    /// <summary>
    /// The wall is a brick five times as wide, centred at x 0.3 and very thin, so nothing can stand
    /// on it. The aim at x 0.4 is right of its middle, so the right end is nearer and the brick has
    /// to go there.
    /// </summary>
    [Fact]
    public void Beside_what_it_cannot_stand_on_it_comes_to_the_nearer_side()
    {
        PhysicsComponent wall = Put(new Vector3(0.3f, k_top, 0.75f)), brick = Put(new Vector3(0, k_top, 1.2f));
        wall.Transform.LocalScale = new Vector3(5, 2, 0.1f);
        Drag(brick, new Vector3(0.4f, k_top + 2 * k_half, 0.75f), 0.5f);
        Assert.True(FootOf(brick).X > 0.4f, $"it stands at {FootOf(brick)}");
    }

    /// <summary>
    /// The wall stands close to the near edge, so a place before it would be cut off by the
    /// picture. The wide and the narrow wall leave different ways round.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void Beside_what_stands_at_the_lower_edge_of_the_picture_all_of_it_is_seen(float width)
    {
        PhysicsComponent wall = Put(new Vector3(0.3f, k_top, 0.72f)), brick = Put(new Vector3(0, k_top, 1.2f));
        wall.Transform.LocalScale = new Vector3(width, 2, 0.1f);
        Drag(brick, new Vector3(0.3f, k_top + 2 * k_half, 0.72f), 0.5f);
        // The near lower edge of the brick is its lowest point in the picture: the foot, moved
        // half a brick towards the user. It must be above row 720, where the picture ends.
        float lower = Desk.ToWindow(FootOf(brick) - Vector3.UnitZ * k_half).Y;
        Assert.True(lower < 720, $"it stands at {FootOf(brick)}, down to {lower}");
    }

    /// <summary>As below the wings of a dragon. There it would hang on top of that, in the air.</summary>
    [Fact]
    public void Pointed_past_the_parts_of_a_model_it_stands_on_the_table_beside_that()
    {
        // The box is 3 by 2 by 3, so half its height is 2 * k_half, and the centre 0.1 above the
        // table lets it stand there.
        NetworkObject model = PutLargeBox(new Vector3(0, k_top + 0.1f, 1), new Vector3(3, 2, 3));
        PhysicsComponent brick = Put(new Vector3(0.5f, k_top, 1.2f));
        using (World.Enter())
            model.SceneObject.Add<Hollow>();
        // The goal is inside the footprint of the box. Since Hollow lets the pointing ray through,
        // the table is met there, but the solid box still has no room for the brick.
        Drag(brick, new Vector3(0.1f, k_top, 1), 0.5f);
        Assert.Equal(k_top, FootOf(brick).Y, 0.003f);
        // At least 5 cm away, as it cannot stand inside the box, and at most 30 cm, so that it is
        // still beside it.
        Assert.InRange(Vector3.Distance(new Vector3(0.1f, k_top, 1), FootOf(brick)), 0.05f, 0.3f);
    }

    /// <summary>
    /// Stands in for a model with open spaces. It answers for any ray that it passes through a gap,
    /// whatever its direction or length, while the colliders of the box stay as they are.
    /// </summary>
    private sealed class Hollow : Component, I_HasGaps
    {
        public bool IsInGap(in Ray ray, float length) => true;
    }

    /// <summary>
    /// The tower is too narrow to carry a brick and stands right where the mouse points. The brick
    /// is held before it and never let go; it may not vanish behind the tower or push it.
    /// </summary>
    [Theory]
    [InlineData(72)]
    [InlineData(20)]
    public void Held_before_what_it_cannot_stand_on_it_stays_in_sight(int framesPerSecond)
    {
        FrameTime = 1f / framesPerSecond;
        // The foot given to Put is 2 * k_half too high on purpose. The centre is then 3 * k_half
        // above the table, which is half the height of the tower once it is three times as tall.
        PhysicsComponent tower = Put(new Vector3(0, k_top + 2 * k_half, 1.1f)), brick = Put(new Vector3(0.1f, k_top, 0.8f));
        tower.Transform.LocalScale = new Vector3(0.4f, 3, 0.4f);
        Take(brick);
        MoveMouse(Desk.ToWindow(new Vector3(0, k_top + 3 * k_half, 1.1f)), 0.5f);
        Run(1);
        Vector3 place = brick.Transform.Position;
        // Nearer to the user than the front of a normal brick at that depth, and within 30 pixels
        // of the mouse.
        Assert.True(place.Z < 1.1f - k_half && Vector2.Distance(Desk.Mouse, Desk.ToWindow(place)) < 30, $"it is at {place}");
        Assert.True(Vector3.Distance(new Vector3(0, k_top + 3 * k_half, 1.1f), tower.Transform.Position) < 0.02f, $"the tower is at {tower.Transform.Position}");
    }

    /// <summary>
    /// The way along z 1.1 leads straight through the first of the others and close by the rest.
    /// The brick has to pass without touching, which the places recorded before the drag show.
    /// </summary>
    [Fact]
    public void Dragged_past_others_it_leaves_them_where_they_are()
    {
        PhysicsComponent brick = Put(new Vector3(0.5f, k_top, 1.1f));
        PhysicsComponent[] others = [Put(new Vector3(0.25f, k_top, 1.1f)), Put(new Vector3(0, k_top, 1)), Put(new Vector3(-0.2f, k_top, 1.2f))];
        Vector3[] places = Array.ConvertAll(others, FootOf);
        Drag(brick, new Vector3(-0.5f, k_top, 1.1f), 0.6f);
        Assert.True(Vector3.Distance(new Vector3(-0.5f, k_top, 1.1f), FootOf(brick)) < 0.06f);
        for (int i = 0; i < others.Length; i++)
            Assert.True(Vector3.Distance(places[i], FootOf(others[i])) < 0.01f, $"thing {i} was pushed to {FootOf(others[i])}");
    }

    [Fact]
    public void Brought_back_from_the_sofa_it_stays_under_the_mouse()
    {
        PhysicsComponent owl = PutFigure(Figures.Owl, new Vector3(0.7f, 0.475f, 3.3f));
        Take(owl);
        Vector2 from = Desk.Mouse, to = Desk.ToWindow(new Vector3(-0.3f, k_top, 0.9f));
        // Thirty steps of one frame each, evenly spaced in the window. The depth changes from the
        // sofa to the table on the way, so a jump in depth would show as a distance from the
        // mouse.
        for (int i = 1; i <= 30; i++)
        {
            Desk.Move(Vector2.Lerp(from, to, i / 30f));
            Run(0);
            Assert.InRange(Vector2.Distance(Desk.Mouse, Desk.ToWindow(owl.Transform.Position)), 0, 40);
        }
    }

    /// <summary>The floor before that is hidden by the table.</summary>
    [Theory]
    [InlineData(1.65f, 0.34f)]
    [InlineData(1.79f, 0.42f)]
    [InlineData(0.5f, 0.4f)]
    public void Who_points_at_the_front_of_the_sofa_puts_a_toy_on_its_seat(float x, float height)
    {
        PhysicsComponent car = PutToy(ToysItems.FlyingCar, new Vector3(0, k_top + 0.01f, 0.9f), 90);
        // At z 2.94 and heights of 0.34 to 0.42 the aim is below the seat, which is at 0.475. The
        // car therefore has to be raised to the seat and not put on the floor.
        DragOver(car, new Vector3(x, height, 2.94f));
        Assert.Equal(0.475f, car.Transform.Position.Y, 0.01f);
        // The sideways place is kept within 25 cm, so that the car lands on the seat near the
        // pointed spot and not just anywhere on the sofa.
        Assert.InRange(car.Transform.Position.X, x - 0.25f, x + 0.25f);
    }

    /// <summary>Straight below its place near the eyes it would come to the near edge of the table.</summary>
    [Fact]
    public void Drawn_near_by_the_wheel_at_last_a_toy_comes_to_where_one_points()
    {
        PhysicsComponent brick = Put(new Vector3(0.4f, k_top, 1));
        Take(brick);
        var pointed = new Vector3(-0.3f, k_top, 1.2f);
        MoveMouse(Desk.ToWindow(pointed), 0.5f);
        // The wheel is turned last, after the mouse has come to its place. Three turns towards the
        // user bring the brick nearer than the pointed spot.
        Desk.Wheel(-3);
        Run(0.6f);
        // Confirms that it hangs nearer than the goal at z 1.2. The landing below must then follow
        // the mouse and not the depth at which it was held.
        Assert.InRange(brick.Transform.Position.Z, 0, 1.1f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.InRange(Vector3.Distance(pointed, FootOf(brick)), 0, 0.15f);
    }

    /// <param name="farther">Turns of the wheel away from the user when the mouse has come there.</param>
    [Theory]
    [InlineData(0.67f, 0.475f, 3.03f, 0)]
    [InlineData(0.67f, 0.475f, 3.03f, 1)]
    [InlineData(-0.3f, k_top, 1.2f, 0)]
    public void Drawn_near_by_the_wheel_a_toy_still_comes_to_where_one_points_then(float x, float y, float z, int farther)
    {
        PhysicsComponent car = PutToy(ToysItems.FlyingCar, new Vector3(0.035f, k_top + 0.01f, 0.9f), 90);
        Take(car);
        MoveMouse(Desk.ToWindow(new Vector3(0.1f, k_top, 0.85f)), 0.3f);
        // Here the wheel is turned before the mouse goes to its goal, so the short distance
        // belongs to an earlier place and may not rule the later landing.
        Desk.Wheel(-2);
        Run(0.3f);
        var pointed = new Vector3(x, y, z);
        MoveMouse(Desk.ToWindow(pointed), 0.5f);
        Run(0.5f);
        // With 0 nothing more happens. With 1 a turn away from the user comes after the arrival
        // and must not send the car past the goal.
        Desk.Wheel(farther);
        Run(0.2f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.Equal(y, car.Transform.Position.Y, 0.01f);
        Assert.InRange(Vector3.Distance(pointed, car.Transform.Position), 0, 0.2f);
    }

    /// <summary>A long box at the far edge of the table hides the sofa and the floor.</summary>
    [Fact]
    public void Let_go_at_the_wall_a_toy_from_afar_comes_to_the_table_where_all_behind_that_is_hidden()
    {
        // Twenty times as long as a brick and four times as high, so it reaches 20 * k_half to
        // each side of the middle and shuts off the view behind the table.
        PutLargeBox(new Vector3(0, k_top + 4 * k_half, 1.4f), new Vector3(20, 4, 1));
        PhysicsComponent car = PutToy(ToysItems.FlyingCar, new Vector3(2.7f, 0.01f, 3.3f), 90);
        // The mouse points at the wall above everything. With the places behind the box hidden,
        // the table is what remains for the car that came from the floor.
        DragOver(car, new Vector3(-0.4f, 1.7f, 3.88f), 0.5f);
        Assert.Equal(k_top, car.Transform.Position.Y, 0.01f);
        // The depth of the table before the long box, which stands at z 1.4.
        Assert.InRange(car.Transform.Position.Z, 0.6f, 1.4f);
    }

    /// <summary>By a hand, which puts it nowhere. On its own wings it would glide off.</summary>
    [Fact]
    public void An_airplane_that_is_let_go_at_rest_falls_straight_down()
    {
        PhysicsComponent plane = PutToy(ToysItems.Biplane, new Vector3(0.5f, 0.975f, 1.04f), 193);
        Vector3 place = plane.Transform.Position;
        Interactible thing = plane.Get<Interactible>()!;
        using (World.Enter())
        {
            // The hand takes the plane directly, without the mouse, so nothing looks for a landing
            // place and the release leaves it to the physics.
            thing.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: false);
            thing.LocalTranslateTo(thing.Transform.LocalPosition + new Vector3(0, 0.33f, 0));
        }
        // Waits until the raised plane is at rest, as it would otherwise take the speed of the
        // lift with it.
        Run(0.7f);
        using (World.Enter())
            thing.LocalInteractionEnd(BPNode.RightHand);
        Run(2);
        // Up by 0.33 and down again: within 5 cm of the start in all directions, so it did not
        // glide.
        Assert.InRange(Vector3.Distance(place, plane.Transform.Position), 0, 0.05f);
    }

    /// <summary>It is as large as the tip of a finger there.</summary>
    [Fact]
    public void A_small_ball_far_away_can_be_taken_right_beside_it()
    {
        PhysicsComponent ball = PutToy(ToysItems.SoccerBall, new Vector3(-0.9f, 0.1f, 3.8f), 0);
        Run(1);
        float height = ball.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value.Extents.Y;
        // The radius of the ball in pixels, from its middle and a point half its height above. It
        // is measured in the window, because the grace around a far thing is a matter of what is
        // seen.
        float radius = Vector2.Distance(Desk.ToWindow(ball.Transform.Position), Desk.ToWindow(ball.Transform.Position + height * Vector3.UnitY));
        // Presses 4 pixels outside the outline on each of its four sides. The pixel is computed
        // anew each time, as the ball may have moved a little when it was let go.
        foreach (Vector2 aside in (ReadOnlySpan<Vector2>)[Vector2.UnitX, -Vector2.UnitX, Vector2.UnitY, -Vector2.UnitY])
            AssertIsTakenAt(Desk.ToWindow(ball.Transform.Position) + aside * (radius + 4), ball, $"{aside} aside, {radius} large");
    }

    /// <summary>From the table nobody hits its thin wings.</summary>
    [Fact]
    public void A_small_plane_far_away_can_be_taken_between_its_wings()
    {
        PhysicsComponent plane = PutToy(ToysItems.Biplane, new Vector3(0.42f, 0.53f, 3.07f), 180);
        // The middle of the solid parts, from which the presses go up to 9 cm to each side, into
        // the open space between the wings.
        Vector3 middle = plane.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value.Center;
        foreach (float aside in (ReadOnlySpan<float>)[-0.09f, -0.06f, 0.06f, 0.09f])
            AssertIsTakenAt(Desk.ToWindow(middle + new Vector3(aside, 0.03f, 0)), plane, $"{aside} aside");
    }

    /// <summary>
    /// One attempt from pointing to letting go. The rest before the press lets the program find
    /// what is under the mouse, and the second after the release brings the toy back to rest, so
    /// that the callers can try again in a loop. The text names the attempt that fails.
    /// </summary>
    private void AssertIsTakenAt(Vector2 pixel, PhysicsComponent toy, string where)
    {
        Desk.Move(pixel);
        Run(0.3f);
        Desk.Press(Key.MouseLeft);
        Run(0.1f);
        Assert.True(toy.Get<Interactible>()!.IsInHand, where);
        Desk.Release(Key.MouseLeft);
        Run(1);
    }

    /// <summary>On its way there its feet pass before the horse.</summary>
    [Fact]
    public void Who_points_at_the_free_table_behind_a_horse_does_not_mean_its_back()
    {
        // Stands near the user at the right, so the path of the robot through the window crosses
        // it.
        PutToy(ToysItems.Horse, new Vector3(0.412f, k_top, 0.727f), 240);
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(0.06f, k_top, 1.07f));
        float height = robot.Transform.Position.Y;
        DragTo(robot, new Vector2(960, 460), 0.5f);
        // The same height as at the start means that the robot is on the table. On the back of the
        // horse it would be higher.
        Assert.Equal(height, robot.Transform.Position.Y, 0.01f);
    }

    /// <summary>Only beside another thing it gives way a little.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(6)]
    [InlineData(24)]
    public void Swept_over_the_table_it_stays_under_the_mouse(int framesForAStep)
    {
        PhysicsComponent owl, robot, car;
        using (World.Enter())
        {
            robot = Figures.Robot.Spawn(new Vector3(0, k_top, 1), 188).Get<PhysicsComponent>()!;
            car = SpawnToy(ToysItems.FlyingCar, new Vector3(-0.3f, k_top + 0.05f, 0.9f), 90);
            owl = Figures.Owl.Spawn(new Vector3(0.25f, k_top, 1.1f), 198).Get<PhysicsComponent>()!;
        }
        Run(1.5f);
        (Vector3 robotPlace, Vector3 carPlace) = (robot.Transform.Position, car.Transform.Position);
        Take(owl);
        // The point at which the owl is held, in its own coordinates, so that it stays the same
        // point when the owl moves or turns. Some tracker has to be holding a thing at this
        // moment, or First fails.
        Vector3 held = owl.Transform.ToLocalPoint(World.FindAll<BeaconTrackerEdit>().First(tracker => tracker.Held is not null).Held!.ContactPoint);
        float depth = owl.Transform.Position.Z, leap = 0, most = 0;
        // The corners lead across the whole picture: over the table, past the robot and the car,
        // down to its lower edge and up to what lies behind.
        foreach (Vector2 corner in (ReadOnlySpan<Vector2>)[new(200, 420), new(1100, 560), new(200, 560), new(1100, 300), new(640, 700), new(640, 250)])
            while (Desk.Mouse != corner)
            {
                Vector2 way = corner - Desk.Mouse;
                // Goes 30 pixels at a time and takes the corner itself for the last piece. The
                // loop compares for equality, so it ends only when the corner is hit exactly.
                Desk.Move(way.Length() < 30 ? corner : Desk.Mouse + Vector2.Normalize(way) * 30);
                for (int i = 0; i < framesForAStep; i++)
                {
                    Run(0);
                    // The largest change in depth within one frame. A thing can stay under the
                    // mouse and still jump towards the eyes or away, which the pixels would not
                    // show.
                    leap = MathF.Max(leap, MathF.Abs(owl.Transform.Position.Z - depth));
                    depth = owl.Transform.Position.Z;
                }
                // Taken after all frames of a step, so a slow sweep gives the owl more time to
                // catch up than a quick one. Both have to stay within the same 50 pixels.
                most = MathF.Max(most, Vector2.Distance(Desk.Mouse, Desk.ToWindow(owl.Transform.ToWorldPoint(held))));
            }
        Assert.True(most < 50, $"{most} pixels off the mouse");
        Assert.True(leap < 0.13f, $"it leapt by {leap} m");
        Assert.True(Vector3.Distance(robotPlace, robot.Transform.Position) < 0.01f && Vector3.Distance(carPlace, car.Transform.Position) < 0.01f);
    }

    /// <summary>By a hand that isn't sure yet.</summary>
    [Theory]
    [InlineData(0.3f)]
    [InlineData(1)]
    [InlineData(3)]
    public void Moved_over_another_and_back_it_pushes_nothing(float seconds)
    {
        PhysicsComponent owl, robot;
        using (World.Enter())
        {
            robot = Figures.Robot.Spawn(new Vector3(0, k_top, 1.08f), 188).Get<PhysicsComponent>()!;
            owl = Figures.Owl.Spawn(new Vector3(0.25f, k_top, 1.16f), 198).Get<PhysicsComponent>()!;
        }
        Run(0.5f);
        Vector3 place = robot.Transform.Position;
        Take(owl);
        Vector2 start = Desk.Mouse;
        // Offsets from the first position of the mouse, not from the last one. The way goes onto
        // the robot, past it, back over it at several heights, and ends where it began.
        foreach (Vector2 way in (ReadOnlySpan<Vector2>)[new(-130, 0), new(-280, 20), new(-130, -20), new(-130, -90), new(-130, 30), new(0, 0)])
        {
            MoveMouse(start + way, seconds);
            Run(0.5f);
        }
        // Measured once at the end, so any push during the whole way counts.
        Assert.True(Vector3.Distance(place, robot.Transform.Position) < 0.01f, $"the robot was pushed from {place} to {robot.Transform.Position}");
    }

    /// <summary>
    /// In play mode the brick, laid on its side by 90 degrees, has to stand again: its upward
    /// direction has a height of 1. In the other mode the turn is the user's own and stays, which
    /// gives 0.
    /// </summary>
    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 0)]
    public void What_has_fallen_over_stands_up_in_the_hand_while_one_plays(bool isPlaying, float up)
    {
        using (World.Enter())
            GameSettings.Instance.SetEnablePlayMode(isPlaying);
        PhysicsComponent brick = Put(new Vector3(0.2f, k_top, 1));
        brick.Transform.Rotation = Rotation.FromEuler(0, 0, 90);
        Run(0.1f);
        Drag(brick, new Vector3(-0.2f, k_top, 1), 0.5f);
        Assert.Equal(up, brick.Transform.Up.Y, 0.01f);
    }

    [Fact]
    public void What_flies_past_is_caught()
    {
        PhysicsComponent brick = Put(new Vector3(-0.2f, k_top, 1));
        brick.GetRigidBody().Velocity = new Vector3(1, 2, 0);
        Run(0.1f);
        // The mouse jumps to the flying brick and presses without a frame between, so the place is
        // still right when the press is seen.
        Desk.Move(Desk.ToWindow(brick.Transform.Position));
        Desk.Press(Key.MouseLeft);
        Run(0.15f);
        // Held after 0.15 s although it was moving. Half a second later it also has to be under
        // the mouse.
        Assert.True(brick.GetRigidBody().IsKinematic);
        Run(0.5f);
        Assert.True(Vector2.Distance(Desk.Mouse, Desk.ToWindow(brick.Transform.Position)) < 20);
    }

    /// <summary>
    /// The wheel changes the distance along the line of sight, so the brick stays under the mouse
    /// while it comes nearer. The way back is given twice as many turns and must still end at the
    /// first place.
    /// </summary>
    [Fact]
    public void The_wheel_draws_a_held_thing_near_and_puts_it_back()
    {
        PhysicsComponent brick = Put(new Vector3(0.2f, k_top, 1.2f));
        Take(brick);
        Vector3 eye = World.Xr.Rig.Head.Position;
        float distance = Vector3.Distance(eye, brick.Transform.Position);
        Desk.Wheel(-6);
        Run(1);
        // Six turns take away between a fifth and a half of the distance.
        Assert.InRange(Vector3.Distance(eye, brick.Transform.Position), 0.5f * distance, 0.8f * distance);
        Assert.True(Vector2.Distance(Desk.Mouse, Desk.ToWindow(brick.Transform.Position)) < 20);
        Desk.Wheel(12);
        Run(1);
        // The brick is still held. Twelve turns after six would take it beyond its start, but the
        // table stops it within 3 cm of there.
        Assert.True(Vector3.Distance(new Vector3(0.2f, k_top, 1.2f), FootOf(brick)) < 0.03f, $"it is at {FootOf(brick)}");
    }

    /// <summary>It is held near its side, and its middle swings to the user.</summary>
    [Fact]
    public void A_large_thing_that_is_turned_comes_no_nearer()
    {
        NetworkObject large = PutLargeBox(new Vector3(-0.2f, 1.3f, 1.2f));
        // Presses at the right of the near face, away from the middle. Turning about this point
        // moves the centre of the box a long way.
        MoveMouse(Desk.ToWindow(large.Transform.Position + new Vector3(0.3f, 0.1f, -0.35f)), 0.2f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
        float depth = large.Transform.Position.Z;
        Desk.Press(Key.Right);
        Run(0.6f);
        Desk.Release(Key.Right);
        Run(1);
        // The limits are uneven on purpose: 20 cm away from the user are fine, but only 5 cm
        // towards him.
        Assert.InRange(large.Transform.Position.Z, depth - 0.05f, depth + 0.2f);
    }

    /// <summary>In the hand it is five times as large.</summary>
    [Fact]
    public void Who_waits_with_a_toy_over_the_sofa_sees_it_there_and_it_stays_where_it_is_let_go()
    {
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(0.065f, k_top, 1.075f));
        Take(robot);
        MoveMouse(Desk.ToWindow(new Vector3(0.25f, 0.47f, 3.03f)), 0.6f);
        Run(1.5f);
        Vector3 held = robot.Transform.Position;
        // Asked while the toy is still held. After one and a half seconds of rest it has gone to
        // the sofa by itself, without the wheel; the next test but one makes the same movement and
        // finds it still at the table after half a second.
        Assert.True(held.Z > 2.5f, $"it is held at {held}");
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        // The release changes nothing any more: what was shown in the hand is the final place.
        Assert.InRange(Vector3.Distance(held, robot.Transform.Position), 0, 0.02f);
    }

    /// <summary>There most places are far away.</summary>
    [Fact]
    public void On_the_meadow_a_toy_goes_to_its_place_as_soon_as_the_mouse_rests()
    {
        GoOutdoors();
        PhysicsComponent brick = Put(new Vector3(0.1f, k_top, 0.9f));
        Take(brick);
        MoveMouse(new Vector2(700, 330), 0.6f);
        Run(0.6f);
        // Reached in the hand, 0.6 s after the mouse has stopped. The table is nearer than z 2, so
        // the toy has left it.
        Assert.InRange(brick.Transform.Position.Z, 2, 5);
    }

    /// <summary>The mouse points a little above the edge, where a tall thing still stands.</summary>
    [Fact]
    public void From_the_far_edge_of_the_table_the_wheel_takes_it_on()
    {
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(0.065f, k_top, 1.075f));
        Take(robot);
        MoveMouse(Desk.ToWindow(new Vector3(0.25f, 0.47f, 3.03f)), 0.6f);
        Run(0.5f);
        // The state before the wheel: after half a second the robot is still held at the far edge
        // of the table. The turns then have to take it on from exactly here.
        Assert.InRange(robot.Transform.Position.Z, 1.3f, 1.5f);
        for (int i = 0; i < 12; i++)
        {
            Desk.Wheel(1);
            Run(0.1f);
        }
        Assert.True(robot.Transform.Position.Z > 2.5f, $"it is at {robot.Transform.Position}");
    }

    /// <summary>A thing is let go on its way back from afar, and the next one is pressed at once.</summary>
    [Theory]
    [InlineData(72)]
    [InlineData(10)]
    public void Another_thing_can_be_taken_while_the_last_one_comes_to_its_place(int framesPerSecond)
    {
        PhysicsComponent first = Put(new Vector3(0.3f, k_top, 1.1f)), second = Put(new Vector3(-0.2f, k_top, 1));
        Take(first);
        MoveMouse(Desk.ToWindow(new Vector3(0.6f, 0.6f, 3.2f)), 0.5f);
        for (int i = 0; i < 12; i++)
        {
            Desk.Wheel(1);
            Run(0.1f);
        }
        // The first brick has to be far away before it is brought back, otherwise it would have no
        // way left on which to be overtaken.
        Assert.True(first.Transform.Position.Z > 2.5f, $"it is at {first.Transform.Position}");
        // The frame time is changed only now, so that the first part is the same in both cases and
        // just the hurried part runs with long frames.
        FrameTime = 1f / framesPerSecond;
        var place = new Vector3(0.3f, k_top, 1);
        MoveMouse(Desk.ToWindow(place), 0.2f);
        // Too short for the brick to arrive. It is let go on the way, and the mouse is already on
        // the other brick before the next frame.
        Run(0.05f);
        Desk.Release(Key.MouseLeft);
        Desk.Move(Desk.ToWindow(second.Transform.Position));
        Run(0);
        Drag(second, new Vector3(-0.4f, k_top, 1.2f), 0.3f);
        // The first brick has to reach its own goal although the second was taken meanwhile.
        Assert.True(Vector3.Distance(place, FootOf(first)) < 2 * k_half, $"the first one lies at {FootOf(first)}");
        Assert.True(Vector3.Distance(new Vector3(-0.4f, k_top, 1.2f), FootOf(second)) < 2 * k_half, $"the second one lies at {FootOf(second)}");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_next_click_after_one_that_put_something_down_takes_another_thing_but_a_double_click_does_not(bool isDouble)
    {
        PhysicsComponent first = TakeByClick(), second = Put(new Vector3(0.3f, k_top, 1.1f));
        // For the double click the mouse is already on the second brick, and both clicks fall on
        // it. Otherwise the first click is on the bare table.
        MoveMouse(Desk.ToWindow(isDouble ? second.Transform.Position : new Vector3(-0.4f, k_top, 1.2f)), 0.2f);
        // The first round puts down what is held, the second one may take something. Each lasts
        // 0.08 s, close enough together to be a double click.
        for (int i = 0; i < 2; i++)
        {
            Desk.Press(Key.MouseLeft);
            Run(0.05f);
            Desk.Release(Key.MouseLeft);
            // Moving on between the clicks is what makes them two separate ones, although their
            // timing is the same.
            if (!isDouble)
                Desk.Move(Desk.ToWindow(second.Transform.Position));
            Run(0.03f);
        }
        Run(1);
        (Vector3 firstPlace, Vector3 secondPlace) = (first.Transform.Position, second.Transform.Position);
        // Tells what is in the hand: a held brick follows these 200 pixels, one that was put down
        // stays.
        MoveMouse(Desk.Mouse - new Vector2(200, 0), 0.3f);
        Run(0.5f);
        Assert.True(Vector3.Distance(firstPlace, first.Transform.Position) < 0.01f, $"the first one is at {first.Transform.Position}");
        // The second brick has to have moved by more than 10 cm exactly when the clicks were
        // separate ones.
        Assert.Equal(!isDouble, Vector3.Distance(secondPlace, second.Transform.Position) > 0.1f);
    }

    /// <summary>With another thing before it that it would have to pass.</summary>
    [Theory]
    [InlineData(0, 0.05f)]
    [InlineData(0, 0.12f)]
    [InlineData(0.09f, 0.05f)]
    [InlineData(-0.09f, 0.1f)]
    public void Resized_or_turned_before_another_it_does_not_leap(float aside, float above)
    {
        PhysicsComponent robot, owl;
        using (World.Enter())
        {
            robot = Figures.Robot.Spawn(new Vector3(0, k_top, 1.1f), 188).Get<PhysicsComponent>()!;
            owl = Figures.Owl.Spawn(new Vector3(0.35f, k_top, 0.9f), 198).Get<PhysicsComponent>()!;
        }
        Run(0.5f);
        Take(owl);
        // The collider of the beacon gives the box of the owl. Its centre is compared below, as
        // the position of the owl could stay while its body moves.
        Beacon box = owl.Get<Interactible>()!.GetBeacon()!;
        MoveMouse(Desk.ToWindow(new Vector3(aside, k_top + above, 1.1f)), 0.5f);
        Run(0.5f);
        // Smaller, larger, turned, larger, smaller: the changes of size cancel out, while each
        // comes at a different state of the owl.
        foreach (Key key in (ReadOnlySpan<Key>)[Key.LeftBracket, Key.RightBracket, Key.Right, Key.RightBracket, Key.LeftBracket])
        {
            Desk.Press(key);
            for (int i = 0; i < 12; i++)
            {
                Vector3 before = box.GetCollider().WorldBounds.Center;
                Run(0.05f);
                float way = Vector3.Distance(before, box.GetCollider().WorldBounds.Center);
                // At most 3 cm in 0.05 s, checked twelve times for each key. Giving way to the
                // robot is allowed, but it has to be gradual.
                Assert.True(way < 0.03f, $"{key} moves it by {way} m at once");
            }
            Desk.Release(key);
        }
        Assert.True(Vector3.Distance(new Vector3(0, k_top, 1.1f), robot.Transform.Position with { Y = k_top }) < 0.01f);
    }

    /// <summary>The mouse points at the sofa behind the table.</summary>
    [Theory]
    [InlineData(0.2f, 1)]
    [InlineData(0.6f, 1)]
    [InlineData(0.6f, 4)]
    [InlineData(2, 2)]
    public void Carried_over_the_far_edge_and_drawn_back_by_the_wheel_it_is_on_the_table_again(float seconds, int turns)
    {
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top, 1.1f));
        Take(brick);
        MoveMouse(Desk.ToWindow(new Vector3(0.6f, 0.6f, 3.2f)), seconds);
        for (int i = 0; i < 12; i++)
            Turn(1);
        Run(1);
        // Past the edge and over the sofa before the way back begins.
        Assert.True(brick.Transform.Position.Z > 2, $"it is at {brick.Transform.Position}");
        float depth = brick.Transform.Position.Z;
        // Turns the wheel back until the brick is again at the depth of the table. Fast turns of 4
        // and slow ones of 1 have to take the same way.
        while (depth > 1.2f)
        {
            Turn(-turns);
            // The brick may stand still for a while but not go back by more than 1 cm, and it may
            // not come closer to the user than z 0.3.
            Assert.InRange(brick.Transform.Position.Z, 0.3f, depth + 0.01f);
            depth = brick.Transform.Position.Z;
        }
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(1);
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);

        // One movement of the wheel and the time that it takes. Its parameter hides the number of
        // turns from the theory.
        void Turn(float turns)
        {
            Desk.Wheel(turns);
            Run(0.1f);
        }
    }

    /// <summary>Halfway back from the sofa, and at the user's feet.</summary>
    [Theory]
    [InlineData(0.6f, 0.6f, 3.2f, 12, -4, 0.475f)]
    [InlineData(0.6f, 0.6f, 3.2f, 12, -8, k_top)]
    [InlineData(0.1f, k_top, 0.85f, 0, -4, k_top)]
    [InlineData(-0.3f, k_top, 1.2f, 0, -10, k_top)]
    public void Let_go_where_nothing_in_sight_would_carry_it_it_comes_to_what_is_nearest(float x, float y, float z, int away, int back, float ground)
    {
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top, 1.1f));
        Take(brick);
        MoveMouse(Desk.ToWindow(new Vector3(x, y, z)), 0.6f);
        // The signed number holds both the direction and the count: 12 and then -4 mean twelve
        // single turns away and four back. A 0 skips the first part.
        foreach (int turns in (ReadOnlySpan<int>)[away, back])
            for (int i = 0; i < Math.Abs(turns); i++)
            {
                Desk.Wheel(Math.Sign(turns));
                Run(0.1f);
            }
        Run(0.5f);
        Vector3 held = brick.Transform.Position;
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        // After four turns back the sofa is still the nearest, at 0.475; after eight it is the
        // table. The message names where the brick was held, as that decides which of them is
        // nearer.
        Assert.True(MathF.Abs(FootOf(brick).Y - ground) < 0.01f, $"let go at {held}, it lies at {FootOf(brick)}");
    }

    [Fact]
    public void What_another_thing_would_partly_hide_is_held_before_that_and_put_behind_it()
    {
        // The large brick has size 2, so its foot is given k_half too high and it stands on the
        // table. The goal lies behind it, at z 1.25.
        PhysicsComponent brick = Put(new Vector3(0.1f, k_top, 0.75f)), large = Put(new Vector3(0, k_top + k_half, 1));
        large.Transform.LocalScale = new Vector3(2);
        var place = new Vector3(0.14f, k_top, 1.25f);
        Take(brick);
        MoveMouse(Desk.ToWindow(place + new Vector3(0, k_half, 0)), 0.5f);
        Run(0.5f);
        // In the hand the brick is nearer than the middle of the large one, so it can be seen.
        // Only the release takes it behind that, where the mouse points.
        Assert.True(brick.Transform.Position.Z < 1, $"it is held at {brick.Transform.Position}");
        Desk.Release(Key.MouseLeft);
        Run(1);
        Assert.True(Vector3.Distance(place, FootOf(brick)) < 2 * k_half, $"it lies at {FootOf(brick)}");
    }

    [Fact]
    public void Carried_past_what_hangs_near_the_eyes_it_does_not_come_before_them()
    {
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(-0.3f, k_top, 1));
        Vector3 eye, place = new(0.3f, k_top, 1.3f);
        using (World.Enter())
        {
            eye = GameCamera.main.Transform.Position;
            // As thin as a word: nothing can be put on it.
            Transform near = Brick.SpawnPlain().Transform;
            (near.Position, near.LocalScale) = (eye + 0.45f * Vector3.Normalize(place - eye), new Vector3(1, 1, 0.1f));
        }
        // The thin plate hangs 0.45 m from the eye on the line to the goal, so the mouse passes
        // over it. These frames let it take its place before the robot is taken.
        Run(0.3f);
        Take(robot);
        MoveMouse(Desk.ToWindow(place), 0.5f);
        Run(1);
        // At least 0.6 m, which is farther than the plate. The robot went past behind it instead
        // of coming to its front side.
        Assert.InRange(Vector3.Distance(eye, robot.Transform.Position), 0.6f, 2);
    }

    /// <summary>It is a metre wide, and small things stand on the table.</summary>
    [Theory]
    [InlineData(0, 0.9f)]
    [InlineData(-0.3f, 0.7f)]
    [InlineData(0.4f, 1.4f)]
    public void A_large_thing_never_comes_before_the_eyes(float x, float z)
    {
        // The centre of a cube of size 10 that stands on the floor, which is at height 0.
        var floor = new Vector3(-1.4f, 10 * k_half, 2.6f);
        // Put adds k_half to the foot that it is given, so taking it off here brings the centre
        // exactly to the wanted point.
        PhysicsComponent large = Put(floor - new Vector3(0, k_half, 0)), small = Put(new Vector3(0, k_top, 0.9f));
        large.Transform.LocalScale = new Vector3(10);
        Take(large);
        foreach (Vector3 place in (ReadOnlySpan<Vector3>)[new(x, k_top, z), floor])
        {
            // A fortieth of the way to the goal. The second round leads from there back to the
            // floor where the cube began.
            Vector2 way = (Desk.ToWindow(place) - Desk.Mouse) / 40;
            for (int i = 0; i < 80; i++)
            {
                // The mouse moves for 40 frames and rests for another 40, so that the thing can
                // also catch up while it is watched.
                if (i < 40)
                    Desk.Move(Desk.Mouse + way);
                Run(0);
                // Checked in each frame and not just at the end, because the cube could come
                // before the eyes for a moment only.
                Assert.True(large.Transform.Position is { Y: > 0.4f, Z: > 2 }, $"it is at {large.Transform.Position}");
            }
        }
        Desk.Release(Key.MouseLeft);
        Run(1);
        Assert.True(Vector3.Distance(floor, large.Transform.Position) < 0.3f, $"it lies at {large.Transform.Position}");
        // The small brick on the table has not been knocked off while the cube was led over it.
        Assert.Equal(k_top, FootOf(small).Y, 0.01f);
    }

    /// <summary>It is as large as half the table and doesn't fall.</summary>
    [Theory]
    [InlineData(-0.3f, 0.7f)]
    [InlineData(0.1f, 0.9f)]
    [InlineData(0.4f, 1.3f)]
    public void Carried_over_a_full_table_a_large_thing_hangs_above_the_others_in_the_picture(float x, float z)
    {
        PhysicsComponent[] others = [Put(new Vector3(-0.3f, k_top, 0.8f)), Put(new Vector3(0.1f, k_top, 0.9f)), Put(new Vector3(0.4f, k_top, 1.2f))];
        Vector3[] places = Array.ConvertAll(others, FootOf);
        NetworkObject large = PutLargeBox(new Vector3(-1.2f, 0.4f, 2.9f));
        Take(large);
        MoveMouse(Desk.ToWindow(new Vector3(x, k_top, z)), 0.5f);
        Run(1.2f);
        Desk.Release(Key.MouseLeft);
        Run(0.5f);
        Vector3 place = large.Transform.Position;
        // Pairs each brick with its earlier place. None may have moved by more than 1 cm, whether
        // the large thing passed above or was let go.
        Assert.All(others.Zip(places), pair => Assert.InRange(Vector3.Distance(pair.Second, FootOf(pair.First)), 0, 0.01f));
        // A window height above 0 means that its middle is not past the upper edge of the picture,
        // where it could end by rising above the others.
        Assert.True(Desk.ToWindow(place).Y > 0 && place.Z > 1, $"it hangs at {place}");
        // The mouse has to be between the left and the right side of the box, 0.35 to each side of
        // its middle. So it gave way upwards and not sideways.
        Assert.InRange(Desk.Mouse.X, Desk.ToWindow(place - new Vector3(0.35f, 0, 0)).X, Desk.ToWindow(place + new Vector3(0.35f, 0, 0)).X);
    }

    [Theory]
    [InlineData(-0.2f)]
    [InlineData(0.2f)]
    public void Led_over_a_full_table_a_large_model_stays_under_the_mouse(float x)
    {
        foreach (float aside in (ReadOnlySpan<float>)[-0.25f, 0, 0.25f, 0.5f])
            PutFigure(Figures.Robot, new Vector3(aside, k_top, 1.05f));
        NetworkObject large = PutLargeBox(new Vector3(-0.65f, k_top + 0.201f, 1), new Vector3(4));
        // The pressed point as seen from the middle of the box: low on its near face. It is used
        // again at the end, since this point and not the middle has to stay near the mouse.
        var toPressed = new Vector3(0, -0.14f, -0.2f);
        MoveMouse(Desk.ToWindow(large.Transform.Position + toPressed), 0.2f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
        MoveMouse(Desk.ToWindow(new Vector3(x, k_top, 1.2f)), 0.4f);
        Run(0.5f);
        Assert.InRange(Vector2.Distance(Desk.Mouse, Desk.ToWindow(large.Transform.Position + toPressed)), 0, 60);
    }

    /// <summary>There is room, but nobody would see it.</summary>
    [Fact]
    public void Led_beneath_the_table_a_large_thing_rises_to_above_it()
    {
        // The box hangs high up and is just measured there. The search below asks about another
        // place without moving it.
        NetworkObject large = PutLargeBox(new Vector3(0, 3, 1), new Vector3(7.6f));
        using World.Visit visit = World.Enter();
        var surroundings = new Surroundings();
        HeldThing held = HeldThing.Measure(large.Get<Interactible>()!, Quaternion.Identity, Vector3.Zero, []);
        // Has to come before the question: it gathers what is around for this thing, on which the
        // search for a way relies.
        surroundings.LookFor(held);
        Vector3 place = new(0.16f, 0.4f, 1.41f);
        float? way = surroundings.FindWayBack(held, place, Vector3.UnitY, isRising: true);
        // No way at all is a good answer. If there is one, it has to end above the table: the
        // height of the place, 0.4, plus the way.
        Assert.True(way is null || place.Y + way > k_top, $"it rises by {way} m");
    }

    /// <summary>On its way it passes before them.</summary>
    [Fact]
    public void A_model_that_rests_in_the_hand_behind_toys_stays_there_when_it_is_let_go()
    {
        PutFigure(Figures.Robot, new Vector3(0.59f, k_top, 1.42f));
        PutFigure(Figures.Owl, new Vector3(0.5f, k_top, 1.05f));
        NetworkObject model = PutLargeBox(new Vector3(-0.5f, k_top + 0.196f, 0.9f), new Vector3(3.9f));
        Take(model.Get<Interactible>()!);
        MoveMouse(Desk.ToWindow(new Vector3(0.59f, k_top + 0.1f, 1.35f)), 0.5f);
        Run(1.5f);
        // Recorded after the model has rested for one and a half seconds behind the two figures.
        // The release may not take it elsewhere, even though it passed before them on its way.
        Vector3 held = model.Transform.Position;
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.InRange(Vector3.Distance(held, model.Transform.Position), 0, 0.02f);
    }

    /// <summary>It doesn't fall. Held near its top, its lower parts would come down before the table, or on what stands there.</summary>
    [Theory]
    [InlineData(3.9f, 3.9f, -0.5f, 0.05f, 1.05f)]
    [InlineData(3.9f, 3.9f, -0.5f, 0.4f, 0.72f)]
    [InlineData(4.6f, 0.1f, 0.2f, 0.07f, 0.72f)]
    public void Let_go_over_the_table_a_large_model_or_picture_stands_on_that(float height, float depth, float start, float x, float z)
    {
        PhysicsComponent[] toys =
        [
            PutFigure(Figures.Robot, new Vector3(0.05f, k_top, 1.05f)), PutFigure(Figures.Robot, new Vector3(0.5f, k_top, 0.98f)),
            PutFigure(Figures.Owl, new Vector3(0.25f, k_top, 1.05f)), Put(new Vector3(0.04f, k_top, 0.82f))
        ];
        Vector3[] places = Array.ConvertAll(toys, static toy => toy.Transform.Position);
        // Half the height in metres, from which the start, the pressed point and the final check
        // are all derived.
        float half = height * k_half;
        // Something thinner than 1 counts as the picture and starts at the front edge; the deep
        // model starts farther back, where there is room for it.
        NetworkObject model = PutLargeBox(new Vector3(start, k_top + half + 0.001f, depth < 1 ? 0.72f : 1.2f), new Vector3(height, height, depth));
        // Presses near the top of the front: 60 percent of the way up from the middle, and half
        // the depth towards the user.
        MoveMouse(Desk.ToWindow(model.Transform.Position + new Vector3(0, 0.6f * half, -depth * k_half)), 0.2f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
        MoveMouse(Desk.ToWindow(new Vector3(x, k_top, z)), 0.5f);
        Run(0.5f);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Vector3 place = model.Transform.Position;
        // Taking half the height off the centre gives the foot, which has to be at the table. The
        // last condition makes sure that it has moved at all and was not simply left at its start.
        Assert.True(MathF.Abs(place.Y - half - k_top) < 0.01f && MathF.Abs(place.X - x) < 0.7f && place.X != start, $"it is at {place}");
        Assert.All(toys.Zip(places), static pair => Assert.InRange(Vector3.Distance(pair.Second, pair.First.Transform.Position), 0, 0.01f));
    }

    /// <summary>Its upper side is at the height of the eyes.</summary>
    [Fact]
    public void Who_points_at_a_large_thing_that_hangs_there_finds_what_he_lets_go()
    {
        NetworkObject large = PutLargeBox(new Vector3(0.1f, 1.35f, 1.4f));
        PhysicsComponent brick = Put(new Vector3(-0.5f, k_top, 0.9f));
        // Points at the upper part of the front of the box, above which the brick could come to
        // lie out of sight.
        DragOver(brick, large.Transform.Position + new Vector3(0, 0.3f, -0.35f));
        Vector3 place = brick.Transform.Position;
        using World.Visit visit = World.Enter();
        // Asks whether the large box itself hides the brick. Being in the picture is checked next,
        // as a brick behind the camera would not be hidden either.
        bool isSeen = SightLine.IsClear(World, GameCamera.main.Transform.Position, place, collider => collider.SceneObject.IsBelow(large.SceneObject));
        Assert.True(isSeen && GameCamera.main.HasInPicture(place), $"it is at {place}");
    }

    /// <summary>It would press that down, which would slip away from below it.</summary>
    [Fact]
    public void What_hangs_in_the_air_has_no_room_where_it_touches_something_below()
    {
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        NetworkObject large = PutLargeBox(new Vector3(0, 2, 1));
        using World.Visit visit = World.Enter();
        var surroundings = new Surroundings();
        HeldThing held = HeldThing.Measure(large.Get<Interactible>()!, Quaternion.Identity, Vector3.Zero, []);
        surroundings.LookFor(held);
        // The position at which the foot of the large box would exactly touch the top of the
        // brick. ToFoot leads from the position to the foot, so it is taken off.
        Vector3 above = brick.Transform.Position + new Vector3(0, k_half, 0) - held.ToFoot;
        // With a margin of 0 the border is exact: 2 mm above the brick there is room, and half a
        // millimetre into it there is none.
        Assert.True(surroundings.IsFree(held, above + new Vector3(0, 0.002f, 0), margin: 0));
        Assert.False(surroundings.IsFree(held, above - new Vector3(0, 0.0005f, 0), margin: 0));
    }

    /// <summary>Its lower parts would come down before the table.</summary>
    [Theory]
    [InlineData(-0.57f)]
    [InlineData(0.1f)]
    [InlineData(0.69f)]
    public void Put_on_the_front_edge_of_the_table_a_large_thing_stands_on_that(float x)
    {
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(0.3f, k_top, 1.1f));
        float height = robot.Transform.Position.Y;
        DragOver(robot, new Vector3(x, k_top, 0.68f));
        Assert.Equal(height, robot.Transform.Position.Y, 0.01f);
        // The robot may shift by 15 cm to stand firmly, but it has to stay near the pointed part
        // of the edge.
        Assert.InRange(robot.Transform.Position.X, x - 0.15f, x + 0.15f);
    }

    /// <summary>
    /// The owl is let go far above the robot, straight over it or a little aside. It may stand on
    /// it or beside it; what matters is that neither of them falls over.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.07f)]
    public void Let_go_high_above_another_it_is_put_down_and_both_stand(float aside)
    {
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(0, k_top, 1.1f)), owl = PutFigure(Figures.Owl, new Vector3(0.35f, k_top, 1.1f));
        DragOver(owl, new Vector3(aside, 1.55f, 1.1f));
        // An upward component above 0.99 means nearly upright, and a position above the table
        // rules out the floor.
        Assert.All([robot, owl], static thing => Assert.True(thing.Transform.Up.Y > 0.99f && thing.Transform.Position.Y > k_top, $"it is at {thing.Transform.Position}"));
        Assert.InRange(owl.Transform.Position.X, aside - 0.25f, aside + 0.25f);
    }

    /// <summary>Just below it, two figures would hide its ends.</summary>
    [Fact]
    public void What_is_let_go_before_the_wall_comes_down_to_where_all_of_it_is_seen()
    {
        PutFigure(Figures.Robot, new Vector3(0.06f, k_top, 1.07f));
        PutFigure(Figures.Owl, new Vector3(0.32f, k_top, 1.16f));
        PhysicsComponent car;
        using (World.Enter())
            car = SpawnToy(ToysItems.FlyingCar, new Vector3(0.04f, k_top + 0.05f, 0.85f), 90);
        Run(1);
        // Points at the wall high above the table, so the place below is left to the program. The
        // robot and the owl stand there and could cover parts of the car.
        DragOver(car, new Vector3(0.256f, 1.1f, 3.9f));
        using World.Visit visit = World.Enter();
        const float body = 0.95f;
        Bounds box = car.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
        // Shrinks the box to 95 percent about its middle, so that its corners are less far out in
        // the empty space around the car.
        box = new Bounds(box.Center, box.Extents * body);
        // Counts the corners, eight of them, to which the view is blocked. The colliders of the
        // car are left out, since it would otherwise hide its own far corners.
        int hidden = Enumerable.Range(0, 8).Count(i =>
            !SightLine.IsClear(World, GameCamera.main.Transform.Position, box.Corner(i), part => !part.SceneObject.IsBelow(car.SceneObject)));
        // One hidden corner is accepted. The height keeps the car from being seen whole just
        // because it fell to the floor.
        Assert.True(hidden < 2 && box.Min.Y > k_top - 0.01f, $"{hidden} corners of {box} are hidden");
    }

    /// <summary>It is held by its farther thing. The nearer one would be below the picture there, and past the edge of the table.</summary>
    [Fact]
    public void A_group_is_seen_whole_and_lands_where_it_is_held()
    {
        (PhysicsComponent far, PhysicsComponent near) = PutGroup(new Vector3(0, k_top, 1.07f), new Vector3(0, k_top, 0.85f));
        // Taking one child takes the group. The nearer one follows at a fixed distance, and it is
        // the one that could leave the picture.
        Take(far);
        MoveMouse(Desk.ToWindow(new Vector3(0.45f, k_top + k_half, 0.8f)), 0.5f);
        Run(1);
        Vector3 held = near.Transform.Position;
        using (World.Enter())
            Assert.True(GameCamera.main.HasInPicture(held) && GameCamera.main.HasInPicture(far.Transform.Position), $"it is held at {held}");
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        // Compares the nearer brick and not the held one, as a group that lands differently would
        // show there as well.
        Assert.InRange(Vector3.Distance(held, near.Transform.Position), 0, 0.02f);
    }

    /// <summary>It is held by its right side, then by its left one, and there is room for it only at both ends of the table and behind the toys.</summary>
    [Fact]
    public void A_large_thing_comes_to_one_place_wherever_it_is_held()
    {
        PutFigure(Figures.Robot, new Vector3(0.06f, k_top, 1.07f));
        PutFigure(Figures.Owl, new Vector3(0.32f, k_top, 1.16f));
        PutFigure(Figures.Snail, new Vector3(-0.2f, k_top, 1.05f));
        Put(new Vector3(0.04f, k_top, 0.85f));
        Put(new Vector3(0.5f, k_top, 1.07f));
        PhysicsComponent large = Put(new Vector3(-0.6f, k_top, 1.2f));
        large.Transform.LocalScale = new Vector3(4);
        Run(0.5f);
        // A spot near the front edge with no room for a brick of size 4, so a place has to be
        // searched for.
        var pointed = new Vector3(0.2f, k_top, 0.72f);
        DragBy(0.15f);
        Vector3 first = large.Transform.Position;
        // Brings the brick back to the left side, so that the second drag starts from much the
        // same situation as the first.
        Drag(large, new Vector3(-0.6f, k_top, 0.9f), 0.5f);
        DragBy(-0.15f);
        // The pressed side differs by 0.3 m between the two drags. The place found may not: it
        // depends on where the mouse points and not on where the thing is held.
        Assert.True(Vector3.Distance(first, large.Transform.Position) < 0.05f, $"first it stood at {first}, then at {large.Transform.Position}");

        // Presses on the near face of the brick, the given distance right of its middle, and leads
        // it to the same spot each time. The long rests let it settle in the hand and again after
        // the release.
        void DragBy(float side)
        {
            MoveMouse(Desk.ToWindow(large.Transform.Position + new Vector3(side, 0, -0.2f)), 0.3f);
            Run(0.3f);
            Desk.Press(Key.MouseLeft);
            Run(0.3f);
            MoveMouse(Desk.ToWindow(pointed), 0.5f);
            Run(1);
            Desk.Release(Key.MouseLeft);
            Run(2);
        }
    }

    /// <summary>The row is longer than the group is deep, and goes all across the table.</summary>
    [Fact]
    public void A_group_comes_to_near_room_for_its_things_though_others_stand_between_them()
    {
        // Five bricks from front to back at x 0. They divide the table, so the two things of the
        // group have to stand on different sides of the row.
        foreach (float z in (ReadOnlySpan<float>)[0.75f, 0.9f, 1.05f, 1.2f, 1.35f])
            Put(new Vector3(0, k_top, z));
        Put(new Vector3(0.23f, k_top, 1.05f));
        (PhysicsComponent left, PhysicsComponent right) = PutGroup(new Vector3(0.4f, k_top, 1.05f), new Vector3(0.8f, k_top, 1.05f));
        // The second brick of the group is 0.4 to the right of the first. With the first at -0.17
        // it would come to 0.23, just where another brick stands, so the group has to shift a
        // little.
        var wanted = new Vector3(-0.17f, k_top, 1.05f);
        Drag(left, wanted, 0.5f);
        Run(1);
        Assert.True(Vector3.Distance(wanted, FootOf(left)) < 0.2f, $"it stands at {FootOf(left)} and {FootOf(right)}");
        Assert.Equal(k_top, FootOf(right).Y, 0.01f);
    }

    /// <summary>
    /// Builds a group of two bricks whose feet are at the given places, and returns them in that
    /// order. The bricks are adopted while the group is being edited, and the editing ends before
    /// anything is taken, so that they move as one afterwards.
    /// </summary>
    private (PhysicsComponent, PhysicsComponent) PutGroup(Vector3 first, Vector3 second)
    {
        PhysicsComponent[] bricks;
        using (World.Enter())
        {
            // The group has its origin midway between the two, and each brick is adopted at its
            // place relative to that.
            Vector3 place = Vector3.Lerp(first, second, 0.5f);
            var group = ItemManager.Instance.Spawn((int)InternalItems.EmptyGroup, ItemType.Internal, place, Quaternion.Identity, 0)!.Get<GroupController>()!;
            // Lets the new group run for some frames before it is edited.
            Run(0.1f);
            group.EditingStarted();
            bricks = [Brick.Spawn(first + Vector3.UnitY * k_half), Brick.Spawn(second + Vector3.UnitY * k_half)];
            foreach (PhysicsComponent brick in bricks)
                group.AdoptChild(brick.Get<NetworkObject>(), group.Transform.ToLocalPoint(brick.Transform.Position), Quaternion.Identity, Vector3.Zero);
            Run(0.5f);
            group.EditingFinished();
        }
        Run(1);
        return (bricks[0], bricks[1]);
    }

    /// <summary>Its head is before its feet, and its tail behind them.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(90)]
    [InlineData(180)]
    public void Put_on_a_dragon_a_thing_does_not_tip_that_over(float turn)
    {
        PhysicsComponent dragon;
        using (World.Enter())
            dragon = SpawnToy(ToysItems.BlueDragon, new Vector3(0.05f, k_top + 0.02f, 1.25f), turn);
        Run(1);
        PhysicsComponent owl = PutFigure(Figures.Owl, new Vector3(0.35f, k_top, 1.1f));
        Vector3 place = dragon.Transform.Position;
        DragOver(owl, place + new Vector3(0, 0.16f, 0));
        // The dragon has to remain upright and within 1 cm of its place. Both are needed, as it
        // could slide without tipping.
        Assert.True(dragon.Transform.Up.Y > 0.99f && Vector3.Distance(place, dragon.Transform.Position) < 0.01f, $"from {place} it went to {dragon.Transform.Position}");
        Assert.True(owl.Transform.Up.Y > 0.99f && owl.Transform.Position.Y > k_top, $"it is at {owl.Transform.Position}");
    }

    /// <summary>They are no body that could touch something.</summary>
    [Fact]
    public void A_dragon_is_taken_by_its_wings()
    {
        PhysicsComponent dragon = PutToy(ToysItems.BlueDragon, new Vector3(0, k_top + 0.02f, 1.1f), 180);
        // Each wing is tried in turn, pointed at through the middle of what is drawn, since there
        // is no collider to measure.
        foreach (SceneObject wing in dragon.Get<AnimalController>()!.m_wings)
        {
            Desk.Move(Desk.ToWindow(wing.GetBelow<MeshRenderer>()!.WorldBounds.Center));
            Run(0.4f);
            Desk.Press(Key.MouseLeft);
            Run(0.3f);
            // Checked while the button is down. After it the dragon is let go and rests for a
            // second, so that the next wing is pointed at where it really is.
            Assert.True(dragon.Get<Interactible>()!.IsInHand);
            Desk.Release(Key.MouseLeft);
            Run(1);
        }
    }

    /// <summary>The robot is tall and heavy: on the wing, above the rear wheels, it would stand until somebody bumps into the table.</summary>
    [Theory]
    [InlineData(-0.65f, 0.92f, 0.88f)]
    [InlineData(-0.555f, 1.02f, 0.765f)]
    public void Put_on_an_airplane_a_thing_stands_firmly(float x, float y, float z)
    {
        PhysicsComponent airplane, robot = PutFigure(Figures.Robot, new Vector3(0.06f, k_top, 1.07f));
        using (World.Enter())
            airplane = SpawnToy(ToysItems.Cessna, new Vector3(-0.53f, k_top + 0.06f, 0.77f), 0);
        Run(1);
        DragOver(robot, new Vector3(x, y, z));
        // A gentle push towards the user in place of a bump into the table. Who stands firmly
        // bears it; the two seconds after it show the fall of one that does not.
        robot.SceneObject.Get<RigidBody>()!.Velocity = new Vector3(0, 0, -0.12f);
        Run(2);
        Assert.All([airplane, robot], static thing =>
            Assert.True(thing.Transform.Up.Y > 0.99f && thing.Transform.Position.Y > k_top, $"it is at {thing.Transform.Position}"));
    }

    /// <summary>The mouse rests before the button is let go, but the program sees both in one long frame.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.05f)]
    [InlineData(0.1f)]
    public void Let_go_on_a_card_that_speaks_of_something_else_it_stands_behind_that(float seconds)
    {
        PhysicsComponent brick = Put(new Vector3(0.4f, k_top, 1));
        Run(1);
        // The leftmost of the cards, as the one with the smallest x. Its place is turned into a
        // pixel once, before the brick is taken.
        Vector2 card = Desk.ToWindow(World.FindAll<CardKey>().MinBy(static key => key.Transform.Position.X)!.Transform.Position);
        Take(brick);
        MoveMouse(card, 0.6f);
        // The rest before the release. With 0 the button goes up right after the movement, so that
        // there is no time to find out what the mouse rests on.
        Run(seconds);
        Desk.Release(Key.MouseLeft);
        Run(2);
        Assert.InRange(Vector2.Distance(card, Desk.ToWindow(brick.Transform.Position)), 0, 120);
    }

    [Fact]
    public void A_program_that_stalls_throws_nothing()
    {
        PhysicsComponent brick = Put(new Vector3(0.3f, k_top, 1.1f));
        Take(brick);
        var place = new Vector3(-0.3f, k_top, 1.1f);
        Desk.Move(Desk.ToWindow(place));
        // One single frame of 0.1 s holds the whole movement of 0.6 m. Taken as a speed that would
        // be 6 m/s, but the brick has to come to the place and not be thrown.
        Step(1, 0.1f);
        Desk.Release(Key.MouseLeft);
        Run(2);
        Assert.True(Vector3.Distance(place, FootOf(brick)) < 2 * k_half, $"it lies at {FootOf(brick)}");
    }

    /// <summary>On the line of sight it would come through the table.</summary>
    [Theory]
    [InlineData(-0.03f, 0.93f)]
    [InlineData(0.3f, 1.1f)]
    [InlineData(0.2f, 1.35f)]
    public void Brought_back_fast_from_the_sofa_it_does_not_leap(float x, float z)
    {
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(0.3f, k_top, 1.1f));
        Take(robot);
        MoveMouse(Desk.ToWindow(new Vector3(0.6f, 0.6f, 3.2f)), 0.5f);
        for (int i = 0; i < 12; i++)
        {
            Desk.Wheel(1);
            Run(0.1f);
        }
        Assert.True(robot.Transform.Position.Z > 2.5f, $"it is at {robot.Transform.Position}");
        // The way back takes 0.15 s, so the robot is still far behind when the mouse has arrived.
        // The frames that follow are where a leap would occur.
        MoveMouse(Desk.ToWindow(new Vector3(x, k_top, z)), 0.15f);
        for (int i = 0; i < 72; i++)
        {
            Vector3 place = robot.Transform.Position;
            Run(0);
            // The limit holds for each single frame, at most 0.2 m.
            Assert.InRange(Vector3.Distance(place, robot.Transform.Position), 0, 0.2f);
        }
        // After these frames the robot is back above the table, so the small steps also brought it
        // there in time.
        Assert.True(robot.Transform.Position.Z < 1.5f, $"it is at {robot.Transform.Position}");
    }

    /// <summary>
    /// The centres of the two are 0.18 apart. Even unturned bricks would need 0.2 between their
    /// centres to let a third one in, so the exact middle is not free and a gap has to be found
    /// beside it.
    /// </summary>
    [Theory]
    [InlineData(20)]
    [InlineData(45)]
    [InlineData(70)]
    public void Put_between_two_turned_things_it_stands_in_the_nearest_gap(float turn)
    {
        PhysicsComponent[] others = [Put(new Vector3(-0.09f, k_top, 1.1f)), Put(new Vector3(0.09f, k_top, 1.1f))];
        foreach (PhysicsComponent other in others)
            other.Transform.Rotation = Rotation.FromEuler(0, turn, 0);
        PhysicsComponent brick = Put(new Vector3(0.4f, k_top, 0.9f));
        Vector3[] places = Array.ConvertAll(others, FootOf);
        Drag(brick, new Vector3(0, k_top, 1.1f), 0.5f);
        Assert.Equal(k_top, FootOf(brick).Y, 0.003f);
        // At least 2 cm from the middle, because it does not fit there, and no farther than 17 cm,
        // so that it is the nearest gap.
        Assert.InRange(Vector3.Distance(new Vector3(0, k_top, 1.1f), FootOf(brick)), 0.02f, 0.17f);
        Assert.All(places.Zip(others), static pair => Assert.InRange(Vector3.Distance(pair.First, FootOf(pair.Second)), 0, 0.003f));
    }

    [Fact]
    public void It_goes_along_with_a_person_who_walks()
    {
        PhysicsComponent brick = Put(new Vector3(0.2f, k_top, 0.9f));
        Take(brick);
        // The place of the brick as seen from the head. It has to remain the same while the person
        // walks back and then aside, although the mouse rests.
        Vector3 before = brick.Transform.Position - World.Xr.Rig.Head.Position;
        foreach (Key key in (ReadOnlySpan<Key>)[Key.S, Key.D])
        {
            Desk.Press(key);
            Run(0.4f);
            Desk.Release(key);
            Run(0.2f);
            Assert.True(Vector3.Distance(before, brick.Transform.Position - World.Xr.Rig.Head.Position) < 0.01f);
        }
    }

    /// <summary>Above the table, and beside it.</summary>
    [Theory]
    [InlineData(0.2f, 0)]
    [InlineData(0.5f, 0.6f)]
    public void Whoever_stands_still_after_a_walk_sees_where_the_thing_will_stand(float back, float aside)
    {
        PhysicsComponent brick = Put(new Vector3(0.2f, k_top, 0.9f));
        Take(brick);
        // Walks back and then to the side for the given times. With 0 the second key is pressed
        // and released almost at once, which leaves the person above the table's side of the room.
        foreach ((Key key, float seconds) in (ReadOnlySpan<(Key, float)>)[(Key.S, back), (Key.D, aside)])
        {
            Desk.Press(key);
            Run(seconds);
            Desk.Release(key);
        }
        Run(1);
        // Without a ring the brick itself is already where it will stand, so its own foot is taken
        // as the promise.
        Vector3 shown = Ring ?? FootOf(brick);
        Desk.Release(Key.MouseLeft);
        Run(1.5f);
        Assert.InRange(Vector3.Distance(shown, FootOf(brick)), 0, 0.03f);
    }

    [Fact]
    public void Taken_it_does_not_stir_and_a_flick_throws_it()
    {
        PhysicsComponent brick = Put(new Vector3(0.1f, k_top, 1));
        Vector3 place = FootOf(brick);
        Take(brick);
        // Taking alone may not shift the brick, not even by a millimetre.
        Assert.True(Vector3.Distance(place, FootOf(brick)) < 0.001f);

        Vector2 start = Desk.Mouse;
        for (int i = 1; i <= 12; i++)
        {
            // The way grows with the square of the step, so the mouse speeds up: 62.5 pixels after
            // 6 steps, 250 after 12. It is fastest at the moment of the release.
            Desk.Move(start - new Vector2(0, 250 * i * i / 144f));
            Run(0);
        }
        Desk.Release(Key.MouseLeft);
        Run(0.05f);
        Vector3 velocity = brick.GetVelocity();
        // The throw goes up and away from the user, and has an upper limit so that a flick does
        // not shoot the brick off.
        Assert.True(velocity is { Y: > 0.5f, Z: > 1 } && velocity.Length() < 8, $"it leaves with {velocity}");
        Run(2);
        Assert.True(FootOf(brick) is { Y: < 0.5f, Z: > 2 }, $"it lies at {FootOf(brick)}");
    }

    /// <summary>Over a brick and over an airplane, on which it can't stand.</summary>
    [Fact]
    public void Led_by_a_game_controller_it_passes_others_and_comes_to_stand_where_the_ring_is()
    {
        PhysicsComponent brick = Put(new Vector3(-0.2f, k_top, 1));
        PhysicsComponent[] others = [Put(new Vector3(0, k_top, 1)), PutToy(ToysItems.Biplane, new Vector3(0.4f, 0.98f, 1), 193)];
        Run(0.5f);
        // For the airplane FootOf is not its real foot but a point at a fixed distance from its
        // position. That is enough to compare before and after.
        Vector3[] places = [.. others.Select(FootOf)];
        SimulatedGamepad pad = PointByPadAt(brick);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.Y, new Vector2(1, 0));
        // Leads to the right until the brick is over the airplane at x 0.4. A frame runs in each
        // round, so the stick goes on working.
        while (brick.Transform.Position.X < 0.4f)
            Run(0);
        pad.LeftStick = Vector2.Zero;
        Run(0.5f);
        // Read while the button is still held and after the stick has come to rest. It can be
        // empty, which is checked first below.
        Vector3? shown = Ring;
        pad.Buttons = GamepadButtons.None;
        Run(2);
        Assert.NotNull(shown);
        Assert.InRange(Vector3.Distance(shown.Value, FootOf(brick)), 0, 0.01f);
        // Neither the brick that was passed nor the airplane below may have been moved.
        Assert.All(others.Zip(places), static pair => Assert.Equal(0, Vector3.Distance(FootOf(pair.First), pair.Second), 0.002f));
    }

    /// <summary>The larger one hides all of it there.</summary>
    [Fact]
    public void Let_go_by_a_game_controller_behind_another_thing_it_comes_back_into_sight()
    {
        PhysicsComponent brick = Put(new Vector3(0.25f, k_top, 1.35f)), large = Put(new Vector3(0, k_top + k_half, 1.15f));
        large.Transform.LocalScale = new Vector3(2.5f);
        Run(0.5f);
        SimulatedGamepad pad = PointByPadAt(brick);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.Y, new Vector2(-1, 0));
        // Leads to the left until the brick is behind the middle of the large one, which stands
        // nearer to the user and hides it there.
        while (brick.Transform.Position.X > 0)
            Run(0);
        pad.LeftStick = Vector2.Zero;
        Run(0.3f);
        pad.Buttons = GamepadButtons.None;
        Run(2);
        using World.Visit visit = World.Enter();
        // Only the colliders of the large brick are asked for, so the test is about this one
        // hiding the other.
        Assert.True(SightLine.IsClear(World, GameCamera.main.Transform.Position, brick.Transform.Position, part => part.SceneObject.IsBelow(large.SceneObject)),
            $"it is at {brick.Transform.Position}");
    }

    /// <summary>Looking aslant at the wall, right is also into it.</summary>
    [Fact]
    public void Led_along_a_wall_by_a_game_controller_a_picture_stays_before_it()
    {
        Interactible picture = PutPicture(new Vector3(-0.9f, 1.7f, 3.8f), turn: 0);
        SimulatedGamepad pad = PointByPadAt(picture);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.Y, new Vector2(1, 0.5f));
        // For a second the stick points right and half as much forward, and so also against the
        // wall.
        Run(1);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.None, Vector2.Zero);
        Run(1);
        using World.Visit visit = World.Enter();
        // It has to have gone at least 0.4 to the right, which excludes a picture that stuck to
        // the wall. The mask limits the view to the room, so a wall before the picture would be
        // noticed.
        Assert.True(picture.Transform.Position.X > -0.5f
            && SightLine.IsClear(World, GameCamera.main.Transform.Position, picture.Transform.Position, mask: Layers.k_room), $"it is at {picture.Transform.Position}");
    }

    /// <summary>
    /// Starts near the far edge and is pushed away, or near the front one and is drawn to the user.
    /// The nod turns the head by 40 degrees before the release in two cases, so the edge has to be
    /// found without relying on the same view.
    /// </summary>
    [Theory]
    [InlineData(1.35f, 1, 0)]
    [InlineData(0.75f, -1, 0)]
    [InlineData(0.7f, -1, -40)]
    [InlineData(1.35f, 1, -40)]
    public void Led_over_an_edge_of_the_table_by_a_game_controller_it_comes_to_stand_on_it(float start, float push, float nod)
    {
        PhysicsComponent brick = Put(new Vector3(0.1f, k_top, start));
        SimulatedGamepad pad = PointByPadAt(brick);

        (pad.Buttons, pad.LeftStick) = (GamepadButtons.Y, new Vector2(0, push));
        Run(1.6f);
        pad.LeftStick = Vector2.Zero;
        Pose head = World.Xr.Rig.Head;
        // The turn is multiplied from the right, so it is about the head's own axis, whichever way
        // it looks.
        World.Xr.Rig.Head = head with { Rotation = head.Rotation * Rotation.FromEuler(nod, 0, 0) };
        Run(0.3f);
        // The brick must be past one of the edges here, with the table between about 0.6 and 1.5.
        // Otherwise the return to it would prove nothing.
        Assert.True(brick.Transform.Position.Z is < 0.6f or > 1.5f, $"it was led to {brick.Transform.Position}");
        pad.Buttons = GamepadButtons.None;
        Run(2);
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
    }

    /// <summary>Its weight is at its front, which looks to the user: most of it is still above the table when it tips over.</summary>
    [Fact]
    public void Let_go_by_a_game_controller_on_the_front_edge_an_airplane_does_not_glide_away()
    {
        PhysicsComponent plane = PutToy(ToysItems.Biplane, new Vector3(0.1f, 0.98f, 0.8f), 193);
        SimulatedGamepad pad = PointByPadAt(plane);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.Y, new Vector2(0, -0.5f));
        // Draws the airplane towards the user until its position is just before the front edge,
        // where its heavy front is already without support.
        while (plane.Transform.Position.Z > 0.685f)
            Run(0);
        pad.LeftStick = Vector2.Zero;
        Run(0.3f);
        pad.Buttons = GamepadButtons.None;
        Run(3);
        // Above the table and not beyond its front edge: it was put down so that it neither tips
        // nor glides.
        Assert.True(plane.Transform.Position is { Y: > k_top, Z: > 0.65f }, $"it is at {plane.Transform.Position}");
    }

    [Fact]
    public void Led_into_the_table_by_a_game_controller_it_rises_without_a_leap()
    {
        PhysicsComponent brick = Put(new Vector3(0.1f, k_top, 1.35f));
        SimulatedGamepad pad = PointByPadAt(brick);
        // Over the far edge, down, and back.
        foreach ((float push, float lower, float seconds) in (ReadOnlySpan<(float, float, float)>)[(1, 0, 1.2f), (0, 1, 0.25f), (-1, 0, 1.5f)])
        {
            (pad.Buttons, pad.LeftStick, pad.LeftTrigger) = (GamepadButtons.Y, new Vector2(0, push), lower);
            // Counts the time by hand, as each frame has to be looked at: one FrameTime for each
            // round.
            for (float passed = 0; passed < seconds; passed += FrameTime)
            {
                Vector3 before = brick.Transform.Position;
                Run(0);
                // Five centimetres are the most that a frame may bring. A brick set on top of the
                // table in one go would exceed that.
                Assert.InRange(Vector3.Distance(before, brick.Transform.Position), 0, 0.05f);
            }
        }
        // It was led back at the height below the table, so being above k_top shows that it rose
        // on the way.
        Assert.True(brick.Transform.Position is { Y: > k_top, Z: < 1.5f }, $"it was led to {brick.Transform.Position}");
    }

    [Fact]
    public void Led_through_a_wall_by_a_game_controller_it_comes_back_before_it()
    {
        PhysicsComponent brick = Put(new Vector3(0.6f, 0.5f, 3.1f));
        Run(0.5f);
        SimulatedGamepad pad = PointByPadAt(brick);
        (pad.Buttons, pad.LeftStick, pad.RightTrigger) = (GamepadButtons.Y, new Vector2(0, 1), 0.5f);
        Run(2);
        (pad.LeftStick, pad.RightTrigger) = (Vector2.Zero, 0);
        Run(0.3f);
        // The wall is passed, as the brick is farther away than z 4. It is held there without
        // having been let go.
        Assert.True(brick.Transform.Position.Z > 4, $"it was led to {brick.Transform.Position}");
        AssertSeenBeforeAll(brick);
        pad.Buttons = GamepadButtons.None;
        Run(3);
        // The back of the sofa is a long way off.
        Assert.True(FootOf(brick) is { Y: > 0.83f and < 0.85f, Z: < 3.8f }, $"it lies at {FootOf(brick)}");
    }

    [Fact]
    public void Let_go_by_a_game_controller_behind_others_it_comes_to_the_table_and_moves_none_of_them()
    {
        PhysicsComponent brick = Put(new Vector3(0.1f, k_top, 1.2f));
        // Three bricks 0.12 apart near the far edge. The gaps of 0.02 between them are too narrow
        // to come back through.
        PhysicsComponent[] others = [.. new[] { -0.03f, 0.09f, 0.21f }.Select(x => Put(new Vector3(x, k_top, 1.43f)))];
        Run(0.5f);
        Vector3[] places = [.. others.Select(FootOf)];
        LeadBehindTable(brick);
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
        // None of the three may have been pushed by more than 5 mm when the brick came back over
        // them.
        Assert.All(others.Zip(places), static pair => Assert.Equal(0, Vector3.Distance(FootOf(pair.First), pair.Second), 0.005f));
    }

    [Fact]
    public void Let_go_by_a_game_controller_behind_a_full_table_it_does_not_go_beneath_it()
    {
        // One brick stretched to 1.85 by 0.8 m covers the table, so there is no bare place on it
        // to come back to.
        Put(new Vector3(0.08f, k_top, 1.08f)).Transform.LocalScale = new Vector3(18.5f, 1, 8);
        PhysicsComponent brick = Put(new Vector3(0.1f, k_top + 0.1f, 1.2f));
        LeadBehindTable(brick);
        // Two endings are right: on or above the level of the table, or on the floor behind it.
        // Lower and nearer than z 1.5 would be beneath the table.
        Assert.True(FootOf(brick) is { Y: > k_top - 0.01f } or { Z: > 1.5f }, $"it lies at {FootOf(brick)}");
    }

    /// <summary>There is less room between the airplane and the edge of the table.</summary>
    [Fact]
    public void What_has_no_room_in_front_comes_to_stand_before_others_and_not_behind_them()
    {
        PhysicsComponent house = PutFigure(Figures.Snail, new Vector3(-0.3f, k_top, 1.1f), 224);
        PhysicsComponent plane = PutToy(ToysItems.Biplane, new Vector3(0.21f, 0.975f, 0.88f), 224);
        // Drag adds k_half to the foot that it is given, so with k_half taken off the mouse points
        // exactly at the surface of the table.
        Drag(house, new Vector3(0.26f, k_top - k_half, 0.73f), 0.5f);
        Assert.True(house.Transform.Position.Z < plane.Transform.Position.Z, $"it stands at {house.Transform.Position}");
    }

    /// <summary>The airplane is turned: by the sides of the table it is narrower than by its own.</summary>
    [Fact]
    public void What_has_no_room_between_others_stands_as_near_as_it_has()
    {
        PhysicsComponent plane = PutToy(ToysItems.Biplane, new Vector3(0.5f, 0.975f, 1.1f), 224);
        PutToy(ToysItems.FlyingCar, new Vector3(0.035f, 0.935f, 0.85f), 100);
        Put(new Vector3(-0.17f, k_top, 0.9f));
        PutFigure(Figures.Robot, new Vector3(0.19f, k_top, 0.99f));
        // Lowered by k_half for the same reason: Drag raises its aim by that, and the surface
        // itself is meant.
        var pointed = new Vector3(0, k_top - k_half, 0.7f);
        Drag(plane, pointed, 0.5f);
        // The brackets put "with" on the difference, whose height is set to 0. What remains is how
        // far the airplane stands from the pointed spot along the table.
        Assert.InRange(((plane.Transform.Position - pointed) with { Y = 0 }).Length(), 0, 0.3f);
    }

    /// <summary>
    /// Words and pictures hang where they are put, so they would not fall by themselves. One that
    /// stands on a thing has to notice that its ground has gone.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_word_or_picture_comes_down_when_that_on_which_it_stands_is_dragged_away(bool isPicture)
    {
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        var air = new Vector3(0, 1.3f, 1);
        SceneObject thing = isPicture ? PutPicture(air, turn: 0).SceneObject : PutWord(air).SceneObject;
        Run(0.5f);
        Assert.True(Foot() > k_top + 3 * k_half, "they hang where they are put");
        // Moves the lower edge to 2 mm above the top of the brick, which is at k_top + 2 * k_half.
        // Foot gives the present height, so the difference is what has to be added.
        thing.Transform.Position += new Vector3(0, k_top + 2 * k_half + 0.002f - Foot(), 0);
        Run(0.5f);
        // It has to remain on the brick while that stays, so that the later descent comes from the
        // drag.
        Assert.Equal(k_top + 2 * k_half, Foot(), 0.004f);
        Drag(brick, new Vector3(0.4f, k_top, 1), 0.5f);
        Assert.Equal(k_top, Foot(), 0.004f);

        // Measures the box anew at each call, so it can be used before and after every change.
        float Foot() => thing.ColliderWorldBounds()!.Value.Min.Y;
    }

    [Fact]
    public void Let_go_by_a_game_controller_where_the_table_hides_it_it_comes_up_to_where_it_was_seen_last()
    {
        PhysicsComponent brick = Put(new Vector3(-0.7f, k_top, 1.3f));
        SimulatedGamepad pad = PointByPadAt(brick);
        (pad.Buttons, pad.LeftStick, pad.LeftTrigger) = (GamepadButtons.Y, new Vector2(0, 1), 0.5f);
        Run(2);
        (pad.LeftStick, pad.LeftTrigger) = (Vector2.Zero, 0);
        Run(0.3f);
        // Behind the table and well below its surface, where the table hides it. This is the state
        // from which it has to find the way up.
        Assert.True(brick.Transform.Position is { Y: < k_top - 0.2f, Z: > 1.6f }, $"it was led to {brick.Transform.Position}");
        AssertSeenBeforeAll(brick);
        pad.Buttons = GamepadButtons.None;
        Run(3);
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
    }

    [Fact]
    public void Let_go_by_a_game_controller_on_the_floor_behind_the_table_it_comes_back_into_sight()
    {
        PhysicsComponent brick = Put(new Vector3(-0.2f, k_top, 1.3f));
        SimulatedGamepad pad = PointByPadAt(brick);
        // Forward for 1.5 s, then down for 4 s, then a short rest with the button still held, so
        // that the brick reaches the floor behind the table before it is let go.
        foreach ((float push, float lower, float seconds) in (ReadOnlySpan<(float, float, float)>)[(1, 0, 1.5f), (0, 1, 4), (0, 0, 0.3f)])
        {
            (pad.Buttons, pad.LeftStick, pad.LeftTrigger) = (GamepadButtons.Y, new Vector2(0, push), lower);
            Run(seconds);
        }
        Assert.True(FootOf(brick) is { Y: < 0.01f, Z: > 1.6f }, $"it was led to {brick.Transform.Position}");
        pad.Buttons = GamepadButtons.None;
        Run(3);
        using World.Visit visit = World.Enter();
        // Only the room is asked for in the mask. The brick may lie on the floor or on the table,
        // as long as nothing of the room is before it.
        Assert.True(SightLine.IsClear(World, GameCamera.main.Transform.Position, brick.Transform.Position, mask: Layers.k_room), $"it lies at {FootOf(brick)}");
    }

    /// <summary>
    /// The camera draws a single thing over all others. A held one that is hidden by walls or the
    /// table has to be that one, or the user would lose sight of it.
    /// </summary>
    private void AssertSeenBeforeAll(Component thing)
    {
        using World.Visit visit = World.Enter();
        Assert.Equal(thing.SceneObject, GameCamera.main.Foreground);
    }

    /// <summary>Lifts a thing by a game controller, leads it over the far edge of the table, and lets go.</summary>
    private void LeadBehindTable(PhysicsComponent thing)
    {
        // The right trigger raises the thing first, so that it passes above what stands at the far
        // edge. Then the stick leads it on at that height for 1.4 s.
        SimulatedGamepad pad = PointByPadAt(thing);
        (pad.Buttons, pad.RightTrigger) = (GamepadButtons.Y, 1);
        Run(0.5f);
        (pad.LeftStick, pad.RightTrigger) = (new Vector2(0, 1), 0);
        Run(1.4f);
        pad.LeftStick = Vector2.Zero;
        Run(0.3f);
        // More than 10 cm above the table and past its far edge. The callers rely on this start
        // for the return that they check.
        Assert.True(thing.Transform.Position is { Y: > k_top + 0.1f, Z: > 1.55f }, $"it was led to {thing.Transform.Position}");
        pad.Buttons = GamepadButtons.None;
        Run(3);
    }

    /// <summary>
    /// A press long enough to be seen by several frames at the usual rate, and half a second for
    /// what it sets off. TakeByClick has no time between press and release and so covers the
    /// shortest click.
    /// </summary>
    private void Click(Key key)
    {
        Desk.Press(key);
        Run(0.1f);
        Desk.Release(key);
        Run(0.5f);
    }

    /// <summary>
    /// Spawns a text label at the given place and returns it without running a frame. Tests that
    /// need its measured size or colliders run for a while first.
    /// </summary>
    private TextNetworkObject PutWord(Vector3 place)
    {
        using World.Visit visit = World.Enter();
        var word = ItemManager.Instance.Spawn(GameManager.m_textLabelItemId, ItemType.Internal, place, Quaternion.Identity, 0)!.Get<TextNetworkObject>()!;
        word.SetText("Hi");
        return word;
    }

    /// <summary>
    /// The middle of the lower side, found from the position and the height of the brick: k_half
    /// below the centre at size 1, 3 * k_half at size 3. It follows the upright axis of the world,
    /// so it is the real foot just for a brick that is not lying on its side.
    /// </summary>
    private static Vector3 FootOf(PhysicsComponent brick) => brick.Transform.Position - new Vector3(0, k_half * brick.Transform.LocalScale.Y, 0);

    /// <summary>As in Create mode: it stays in the hand.</summary>
    private PhysicsComponent TakeByClick()
    {
        // With play mode off a click leaves the thing in the hand after the button is up. The
        // setting stays for the rest of the test.
        using (World.Enter())
            GameSettings.Instance.SetEnablePlayMode(false);
        PhysicsComponent brick = Put(new Vector3(0, k_top, 1));
        MoveMouse(Desk.ToWindow(brick.Transform.Position), 0.2f);
        // Press and release without a frame between them. Nothing has been taken when this
        // returns; the callers run some time before they rely on the brick being held.
        Desk.Press(Key.MouseLeft);
        Desk.Release(Key.MouseLeft);
        return brick;
    }

    /// <summary>By its middle, so that its foot is seen there.</summary>
    private void Drag(PhysicsComponent brick, Vector3 foot, float seconds)
    {
        // Leaves the button pressed, so everything up to the release below is one drag.
        Take(brick);
        // The aim is k_half above the wanted foot, which is the middle of a brick of size 1.
        // Larger things are aimed the same way, so for them it is a point nearer to the foot.
        MoveMouse(Desk.ToWindow(foot + new Vector3(0, k_half, 0)), seconds);
        // A short rest before the release, so that the last movement of the mouse is not taken for
        // a throw.
        Run(0.05f);
        Desk.Release(Key.MouseLeft);
        // Time for the flight, the fall and coming to rest, so that callers can compare positions
        // right after the call.
        Run(1.5f);
    }
}
