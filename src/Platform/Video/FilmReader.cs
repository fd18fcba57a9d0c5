using System.Buffers.Binary;
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Platform.Video;

/// <summary>
/// Reads a film once, from some place to its end. A thread keeps a few pictures ready and then waits until somebody takes
/// them, so a film that is paused costs nothing.
/// </summary>
internal sealed class FilmReader : IDisposable
{
    internal const int k_soundRate = 48000;

    private const int k_picturesAhead = 3;
    private const double k_soundAhead = 0.5;

    /// <summary>Samples that wait to be heard at most: films may have no more pictures and go on sounding.</summary>
    private const int k_mostSound = 10 * k_soundRate;

    private readonly object m_gate = new();
    private readonly Process m_process;
    private readonly Task<string> m_complaint;
    private readonly FilmFacts m_facts;
    private readonly ConcurrentBag<byte[]> m_spare;
    private readonly Queue<byte[]> m_pictures = [];
    private float[] m_sound = new float[k_soundRate];
    private long m_soundStart;
    private int m_soundCount;
    private int m_nextPicture;

    /// <summary>The picture that was last asked for.</summary>
    private int m_due;

    private bool m_isOver;
    private bool m_isClosed;

    /// <param name="start">In seconds.</param>
    /// <param name="isEndless">It begins again at its end, and never ends itself.</param>
    /// <param name="spare">Pictures that are no longer needed; new ones are written over them.</param>
    internal FilmReader(string address, FilmFacts facts, double start, bool isEndless, ConcurrentBag<byte[]> spare)
    {
        (m_facts, m_spare, Start, IsEndless) = (facts, spare, start, isEndless);
        m_process = FilmProcess.Decode(address, facts, start, k_soundAhead, isEndless);
        m_complaint = m_process.StandardError.ReadToEndAsync();
        new Thread(Read) { IsBackground = true, Name = "Film" }.Start();
    }

    internal double Start { get; }
    internal bool IsEndless { get; }

    /// <summary>Its first picture is there, or there will never be one.</summary>
    internal bool HasBegun
    {
        get
        {
            lock (m_gate)
                return m_pictures.Count > 0 || m_nextPicture > 0 || m_isOver;
        }
    }

    /// <summary>All was shown: nothing more will come.</summary>
    internal bool IsExhausted
    {
        get
        {
            lock (m_gate)
                return m_isOver && m_pictures.Count == 0;
        }
    }

    /// <summary>Why it never showed anything.</summary>
    internal string? Failure => IsExhausted && m_nextPicture == 0 ? FilmProcess.Explain(m_complaint.Result) : null;

    /// <summary>The picture that is due so many seconds after the start, if another one is; those that came too late are left out.</summary>
    /// <param name="isPatient">Waits until it is there.</param>
    internal byte[]? Take(double time, bool isPatient)
    {
        int due = (int)(time * m_facts.Rate + 0.001);
        byte[]? newest = null;
        lock (m_gate)
        {
            m_due = due;
            while (true)
            {
                while (m_nextPicture <= due && m_pictures.TryDequeue(out byte[]? picture))
                {
                    if (newest is not null)
                        m_spare.Add(newest);
                    newest = picture;
                    m_nextPicture++;
                }
                Monitor.PulseAll(m_gate);
                if (!isPatient || m_nextPicture > due || m_isOver)
                    return newest;
                Monitor.Wait(m_gate);
            }
        }
    }

    /// <summary>Takes the sound from a place on, as far as it is there. After its end there is silence.</summary>
    internal int TakeSound(long from, Span<float> samples, bool isPatient)
    {
        lock (m_gate)
        {
            while (isPatient && !m_isOver && m_soundStart + m_soundCount < from + samples.Length && m_pictures.Count < k_picturesAhead)
                Monitor.Wait(m_gate);
            int skipped = (int)Math.Clamp(from - m_soundStart, 0, m_soundCount), count = Math.Min(samples.Length, m_soundCount - skipped);
            m_sound.AsSpan(skipped, count).CopyTo(samples);
            if (!m_isOver)
                return count;
            samples[count..].Clear();
            return samples.Length;
        }
    }

    /// <summary>Forgets the sound before this place, which will not be asked for again.</summary>
    internal void DropSound(long before)
    {
        lock (m_gate)
        {
            int count = (int)Math.Clamp(before - m_soundStart, 0, m_soundCount);
            m_sound.AsSpan(count, m_soundCount - count).CopyTo(m_sound);
            (m_soundStart, m_soundCount) = (m_soundStart + count, m_soundCount - count);
            Monitor.PulseAll(m_gate);
        }
    }

    public void Dispose()
    {
        lock (m_gate)
        {
            m_isClosed = true;
            // Its thread meets the end of the output and cleans up.
            if (!m_isOver)
                m_process.Kill();
            Monitor.PulseAll(m_gate);
        }
    }

    /// <summary>Reads what ffmpeg writes: a list of chunks, each with four letters and its size before it.</summary>
    private void Read()
    {
        try
        {
            using Stream output = m_process.StandardOutput.BaseStream;
            Span<byte> head = stackalloc byte[12];
            output.ReadExactly(head);
            while (!m_isClosed)
            {
                output.ReadExactly(head[..8]);
                int size = BinaryPrimitives.ReadInt32LittleEndian(head[4..8]);
                if (head[..4].SequenceEqual("LIST"u8))
                {
                    output.ReadExactly(head[8..]);
                    // Pictures and sound are in the list "movi", whose length nobody knows.
                    if (head[8..].SequenceEqual("movi"u8))
                        continue;
                    Skip(output, size - 4);
                }
                else if (head[2..4].SequenceEqual("dc"u8) || head[2..4].SequenceEqual("db"u8))
                    ReadPicture(output, size);
                else if (head[2..4].SequenceEqual("wb"u8))
                    ReadSound(output, size);
                else
                    Skip(output, size);
                if (size % 2 != 0)
                    output.ReadByte();
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
            // The end of the film, or nobody wants it any more.
        }
        lock (m_gate)
        {
            m_isOver = true;
            Monitor.PulseAll(m_gate);
        }
        m_process.WaitForExit();
        m_process.Dispose();
    }

    private void ReadPicture(Stream output, int size)
    {
        // Empty ones stand for time without pictures.
        if (size != m_facts.Width * m_facts.Height * 3 / 2)
        {
            Skip(output, size);
            return;
        }
        if (!m_spare.TryTake(out byte[]? picture) || picture.Length != size)
            picture = new byte[size];
        output.ReadExactly(picture);
        lock (m_gate)
        {
            m_pictures.Enqueue(picture);
            Monitor.PulseAll(m_gate);
            while (m_pictures.Count >= k_picturesAhead && !m_isClosed)
                if (m_nextPicture < m_due)
                    LeaveOutPicture();
                else
                    Monitor.Wait(m_gate);
        }
    }

    /// <summary>Lets go of one that is late: the sound behind it can't wait for the few frames of a busy machine.</summary>
    private void LeaveOutPicture()
    {
        m_spare.Add(m_pictures.Dequeue());
        m_nextPicture++;
    }

    private void ReadSound(Stream output, int size)
    {
        var samples = new float[size / sizeof(float)];
        output.ReadExactly(MemoryMarshal.AsBytes(samples.AsSpan()));
        lock (m_gate)
        {
            if (m_soundCount + samples.Length > m_sound.Length)
                Array.Resize(ref m_sound, m_sound.Length * 2);
            samples.CopyTo(m_sound, m_soundCount);
            m_soundCount += samples.Length;
            Monitor.PulseAll(m_gate);
            while (m_soundCount >= k_mostSound && !m_isClosed)
                Monitor.Wait(m_gate);
        }
    }

    private static void Skip(Stream output, int size)
    {
        var rest = new byte[Math.Min(size, 1 << 16)];
        for (; size > 0; size -= rest.Length)
            output.ReadExactly(rest.AsSpan(0, Math.Min(size, rest.Length)));
    }
}
