using System.Runtime.InteropServices;

namespace Desktop.Graphics;

/// <summary>
/// All that the graphics device is told for one picture. As long as it stays the same, so does the picture, and nothing has
/// to be drawn.
/// </summary>
internal sealed class PictureContent
{
    private byte[] m_now = new byte[1 << 16], m_before = [];
    private int m_length, m_lengthBefore;

    internal void Add<T>(in T value) where T : unmanaged => Add(new ReadOnlySpan<T>(in value));

    internal void Add<T>(ReadOnlySpan<T> values) where T : unmanaged
    {
        ReadOnlySpan<byte> bytes = MemoryMarshal.AsBytes(values);
        if (m_length + bytes.Length > m_now.Length)
            Array.Resize(ref m_now, Math.Max(m_length + bytes.Length, m_now.Length * 2));
        bytes.CopyTo(m_now.AsSpan(m_length));
        m_length += bytes.Length;
    }

    internal void Add(in DrawItem item)
    {
        Material material = item.Material;
        Add(new Source(
            item.Mesh?.Id ?? 0, item.Mesh?.Version ?? 0, item.Part, item.PartCount, item.FirstVertex, item.VertexCount, item.PipelineKey,
            material.Texture?.Id ?? 0, VersionOf(material.Texture), material.Detail?.Id ?? 0,
            VersionOf(material.Detail?.Normals?.Texture), VersionOf(material.Detail?.Occlusion?.Texture),
            VersionOf(material.Detail?.Metal?.Texture), VersionOf(material.Detail?.GlowMap?.Texture)));
        Add(new InstanceData(item, firstShape: 0));
    }

    /// <summary>Whether it is other than last time. What is added from now on belongs to the next picture.</summary>
    internal bool End()
    {
        bool isNew = !m_now.AsSpan(0, m_length).SequenceEqual(m_before.AsSpan(0, m_lengthBefore));
        (m_now, m_before, m_length, m_lengthBefore) = (m_before, m_now, 0, m_length);
        return isNew;
    }

    private static int VersionOf(Texture? texture) => texture is { IsDestroyed: false } ? texture.Version * 4 + (int)texture.Filter : -1;

    private readonly record struct Source(
        int Mesh, int MeshVersion, int Part, int PartCount, int FirstVertex, int VertexCount, int PipelineKey,
        int Texture, int TextureVersion, int Detail, int Normals, int Occlusion, int Metal, int Glow);
}
