namespace Platform.Jobs;

/// <summary>
/// What files may take of the machine's memory, all together and whoever brought them: a few bytes can promise billions of
/// points. It is taken before it is needed, and given back after. All worlds of the process share it.
/// </summary>
/// <remarks>
/// There is a part for each step, and whoever has some of one may wait only for the parts below it: so nobody waits for ever.
/// </remarks>
public sealed class FileMemory
{
    private const long k_megabyte = 1 << 20;

    /// <summary>What part of the free memory one picture gets at most: an eighth, and ever less the less there is.</summary>
    private const int k_partForOne = 8;

    private readonly Lock m_gate = new();
    private readonly long m_size;
    private readonly Queue<(long Bytes, TaskCompletionSource Turn)> m_waiting = [];
    private long m_left;

    public FileMemory(long megabytes) => m_size = m_left = megabytes * k_megabyte;

    /// <summary>Answers from the web until somebody has read them.</summary>
    public static FileMemory Downloads { get; } = new(384);

    /// <summary>Models while they are read.</summary>
    public static FileMemory Models { get; } = new(256);

    /// <summary>Pictures while they are read.</summary>
    public static FileMemory Pictures { get; } = new(320);

    /// <summary>Films while their size is found out: two at a time.</summary>
    public static FileMemory Films { get; } = new(640);

    /// <summary>What is seen, as long as it is there: here and on the graphics device, which may have no memory of its own.</summary>
    public static FileMemory Shown { get; } = new(800);

    /// <summary>Bytes that are free now. Others may take them in the next moment.</summary>
    public long Left => Interlocked.Read(ref m_left);

    /// <summary>Waits until there is so much. What is larger than all of it gets that, and is then alone. For workers.</summary>
    public Share Take(long bytes)
    {
        bytes = Math.Min(bytes, m_size);
        var turn = new TaskCompletionSource();
        lock (m_gate)
        {
            m_waiting.Enqueue((bytes, turn));
            LetIn();
        }
        turn.Task.Wait();
        return new Share(this, bytes);
    }

    /// <summary>Takes memory until the share is given back. Null when there isn't so much.</summary>
    public Share? TryTake(long bytes) => TryLend(bytes) ? new Share(this, bytes) : null;

    /// <summary>
    /// As much as is wanted or, so that there is always room for another, a part of what is left: the fuller it is, the smaller
    /// pictures become.
    /// </summary>
    /// <param name="pictures">What wants it counts as so many.</param>
    public Share TakePart(long wanted, int pictures = 1)
    {
        lock (m_gate)
        {
            long left = Math.Max(m_left, 0), bytes = Math.Min(wanted, (long)((double)left / m_size * left / k_partForOne) * pictures);
            m_left -= bytes;
            return new Share(this, bytes);
        }
    }

    /// <summary>Counts memory that is taken already, even where there isn't so much.</summary>
    public Share Count(long bytes)
    {
        lock (m_gate)
            m_left -= bytes;
        return new Share(this, bytes);
    }

    private bool TryLend(long bytes)
    {
        lock (m_gate)
        {
            if (bytes > m_left)
                return false;
            m_left -= bytes;
            return true;
        }
    }

    private void GiveBack(long bytes)
    {
        lock (m_gate)
        {
            m_left += bytes;
            LetIn();
        }
    }

    /// <summary>Gives those who wait their memory, one after the other, or large ones would never come in.</summary>
    private void LetIn()
    {
        while (m_waiting.TryPeek(out (long Bytes, TaskCompletionSource Turn) next) && next.Bytes <= m_left)
        {
            m_waiting.Dequeue();
            m_left -= next.Bytes;
            next.Turn.SetResult();
        }
    }

    /// <summary>Memory that somebody has taken. It goes back when this is disposed, or with whatever held it.</summary>
    public sealed class Share : IDisposable
    {
        private FileMemory? m_owner;

        internal Share(FileMemory owner, long bytes) => (m_owner, Bytes) = (owner, bytes);

        public long Bytes { get; private set; }

        ~Share() => GiveBack();

        public void Dispose()
        {
            GiveBack();
            GC.SuppressFinalize(this);
        }

        /// <summary>Takes more for the same. False when there isn't so much in all.</summary>
        internal bool TryGrow(long bytes)
        {
            if (m_owner?.TryLend(bytes - Bytes) != true)
                return false;
            Bytes = bytes;
            return true;
        }

        /// <summary>Gives back so many bytes of it before the rest.</summary>
        internal void GiveBack(long bytes)
        {
            bytes = Math.Min(bytes, Bytes);
            Bytes -= bytes;
            m_owner?.GiveBack(bytes);
        }

        private void GiveBack() => Interlocked.Exchange(ref m_owner, null)?.GiveBack(Bytes);
    }
}
