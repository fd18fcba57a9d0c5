namespace Platform.Graphics;

/// <summary>A picture of four bytes a point, first row at the top of the picture.</summary>
public sealed class Texture(int width, int height, byte[] pixels)
{
    private static int s_count;

    public int Id { get; } = Interlocked.Increment(ref s_count);
    public int Width { get; } = width;
    public int Height { get; } = height;
    public byte[] Pixels { get; private set; } = pixels;
    public TextureFilter Filter { get; set; } = TextureFilter.Smooth;

    /// <summary>Goes on beyond its edges; otherwise the edge does.</summary>
    public bool Repeats { get; init; }

    public int Version { get; private set; }
    public bool IsDestroyed { get; private set; }

    public void SetPixels(byte[] pixels)
    {
        Pixels = pixels;
        Version++;
    }

    public void Destroy() => IsDestroyed = true;
}

public enum TextureFilter { Point, Smooth, SmoothWithMips }
