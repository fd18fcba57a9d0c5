/*
 * Builds the array that m_windowThemes starts with, one Make call for each theme, and
 * GetWindowTheme later picks from it by position.
 */
namespace Brelun.UI;

public sealed partial class WindowThemeManager
{
    /// <summary>
    /// Callers know a theme by its place here, so reordering changes what they get; the first also
    /// answers for indices out of range.
    /// </summary>
    private static WindowTheme[] MakeThemes() => [Make("Menu"), Make("Tool"), Make("Options"), Make("Petals", hasFrame: false)];

    /// <param name="hasFrame">Of single buttons, only those that stand close together need one.</param>
    private static WindowTheme Make(string name, bool hasFrame = true) => new()
    {
        name = name,
        m_defaultMaterial = UiStyle.MakeSlab(SlabState.Rest),
        m_highlightedMaterial = UiStyle.MakeSlab(SlabState.Pointed),
        m_selectedMaterial = UiStyle.MakeSlab(SlabState.Pressed),
        m_frameMaterial = hasFrame ? UiStyle.MakeFlat(UiStyle.s_body) : null,
        m_fontFrontMaterial = UiStyle.MakeFlat(Colour.White),
        m_fontSideMaterial = UiStyle.MakeFlat(Colour.White),
    };
}
