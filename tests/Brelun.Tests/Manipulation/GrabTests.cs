using Brelun.Manipulation;
using Brelun.Xr;

namespace Brelun.Tests.Manipulation;

public sealed class GrabTests : HandTest
{
    [Fact]
    public void A_short_press_keeps_a_thing_in_the_hand_until_the_next_one()
    {
        World world = StartWithThings();
        Interactible cube = In(world, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 1.5f)));
        Aim(world, cube.Transform.Position);
        Step(3);
        Assert.Equal(cube.GetBeacon(), TrackerOf(world).GetTrackedBeacon());
        Press(world, 0.1f);
        Assert.True(Holds(world, cube));

        Vector3 before = cube.Transform.Position;
        Carry(world, new Vector3(0.3f, 0.1f, 0), 0.5f);
        Run(0.5f);
        Assert.True(Vector3.Distance(before + new Vector3(0.3f, 0.1f, 0), cube.Transform.Position) < 0.005f);

        Press(world, 0.1f);
        Assert.False(Holds(world, cube));
        before = cube.Transform.Position;
        Carry(world, new Vector3(-0.3f, 0, 0), 0.3f);
        Assert.Equal(before, cube.Transform.Position);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_long_press_holds_a_thing_while_it_lasts(bool isPlaying)
    {
        World world = StartWithThings();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(isPlaying));
        Interactible cube = In(world, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 1.5f)));
        Aim(world, cube.Transform.Position);
        Step(3);
        world.Xr.Rig.Right.PullTrigger(1);
        Run(0.6f);
        Assert.True(Holds(world, cube));
        world.Xr.Rig.Right.PullTrigger(0);
        Step(2);
        Assert.False(Holds(world, cube));
    }

    [Fact]
    public void What_the_ray_hits_is_taken_though_other_things_are_nearer_to_it()
    {
        World world = StartWithThings();
        Interactible large = In(world, () => Cube.Spawn(new Vector3(-1.6f, 1.4f, 3)));
        In(world, () => large.LocalScaleTo(15));
        Interactible small = In(world, () => Cube.Spawn(new Vector3(0.05f, 1.4f, 1.35f)));
        Aim(world, new Vector3(-0.15f, 1.4f, 1.5f));
        Step(3);
        Assert.Equal(large.GetBeacon(), TrackerOf(world).GetTrackedBeacon());
        Aim(world, small.Transform.Position);
        Step(3);
        Assert.Equal(small.GetBeacon(), TrackerOf(world).GetTrackedBeacon());
    }

    [Fact]
    public void What_the_ray_passes_closely_is_left_alone()
    {
        World world = StartWithThings();
        Interactible cube = In(world, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 1.5f)));
        Aim(world, cube.Transform.Position + new Vector3(0.115f, 0, 0));
        Step(3);
        Assert.Null(TrackerOf(world).GetTrackedBeacon());
    }

    [Fact]
    public void A_locked_thing_stays_where_it_is()
    {
        World world = StartWithThings();
        Interactible cube = In(world, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 1.5f)));
        In(world, () => cube.SetIsLockedLocal(true));
        Aim(world, cube.Transform.Position);
        Step(3);
        Press(world, 0.1f);
        Carry(world, new Vector3(0.3f, 0, 0), 0.2f);
        Assert.Equal(new Vector3(0.2f, 1.4f, 1.5f), cube.Transform.Position);
    }

    [Fact]
    public void Others_see_a_held_thing_move_and_can_take_it_afterwards()
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        // It stands between them.
        In(b, () => MainMenuManager.Instance.DismissMainMenu());
        Interactible cube = In(a, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 1.5f)));
        Run(0.5f);
        Interactible copy = SeenBy(b, cube)!;
        Aim(a, cube.Transform.Position);
        Aim(b, cube.Transform.Position);
        Step(3);
        Press(a, 0.1f);
        Run(0.3f);
        Assert.True(copy.GetBeacon()!.IsLocked());
        Assert.Null(TrackerOf(b).GetTrackedBeacon());

        Carry(a, new Vector3(0.2f, 0.2f, 0), 0.5f);
        Run(0.5f);
        Assert.True(Vector3.Distance(cube.Transform.Position, copy.Transform.Position) < 0.003f);

        Press(a, 0.1f);
        Run(0.3f);
        Assert.True(Vector3.Distance(cube.Transform.Position, copy.Transform.Position) < 0.0005f);
        Take(b, copy);
        Carry(b, new Vector3(-0.2f, 0, 0), 0.5f);
        Run(0.5f);
        Assert.True(Vector3.Distance(cube.Transform.Position, copy.Transform.Position) < 0.003f);
    }

    /// <summary>Whoever made it, and whoever pressed a frame earlier.</summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(true, 2)]
    [InlineData(false, 0)]
    [InlineData(false, 2)]
    public void Of_two_who_press_on_the_same_thing_one_has_it(bool isOfFirst, int framesBetween)
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        In(b, () => MainMenuManager.Instance.DismissMainMenu());
        Interactible brick = In(isOfFirst ? a : b, () => Brick.Spawn(new Vector3(0.2f, 1.4f, 1.5f)).Get<Interactible>()!);
        Relay.Delay = 0.1;
        Run(0.5f);
        Interactible[] copies = [.. new[] { a, b }.Select(world => SeenBy(world, brick)!)];
        Aim(a, copies[0].Transform.Position);
        Aim(b, copies[1].Transform.Position);
        Step(3);
        a.Xr.Rig.Right.PullTrigger(1);
        Step(framesBetween);
        b.Xr.Rig.Right.PullTrigger(1);
        Run(1.5f);
        Assert.Equal("a", (Holds(a, copies[0]) ? "a" : "") + (Holds(b, copies[1]) ? "b" : ""));
        Carry(a, new Vector3(0.2f, 0.2f, 0), 0.5f);
        Run(0.5f);
        Assert.Equal(1, copies[0].Get<NetView>()!.Owner!.Number);
        Assert.True(Vector3.Distance(copies[0].Transform.Position, copies[1].Transform.Position) < 0.01f);
        a.Xr.Rig.Right.PullTrigger(0);
        Run(1);
        Assert.All(copies, copy => Assert.False(copy.GetBeacon()!.IsLocked()));
    }

    [Fact]
    public void A_thing_falls_when_its_holder_leaves()
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        Interactible brick = In(b, () => Brick.Spawn(new Vector3(0.2f, 1.4f, 1.8f)).Get<Interactible>()!);
        Run(0.2f);
        Interactible copy = SeenBy(a, brick)!;
        Take(a, copy);
        Run(0.3f);
        float height = brick.Transform.Position.Y;
        Assert.True(brick.GetBeacon()!.IsLocked());
        Run(0.3f);
        Assert.Equal(height, brick.Transform.Position.Y, 0.01f);

        In(a, a.Room.Disconnect);
        Run(1);
        Assert.False(brick.GetBeacon()!.IsLocked());
        Assert.True(brick.Transform.Position.Y < height - 0.3f);
    }

    [Fact]
    public void Scaling_reaches_everybody_newcomers_and_saved_scenes()
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        Interactible cube = In(a, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 1.5f)));
        Take(a, cube);
        Repeat(1, () => TrackerOf(a).SetInputScaleValue(0.5f));
        Press(a, 0.1f);
        In(a, () => cube.SetIsLockedLocal(true));
        Run(0.3f);
        Assert.Equal(1.65f, cube.m_currentScale, 0.02f);

        World c = StartWithThings(online: true);
        AssertAlike(cube, a, b, c);

        float scale = cube.m_currentScale;
        In(a, () => PersistenceManager.Instance.SaveToDisk("room", StageOf(a).SceneObject, null));
        In(a, StageOf(a).ClearStage);
        Run(0.5f);
        Assert.False(cube.IsAlive());
        In(a, () => StageOf(a).LoadStage("room"));
        Run(3);
        Interactible loaded = a.FindAll<Interactible>().Single(interactible => interactible.SceneObject.Name == cube.SceneObject.Name);
        Assert.Equal(scale, loaded.m_currentScale, 1e-5f);
        AssertAlike(loaded, a, b, c);
    }

    /// <summary>Pose, lock and size, which the model and the box for hands share.</summary>
    private static void AssertAlike(Interactible original, params World[] worlds)
    {
        foreach (World world in worlds)
        {
            Interactible copy = SeenBy(world, original)!;
            Assert.Equal(original.m_currentScale, copy.m_currentScale, 1e-5f);
            Assert.Equal(original.m_currentScale, copy.SceneObject.FindChild("Model")!.Transform.LocalScale.X, 1e-4f);
            Assert.Equal(original.m_currentScale, copy.GetBeacon()!.Transform.LocalScale.X, 1e-4f);
            Assert.Equal(0.2f * original.m_currentScale, copy.GetBoundingBoxSize().X, 1e-4f);
            Assert.True(Vector3.Distance(original.Transform.Position, copy.Transform.Position) < 0.001f);
            Assert.True(copy.IsLockedForTransform());
        }
    }

    [Fact]
    public void The_beam_pulls_a_thing_to_the_hand_and_pushes_it_onto_the_floor()
    {
        World world = StartWithThings();
        Interactible cube = In(world, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 2.5f)));
        Take(world, cube);
        BeaconTrackerEdit tracker = TrackerOf(world);
        Repeat(5, () => tracker.SetInputMotionVector(new Vector3(0, -1, 0)));
        Vector3 hand = world.Xr.Rig.Right.Pose.Position;
        Assert.Equal(0.1f, Vector3.Distance(hand, tracker.GetGrabbedObjectContactPos()), 0.01f);

        Aim(world, new Vector3(0.5f, 0, 2));
        Run(1);
        Repeat(5, () => tracker.SetInputMotionVector(new Vector3(0, 1, 0)));
        Assert.Equal(0, tracker.GetGrabbedObjectContactPos().Y, 0.02f);
    }

    [Theory]
    [InlineData(0.9f)]
    [InlineData(8)]
    public void A_thing_pressed_onto_the_table_stays_on_it(float speed)
    {
        World world = StartWithThings();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(true));
        Interactible brick = In(world, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0.1f, 0.06f, 0)).Get<Interactible>()!);
        Run(0.5f);
        float height = brick.Transform.Position.Y;
        Grab(world, brick);
        Carry(world, new Vector3(0, 0.3f, 0), 0.3f);
        Carry(world, new Vector3(0, -0.9f, 0), 0.9f / speed);
        Run(0.3f);
        Assert.Equal(height, brick.Transform.Position.Y, 0.01f);
        world.Xr.Rig.Right.PullTrigger(0);
        Run(1);
        Assert.Equal(height, brick.Transform.Position.Y, 0.01f);
    }

    /// <summary>Menus give their input anew in each frame.</summary>
    private void Repeat(float seconds, Action input)
    {
        for (int i = 0; i < seconds * 72; i++)
        {
            input();
            Step();
        }
    }
}
