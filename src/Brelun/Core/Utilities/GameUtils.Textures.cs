/*
 * Fits textures to the user's quality option, copies them, counts their bytes, destroys those of a
 * material, and finds a contrasting colour. The resizing path asks FindSize for a size and
 * resamples only when that differs from the present one. No state is kept between calls.
 */
namespace Brelun.Core;

public static partial class GameUtils
{
    private const int k_smallestResized = 64;
    private const int k_largePicture = 4096 * 4096;
    private const int k_mediumPicture = 2048 * 2048;

    /// <summary>The picture, or a smaller one if the user's option for texture quality asks for it.</summary>
    [Agreed]
    public static Texture ResizeTextureIfNeeded(Texture texture)
    {
        (int width, int height) = FindSize(texture.Width, texture.Height, GameSettings.Instance.GetTextureQuality());
        // An unchanged size gives back the same object and not a copy, so compare the two before
        // destroying the source.
        return (width, height) == (texture.Width, texture.Height) ? texture : TextureResampler.Resample(texture, width, height);
    }

    internal static (int Width, int Height) FindSize(int width, int height, GameSettings.TextureQuality quality)
    {
        if (width < k_smallestResized || height < k_smallestResized || quality is not (GameSettings.TextureQuality.HALF or GameSettings.TextureQuality.QUARTER))
            return (width, height);
        // The cast comes before the product, as 65536 × 65536 would wrap to 0 in int.
        if ((long)width * height > k_largePicture)
            (width, height) = (width / 2, height / 2);
        long points = (long)width * height;
        bool isQuarter = quality == GameSettings.TextureQuality.QUARTER;
        // At HALF, 4096 × 4096 is halved here and again below, ending at 1024 × 1024, while 4096 ×
        // 2048 is only halved below and ends at 2048 × 1024.
        if (isQuarter ? points > k_mediumPicture : points >= k_largePicture)
            (width, height) = (width / 2, height / 2);
        int part = isQuarter ? 4 : 2;
        return (Math.Max(width / part, 1), Math.Max(height / part, 1));
    }

    /// <summary>
    /// Cloning the pixels keeps later writes to one texture out of the other.
    /// </summary>
    [Agreed]
    public static Texture DuplicateTexture(Texture texture) => new(texture.Width, texture.Height, (byte[])texture.Pixels.Clone()) { Filter = texture.Filter };

    public static long GetTextureMemoryUse(Texture? texture) => texture is null ? 0 : 4L * texture.Width * texture.Height;

    public static void DestroyMaterialAndTextures(Material? material)
    {
        if (material is null)
            return;
        foreach ((_, Texture texture) in material.Textures)
            texture.Destroy();
    }

    /// <summary>The colour across the colour wheel; for near-reds and greys the opposite brightness instead.</summary>
    public static Colour GetComplimentaryColor(Colour colour)
    {
        (float hue, float saturation, float value) = colour.ToHsv();
        // Hue runs from 0 to 1: 0.75 becomes 270 + 180 = 450, wraps to 90 and gives 0.25.
        return hue > 0.1f
            ? Colour.FromHsv((hue * 360 + 180) % 360 / 360, saturation, value)
            : Colour.FromHsv(hue, saturation, 1 - value);
    }
}
