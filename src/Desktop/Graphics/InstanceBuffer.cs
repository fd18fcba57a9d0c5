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
            Write(m_shapes, m_shapeLength, bindPoses[i] * bones[i].Transform.ToWorld);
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
        m_shapes.AsSpan(0, m_shapeLength).CopyTo(m_data.AsSpan(firstShape));
        m_shapeLength = 0;
        m_gl.BindBuffer(BufferTargetARB.TextureBuffer, m_buffer);
        m_gl.BufferData<Vector4>(BufferTargetARB.TextureBuffer, m_data.AsSpan(0, Math.Max(length, 1)), BufferUsageARB.StreamDraw);
    }

    internal void Bind()
    {
        m_gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.k_instanceUnit);
        m_gl.BindTexture(TextureTarget.TextureBuffer, m_texture);
    }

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
        for (int i = 0; i < list.Count; i++)
        {
            ref readonly DrawItem item = ref list[i];
            Material material = item.Material;
            int at = (firstInstance + i) * k_perInstance;
            Write(m_data, at, item.ToWorld);
            InterfaceLook look = item.Blend?.Now ?? new InterfaceLook(material);
            float special = material.Shading is Shading.Interface or Shading.Grid ? look.Sink : material.AlphaCutoff;
            m_data[at + 3] = look.Colour;
            m_data[at + 4] = look.Accent;
            m_data[at + 5] = new Vector4(material.Metallic, material.Roughness, special, firstShape + item.ShapeData);
            m_data[at + 6] = new Vector4(material.Tiling, material.TextureOffset.X, material.TextureOffset.Y);
        }
    }

    private static void Write(Vector4[] data, int at, in Matrix4x4 m)
    {
        data[at] = new Vector4(m.M11, m.M21, m.M31, m.M41);
        data[at + 1] = new Vector4(m.M12, m.M22, m.M32, m.M42);
        data[at + 2] = new Vector4(m.M13, m.M23, m.M33, m.M43);
    }
}
