using Platform.Jobs;

namespace Platform.Graphics;

/// <summary>A picture of four bytes a point, first row at the top of the picture.</summary>
public sealed class Texture(int width, int height, byte[] pixels)
{
    /// <summary>Most points of a level that stays in memory: enough for voxel copies and thumbnails.</summary>
    private const int k_pointsToKeep = 1024 * 1024;

    private static int s_count;

    private byte[]? m_pixels = pixels;

    public int Id { get; } = Interlocked.Increment(ref s_count);
    public int Width { get; } = width;
    public int Height { get; } = height;
    public byte[] Pixels => m_pixels ??= Planes is { } planes ? FilmColours.ToPixels(planes, Width, Height) : TextureResampler.Resample(Finest, Width, Height).Pixels;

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

    /// <summary>How many of its largest levels are with the graphics device only.</summary>
    public int LevelsGone { get; private set; }

    /// <summary>The largest level that is here, for whoever looks for its colours.</summary>
    public Texture Finest
    {
        get
        {
            if (LevelsGone == 0)
                return this;
            (int width, int height) = MipMaps.SizeAt(LevelsGone, Width, Height);
            return new Texture(width, height, SmallerLevels[LevelsGone - 1]) { EdgeX = EdgeX, EdgeY = EdgeY };
        }
    }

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
        (SmallerLevels, LevelsGone) = ([], 0);
        Version++;
    }

    /// <summary>Gives the picture of a film other planes, which stay in use until there are new ones.</summary>
    public void SetPlanes(byte[] planes)
    {
        (m_pixels, Planes) = (null, planes);
        Version++;
    }

    /// <summary>Lets go of large levels once the graphics device has all that it will ever want: they would take the memory twice.</summary>
    /// <returns>How many bytes nobody needs any more.</returns>
    public long LetGoOfLargeLevels()
    {
        int gone = 0;
        while (gone < SmallerLevels.Length && MipMaps.SizeAt(gone, Width, Height) is var (width, height) && width * height > k_pointsToKeep)
            gone++;
        if (gone <= LevelsGone)
            return 0;
        long bytes = Pixels.Length + SmallerLevels.Take(gone - 1).Sum(static level => (long)level.Length);
        // Other textures may have the same levels.
        SmallerLevels = [.. SmallerLevels.Select((level, i) => i < gone - 1 ? [] : level)];
        (LevelsGone, m_pixels) = (gone, null);
        Memory?.GiveBack(bytes);
        return bytes;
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

/// <summary>How a texture's points are blended. From afar the last one also mixes two sizes, where the one before it takes the nearer.</summary>
public enum TextureFilter { Point, Smooth, SmoothInEachMip, SmoothWithMips }

public enum TextureEdge { Stretched, Repeated, Mirrored }
