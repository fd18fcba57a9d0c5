namespace Brelun.Menus;

/// <summary>Chooses a page of the main menu, in the modes in which that page makes sense.</summary>
public sealed class UIToggle3DMainMenu : UIToggle3D
{
    [Authored(optional: true)] public bool m_visibleInPlaymode = true;
    [Authored(optional: true)] public bool m_visibleInEditmode = true;

    public bool GetIsVisibleInMode(bool playMode) => playMode ? m_visibleInPlaymode : m_visibleInEditmode;
}
