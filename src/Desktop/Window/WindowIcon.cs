/*
 * Paints a cube into a 64 by 64 array and gives it to SDL as the window's icon. Apply asks At for
 * the colour at each pixel's centre, with both axes scaled to -1..1.
 */
using SDL;
using static SDL.SDL3;

namespace Desktop.Window;

/// <summary>The product's sign: a little cube seen from a corner.</summary>
internal static unsafe class WindowIcon
{
    private const int k_size = 64;

    // Outline of the cube's three visible faces on a grid of -1..1, y down.
    private const float k_half = 0.78f;
    private const float k_slope = 0.5f;

    private static readonly Colour32 s_top = Colour.Hex("#EDA02F").ToBytes();
    private static readonly Colour32 s_left = Colour.Hex("#E4573D").ToBytes();
    private static readonly Colour32 s_right = Colour.Hex("#666DBB").ToBytes();

    internal static void Apply(SDL_Window* window)
    {
        var pixels = new Colour32[k_size * k_size];
        for (int y = 0; y < k_size; y++)
            for (int x = 0; x < k_size; x++)
                pixels[y * k_size + x] = At((x + 0.5f) / k_size * 2 - 1, (y + 0.5f) / k_size * 2 - 1);
        fixed (Colour32* first = pixels)
        {
            // The surface borrows the pixels, so the array stays pinned until the surface is
            // destroyed. A row is 64 * 4 = 256 bytes.
            SDL_Surface* surface = SDL_CreateSurfaceFrom(k_size, k_size, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, (nint)first, k_size * 4);
            SDL_SetWindowIcon(window, surface);
            SDL_DestroySurface(surface);
        }
    }

    private static Colour32 At(float x, float y)
    {
        // At x = 0 the cube spans y from -0.78 to 0.78, at its sides only -0.39 to 0.39.
        float slant = MathF.Abs(x) * k_slope, top = k_half * k_slope * 2;
        if (MathF.Abs(x) > k_half || y < slant - top || y > top - slant)
            return default;
        return y < -slant ? s_top : x < 0 ? s_left : s_right;
    }
}
