namespace Platform.Scene;

/// <summary>A world's time. It moves only when the world is stepped.</summary>
public sealed class Clock
{
    private float m_stepTime = 0.02f;

    /// <summary>Frames begun so far; the same in a frame's physics steps and frame hooks.</summary>
    public int Frame { get; internal set; }

    /// <summary>Game seconds; inside a physics step the time of that step.</summary>
    public double Time => IsInPhysicsStep ? PhysicsTime : FrameTime;

    /// <summary>Length of this frame, or of the physics step inside one.</summary>
    public float Delta => IsInPhysicsStep ? StepTime : FrameDelta;

    /// <summary>Length of the frame in game time.</summary>
    public float FrameDelta { get; internal set; }

    public float SmoothDelta { get; internal set; } = 1 / 72f;

    /// <summary>Seconds without <see cref="TimeScale"/>.</summary>
    public double UnscaledTime { get; internal set; }

    public float TimeScale { get; set; } = 1;

    public bool IsInPhysicsStep { get; internal set; }

    /// <summary>Length of a physics step; a new value counts from the next step on. Nonsense is refused.</summary>
    public float StepTime
    {
        get => m_stepTime;
        set
        {
            if (float.IsFinite(value) && value > 0)
                m_stepTime = Math.Clamp(value, 0.001f, 0.1f);
            else
                Log.Warning($"Refused a physics step of {value} s");
        }
    }

    internal double FrameTime { get; set; }
    internal double PhysicsTime { get; set; }
}
