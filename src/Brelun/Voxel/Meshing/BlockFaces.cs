using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Brelun.VoxelEngine;

/// <summary>A rectangle of equal faces. Its corner lies in the chunk, in voxels.</summary>
/// <param name="Side">The axis that it looks along, 0 to 2, and 3 more when it looks up that axis.</param>
/// <param name="Shaded">The corners that other voxels darken.</param>
internal readonly record struct BlockFace(Vector3 Corner, byte Side, byte Width, byte Height, byte Shaded, Colour32 Colour);

/// <summary>All rectangles of a chunk. They become a mesh once their number is known, so that it is written only once.</summary>
internal sealed class BlockFaces
{
    private readonly record struct Side(Vector3 U, Vector3 V, Vector3 Normal);

    private static readonly Side[] s_sides = [.. Enumerable.Range(0, 6).Select(MakeSide)];

    /// <summary>Two corners of the first triangle; the opposite ones make the second. 16 for each direction.</summary>
    private static readonly (int, int)[] s_splits = [.. Enumerable.Range(0, 32).Select(i => (SplitsAcross(i % 16), i >= 16) switch
    {
        (true, true) => (2, 3),
        (true, false) => (2, 0),
        (false, true) => (3, 1),
        (false, false) => (3, 2),
    })];

    private BlockFace[] m_faces = new BlockFace[1024];

    internal int Count { get; private set; }

    internal void Clear() => Count = 0;

    internal void Add(in BlockFace face)
    {
        if (Count == m_faces.Length)
            Array.Resize(ref m_faces, Count * 2);
        m_faces[Count++] = face;
    }

    /// <param name="overlap">By how much each rectangle grows in its own plane.</param>
    /// <param name="shade">How much darker shaded corners are, 0..1.</param>
    internal void Write(Span<Vector3> vertices, Span<Vector3> normals, Span<Colour32> colours, Span<int> indices, float voxelSize, float overlap, float shade)
    {
        var corners = Vector128.Create(CornerShades.k_low, CornerShades.k_highV, CornerShades.k_highU, CornerShades.k_high);
        var light = new Vector4(1 - shade, 1 - shade, 1 - shade, 1);
        (Colour32 last, uint dark) = (default, default);
        Side[] sides = s_sides;
        (int, int)[] splits = s_splits;
        ReadOnlySpan<BlockFace> faces = m_faces.AsSpan(0, Count);
        for (int i = 0; i < faces.Length; i++)
        {
            ref readonly BlockFace face = ref faces[i];
            ref readonly Side side = ref sides[face.Side];
            Span<Vector3> to = vertices.Slice(i * 4, 4);
            Vector3 corner = face.Corner * voxelSize, u = side.U * (face.Width * voxelSize), v = side.V * (face.Height * voxelSize);
            to[0] = corner;
            to[1] = corner + v;
            to[2] = corner + u;
            to[3] = corner + u + v;
            if (overlap > 0)
                Grow(to, side.U * overlap, side.V * overlap);
            to = normals.Slice(i * 4, 4);
            to[0] = to[1] = to[2] = to[3] = side.Normal;

            if (face.Shaded != 0 && face.Colour != last)
                (last, dark) = (face.Colour, (face.Colour.ToVector() * light).ToColour32().Packed);
            Vector128<uint> isLight = Vector128.Equals(Vector128.Create((int)face.Shaded) & corners, Vector128<int>.Zero).AsUInt32();
            Vector128.ConditionalSelect(isLight, Vector128.Create(face.Colour.Packed), Vector128.Create(dark))
                .CopyTo(MemoryMarshal.Cast<Colour32, uint>(colours.Slice(i * 4, 4)));

            (int a, int b) = splits[face.Side / 3 * 16 + face.Shaded];
            Span<int> index = indices.Slice(i * 6, 6);
            index[0] = index[5] = i * 4 + a;
            index[1] = i * 4 + b;
            index[2] = index[3] = i * 4 + 3 - a;
            index[4] = i * 4 + 3 - b;
        }
    }

    private static void Grow(Span<Vector3> vertices, Vector3 u, Vector3 v)
    {
        vertices[0] += -u - v;
        vertices[1] += v - u;
        vertices[2] += u - v;
        vertices[3] += u + v;
    }

    /// <summary>Whether a rectangle is split along its other diagonal, so that the shading of the corners blends without a visible fold.</summary>
    private static bool SplitsAcross(int shaded)
    {
        int across = BitOperations.PopCount((uint)shaded & (CornerShades.k_highU | CornerShades.k_highV));
        int along = BitOperations.PopCount((uint)shaded & (CornerShades.k_low | CornerShades.k_high));
        return across > along ? across + along > 2 : across + along == 1;
    }

    private static Side MakeSide(int side)
    {
        return new Side(Unit(side + 1), Unit(side + 2), side >= 3 ? Unit(side) : -Unit(side));

        static Vector3 Unit(int axis) => (axis % 3) switch { 0 => Vector3.UnitX, 1 => Vector3.UnitY, _ => Vector3.UnitZ };
    }
}
