/*
 * Gathers the values that hold for a whole picture and hands them to the shaders as one uniform
 * block. FrameData.From packs camera, light and sun view into a struct of fixed layout, with
 * Places as the array at its end. FrameBlock.Set copies that struct byte for byte into its buffer
 * and ties this to the block's binding point.
 */
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>What all shaders know of the picture being drawn; the layout of frame.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct FrameData
{
    /// <summary>
    /// The order of the fields is the order of bytes on the device. Each is made of whole groups of
    /// four floats, so no padding arises: 128 bytes of matrices, 256 of vectors and 128 of places
    /// make 512.
    /// </summary>
    internal Matrix4x4 ToClip;
    internal Matrix4x4 ToShadow;
    internal Vector4 NearShadows;
    internal Vector4 FarShadows;
    internal Vector4 ShadowLevels;
    internal Vector4 Eye;
    /// <summary>
    /// The fourth number carries the light's BoundaryTop.
    /// </summary>
    internal Vector4 ToSun;
    internal Vector4 Sun;
    internal Vector4 AmbientFromBelow;
    internal Vector4 AmbientFromAbove;
    /// <summary>
    /// The fourth number carries the air's density.
    /// </summary>
    internal Vector4 Air;
    internal Vector4 Window;
    internal Vector4 Opening;
    /// <summary>
    /// Start and end of the left column, then of the right one. With a single column from 0.2 to
    /// 0.8 it is (0.2, 0.8, 1e6, -1e6), and no number lies in the second range.
    /// </summary>
    internal Vector4 Columns;
    /// <summary>
    /// Starts of the lowest, middle and highest row; their ends stand at the same places in RowsTo.
    /// </summary>
    internal Vector4 RowsFrom;
    internal Vector4 RowsTo;
    internal Vector4 LargeWindow;
    internal Vector4 LargeWindowBars;
    internal Places Near;

    /// <summary>
    /// Missing panes and a missing large window become ranges that start above their end, whereas a
    /// missing opening becomes all zeros.
    /// </summary>
    internal static FrameData From(Camera camera, Lighting light, in Matrix4x4 toClip, in SunView sun)
    {
        (Vector2 left, Vector2 right) = (Pane(light.PaneColumns, 0), Pane(light.PaneColumns, 1));
        (Vector2 lowest, Vector2 middle, Vector2 highest) = (Pane(light.PaneRows, 0), Pane(light.PaneRows, 1), Pane(light.PaneRows, 2));
        var data = new FrameData
        {
            ToClip = toClip,
            ToShadow = sun.Near,
            NearShadows = sun.NearPart,
            FarShadows = sun.FarPart,
            ShadowLevels = new Vector4(sun.GroundDepth, 0, 0, 0),
            Eye = new Vector4(camera.Transform.Position, 1),
            ToSun = new Vector4(light.ToSun, light.BoundaryTop),
            Sun = new Vector4(light.Sun, 0),
            AmbientFromBelow = new Vector4(light.AmbientFromBelow, 0),
            AmbientFromAbove = new Vector4(light.AmbientFromAbove, 0),
            Air = new Vector4(light.Air, light.AirDensity),
            Window = new Vector4(light.WindowWall, light.AirStart, 0, 0),
            Opening = light.Opening ?? default,
            LargeWindow = light.LargeWindow ?? new Vector4(1e6f, -1e6f, 1e6f, -1e6f),
            LargeWindowBars = light.LargeWindowBars,
            Columns = new Vector4(left, right.X, right.Y),
            RowsFrom = new Vector4(lowest.X, middle.X, highest.X, 0),
            RowsTo = new Vector4(lowest.Y, middle.Y, highest.Y, 0),
        };
        // Takes the first eight at most and leaves the rest out; unused places are zero.
        for (int i = 0; i < Places.k_mostPlaces; i++)
            data.Near[i] = i < light.NearBoundary.Count ? light.NearBoundary[i] : default;
        return data;

        // Panes that don't exist let nothing through anywhere.
        static Vector2 Pane(Vector2[] panes, int i) => i < panes.Length ? panes[i] : new Vector2(1e6f, -1e6f);
    }
}

/// <summary>
/// The runtime repeats the single field k_mostPlaces times without gaps, which lets the struct be
/// indexed like an array while its contents stay inside FrameData.
/// </summary>
[System.Runtime.CompilerServices.InlineArray(k_mostPlaces)]
internal struct Places
{
    internal const int k_mostPlaces = 8;
    private Vector4 m_first;
}

internal sealed class FrameBlock : IDisposable
{
    private readonly GL m_gl;
    private readonly uint m_buffer;

    internal FrameBlock(GL gl)
    {
        m_gl = gl;
        m_buffer = gl.GenBuffer();
    }

    internal void Set(in FrameData data)
    {
        m_gl.BindBuffer(BufferTargetARB.UniformBuffer, m_buffer);
        // Replaces the buffer's whole contents, so values of the last picture needn't be kept or
        // waited for.
        m_gl.BufferData(BufferTargetARB.UniformBuffer, new ReadOnlySpan<FrameData>(in data), BufferUsageARB.StreamDraw);
        m_gl.BindBufferBase(BufferTargetARB.UniformBuffer, ShaderProgram.k_frameBlock, m_buffer);
    }

    public void Dispose() => m_gl.DeleteBuffer(m_buffer);
}
