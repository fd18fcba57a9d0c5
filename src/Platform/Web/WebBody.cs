using System.Runtime.CompilerServices;
using Platform.Jobs;

namespace Platform.Web;

/// <summary>An answer that grows. It counts as long as anybody has its bytes: many large ones at once may be a trap.</summary>
/// <param name="expected">What its sender says, or 0.</param>
/// <param name="most">More is not taken.</param>
internal sealed class WebBody(long expected, long most)
{
    private const int k_first = 64 * 1024;

    /// <summary>Room made at once for an answer that says it is long.</summary>
    private const long k_trusted = 16 * 1024 * 1024;

    /// <summary>Less isn't worth counting.</summary>
    private const int k_small = 1024 * 1024;

    private static readonly ConditionalWeakTable<byte[], FileMemory.Share> s_memory = [];

    private byte[] m_bytes = [];

    internal int Length { get; set; }

    /// <summary>Where the next bytes go; empty when there is no room for them.</summary>
    internal Memory<byte> Free
    {
        get
        {
            if (Length == m_bytes.Length)
                Resize(Math.Min(NextSize(), most + 1));
            return m_bytes.AsMemory(Length);
        }
    }

    /// <summary>Null when there is no room for it.</summary>
    internal byte[]? ToArray() => Length == m_bytes.Length || Resize(Length) ? m_bytes : null;

    private long NextSize()
    {
        if (Length == 0)
            return expected > 0 ? Math.Min(expected, k_trusted) : k_first;
        return expected > Length ? expected : 2L * Length;
    }

    private bool Resize(long size)
    {
        FileMemory.Share? memory = size < k_small ? null : TryTake(size);
        if (size >= k_small && memory is null)
            return false;
        byte[] bytes = new byte[size];
        m_bytes.AsSpan(0, Length).CopyTo(bytes);
        if (memory is not null)
            s_memory.Add(bytes, memory);
        if (s_memory.TryGetValue(m_bytes, out FileMemory.Share? before))
            before.Dispose();
        m_bytes = bytes;
        return true;
    }

    /// <summary>What nobody has any more may still count.</summary>
    private static FileMemory.Share? TryTake(long size)
    {
        if (FileMemory.Downloads.TryTake(size) is { } memory)
            return memory;
        GC.Collect();
        GC.WaitForPendingFinalizers();
        return FileMemory.Downloads.TryTake(size);
    }
}
