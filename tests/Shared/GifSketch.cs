using System.Buffers.Binary;

namespace Tests.Shared;

/// <summary>Writes small GIFs: each picture is a rectangle of one colour over what was there.</summary>
public sealed class GifSketch(int width, int height)
{
    private const int k_clear = 128, k_end = 129;

    private readonly List<byte> m_parts = [];

    public enum Then { Stays = 1, IsCleared = 2, Vanishes = 3 }

    /// <param name="colour">0 to 127: its red; 127 is clear.</param>
    public GifSketch Add(byte colour, int hundredths = 10, Then then = Then.Stays, (int X, int Y, int Width, int Height)? place = null)
    {
        (int x, int y, int w, int h) = place ?? (0, 0, width, height);
        m_parts.AddRange([0x21, 0xF9, 4, (byte)((int)then << 2 | 1), .. Number(hundredths), 127, 0]);
        m_parts.AddRange([0x2C, .. Number(x), .. Number(y), .. Number(w), .. Number(h), 0, 7]);
        // A "clear" often enough that no code ever takes more than a byte.
        var codes = new List<byte>();
        for (int i = 0; i < w * h; i++)
        {
            if (i % 100 == 0)
                codes.Add(k_clear);
            codes.Add(colour);
        }
        codes.Add(k_end);
        foreach (byte[] block in codes.Chunk(255))
            m_parts.AddRange([(byte)block.Length, .. block]);
        m_parts.Add(0);
        return this;
    }

    public byte[] ToFile()
    {
        byte[] colours = [.. Enumerable.Range(0, 128).SelectMany(i => (byte[])[(byte)(i * 2), 0, 255])];
        return [.. "GIF89a"u8, .. Number(width), .. Number(height), 0xF6, 0, 0, .. colours, .. m_parts, 0x3B];
    }

    private static byte[] Number(int value)
    {
        byte[] bytes = new byte[2];
        BinaryPrimitives.WriteUInt16LittleEndian(bytes, (ushort)value);
        return bytes;
    }
}
