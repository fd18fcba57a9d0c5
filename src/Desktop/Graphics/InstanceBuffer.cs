using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>
/// What the shaders know of each instance, seven vectors apiece, and behind them the shapes of this frame: what is mixed
/// into a mesh, and its bones. A texture buffer, because OpenGL 4.1 can't start a draw at a given instance.
/// </summary>
internal sealed class InstanceBuffer : IDisposable
{
    private const int k_perInstance = 7, k_perBone = 3;

    private readonly GL m_gl;
    private readonly uint m_buffer;
    private readonly uint m_texture;
    private Vector4[] m_data = new Vector4[4096];
    private Vector4[] m_shapes = new Vector4[512];
    private int m_shapeLength;

    internal InstanceBuffer(GL gl)
    {
        m_gl = gl;
        m_buffer = gl.GenBuffer();
        m_texture = gl.GenTexture();
        gl.BindBuffer(BufferTargetARB.TextureBuffer, m_buffer);
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.k_instanceUnit);
        gl.BindTexture(TextureTarget.TextureBuffer, m_texture);
        gl.TexBuffer(TextureTarget.TextureBuffer, SizedInternalFormat.Rgba32f, m_buffer);
    }

    /// <summary>Where the next shape's data will begin.</summary>
    internal int NextShape => m_shapeLength;

    internal ReadOnlySpan<Vector4> Shapes => m_shapes.AsSpan(0, m_shapeLength);

    /// <summary>Keeps which other shapes are mixed in. Their number comes first.</summary>
    internal void AddMorphs(Mesh mesh, float[] weights)
    {
        int header = m_shapeLength;
        MakeRoom(1 + mesh.MorphTargets.Length);
        m_shapeLength++;
        for (int i = 0; i < Math.Min(weights.Length, mesh.MorphTargets.Length); i++)
            if (weights[i] != 0)
                m_shapes[m_shapeLength++] = new Vector4(i, weights[i], 0, 0);
        m_shapes[header] = new Vector4(m_shapeLength - header - 1, mesh.Vertices.Length, 0, 0);
    }

    /// <summary>Keeps the bones' present poses.</summary>
    internal void AddBones(SceneObject[] bones, Matrix4x4[] bindPoses)
    {
        MakeRoom(bindPoses.Length * k_perBone);
        for (int i = 0; i < bindPoses.Length; i++, m_shapeLength += k_perBone)
            (m_shapes[m_shapeLength], m_shapes[m_shapeLength + 1], m_shapes[m_shapeLength + 2]) = InstanceData.RowsOf(bindPoses[i] * bones[i].Transform.ToWorld);
    }

    /// <summary>Lays out the lists one behind the other, each in its drawing order.</summary>
    internal void Upload(params ReadOnlySpan<DrawList> lists)
    {
        int count = 0;
        foreach (DrawList list in lists)
            count += list.Count;
        int firstShape = count * k_perInstance;
        int length = firstShape + m_shapeLength;
        if (length > m_data.Length)
            m_data = new Vector4[Math.Max(length, m_data.Length * 2)];
        int first = 0;
        foreach (DrawList list in lists)
        {
            Write(list, first, firstShape);
            first += list.Count;
        }
        Shapes.CopyTo(m_data.AsSpan(firstShape));
        m_gl.BindBuffer(BufferTargetARB.TextureBuffer, m_buffer);
        m_gl.BufferData<Vector4>(BufferTargetARB.TextureBuffer, m_data.AsSpan(0, Math.Max(length, 1)), BufferUsageARB.StreamDraw);
    }

    internal void Bind()
    {
        m_gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.k_instanceUnit);
        m_gl.BindTexture(TextureTarget.TextureBuffer, m_texture);
    }

    /// <summary>Forgets the shapes, for the next picture.</summary>
    internal void Clear() => m_shapeLength = 0;

    public void Dispose()
    {
        m_gl.DeleteTexture(m_texture);
        m_gl.DeleteBuffer(m_buffer);
    }

    private void MakeRoom(int length)
    {
        if (m_shapeLength + length > m_shapes.Length)
            Array.Resize(ref m_shapes, Math.Max(m_shapes.Length * 2, m_shapeLength + length));
    }

    private void Write(DrawList list, int firstInstance, int firstShape)
    {
        Span<InstanceData> data = MemoryMarshal.Cast<Vector4, InstanceData>(m_data.AsSpan(firstInstance * k_perInstance, list.Count * k_perInstance));
        for (int i = 0; i < data.Length; i++)
            data[i] = new InstanceData(list[i], firstShape);
    }
}
