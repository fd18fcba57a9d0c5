/*
 * Gathers pictures by their path and lays them out in rows of three on one PNG, each below its
 * caption. Add only notes what to draw; Save opens the files, so they must still be there by then.
 */
using SkiaSharp;

namespace App;

/// <summary>Many pictures on one, each with its name. Small things keep their true size, large ones shrink to fit.</summary>
internal sealed class ContactSheet
{
    private const int k_columns = 3, k_width = 960, k_height = 540, k_caption = 40;

    /// <summary>
    /// Zoom is the share of width and height that is shown, from 0.5 to 1. A part of 0.2 becomes
    /// 0.5, so no more than the outer half of each measure is cut away.
    /// </summary>
    private readonly List<(string File, string Name, float Zoom)> m_pictures = [];

    /// <summary>
    /// Without pictures the sheet in Save would measure 0 by 0, so this is worth asking first.
    /// </summary>
    internal bool IsEmpty => m_pictures.Count == 0;

    /// <param name="part">How much of the picture's width or height the thing in its middle takes.</param>
    internal void Add(string file, string name, float part) => m_pictures.Add((file, name, Math.Clamp(part, 0.5f, 1)));

    internal void Save(string path)
    {
        // Rounds up: 4 pictures give (4 + 2) / 3 = 2 rows. With fewer than three pictures the
        // sheet is only as wide as they need.
        int rows = (m_pictures.Count + k_columns - 1) / k_columns;
        using var sheet = new SKBitmap(Math.Min(m_pictures.Count, k_columns) * k_width, rows * (k_height + k_caption));
        using var canvas = new SKCanvas(sheet);
        using var typeface = SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "fonts", "Inter_500Medium.ttf"));
        using var font = new SKFont(typeface, k_caption * 0.6f);
        using var ink = new SKPaint { Color = SKColors.Black, IsAntialias = true };
        canvas.Clear(SKColors.White);
        for (int i = 0; i < m_pictures.Count; i++)
        {
            // Both divisions are of whole numbers: picture 4 stands in column 1 and row 1, at x =
            // 960 and y = 580.
            float x = i % k_columns * k_width, y = i / k_columns * (k_height + k_caption);
            canvas.DrawText(m_pictures[i].Name, x + 10, y + k_caption * 0.7f, SKTextAlign.Left, font, ink);
            using SKImage picture = SKImage.FromEncodedData(m_pictures[i].File);
            float width = picture.Width * m_pictures[i].Zoom, height = picture.Height * m_pictures[i].Zoom;
            SKRect middle = SKRect.Create((picture.Width - width) / 2, (picture.Height - height) / 2, width, height);
            // Fills the whole cell whatever the shape of the cut, so only pictures of 16 to 9 keep
            // their proportions. From 1920 by 1080, a zoom of 0.5 cuts out 960 by 540, which is
            // drawn point for point.
            canvas.DrawImage(picture, middle, SKRect.Create(x, y + k_caption, k_width, k_height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        }
        using SKData data = sheet.Encode(SKEncodedImageFormat.Png, 100);
        using FileStream file = File.Create(path);
        data.SaveTo(file);
    }
}
