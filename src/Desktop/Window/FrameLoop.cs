using System.Diagnostics;

namespace Desktop.Window;

/// <summary>
/// Runs scene frames in real time and draws after them. Some rules of a scene count frames, so these keep a steady
/// rate near 72 a second whatever the display does; a slow machine runs several for one picture.
/// </summary>
/// <param name="draw">Answers whether there was anything new. A hidden window needs no picture.</param>
public sealed class FrameLoop(GameWindow window, Action<float> step, Func<bool> draw)
{
    private const float k_wantedRate = 72;
    private const int k_mostStepsPerPicture = 4;

    /// <summary>Pictures come a little early or late even on a steady display: so much of a frame is forgiven.</summary>
    private const double k_forgiven = 0.25;

    /// <summary>
    /// Scene frames that come together while the window is hidden. Nobody sees or steers it then, and others in the room still hear of it 30 times a second.
    /// </summary>
    private const int k_stepsWhileHidden = 2;

    /// <summary>So many pictures without anything new are a rest, until the user does something. A longer one wakes less often.</summary>
    private const int k_picturesUntilRest = 20, k_picturesUntilSleep = 50;

    /// <summary>Seconds of a scene frame at rest, and how many of them come together in sleep.</summary>
    private const double k_longFrame = 1 / 12.0;
    private const int k_longFramesAtOnce = 3;

    private readonly double m_frameTime = 1 / SceneRate(window.RefreshRate);
    private long m_counted;
    private double m_owed;
    private int m_sameAgain;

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

    /// <summary>Steps and draws the world as long as the condition holds.</summary>
    /// <param name="close">Called when the user wants to close the window.</param>
    public void Run(Func<bool> goOn, Action close)
    {
        m_counted = Stopwatch.GetTimestamp();
        m_owed = m_frameTime;
        while (goOn())
        {
            if (window.PumpEvents())
                close();
            Advance();
            CountTime();
            if (TimeToStep is > 0 and double seconds)
                Wait((int)Math.Ceiling(seconds * 1000));
            CountTime();
        }
    }

    private bool IsAtRest => m_sameAgain > k_picturesUntilRest && window.TellsOfEvents;

    /// <summary>Steps in one long frame, as they come at rest.</summary>
    private int StepsAtRest => (int)Math.Round(k_longFrame / m_frameTime);

    private int StepsToWait => !IsAtRest ? window.IsHidden ? k_stepsWhileHidden : 1
        : m_sameAgain > k_picturesUntilSleep ? StepsAtRest * k_longFramesAtOnce : StepsAtRest;

    private double TimeToStep => (StepsToWait - k_forgiven) * m_frameTime - m_owed;

    private void Advance()
    {
        int steps = TakeSteps();
        if (!IsAtRest)
        {
            for (window.StepsLeft = steps; window.StepsLeft > 0; window.StepsLeft--)
                step((float)m_frameTime);
            if (steps > 0)
                Draw();
            return;
        }
        // What begins now is seen from its beginning.
        for (int left = steps; left > 0 && IsAtRest; left -= StepsAtRest)
        {
            step((float)(Math.Min(left, StepsAtRest) * m_frameTime));
            Draw();
        }
    }

    private void Draw() => m_sameAgain = draw() ? 0 : m_sameAgain + 1;

    private void Wait(int milliseconds)
    {
        if (!IsAtRest)
            Thread.Sleep(milliseconds);
        else if (window.AwaitEvent(milliseconds))
            m_sameAgain = 0;
    }

    private void CountTime()
    {
        long now = Stopwatch.GetTimestamp();
        m_owed += Stopwatch.GetElapsedTime(m_counted, now).TotalSeconds;
        m_counted = now;
    }

    private int TakeSteps()
    {
        int steps = (int)(m_owed / m_frameTime + k_forgiven);
        m_owed -= steps * m_frameTime;
        int most = IsAtRest ? StepsToWait : k_mostStepsPerPicture;
        if (steps <= most)
            return steps;
        m_owed = 0;
        return most;
    }
}
