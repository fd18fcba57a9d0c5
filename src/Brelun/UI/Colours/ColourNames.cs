namespace Brelun.UI;

/// <summary>What people call a colour, for those who can't tell some of them apart.</summary>
internal static class ColourNames
{
    /// <summary>The names of hues, each with the degrees of hue up to which it reaches.</summary>
    private static readonly (float To, string Name)[] s_hues =
    [
        (16, "red"), (42, "orange"), (65, "yellow"), (155, "green"), (192, "turquoise"), (250, "blue"), (290, "violet"), (335, "pink"), (360, "red"),
    ];

    /// <summary>What people call a colour, as "Light blue".</summary>
    internal static string Of(Colour colour)
    {
        const float white = 0.94f, light = 0.64f, dark = 0.3f, black = 0.1f, grey = 0.15f;
        (float hue, float saturation, float value) = colour.ToHsv();
        float lightness = value * (1 - saturation / 2);
        string shade = lightness > light ? "Light " : lightness < dark ? "Dark " : "";
        if (lightness is > white or < black)
            return lightness > white ? "White" : "Black";
        if (value * saturation < grey)
            return Begin(shade + "grey");
        string name = Array.Find(s_hues, range => hue * 360 <= range.To).Name;
        return (name, shade) switch
        {
            ("red", "Light ") => "Pink",
            ("orange", not "Light ") when value < 0.7f => Begin(shade + "brown"),
            _ => Begin(shade + name),
        };
    }

    private static string Begin(string words) => char.ToUpperInvariant(words[0]) + words[1..];
}
