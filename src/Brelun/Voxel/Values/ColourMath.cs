namespace Brelun.VoxelEngine;

/// <summary>Colour arithmetic of voxels: bytes in, 0..1 for computing, bytes out, halves to even.</summary>
internal static class ColourMath
{
    internal static Vector4 ToVector(this Colour32 c) => new Vector4(c.R, c.G, c.B, c.A) * (1 / 255f);

    internal static Colour32 ToColour32(this Vector4 v)
    {
        v = Vector4.Clamp(v, Vector4.Zero, Vector4.One) * 255;
        return new Colour32((byte)MathF.Round(v.X), (byte)MathF.Round(v.Y), (byte)MathF.Round(v.Z), (byte)MathF.Round(v.W));
    }

    internal static Vector4 Blend(Vector4 a, Vector4 b, float t) => a + (b - a) * Math.Clamp(t, 0, 1);

    /// <summary>Multiplies brightness and saturation, turns the hue by a part of the circle, and makes it opaque.</summary>
    internal static Vector4 Adjust(Vector4 colour, float brightness, float saturation, float hue)
    {
        (float h, float s, float v) = new Colour(colour.X, colour.Y, colour.Z).ToHsv();
        return Colour.FromHsv(Scalar.Repeat(h + hue, 1), s * saturation, v * brightness).ToVector();
    }
}
