using Brelun.Manipulation;
using Brelun.Physics;

namespace Brelun.Tests.Physics;

/// <summary>Taken by a player who doesn't own it, carried and let go, as both see it.</summary>
public class ThrowTests : RoomTest
{
    private readonly World m_a;
    private readonly World m_b;
    private readonly PhysicsComponent m_own;
    private readonly PhysicsComponent m_copy;
    private readonly Interactible m_hand;

    public ThrowTests()
    {
        m_a = StartOnline();
        m_b = StartOnline();
        In(m_a, Brick.AddToCatalogue);
        In(m_b, Brick.AddToCatalogue);
        PhysicsComponent made = In(m_a, () => Brick.Spawn(new Vector3(0, 50, 0)));
        Run(0.3f);
        m_copy = made;
        m_own = SeenBy(m_b, made.Get<NetworkObject>()!)!.Get<PhysicsComponent>()!;
        m_hand = m_own.Get<Interactible>()!;
        Relay.Delay = 0.03;
        Relay.Loss = 0.1;
    }

    private void Carry(Vector3 velocity, float seconds)
    {
        Vector3 place = m_own.Transform.LocalPosition;
        for (int frame = 0; frame < seconds * 72; frame++)
        {
            place += velocity / 72;
            In(m_b, () => m_hand.LocalTranslateTo(place));
            Step();
        }
    }

    private float Apart => Vector3.Distance(m_own.GetPhysicsWorldPosition(), m_copy.GetPhysicsWorldPosition());

    [Fact]
    public void It_follows_the_hand_and_flies_on_for_both()
    {
        In(m_b, () => m_hand.LocalInteractionBegin(BPNode.RightHand, false));
        Carry(default, 0.3f);
        Assert.True(m_own.Get<NetView>()!.IsMine);
        Vector3 start = m_own.GetPhysicsWorldPosition();
        Carry(new Vector3(2, 0, 0), 0.5f);
        Assert.Equal(start.X + 1, m_own.GetPhysicsWorldPosition().X, 0.08f);
        Assert.True(Apart < 0.32f, $"{Apart} m apart while carried");
        Assert.True(m_copy.GetRigidBody().IsKinematic);

        In(m_b, () => m_hand.LocalInteractionEnd(BPNode.RightHand));
        Assert.InRange(m_own.GetVelocity().X, 1.8f, 2.2f);
        Run(0.3f);
        Assert.InRange(m_own.GetVelocity().X, 1.75f, 2.2f);
        Assert.True(m_own.GetVelocity().Y < -2);
        Assert.False(m_copy.GetRigidBody().IsKinematic);
        Run(0.3f);
        Assert.True(Apart < 0.15f, $"{Apart} m apart in flight");
    }

    [Theory]
    [InlineData(0.3f)]
    [InlineData(0.05f)]
    [InlineData(0)]
    public void Put_down_outside_of_play_it_stays_where_it_is_for_both(float rest)
    {
        In(m_b, () => m_hand.LocalInteractionBegin(BPNode.RightHand, false));
        Carry(new Vector3(0.5f, 0, 0), 0.5f);
        Carry(default, rest);
        In(m_b, () =>
        {
            m_hand.LocalInteractionEnd(BPNode.RightHand);
            m_own.PerformTempSleepLocal(10);
        });
        Vector3 place = m_own.GetPhysicsWorldPosition();
        Run(3);
        Assert.Equal(place, m_own.GetPhysicsWorldPosition());
        Assert.True(Apart < 0.02f, $"{Apart} m apart at rest");
        Assert.True(m_own.IsSleeping());
        Assert.True(m_copy.IsSleeping());
    }

    [Fact]
    public void When_its_holder_leaves_it_falls()
    {
        In(m_b, () => m_hand.LocalInteractionBegin(BPNode.RightHand, false));
        Carry(default, 0.5f);
        Assert.True(m_copy.GetRigidBody().IsKinematic);
        float height = m_copy.GetPhysicsWorldPosition().Y;
        Relay.Cut(m_b.Room);
        Run(1);
        Assert.True(m_copy.GetPhysicsWorldPosition().Y < height - 1);
    }
}
