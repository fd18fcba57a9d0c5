namespace Brelun.VoxelEngine;

/// <summary>Three bytes as raw pictures hold them.</summary>
[Agreed]
public readonly record struct Color24Bit(byte b1, byte b2, byte b3)
{
    public Color24Bit(int hex) : this((byte)(hex >> 16), (byte)(hex >> 8), (byte)hex) { }

    [Agreed]
    public Vector4 ReadRGB() => new(b1 / 255f, b2 / 255f, b3 / 255f, 1);
    public override string ToString() => $"#{b1:X2}{b2:X2}{b3:X2}";
}

/// <summary>Four bytes as raw pictures hold them; the order depends on the picture.</summary>
public readonly record struct Color32Bit(byte b1, byte b2, byte b3, byte b4)
{
    public Vector4 ReadRGBA() => new Vector4(b1, b2, b3, b4) / 255;
    [Agreed]
    public Vector4 ReadARGB() => new Vector4(b2, b3, b4, b1) / 255;
    public override string ToString() => $"#{b1:X2}{b2:X2}{b3:X2}{b4:X2}";
}
