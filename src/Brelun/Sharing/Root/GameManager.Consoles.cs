/*
 * Opens, moves and closes three tool windows, with one field for each that holds the window now
 * open. The public methods hand their field by reference to Show or Hide, which create, place or
 * destroy the window and update the field. HideConsoles closes them together when the local player
 * despawns.
 */
namespace Brelun.Sharing;

/// <summary>Windows for those who look behind the scenes; each is there once at most.</summary>
public sealed partial class GameManager
{
    private SceneObject? m_currentDeveloperConsole;
    private SceneObject? m_currentHandTuningConsole;
    private SceneObject? m_currentSceneToolsConsole;

    public Template? m_developerConsolePrefab = DeveloperConsole.Template;
    public Template? m_handTuningConsolePrefab = HandPhysicsTuningWindow.Template;
    public Template? m_sceneToolsConsolePrefab = SceneToolsConsole.Template;

    public void ShowDeveloperConsole(Vector3 worldPosition) => Show(ref m_currentDeveloperConsole, m_developerConsolePrefab, worldPosition);
    public void ShowHandTuningConsole(Vector3 worldPosition) => Show(ref m_currentHandTuningConsole, m_handTuningConsolePrefab, worldPosition);
    public void ShowSceneToolsConsole(Vector3 worldPosition) => Show(ref m_currentSceneToolsConsole, m_sceneToolsConsolePrefab, worldPosition);
    public void HideDeveloperConsole() => Hide(ref m_currentDeveloperConsole);
    public void HideHandTuningConsole() => Hide(ref m_currentHandTuningConsole);
    public void HideSceneToolsConsole() => Hide(ref m_currentSceneToolsConsole);

    /// <summary>Hides all consoles: they would stay where the user is no more.</summary>
    private void HideConsoles()
    {
        HideDeveloperConsole();
        HideHandTuningConsole();
        HideSceneToolsConsole();
    }

    /// <summary>
    /// Makes a window if the field holds none that is alive; otherwise the open one moves to the
    /// new place. Without a template nothing new appears. The window turns as the main camera does.
    /// </summary>
    private void Show(ref SceneObject? console, Template? template, Vector3 worldPosition)
    {
        if (!console.IsAlive())
        {
            if (template is null)
                return;
            console = UIManager.Instance.MakeElement(template);
        }
        Vector3 place = WindowsInView.FindPlaceFor(console, worldPosition, UIWindowBody.RoomWithHandle(console), own: [], things: [], out _);
        console.Transform.SetPose(place, GameCamera.main.Transform.Rotation);
    }

    /// <summary>
    /// Works also when the window is already gone; the field is null afterwards.
    /// </summary>
    private static void Hide(ref SceneObject? console)
    {
        console.OrNull()?.Destroy();
        console = null;
    }
}
