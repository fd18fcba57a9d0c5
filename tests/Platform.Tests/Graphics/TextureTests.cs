/*
 * Checks the smaller levels that MipMaps.AddTo makes, what a Texture can still show once its large
 * levels are let go, and where points outside a picture land. The tests share no state.
 */
using System.Numerics;
using Platform.Graphics;
using Platform.Jobs;

namespace Platform.Tests.Graphics;

public sealed class TextureTests
{
    [Fact]
    public void Smaller_levels_show_the_mean_and_take_no_colour_from_clear_points()
    {
        byte[] red = [200, 0, 0, 255], clear = [0, 250, 250, 0], grey = [100, 100, 100, 255];
        var texture = new Texture(5, 2, [.. red, .. clear, .. grey, .. grey, .. red, .. red, .. clear, .. grey, .. red, .. red]);

        MipMaps.AddTo(texture);

        Assert.Equal([8, 4], texture.SmallerLevels.Select(level => level.Length));
        // The fifth column falls away. The left block is red and clear by halves: colour is
        // weighted by alpha and stays 200, alpha is 510 / 4, rounded to 128. The right one has
        // three greys and a red: (300 + 200) / 4 = 125 and 300 / 4 = 75.
        Assert.Equal([200, 0, 0, 128, 125, 75, 75, 255], texture.SmallerLevels[0]);
        // Else filters would draw a rim of what is hidden there.
        Assert.Equal([200, 0, 0, 0], texture.Pixels[4..8]);
    }

    [Fact]
    public void Colours_can_still_be_looked_up_when_large_levels_are_with_the_graphics_device_only()
    {
        byte[] pixels = new byte[2048 * 1024 * 4];
        pixels.AsSpan(0, pixels.Length / 2).Fill(100);
        pixels.AsSpan(pixels.Length / 2).Fill(200);
        var texture = new Texture(2048, 1024, pixels);
        MipMaps.AddTo(texture);
        var memory = new FileMemory(megabytes: 100);
        long free = memory.Left;
        // Letting go gives back one of these three parts, so two stay counted until Destroy.
        texture.Memory = memory.Count(3 * pixels.Length);

        Assert.Equal(pixels.Length, texture.LetGoOfLargeLevels());
        Assert.Equal(0, texture.LetGoOfLargeLevels());
        Assert.Equal(free - 2 * pixels.Length, memory.Left);

        Assert.Equal((1024, 512), (texture.Finest.Width, texture.Finest.Height));
        foreach (Texture whole in (Texture[])[texture.Finest, texture])
            Assert.Equal([100, 200], [whole.Pixels[0], whole.Pixels[^1]]);
        texture.Destroy();
        Assert.Equal(free, memory.Left);
    }

    [Theory]
    [InlineData(TextureEdge.Stretched, 1, 0)]
    [InlineData(TextureEdge.Repeated, 0.25f, 0.75f)]
    [InlineData(TextureEdge.Mirrored, 0.75f, 0.25f)]
    public void Points_outside_a_picture_show_what_its_edges_say(TextureEdge edge, float right, float left)
    {
        var texture = new Texture(1, 1, new byte[4]) { EdgeX = edge, EdgeY = edge };

        // 1.25 is cut to 1, wrapped to 0.25 or folded back to 0.75. -0.25 becomes 0, 0.75 or 0.25.
        Assert.Equal(new Vector2(right, left), texture.PlaceOf(new Vector2(1.25f, -0.25f)));
    }
}
