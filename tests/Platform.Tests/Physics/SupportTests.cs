/*
 * Checks that a sleeping box wakes and falls once the box under it no longer carries it. The
 * constructor lays a floor with its top at 0 and puts m_below on it; the test sets a smaller box
 * on top, waits until it sleeps, runs one action from s_ways and looks at its height a second
 * later. The actions get the test instance, so they can reach m_below and step the world
 * themselves.
 */
using System.Numerics;
using Platform.Physics;

namespace Platform.Tests.Physics;

/// <summary>Nothing stays in the air when what carried it goes.</summary>
public class SupportTests : WorldTest
{
    private const float k_step = 0.02f;
    private static readonly Vector3 s_away = new(1, 0, 0);

    /// <summary>
    /// The text only names the case in the failure message. In the case without a body, two steps
    /// pass after the body is destroyed, so that what moves afterwards is a collider standing on
    /// its own.
    /// </summary>
    public static readonly TheoryData<string, Action<SupportTests>> s_ways = new()
    {
        { "led away", test => test.Take(place => test.m_below.LeadTo(place, Quaternion.Identity, mayFly: false)) },
        { "carried away", test => test.Take(test.m_below.MovePosition) },
        { "set elsewhere", test => test.m_below.Transform.Position += s_away },
        { "laid elsewhere", test => test.m_below.LieDown(test.m_below.Position + s_away, Quaternion.Identity) },
        { "switched off", test => test.m_below.SceneObject.SetActive(false) },
        { "destroyed", test => test.m_below.SceneObject.Destroy() },
        { "without its body, then elsewhere", test => { test.m_below.DestroyNow(); test.Step(2, k_step); test.m_below.Transform.Position += s_away; } },
        { "a trigger", test => test.m_below.Get<BoxCollider>()!.IsTrigger = true },
        { "on another layer", test => test.m_below.SceneObject.Layer = 5 },
        { "small", test => test.m_below.Transform.LocalScale = new Vector3(0.1f) },
    };

    private readonly RigidBody m_below;

    public SupportTests()
    {
        // Only layer 0 against itself is set here; the case that moves the lower box to layer 5
        // depends on that.
        World.Physics.SetLayersCollide(0, 0);
        World.Box(new Vector3(0, -0.5f, 0), new Vector3(10, 1, 10));
        m_below = World.Box(new Vector3(0, 0.05f, 0), new Vector3(0.1f)).SceneObject.Add<RigidBody>();
    }

    [Theory]
    [MemberData(nameof(s_ways))]
    public void It_falls_when_what_carries_it_is(string how, Action<SupportTests> go)
    {
        // The lower box reaches up to 0.1, so this one, 0.04 high, rests with its centre at 0.12.
        // On the floor its centre would be at 0.02, and on the shrunken box, 0.01 high, at 0.03;
        // the limit of 0.05 below covers both.
        RigidBody above = World.Box(new Vector3(0, 0.12f, 0), new Vector3(0.04f)).SceneObject.Add<RigidBody>();
        Step(100, k_step);
        // It has to sleep first: a box that is still awake would fall anyway and prove nothing
        // about waking.
        Assert.True(above.IsSleeping && above.Position.Y > 0.11f);
        go(this);
        Step(50, k_step);
        Assert.True(above.Position.Y < 0.05f, $"{how}: {above.Position}");
    }

    /// <summary>
    /// Moves the lower box as a held, kinematic body along s_away, one small move before each step.
    /// The offsets run from 0 to 49/50, so it ends 0.98 from where it began, after one second.
    /// </summary>
    private void Take(Action<Vector3> move)
    {
        m_below.IsKinematic = m_below.IsInHand = true;
        Vector3 place = m_below.Position;
        for (int i = 0; i < 50; i++)
        {
            move(place + s_away * (i / 50f));
            Step(1, k_step);
        }
    }
}
