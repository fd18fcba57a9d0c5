using Platform.Jobs;

namespace Platform.Graphics;

/// <summary>A picture of four bytes a point, first row at the top of the picture.</summary>
public sealed class Texture(int width, int height, byte[] pixels)
{
    private static int s_count;

    private byte[]? m_pixels = pixels;

    public int Id { get; } = Interlocked.Increment(ref s_count);
    public int Width { get; } = width;
    public int Height { get; } = height;
    public byte[] Pixels => m_pixels ??= FilmColours.ToPixels(Planes!, Width, Height);

    /// <summary>
    /// What films have in place of pixels, until somebody asks for these: the light of all points, and then colours, two
    /// bytes for four points. Only unlit surfaces show them.
    /// </summary>
    public byte[]? Planes { get; private set; }

    /// <summary>
    /// The picture ever smaller, for when it is seen from afar; see <see cref="MipMaps"/>. Without them the graphics
    /// device makes its own, which takes a while with large ones.
    /// </summary>
    public byte[][] SmallerLevels { get; internal set; } = [];

    public TextureFilter Filter { get; set; } = TextureFilter.Smooth;

    /// <summary>What lies beyond its left and right side.</summary>
    public TextureEdge EdgeX { get; init; }

    /// <summary>What lies above and below it.</summary>
    public TextureEdge EdgeY { get; init; }

    /// <summary>What it holds, if a file can make it large.</summary>
    internal FileMemory.Share? Memory { private get; set; }

    public int Version { get; private set; }
    public bool IsDestroyed { get; private set; }

    public void SetPixels(byte[] pixels)
    {
        (m_pixels, Planes) = (pixels, null);
        SmallerLevels = [];
        Version++;
    }

    /// <summary>They stay in use until there are others.</summary>
    public void SetPlanes(byte[] planes)
    {
        (m_pixels, Planes) = (null, planes);
        Version++;
    }

    /// <summary>The place between 0 and 1 that shows at a texture point, which may lie far outside.</summary>
    public Vector2 PlaceOf(Vector2 point) => new(Inside(point.X, EdgeX), Inside(point.Y, EdgeY));

    public void Destroy()
    {
        IsDestroyed = true;
        Memory?.Dispose();
    }

    private static float Inside(float at, TextureEdge edge) => edge switch
    {
        TextureEdge.Repeated => at - MathF.Floor(at),
        TextureEdge.Mirrored => 1 - MathF.Abs(at - 2 * MathF.Floor(at / 2) - 1),
        _ => Scalar.Clamp01(at),
    };
}

/// <summary>From afar the last one also mixes two sizes, where the one before it takes the nearer.</summary>
public enum TextureFilter { Point, Smooth, SmoothInEachMip, SmoothWithMips }

public enum TextureEdge { Stretched, Repeated, Mirrored }
