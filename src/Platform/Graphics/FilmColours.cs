/*
 * Converts a full-size plane of light, followed by blue and red pairs that two by two pixels
 * share, into four bytes a pixel, with rows in parallel as each writes only its own.
 */
namespace Platform.Graphics;

/// <summary>Turns the planes of a film's picture into pixels, as its shader does.</summary>
internal static class FilmColours
{
    internal static byte[] ToPixels(byte[] planes, int width, int height)
    {
        var pixels = new byte[width * height * 4];
        Parallel.For(0, height, y =>
        {
            // In a 4 by 4 picture, the pixel at x 3, y 2 takes its pair from 22 and 23.
            int colours = width * height + y / 2 * width;
            for (int x = 0, at = y * width * 4; x < width; x++, at += 4)
            {
                // 16 gives 0 and 235 gives 255.
                float light = 1.1644f * (planes[y * width + x] - 16);
                float blue = planes[colours + x / 2 * 2] - 128, red = planes[colours + x / 2 * 2 + 1] - 128;
                pixels[at] = ToByte(light + 1.7927f * red);
                pixels[at + 1] = ToByte(light - 0.2132f * blue - 0.5329f * red);
                pixels[at + 2] = ToByte(light + 2.1124f * blue);
                pixels[at + 3] = 255;
            }
        });
        return pixels;
    }

    /// <summary>
    /// The cast cuts off, so adding a half rounds.
    /// </summary>
    private static byte ToByte(float value) => (byte)Math.Clamp(value + 0.5f, 0, 255);
}
