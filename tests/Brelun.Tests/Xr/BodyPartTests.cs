using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using Platform.Xr;

namespace Brelun.Tests.Xr;

/// <summary>From the simulated hand through the devices to what the product asks.</summary>
public sealed class BodyPartTests : RoomTest
{
    private readonly World m_world;
    private readonly BodyPart m_hand;

    public BodyPartTests()
    {
        m_world = Start();
        m_hand = In(m_world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPart(BPNode.RightHand)!);
    }

    private SimulatedHand Rig => m_world.Xr.Rig.Right;

    [Fact]
    public void The_ray_is_where_the_hand_is_in_the_same_frame()
    {
        SceneObject ball = AddBall(new Vector3(0.3f, 1.2f, 2), 0.01f);
        Rig.Pose = new Pose(new Vector3(0.2f, 1.3f, 0.4f), Rotation.LookRotation(ball.Transform.Position - new Vector3(0.2f, 1.3f, 0.4f)));
        Rig.PullTrigger(1);
        // The user walks meanwhile.
        m_world.Xr.Rig.Head = new Pose(new Vector3(0.1f, 1.5f, 0.1f), Rotation.FromEuler(10, 20, 0));
        Step();
        SceneObject cursor = m_hand.GetCursor().SceneObject, mark = cursor.FindChild($"{cursor.Name} cursor")!;
        Assert.True(Vector3.Distance(mark.Transform.Position, m_hand.GetCursor().GetCursorPosition()) < 0.0001f);
        Assert.True(Ask(() => m_hand.GetActionStart(BPAction.Select)));
        Assert.Equal(1, Ask(() => m_hand.GetActionStrength(BPAction.Select)));
        Assert.Equal(Layers.DynamicObj, m_hand.GetCursor().GetHitLayer());
        Assert.True(Vector3.Distance(m_hand.GetCursor().GetCursorPosition(), ball.Transform.Position) < 0.02f);

        Rig.PullTrigger(0);
        Step();
        Assert.True(Ask(() => m_hand.GetActionEnd(BPAction.Select) && !m_hand.GetActionActive(BPAction.Select)));
    }

    [Fact]
    public void A_ray_that_begins_apart_from_its_hand_is_still_seen_to_leave_it()
    {
        SceneObject ball = AddBall(new Vector3(0.3f, 1.2f, 2), 0.01f);
        var eye = new Vector3(0, 1.6f, 0.2f);
        Rig.Pose = new Pose(new Vector3(0.2f, 1.2f, 0.4f), Quaternion.Identity);
        Rig.Pointer = Rig.Pose.ToLocal(new Pose(eye, Rotation.LookRotation(ball.Transform.Position - eye)));
        Step();
        BodyPartCursor cursor = m_hand.GetCursor();
        Assert.Equal(ball, cursor.GetHitObject());
        Assert.True(Vector3.Distance(eye, cursor.GetCursorOrigin()) < 0.0001f);
        Vector3 start = cursor.SceneObject.GetBelow<LineRenderer>()!.Points[0];
        Assert.True(Vector3.Distance(Rig.Pose.Position, start) < 0.0001f);
    }

    [Fact]
    public void A_simulated_press_starts_holds_and_ends_once()
    {
        var seen = new List<string>();
        Do(() => m_hand.SimulateAction(BPAction.Grab));
        Do(() => m_hand.SimulateAction(BPAction.Grab));
        for (int i = 0; i < 7; i++)
        {
            Step();
            seen.Add(Ask(() => (m_hand.GetActionStart(BPAction.Grab) ? "start " : "") + (m_hand.GetActionActive(BPAction.Grab) ? "held " : "")
                + (m_hand.GetActionEnd(BPAction.Grab) ? "end" : "")));
        }
        Assert.Equal(["start ", "held ", "end", "", "", "", ""], seen);

        Rig.Set(HandButtons.Grab, true);
        Step();
        Do(() => m_hand.SimulateAction(BPAction.Grab));
        Assert.False(m_hand.IsSimulatingAction(BPAction.Grab));
    }

    [Fact]
    public void Suspended_starts_leave_what_is_held_alone()
    {
        Do(m_hand.TempSuspendSelectStartAction);
        Rig.PullTrigger(1);
        Step();
        Assert.False(Ask(() => m_hand.GetActionStart(BPAction.Select)));
        Assert.True(Ask(() => m_hand.GetActionActive(BPAction.Select)));
    }

    [Fact]
    public void The_gaze_takes_over_when_both_hands_are_down()
    {
        Rig.IsRaised = false;
        Step(2);
        Player player = Ask(() => PlayerManager.Instance.GetLocalPlayer()!);
        Assert.False(m_hand.GetActiveState());
        Assert.True(Ask(() => player.IsBodyPartActive(BPNode.CenterEye)));

        Rig.IsRaised = true;
        Step(2);
        Assert.True(m_hand.GetActiveState());
        Assert.False(Ask(() => player.IsBodyPartActive(BPNode.CenterEye)));
    }

    [Fact]
    public void The_thumb_reads_the_same_way_up_as_it_lies()
    {
        Rig.Thumb = new Vector2(0.3f, 0.4f);
        Step();
        Vector2 touch = default;
        Assert.True(Ask(() => m_hand.GetTouchpad(out touch)));
        Assert.Equal(new Vector2(0.3f, 0.4f), touch);
    }

    [Fact]
    public void A_knock_of_what_is_held_buzzes_once_in_a_tenth_of_a_second()
    {
        int buzzes = 0;
        m_world.Xr.ImpulseSent += _ => buzzes++;
        var thing = Ask(() => m_world.CreateObject("Thing").Add<Brelun.Manipulation.Interactible>(interactible => interactible.m_isNetworked = false));
        Do(() => m_hand.LocalPlayerInteractionBegin(thing));
        var detector = thing.Get<BodyPartLocalCollisionDetector>()!;
        Do(() => m_hand.LocalCollisionDetected(detector, 1, isConstrained: true));
        Assert.Equal(0, buzzes);
        Do(() => m_hand.LocalCollisionDetected(detector, 1, isConstrained: false));
        Do(() => m_hand.LocalCollisionDetected(detector, 1, isConstrained: false));
        Assert.Equal(1, buzzes);

        Do(() => m_hand.LocalPlayerInteractionEnd(thing));
        Assert.False(thing.Get<BodyPartLocalCollisionDetector>().IsAlive());
    }

    private SceneObject AddBall(Vector3 position, float radius)
    {
        SceneObject ball = m_world.CreateObject("Ball");
        ball.Layer = Layers.DynamicObj;
        ball.Transform.Position = position;
        ball.Add<SphereCollider>(sphere => sphere.Radius = radius);
        return ball;
    }

    private void Do(Action action) => In(m_world, action);
    private T Ask<T>(Func<T> question) => In(m_world, question);
}
