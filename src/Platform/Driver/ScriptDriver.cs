namespace Platform.Driver;

/// <summary>
/// Uses the program as a person would, by a script of one command a line, and prints one answer a line: "ok ..." or
/// "error ...".
/// </summary>
public sealed class ScriptDriver(World world, ScriptSource script, TextWriter answers, DriverCommands commands)
{
    private DriverCall? m_call;
    private IEnumerator<float>? m_steps;
    private double m_goesOnAt;

    /// <summary>The world that commands act on.</summary>
    public World World { get; set; } = world;

    public DriverCommands Commands { get; } = commands;

    /// <summary>Let time stand still while the next line is not there yet.</summary>
    public bool WaitsForLines { get; init; }

    public bool IsDone => m_steps is null && script.IsAtEnd;
    public bool HasFailed { get; private set; }

    /// <summary>To be called before each frame: runs commands until one needs time to pass.</summary>
    public void Advance()
    {
        while (m_steps is not null || Begin())
        {
            // The last command may have gone over to another world.
            using World.Visit visit = World.Enter();
            if (!Continue())
                return;
        }
    }

    private bool Begin()
    {
        while (script.Next(WaitsForLines) is { } line)
        {
            m_call = new DriverCall(this, line);
            if (!m_call.HasMore)
                continue;
            m_goesOnAt = 0;
            m_steps = Steps(m_call).GetEnumerator();
            return true;
        }
        return false;
    }

    /// <summary>Runs a command. It is an iterator, so that one which fails at once fails where the others do.</summary>
    private IEnumerable<float> Steps(DriverCall call)
    {
        foreach (float pause in Commands.Run(call.Word("command"), call))
            yield return pause;
    }

    /// <summary>Goes on with the command that is under way; false when it waits for time to pass.</summary>
    private bool Continue()
    {
        // Half a frame of tolerance: sums of frame times miss round numbers by a hair.
        if (World.Clock.Time + World.Clock.FrameDelta / 2 < m_goesOnAt)
            return false;
        try
        {
            if (m_steps!.MoveNext())
            {
                m_goesOnAt = World.Clock.Time + m_steps.Current;
                return false;
            }
            answers.WriteLine($"ok {m_call!.Answer}".TrimEnd());
        }
        catch (Exception e)
        {
            HasFailed = true;
            answers.WriteLine($"error {(e is DriverException ? e.Message : e)}");
        }
        answers.Flush();
        m_steps = null;
        return true;
    }
}
