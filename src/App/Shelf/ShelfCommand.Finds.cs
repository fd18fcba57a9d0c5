/*
 * Draws the pictures named in s_finds into one sheet, finds.png, reading their files from the
 * shelf's folder.
 */
using Cloud.Shelves;
using Platform.Graphics;
using SkiaSharp;

namespace App;

internal sealed partial class ShelfCommand
{
    /// <summary>What there is to find, by title.</summary>
    private static readonly string[] s_finds = ["She guards the sweets", "Sunset behind the hills", "Singing in the bath", "Free hugs", "Bubbles", "A red biplane"];

    /// <summary>Shows all finds side by side, as they lie on the shelf.</summary>
    private void ShowFinds(ShelfPicture[] pictures)
    {
        const int columns = 3, cellWidth = 168, cellHeight = 98, gap = 10;
        // No gap follows the last column or row: 3 * 178 - 10 = 524 by 2 * 108 - 10 = 206. The two
        // rows are fixed, so more than six titles wouldn't fit.
        using var all = new SKBitmap(new SKImageInfo(columns * (cellWidth + gap) - gap, 2 * (cellHeight + gap) - gap, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(all);
        canvas.Clear(SKColor.Parse("#43386B"));
        for (int i = 0; i < s_finds.Length; i++)
        {
            // GIFs are passed over in favour of another picture with that title; without one,
            // First throws.
            string file = pictures.First(picture => picture.Title == s_finds[i] && !picture.File.EndsWith(".gif", StringComparison.Ordinal)).File;
            using SKImage picture = SKImage.FromEncodedData(Path.Combine(m_folder, file));
            var cell = SKRect.Create(i % columns * (cellWidth + gap), i / columns * (cellHeight + gap), cellWidth, cellHeight);
            // Takes the largest centred part with the cell's shape, so nothing is stretched: of
            // 640 by 480 about 640 by 373.
            canvas.DrawImage(picture, SKRect.Create(picture.Width, picture.Height).AspectFit(cell.Size), cell, new SKSamplingOptions(SKCubicResampler.Mitchell));
        }
        canvas.Flush();
        PictureFile.SavePng(Path.Combine(m_folder, "finds.png"), all.Width, all.Height, all.Bytes);
    }
}
