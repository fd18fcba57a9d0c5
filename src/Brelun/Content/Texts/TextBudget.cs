using System.Diagnostics;

namespace Brelun.Content;

/// <summary>What the letters of all texts of a scene may take: four or five of the longest. Others' long ones share a frame's time, too.</summary>
internal sealed class TextBudget
{
    private Task? m_writing;
    private int m_frame;
    private TimeSpan m_spent;

    internal FileMemory Pot { get; init; } = new(640);

    /// <summary>One text is built in each frame, however long it takes.</summary>
    internal TimeSpan MostInFrame { get; init; } = TimeSpan.FromMilliseconds(15);

    /// <summary>Begins to write a long text beside the scene. Null while another one is written.</summary>
    internal Task? TryWrite(Func<Task> begin) => m_writing is { IsCompleted: false } ? null : m_writing = begin();

    /// <summary>Builds a text's letters. False when this frame has no time left for it.</summary>
    internal bool TryBuild(int frame, Action build)
    {
        if (m_frame != frame)
            (m_frame, m_spent) = (frame, TimeSpan.Zero);
        if (m_spent > MostInFrame)
            return false;
        long start = Stopwatch.GetTimestamp();
        build();
        m_spent += Stopwatch.GetElapsedTime(start);
        return true;
    }
}
