/*
 * Draws a picture that holds nothing but alpha and checks which edge PictureEdges.Find reads from
 * it.
 */
using Platform.Graphics;

namespace Platform.Tests.Graphics;

public sealed class PictureEdgeTests
{
    /// <summary>A disc on clear ground, solid but for its rim, and a small one beside it.</summary>
    [Theory]
    [InlineData(PictureEdge.CutOut, 2, 1)]
    [InlineData(PictureEdge.Soft, 2, 0.4f)]
    [InlineData(PictureEdge.Soft, 60, 1)]
    public void Half_clear_parts_count_however_small_and_smooth_rims_dont(PictureEdge expected, float rim, float alphaOfSmall)
    {
        const int side = 400;
        byte[] pixels = new byte[side * side * 4];
        for (int i = 0; i < side * side; i++)
        {
            (float x, float y) = (i % side, i / side);
            // Each value is 0 on its circle and grows inward. With a rim of 2 the large disc is
            // solid from radius 98 inward, with 60 from radius 40, while the small one has a
            // radius of 12.
            float large = (100 - MathF.Sqrt((x - 150) * (x - 150) + (y - 200) * (y - 200))) / rim, small = 12 - MathF.Sqrt((x - 350) * (x - 350) + (y - 200) * (y - 200));
            pixels[i * 4 + 3] = (byte)(255 * MathF.Max(Math.Clamp(large, 0, 1), Math.Clamp(small, 0, 1) * alphaOfSmall));
        }
        Assert.Equal(expected, PictureEdges.Find(new Texture(side, side, pixels)));
    }
}
