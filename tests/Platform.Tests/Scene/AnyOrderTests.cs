/*
 * Drives one world through random creation, destruction, switching and reparenting, much of it
 * from inside component hooks, and checks that each component's hooks come in a legal order. Act
 * picks one act from a seeded generator and gives each new Creature a reaction that may call Act
 * again. A Creature checks its own flags as each hook runs, and CheckAtRest compares them with the
 * tree once a quiet frame has passed. A broken rule is logged as an error together with the hooks
 * that creature has lived through.
 */
namespace Platform.Tests.Scene;

/// <summary>
/// Thousands of random acts, many of them inside hooks: whatever they do to the tree, every component lives one whole and
/// orderly life.
/// </summary>
public sealed class AnyOrderTests : WorldTest
{
    private readonly List<Creature> m_all = [];
    private Random m_random = new(1);
    /// <summary>
    /// While true, reactions do nothing, so one Step can settle what earlier hooks have stirred up.
    /// </summary>
    private bool m_isQuiet;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void Every_component_lives_one_orderly_life(int seed)
    {
        m_random = new Random(seed);
        using World.Visit visit = World.Enter();
        for (int frame = 0; frame < 400; frame++)
        {
            for (int i = 0; i < 5; i++)
                Act(3);
            Step();
            // Hooks of the last moment have acted too: what they did shows one quiet frame later.
            m_isQuiet = true;
            Step();
            m_isQuiet = false;
            foreach (Creature creature in m_all)
                creature.CheckAtRest();
            m_all.RemoveAll(creature => creature.IsOver);
        }
        // Finished creatures have left m_all, so equal counts mean that the world neither kept a
        // dead one nor lost a living one.
        Assert.Equal(World.FindAll<Creature>(inactiveToo: true).Count, m_all.Count);
    }

    private void Act(int depth)
    {
        if (depth == 0)
            return;
        // Creatures destroyed in this frame stay in m_all until it has been checked, so acts also
        // hit objects that are already dying.
        SceneObject? any = m_all.Count > 0 ? Any().SceneObject : null;
        // Below 60 creatures, 12 of the 20 numbers create something; from 60 on, only 0 to 7 can
        // come up, which change or destroy, so the tree stops growing.
        switch (m_random.Next(m_all.Count < 60 ? 20 : 8))
        {
            case 0: any?.Destroy(); break;
            case 1: any?.DestroyNow(); break;
            case 2: any?.SetActive(m_random.Next(3) > 0); break;
            case 3: any?.SetParent(null); break;
            // The IsBelow test keeps an object from being hung below its own descendant, which
            // would close a ring.
            case 4 when any is not null && Any().SceneObject is var target && !target.IsBelow(any): any.SetParent(target); break;
            case 5 when any is not null: Any().IsEnabled = m_random.Next(3) > 0; break;
            case 6 when any is not null: Any().Destroy(); break;
            case 7 when any is not null: Any().DestroyNow(); break;
            case > 7 and < 12: World.CreateObject("x", any).Add<Creature>(Prepare); break;
            case > 11 and < 15: any?.Add<Creature>(Prepare); break;
            case > 14:
                World.Instantiate(new Template("tree", scope =>
                {
                    scope.Add<Creature>(Prepare);
                    SceneObject child = scope.Child("child");
                    child.Add<Creature>(Prepare);
                    scope.Child("leaf", parent: child).Add<Creature>(Prepare);
                }), any);
                break;
        }

        void Prepare(Creature creature)
        {
            // The depth is fixed when the creature is made: one made by Act(3) reacts with Act(2),
            // one made by Act(1) with Act(0), which does nothing.
            creature.m_react = () => { if (!m_isQuiet && m_random.Next(4) == 0) Act(depth - 1); };
            m_all.Add(creature);
        }
    }

    private Creature Any() => m_all[m_random.Next(m_all.Count)];

    private sealed class Creature : Component
    {
        public Action m_react = () => { };
        private readonly List<string> m_life = [];
        private bool m_isCreated, m_isEnabled, m_isStarted;

        public bool IsOver { get; private set; }

        public void CheckAtRest()
        {
            bool isHere = this.IsAlive() && SceneObject.IsAlive();
            // A destroyed ancestor counts as well, so a component is here only if the whole chain
            // above it is alive.
            for (SceneObject? o = SceneObject; o is not null; o = o.Parent)
                isHere &= o.IsAlive();
            Require(isHere == this.IsAlive(), "alive below something destroyed");
            Require(m_isEnabled == (isHere && IsActiveAndEnabled), $"enabled {m_isEnabled}");
            Require(!isHere || !m_isEnabled || m_isStarted, "not started");
            // A creature that was never created may vanish silently; one that was must have had
            // OnDestroyed.
            Require(isHere || !m_isCreated || IsOver, "gone without its last hook");
            IsOver |= !isHere;
        }

        protected override void OnCreated() => Live("created", !m_isCreated && !IsOver, () => m_isCreated = true);
        protected override void OnEnabled() => Live("enabled", m_isCreated && !m_isEnabled && !IsOver, () => m_isEnabled = true);
        /// <summary>
        /// m_isStarted is not reset when the creature is disabled, so a second start after enabling
        /// anew is reported.
        /// </summary>
        protected override void OnStart() => Live("started", m_isEnabled && !m_isStarted, () => m_isStarted = true);
        protected override void OnPhysicsStep() => Live("step", m_isEnabled && m_isStarted, () => { });
        protected override void OnFrame() => Live("frame", m_isEnabled && m_isStarted, () => { });
        protected override void OnDisabled() => Live("disabled", m_isEnabled, () => m_isEnabled = false);
        protected override void OnDestroyed() => Live("destroyed", m_isCreated && !m_isEnabled && !IsOver, () => IsOver = true);

        private void Live(string hook, bool isDue, Action then)
        {
            m_life.Add(hook);
            Require(isDue, "out of order");
            // The flag changes before the reaction runs, because the reaction can set off further
            // hooks on this same creature: one destroyed inside OnEnabled must already count as
            // enabled when OnDisabled comes.
            then();
            m_react();
        }

        private void Require(bool holds, string what)
        {
            if (!holds)
                Platform.Log.Error($"{what}: {string.Join(' ', m_life)}");
        }
    }
}
