/*
 * Checks how a tree is cloned and how routines live and end. Linked carries one reference into its
 * tree, one out of it and one plain object, and its CloneFrom decides what the copy gets for each.
 * Worker runs a routine that notes each step in m_done, so the tests can compare the list with the
 * time stepped so far and see what inactivity, a failure and destruction do to it.
 */
namespace Platform.Tests.Scene;

public sealed class CopyAndRoutineTests : WorldTest
{
    private sealed class Linked : Component
    {
        public Linked? m_inside;
        public SceneObject? m_outside;
        public object? m_shared;
        public string m_seenWhenCreated = "";

        /// <summary>
        /// Notes the names as they stand in the creation hook, which shows whether CloneFrom had
        /// filled the references by then.
        /// </summary>
        protected override void OnCreated() => m_seenWhenCreated = $"{m_inside?.SceneObject.Name}, {m_outside?.Name}";

        protected override void CloneFrom(Component source, CloneMap copies)
        {
            base.CloneFrom(source, copies);
            var original = (Linked)source;
            // The map gives the copy for an object inside the cloned tree and the same object for
            // one outside it, so both references can go through it.
            m_inside = copies.Of(original.m_inside);
            m_outside = copies.Of(original.m_outside);
            m_shared = original.m_shared;
        }
    }

    private sealed class Worker : Component
    {
        public readonly List<string> m_done = [];

        public Routine Begin() => StartRoutine(Work());
        public void StopTimers() => CancelAll();

        /// <summary>
        /// Each yielded number is the wait in seconds, and 0 means the next frame. The finally
        /// block notes "end" both when the last step throws and when the routine is ended from
        /// outside.
        /// </summary>
        private IEnumerator<float> Work()
        {
            try
            {
                m_done.Add("first");
                yield return 0;
                m_done.Add("second");
                yield return 0.5f;
                m_done.Add("third");
                yield return 0;
                throw new InvalidOperationException("bad step");
            }
            finally
            {
                m_done.Add("end");
            }
        }
    }

    [Fact]
    public void A_copy_points_into_itself_and_shares_the_rest()
    {
        SceneObject elsewhere = World.CreateObject("Elsewhere"), tree = World.CreateObject("Tree");
        SceneObject leaf = World.CreateObject("Leaf", tree);
        leaf.Layer = 7;
        leaf.Transform.LocalPosition = new(1, 2, 3);
        SceneObject hidden = World.CreateObject("Hidden", tree);
        hidden.SetActive(false);
        object mesh = new();
        // The leaf gets its Linked inside the callback, so m_inside points at a component within
        // the tree that is cloned later.
        Linked original = tree.Add<Linked>(linked => (linked.m_inside, linked.m_outside, linked.m_shared) = (leaf.Add<Linked>(), elsewhere, mesh));
        original.IsEnabled = false;

        SceneObject copy = World.Clone(tree, elsewhere);

        Linked copied = copy.Get<Linked>()!;
        SceneObject copiedLeaf = copy.FindChild("Leaf")!;
        Assert.Equal((copiedLeaf.Get<Linked>(), elsewhere, mesh), (copied.m_inside, copied.m_outside, copied.m_shared));
        Assert.Equal("Leaf, Elsewhere", copied.m_seenWhenCreated);
        Assert.Equal((elsewhere, 7, leaf.Transform.LocalPosition), (copy.Parent, copiedLeaf.Layer, copiedLeaf.Transform.LocalPosition));
        Assert.False(copied.IsEnabled || copy.FindChild("Hidden")!.IsActive);
    }

    [Fact]
    public void A_routine_goes_on_frame_by_frame_and_a_failure_ends_it()
    {
        Worker worker = World.CreateObject("Worker").Add<Worker>();
        Routine routine = worker.Begin();
        Assert.Equal(["first"], worker.m_done);
        Step(1, 0.1f);
        Assert.Equal(["first", "second"], worker.m_done);
        // An inactive object does not hold up its routine: the wait of 0.5 s goes on. Four steps
        // of 0.1 s are too few, and the fifth brings "third".
        worker.SceneObject.SetActive(false);
        Step(4, 0.1f);
        Assert.Equal(2, worker.m_done.Count);
        Step(1, 0.1f);
        Assert.Equal("third", worker.m_done[^1]);
        // The exception comes one frame after "third" and is logged, so the text has to be
        // announced before stepping.
        Log.Expect("bad step");
        Step(2, 0.1f);
        Assert.Equal("end", worker.m_done[^1]);
        Assert.False(routine.IsRunning);
    }

    [Fact]
    public void A_routine_ends_with_its_component()
    {
        Worker worker = World.CreateObject("Worker").Add<Worker>();
        Routine routine = worker.Begin();
        // CancelAll ends timers but not routines; destroying the object does end them, at once and
        // before the next step.
        worker.StopTimers();
        Assert.True(routine.IsRunning);
        worker.SceneObject.Destroy();
        Assert.False(routine.IsRunning);
        // Long enough for "second" and "third" to fall due if the routine were still alive.
        Step(3, 0.5f);
        Assert.Equal(["first", "end"], worker.m_done);
    }
}
