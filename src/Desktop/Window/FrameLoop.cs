using System.Diagnostics;

namespace Desktop.Window;

/// <summary>
/// Runs scene frames in real time and draws after them. Some rules of a scene count frames, so these keep a steady
/// rate near 72 a second whatever the display does; a slow machine runs several for one picture.
/// </summary>
public sealed class FrameLoop(GameWindow window, Action<float> step, Action draw)
{
    private const float k_wantedRate = 72;
    private const int k_mostStepsPerPicture = 4;

    private readonly double m_frameTime = 1 / SceneRate(window.RefreshRate);
    private double m_owed;

    /// <summary>The display's rate divided by the whole number that comes nearest to 72.</summary>
    public static float SceneRate(float refreshRate)
    {
        if (refreshRate < k_wantedRate / 2)
            return k_wantedRate;
        float below = MathF.Floor(refreshRate / k_wantedRate), above = below + 1;
        return below > 0 && refreshRate / below - k_wantedRate < k_wantedRate - refreshRate / above
            ? refreshRate / below
            : refreshRate / above;
    }

    /// <summary>Until the window is asked to close or the condition fails.</summary>
    public void Run(Func<bool>? goOn = null)
    {
        long last = Stopwatch.GetTimestamp();
        m_owed = m_frameTime;
        while (!window.IsCloseRequested && (goOn?.Invoke() ?? true))
        {
            window.PumpEvents();
            int steps = TakeSteps();
            for (window.StepsLeft = steps; window.StepsLeft > 0; window.StepsLeft--)
                step((float)m_frameTime);
            if (steps > 0 && !window.IsHidden)
                draw();
            else
                Thread.Sleep(1);
            long now = Stopwatch.GetTimestamp();
            m_owed += Stopwatch.GetElapsedTime(last, now).TotalSeconds;
            last = now;
        }
    }

    private int TakeSteps()
    {
        // Pictures come a little early or late even on a steady display: a quarter of a frame is forgiven.
        int steps = (int)(m_owed / m_frameTime + 0.25);
        m_owed -= steps * m_frameTime;
        if (steps <= k_mostStepsPerPicture)
            return steps;
        m_owed = 0;
        return k_mostStepsPerPicture;
    }
}
