namespace Brelun.Sharing;

/// <summary>Questions, and other windows that wait for an answer. What they cover comes back as it was.</summary>
public sealed partial class PlayerUIPlacementModule
{
    /// <summary>The windows that are covered, the newest last.</summary>
    private readonly List<CoveredWindow> m_covered = [];

    private bool m_showingModal;

    /// <summary>Shows a window until <see cref="ModalDialogComplete"/>, then the one before it again.</summary>
    public void ShowModalUI(SceneObject ui, Transform? targetTransform, bool autoRotation, bool fastTracking, bool keepInView)
    {
        m_covered.RemoveAll(covered => covered.Window == ui);
        if (Shown != ui)
            CoverShown();
        m_showingModal = true;
        Show(ui, BPNode.CenterEye, targetTransform, autoRotation, fastTracking, keepInView);
    }

    public void ShowTwoButtonModalDialog(string title, string body, string leftText, string rightText, Template? leftIcon, Template? rightIcon,
        Action? leftAction, Action? rightAction, bool needsAnswer = false)
    {
        if (m_twoButtonModalUI.OrNull() is not { } dialog)
            return;
        CoverShown();
        dialog.Display(title, body, leftText, rightText, leftIcon, rightIcon, leftAction, rightAction, needsAnswer);
        m_showingModal = true;
        Show(dialog.SceneObject, BPNode.CenterEye, null, autoRotation: true, fastTracking: false, keepInView: true);
    }

    /// <summary>Brings back what a modal window covers. With nothing covered that stays until its owner hides it.</summary>
    public void ModalDialogComplete()
    {
        m_showingModal = false;
        m_covered.RemoveAll(static covered => !covered.Window.IsAlive());
        if (m_covered is not [.., var newest])
            return;
        m_covered.Remove(newest);
        newest.AskAgain?.Invoke();
        m_showingModal = newest.IsModal;
        BPNode node = m_myPlayer.IsBodyPartActive(newest.Node) ? newest.Node : BPNode.CenterEye;
        Show(newest.Window, node, newest.Target, newest.AutoRotation, fastTracking: false, newest.KeepInView);
        if (newest.Place is { } place)
            MoveUI(place);
        m_trackingSpeed = newest.TrackingSpeed;
    }

    public bool IsShowingModalDialog()
    {
        if (!m_showingModal || Shown is not null)
            return m_showingModal;
        Log.Warning("Found Showing modal but no ui!, recalling avatar");
        GiveBackCovered();
        return m_showingModal;
    }

    /// <summary>Whether a window is hidden now, and comes back after an answer.</summary>
    public bool IsCovered(SceneObject window) => m_covered.Exists(covered => covered.Window == window);

    private void CoverShown()
    {
        if (Shown is not { IsActive: true } shown)
            return;
        Action? askAgain = m_showingModal && m_twoButtonModalUI.OrNull() is { } dialog && dialog.SceneObject == shown ? dialog.RememberQuestion() : null;
        m_covered.Add(new CoveredWindow(shown, m_targetUITransform, m_autoUIRotation, m_bodyPartThatTriggeredUI, m_trackingSpeed, m_keepInView, m_showingModal,
            new Pose(shown.Transform.Position, shown.Transform.Rotation), askAgain));
    }

    /// <summary>Covers a window by all others. Only one is kept that waits for no answer.</summary>
    private void PutBelowAll(CoveredWindow window)
    {
        m_covered.RemoveAll(static covered => !covered.IsModal);
        m_covered.Insert(0, window);
    }

    /// <summary>Brings back what was covered when the window shown has gone by itself.</summary>
    private void GiveBackCovered()
    {
        ModalDialogComplete();
        if (Shown is not { IsActive: true })
            StopShowingUI();
    }

    private void ForgetCovered()
    {
        CoveredWindow[] forgotten = [.. m_covered];
        m_covered.Clear();
        foreach (CoveredWindow covered in forgotten)
            covered.Window.OrNull()?.Get<I_UIWindow>()?.OnDeactivate();
    }

    /// <param name="Place">Null where it was never shown.</param>
    /// <param name="AskAgain">For a question, whose window others use too.</param>
    private sealed record CoveredWindow(SceneObject Window, Transform? Target, bool AutoRotation, BPNode Node, float TrackingSpeed, bool KeepInView,
        bool IsModal = false, Pose? Place = null, Action? AskAgain = null);
}
