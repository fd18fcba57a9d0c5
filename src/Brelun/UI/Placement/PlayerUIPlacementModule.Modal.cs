/*
 * Lets a modal window interrupt the shown one and brings that one back afterwards. ShowModalUI
 * saves the window with its settings and pose, then hands over to ShowUI; ModalDialogComplete
 * takes the saved record, shows its window again and restores what ShowUI's arguments can't carry.
 */
namespace Brelun.UI;

public sealed partial class PlayerUIPlacementModule
{
    private bool m_showingModal;
    private SavedWindow? m_beforeModal;

    /// <summary>Shows a window until <see cref="ModalDialogComplete"/>, then the one before it again.</summary>
    public void ShowModalUI(SceneObject ui, Transform? targetTransform, bool autoRotation, bool fastTracking, bool keepInView)
    {
        // A modal over a modal keeps what the first one has saved.
        if (!m_showingModal)
            m_beforeModal = Shown is { } shown
                ? new SavedWindow(shown, m_targetUITransform, m_autoUIRotation, m_bodyPartThatTriggeredUI, m_trackingSpeed, m_keepInView,
                    shown.Transform.Position, shown.Transform.Rotation)
                : null;
        // Set only after the check above, which would otherwise take the first modal for one
        // already open and save nothing.
        m_showingModal = true;
        ShowUI(ui, BPNode.CenterEye, targetTransform, autoRotation, fastTracking, keepInView);
    }

    public void ShowTwoButtonModalDialog(string title, string body, string leftText, string rightText, Template? leftIcon, Template? rightIcon,
        Action? leftAction, Action? rightAction)
    {
        // Without a living dialog nothing is shown and neither action is handed on.
        if (m_twoButtonModalUI.OrNull() is not { } dialog)
            return;
        dialog.Display(title, body, leftText, rightText, leftIcon, rightIcon, leftAction, rightAction);
        ShowModalUI(dialog.SceneObject, null, autoRotation: true, fastTracking: false, keepInView: true);
    }

    /// <summary>Without a saved window the modal one stays until its owner hides it.</summary>
    public void ModalDialogComplete()
    {
        // Taken out and cleared before the early return, so the modal state ends even if the saved
        // window has been destroyed meanwhile.
        SavedWindow? saved = m_beforeModal;
        m_beforeModal = null;
        m_showingModal = false;
        if (saved is null || !saved.Window.IsAlive())
            return;
        // The body part that called the window may have become inactive since; the eye then stands
        // in for it.
        BPNode node = m_myPlayer.IsBodyPartActive(saved.Node) ? saved.Node : BPNode.CenterEye;
        ShowUI(saved.Window, node, saved.Target, saved.AutoRotation, fastTracking: false, saved.KeepInView);
        // Pose and exact speed follow ShowUI, which takes only a yes or no for fast tracking.
        MoveUI(new Pose(saved.Position, saved.Rotation));
        m_trackingSpeed = saved.TrackingSpeed;
    }

    public bool IsShowingModalDialog()
    {
        // Only a set flag with no window shown goes on to the clean-up, so this query can itself
        // stop the UI.
        if (!m_showingModal || Shown is not null)
            return m_showingModal;
        Log.Warning("Found Showing modal but no ui!, recalling avatar");
        StopShowingUI();
        return false;
    }

    private sealed record SavedWindow(
        SceneObject Window, Transform? Target, bool AutoRotation, BPNode Node, float TrackingSpeed, bool KeepInView, Vector3 Position, Quaternion Rotation);
}
