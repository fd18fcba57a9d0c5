namespace Brelun.UI;

public sealed partial class WindowThemeManager
{
    private static WindowTheme[] MakeThemes() => [Make("Menu"), Make("Tool"), Make("Options"), Make("Petals")];

    private static WindowTheme Make(string name) => new()
    {
        name = name,
        m_defaultMaterial = UiStyle.MakeSlab(SlabState.Rest),
        m_highlightedMaterial = UiStyle.MakeSlab(SlabState.Pointed),
        m_selectedMaterial = UiStyle.MakeSlab(SlabState.Pressed),
        m_frameMaterial = UiStyle.MakeFlat(UiStyle.s_body),
        m_fontFrontMaterial = UiStyle.MakeFlat(Colour.White),
        m_fontSideMaterial = UiStyle.MakeFlat(Colour.White),
    };
}
