/*
 * Answers the calls for showing, moving and dismissing windows without doing anything: no window
 * is kept, so the queries report false or null whatever was called before.
 */
namespace Brelun.UI;

[Pending]
public sealed class PlayerUIPlacementModule(Player player)
{
    /// <summary>
    /// The discard is the only read of the constructor's player; the arguments are ignored.
    /// </summary>
    public void ShowUI(SceneObject ui, BPNode callingNode, Transform? targetTransform, bool autoRotation, bool fastTracking, bool keepInView) => _ = player;
    public void ShowModalUI(SceneObject ui, Transform? targetTransform, bool autoRotation, bool fastTracking, bool keepInView) { }
    public void ShowTwoButtonModalDialog(string title, string body, string leftText, string rightText, Template? leftIcon, Template? rightIcon, Action? leftAction, Action? rightAction) { }
    public void ModalDialogComplete() { }
    public void StopShowingUI() { }
    public void Update() { }
    public void RecalculateUIPosition() { }
    /// <summary>
    /// Stays false even straight after ShowUI, as no state is kept.
    /// </summary>
    public bool IsShowingUI() => false;
    public bool IsShowingModalDialog() => false;
    public bool IsUIManuallyMovable() => false;
    public SceneObject? GetCurrentlyShowingUI() => null;
    public void SetProjectionAssistantVisualsEnabled(bool areEnabled) { }
    public void PlayerIsBeingDestroyed() { }
}
