using System.Buffers;
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>The graphics device's copy of one mesh.</summary>
internal sealed class GpuMesh : IDisposable
{
    private readonly GL m_gl;
    private readonly uint m_array;
    private readonly uint m_vertices;
    private readonly uint m_indices;
    private readonly uint m_skin;
    private readonly uint m_secondPoints;
    private readonly MorphBuffer? m_morphs;
    private (int First, int Count)[] m_parts = [];

    internal GpuMesh(GL gl, Mesh mesh)
    {
        m_gl = gl;
        Source = new WeakReference<Mesh>(mesh);
        Id = mesh.Id;
        m_array = gl.GenVertexArray();
        m_vertices = gl.GenBuffer();
        m_indices = gl.GenBuffer();
        gl.BindVertexArray(m_array);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, m_indices);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_vertices);
        GpuVertex.Describe(gl);
        if (mesh.IsSkinned)
            m_skin = SkinLayout();
        if (mesh.SecondTexturePoints.Length > 0)
            m_secondPoints = SecondPointLayout();
        if (mesh.MorphTargets.Length > 0)
            m_morphs = new MorphBuffer(gl, mesh);
        Upload(mesh);
    }

    internal int Id { get; }
    internal int Version { get; private set; }

    /// <summary>Weak: a mesh that nobody uses any more must not live on because it was drawn once.</summary>
    internal WeakReference<Mesh> Source { get; }

    internal int PartCount => m_parts.Length;

    internal bool HasParts(int first, int count) => CornersOf(first, count) > 0;

    internal void Bind()
    {
        m_gl.BindVertexArray(m_array);
        m_morphs?.Bind();
    }

    /// <summary>Call <see cref="Bind"/> first.</summary>
    internal unsafe void Draw(int part, int partCount, int instances) => m_gl.DrawElementsInstanced(
        PrimitiveType.Triangles, (uint)CornersOf(part, partCount), DrawElementsType.UnsignedInt, (void*)(m_parts[part].First * sizeof(int)), (uint)instances);

    internal void Upload(Mesh mesh)
    {
        Version = mesh.Version;
        m_gl.BindVertexArray(m_array);
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_vertices);
        // Some meshes change with every picture.
        GpuVertex[] vertices = ArrayPool<GpuVertex>.Shared.Rent(mesh.Vertices.Length);
        Pack(mesh, vertices);
        m_gl.BufferData<GpuVertex>(BufferTargetARB.ArrayBuffer, vertices.AsSpan(0, mesh.Vertices.Length), BufferUsageARB.StaticDraw);
        ArrayPool<GpuVertex>.Shared.Return(vertices);
        if (m_skin != 0)
        {
            m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_skin);
            m_gl.BufferData<BoneWeights>(BufferTargetARB.ArrayBuffer, mesh.Bones, BufferUsageARB.StaticDraw);
        }
        if (m_secondPoints != 0)
        {
            m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_secondPoints);
            m_gl.BufferData<Vector2>(BufferTargetARB.ArrayBuffer, mesh.SecondTexturePoints, BufferUsageARB.StaticDraw);
        }
        if (m_parts.Length != mesh.SubMeshes.Length)
            m_parts = new (int, int)[mesh.SubMeshes.Length];
        int total = 0;
        for (int i = 0; i < m_parts.Length; i++)
        {
            m_parts[i] = (total, mesh.SubMeshes[i].Length);
            total += mesh.SubMeshes[i].Length;
        }
        int[] indices = m_parts.Length == 1 ? mesh.SubMeshes[0] : [.. mesh.SubMeshes.SelectMany(part => part)];
        CheckIndices(indices, mesh);
        m_gl.BufferData<int>(BufferTargetARB.ElementArrayBuffer, indices, BufferUsageARB.StaticDraw);
    }

    public void Dispose()
    {
        m_gl.DeleteVertexArray(m_array);
        m_gl.DeleteBuffer(m_vertices);
        m_gl.DeleteBuffer(m_indices);
        if (m_skin != 0)
            m_gl.DeleteBuffer(m_skin);
        if (m_secondPoints != 0)
            m_gl.DeleteBuffer(m_secondPoints);
        m_morphs?.Dispose();
    }

    private int CornersOf(int first, int count)
    {
        (int start, int length) = m_parts[first + count - 1];
        return start + length - m_parts[first].First;
    }

    private unsafe uint SkinLayout()
    {
        uint buffer = m_gl.GenBuffer();
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        m_gl.VertexAttribIPointer(4, 4, VertexAttribIType.UnsignedShort, (uint)sizeof(BoneWeights), (void*)0);
        m_gl.VertexAttribPointer(5, 4, VertexAttribPointerType.UnsignedByte, true, (uint)sizeof(BoneWeights), (void*)8);
        m_gl.EnableVertexAttribArray(4);
        m_gl.EnableVertexAttribArray(5);
        return buffer;
    }

    private unsafe uint SecondPointLayout()
    {
        uint buffer = m_gl.GenBuffer();
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        m_gl.VertexAttribPointer(6, 2, VertexAttribPointerType.Float, false, (uint)sizeof(Vector2), (void*)0);
        m_gl.EnableVertexAttribArray(6);
        return buffer;
    }

    /// <summary>The device reads past its buffers, or dies, when an index points outside.</summary>
    private static void CheckIndices(int[] indices, Mesh mesh)
    {
        int count = mesh.Vertices.Length;
        foreach (int index in indices)
            if ((uint)index >= (uint)count)
                throw new InvalidOperationException($"Mesh \"{mesh.Name}\" has {count} vertices and a triangle with vertex {index}");
    }

    private static void Pack(Mesh mesh, GpuVertex[] vertices)
    {
        Vector3[] positions = mesh.Vertices, normals = mesh.Normals;
        Vector2[] texturePoints = mesh.TexturePoints;
        Colour32[] colours = mesh.Colours;
        if (normals.Length != positions.Length)
            normals = mesh.ComputeNormals();
        bool hasTexturePoints = texturePoints.Length == positions.Length, hasColours = colours.Length == positions.Length;
        for (int i = 0; i < positions.Length; i++)
            vertices[i] = new GpuVertex(
                positions[i],
                normals[i],
                hasTexturePoints ? texturePoints[i] : new Vector2(0.5f),
                hasColours ? colours[i] : Colour32.White);
    }
}
