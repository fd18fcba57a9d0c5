/*
 * Keeps the one window shown to the player, together with the settings it was shown with. ShowUI
 * passes a window to Show, which stores those settings, places the window at once and gives it to
 * the assistant, or files it below an active modal window. Update, run in each frame, first
 * notices a window that went away, then moves and turns the present one through UpdateUITransform.
 * StopShowingUI clears this state and the covered windows, while closing a modal window brings
 * back the newest one it covers.
 */
namespace Brelun.Sharing;

/// <summary>
/// The one free window before the local player: where it opens, how it follows and turns, and what comes back when a
/// modal window ends.
/// </summary>
public sealed partial class PlayerUIPlacementModule
{
    /// <summary>
    /// Times the length of a frame, this is the share of the remaining way a window goes in that
    /// frame: 1.5 at 0.02 seconds gives 0.03.
    /// </summary>
    private const float k_trackingSpeed = 1.5f, k_fastTrackingSpeed = 3;

    private readonly Player m_myPlayer;
    private readonly ModalDialog3D? m_twoButtonModalUI;
    /// <summary>
    /// Set once by the assistant's GetConfiguration. Without an assistant it stays false, and
    /// windows turn to the player.
    /// </summary>
    private readonly bool m_fixedUIRotation;
    private I_UIProjectionAssistant? m_assistant;

    private SceneObject? m_currentlyShowingUI;
    private Transform? m_targetUITransform;
    private BPNode m_bodyPartThatTriggeredUI = BPNode.CenterEye;
    private bool m_autoUIRotation = true;
    private bool m_keepInView;
    private float m_trackingSpeed = 5;

    /// <summary>Where in the view windows stand. It changes with the size of the program's window.</summary>
    private Vector3? m_fixedPlace;

    public PlayerUIPlacementModule(Player player)
    {
        m_myPlayer = player;
        if (UIManager.Instance.OrNull()?.GetUIProjectionAssitantPrefab() is { } template)
            m_assistant = player.World.Instantiate(template).Get<I_UIProjectionAssistant>();
        m_assistant.OrNull()?.SetVisualsEnabled(GameSettings.Instance.GetAssistantVisible());
        m_assistant.OrNull()?.SetOwner(player);
        m_assistant.OrNull()?.GetConfiguration(out m_fixedUIRotation);
        m_twoButtonModalUI = OptionsMenuGenerator.Instance.OrNull()?.GetTwoButtonModal();
        m_twoButtonModalUI.OrNull()?.SetOwnerPlayer(player);
        m_twoButtonModalUI.OrNull()?.SceneObject.SetActive(false);
    }

    private SceneObject? Shown => m_currentlyShowingUI.OrNull();

    /// <summary>Shows a window, or keeps it for later under one that waits for an answer.</summary>
    public void ShowUI(SceneObject ui, BPNode callingNode, Transform? targetTransform, bool autoRotation, bool fastTracking, bool keepInView)
    {
        // The modal window itself may be shown anew, so only a different one goes below it.
        // PutBelowAll first drops other non-modal windows, so of two such calls the later one
        // wins.
        if (m_showingModal && Shown is { IsActive: true } shown && shown != ui)
            PutBelowAll(new CoveredWindow(ui, targetTransform, autoRotation, callingNode, fastTracking ? k_fastTrackingSpeed : k_trackingSpeed, keepInView));
        else
            Show(ui, callingNode, targetTransform, autoRotation, fastTracking, keepInView);
    }

    private void Show(SceneObject ui, BPNode callingNode, Transform? targetTransform, bool autoRotation, bool fastTracking, bool keepInView)
    {
        // This only warns. Move looks at the target first, so keepInView has no effect on the
        // position while the target lasts.
        if (keepInView && targetTransform is not null)
            Log.Warning("UI attempts to keep in view but also provide a target transform to follow, can't have both");
        if (keepInView && !autoRotation)
            Log.Warning("can't keep in view and not have auto rotate");
        m_currentlyShowingUI = ui;
        m_targetUITransform = targetTransform;
        m_autoUIRotation = autoRotation;
        m_bodyPartThatTriggeredUI = callingNode;
        m_keepInView = keepInView;
        m_adjustingRotation = false;
        m_trackingSpeed = fastTracking ? k_fastTrackingSpeed : k_trackingSpeed;
        // Reads the fields set above, so it must come after them.
        UpdateUITransform(positionImmediately: true);
        m_assistant.OrNull()?.ShowUI(ui);
    }

    public void StopShowingUI()
    {
        m_twoButtonModalUI.OrNull()?.Dismiss();
        m_showingModal = false;
        m_adjustingRotation = false;
        m_keepInView = false;
        m_bodyPartThatTriggeredUI = BPNode.CenterEye;
        // Cleared before ForgetCovered, so that an OnDeactivate run there finds no window shown.
        m_currentlyShowingUI = null;
        m_targetUITransform = null;
        ForgetCovered();
        m_assistant.OrNull()?.SetToIdle();
    }

    /// <summary>Closes this window only, wherever it is.</summary>
    public void StopShowingUI(SceneObject ui)
    {
        // With A covered by the modal B, closing A only takes it off the list, and closing B shows
        // A again.
        if (Shown != ui)
            m_covered.RemoveAll(covered => covered.Window == ui);
        else if (m_showingModal)
            ModalDialogComplete();
        else
            StopShowingUI();
    }

    /// <summary>Moves and turns the window. Called by the player in each frame.</summary>
    public void Update()
    {
        // An inactive window can be seen directly. A missing one looks just like having none, so
        // the second case asks whether the assistant still holds a window.
        if (Shown is { IsActive: false })
        {
            Log.Warning("player was showing UI but it's no longer active, did the owner get destroyed and not tell us to stop showing?");
            GiveBackCovered();
        }
        else if (Shown is null && m_assistant.OrNull()?.IsShowingUI() == true)
        {
            Log.Warning("The window shown is gone");
            GiveBackCovered();
        }
        Vector3? fixedPlace = m_fixedUIRotation ? UIManager.Instance.m_fixedUIReferenceTransform?.LocalPosition : null;
        // A reference place that changed since the last frame moves the window at once. Without
        // fixed rotation both values are null, and it always glides.
        if (Shown is not null)
            UpdateUITransform(positionImmediately: fixedPlace != m_fixedPlace);
        m_fixedPlace = fixedPlace;
    }

    public bool IsShowingUI() => Shown is not null;
    public SceneObject? GetCurrentlyShowingUI() => Shown;

    /// <summary>Whether the user can move the window: one that follows something would not stay where it is put.</summary>
    public bool IsUIManuallyMovable() => Shown is not null && m_targetUITransform is null && !m_keepInView;

    public void SetProjectionAssistantVisualsEnabled(bool areEnabled) => m_assistant.OrNull()?.SetVisualsEnabled(areEnabled);

    public void PlayerIsBeingDestroyed()
    {
        m_assistant.OrNull()?.DestroyYourself();
        m_assistant = null;
    }
}
