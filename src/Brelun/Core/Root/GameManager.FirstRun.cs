using Brelun.Menus;

namespace Brelun.Core;

/// <summary>From the ready local player to the main menu and the first scene.</summary>
public sealed partial class GameManager
{
    private bool m_shouldLoadDefaultScene = true;

    /// <summary>Called each time the local player is ready on a stage.</summary>
    public void StageIsReady() => StartupWindowDone();

    public void StartupWindowDone()
    {
        MainMenuManager.Instance.OrNull()?.ShowMainMenuInFrontOfPlayer(force: true);
        if (!m_shouldLoadDefaultScene)
            return;
        m_shouldLoadDefaultScene = false;
    }
}
