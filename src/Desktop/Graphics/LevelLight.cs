using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>
/// What things leave of the sun on the table and on the ground, for each place of the shadow map. Soft edges are worked out here,
/// where shadows change, and not at each point of every picture.
/// </summary>
internal sealed class LevelLight : IDisposable
{
    /// <summary>Points of the map that share a value, and those that share a top.</summary>
    private const int k_pointSide = 2, k_topSide = 16;

    private readonly GL m_gl;
    private readonly uint m_depth;
    private readonly uint m_plain;
    private readonly uint m_noVertices;
    private readonly ShaderProgram m_findTops;
    private readonly ShaderProgram m_lightLevels;

    /// <summary>How deep the highest thing of a cell lies. It tells where there may be an edge, and how soft it is.</summary>
    private readonly uint m_tops;
    private readonly uint m_topsFrame;
    private readonly uint m_levels;
    private readonly uint m_levelsFrame;

    /// <param name="depth">The texture of the shadow map.</param>
    internal LevelLight(GL gl, uint depth)
    {
        (m_gl, m_depth) = (gl, depth);
        m_findTops = new ShaderProgram(gl, "sky.vert", "tops.frag");
        m_lightLevels = new ShaderProgram(gl, "sky.vert", "levels.frag");
        (m_tops, m_topsFrame) = NewTexture(ShaderProgram.k_topsUnit, InternalFormat.R32f, k_topSide, GLEnum.Nearest);
        (m_levels, m_levelsFrame) = NewTexture(ShaderProgram.k_levelsUnit, InternalFormat.RG8, k_pointSide, GLEnum.Linear);
        m_noVertices = gl.GenVertexArray();
        m_plain = gl.GenSampler();
        gl.SamplerParameter(m_plain, SamplerParameterI.MinFilter, (int)GLEnum.Nearest);
        gl.SamplerParameter(m_plain, SamplerParameterI.MagFilter, (int)GLEnum.Nearest);
    }

    /// <summary>Forgets all light: nothing stands in the sun any more.</summary>
    internal void Forget()
    {
        m_gl.ColorMask(true, true, true, true);
        m_gl.ClearColor(1, 1, 1, 1);
        foreach (uint frame in (ReadOnlySpan<uint>)[m_topsFrame, m_levelsFrame])
        {
            m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
            m_gl.Clear(ClearBufferMask.ColorBufferBit);
        }
    }

    internal void Update(ReadOnlySpan<ShadowTiles.Rectangle> changed)
    {
        m_gl.ColorMask(true, true, true, true);
        m_gl.Disable(EnableCap.DepthTest);
        m_gl.Disable(EnableCap.Blend);
        m_gl.Disable(EnableCap.CullFace);
        m_gl.BindVertexArray(m_noVertices);
        m_gl.Enable(EnableCap.ScissorTest);
        // The tops are of depths, not of what compares with them.
        ShadowMap.Bind(m_gl, ShaderProgram.k_textureUnit, m_depth);
        m_gl.BindSampler(ShaderProgram.k_textureUnit, m_plain);
        Fill(m_topsFrame, k_topSide, m_findTops, changed);
        m_gl.BindSampler(ShaderProgram.k_textureUnit, 0);
        ShadowMap.Bind(m_gl, ShaderProgram.k_topsUnit, m_tops);
        Fill(m_levelsFrame, k_pointSide, m_lightLevels, changed);
        m_gl.Disable(EnableCap.ScissorTest);
        ShadowMap.Bind(m_gl, ShaderProgram.k_levelsUnit, m_levels);
    }

    public void Dispose()
    {
        m_findTops.Dispose();
        m_lightLevels.Dispose();
        m_gl.DeleteFramebuffer(m_topsFrame);
        m_gl.DeleteFramebuffer(m_levelsFrame);
        m_gl.DeleteTexture(m_tops);
        m_gl.DeleteTexture(m_levels);
        m_gl.DeleteVertexArray(m_noVertices);
        m_gl.DeleteSampler(m_plain);
    }

    private void Fill(uint frame, int side, ShaderProgram program, ReadOnlySpan<ShadowTiles.Rectangle> changed)
    {
        m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        m_gl.Viewport(0, 0, (uint)(ShadowMap.k_width / side), (uint)(ShadowMap.k_height / side));
        program.Use();
        foreach ((int left, int bottom, int width, int height) in changed)
        {
            m_gl.Scissor(left / side, bottom / side, (uint)(width / side), (uint)(height / side));
            m_gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
        }
    }

    private (uint Texture, uint Frame) NewTexture(int unit, InternalFormat format, int side, GLEnum filter)
    {
        uint texture = m_gl.GenTexture(), frame = m_gl.GenFramebuffer();
        ShadowMap.Bind(m_gl, unit, texture);
        (uint width, uint height) = ((uint)(ShadowMap.k_width / side), (uint)(ShadowMap.k_height / side));
        m_gl.TexImage2D<byte>(TextureTarget.Texture2D, 0, format, width, height, 0, PixelFormat.Red, PixelType.Float, []);
        ShadowMap.EndAtBorder(m_gl, filter);
        m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        m_gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, texture, 0);
        return (texture, frame);
    }
}
