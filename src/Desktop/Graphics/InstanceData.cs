using System.Runtime.InteropServices;

namespace Desktop.Graphics;

/// <summary>What the shaders know of one instance; mesh.vert reads it.</summary>
[StructLayout(LayoutKind.Sequential)]
internal readonly struct InstanceData
{
    private readonly Vector4 m_x, m_y, m_z;
    private readonly Vector4 m_colour, m_accent, m_surface, m_tiling;

    /// <param name="firstShape">Where the data on shapes begin.</param>
    internal InstanceData(in DrawItem item, int firstShape)
    {
        Material material = item.Material;
        InterfaceLook look = item.Blend?.Now ?? new InterfaceLook(material);
        float special = material.Shading is Shading.Interface or Shading.Grid ? look.Sink : material.AlphaCutoff;
        (m_x, m_y, m_z) = RowsOf(item.ToWorld);
        (m_colour, m_accent) = (look.Colour, look.Accent);
        m_surface = new Vector4(material.Metallic, material.Roughness, special, firstShape + item.ShapeData);
        m_tiling = new Vector4(material.Tiling, material.TextureOffset.X, material.TextureOffset.Y);
    }

    /// <summary>A matrix as the shaders want it, which place a point by three dot products.</summary>
    internal static (Vector4 X, Vector4 Y, Vector4 Z) RowsOf(in Matrix4x4 m) =>
        (new Vector4(m.M11, m.M21, m.M31, m.M41), new Vector4(m.M12, m.M22, m.M32, m.M42), new Vector4(m.M13, m.M23, m.M33, m.M43));
}
