/*
 * Packs a vertex into 32 bytes and tells OpenGL how to read them. Describe repeats the field
 * layout as byte offsets, so both must change together.
 */
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>A vertex as the graphics device reads it: 32 bytes.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct GpuVertex
{
    internal Vector3 Position;
    internal short NormalX, NormalY, NormalZ, Unused;
    internal Vector2 TexturePoint;
    internal Colour32 Colour;

    internal GpuVertex(Vector3 position, Vector3 normal, Vector2 texturePoint, Colour32 colour)
    {
        // Normals may come in any length, and none at all from triangles without area.
        float length = normal.Length();
        // Scales to the range of a short: (0, 0, 2) has length 2, so Z becomes 2 * 16383.5 =
        // 32767, read back as 1. A zero or non-finite length gives straight up.
        normal = length > 0 && float.IsFinite(length) ? normal * (32767 / length) : new Vector3(0, 32767, 0);
        Position = position;
        (NormalX, NormalY, NormalZ) = ((short)normal.X, (short)normal.Y, (short)normal.Z);
        TexturePoint = texturePoint;
        Colour = colour;
    }

    /// <summary>
    /// Bind the vertex array and its buffer first: the pointer calls record into the one and refer
    /// to the other.
    /// </summary>
    internal static unsafe void Describe(GL gl)
    {
        uint size = (uint)sizeof(GpuVertex);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, size, (void*)0);
        gl.VertexAttribPointer(1, 4, VertexAttribPointerType.Short, true, size, (void*)12);
        gl.VertexAttribPointer(2, 2, VertexAttribPointerType.Float, false, size, (void*)20);
        gl.VertexAttribPointer(3, 4, VertexAttribPointerType.UnsignedByte, true, size, (void*)28);
        for (uint i = 0; i < 4; i++)
            gl.EnableVertexAttribArray(i);
    }
}
