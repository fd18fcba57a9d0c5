using Platform.Jobs;
using SkiaSharp;

namespace Platform.Graphics;

/// <summary>An animated GIF.</summary>
public abstract class MovingPicture : IDisposable
{
    /// <summary>Seconds. Files that ask for less mean "as fast as usual".</summary>
    private const float k_leastDuration = 0.02f, k_usualDuration = 0.1f;

    /// <summary>A quarter of an hour of them.</summary>
    private const int k_mostPictures = 10_000;

    private readonly FileMemory.Share m_memory;

    /// <summary>When each picture gives way to the next.</summary>
    private readonly float[] m_ends;

    private protected MovingPicture(int width, int height, float[] ends, FileMemory.Share memory) => (Width, Height, m_ends, m_memory) = (width, height, ends, memory);

    public int Width { get; }
    public int Height { get; }

    /// <summary>Number of its pictures.</summary>
    public int Count => m_ends.Length;

    /// <summary>Seconds of one round.</summary>
    public float Duration => m_ends[^1];

    public long MemoryUse => m_memory.Bytes;

    /// <summary>
    /// Reads an animated GIF. Null when not even its first picture is whole, or when it would take too much memory or
    /// time. For workers.
    /// </summary>
    /// <param name="mostBytes">That it may take; 0 for what there is. Larger ones have only as many pictures as fit.</param>
    public static MovingPicture? Load(ReadOnlySpan<byte> file, long mostBytes = 0)
    {
        if (GifBlocks.HasMorePictures(file, k_mostPictures) || PictureFile.Open(file) is not { } codec)
            return null;
        return PictureReader.FindRoom(codec, file.Length, mostBytes) is { } memory
            ? PictureReader.Open(codec, memory)
            : PickedPictures.Unpack(codec, file.Length, mostBytes);
    }

    /// <summary>Which picture shows after so many seconds.</summary>
    public int IndexAt(double seconds)
    {
        float time = (float)(seconds % Duration);
        int index = Array.BinarySearch(m_ends, time);
        return Math.Min(index >= 0 ? index + 1 : ~index, Count - 1);
    }

    /// <summary>Writes a picture, four bytes a point, rows from the top. Quick for the next one; never from two threads at once.</summary>
    public abstract void Draw(int index, Span<byte> pixels);

    public virtual void Dispose() => m_memory.Dispose();

    /// <summary>When each picture gives way to the next, without those that are cut off.</summary>
    private protected static float[] FindEnds(SKCodec codec)
    {
        var ends = new List<float>();
        float time = 0;
        foreach (SKCodecFrameInfo info in codec.FrameInfo)
        {
            if (!info.FullyRecieved && ends.Count > 0)
                break;
            float seconds = info.Duration / 1000f;
            ends.Add(time += seconds < k_leastDuration ? k_usualDuration : seconds);
        }
        return ends.Count > 0 ? [.. ends] : [k_usualDuration];
    }

    internal float EndOf(int index) => m_ends[index];
}
