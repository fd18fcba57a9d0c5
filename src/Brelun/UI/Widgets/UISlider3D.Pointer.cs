/*
 * Turns pointer events into values and into focus. Position updates reach PointAt, which moves the
 * preview handle while hovering and takes over the value while pressed. Enter and exit are only
 * noted; Evaluate acts on the last one after a short delay, switches the focus looks and shows or
 * hides the step buttons. Release ends a press and runs the listeners.
 */
namespace Brelun.UI;

/// <summary>
/// The slider, its corner pieces and its step buttons are targets of their own: enter and exit come in bursts when the
/// pointer crosses them, so the slider looks a moment later at what has become of it.
/// </summary>
public sealed partial class UISlider3D
{
    /// <summary>
    /// The state last acted upon, beside the latest one heard of. An exit followed by an enter
    /// within the delay leaves the two equal, and the focus stays untouched.
    /// </summary>
    private PointerStateType m_currentPointerState = PointerStateType.POINTER_EXIT;
    private PointerStateType m_pendingPointerState = PointerStateType.POINTER_EXIT;
    private bool m_hasPendingPointerStateChange;
    private bool m_pointerIsDown;

    /// <summary>What was chosen last didn't hold. Until the pointer has left, the slider doesn't offer other values.</summary>
    private bool m_isRefused;

    private BoxCollider? m_modelBoxCollider;
    private Vector3 m_boxColliderDefaultSize;

    /// <summary>The handle follows the pointer.</summary>
    internal bool IsHeld => m_pointerIsDown;

    public void OnPointerPositionUpdate(Vector3 worldPosition) => PointAt(Transform.ToLocalPoint(worldPosition));

    public override void OnPointerEnter(BodyPartPointerEventData eventData) => NotePointer(PointerStateType.POINTER_ENTER);
    public override void OnPointerExit(BodyPartPointerEventData eventData) => NotePointer(PointerStateType.POINTER_EXIT);

    public override void OnPointerDown(BodyPartPointerEventData eventData)
    {
        base.OnPointerDown(eventData);
        m_pointerIsDown = true;
    }

    public override void OnPointerUp(BodyPartPointerEventData eventData)
    {
        base.OnPointerUp(eventData);
        Release();
    }

    /// <summary>The release has done its work.</summary>
    public override void OnPointerClick(BodyPartPointerEventData eventData) { }

    /// <summary>
    /// Takes a point in the slider's own space. On a model 0.2 long, x = 0.05 gives the fraction
    /// 0.25, which is 2.5 on a stepless range from 0 to 10. Points beyond the ends are clamped
    /// further on, in SetFillPercentageValues.
    /// </summary>
    private void PointAt(Vector3 local)
    {
        // A refusal silences the preview only; a new press may still choose.
        if (m_isRefused && !m_pointerIsDown)
            return;
        float xFraction = FractionAt(local.X, m_modelSize.X, m_useXAxis, "X");
        float yFraction = FractionAt(local.Y, m_modelSize.Y, m_useYAxis, "Y");
        m_previewHandle.SetActive(!m_pointerIsDown);
        (float x, float y) = SetFillPercentageValues(xFraction, yFraction, useMainHandle: m_pointerIsDown);
        // Hovering ends here: preview and text have moved, the value has not.
        if (!m_pointerIsDown)
            return;
        (float oldX, float oldY) = GetValues();
        (m_currentXValue, m_currentYValue) = (x, y);
        // A listener may set another value from within this call. The comparison after it notices
        // that, so the order of the two matters.
        NotifyIfChangedFrom(oldX, oldY);
        m_isRefused = GetValues() != (x, y);

        static float FractionAt(float place, float size, bool isUsed, string axis)
        {
            if (!isUsed)
                return 0;
            if (size > 0)
                return place / size;
            Log.Error($"how are we using {axis} axis and the model {axis} size is zero?");
            return 0;
        }
    }

    /// <summary>Whether a number that rises from the handle would hide the buttons for single steps.</summary>
    private bool IsBelowStepButtons => m_enableStepButtons
        && m_handle.Transform.LocalPosition.X + UiStyle.k_handleWidth / 2 > m_minusButton!.Transform.LocalPosition.X - UiStyle.k_stepWidth / 2;

    private void Release()
    {
        // Cleared before the listeners run, so that they find IsHeld false and can tell the end of
        // a drag from a change during it.
        m_pointerIsDown = false;
        if (m_emitFloatingText && m_myText.IsAlive() && !IsBelowStepButtons)
            FloatingTextManager.Instance.OrNull()?.CloneAndDisplay(m_myText);
        OnClickEvents.Run();
        // Runs even if the press changed nothing.
        m_onValueChanged.Run();
        UIManager.Instance.OrNull()?.PlayClick(Transform.Position);
    }

    private void NotePointer(PointerStateType state)
    {
        m_pendingPointerState = state;
        m_hasPendingPointerStateChange = true;
        ScheduleEvaluation();
    }

    private void ScheduleEvaluation()
    {
        // Without step buttons only a noted enter or exit gives Evaluate something to do.
        if (!m_enableStepButtons && !m_hasPendingPointerStateChange)
            return;
        // Each call restarts the wait, so a burst ends in a single evaluation. With frames of 0.01
        // s it comes 0.015 s after the last call.
        Cancel(Evaluate);
        After(1.5f * World.Clock.FrameDelta, Evaluate);
    }

    private void Evaluate()
    {
        if (m_hasPendingPointerStateChange)
        {
            // Cleared before the focus methods run listeners; an enter or exit noted by one of
            // those would otherwise be lost.
            m_hasPendingPointerStateChange = false;
            if (m_currentPointerState != m_pendingPointerState)
            {
                m_currentPointerState = m_pendingPointerState;
                if (m_currentPointerState == PointerStateType.POINTER_ENTER)
                    EnterFocus();
                else
                    LeaveFocus();
            }
        }
        // The pointer may rest on a button or an end piece instead of the slider. Asking all of
        // them keeps the buttons from vanishing as the pointer moves over to press one.
        ShowStepButtons(m_pointerIsDown || IsBeingFocused() || IsFocused(m_plusButton) || IsFocused(m_minusButton)
            || IsFocused(m_cornerPieceLeft) || IsFocused(m_cornerPieceRight));

        static bool IsFocused(UIElement3D? element) => element.OrNull()?.IsBeingFocused() ?? false;
    }

    /// <summary>
    /// The collider doubles across the axis only, and from its default size, so repeated entries
    /// don't add up.
    /// </summary>
    private void EnterFocus()
    {
        SetModelHighligtedState(true);
        if (m_showTextOnHighlight)
            m_textContainer.OrNull()?.SetActive(true);
        // Room to stray while dragging.
        if (m_modelBoxCollider.IsAlive() && IsOneAxis)
            m_modelBoxCollider.Size = m_boxColliderDefaultSize * (m_useXAxis ? new Vector3(1, 2, 1) : new Vector3(2, 1, 1));
        OnPointerEnterEvents.Run();
    }

    private void LeaveFocus()
    {
        if (m_myModel.OrNull() is { } model && model.GetClickedState())
            model.SetClickedState(false);
        SetModelHighligtedState(false);
        if (m_showTextOnHighlight)
            m_textContainer.OrNull()?.SetActive(false);
        // Hovering has written the preview's value and place into the text; this brings back those
        // of the real handle.
        SetTextValues(m_currentXValue, m_currentYValue, m_handle.Transform.LocalPosition);
        m_previewHandle.SetActive(false);
        m_isRefused = false;
        if (m_modelBoxCollider.IsAlive())
            m_modelBoxCollider.Size = m_boxColliderDefaultSize;
        OnPointerExitEvents.Run();
    }

    private enum PointerStateType
    {
        POINTER_ENTER = 0,
        POINTER_EXIT = 1,
    }
}
