using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>How deep the sun's rays reach where things may stand in each other's light.</summary>
internal sealed class ShadowMap : IDisposable
{
    private const uint k_side = 1024;

    private readonly GL m_gl;
    private readonly uint m_texture;
    private readonly uint m_frame;

    internal ShadowMap(GL gl)
    {
        m_gl = gl;
        m_texture = gl.GenTexture();
        Bind();
        gl.TexImage2D<byte>(TextureTarget.Texture2D, 0, InternalFormat.DepthComponent24, k_side, k_side, 0, PixelFormat.DepthComponent, PixelType.UnsignedInt, []);
        Set(TextureParameterName.TextureMinFilter, GLEnum.Linear);
        Set(TextureParameterName.TextureMagFilter, GLEnum.Linear);
        // Beyond the map nothing stands in the way.
        Set(TextureParameterName.TextureWrapS, GLEnum.ClampToBorder);
        Set(TextureParameterName.TextureWrapT, GLEnum.ClampToBorder);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureBorderColor, [1f, 1f, 1f, 1f]);
        Set(TextureParameterName.TextureCompareMode, GLEnum.CompareRefToTexture);
        Set(TextureParameterName.TextureCompareFunc, GLEnum.Lequal);

        m_frame = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_frame);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, m_texture, 0);
        gl.DrawBuffer(DrawBufferMode.None);
        gl.ReadBuffer(ReadBufferMode.None);
    }

    /// <summary>What is drawn until <see cref="End"/> stands in the light of what is drawn later.</summary>
    internal void Begin()
    {
        m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_frame);
        m_gl.Viewport(0, 0, k_side, k_side);
        m_gl.DepthMask(true);
        m_gl.Clear(ClearBufferMask.DepthBufferBit);
        // Things nearer to the sun than the map reaches cast all the same.
        m_gl.Enable(EnableCap.DepthClamp);
        m_gl.Enable(EnableCap.PolygonOffsetFill);
        m_gl.PolygonOffset(1.5f, 4);
    }

    internal void End()
    {
        m_gl.Disable(EnableCap.DepthClamp);
        m_gl.Disable(EnableCap.PolygonOffsetFill);
        Bind();
    }

    public void Dispose()
    {
        m_gl.DeleteFramebuffer(m_frame);
        m_gl.DeleteTexture(m_texture);
    }

    private void Bind()
    {
        m_gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.k_shadowUnit);
        m_gl.BindTexture(TextureTarget.Texture2D, m_texture);
    }

    private void Set(TextureParameterName name, GLEnum value) => m_gl.TexParameter(TextureTarget.Texture2D, name, (int)value);
}
