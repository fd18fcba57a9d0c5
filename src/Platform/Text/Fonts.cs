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
}
