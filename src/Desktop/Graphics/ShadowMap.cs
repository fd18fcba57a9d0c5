using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>How deep the sun's rays reach where things may stand in each other's light.</summary>
internal sealed class ShadowMap : IDisposable
{
    private const uint k_side = 1024;

    private readonly GL m_gl;
    private readonly uint m_texture;
    private readonly uint m_frame;
    private readonly uint m_keptDepth;
    private readonly uint m_keptFrame;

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

        m_frame = BindNewFrame();
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, m_texture, 0);
        m_keptFrame = BindNewFrame();
        m_keptDepth = gl.GenRenderbuffer();
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, m_keptDepth);
        gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.DepthComponent24, k_side, k_side);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, m_keptDepth);
    }

    /// <summary>What one measures in the world.</summary>
    internal static float PixelOf(Lighting light) => 2 * light.ShadowRadius / k_side;

    /// <summary>What is drawn until <see cref="Begin"/> is kept for later pictures.</summary>
    internal void BeginKept(bool startsAnew) => Begin(m_keptFrame, startsAnew);

    /// <summary>What is drawn until <see cref="End"/> stands in the light of what is drawn later, as does all that was kept.</summary>
    internal void Begin(bool isWithKept)
    {
        Begin(m_frame, isEmpty: !isWithKept);
        if (!isWithKept)
            return;
        m_gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, m_keptFrame);
        m_gl.BlitFramebuffer(0, 0, (int)k_side, (int)k_side, 0, 0, (int)k_side, (int)k_side, ClearBufferMask.DepthBufferBit, BlitFramebufferFilter.Nearest);
    }

    private void Begin(uint frame, bool isEmpty)
    {
        m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        m_gl.Viewport(0, 0, k_side, k_side);
        m_gl.DepthMask(true);
        if (isEmpty)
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
        m_gl.DeleteFramebuffer(m_keptFrame);
        m_gl.DeleteRenderbuffer(m_keptDepth);
    }

    private uint BindNewFrame()
    {
        uint frame = m_gl.GenFramebuffer();
        m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        m_gl.DrawBuffer(DrawBufferMode.None);
        m_gl.ReadBuffer(ReadBufferMode.None);
        return frame;
    }

    private void Bind()
    {
        m_gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.k_shadowUnit);
        m_gl.BindTexture(TextureTarget.Texture2D, m_texture);
    }

    private void Set(TextureParameterName name, GLEnum value) => m_gl.TexParameter(TextureTarget.Texture2D, name, (int)value);
}
