/*
 * Pictures are drawn into a framebuffer with four samples a point, and a second one with a single
 * sample holds what can be read back or scaled. Call Bind before drawing; showing, fitting and
 * reading leave other framebuffers bound, so Bind is needed again before the next picture. Show
 * copies to the window, the reading methods bring bytes back, and FitInto fills the resolved
 * framebuffer of another surface. All of it needs the graphics context that was current at
 * construction, and Dispose frees what the constructor made.
 */
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>
/// What pictures are drawn into: four samples a point, resolved into one before anybody sees it. Colours are stored
/// as the screen shows them, so copies never change them.
/// </summary>
internal sealed class Surface : IDisposable
{
    private const uint k_samples = 4;

    private readonly GL m_gl;
    private readonly uint m_colour;
    private readonly uint m_depth;
    private readonly uint m_drawn;
    private readonly uint m_resolved;
    private readonly uint m_resolvedColour;
    private bool m_wasShown;
    private bool m_needsTwoSteps;

    internal Surface(GL gl, int width, int height)
    {
        // The size must be set before the first buffer is made, since Buffer and Frame read it.
        m_gl = gl;
        (Width, Height) = (width, height);
        m_colour = Buffer(InternalFormat.Rgba8, k_samples);
        m_depth = Buffer(InternalFormat.DepthComponent24, k_samples);
        m_drawn = Frame(m_colour, m_depth);
        // Zero samples gives ordinary storage. No depth is attached, because only colours are ever
        // copied here.
        m_resolvedColour = Buffer(InternalFormat.Rgba8, 0);
        m_resolved = Frame(m_resolvedColour, 0);
    }

    internal int Width { get; }
    internal int Height { get; }

    internal void Bind()
    {
        m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_drawn);
        m_gl.Viewport(0, 0, (uint)Width, (uint)Height);
    }

    /// <summary>
    /// Rows come from the bottom up, as OpenGL stores them. The span needs room for Width * Height
    /// * 4 bytes.
    /// </summary>
    internal void ReadUpwards(Span<byte> pixels)
    {
        Copy(m_drawn, m_resolved);
        ReadResolved(pixels);
    }

    /// <summary>
    /// Reads without resolving first. After another surface was fitted into this one the picture
    /// exists only in m_resolved, and ReadUpwards would overwrite it with m_drawn.
    /// </summary>
    internal void ReadResolved(Span<byte> pixels)
    {
        m_gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, m_resolved);
        m_gl.ReadPixels(0, 0, (uint)Width, (uint)Height, PixelFormat.Rgba, PixelType.UnsignedByte, pixels);
    }

    /// <summary>Copies the picture into another surface, as large as it goes, between black edges.</summary>
    internal void FitInto(Surface other)
    {
        // OpenGL refuses to scale while it resolves samples, so the picture is resolved at its own
        // size and scaled from there.
        Copy(m_drawn, m_resolved);
        m_gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, m_resolved);
        m_gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, other.m_resolved);
        // Clearing obeys the colour mask, so one left over from earlier drawing would keep old
        // colours in the edges.
        m_gl.ColorMask(true, true, true, true);
        m_gl.ClearColor(0, 0, 0, 1);
        m_gl.Clear(ClearBufferMask.ColorBufferBit);
        // The smaller ratio lets both sides fit. 1600 x 900 into 1000 x 1000 gives 0.625, so 1000
        // x 562 with left 0 and bottom 219.
        float scale = MathF.Min((float)other.Width / Width, (float)other.Height / Height);
        int width = (int)(Width * scale), height = (int)(Height * scale), left = (other.Width - width) / 2, bottom = (other.Height - height) / 2;
        m_gl.BlitFramebuffer(0, 0, Width, Height, left, bottom, left + width, bottom + height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Linear);
    }

    /// <summary>Rows from the top, four bytes a point, opaque.</summary>
    internal byte[] Read()
    {
        byte[] pixels = new byte[Width * Height * 4], row = new byte[Width * 4];
        ReadUpwards(pixels);
        // Swaps rows from both ends inwards, with one row as the buffer. At an odd height the
        // middle row stays where it is.
        for (int top = 0, bottom = Height - 1; top < bottom; top++, bottom--)
        {
            Span<byte> a = pixels.AsSpan(top * row.Length, row.Length), b = pixels.AsSpan(bottom * row.Length, row.Length);
            a.CopyTo(row);
            b.CopyTo(a);
            row.CopyTo(b);
        }
        // Blending may have left any alpha in the picture, so each fourth byte is overwritten.
        for (int i = 3; i < pixels.Length; i += 4)
            pixels[i] = 255;
        return pixels;
    }

    /// <summary>
    /// Into the window, which has the same size. Its format is unknown, and not every driver resolves samples into another
    /// one: there it takes two steps.
    /// </summary>
    internal void Show()
    {
        if (m_needsTwoSteps)
            Copy(m_drawn, m_resolved);
        Copy(m_needsTwoSteps ? m_resolved : m_drawn, 0);
        // Errors are asked for after the first picture only. The flag is set before the retry
        // below, so that the nested call returns after its copy and cannot recurse again.
        if (m_wasShown)
            return;
        m_wasShown = true;
        if (m_gl.GetError() == GLEnum.NoError)
            return;
        m_needsTwoSteps = true;
        Show();
    }

    public void Dispose()
    {
        m_gl.DeleteFramebuffer(m_drawn);
        m_gl.DeleteFramebuffer(m_resolved);
        m_gl.DeleteRenderbuffer(m_colour);
        m_gl.DeleteRenderbuffer(m_depth);
        m_gl.DeleteRenderbuffer(m_resolvedColour);
    }

    /// <summary>
    /// Zero as the target is the window. Both rectangles have the same size, which a copy that
    /// resolves samples requires.
    /// </summary>
    private void Copy(uint from, uint to)
    {
        m_gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        m_gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, to);
        m_gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
    }

    private uint Buffer(InternalFormat format, uint samples)
    {
        uint buffer = m_gl.GenRenderbuffer();
        m_gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        m_gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, samples, format, (uint)Width, (uint)Height);
        return buffer;
    }

    /// <summary>
    /// Leaves the new framebuffer bound. A depth of zero means that none is attached.
    /// </summary>
    private uint Frame(uint colour, uint depth)
    {
        uint frame = m_gl.GenFramebuffer();
        m_gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        m_gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, RenderbufferTarget.Renderbuffer, colour);
        if (depth != 0)
            m_gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, depth);
        // An unsupported format or size shows up here, at construction, and not later as an empty
        // picture.
        GLEnum state = m_gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        return state == GLEnum.FramebufferComplete ? frame : throw new InvalidOperationException($"No surface of {Width} x {Height}: {state}");
    }
}
