using System.Buffers;
using System.Diagnostics;
using System.Runtime.CompilerServices;
using Platform.Jobs;

namespace Platform.Web;

/// <summary>
/// An answer that grows. Room is taken as its bytes come, whatever its sender promises, and counts as long as anybody has them: many
/// large ones at once may be a trap. Where there is no more, the slowest gives way.
/// </summary>
/// <param name="expected">What its sender says, or 0.</param>
/// <param name="giveWay">Ends it, for any thread.</param>
internal sealed class WebBody(long expected, Action giveWay) : IDisposable
{
    /// <summary>Bytes of the first piece, within which most answers end. It is not worth counting.</summary>
    private const int k_first = 64 * 1024;

    private const int k_piece = 1024 * 1024;

    private static readonly TimeSpan s_untilOthersHaveEnded = TimeSpan.FromSeconds(0.05);
    private static readonly ConditionalWeakTable<byte[], FileMemory.Share> s_memory = [];

    /// <summary>The answers on their way that count. Whoever uses the list locks it.</summary>
    private static readonly List<WebBody> s_counted = [];

    /// <summary>All but the first are used again.</summary>
    private readonly List<byte[]> m_pieces = [];

    private readonly Action m_giveWay = giveWay;
    private readonly long m_begun = Stopwatch.GetTimestamp();
    private FileMemory.Share? m_memory;
    private long m_size;

    internal int Length { get; set; }

    private double BytesPerSecond => Length / Stopwatch.GetElapsedTime(m_begun).TotalSeconds;

    /// <summary>Where the next bytes go; empty when there is no room for them.</summary>
    internal async ValueTask<Memory<byte>> FindRoom(CancellationToken cancel)
    {
        while (Length == m_size && !TryGrow())
        {
            if (!DoOthersGiveWay())
                return default;
            await Task.Delay(s_untilOthersHaveEnded, cancel);
        }
        return m_pieces[^1].AsMemory(^(int)(m_size - Length)..);
    }

    /// <summary>All that has come, for good.</summary>
    internal byte[] ToArray()
    {
        byte[] all = m_pieces is [var only] && only.Length == Length ? only : Join();
        GiveBackPieces();
        if (m_memory is { } memory)
        {
            memory.GiveBack(m_size - Length);
            s_memory.Add(all, memory);
            m_memory = null;
        }
        return all;
    }

    public void Dispose()
    {
        lock (s_counted)
            s_counted.Remove(this);
        GiveBackPieces();
        m_memory?.Dispose();
    }

    private void GiveBackPieces()
    {
        foreach (byte[] piece in m_pieces.Skip(1))
            ArrayPool<byte>.Shared.Return(piece);
        m_pieces.Clear();
    }

    private byte[] Join()
    {
        byte[] all = GC.AllocateUninitializedArray<byte>(Length);
        int end = 0;
        foreach (byte[] piece in m_pieces)
        {
            int length = Math.Min(piece.Length, Length - end);
            piece.AsSpan(0, length).CopyTo(all.AsSpan(end));
            end += length;
        }
        return all;
    }

    private bool TryGrow()
    {
        if (m_size > 0 && !TryCount(m_size + k_piece))
            return false;
        m_pieces.Add(m_size > 0 ? ArrayPool<byte>.Shared.Rent(k_piece) : new byte[expected is > 0 and <= k_piece ? expected : k_first]);
        m_size += m_pieces[^1].Length;
        return true;
    }

    /// <summary>Counts so many bytes more of the answer, if there is room for them. What nobody has any more may still count, until it is collected.</summary>
    private bool TryCount(long size)
    {
        if (m_memory is null)
        {
            m_memory = FileMemory.Downloads.Count(0);
            lock (s_counted)
                s_counted.Add(this);
        }
        if (m_memory.TryGrow(size))
            return true;
        GC.Collect();
        GC.WaitForPendingFinalizers();
        return m_memory.TryGrow(size);
    }

    private bool DoOthersGiveWay()
    {
        WebBody slowest;
        lock (s_counted)
            slowest = s_counted.MinBy(static body => body.BytesPerSecond)!;
        if (slowest == this)
            return false;
        slowest.m_giveWay();
        return true;
    }
}
