using System.Text;

namespace Platform.Text;

/// <summary>The fonts shipped with the program. Saved texts hold the index: add new ones at the end.</summary>
public static class Fonts
{
    public const int Plain = 0;
    public const int Round = 1;
    public const int Slab = 2;
    public const int Typewriter = 3;
    public const int Bold = 4;
    public const int Icons = 5;

    public static IReadOnlyList<Font> All { get; } =
    [
        new Font("Inter", "Inter_500Medium.ttf"),
        new Font("Fredoka", "Fredoka_500Medium.ttf"),
        new Font("Roboto Slab", "RobotoSlab_500Medium.ttf"),
        new Font("JetBrains Mono", "JetBrainsMono_500Medium.ttf"),
        new Font("Inter Bold", "Inter_600SemiBold.ttf"),
        new Font("Icons", "materialdesignicons-webfont.ttf", capHeight: 1, baseLine: -0.125f),
    ];

    /// <summary>
    /// For letters that the chosen font lacks, asked in this order: there are none for Arabic, Hebrew and Hindi. The Chinese
    /// one has the Japanese letters too, and comes before the Korean one, which has some Chinese ones in another form.
    /// </summary>
    private static readonly Font[] s_substitutes =
    [
        new Font("Thai", "NotoSansThai_500Medium.ttf"),
        new Font("Emoji", "NotoEmoji_500Medium.ttf"),
        new Font("Chinese", "NotoSansSC_500Medium.ttf"),
        new Font("Korean", "NotoSansKR_500Medium.ttf"),
    ];

    /// <summary>Whether all letters of a text can be drawn.</summary>
    public static bool Have(string text)
    {
        foreach (Rune letter in text.EnumerateRunes())
            if (!For(letter.Value, All[Plain]).Has(letter.Value))
                return false;
        return true;
    }

    /// <summary>The wanted font if it has the letter, else the first that has it.</summary>
    internal static Font For(int codePoint, Font wanted)
    {
        if (wanted.Has(codePoint))
            return wanted;
        if (codePoint > 0xFFFF && All[Icons].Has(codePoint))
            return All[Icons];
        if (All[Plain].Has(codePoint))
            return All[Plain];
        foreach (Font substitute in s_substitutes)
            if (substitute.Has(codePoint))
                return substitute;
        return All[Plain];
    }
}
