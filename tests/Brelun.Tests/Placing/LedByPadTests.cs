/*
 * Plays the stick, buttons and trigger of a simulated gamepad in a simulated room, and checks
 * where a thing stands afterwards, how large it is and whether it is upright. A test puts a thing,
 * points the pad at it by PointByPadAt, sets the state of the pad and lets time pass by Run. What
 * is set on the pad stays so until it is written again, and so a thing is held over several runs
 * while its button is down. Lead and Turn bundle these steps, and FootOf gives the height to
 * compare with the table at k_top or the floor at 0.
 */
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.VoxelEngine;
using Platform.Maths;
using Platform.Physics;
using Platform.Xr;

namespace Brelun.Tests.Placing;

/// <summary>Things led by the stick of a game controller past the edges of the table, and above it.</summary>
public sealed class LedByPadTests : DraggingTest
{
    [Fact]
    public void Past_the_side_of_the_table_a_model_comes_to_the_floor()
    {
        Interactible model = PutModel(new Vector3(0.8f, k_top, 1));
        Lead(model, new Vector2(1, 0), 2);
        Assert.Equal(0, FootOf(model).Y, 0.01f);
    }

    [Fact]
    public void Lifted_by_the_trigger_a_model_stays_there_until_it_is_led_on()
    {
        Interactible model = PutModel(new Vector3(0, k_top, 1));
        // The stick rests and only the trigger is pulled. Lead then lets go and waits for two
        // seconds, so the height read next is that of a model left alone in the air.
        Lead(model, Vector2.Zero, 0.7f, lift: 1);
        float height = FootOf(model).Y;
        Assert.True(height > k_top + 0.1f, $"it is at {height}");
        // This takes the model and lets it go once more, which must not bring it down.
        Turn(model);
        Assert.Equal(height, FootOf(model).Y, 0.01f);
        Lead(model, new Vector2(1, 0), 1);
        Assert.Equal(k_top, FootOf(model).Y, 0.01f);
    }

    [Fact]
    public void Made_larger_a_model_stands_on_the_table()
    {
        Interactible model = PutModel(new Vector3(0, k_top, 1));
        SimulatedGamepad pad = PointByPadAt(model);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.B, new Vector2(0, 1));
        Run(0.7f);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.None, Vector2.Zero);
        Run(1.5f);
        // PutModel gives it a scale of 2, so it must have grown by more than half.
        Assert.True(model.m_currentScale > 3);
        Assert.Equal(k_top, FootOf(model).Y, 0.01f);
    }

    [Fact]
    public void Made_larger_among_others_a_model_stays_and_is_as_large_as_it_has_room()
    {
        PutRobots(new(-0.2f, 1), new(0.2f, 1), new(0, 1.25f));
        Interactible model = PutModel(new Vector3(0, k_top, 1));
        (Vector3 foot, float scale) = (FootOf(model), model.m_currentScale);
        SimulatedGamepad pad = PointByPadAt(model);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.B, new Vector2(0, 1));
        Run(1.2f);
        // Read while B is still held, this is the size asked for. Once let go, the model must
        // shrink to 0.8 of it or less, but not below its first size.
        float wanted = model.m_currentScale;
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.None, Vector2.Zero);
        Run(2);
        Assert.InRange(Vector3.Distance(foot, FootOf(model)), 0, 0.1f);
        Assert.InRange(model.m_currentScale, scale, 0.8f * wanted);
    }

    [Fact]
    public void Led_among_others_a_model_becomes_smaller_rather_than_to_go_back_and_has_its_size_again_where_it_is_free()
    {
        // Two rows of three, at x 0.25 and 0.55, leave a lane around x 0.4, and the model has to
        // end in that.
        PutRobots(new(0.25f, 0.8f), new(0.25f, 1), new(0.25f, 1.2f), new(0.55f, 0.8f), new(0.55f, 1), new(0.55f, 1.2f));
        Interactible model = PutModel(new Vector3(-0.05f, k_top, 1));
        float scale = model.m_currentScale;
        Lead(model, new Vector2(1, 0), 1.8f);
        Assert.InRange(FootOf(model).X, 0.3f, 0.5f);
        Assert.InRange(model.m_currentScale, 0.3f * scale, 0.9f * scale);
        // This lasts longer than the way there, so that the model comes out past the left row.
        Lead(model, new Vector2(-1, 0), 2.4f);
        Assert.InRange(FootOf(model).X, -1, 0);
        Assert.Equal(scale, model.m_currentScale, 0.01f);
    }

    [Fact]
    public void Past_the_near_edge_it_comes_to_the_floor_if_one_looks_there()
    {
        PhysicsComponent brick = Put(new Vector3(0.1f, k_top, 0.75f));
        SimulatedGamepad pad = PointByPadAt(brick);
        pad.Buttons = GamepadButtons.Y;
        // The brick is taken before the head moves. Lead then goes on with the same pad and does
        // not point again.
        Run(0.2f);
        Pose head = World.Xr.Rig.Head;
        World.Xr.Rig.Head = new Pose(head.Position - new Vector3(0, 0, 0.4f), head.Rotation * Rotation.FromEuler(10, 0, 0));
        Lead(pad, new Vector2(0, -1), 1.2f);
        Assert.True(brick.Transform.Position.Z < 0.6f);
        Assert.Equal(0, FootOf(brick).Y, 0.01f);
    }

    [Fact]
    public void From_the_sofa_it_is_led_above_the_table_and_not_seen_through_that()
    {
        PhysicsComponent brick = Put(new Vector3(0.6f, 0.48f, 2.95f));
        SimulatedGamepad pad = PointByPadAt(brick);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.Y, new Vector2(0, -1));
        // Ends as soon as the brick is at z 1.7 or nearer, so that it is checked on its way and
        // still in the hand, not after it has settled.
        while (brick.Transform.Position.Z > 1.7f)
            Run(0);
        Assert.True(FootOf(brick).Y > k_top - 0.01f, $"it is at {brick.Transform.Position}");
    }

    /// <summary>Somebody stands farther back, and sees the floor there between the legs of the table.</summary>
    [Fact]
    public void Past_the_far_edge_it_comes_back_to_the_table_and_not_to_the_floor_behind_it()
    {
        PhysicsComponent brick = Put(new Vector3(-0.1f, k_top, 1.3f));
        World.Xr.Rig.Head = new Pose(new Vector3(0, 1.35f, -1), Quaternion.Identity);
        SimulatedGamepad pad = PointByPadAt(brick);
        pad.Buttons = GamepadButtons.Y;
        Run(0.2f);
        World.Xr.Rig.Head = World.Xr.Rig.Head with { Rotation = Rotation.FromEuler(25, 0, 0) };
        Lead(pad, new Vector2(0, 1), 1);
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
    }

    [Fact]
    public void From_the_floor_it_rises_onto_the_table_above_it()
    {
        PhysicsComponent brick = Put(new Vector3(1.3f, 0, 0.3f));
        SimulatedGamepad pad = PointByPadAt(brick);
        // Somebody looks at it to the right: beside the table, and then below that.
        foreach ((Vector2 stick, float seconds) in (ReadOnlySpan<(Vector2, float)>)[(new(-1, 0), 2.3f), (new(0, -1), 1.5f)])
        {
            (pad.Buttons, pad.LeftStick) = (GamepadButtons.Y, stick);
            // Y stays down from one direction to the next, so the brick is led around the edge
            // without being let go.
            Run(seconds);
        }
        Assert.True(FootOf(brick).Y > k_top - 0.01f, $"it is at {brick.Transform.Position}");
        pad.LeftStick = Vector2.Zero;
        Run(0.3f);
        pad.Buttons = GamepadButtons.None;
        Run(1.5f);
        Assert.Equal(k_top, FootOf(brick).Y, 0.01f);
    }

    [Fact]
    public void What_has_fallen_over_stands_up()
    {
        PhysicsComponent robot = PutFigure(Figures.Robot, new Vector3(0, k_top, 1.1f));
        // Laid down a little above the table, it drops and comes to rest lying. The check after
        // that makes sure that there is something to set upright.
        robot.Transform.SetPose(new Vector3(0, k_top + 0.1f, 1.1f), Rotation.FromEuler(-90, 0, 0));
        Run(1);
        Assert.True(robot.Transform.Up.Y < 0.5f);
        SimulatedGamepad pad = PointByPadAt(robot);
        Vector3 eye = World.Xr.Rig.Head.Position;
        // The head turns to the middle of its colliders, wherever it has come to lie.
        World.Xr.Rig.Head = new Pose(eye, Rotation.LookRotation(robot.SceneObject.ColliderWorldBounds()!.Value.Center - eye));
        Run(0.3f);
        Lead(pad, new Vector2(-0.6f, 0), 1);
        Assert.True(robot.Transform.Up.Y > 0.99f, $"it lies {robot.Transform.Up}");
    }

    /// <summary>Takes a thing by the controller, leads it, and lets it go once the stick rests.</summary>
    private void Lead(Component thing, Vector2 stick, float seconds, float lift = 0) => Lead(PointByPadAt(thing), stick, seconds, lift);

    /// <summary>
    /// Needs a pad that points at the thing already, so a test can move the head between taking and
    /// leading. The stick and the trigger rest for 0.4 seconds before Y is let go, and two seconds
    /// more let the thing settle.
    /// </summary>
    private void Lead(SimulatedGamepad pad, Vector2 stick, float seconds, float lift = 0)
    {
        (pad.Buttons, pad.LeftStick, pad.RightTrigger) = (GamepadButtons.Y, stick, lift);
        Run(seconds);
        (pad.LeftStick, pad.RightTrigger) = (Vector2.Zero, 0);
        Run(0.4f);
        pad.Buttons = GamepadButtons.None;
        Run(2);
    }

    private void Turn(Component thing)
    {
        SimulatedGamepad pad = PointByPadAt(thing);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.X, new Vector2(0.8f, 0));
        Run(0.4f);
        (pad.Buttons, pad.LeftStick) = (GamepadButtons.None, Vector2.Zero);
        Run(1);
    }

    private void PutRobots(params ReadOnlySpan<Vector2> places)
    {
        foreach (Vector2 place in places)
            PutFigure(Figures.Robot, new Vector3(place.X, k_top, place.Y));
    }

    private Interactible PutModel(Vector3 foot)
    {
        const float size = 2;
        using World.Visit visit = World.Enter();
        var model = Brick.SpawnPlain().Get<Interactible>()!;
        model.LocalScaleTo(size);
        // The position of a model is its middle, so it is raised by half its height: at a scale of
        // 2 that is twice k_half.
        model.Transform.Position = foot + new Vector3(0, size * k_half, 0);
        Run(0.3f);
        return model;
    }

    private static Vector3 FootOf(Component thing)
    {
        // Triggers are left out, as they would make the box larger than the solid thing. The
        // lowest height of the box serves for models and toys alike, wherever their own position
        // lies in them.
        Bounds box = thing.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
        return box.Center with { Y = box.Min.Y };
    }
}
