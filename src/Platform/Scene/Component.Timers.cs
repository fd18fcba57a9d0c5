namespace Platform.Scene;

public abstract partial class Component
{
    /// <summary>
    /// Runs the action once, in game time, on a later frame however short the delay. It goes on while the component is
    /// disabled and ends with it.
    /// </summary>
    protected void After(float seconds, Action action) => World.Timers.Add(this, seconds, action);

    /// <summary>Takes back every pending run of this method.</summary>
    protected void Cancel(Action action) => World.Timers.Cancel(this, action);

    protected void CancelAll() => World.Timers.Cancel(this, null);

    protected bool IsPending(Action action) => World.Timers.IsPending(this, action);

    /// <summary>
    /// Runs the steps, the first at once. Each yielded number is a wait in seconds; 0 goes on in the next frame.
    /// </summary>
    protected Routine StartRoutine(IEnumerator<float> steps)
    {
        var routine = new Routine(this, steps);
        routine.Continue();
        return routine;
    }
}

/// <summary>A method that runs a piece at a time. It ends with its component.</summary>
public sealed class Routine
{
    private readonly Component m_owner;
    private IEnumerator<float>? m_steps;

    internal Routine(Component owner, IEnumerator<float> steps)
    {
        m_owner = owner;
        m_steps = steps;
    }

    public bool IsRunning => m_steps is not null && m_owner.IsAlive();

    public void Stop()
    {
        IEnumerator<float>? steps = m_steps;
        m_steps = null;
        steps?.Dispose();
    }

    internal void Continue()
    {
        if (m_steps is not { } steps)
            return;
        bool goesOn = false;
        try
        {
            goesOn = steps.MoveNext() && m_steps is not null;
        }
        finally
        {
            // A step may have failed, or stopped its own routine.
            if (!goesOn)
            {
                m_steps = null;
                steps.Dispose();
            }
        }
        if (goesOn)
            m_owner.World.Timers.Add(m_owner, steps.Current, Continue);
    }
}
