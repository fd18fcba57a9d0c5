/*
 * Keeps a mesh's vertices and triangles in device buffers and draws ranges of them. The triangle
 * lists of the mesh and of its coarser shapes lie one after another in a single index buffer, and
 * m_parts tells where each begins. A mesh without coarser shapes goes over at once in Upload; one
 * with them is fed by repeated calls of Continue until IsWhole. To draw, FirstPartWithin picks a
 * shape, Bind selects the buffers, and Draw takes a run of parts.
 */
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
    /// <summary>
    /// Stays 0, which is no buffer's name, for a mesh that wasn't skinned when this copy was made.
    /// The same goes for m_secondPoints and missing second texture points.
    /// </summary>
    private readonly uint m_skin;
    private readonly uint m_secondPoints;
    private readonly MorphBuffer? m_morphs;

    /// <summary>The parts of the mesh, then those of each coarser shape.</summary>
    private (int First, int Count)[] m_parts = [];

    /// <summary>How far each shape strays, the mesh itself first.</summary>
    private float[] m_errors = [];

    /// <summary>
    /// How far Continue has come: vertices sent, and lists of triangles sent.
    /// </summary>
    private int m_sentVertices, m_sentParts;
    private bool m_hasRoomForParts;

    internal GpuMesh(GL gl, Mesh mesh)
    {
        m_gl = gl;
        Source = new WeakReference<Mesh>(mesh);
        Id = mesh.Id;
        m_array = gl.GenVertexArray();
        m_vertices = gl.GenBuffer();
        m_indices = gl.GenBuffer();
        gl.BindVertexArray(m_array);
        // This binding belongs to the vertex array. Upload and Continue rely on that: they bind
        // only m_array before they fill the index buffer.
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, m_indices);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_vertices);
        // Describes the layout for the buffer bound just above, so it must come before SkinLayout
        // and SecondPointLayout bind their own.
        GpuVertex.Describe(gl);
        if (mesh.IsSkinned)
            m_skin = SkinLayout();
        if (mesh.SecondTexturePoints.Length > 0)
            m_secondPoints = SecondPointLayout();
        if (mesh.MorphTargets.Length > 0)
            m_morphs = new MorphBuffer(gl, mesh);
        // Taking over the version without sending anything keeps GpuStore from calling Upload for
        // it, and leaves the mesh to Continue.
        if (mesh.Coarser.Length > 0)
            Version = mesh.Version;
        else
            Upload(mesh);
    }

    internal int Id { get; }
    internal int Version { get; private set; }

    /// <summary>Weak: a mesh that nobody uses any more must not live on because it was drawn once.</summary>
    internal WeakReference<Mesh> Source { get; }

    /// <summary>All of it has come, and only then it can be drawn. Heavy meshes come over several pictures.</summary>
    internal bool IsWhole { get; private set; }

    /// <summary>
    /// Parts of one shape: three submeshes and two coarser shapes give 9 / 3 = 3. Ask only after
    /// Upload or Continue has listed the parts, as m_errors is empty before.
    /// </summary>
    internal int PartCount => m_parts.Length / m_errors.Length;

    internal bool HasParts(int first, int count) => CornersOf(first, count) > 0;

    /// <summary>The first part of the coarsest shape that strays no farther than this, in the mesh's own frame.</summary>
    internal int FirstPartWithin(float error)
    {
        // Goes from the coarsest shape towards the mesh itself, which is taken if nothing else
        // fits. With errors 0, 0.01 and 0.05 and a limit of 0.02 it stops at shape 1, whose first
        // part is 3 if each shape has three.
        int shape = m_errors.Length - 1;
        while (shape > 0 && m_errors[shape] > error)
            shape--;
        return shape * PartCount;
    }

    internal void Bind()
    {
        m_gl.BindVertexArray(m_array);
        m_morphs?.Bind();
    }

    /// <summary>Draws a part of the mesh. Call <see cref="Bind"/> first.</summary>
    internal unsafe void Draw(int part, int partCount, int instances) => m_gl.DrawElementsInstanced(
        PrimitiveType.Triangles, (uint)CornersOf(part, partCount), DrawElementsType.UnsignedInt, (void*)(m_parts[part].First * sizeof(int)), (uint)instances);

    internal void Upload(Mesh mesh)
    {
        Version = mesh.Version;
        m_gl.BindVertexArray(m_array);
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_vertices);
        // Some meshes change with every picture.
        GpuVertex[] vertices = ArrayPool<GpuVertex>.Shared.Rent(mesh.Vertices.Length);
        // A rented array may be longer than asked for and hold old data, so only this slice is
        // filled and sent.
        Pack(mesh, 0, vertices.AsSpan(0, mesh.Vertices.Length));
        // The device has its copy when this returns, so the array can go back to the pool at once.
        m_gl.BufferData<GpuVertex>(BufferTargetARB.ArrayBuffer, vertices.AsSpan(0, mesh.Vertices.Length), BufferUsageARB.StaticDraw);
        ArrayPool<GpuVertex>.Shared.Return(vertices);
        if (m_skin != 0)
        {
            m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_skin);
            m_gl.BufferData<BoneWeights>(BufferTargetARB.ArrayBuffer, mesh.Bones, BufferUsageARB.StaticDraw);
        }
        if (m_secondPoints != 0)
            UploadSecondPoints(mesh);
        // Must come before the lists are joined, as the next line goes by the number of parts. A
        // single part is sent as it is, without a copy.
        ListParts(mesh);
        int[] indices = m_parts.Length == 1 ? mesh.SubMeshes[0] : [.. ListsOf(mesh).SelectMany(part => part)];
        CheckIndices(indices, mesh);
        m_gl.BufferData<int>(BufferTargetARB.ElementArrayBuffer, indices, BufferUsageARB.StaticDraw);
        IsWhole = true;
    }

    /// <summary>Hands over the next piece of a heavy mesh.</summary>
    /// <param name="bytes">What may go now. It may become a little more.</param>
    /// <returns>What went.</returns>
    internal unsafe int Continue(Mesh mesh, int bytes)
    {
        m_gl.BindVertexArray(m_array);
        // No parts listed means that this is the first call, which only makes room. The answer
        // counts that room as if it had been filled, and may exceed what was allowed.
        if (m_parts.Length == 0)
        {
            // A software renderer wipes new room at once, which takes as long as filling it.
            ReserveVertices(mesh);
            return mesh.Vertices.Length * sizeof(GpuVertex);
        }
        // One more than fits, so that each call gets on however little is allowed: room for ten
        // and a half vertices lets eleven go. Once all are sent the count is 0.
        int left = bytes, count = Math.Min(mesh.Vertices.Length - m_sentVertices, left / sizeof(GpuVertex) + 1);
        if (count > 0)
        {
            GpuVertex[] vertices = ArrayPool<GpuVertex>.Shared.Rent(count);
            Pack(mesh, m_sentVertices, vertices.AsSpan(0, count));
            m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_vertices);
            m_gl.BufferSubData<GpuVertex>(BufferTargetARB.ArrayBuffer, m_sentVertices * sizeof(GpuVertex), vertices.AsSpan(0, count));
            ArrayPool<GpuVertex>.Shared.Return(vertices);
            m_sentVertices += count;
            left -= count * sizeof(GpuVertex);
        }
        // Happens once, in the call that sends the last vertices. The room counts against the
        // caller's allowance, so the triangles start with the next call.
        if (m_sentVertices == mesh.Vertices.Length && !m_hasRoomForParts)
        {
            m_hasRoomForParts = true;
            int room = m_parts.Sum(part => part.Count) * sizeof(int);
            m_gl.BufferData(BufferTargetARB.ElementArrayBuffer, (nuint)room, null, BufferUsageARB.StaticDraw);
            return bytes - left + room;
        }
        // Skip reads m_sentParts once, before the loop raises it, so no list is passed over.
        foreach (int[] part in ListsOf(mesh).Skip(m_sentParts))
        {
            if (left <= 0)
                return bytes - left;
            // A list goes whole or not at all, so the last one may overdraw what is left.
            CheckIndices(part, mesh);
            m_gl.BufferSubData<int>(BufferTargetARB.ElementArrayBuffer, m_parts[m_sentParts++].First * sizeof(int), part);
            left -= part.Length * sizeof(int);
        }
        // Reached only when no list remains, also if the last one used up the allowance.
        IsWhole = true;
        return bytes - left;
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

    private unsafe void ReserveVertices(Mesh mesh)
    {
        // Also marks the start for Continue, which takes an empty m_parts for a mesh not yet
        // begun.
        ListParts(mesh);
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_vertices);
        m_gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(mesh.Vertices.Length * sizeof(GpuVertex)), null, BufferUsageARB.StaticDraw);
        if (m_secondPoints != 0)
            UploadSecondPoints(mesh);
    }

    /// <summary>
    /// Must keep the order of ListParts, whose offsets say where each of these lists goes.
    /// </summary>
    private static IEnumerable<int[]> ListsOf(Mesh mesh) => mesh.SubMeshes.Concat(mesh.Coarser.SelectMany(shape => shape.SubMeshes));

    private void ListParts(Mesh mesh)
    {
        // Counts on each coarser shape having as many submeshes as the mesh. The arrays are made
        // anew only if their size changes, which spares meshes that are uploaded often.
        int count = mesh.SubMeshes.Length * (1 + mesh.Coarser.Length), total = 0;
        if (m_parts.Length != count)
            m_parts = new (int, int)[count];
        if (m_errors.Length != 1 + mesh.Coarser.Length)
            m_errors = new float[1 + mesh.Coarser.Length];
        // The first entry stays 0: the mesh doesn't stray from itself.
        for (int i = 1; i < m_errors.Length; i++)
            m_errors[i] = mesh.Coarser[i - 1].Error;
        for (int i = 0; i < count; i++)
        {
            // With three submeshes, i = 7 gives shape 7 / 3 - 1 = 1 and submesh 7 % 3 = 1, the
            // second list of the second coarser shape.
            int[] part = i < mesh.SubMeshes.Length ? mesh.SubMeshes[i] : mesh.Coarser[i / mesh.SubMeshes.Length - 1].SubMeshes[i % mesh.SubMeshes.Length];
            m_parts[i] = (total, part.Length);
            total += part.Length;
        }
    }

    private void UploadSecondPoints(Mesh mesh)
    {
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_secondPoints);
        m_gl.BufferData<Vector2>(BufferTargetARB.ArrayBuffer, mesh.SecondTexturePoints, BufferUsageARB.StaticDraw);
    }

    /// <summary>
    /// Works because parts lie without gaps. Of (0, 6), (6, 3) and (9, 12) the last two have 9 + 12
    /// - 6 = 15 corners. The count must be at least 1.
    /// </summary>
    private int CornersOf(int first, int count)
    {
        (int start, int length) = m_parts[first + count - 1];
        return start + length - m_parts[first].First;
    }

    /// <summary>
    /// Needs m_array bound, which records these attributes together with the new buffer.
    /// </summary>
    private unsafe uint SkinLayout()
    {
        uint buffer = m_gl.GenBuffer();
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        // The four numbers reach the shader as integers. The four bytes after them, at offset 8,
        // are scaled so that 255 becomes 1.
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

    /// <summary>Refuses a mesh with a corner that doesn't exist: the device would read past its buffers, or die.</summary>
    private static void CheckIndices(int[] indices, Mesh mesh)
    {
        // As unsigned numbers negative indices become huge, so one comparison catches both ends.
        int count = mesh.Vertices.Length;
        foreach (int index in indices)
            if ((uint)index >= (uint)count)
                throw new InvalidOperationException($"Mesh \"{mesh.Name}\" has {count} vertices and a triangle with vertex {index}");
    }

    /// <summary>
    /// Fills the span with the mesh's vertices from first on, so Continue can pack a piece and
    /// Upload the whole.
    /// </summary>
    private static void Pack(Mesh mesh, int first, Span<GpuVertex> vertices)
    {
        Vector3[] positions = mesh.Vertices, normals = mesh.Normals;
        Vector2[] texturePoints = mesh.TexturePoints;
        Colour32[] colours = mesh.Colours;
        // Computed for the whole mesh even when only a piece is packed, since first + i counts
        // from the mesh's beginning.
        if (normals.Length != positions.Length)
            normals = mesh.ComputeNormals();
        // A list of another length than the positions is ignored altogether: each vertex then gets
        // the middle of the texture, or white.
        bool hasTexturePoints = texturePoints.Length == positions.Length, hasColours = colours.Length == positions.Length;
        for (int i = 0; i < vertices.Length; i++)
            vertices[i] = new GpuVertex(
                positions[first + i],
                normals[first + i],
                hasTexturePoints ? texturePoints[first + i] : new Vector2(0.5f),
                hasColours ? colours[first + i] : Colour32.White);
    }
}
