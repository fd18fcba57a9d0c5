namespace Brelun.UI;

/// <summary>The themes by index: 0 generated menus, 1 tool windows, 2 option menus, 3 petals of the hand menu.</summary>
public sealed partial class WindowThemeManager : Singleton<WindowThemeManager>
{
    [Authored] public WindowTheme[] m_windowThemes = MakeThemes();

    protected override void OnCreated()
    {
        foreach (WindowTheme theme in m_windowThemes)
            theme.Initialize();
    }

    public WindowTheme GetWindowTheme(int index)
    {
        if (index >= 0 && index < m_windowThemes.Length)
            return m_windowThemes[index];
        Log.Error($"don't have a theme with index; {index}");
        return m_windowThemes[0];
    }
}
