using Brelun.Physics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Physics;

public sealed class ToyPartTests : RoomTest
{
    [Fact]
    public void One_part_follows_softly_and_another_takes_only_the_height()
    {
        World world = Start();
        SceneObject root = world.CreateObject("Root"), toy = world.CreateObject("Toy", root), part = world.CreateObject("Part", toy);
        toy.Transform.Position = new Vector3(3, 2, 5);
        part.Add<OnlyY>();
        SceneObject follower = world.CreateObject("Follower");
        follower.Add<FollowTransform>(follow => follow.m_target = toy);
        Step(2);
        Assert.Equal(new Vector3(0, 2, 0), part.Transform.LocalPosition);
        Assert.InRange(follower.Transform.Position.X, 0.1f, 1);
        Run(3);
        Assert.Equal(3, follower.Transform.Position.X, 0.01f);
    }

    [Fact]
    public void An_unsteady_body_turns_a_tenth_farther_than_it_spins()
    {
        World world = Start();
        Assert.Equal(1.1f, Spin(isUnsteady: true) / Spin(isUnsteady: false), 0.02f);

        float Spin(bool isUnsteady)
        {
            SceneObject top = world.CreateObject("Top");
            top.Add<BoxCollider>(box => box.Size = new Vector3(0.1f, 0.2f, 0.3f));
            RigidBody body = top.Add<RigidBody>();
            if (isUnsteady)
                top.Add<UnstableRotation>();
            body.AngularVelocity = Vector3.UnitY;
            Run(1);
            return Quaternion.Identity.AngleTo(top.Transform.Rotation);
        }
    }
}
