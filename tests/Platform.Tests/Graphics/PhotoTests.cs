/*
 * Checks how still and moving pictures are read from files that the tests make themselves.
 * GifSketch builds the GIFs from small numbers, and a picture's first byte halved gives its number
 * back, so a test can tell which picture it got. MakePhoto builds a JPEG with coloured corners and
 * a note on how the camera was held. Broken, huge or endless files must give null and not an
 * exception.
 */
using Platform.Graphics;
using SkiaSharp;

namespace Platform.Tests.Graphics;

public sealed class PhotoTests
{
    private static byte[] PixelsOf(MovingPicture picture, int index)
    {
        byte[] pixels = new byte[4 * picture.Width * picture.Height];
        picture.Draw(index, pixels);
        return pixels;
    }

    /// <summary>The pictures' top left points after each other, and how long each shows.</summary>
    private static string Show(MovingPicture picture)
    {
        var seen = new List<string>();
        // Looks at the middle of each hundredth of a second, the unit of a GIF's delays, so that
        // rounding at the borders can't shift a count.
        for (double time = 0.005; time < picture.Duration; time += 0.01)
        {
            byte[] pixels = PixelsOf(picture, picture.IndexAt(time));
            seen.Add($"{(pixels[3] == 0 ? "-" : pixels[0] / 2)}/{(pixels[^1] == 0 ? "-" : pixels[^4] / 2)}");
        }
        // Equal looks are added up even if they are apart, so "10/10x5" means 10 in both corners
        // for 0.05 s in all.
        return string.Join(' ', seen.CountBy(look => look).Select(pair => $"{pair.Key}x{pair.Value}"));
    }

    [Fact]
    public void Pictures_of_a_gif_lie_over_what_the_earlier_ones_left()
    {
        (int, int, int, int) corner = (0, 0, 2, 2);
        byte[] file = new GifSketch(4, 4)
            .Add(10, 5)
            .Add(20, 6, GifSketch.Then.Vanishes, corner)
            .Add(30, 7, GifSketch.Then.Vanishes, corner)
            .Add(40, 0, GifSketch.Then.IsCleared, corner)
            .Add(50, 8, GifSketch.Then.Stays, (2, 2, 2, 2))
            .ToFile();
        // 20 and 30 vanish and leave the 10 below them for the next picture. 40 has a delay of 0
        // and is shown for 10 hundredths; its corner is then cleared, so 50 appears beside a
        // transparent one.
        Assert.Equal("10/10x5 20/10x6 30/10x7 40/10x10 -/50x8", Show(MovingPicture.Load(file)!));
    }

    [Fact]
    public void A_long_gif_keeps_all_pictures_and_takes_no_more_than_a_short_one()
    {
        var sketch = new GifSketch(500, 500);
        for (byte i = 0; i < 100; i++)
            sketch.Add(i, 3);
        byte[] file = sketch.ToFile();
        using MovingPicture picture = MovingPicture.Load(file)!;
        Assert.Equal((100, 3f), (picture.Count, MathF.Round(picture.Duration, 4)));
        // One picture takes 500 * 500 * 4, a million bytes. At most about six fit into this limit,
        // so the hundred can't all be held unpacked.
        Assert.InRange(picture.MemoryUse - file.Length, 1, 6 << 20);
        // The order jumps ahead and back, so a picture must come out right whichever was drawn
        // before it.
        Assert.Equal([0, 1, 98, 99, 0, 50], ((int[])[0, 1, 98, 99, 0, 50]).Select(i => PixelsOf(picture, i)[0] / 2));

        // Where only some fit, they keep their pace and size.
        using MovingPicture some = MovingPicture.Load(file, mostBytes: 4 << 20)!;
        // 4 << 20 bytes have room for four pictures of a million each. Every 25th is kept and
        // shown for 0.75 s, so the time 0.8 falls into the second. With room for only one there is
        // no moving picture, hence the null below.
        Assert.Equal((4, 500, 3f), (some.Count, some.Width, MathF.Round(some.Duration, 4)));
        Assert.Equal([0, 25, 50, 75], Enumerable.Range(0, 4).Select(i => PixelsOf(some, i)[0] / 2));
        Assert.Equal(1, some.IndexAt(0.8));
        Assert.Null(MovingPicture.Load(file, mostBytes: 1 << 20));
    }

    /// <summary>The codec would look at each picture's forerunners for half a minute.</summary>
    [Fact]
    public void A_gif_of_countless_pictures_stands_still()
    {
        Assert.Equal(1000, MovingPicture.Load(Vanishing(1000))!.Count);
        byte[] countless = Vanishing(40_000);
        Assert.Null(MovingPicture.Load(countless));
        // As a still photo the same file can be read, since that needs one picture only.
        Assert.Equal(4, PictureFile.LoadPhoto(countless, 64)!.Width);

        static byte[] Vanishing(int count)
        {
            var sketch = new GifSketch(4, 4);
            for (int i = 0; i < count; i++)
                sketch.Add((byte)(i % 100), 2, GifSketch.Then.Vanishes, (0, 0, 1, 1));
            return sketch.ToFile();
        }
    }

    [Fact]
    public void Damaged_and_boundless_files_are_no_pictures()
    {
        byte[] png = PictureFile.ToPng(40, 20, new byte[3200]);
        // A PNG keeps its width in bytes 16 to 19 and its height in 20 to 23, highest first. 0x75
        // in the third of each makes 40 by 20 into 29992 by 29972.
        byte[] huge = [.. png];
        (huge[18], huge[22]) = (0x75, 0x75);
        byte[] gif = new GifSketch(4, 4).Add(1).Add(2).ToFile();
        // A GIF has its width and height in bytes 6 to 9, lowest first, so these two make both
        // sides 65284.
        byte[] wide = [.. gif];
        (wide[7], wide[9]) = (0xFF, 0xFF);
        Assert.All((byte[][])[[], [1, 2, 3], png[..40], huge], file => Assert.Null(PictureFile.LoadPhoto(file, 4096)));
        Assert.All((byte[][])[[], png[..10], gif[..420], wide], file => Assert.Null(MovingPicture.Load(file)));
        // This cut damages only the second picture, and the whole first one is kept.
        Assert.Equal(1, MovingPicture.Load(gif[..^20])!.Count);
    }

    /// <summary>Where the first corner of the file, which is red, and the next one, which is green, are seen.</summary>
    [Theory]
    [InlineData(1, "top left", "top right")]
    [InlineData(2, "top right", "top left")]
    [InlineData(3, "bottom right", "bottom left")]
    [InlineData(4, "bottom left", "bottom right")]
    [InlineData(5, "top left", "bottom left")]
    [InlineData(6, "top right", "bottom right")]
    [InlineData(7, "bottom right", "top right")]
    [InlineData(8, "bottom left", "top left")]
    public void Photos_stand_upright_however_the_camera_was_held(byte orientation, string red, string green)
    {
        Texture picture = PictureFile.LoadPhoto(MakePhoto(orientation), 4096)!;
        // Orientations from 5 on turn the picture by a quarter, which swaps its sides.
        Assert.Equal(orientation < 5 ? (40, 20) : (20, 40), (picture.Width, picture.Height));
        Assert.Equal((red, green), (CornerWith(0), CornerWith(1)));

        // Looks two points in from each corner, well inside the coloured patches. Single throws
        // unless exactly one corner has the colour, so a smeared or doubled patch fails too.
        string CornerWith(int channel) => ((string[])["top left", "top right", "bottom left", "bottom right"]).Single(corner =>
        {
            int x = corner.EndsWith("left") ? 2 : picture.Width - 3, y = corner.StartsWith("top") ? 2 : picture.Height - 3;
            return picture.Pixels[(y * picture.Width + x) * 4 + channel] > 128;
        });
    }

    /// <summary>As phones write them: the numbers mean other colours than a screen's.</summary>
    [Fact]
    public void Photos_have_the_colours_that_they_name_and_textures_their_numbers()
    {
        SKColorSpace colours = SKColorSpace.CreateRgb(SKColorSpaceTransferFn.Srgb, SKColorSpaceXyz.DisplayP3);
        using var bitmap = new SKBitmap(new SKImageInfo(8, 8, SKColorType.Rgba8888, SKAlphaType.Opaque, colours));
        // Sets the opacity of every point to 255; the loop then writes only the three colour bytes
        // of each four.
        bitmap.GetPixelSpan().Fill(255);
        for (int i = 0; i < 64; i++)
            ((byte[])[200, 100, 60]).CopyTo(bitmap.GetPixelSpan()[(i * 4)..]);
        byte[] file = bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        // LoadPhoto converts from the wide colour space to the screen's, while Load hands on the
        // stored numbers.
        Assert.Equal([215, 93, 47], PictureFile.LoadPhoto(file, 4096)!.Pixels[..3]);
        Assert.Equal([200, 100, 60], PictureFile.Load(file)!.Pixels[..3]);
    }

    [Fact]
    public void Large_pictures_are_made_smaller()
    {
        Texture photo = PictureFile.LoadPhoto(MakePhoto(1), 20)!, drawing = PictureFile.LoadPhoto(PictureFile.ToPng(300, 100, new byte[120000]), 150)!;
        // The limit holds for the longer side and the shape is kept: 40 by 20 becomes 20 by 10,
        // and 300 by 100 becomes 150 by 50.
        Assert.Equal((20, 10, 150, 50), (photo.Width, photo.Height, drawing.Width, drawing.Height));
    }

    private static byte[] MakePhoto(byte orientation)
    {
        using var bitmap = new SKBitmap(40, 20);
        bitmap.Erase(SKColors.Blue);
        bitmap.Erase(SKColors.Red, new SKRectI(0, 0, 16, 16));
        bitmap.Erase(SKColors.Lime, new SKRectI(24, 0, 40, 16));
        using SKData jpeg = bitmap.Encode(SKEncodedImageFormat.Jpeg, 95);
        // An Exif block with a single entry, the orientation, its numbers written highest byte
        // first.
        byte[] note = [.. "Exif\0\0MM\0*\0\0\0\u0008\0\u0001\u0001\u0012\0\u0003\0\0\0\u0001\0"u8, orientation, 0, 0, 0, 0, 0, 0];
        // The block goes right behind the two bytes that open a JPEG, and the encoder's own two
        // are skipped. The length counts its own two bytes as well: 32 + 2 = 34.
        return [0xFF, 0xD8, 0xFF, 0xE1, 0, (byte)(note.Length + 2), .. note, .. jpeg.ToArray().Skip(2)];
    }
}
