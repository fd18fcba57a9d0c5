/*
 * Paints pictures and single moments of films on a field of 640 by 480 units, whatever size the
 * result has. Paint makes a bitmap, scales its canvas so that the field fills it, and runs the
 * painter it is given, such as one from the table All. The painters pick colours by their place in
 * a shared palette and leave outlines to the helpers at the end. No state passes between calls and
 * random pictures start from fixed seeds, so the same moment gives the same picture, also on
 * several threads.
 */
using SkiaSharp;

namespace App;

/// <summary>Pictures that are painted, not photographed.</summary>
internal static class Paintings
{
    internal const int k_width = 640;
    internal const int k_height = 480;

    /// <summary>
    /// Painters choose by index, so a colour that moves to another place changes their pictures.
    /// </summary>
    private static readonly SKColor[] s_palette =
        [SKColor.Parse("#2E2A4F"), SKColor.Parse("#575098"), SKColor.Parse("#EF7F9A"), SKColor.Parse("#F4B848"), SKColor.Parse("#8FE3FF"),
            SKColor.Parse("#6DB36F"), SKColor.Parse("#F7EBD6"), SKColor.Parse("#D0714C")];

    /// <summary>Each paints one moment of a round, from 0 to 1; a picture is the first.</summary>
    internal static readonly (string Title, string Words, string[] Communities, Action<SKCanvas, float> Paint)[] All =
    [
        ("Sunset behind the hills", "sun evening hills landscape red", ["art", "pics"], PaintHills),
        ("Ripples", "rings circles water hypnotic", ["art", "woahdude"], PaintRings),
        ("What music looks like", "music sound equaliser bars dance", ["music", "art"], PaintBars),
        ("Spiral of dots", "spiral galaxy dots space", ["woahdude", "art"], PaintSpiral),
        ("Waves", "sea water waves blue", ["art", "music"], PaintWaves),
        ("Paper triangles", "triangles paper pattern colour", ["art"], PaintTriangles),
        ("Night sky with too many stars", "stars night sky space moon", ["pics", "woahdude"], PaintStars),
        ("Bubbles", "bubbles balls colour soap", ["art", "aww"], PaintBubbles),
    ];

    /// <summary>Paints a picture, four bytes a point.</summary>
    internal static byte[] Paint(Action<SKCanvas, float> paint, float time, int width, int height)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        // Each axis has its own scale: at 640 by 360 the height shrinks to 0.75 and circles become
        // flat ellipses.
        canvas.Scale((float)width / k_width, (float)height / k_height);
        paint(canvas, time);
        canvas.Flush();
        return bitmap.Bytes;
    }

    /// <summary>
    /// The index wraps round after eight colours, so 9 gives the second. It mustn't be negative.
    /// The caller disposes of the paint.
    /// </summary>
    private static SKPaint Fill(int colour, byte alpha = 255) => new() { Color = s_palette[colour % s_palette.Length].WithAlpha(alpha), IsAntialias = true };

    private static void PaintHills(SKCanvas canvas, float time)
    {
        SKColor[] colours = [s_palette[1], s_palette[2], s_palette[3]];
        using var sky = new SKPaint { Shader = SKShader.CreateLinearGradient(new(0, 0), new(0, k_height), colours, SKShaderTileMode.Clamp) };
        canvas.DrawPaint(sky);
        using SKPaint sun = Fill(6);
        // The height swings between 210 and 290 and is the same at time 0 and 1, so that rounds
        // join without a jump.
        canvas.DrawCircle(430, 250 + 40 * MathF.Sin(2 * MathF.PI * time), 70, sun);
        for (int hill = 0; hill < 4; hill++)
        {
            using var earth = new SKPaint { Color = Mix(s_palette[7], s_palette[0], hill / 3f), IsAntialias = true };
            // Each hill lies 50 lower than the last and is painted over it, so the nearest has to
            // come last.
            FillBelow(canvas, earth, x => 290 + 50 * hill + 34 * MathF.Sin(x * 0.011f * (1 + hill * 0.3f) + hill * 2));
        }
    }

    private static void PaintRings(SKCanvas canvas, float time)
    {
        // From the largest to the smallest, because these are full discs and each would hide the
        // smaller ones. At time 0 the first has a radius of 448, more than the 400 from the centre
        // to a corner, so nothing needs to be cleared.
        for (int ring = 14; ring >= 0; ring--)
        {
            using SKPaint paint = Fill(ring % 2 == 0 ? 0 : 4 + ring % 3);
            canvas.DrawCircle(k_width / 2f, k_height / 2f, (ring + 2 * time) * 32, paint);
        }
    }

    private static void PaintBars(SKCanvas canvas, float time)
    {
        canvas.Clear(s_palette[0]);
        for (int bar = 0; bar < 16; bar++)
        {
            // Between -30 and 270. The time is multiplied by whole numbers, so both swings close
            // at the end of a round. A height of 120 gives five blocks, as 4 * 26 is below it and
            // 5 * 26 isn't; zero or less gives none.
            float height = 120 + 90 * MathF.Sin(2 * MathF.PI * (time + bar * 0.19f)) + 60 * MathF.Sin(2 * MathF.PI * (2 * time + bar * 0.37f));
            for (int block = 0; block * 26 < height; block++)
            {
                using SKPaint paint = Fill(block > 7 ? 2 : block > 4 ? 3 : 4);
                canvas.DrawRoundRect(20 + bar * 38, 420 - block * 26, 30, 20, 5, 5, paint);
            }
        }
    }

    private static void PaintSpiral(SKCanvas canvas, float time)
    {
        canvas.Clear(s_palette[0]);
        for (int dot = 0; dot < 420; dot++)
        {
            // Each dot turns about 137.5 degrees further. The root keeps the dots equally dense,
            // since the area within grows by the same amount for each: dot 100 is 170 away, dot
            // 400 only 340.
            float angle = dot * 2.39996f + 2 * MathF.PI * time, distance = 17 * MathF.Sqrt(dot);
            using SKPaint paint = Fill(2 + dot % 5);
            canvas.DrawCircle(k_width / 2f + distance * MathF.Cos(angle), k_height / 2f + distance * MathF.Sin(angle), 3 + dot * 0.014f, paint);
        }
    }

    private static void PaintWaves(SKCanvas canvas, float time)
    {
        canvas.Clear(s_palette[6]);
        for (int wave = 0; wave < 9; wave++)
        {
            // Neighbouring waves run in opposite directions, each by one whole wavelength of 160
            // in a round.
            int way = wave % 2 == 0 ? 1 : -1;
            using var water = new SKPaint { Color = Mix(s_palette[4], s_palette[1], wave / 8f), IsAntialias = true };
            FillBelow(canvas, water, x => 90 + wave * 46 + 18 * MathF.Sin(x * 2 * MathF.PI / 160 + 2 * MathF.PI * time * way + wave));
        }
    }

    private static void PaintTriangles(SKCanvas canvas, float time)
    {
        const int side = 80;
        canvas.Clear(s_palette[6]);
        for (int row = 0; row < 6; row++)
            for (int column = 0; column < 8; column++)
                for (int half = 0; half < 2; half++)
                {
                    float x = column * side, y = row * side;
                    using SKPaint paint = Fill((row * 3 + column * 5 + half * 2 + row * column) % 8);
                    // Both halves share the diagonal from the upper left to the lower right; the
                    // first is above it, the second below.
                    Draw(canvas, paint, [new(x, y), half == 0 ? new(x + side, y) : new(x, y + side), new(x + side, y + side)]);
                }
    }

    private static void PaintStars(SKCanvas canvas, float time)
    {
        using var sky = new SKPaint { Shader = SKShader.CreateLinearGradient(new(0, 0), new(0, k_height), [s_palette[0], s_palette[1]], SKShaderTileMode.Clamp) };
        canvas.DrawPaint(sky);
        // The seed keeps the stars in place from one moment to the next. Each star takes its
        // numbers in a fixed order (alpha, x, y, two for the radius), so one more call moves all
        // stars after it.
        var random = new Random(7);
        for (int star = 0; star < 500; star++)
        {
            using SKPaint paint = Fill(6, (byte)random.Next(90, 256));
            canvas.DrawCircle(random.Next(k_width), random.Next(k_height), 0.6f + 2.2f * random.NextSingle() * random.NextSingle(), paint);
        }
        using SKPaint moon = Fill(3), shade = new() { Color = Mix(s_palette[0], s_palette[1], 0.25f), IsAntialias = true };
        canvas.DrawCircle(480, 120, 52, moon);
        // A disc in the colour of the sky leaves a crescent of the moon. Its mix of 0.25 is what
        // the gradient has at 120 of 480, the height of the moon's centre.
        canvas.DrawCircle(502, 108, 46, shade);
    }

    private static void PaintBubbles(SKCanvas canvas, float time)
    {
        canvas.Clear(s_palette[6]);
        var random = new Random(3);
        for (int bubble = 0; bubble < 46; bubble++)
        {
            // The product of two random numbers favours small bubbles: two halves give 14 + 60 *
            // 0.25 = 29.
            float x = random.Next(k_width), y = random.Next(k_height), size = 14 + 60 * random.NextSingle() * random.NextSingle();
            using SKPaint paint = Fill(1 + bubble, 190), shine = new() { Color = SKColors.White.WithAlpha(150), IsAntialias = true };
            canvas.DrawCircle(x, y, size, paint);
            canvas.DrawCircle(x - size * 0.35f, y - size * 0.35f, size * 0.2f, shine);
        }
    }

    /// <summary>
    /// Goes from the lower left corner along 81 points, 8 units apart from 0 to 640, to the lower
    /// right one. The height is a y coordinate, so larger values lie lower.
    /// </summary>
    private static void FillBelow(SKCanvas canvas, SKPaint paint, Func<float, float> height) =>
        Draw(canvas, paint, [new(0, k_height), .. Enumerable.Range(0, k_width / 8 + 1).Select(i => new SKPoint(i * 8, height(i * 8))), new(k_width, k_height)]);

    private static void Draw(SKCanvas canvas, SKPaint paint, SKPoint[] corners)
    {
        using var shape = new SKPathBuilder();
        shape.AddPoly(corners, close: true);
        using SKPath path = shape.Detach();
        canvas.DrawPath(path, paint);
    }

    /// <summary>
    /// The part must lie between 0 and 1, or a channel could leave the range of a byte. Alpha isn't
    /// mixed: the result is opaque.
    /// </summary>
    private static SKColor Mix(SKColor a, SKColor b, float part) =>
        new((byte)float.Lerp(a.Red, b.Red, part), (byte)float.Lerp(a.Green, b.Green, part), (byte)float.Lerp(a.Blue, b.Blue, part));
}
