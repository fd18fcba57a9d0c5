using Platform.Input;
using Platform.Jobs;
using Platform.Rooms;
using Platform.Storage;
using Platform.Web;

namespace Platform.Scene;

/// <summary>
/// One running scene with its clock, physics, jobs, timers and room client. Several live side by side in one
/// process and never see each other.
/// </summary>
public sealed partial class World : IDisposable
{
    [ThreadStatic]
    private static World? s_current;

    internal readonly List<SceneObject> m_roots = [];

    public World(WorldOptions? options = null)
    {
        Options = options ?? new WorldOptions();
        Random = new Random(Options.Seed);
        Data = Options.Data ?? DataFolder.InMemory();
        Background = new BackgroundWork(Options.Log);
        Web = new WebClient(this);
        Timers = new Timers(this);
        Physics = new PhysicsSpace(this);
        Input = new NamedInputs(Xr.Rig);
        ReadingInput.Add(ReadDevices);
        Room = new RoomClient(this);
        Delivering.Add(() => Background.Deliver());
    }

    /// <summary>The world that this thread steps or has entered.</summary>
    public static World Current => s_current ?? throw new InvalidOperationException("This thread is in no world: see World.Enter");

    public static World? CurrentOrNull => s_current;

    [AnyThread] public WorldOptions Options { get; }
    public Clock Clock { get; } = new();
    public Random Random { get; }
    [AnyThread] public PhysicsSpace Physics { get; }
    public RoomClient Room { get; }
    [AnyThread] public DataFolder Data { get; }
    [AnyThread] public ShippedFiles Shipped => Options.Shipped;
    public BackgroundWork Background { get; }
    public WebClient Web { get; }
    public IReadOnlyList<SceneObject> Roots => m_roots;
    internal Timers Timers { get; }

    /// <summary>The program wants to end: whoever steps the world stops after this frame.</summary>
    public bool IsEnding { get; private set; }

    public void End() => IsEnding = true;

    /// <summary>What the scene itself writes into the log; its background work is not heard.</summary>
    public event Action<LogLevel, string>? LineLogged;

    internal void TellLogged(LogLevel level, string text) => LineLogged?.Invoke(level, text);

    /// <summary>Makes this the current world of the thread until the answer is disposed.</summary>
    public Visit Enter() => new(this);

    public void Dispose()
    {
        using (Enter())
        {
            foreach (SceneObject root in m_roots.ToArray())
                root.DestroyNow();
            FinishDestroyed();
            Timers.StopRoutines();
            Closing.Run();
            Background.Close();
            Data.Preferences.Save();
            Physics.Dispose();
        }
    }

    public readonly struct Visit : IDisposable
    {
        private readonly World? m_before;

        internal Visit(World world)
        {
            m_before = s_current;
            s_current = world;
        }

        public void Dispose() => s_current = m_before;
    }
}

public sealed record WorldOptions
{
    public int Seed { get; init; } = 1;

    public I_LogSink? Log { get; init; }

    /// <summary>
    /// A frame first waits for the background work begun before it, so that a world stepped by hand always runs the
    /// same. Off in a window.
    /// </summary>
    public bool WaitsForBackgroundWork { get; init; } = true;

    /// <summary>The user's files. Without one the world keeps them in memory.</summary>
    public DataFolder? Data { get; init; }

    /// <summary>The files that came with the program.</summary>
    public ShippedFiles Shipped { get; init; } = new(Path.Combine(AppContext.BaseDirectory, "shipped"));

    public TemplateCatalogue Templates { get; init; } = new();
}
