using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>What an opaque display shows behind all things.</summary>
internal sealed class Sky(GL gl) : IDisposable
{
    private readonly ShaderProgram m_program = new(gl, "sky.vert", "sky.frag");

    /// <summary>An empty array: nothing is read from it, but no draw works without one.</summary>
    private readonly uint m_array = gl.GenVertexArray();

    /// <summary>Covers the whole picture: call it before all else.</summary>
    internal void Draw()
    {
        m_program.Use();
        gl.BindVertexArray(m_array);
        gl.Disable(EnableCap.DepthTest);
        gl.Disable(EnableCap.Blend);
        gl.Disable(EnableCap.CullFace);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    public void Dispose()
    {
        m_program.Dispose();
        gl.DeleteVertexArray(m_array);
    }
}
