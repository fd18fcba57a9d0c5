/*
 * Connects the slider's optional end pieces and step buttons to its value. InitializeOnDemand
 * wires them once. The end pieces feed PointAt and Release as the slider's own pointer events do,
 * while the step buttons go through SetValue and so notify only on a change. Hovering any of them
 * leads to the delayed Evaluate, which decides whether the step buttons show.
 */
namespace Brelun.UI;

/// <summary>Corner pieces jump to the ends, step buttons go one step.</summary>
public sealed partial class UISlider3D
{
    public void IncreaseValue()
    {
        // At the maximum nothing is set and nobody is told.
        if (CanStep("increase") && m_currentXValue != m_maxXValue)
            SetValue(Math.Min(m_currentXValue + m_valueStep, m_maxXValue));
    }

    public void DecreaseValue()
    {
        if (CanStep("decrease") && m_currentXValue != m_minXValue)
            SetValue(Math.Max(m_currentXValue - m_valueStep, m_minXValue));
    }

    private bool CanStep(string way)
    {
        // The step is also 0 when the range is empty, not only when any value is allowed.
        if (!m_useXAxis || m_useYAxis)
            Log.Error("only x axis is coded");
        else if (m_xStep == 0)
            Log.Error($"can't {way} value on a non discrete slider");
        else
            return true;
        return false;
    }

    private void WireCornerPieces()
    {
        // The ends are functions, so a model size that changes after the wiring still counts.
        Wire(m_cornerPieceLeft, () => Vector3.Zero);
        Wire(m_cornerPieceRight, () => m_modelSize);

        void Wire(UIElement3D? piece, Func<Vector3> end)
        {
            if (piece is null)
                return;
            piece.AddOnPointerEnterListener(() =>
            {
                PointAt(end());
                NotePointer(PointerStateType.POINTER_ENTER);
            });
            piece.AddOnPointerExitListener(() => NotePointer(PointerStateType.POINTER_EXIT));
            piece.AddOnPointerDownListener(() =>
            {
                // Must come before PointAt, which otherwise only moves the preview handle and
                // keeps the value.
                m_pointerIsDown = true;
                PointAt(end());
            });
            piece.AddOnPointerUpListener(Release);
        }
    }

    private void WireStepButtons()
    {
        // Once this holds, both buttons exist; IsBelowStepButtons relies on that when it reads the
        // minus button.
        m_enableStepButtons &= m_plusButton.IsAlive() && m_minusButton.IsAlive() && !Scalar.Approximately(m_valueStep, 0);
        if (!m_enableStepButtons)
            return;
        m_plusButton!.AddOnClickListener(IncreaseValue);
        m_minusButton!.AddOnClickListener(DecreaseValue);
        foreach (UIElement3D element in (ReadOnlySpan<UIElement3D>)[m_plusButton, m_minusButton, this])
        {
            element.AddOnPointerEnterListener(ScheduleEvaluation);
            element.AddOnPointerExitListener(ScheduleEvaluation);
        }
    }

    private void ShowStepButtons(bool isShown)
    {
        m_plusButton.OrNull()?.SetActive(isShown && m_enableStepButtons);
        m_minusButton.OrNull()?.SetActive(isShown && m_enableStepButtons);
    }
}
