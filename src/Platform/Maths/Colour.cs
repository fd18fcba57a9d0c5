using System.Globalization;

namespace Platform.Maths;

/// <summary>A colour as people write it: sRGB components 0..1, alpha not multiplied in.</summary>
public readonly record struct Colour(float R, float G, float B, float A = 1)
{
    public static readonly Colour White = new(1, 1, 1);
    public static readonly Colour Black = new(0, 0, 0);
    public static readonly Colour Clear = new(0, 0, 0, 0);

    public static Colour FromBytes(byte r, byte g, byte b, byte a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    /// <summary>Makes a colour of amounts of light, as files of other programs hold them.</summary>
    public static Colour FromLight(Vector4 light) => new(FromLight(light.X), FromLight(light.Y), FromLight(light.Z), light.W);

    /// <summary>The amounts of light that it stands for.</summary>
    public Vector4 ToLight() => new(ToLight(R), ToLight(G), ToLight(B), A);

    public static float ToLight(float x) => x <= 0.04045f ? x / 12.92f : MathF.Pow((x + 0.055f) / 1.055f, 2.4f);

    private static float FromLight(float x) => x <= 0.0031308f ? x * 12.92f : 1.055f * MathF.Pow(x, 1 / 2.4f) - 0.055f;

    /// <summary>Reads a colour: "#RRGGBB" or "#RRGGBBAA", with or without "#".</summary>
    public static bool TryParseHex(ReadOnlySpan<char> text, out Colour colour)
    {
        colour = default;
        text = text.TrimStart('#');
        if (text.Length is not (6 or 8) || !uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint value))
            return false;
        if (text.Length == 6)
            value = value << 8 | 0xFF;
        colour = FromBytes((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
        return true;
    }

    public static Colour Hex(string text) =>
        TryParseHex(text, out Colour colour) ? colour : throw new FormatException($"Not a colour: {text}");

    public Colour WithAlpha(float alpha) => this with { A = alpha };

    public static Colour Lerp(Colour a, Colour b, float fraction)
    {
        float f = Scalar.Clamp01(fraction);
        return new Colour(a.R + (b.R - a.R) * f, a.G + (b.G - a.G) * f, a.B + (b.B - a.B) * f, a.A + (b.A - a.A) * f);
    }

    public static Colour operator *(Colour c, float f) => new(c.R * f, c.G * f, c.B * f, c.A);

    public Vector4 ToVector() => new(R, G, B, A);

    public Colour32 ToBytes() => new(Byte(R), Byte(G), Byte(B), Byte(A));

    private static byte Byte(float x) => (byte)(Scalar.Clamp01(x) * 255 + 0.5f);

    /// <summary>Makes a colour of hue, saturation and value, each 0..1.</summary>
    public static Colour FromHsv(float h, float s, float v, float a = 1)
    {
        h = Scalar.Repeat(h, 1) * 6;
        int sector = (int)h;
        float f = h - sector, p = v * (1 - s), q = v * (1 - s * f), t = v * (1 - s * (1 - f));
        return sector switch
        {
            0 => new Colour(v, t, p, a),
            1 => new Colour(q, v, p, a),
            2 => new Colour(p, v, t, a),
            3 => new Colour(p, q, v, a),
            4 => new Colour(t, p, v, a),
            _ => new Colour(v, p, q, a),
        };
    }

    public (float H, float S, float V) ToHsv()
    {
        float max = MathF.Max(R, MathF.Max(G, B)), delta = max - MathF.Min(R, MathF.Min(G, B));
        if (delta <= 0)
            return (0, 0, max);
        float h = max == R ? (G - B) / delta : max == G ? 2 + (B - R) / delta : 4 + (R - G) / delta;
        return (Scalar.Repeat(h / 6, 1), delta / max, max);
    }
}

/// <summary>A colour of four bytes, as meshes and textures hold it. One number, so that two are compared at once.</summary>
public readonly record struct Colour32
{
    public static readonly Colour32 White = new(255, 255, 255);

    public Colour32(byte r, byte g, byte b, byte a = 255) => Packed = r | (uint)g << 8 | (uint)b << 16 | (uint)a << 24;

    public byte R => (byte)Packed;
    public byte G => (byte)(Packed >> 8);
    public byte B => (byte)(Packed >> 16);

    public byte A
    {
        get => (byte)(Packed >> 24);
        init => Packed = Packed & 0xFFFFFF | (uint)value << 24;
    }

    /// <summary>The four bytes as they lie in memory.</summary>
    public uint Packed { get; private init; }

    public static Colour32 Unpack(uint packed) => new() { Packed = packed };

    public override string ToString() => $"#{R:X2}{G:X2}{B:X2}{A:X2}";
}
