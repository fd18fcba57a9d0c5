using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Xr;

namespace Brelun.Tests.Manipulation;

/// <summary>What users see from frame to frame. Frames, physics steps and messages all have beats of their own.</summary>
public sealed class SmoothMotionTests : HandTest
{
    private const float k_speed = 0.5f;

    /// <summary>Speeds along x in each frame, as they are shown.</summary>
    private static List<float> Watch(Transform transform, int frames, float framesPerSecond, Action<int> step)
    {
        var speeds = new List<float>();
        for (int i = 0; i < frames; i++)
        {
            float before = transform.Position.X;
            step(i);
            speeds.Add((transform.Position.X - before) * framesPerSecond);
        }
        return speeds;
    }

    private static void MoveHand(World world, float way)
    {
        SimulatedHand hand = world.Xr.Rig.Right;
        hand.Pose = hand.Pose with { Position = hand.Pose.Position + new Vector3(way, 0, 0) };
    }

    [Theory]
    [InlineData(45, false)]
    [InlineData(60, true)]
    [InlineData(72, false)]
    [InlineData(144, true)]
    public void A_held_thing_follows_an_even_hand_evenly(int framesPerSecond, bool hasPhysics)
    {
        World world = StartWithThings();
        var place = new Vector3(0.2f, 1.4f, 0.8f);
        Interactible thing = In(world, () => hasPhysics ? Brick.Spawn(place).Get<Interactible>()! : Cube.Spawn(place));
        Take(world, thing);
        List<float> speeds = Watch(thing.Transform, framesPerSecond, framesPerSecond, _ =>
        {
            MoveHand(world, k_speed / framesPerSecond);
            world.Step(1f / framesPerSecond);
        });
        Assert.All(speeds.Skip(framesPerSecond / 3), speed => Assert.Equal(k_speed, speed, 0.01f));
    }

    [Theory]
    [InlineData(0, 0.04f, 0)]
    [InlineData(0.1, 0.3f, 15)]
    public void Others_see_hand_and_thing_move_together(double loss, float tolerance, int unevenFrames)
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        Interactible cube = In(a, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 0.8f)));
        Run(0.1f);
        Take(a, cube);
        (Relay.Loss, Relay.Delay) = (loss, 0.04);
        Transform copy = SeenBy(b, cube)!.Transform;
        Transform hand = b.FindAll<PlayerBodyPartModel>().Where(model => model.GetOwnerId() == a.Room.LocalPlayer.Number)
            .MinBy(model => Vector3.Distance(model.Transform.Position, a.Xr.Rig.Right.Pose.Position))!.Transform;
        float gap = copy.Position.X - hand.Position.X;
        List<float> speeds = Watch(copy, 150, 72, _ =>
        {
            MoveHand(a, k_speed / 72);
            Step();
        });
        // Now and then several messages in a row get lost.
        Assert.InRange(speeds.Skip(40).Count(speed => MathF.Abs(speed - k_speed) > tolerance), 0, unevenFrames);
        Assert.Equal(gap, copy.Position.X - hand.Position.X, 0.03f);
        Assert.Equal(cube.Transform.Position.X, copy.Position.X, 0.12f);
    }

    [Fact]
    public void Others_see_a_throw_without_jumps()
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        foreach (World world in (World[])[a, b])
            In(world, () => GameSettings.Instance.SetEnablePlayMode(true));
        Interactible brick = In(a, () => Brick.Spawn(new Vector3(-0.5f, 1.6f, 1.8f)).Get<Interactible>()!);
        Step(8);
        Grab(a, brick);
        (Relay.Loss, Relay.Delay) = (0.1, 0.04);
        Transform copy = SeenBy(b, brick)!.Transform;
        float speed = 0;
        List<float> speeds = Watch(copy, 66, 72, i =>
        {
            if (i == 30)
                a.Xr.Rig.Right.PullTrigger(0);
            speed = i < 30 ? MathF.Min(speed + 0.1f, 2) : MathF.Max(speed - 0.2f, 0);
            MoveHand(a, speed / 72);
            Step();
        });
        Assert.All(speeds.Zip(speeds.Skip(1)), pair => Assert.Equal(pair.First, pair.Second, 1.6f));
        Assert.Equal(0, Vector3.Distance(brick.Transform.Position, copy.Position), 0.1f);
        Run(3);
        Assert.True(Vector3.Distance(brick.Transform.Position, copy.Position) < 0.01f);
    }

    /// <summary>Nothing more is heard of what lies still, so each copy must find its place by itself.</summary>
    [Fact]
    public void A_copy_that_was_knocked_away_goes_back_to_where_its_original_rests()
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        Interactible brick = In(a, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0, 0.06f, 0)).Get<Interactible>()!);
        Run(2);
        Transform copy = SeenBy(b, brick)!.Transform;
        In(b, () => copy.Position += new Vector3(0.15f, 0, 0.1f));
        Run(2);
        Assert.Equal(0, Vector3.Distance(brick.Transform.Position, copy.Position), 0.005f);
    }

    [Theory]
    [InlineData(0.1, 0.1f)]
    [InlineData(0.2, 0.5f)]
    public void A_dropped_ball_that_rolls_away_hops_on_no_screen(double delay, float speed)
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        Relay.Delay = delay;
        NetworkObject ball = SpawnToy<NetworkObject>(a, ToysItems.SoccerBall, new Vector3(0, 0.4f, 0));
        Run(1);
        Interactible held = ball.Get<Interactible>()!;
        In(a, () => held.LocalInteractionBegin(BPNode.RightHand, true));
        for (int frame = -100; frame < 0; frame++)
        {
            In(a, () => held.LocalTranslateTo(new Vector3(speed * frame / 72f, 0.6f, 0)));
            Step();
        }
        In(a, () => held.LocalInteractionEnd(BPNode.RightHand));
        Run(2.5f);
        Transform copy = SeenBy(b, ball)!.Transform;
        for (int frame = 0; frame < 4 * 72; frame++)
        {
            Step();
            Assert.Equal(ball.Transform.Position.Y, copy.Position.Y, 0.01f);
        }
    }

    [Fact]
    public void Carrying_leaves_no_garbage()
    {
        World world = StartWithThings();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(true));
        for (int i = 0; i < 5; i++)
            In(world, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0.15f * i - 0.3f, 0.06f, 0.1f)));
        Interactible brick = In(world, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0, 0.06f, -0.2f)).Get<Interactible>()!);
        Run(0.5f);
        Grab(world, brick);
        Run(0.5f);
        Carry(world, new Vector3(0, 0.1f, 0), 0.2f);
        Assert.InRange(Garbage.Of(() => Carry(world, new Vector3(0.04f, 0, 0), 0.28f)) / 20, 0, 40);
    }
}
