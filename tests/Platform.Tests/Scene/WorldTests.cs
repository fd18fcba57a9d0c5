/*
 * Checks that worlds are independent of each other and that timers and routines keep their order
 * and their owner. Wander runs a seeded physics scene to its end and returns one vector, so that
 * runs in turn and on eight threads can be compared exactly. Ticker sets timers and a routine and
 * notes what fires in Heard, which the timer tests read after stepping.
 */
using System.Numerics;
using Platform.Physics;
using Platform.Tests.Physics;

namespace Platform.Tests.Scene;

public class WorldTests
{
    [Fact]
    public void Two_worlds_never_see_each_other()
    {
        using World a = new(), b = new();
        a.CreateObject("only in a").Add<Recorder>();
        Assert.NotNull(a.Find<Recorder>());
        Assert.Null(b.Find<Recorder>());
        b.NotifyAll("Ring", "b");
        b.Step(1);
        // a was neither notified nor stepped, so a Ring or Frame line in its journal could have
        // come only from b.
        Assert.DoesNotContain(a.Service<Journal>().Lines, line => line.Contains("Ring") || line.Contains("Frame"));
        Assert.NotSame(a.Service<Journal>(), b.Service<Journal>());
        Assert.Equal(0, a.Clock.Frame);
    }

    [Fact]
    public void Eight_worlds_at_once_end_like_eight_in_turn()
    {
        Vector3[] inTurn = [.. Enumerable.Range(0, 8).Select(Wander)];
        var atOnce = new Vector3[8];
        // i is the parameter of the lambda, so each thread has its own seed and writes its own
        // slot.
        Thread[] threads = [.. Enumerable.Range(0, 8).Select(i => new Thread(() => atOnce[i] = Wander(i)))];
        Array.ForEach(threads, thread => thread.Start());
        Array.ForEach(threads, thread => thread.Join());
        Assert.Equal(inTurn, atOnce);
        // Eight different results show that the seed matters; otherwise equal arrays would prove
        // little.
        Assert.Equal(8, inTurn.Distinct().Count());
    }

    [Fact]
    public void Timers_run_on_a_later_frame_in_order_and_die_with_their_owner()
    {
        using var world = new World();
        var ticker = world.CreateObject("ticker").Add<Ticker>();
        var other = world.CreateObject("other").Add<Ticker>();
        ticker.Begin();
        other.Begin();
        // Even a timer of 0 seconds waits for a later frame and does not run inside Begin.
        Assert.Empty(ticker.Heard);
        other.SceneObject.Destroy();
        // Timers and routines go on while their object is inactive, but those of the destroyed one
        // die.
        ticker.SceneObject.SetActive(false);
        world.Step(0.01f);
        // The cancelled timer of 0.01 s would be due in this step too, so its absence shows that
        // Cancel worked.
        Assert.Equal(["now", "routine 1"], ticker.Heard);
        for (int i = 0; i < 6; i++)
            world.Step(0.01f);
        // After 0.07 s in all, "later" was due at 0.05 and "routine 2" at about 0.06, since its
        // wait began in the first step.
        Assert.Equal(["now", "routine 1", "later", "routine 2"], ticker.Heard);
        Assert.Empty(other.Heard);
    }

    [Fact]
    public void A_timer_that_is_set_anew_again_and_again_runs_once_and_leaves_nothing()
    {
        using var world = new World();
        var ticker = world.CreateObject("ticker").Add<Ticker>();
        for (int i = 0; i < 10_000; i++)
            ticker.Restart();
        // Cancelled entries must not pile up: after 10,000 restarts the queue may hold ten at
        // most.
        Assert.InRange(Holdings.Of(world).Counts["Timers.m_queue"], 1, 10);
        for (int i = 0; i < 20; i++)
            world.Step(0.01f);
        Assert.Equal(["later"], ticker.Heard);
        Assert.Equal((0, 0), (Holdings.Of(world).Counts["Timers.m_queue"], Holdings.Of(world).Counts["Timers.m_pending"]));
    }

    private static Vector3 Wander(int seed)
    {
        using var world = new World(new WorldOptions { Seed = seed });
        world.Physics.SetLayersCollide(0, 0);
        world.Box(new Vector3(0, -0.5f, 0), new Vector3(9, 1, 9));
        for (int i = 0; i < 40; i++)
            world.Box(new Vector3(0, 0.1f + i * 0.1f, 0), new Vector3(0.1f)).SceneObject.Add<Wanderer>();
        for (int frame = 0; frame < 200; frame++)
            world.Step(1 / 72f);
        // One sum stands for all the boxes, so a single one that ends elsewhere shows.
        return world.FindAll<Wanderer>().Aggregate(Vector3.Zero, (sum, w) => sum + w.Transform.Position);
    }

    private sealed class Wanderer : Component
    {
        private RigidBody m_body = null!;

        protected override void OnCreated() => m_body = SceneObject.Add<RigidBody>();

        protected override void OnFrame()
        {
            // Taken from the world that is current while the hook runs; if threads shared that,
            // the forces and the end places would differ.
            Random random = World.Current.Random;
            m_body.AddForce(new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * 5);
        }
    }

    private sealed class Ticker : Component
    {
        public List<string> Heard { get; } = [];

        public void Begin()
        {
            After(0.05f, Later);
            After(0, () => Heard.Add("now"));
            After(0.01f, Cancelled);
            Cancel(Cancelled);
            StartRoutine(Steps());
        }

        private void Later() => Heard.Add("later");
        public void Restart()
        {
            // Without this each call would add another timer, and "later" would be heard thousands
            // of times.
            Cancel(Later);
            After(0.05f, Later);
        }

        private void Cancelled() => Heard.Add("cancelled");

        private IEnumerator<float> Steps()
        {
            yield return 0;
            Heard.Add("routine 1");
            yield return 0.05f;
            Heard.Add("routine 2");
        }
    }
}
