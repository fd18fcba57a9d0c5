using System.Runtime.Intrinsics;

namespace Brelun.VoxelEngine;

/// <summary>Colour arithmetic of voxels: bytes in, 0..1 for computing, bytes out, halves to even.</summary>
internal static class ColourMath
{
    // Adding this leaves a float's whole part, rounded halves to even, in its lowest bits.
    internal const float k_toWhole = 1.5f * (1 << 23);

    internal static Vector4 ToVector(this Colour32 c)
    {
        Vector128<ushort> wide = Vector128.WidenLower(Vector128.CreateScalar(c.Packed).AsByte());
        return (Vector128.ConvertToSingle(Vector128.WidenLower(wide).AsInt32()) * (1 / 255f)).AsVector4();
    }

    internal static Colour32 ToColour32(this Vector4 v)
    {
        v = Vector4.Clamp(v, Vector4.Zero, Vector4.One) * 255 + new Vector4(k_toWhole);
        Vector128<uint> whole = v.AsVector128().AsUInt32() & Vector128.Create(0xFFu);
        Vector128<ushort> narrow = Vector128.Narrow(whole, whole);
        return Colour32.Unpack(Vector128.Narrow(narrow, narrow).AsUInt32().ToScalar());
    }

    internal static Vector4 Blend(Vector4 a, Vector4 b, float t) => a + (b - a) * Math.Clamp(t, 0, 1);
}
