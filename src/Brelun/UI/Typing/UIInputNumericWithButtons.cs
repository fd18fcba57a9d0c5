/*
 * Adds stepping buttons to a text field that holds a number. A click runs ChangeValue, which reads
 * the number, steps it and reports the input as complete, while TidyText and the first
 * initialization go through ValidateNumericValue. The buttons hang in the field's
 * DetachableContainer and are placed again when the box is laid out. Pointer events on the field
 * or either button schedule a check of whether they show.
 */
namespace Brelun.UI;

/// <summary>A number with a button on either side that takes it one step down or up.</summary>
public sealed class UIInputNumericWithButtons : UIInputTextField
{
    private const float k_timeToEvaluate = 0.0001f;

    [Authored(optional: true)] public float m_valueStep = 1;

    /// <summary>The step is a part of the value.</summary>
    [Authored(optional: true)] public bool m_multiplicativeStep;

    /// <summary>The buttons show only while a pointer is on the field.</summary>
    [Authored(optional: true)] public bool m_autoHideButtons;

    [Authored] public UIButton3D m_plusButton = null!, m_minusButton = null!;

    private float m_buttonWidth;
    private bool m_areButtonsReady;

    protected override void OnEnabled()
    {
        PlaceButtons();
        ShowButtons(false);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Cancel(EvaluateButtons);
        ShowButtons(false);
    }

    public override void SetInteractionEnabled(bool isEnabled)
    {
        base.SetInteractionEnabled(isEnabled);
        m_plusButton.SetInteractionEnabled(isEnabled);
        m_minusButton.SetInteractionEnabled(isEnabled);
    }

    protected override void InitializeOnDemand()
    {
        base.InitializeOnDemand();
        if (m_areButtonsReady)
            return;
        m_areButtonsReady = true;
        m_plusButton.AddOnClickListener(() => ChangeValue(1));
        m_minusButton.AddOnClickListener(() => ChangeValue(-1));
        foreach (UIElement3D element in (ReadOnlySpan<UIElement3D>)[m_plusButton, m_minusButton, this])
        {
            element.AddOnPointerEnterListener(ScheduleEvaluation);
            element.AddOnPointerExitListener(ScheduleEvaluation);
        }
        // Without a model or collider the buttons count as having no width.
        m_buttonWidth = m_plusButton.m_myModel.OrNull()?.Get<BoxCollider>()?.Size.X ?? 0;
        // Under the same parent as the box, the buttons can be placed by ShownBox and travel with
        // it to unfolded keys.
        m_plusButton.SceneObject.SetParent(DetachableContainer);
        m_minusButton.SceneObject.SetParent(DetachableContainer);
        ValidateNumericValue();
        ShowButtons(false);
    }

    /// <summary>Brings the number into its limits. Where none is left, the last one comes back.</summary>
    protected override void TidyText() => ValidateNumericValue();

    /// <summary>
    /// Both buttons with their gaps, as PlaceButtons sets them: box and buttons together fill the
    /// keyboard's place.
    /// </summary>
    protected override float WidthBesides => 2 * (m_buttonWidth + 1.5f * m_edgePadding);

    protected override void AdjustBackgroundPanel(float textZ)
    {
        base.AdjustBackgroundPanel(textZ);
        if (m_areButtonsReady)
            PlaceButtons();
    }

    private void ChangeValue(int direction)
    {
        if (!GetNumericValue(out float value))
            return;
        float step = m_valueStep * direction;
        // With a multiplicative step of 0.1, 10 goes up to 11 but 11 goes down to 9.9, so a step
        // down doesn't undo one up.
        SetNumericValue(m_multiplicativeStep ? value * (1 + step) : GameUtils.RoundWithStep(value + step, m_valueStep));
        InvokeInputComplete();
    }

    /// <summary>
    /// The fallback is m_minValue while there is no earlier number.
    /// </summary>
    private void ValidateNumericValue() => SetNumericValue(FindNumber(LastNumber ?? m_minValue));

    private void PlaceButtons()
    {
        // From middle to middle: a box 0.1 wide, padding of 0.004 and a button 0.02 wide give 0.05
        // + 0.006 + 0.01 = 0.066.
        float distance = ShownBox.Width / 2 + 1.5f * m_edgePadding + m_buttonWidth / 2;
        Vector3 place = m_plusButton.Transform.LocalPosition;
        m_plusButton.Transform.LocalPosition = place with { X = ShownBox.X + distance };
        m_minusButton.Transform.LocalPosition = place with { X = ShownBox.X - distance };
    }

    /// <summary>
    /// Moving from the field to a button brings an exit and an enter: the later one replaces a
    /// check still pending, which then sees where the pointer ended.
    /// </summary>
    private void ScheduleEvaluation()
    {
        Cancel(EvaluateButtons);
        After(k_timeToEvaluate, EvaluateButtons);
    }

    private void EvaluateButtons() => ShowButtons(m_plusButton.IsBeingFocused() || m_minusButton.IsBeingFocused() || IsBeingFocused());

    /// <summary>
    /// Without m_autoHideButtons the buttons stay visible whatever is asked.
    /// </summary>
    private void ShowButtons(bool isShown)
    {
        m_plusButton.SetActive(isShown || !m_autoHideButtons);
        m_minusButton.SetActive(isShown || !m_autoHideButtons);
    }
}
