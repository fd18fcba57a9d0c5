namespace Brelun.Sharing;

/// <summary>Carries the window shown to the player and says where it should appear.</summary>
public interface I_UIProjectionAssistant
{
    void SetOwner(Player player);

    /// <param name="fixedUIRotation">Windows turn as <see cref="GetUIRotation"/> says, not towards the player.</param>
    void GetConfiguration(out bool fixedUIRotation);

    void SetVisualsEnabled(bool areEnabled);
    void ShowUI(SceneObject? window);
    bool IsShowingUI();
    Vector3 GetIdealUIPosition();
    Quaternion GetUIRotation();
    void SetToIdle();
    void DestroyYourself();
}
