namespace Brelun.UI;

/// <summary>Clicks when it is pressed, and goes on clicking while it is held.</summary>
public class UIButton3DWithRepeat : UIButton3D
{
    private const float k_repeatDelay = 0.5f;

    /// <summary>Seconds between clicks.</summary>
    [Authored(optional: true)] public float m_repeatRate = 0.33f;

    private readonly Cooldown m_repeatDelay = new();
    private bool m_beingPressed;

    protected override void OnDisabled() => EndPress();

    public override void OnPointerDown(BodyPartPointerEventData eventData)
    {
        base.OnPointerDown(eventData);
        m_beingPressed = true;
        m_repeatDelay.StartCooldown(k_repeatDelay);
        Click();
        Cancel(CheckRepeat);
        After(m_repeatRate, CheckRepeat);
    }

    public override void OnPointerUp(BodyPartPointerEventData eventData)
    {
        base.OnPointerUp(eventData);
        m_beingPressed = false;
    }

    /// <summary>The press has clicked already.</summary>
    public override void OnPointerClick(BodyPartPointerEventData eventData) { }

    private void CheckRepeat()
    {
        if (!m_beingPressed)
            return;
        if (!m_repeatDelay.IsOnCooldown())
            Click();
        After(m_repeatRate, CheckRepeat);
    }

    private void EndPress()
    {
        Cancel(CheckRepeat);
        m_beingPressed = false;
    }
}
