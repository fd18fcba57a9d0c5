namespace Tests.Shared;

/// <summary>
/// Base of tests that step worlds by hand. An error in the log that the test doesn't expect fails it.
/// </summary>
public abstract class WorldTest : IDisposable
{
    private readonly List<World> m_worlds = [];

    protected TestLog Log { get; } = new();

    /// <summary>Worlds that stand still, as on a computer that was closed.</summary>
    protected HashSet<World> Asleep { get; } = [];

    /// <summary>The first world, made when first asked for.</summary>
    protected World World => m_worlds.Count > 0 ? m_worlds[0] : AddWorld();

    protected World AddWorld(WorldOptions? options = null)
    {
        var world = new World((options ?? new WorldOptions()) with { Log = Log });
        m_worlds.Add(world);
        return world;
    }

    /// <summary>Steps all worlds in turn.</summary>
    protected void Step(int frames = 1, float frameTime = 1 / 72f)
    {
        for (int i = 0; i < frames; i++)
            foreach (World world in m_worlds)
                if (!Asleep.Contains(world))
                    world.Step(frameTime);
    }

    public virtual void Dispose()
    {
        GC.SuppressFinalize(this);
        foreach (World world in m_worlds)
            world.Dispose();
        Log.AssertAsExpected();
    }
}
