using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>How deep the sun's rays reach where things may stand in each other's light.</summary>
internal sealed class ShadowMap : IDisposable
{
    internal const int k_width = 2048, k_height = 3072;

    internal static readonly Part s_near = new(0, 2048), s_far = new(2048, 1024);

    private readonly GL m_gl;
    private readonly uint m_texture;
    private readonly uint m_frame;
    private readonly uint m_keptDepth;
    private readonly uint m_keptFrame;
    private readonly LevelLight m_levelLight;

    internal ShadowMap(GL gl)
    {
        m_gl = gl;
        m_texture = gl.GenTexture();
        Bind(gl, ShaderProgram.k_shadowUnit, m_texture);
        gl.TexImage2D<byte>(TextureTarget.Texture2D, 0, InternalFormat.DepthComponent16, k_width, k_height, 0, PixelFormat.DepthComponent, PixelType.UnsignedShort, []);
        EndAtBorder(gl, GLEnum.Linear);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareMode, (int)GLEnum.CompareRefToTexture);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareFunc, (int)GLEnum.Lequal);

        m_frame = BindNewFrame();
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, m_texture, 0);
        m_keptFrame = BindNewFrame();
        m_keptDepth = gl.GenRenderbuffer();
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, m_keptDepth);
        gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.DepthComponent16, k_width, k_height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, m_keptDepth);
        m_levelLight = new LevelLight(gl, m_texture);
    }

    /// <summary>Width of one of the map's points in the world, in metres.</summary>
    internal static float PixelOf(Lighting light) => 2 * light.ShadowRadius / s_near.Side;

    /// <param name="isKeptToo">Also what was kept.</param>
    internal void Forget(bool isKeptToo)
    {
        m_gl.DepthMask(true);
        m_levelLight.Forget();
        foreach (uint frame in isKeptToo ? (ReadOnlySpan<uint>)[m_frame, m_keptFrame] : [m_frame])
        {
            m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
            m_gl.Clear(ClearBufferMask.DepthBufferBit);
        }
    }

    /// <summary>What is drawn until <see cref="Begin"/> is kept for later pictures.</summary>
    /// <param name="untrue">Where all that was kept is forgotten.</param>
    internal void BeginKept(ReadOnlySpan<ShadowTiles.Rectangle> untrue) => Begin(m_keptFrame, untrue);

    /// <summary>What is drawn until <see cref="End"/> stands in the light of what is drawn later, as does all that was kept.</summary>
    internal void Begin(ReadOnlySpan<ShadowTiles.Rectangle> changed, bool isWithKept)
    {
        Begin(m_frame, isWithKept ? [] : changed);
        if (!isWithKept)
            return;
        m_gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, m_keptFrame);
        foreach ((int left, int bottom, int width, int height) in changed)
        {
            (int right, int top) = (left + width, bottom + height);
            m_gl.BlitFramebuffer(left, bottom, right, top, left, bottom, right, top, ClearBufferMask.DepthBufferBit, BlitFramebufferFilter.Nearest);
        }
    }

    /// <summary>Draws from now on into this part of the map.</summary>
    internal void Turn(Part part) => m_gl.Viewport(0, part.Bottom, (uint)part.Side, (uint)part.Side);

    internal void End(ReadOnlySpan<ShadowTiles.Rectangle> changed)
    {
        m_gl.Disable(EnableCap.DepthClamp);
        m_gl.Disable(EnableCap.PolygonOffsetFill);
        Bind(m_gl, ShaderProgram.k_shadowUnit, m_texture);
        if (changed.Length > 0)
            m_levelLight.Update(changed);
    }

    public void Dispose()
    {
        m_levelLight.Dispose();
        m_gl.DeleteFramebuffer(m_frame);
        m_gl.DeleteTexture(m_texture);
        m_gl.DeleteFramebuffer(m_keptFrame);
        m_gl.DeleteRenderbuffer(m_keptDepth);
    }

    internal static void Bind(GL gl, int unit, uint texture)
    {
        gl.ActiveTexture(TextureUnit.Texture0 + unit);
        gl.BindTexture(TextureTarget.Texture2D, texture);
    }

    /// <summary>Sets up a texture of the shadow map, so that beyond its edges nothing stands in the way.</summary>
    internal static void EndAtBorder(GL gl, GLEnum filter)
    {
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)GLEnum.ClampToBorder);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)GLEnum.ClampToBorder);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureBorderColor, [1f, 1f, 1f, 1f]);
    }

    private void Begin(uint frame, ReadOnlySpan<ShadowTiles.Rectangle> untrue)
    {
        m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        m_gl.DepthMask(true);
        m_gl.Enable(EnableCap.ScissorTest);
        foreach ((int left, int bottom, int width, int height) in untrue)
        {
            m_gl.Scissor(left, bottom, (uint)width, (uint)height);
            m_gl.Clear(ClearBufferMask.DepthBufferBit);
        }
        m_gl.Disable(EnableCap.ScissorTest);
        // Things nearer to the sun than the map reaches cast all the same.
        m_gl.Enable(EnableCap.DepthClamp);
        m_gl.Enable(EnableCap.PolygonOffsetFill);
        m_gl.PolygonOffset(1.5f, 4);
    }

    private uint BindNewFrame()
    {
        uint frame = m_gl.GenFramebuffer();
        m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        m_gl.DrawBuffer(DrawBufferMode.None);
        m_gl.ReadBuffer(ReadBufferMode.None);
        return frame;
    }

    /// <summary>A square of the map, at its left.</summary>
    internal readonly record struct Part(int Bottom, int Side)
    {
        /// <summary>The way from -1 to 1 in the square to the map: a factor, then where its middle lies.</summary>
        internal Vector4 Place => new(Side / 2f / k_width, Side / 2f / k_height, Side / 2f / k_width, (Bottom + Side / 2f) / k_height);
    }
}
