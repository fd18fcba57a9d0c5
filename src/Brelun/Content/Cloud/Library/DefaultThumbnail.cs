using System.Runtime.InteropServices;

namespace Brelun.Sketchfab;

/// <summary>Stands for a model whose own picture has not arrived: a plain block.</summary>
internal sealed class DefaultThumbnail
{
    private const int k_side = 128;
    private const float k_edge = 44;

    internal static readonly Colour s_ground = Colour.Hex("#3A3470");

    private static readonly Colour s_top = Colour.Hex("#A8A2E8"), s_left = Colour.Hex("#7C75C9"), s_right = Colour.Hex("#5F58AB");

    /// <summary>Ways from the middle of the picture along the block's edges.</summary>
    private static readonly Vector2 s_toRight = new(0.866f * k_edge, -0.5f * k_edge), s_toLeft = new(-0.866f * k_edge, -0.5f * k_edge), s_down = new(0, k_edge);

    public Texture Picture { get; } = Draw();

    private static Texture Draw()
    {
        byte[] pixels = new byte[k_side * k_side * 4];
        for (int i = 0; i < k_side * k_side; i++)
        {
            Vector2 place = new Vector2(i % k_side, i / k_side) - new Vector2(k_side / 2);
            Colour colour = Colour.Lerp(s_ground, s_top, Covers(place, s_toRight, s_toLeft));
            colour = Colour.Lerp(colour, s_left, Covers(place, s_toLeft, s_down));
            colour = Colour.Lerp(colour, s_right, Covers(place, s_toRight, s_down));
            MemoryMarshal.Cast<byte, Colour32>(pixels.AsSpan())[i] = colour.ToBytes();
        }
        return new Texture(k_side, k_side, pixels);
    }

    /// <summary>How much of a point lies on the side between two edges, soft within a pixel.</summary>
    private static float Covers(Vector2 place, Vector2 a, Vector2 b)
    {
        float area = a.X * b.Y - a.Y * b.X, alongA = (place.X * b.Y - place.Y * b.X) / area, alongB = (a.X * place.Y - a.Y * place.X) / area;
        float inside = MathF.Min(MathF.Min(alongA, 1 - alongA), MathF.Min(alongB, 1 - alongB));
        return Scalar.Clamp01(inside * k_edge + 0.5f);
    }
}
