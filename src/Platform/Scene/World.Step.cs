namespace Platform.Scene;

public sealed partial class World
{
    private const float k_longestFrame = 0.1f;

    private readonly HookList m_physicsHooks = new(Hooks.PhysicsStep);
    private readonly HookList m_frameHooks = new(Hooks.Frame);
    private readonly HookList m_lateHooks = new(Hooks.LateFrame);
    private List<Component> m_pendingStarts = [];
    private List<Component> m_startsInHand = [];

    /// <summary>Network messages, finished jobs, web answers and loads are handed over here.</summary>
    public Phase Delivering { get; } = new("delivering");

    /// <summary>Input devices are read here, once a frame.</summary>
    public Phase ReadingInput { get; } = new("reading input");

    /// <summary>What changed in the frame is gathered here, after all hooks.</summary>
    public Phase Flushing { get; } = new("flushing");

    /// <summary>What was gathered leaves for the network here.</summary>
    public Phase Sending { get; } = new("sending");

    /// <summary>The world is disposed.</summary>
    public Phase Closing { get; } = new("closing");

    /// <summary>Runs one frame, all but the drawing.</summary>
    public void Step(float frameTime)
    {
        using Visit visit = Enter();
        AdvanceClock(frameTime);
        Background.BeginFrame(Options.WaitsForBackgroundWork);
        Delivering.Run();
        ReadingInput.Run();
        RunPhysics();
        RunPendingStarts();
        m_frameHooks.Run();
        Timers.Run();
        m_lateHooks.Run();
        Flushing.Run();
        Sending.Run();
        FinishDestroyed();
        RunPendingStarts();
        Data.Preferences.SaveChanges();
    }

    private void AdvanceClock(float frameTime)
    {
        float delta = float.IsFinite(frameTime) ? Math.Clamp(frameTime, 0, k_longestFrame) : 0;
        Clock.Frame++;
        Clock.UnscaledTime += delta;
        Clock.FrameDelta = delta * Clock.TimeScale;
        Clock.FrameTime += Clock.FrameDelta;
        Clock.SmoothDelta += (Clock.FrameDelta - Clock.SmoothDelta) * 0.2f;
    }

    private void RunPhysics()
    {
        // A hair of tolerance: frames of exactly one step must not skip one through rounding.
        while (Clock.PhysicsTime + Clock.StepTime <= Clock.FrameTime + 1e-6)
        {
            Clock.PhysicsTime += Clock.StepTime;
            Clock.IsInPhysicsStep = true;
            RunPendingStarts();
            Physics.BeginStep();
            m_physicsHooks.Run();
            StepSolver();
            Clock.IsInPhysicsStep = false;
        }
        Physics.Interpolate((float)Math.Clamp((Clock.FrameTime - Clock.PhysicsTime) / Clock.StepTime, 0, 1));
    }

    /// <summary>Runs a physics step and goes on if it fails: whatever the solver stumbles over, the scene can still be saved.</summary>
    private void StepSolver()
    {
        try
        {
            Physics.Step(Clock.StepTime);
        }
        catch (Exception e)
        {
            Log.Error("A physics step failed", e);
        }
    }

    private void RunPendingStarts()
    {
        while (m_pendingStarts.Count > 0)
        {
            (m_startsInHand, m_pendingStarts) = (m_pendingStarts, m_startsInHand);
            m_startsInHand.Sort(static (a, b) => a.Serial.CompareTo(b.Serial));
            foreach (Component component in m_startsInHand)
                component.Start();
            m_startsInHand.Clear();
        }
    }

    internal void Enlist(Component component, bool startPending)
    {
        Hooks hooks = component.Type.Hooks;
        if (startPending && (hooks & Hooks.Start) != 0)
            m_pendingStarts.Add(component);
        if ((hooks & (Hooks.PhysicsStep | Hooks.Frame | Hooks.LateFrame)) == 0)
            return;
        m_physicsHooks.Add(component);
        m_frameHooks.Add(component);
        m_lateHooks.Add(component);
    }

    internal void NoteRetired(Component component)
    {
        if (component.ListedIn == Hooks.None)
            return;
        m_physicsHooks.NoteRetired(component);
        m_frameHooks.NoteRetired(component);
        m_lateHooks.NoteRetired(component);
    }
}
