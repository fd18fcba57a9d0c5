/*
 * Clicks at the press instead of the release, then books Repeat anew each round until the pointer
 * is released or the button is disabled. The cooldown started at the press holds back rounds that
 * come too early.
 */
namespace Brelun.UI;

/// <summary>Clicks when it is pressed, and goes on clicking while it is held.</summary>
public class UIButton3DWithRepeat : UIButton3D
{
    private const float k_timeToRepeat = 0.5f;

    [Authored(optional: true)] public bool m_allowsRepeat = true;

    /// <summary>Seconds between clicks.</summary>
    [Authored(optional: true)] public float m_repeatRate = 0.33f;

    private readonly Cooldown m_repeatDelay = new();

    protected override void OnDisabled() => Cancel(Repeat);

    public override void OnPointerDown(BodyPartPointerEventData eventData)
    {
        base.OnPointerDown(eventData);
        m_repeatDelay.StartCooldown(k_timeToRepeat);
        // A round left from an earlier press would otherwise run beside the new one.
        Cancel(Repeat);
        if (m_allowsRepeat)
            After(m_repeatRate, Repeat);
        Press();
    }

    public override void OnPointerUp(BodyPartPointerEventData eventData)
    {
        base.OnPointerUp(eventData);
        Cancel(Repeat);
    }

    /// <summary>The press has clicked already.</summary>
    public override void OnPointerClick(BodyPartPointerEventData eventData) { }

    protected virtual void Press() => Click();

    private void Repeat()
    {
        // Booked before the click, so that a listener that disables the button cancels the next
        // round too. By default the round at 0.33 seconds falls within the delay of 0.5, and the
        // first repeated click comes at about 0.66.
        After(m_repeatRate, Repeat);
        if (!m_repeatDelay.IsOnCooldown())
            Press();
    }
}
