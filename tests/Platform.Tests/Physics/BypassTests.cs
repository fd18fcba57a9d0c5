/*
 * Checks how a body marked as in hand treats its neighbours on a table. The constructor sets a
 * held cube, a block close beside it and a small cube on top, and lets them settle. Growing or
 * turning the held cube must leave the block alone yet carry the small cube, while moving it must
 * push the block. Once the held body is gone, the overlap that growth has left must be undone
 * slowly.
 */
using System.Numerics;
using Platform.Maths;
using Platform.Physics;

namespace Platform.Tests.Physics;

/// <summary>Something in a hand on a table full of toys.</summary>
public class BypassTests : WorldTest
{
    private const float k_step = 0.02f, k_size = 0.1f;

    private readonly RigidBody m_held, m_beside, m_above;

    public BypassTests()
    {
        World.Physics.SetLayersCollide(0, 0);
        World.Box(new Vector3(0, -0.5f, 0), new Vector3(10, 1, 10));
        m_held = World.Box(new Vector3(0, k_size / 2, 0), new Vector3(k_size)).SceneObject.Add<RigidBody>();
        // Its near face is at 0.077 - 0.025 = 0.052 and the held one's at 0.05, so they start 2 mm
        // apart.
        m_beside = World.Box(new Vector3(k_size * 0.77f, k_size / 4, 0), new Vector3(k_size / 2, k_size / 2, k_size * 2)).SceneObject.Add<RigidBody>();
        m_above = World.Box(new Vector3(0, k_size * 1.1f, 0), new Vector3(k_size / 5)).SceneObject.Add<RigidBody>();
        m_held.IsKinematic = m_held.IsInHand = true;
        Step(100, k_step);
    }

    /// <summary>A little in each step, as by a wheel or by two hands.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Grown_or_turned_it_leaves_alone_what_is_beside_it_and_carries_what_stands_on_it(bool grows)
    {
        Vector3 beside = m_beside.Position;
        for (int i = 1; i <= 50; i++)
        {
            if (grows)
            {
                m_held.Transform.LocalScale = new Vector3(1 + i * 0.02f);
                // The centre rises with the size, so that the underside stays on the table.
                m_held.MovePosition(new Vector3(0, k_size / 2 * (1 + i * 0.02f), 0));
            }
            else
                m_held.MoveRotation(Rotation.FromEuler(0, i * 2, 0));
            Step(1, k_step);
        }
        Step(30, k_step);
        Assert.Equal(0, Vector3.Distance(beside, m_beside.Position), 0.002f);
        // The top of the grown cube is at 0.2 and the small one's centre 0.01 above it: 2.1 times
        // k_size. Turning leaves the height at 1.1.
        Assert.Equal(k_size * (grows ? 2.1f : 1.1f), m_above.Position.Y, 0.005f);

        // Put down as something fixed, it has the other part from it, slowly.
        m_held.DestroyNow();
        float fastest = 0;
        for (int i = 0; i < 100; i++)
        {
            Step(1, k_step);
            fastest = MathF.Max(fastest, m_beside.Velocity.Length());
        }
        // The grown cube's face is at 0.1, so a block clear of it is centred at 0.125, or 1.25
        // times k_size; 1.24 allows 1 mm of overlap. The speed limit rules out a block that is
        // shot away.
        Assert.True(fastest < 0.5f && (!grows || m_beside.Position.X > 1.24f * k_size), $"{fastest} {m_beside.Position}");
    }

    [Fact]
    public void Moved_on_purpose_it_pushes()
    {
        // Moves 10 cm in a second while turning by 10 degrees. The front face ends at 0.15 at
        // least, which puts the block's centre near 0.175.
        for (int i = 1; i <= 50; i++)
        {
            m_held.MovePosition(new Vector3(0.002f * i, k_size / 2, 0));
            m_held.MoveRotation(Rotation.FromEuler(0, i * 0.2f, 0));
            Step(1, k_step);
        }
        Assert.True(m_beside.Position.X > k_size * 1.7f, $"{m_beside.Position}");
    }
}
