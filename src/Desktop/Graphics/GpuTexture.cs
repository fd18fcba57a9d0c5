using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>
/// The graphics device's copy of one texture. One that brings its smaller levels along is first shown by these and
/// grows sharp over the next pictures, so that many large ones hold up none.
/// </summary>
internal sealed class GpuTexture : IDisposable
{
    /// <summary>Levels up to this many points go over at once; of larger ones so many in each picture.</summary>
    private const int k_smallLevel = 256 * 256, k_pointsPerPicture = 1024 * 1024;

    private readonly GL m_gl;
    private readonly float m_slantedLooks;
    private readonly int m_mostPoints;
    private TextureFilter m_filter;
    private (int Width, int Height) m_film;

    /// <summary>How many of the largest levels never go over. All others are counted without them.</summary>
    private int m_leftOut;

    /// <summary>How many of the largest levels that will go over the device has no room for yet. Many large pictures may come at once.</summary>
    private int m_roomless;

    private int m_missing;

    /// <summary>Rows of the next larger level that have gone over.</summary>
    private int m_rows;

    /// <param name="slantedLooks">How many places the device may look up for a point that is seen from the side.</param>
    /// <param name="mostPoints">Textures with smaller levels begin at the first that has no more.</param>
    internal GpuTexture(GL gl, Texture texture, float slantedLooks, int mostPoints)
    {
        m_gl = gl;
        (m_slantedLooks, m_mostPoints) = (slantedLooks, mostPoints);
        Source = new WeakReference<Texture>(texture);
        Handle = gl.GenTexture();
        Begin(texture, isWhole: false);
    }

    internal uint Handle { get; }

    /// <summary>The texture with the colours of a film, whose own has only the light; else 0.</summary>
    internal uint Colours { get; private set; }

    internal int Version { get; private set; }
    internal WeakReference<Texture> Source { get; }

    /// <summary>How many of its largest levels are still missing.</summary>
    internal int MissingLevels => m_roomless + m_missing;

    internal void Refresh(Texture texture)
    {
        if (texture.Version != Version || texture.Filter != m_filter)
            Begin(texture, isWhole: false);
    }

    /// <summary>Hands over some more of the next larger level, which shows once it is whole.</summary>
    /// <returns>How many bytes of the texture are no longer needed.</returns>
    internal long Sharpen(Texture texture)
    {
        if (m_roomless > 0)
        {
            Begin(texture, isWhole: true);
            return 0;
        }
        int level = m_missing - 1;
        (int width, int height) = SizeAt(texture, level);
        int rows = Math.Min(Math.Max(k_pointsPerPicture / width, 1), height - m_rows);
        Bind();
        Upload(texture, level, m_rows, rows);
        m_rows += rows;
        if (m_rows < height)
            return 0;
        (m_missing, m_rows) = (level, 0);
        Set(TextureParameterName.TextureBaseLevel, level);
        return level == 0 ? texture.LetGoOfLargeLevels() : 0;
    }

    public void Dispose()
    {
        m_gl.DeleteTexture(Handle);
        if (Colours != 0)
            m_gl.DeleteTexture(Colours);
    }

    /// <param name="isWhole">Otherwise large levels wait for <see cref="Sharpen"/>.</param>
    private void Begin(Texture texture, bool isWhole)
    {
        Version = texture.Version;
        m_filter = texture.Filter;
        if (texture.Planes is { } planes)
        {
            UploadFilm(texture, planes);
            return;
        }
        Bind();
        bool mips = m_filter is TextureFilter.SmoothWithMips or TextureFilter.SmoothInEachMip;
        int levels = mips ? texture.SmallerLevels.Length : 0;
        m_leftOut = texture.LevelsGone;
        while (m_leftOut < levels && PointsOf(texture, 0) > m_mostPoints)
            m_leftOut++;
        levels = Math.Max(levels - m_leftOut, 0);
        m_roomless = 0;
        while (!isWhole && m_roomless < levels && PointsOf(texture, m_roomless) > k_smallLevel)
            m_roomless++;
        m_leftOut += m_roomless;
        levels -= m_roomless;
        GLEnum magnify = m_filter == TextureFilter.Point ? GLEnum.Nearest : GLEnum.Linear;
        Set(TextureParameterName.TextureMinFilter, m_filter switch
        {
            TextureFilter.SmoothWithMips => GLEnum.LinearMipmapLinear,
            TextureFilter.SmoothInEachMip => GLEnum.LinearMipmapNearest,
            _ => magnify,
        });
        Set(TextureParameterName.TextureMagFilter, magnify);
        for (int level = 0; level <= levels; level++)
            Reserve(texture, level);
        (m_missing, m_rows) = (0, 0);
        while (m_missing < levels && PointsOf(texture, m_missing) > k_smallLevel)
            m_missing++;
        for (int level = m_missing; level <= levels; level++)
            Upload(texture, level, 0, SizeAt(texture, level).Height);
        if (mips && levels == 0)
            m_gl.GenerateMipmap(TextureTarget.Texture2D);
        Set(TextureParameterName.TextureBaseLevel, m_missing);
        Set(TextureParameterName.TextureMaxLevel, levels > 0 ? levels : 1000);
        if (levels > 0 && m_slantedLooks > 1)
            m_gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxAnisotropy, m_slantedLooks);
        Set(TextureParameterName.TextureWrapS, ModeOf(texture.EdgeX));
        Set(TextureParameterName.TextureWrapT, ModeOf(texture.EdgeY));
    }

    private void Bind() => Bind(Handle);

    private void Bind(uint handle)
    {
        m_gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.k_uploadUnit);
        m_gl.BindTexture(TextureTarget.Texture2D, handle);
    }

    private void UploadFilm(Texture texture, byte[] planes)
    {
        (int width, int height) = (texture.Width, texture.Height);
        if (m_film != (width, height))
        {
            m_film = (width, height);
            Colours = Colours != 0 ? Colours : m_gl.GenTexture();
            Reserve(Handle, InternalFormat.R8, width, height, PixelFormat.Red);
            Reserve(Colours, InternalFormat.RG8, width / 2, height / 2, PixelFormat.RG);
        }
        int points = width * height;
        Bind();
        m_gl.TexSubImage2D<byte>(TextureTarget.Texture2D, 0, 0, 0, (uint)width, (uint)height, PixelFormat.Red, PixelType.UnsignedByte, planes.AsSpan(0, points));
        Bind(Colours);
        m_gl.TexSubImage2D<byte>(TextureTarget.Texture2D, 0, 0, 0, (uint)width / 2, (uint)height / 2, PixelFormat.RG, PixelType.UnsignedByte, planes.AsSpan(points));
    }

    private unsafe void Reserve(uint handle, InternalFormat format, int width, int height, PixelFormat content)
    {
        Bind(handle);
        // Rows of films are as long as they are.
        m_gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        m_gl.TexImage2D(TextureTarget.Texture2D, 0, format, (uint)width, (uint)height, 0, content, PixelType.UnsignedByte, null);
        Set(TextureParameterName.TextureMaxLevel, 0);
        Set(TextureParameterName.TextureMinFilter, GLEnum.Linear);
        Set(TextureParameterName.TextureMagFilter, GLEnum.Linear);
        Set(TextureParameterName.TextureWrapS, GLEnum.ClampToEdge);
        Set(TextureParameterName.TextureWrapT, GLEnum.ClampToEdge);
    }

    /// <summary>Makes room on the device for a level that comes later: else it copies all levels into a larger one then, and waits for that.</summary>
    private unsafe void Reserve(Texture texture, int level)
    {
        (int width, int height) = SizeAt(texture, level);
        m_gl.TexImage2D(TextureTarget.Texture2D, level, InternalFormat.Rgba8, (uint)width, (uint)height, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
    }

    private void Upload(Texture texture, int level, int first, int rows)
    {
        int width = SizeAt(texture, level).Width;
        ReadOnlySpan<byte> pixels = level + m_leftOut == 0 ? texture.Pixels : texture.SmallerLevels[level + m_leftOut - 1];
        m_gl.TexSubImage2D(TextureTarget.Texture2D, level, 0, first, (uint)width, (uint)rows, PixelFormat.Rgba, PixelType.UnsignedByte, pixels[(first * width * 4)..]);
    }

    private (int Width, int Height) SizeAt(Texture texture, int level) => MipMaps.SizeAt(level + m_leftOut, texture.Width, texture.Height);

    private int PointsOf(Texture texture, int level)
    {
        (int width, int height) = SizeAt(texture, level);
        return width * height;
    }

    private static GLEnum ModeOf(TextureEdge edge) => edge switch
    {
        TextureEdge.Repeated => GLEnum.Repeat,
        TextureEdge.Mirrored => GLEnum.MirroredRepeat,
        _ => GLEnum.ClampToEdge,
    };

    private void Set(TextureParameterName name, GLEnum value) => Set(name, (int)value);

    private void Set(TextureParameterName name, int value) => m_gl.TexParameter(TextureTarget.Texture2D, name, value);
}
