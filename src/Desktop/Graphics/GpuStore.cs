using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>
/// Finds the device's copies of meshes and textures, makes them when first drawn, and frees those whose originals
/// were destroyed or are no longer used by anybody.
/// </summary>
internal sealed class GpuStore(GL gl) : IDisposable
{
    private const int k_framesBetweenSweeps = 120;

    /// <summary>Bytes of heavy meshes that go over for one picture, so that none holds it up.</summary>
    private const int k_bytesPerPicture = 4 * 1024 * 1024;

    /// <summary>
    /// Places that the device looks up for a point seen from the side. That is for pictures and models, whose textures bring their smaller levels along. The
    /// software renderer mixes neighbours of small palettes.
    /// </summary>
    private readonly float m_slantedLooks = !IsSoftware(gl) && gl.IsExtensionPresent("GL_EXT_texture_filter_anisotropic") ? 8 : 1;

    /// <summary>
    /// Points of the largest level that textures may have. A software renderer wipes all the memory of a new texture at once, which takes longer than a picture
    /// may.
    /// </summary>
    private readonly int m_mostPoints = IsSoftware(gl) ? 2048 * 2048 : int.MaxValue;

    private readonly Dictionary<int, GpuMesh> m_meshes = [];
    private readonly Dictionary<int, GpuTexture> m_textures = [];
    private int m_frame;
    private GpuTexture? m_blurred;
    private int m_bytesLeft = k_bytesPerPicture;
    private bool m_isWaiting;

    /// <summary>Whether something in the last picture was missing or not as sharp as it can be.</summary>
    internal bool IsSharpening { get; private set; }

    internal SpareMemory Spare { get; } = new();

    internal int Count => m_meshes.Count + m_textures.Count;

    private static bool IsSoftware(GL gl) => gl.GetStringS(StringName.Renderer).Contains("llvmpipe", StringComparison.Ordinal);

    internal GpuMesh Of(Mesh mesh)
    {
        if (!m_meshes.TryGetValue(mesh.Id, out GpuMesh? copy))
            copy = m_meshes[mesh.Id] = new GpuMesh(gl, mesh);
        if (copy.Version != mesh.Version)
            copy.Upload(mesh);
        while (!copy.IsWhole && m_bytesLeft > 0)
            m_bytesLeft -= copy.Continue(mesh, m_bytesLeft);
        m_isWaiting |= !copy.IsWhole;
        return copy;
    }

    internal GpuTexture Of(Texture texture)
    {
        if (!m_textures.TryGetValue(texture.Id, out GpuTexture? copy))
            copy = m_textures[texture.Id] = new GpuTexture(gl, texture, m_slantedLooks, m_mostPoints);
        copy.Refresh(texture);
        if (copy.MissingLevels > (m_blurred?.MissingLevels ?? 0))
            m_blurred = copy;
        return copy;
    }

    /// <summary>Sharpens what was blurred in the last picture. By now the device is done with that one, and need not be waited for.</summary>
    internal void BeginFrame()
    {
        if (m_blurred?.Source.TryGetTarget(out Texture? texture) == true && texture.Version == m_blurred.Version)
            Spare.Add(m_blurred.Sharpen(texture));
        m_blurred = null;
    }

    internal void EndFrame()
    {
        IsSharpening = m_blurred is not null || m_isWaiting;
        (m_isWaiting, m_bytesLeft) = (false, k_bytesPerPicture);
        if (++m_frame % k_framesBetweenSweeps == 0)
            Sweep();
    }

    internal void Sweep()
    {
        foreach ((int id, GpuMesh copy) in m_meshes)
            if (!copy.Source.TryGetTarget(out Mesh? mesh) || mesh.IsDestroyed)
            {
                copy.Dispose();
                m_meshes.Remove(id);
            }
        foreach ((int id, GpuTexture copy) in m_textures)
            if (!copy.Source.TryGetTarget(out Texture? texture) || texture.IsDestroyed)
            {
                copy.Dispose();
                m_textures.Remove(id);
            }
    }

    public void Dispose()
    {
        foreach (GpuMesh mesh in m_meshes.Values)
            mesh.Dispose();
        foreach (GpuTexture texture in m_textures.Values)
            texture.Dispose();
    }
}
