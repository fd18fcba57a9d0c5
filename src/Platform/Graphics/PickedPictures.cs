using Platform.Jobs;
using SkiaSharp;

namespace Platform.Graphics;

/// <summary>A GIF that is too large to be read again and again: as many of its pictures as fit, picked at even intervals.</summary>
internal sealed class PickedPictures : MovingPicture
{
    /// <summary>Pictures that are in memory beside the packed ones: what is shown, what comes next, and what the graphics device has.</summary>
    private const int k_copies = 3;

    private readonly byte[][] m_pictures;

    private PickedPictures(MovingPicture all, byte[][] pictures, float[] ends, FileMemory.Share memory) : base(all.Width, all.Height, ends, memory) =>
        m_pictures = pictures;

    /// <summary>Unpacks as many pictures as fit. Null when these are fewer than two.</summary>
    internal static PickedPictures? Unpack(SKCodec codec, int fileSize, long mostBytes)
    {
        long size = codec.Info.BytesSize64, most = Math.Min(codec.FrameCount, mostBytes > 0 ? mostBytes / size : int.MaxValue);
        FileMemory.Share reading = FileMemory.Pictures.Take(most < 2 ? 0 : fileSize + 2 * size);
        if (most < 2 || reading.Bytes < 2 * size)
        {
            codec.Dispose();
            reading.Dispose();
            return null;
        }
        using PictureReader? reader = PictureReader.Open(codec, reading);
        FileMemory.Share memory = FileMemory.Shown.TakePart((most + k_copies) * size);
        int count = (int)Math.Min(memory.Bytes / size - k_copies, reader?.Count ?? 0);
        if (count >= 2)
            return Pick(reader!, count, (int)size, memory);
        memory.Dispose();
        return null;
    }

    public override void Draw(int index, Span<byte> pixels) => m_pictures[index].CopyTo(pixels);

    private static PickedPictures Pick(PictureReader reader, int count, int size, FileMemory.Share memory)
    {
        var pictures = new byte[count][];
        float[] ends = new float[count];
        for (int i = 0; i < count; i++)
        {
            reader.Draw(IndexOf(i), pictures[i] = new byte[size]);
            ends[i] = reader.EndOf(IndexOf(i + 1) - 1);
        }
        return new PickedPictures(reader, pictures, ends, memory);

        int IndexOf(int picked) => (int)((long)picked * reader.Count / count);
    }
}
