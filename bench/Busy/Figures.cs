using System.Diagnostics;

namespace Bench.Busy;

/// <summary>
/// Times of the same work done again and again. The best shows what the code can do, the median what the machine gave
/// it; the processors' work is comparable even on a busy machine.
/// </summary>
internal sealed class Figures
{
    private const int k_smoothFrame = 16;

    private readonly List<double> m_times = [];
    private TimeSpan m_work;

    internal void Add(Action work)
    {
        TimeSpan before = Environment.CpuUsage.TotalTime;
        long start = Stopwatch.GetTimestamp();
        work();
        m_times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        m_work += Environment.CpuUsage.TotalTime - before;
    }

    /// <summary>How much longer each time took than the other's at its side: what else the machine does slows both.</summary>
    internal double RatioTo(Figures other) => m_times.Zip(other.m_times, static (own, others) => own / others).Order().ElementAt(m_times.Count / 2);

    internal double Best => m_times.Min();

    /// <summary>What a person sees as a jerk.</summary>
    internal string Jerks => $"longest {m_times.Max():0} ms, {m_times.Sum(time => Math.Max(time - k_smoothFrame, 0)):0} ms "
        + $"beyond {k_smoothFrame} in {m_times.Count} frames";

    public override string ToString() =>
        $"best {Best:0.00} ms, median {m_times.Order().ElementAt(m_times.Count / 2):0.00}, work {m_work.TotalMilliseconds / m_times.Count:0.00}";
}
