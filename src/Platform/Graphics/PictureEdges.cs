namespace Platform.Graphics;

/// <summary>What its alpha makes of a picture.</summary>
public enum PictureEdge
{
    Straight,

    /// <summary>There are holes, whose rims may be smooth.</summary>
    CutOut,

    /// <summary>Parts are half clear, as glass and soft shadows are.</summary>
    Soft,
}

public static class PictureEdges
{
    /// <summary>Part of all points from which on half clear areas count. They may be small.</summary>
    private const float k_leastArea = 0.001f;

    /// <summary>Alpha below which a point is a hole.</summary>
    public const float k_holesBelow = 0.5f;

    /// <summary>Lets a material show what is clear of its picture.</summary>
    public static void Open(this Material material, PictureEdge edge)
    {
        bool isCut = edge == PictureEdge.CutOut && material.Shading is Shading.Lit or Shading.Unlit;
        material.AlphaCutoff = isCut ? k_holesBelow : 0;
        material.IsTransparent |= edge != PictureEdge.Straight && !isCut;
    }

    /// <param name="mostOnRims">Part of all points that may be half clear though there are only rims.</param>
    public static PictureEdge Find(Texture picture, float mostOnRims = 0.1f)
    {
        (byte[] pixels, int width, int height) = (picture.Pixels, picture.Width, picture.Height);
        // Smooth rims of larger pictures are wider.
        int reach = 2 + Math.Max(width, height) / 512, clear = 0, half = 0, inside = 0;
        for (int y = 0, i = 3; y < height; y++)
            for (int x = 0; x < width; x++, i += 4)
            {
                if (pixels[i] >= 250)
                    continue;
                clear++;
                if (!IsHalf(x, y))
                    continue;
                half++;
                if (IsHalf(x - reach, y) && IsHalf(x + reach, y) && IsHalf(x, y - reach) && IsHalf(x, y + reach))
                    inside++;
            }
        float points = (float)width * height;
        return clear == 0 ? PictureEdge.Straight : half > points * mostOnRims || inside > points * k_leastArea ? PictureEdge.Soft : PictureEdge.CutOut;

        bool IsHalf(int x, int y) => (uint)x < width && (uint)y < height && pixels[(y * width + x) * 4 + 3] is > 16 and < 240;
    }
}
