/*
 * Uploads a mesh's morph targets once, as a texture buffer that Bind puts on the morph unit for
 * drawing.
 */
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>The other shapes of one mesh, as the shaders read them: for each vertex its own way and that of its normal.</summary>
internal sealed class MorphBuffer : IDisposable
{
    private readonly GL m_gl;
    private readonly uint m_buffer;
    private readonly uint m_texture;

    internal MorphBuffer(GL gl, Mesh mesh)
    {
        m_gl = gl;
        m_buffer = gl.GenBuffer();
        m_texture = gl.GenTexture();
        // Two entries per vertex, target after target: with 100 vertices, vertex 3 of target 1 has
        // its shift at (100 + 3) * 2 = 206 and its normal's at 207.
        var data = new Vector3[mesh.MorphTargets.Length * mesh.Vertices.Length * 2];
        int at = 0;
        foreach (MorphTarget target in mesh.MorphTargets)
            for (int i = 0; i < mesh.Vertices.Length; i++)
            {
                data[at++] = target.Vertices[i];
                // A target without normals gets zeros, which keeps the spacing even.
                data[at++] = target.Normals.Length > 0 ? target.Normals[i] : default;
            }
        gl.BindBuffer(BufferTargetARB.TextureBuffer, m_buffer);
        gl.BufferData<Vector3>(BufferTargetARB.TextureBuffer, data, BufferUsageARB.StaticDraw);
        // Must come before TexBuffer, which attaches the buffer to whichever texture is bound on
        // the active unit.
        Bind();
        gl.TexBuffer(TextureTarget.TextureBuffer, SizedInternalFormat.Rgb32f, m_buffer);
    }

    internal void Bind()
    {
        m_gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.k_morphUnit);
        m_gl.BindTexture(TextureTarget.TextureBuffer, m_texture);
    }

    public void Dispose()
    {
        m_gl.DeleteTexture(m_texture);
        m_gl.DeleteBuffer(m_buffer);
    }
}
