using System.Collections.Concurrent;
using System.Diagnostics;
using Platform.Video;

namespace Desktop.Recording;

/// <summary>
/// Pictures or sound of a film that goes on, written by an ffmpeg of its own beside the game. In a Matroska file, whose
/// beginning can be read whatever happens later.
/// </summary>
internal sealed class FilmPart
{
    private readonly ConcurrentBag<byte[]> m_spare = [];
    private readonly BlockingCollection<(byte[] Piece, int Length, int Times)> m_waiting = new();
    private readonly Process m_encoder;
    private readonly Task m_writing;

    /// <param name="arguments">From the format of what comes to that of the file.</param>
    internal FilmPart(string path, params string[] arguments)
    {
        m_encoder = Encoder.Start([.. arguments, "-f", "matroska", "-cluster_time_limit", "1000", "-flush_packets", "1", path]);
        m_writing = Task.Factory.StartNew(Write, TaskCreationOptions.LongRunning);
    }

    internal int Waiting => m_waiting.Count;

    /// <summary>Why it doesn't go on. What was written stays.</summary>
    internal string? Failure { get; private set; }

    /// <summary>Memory for the next piece, of at least that length.</summary>
    internal byte[] GetSpare(int length) => m_spare.TryTake(out byte[]? piece) && piece.Length >= length ? piece : new byte[length];

    /// <summary>Writes a piece so many times. It belongs to the part from now on.</summary>
    internal void Add(byte[] piece, int length, int times = 1)
    {
        if (!m_waiting.IsAddingCompleted)
            m_waiting.Add((piece, length, times));
    }

    internal void End() => m_waiting.CompleteAdding();

    internal void AwaitFile() => m_writing.Wait();

    private void Write()
    {
        using (m_encoder)
        {
            try
            {
                using Stream input = m_encoder.StandardInput.BaseStream;
                foreach ((byte[] piece, int length, int times) in m_waiting.GetConsumingEnumerable())
                {
                    for (int i = 0; i < times; i++)
                        input.Write(piece, 0, length);
                    m_spare.Add(piece);
                }
            }
            catch (IOException e)
            {
                // The encoder has ended, and says why below.
                Failure = e.Message;
            }
            try
            {
                Encoder.Await(m_encoder);
            }
            catch (FilmException e)
            {
                Failure = e.Message;
            }
        }
        // Nobody wants the rest.
        foreach ((byte[] piece, _, _) in m_waiting.GetConsumingEnumerable())
            m_spare.Add(piece);
        m_spare.Clear();
    }
}
