using System.Numerics;
using Platform.Maths;
using Platform.Physics;

namespace Platform.Tests.Physics;

/// <summary>An arch as a box: two pillars and what lies on them. It is three metres wide and high, twice as large as in its own frame.</summary>
public class BoxPartsTests : WorldTest
{
    private const float k_step = 0.02f;

    private readonly BoxCollider m_arch;

    public BoxPartsTests()
    {
        World.Physics.SetLayersCollide(0, 0);
        World.Box(new Vector3(0, -0.5f, 0), new Vector3(20, 1, 20));
        m_arch = World.Box(new Vector3(1, 1.5f, 0), new Vector3(1.5f));
        m_arch.Transform.LocalScale = new Vector3(2);
        m_arch.Solids =
        [
            Bounds.FromSize(new Vector3(-0.5f, -0.25f, 0), new Vector3(0.5f, 1, 1.5f)),
            Bounds.FromSize(new Vector3(0.5f, -0.25f, 0), new Vector3(0.5f, 1, 1.5f)),
            Bounds.FromSize(new Vector3(0, 0.5f, 0), new Vector3(1.5f, 0.5f, 1.5f)),
        ];
    }

    /// <param name="isCarried">Whether the arch is a part of a body.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_ball_rolls_below_an_arch_and_lies_on_it_and_against_its_pillars(bool isCarried)
    {
        if (isCarried)
            m_arch.SceneObject.Add<RigidBody>(static body => body.IsKinematic = true);
        RigidBody below = Roll(new Vector3(1, 0.1f, -3), Vector3.UnitZ * 10), above = Roll(new Vector3(1, 3.2f, 0), default),
            against = Roll(new Vector3(0, 0.1f, -3), Vector3.UnitZ * 10);
        Step(100, k_step);
        Assert.InRange(below.Transform.Position.Z, 2, 20);
        Assert.Equal(3.1f, above.Transform.Position.Y, 0.01f);
        Assert.InRange(against.Transform.Position.Z, -20, -1.5f);
    }

    /// <summary>Pointers and searches have their own ways past its parts.</summary>
    [Fact]
    public void Queries_find_the_whole_box()
    {
        Assert.True(World.Physics.Raycast(new Ray(new Vector3(1, 0.5f, -3), Vector3.UnitZ), 10, out RayHit hit));
        Assert.Equal(1.5f, hit.Distance, 1e-4f);
    }

    private RigidBody Roll(Vector3 from, Vector3 velocity)
    {
        RigidBody ball = World.Ball(from, 0.1f).SceneObject.Add<RigidBody>();
        ball.Velocity = velocity;
        return ball;
    }
}
