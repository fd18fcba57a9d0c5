using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>The graphics device's copy of one texture.</summary>
internal sealed class GpuTexture : IDisposable
{
    private readonly GL m_gl;
    private TextureFilter m_filter;

    internal GpuTexture(GL gl, Texture texture)
    {
        m_gl = gl;
        Source = new WeakReference<Texture>(texture);
        Handle = gl.GenTexture();
        Upload(texture);
    }

    internal uint Handle { get; }
    internal int Version { get; private set; }
    internal WeakReference<Texture> Source { get; }

    internal void Refresh(Texture texture)
    {
        if (texture.Version != Version || texture.Filter != m_filter)
            Upload(texture);
    }

    private void Upload(Texture texture)
    {
        Version = texture.Version;
        m_filter = texture.Filter;
        m_gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.k_textureUnit);
        m_gl.BindTexture(TextureTarget.Texture2D, Handle);
        m_gl.TexImage2D<byte>(TextureTarget.Texture2D, 0, InternalFormat.Rgba8, (uint)texture.Width, (uint)texture.Height, 0, PixelFormat.Rgba, PixelType.UnsignedByte, texture.Pixels);
        bool mips = m_filter == TextureFilter.SmoothWithMips;
        if (mips)
            m_gl.GenerateMipmap(TextureTarget.Texture2D);
        GLEnum magnify = m_filter == TextureFilter.Point ? GLEnum.Nearest : GLEnum.Linear;
        Set(TextureParameterName.TextureMinFilter, mips ? GLEnum.LinearMipmapLinear : magnify);
        Set(TextureParameterName.TextureMagFilter, magnify);
        Set(TextureParameterName.TextureWrapS, texture.Repeats ? GLEnum.Repeat : GLEnum.ClampToEdge);
        Set(TextureParameterName.TextureWrapT, texture.Repeats ? GLEnum.Repeat : GLEnum.ClampToEdge);
    }

    private void Set(TextureParameterName name, GLEnum value) => m_gl.TexParameter(TextureTarget.Texture2D, name, (int)value);

    public void Dispose() => m_gl.DeleteTexture(Handle);
}
