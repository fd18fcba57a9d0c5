namespace Brelun.UI;

/// <summary>
/// The colours of a round picker: hue goes round, white in the middle, full colours at half the radius, black at the
/// rim. What draws the disc and what picks from it both ask here.
/// </summary>
public static class ColorDisc
{
    /// <param name="point">From the middle, x right and y up. Outside of the disc's square, the square's nearest point counts.</param>
    /// <param name="isGrey">The mean of the colour's parts instead.</param>
    public static Colour At(Vector2 point, float radius, bool isGrey = false)
    {
        point = Vector2.Clamp(point, new Vector2(-radius), new Vector2(radius));
        float half = radius / 2, distance = point.Length();
        float hue = (MathF.Atan2(-point.Y, point.X) + MathF.PI) / (2 * MathF.PI);
        Colour colour = Colour.FromHsv(hue, Scalar.Clamp01(distance / half), 1 - Scalar.Clamp01((distance - half) / half));
        if (!isGrey)
            return colour;
        float grey = (colour.R + colour.G + colour.B) / 3;
        return new Colour(grey, grey, grey);
    }
}
