namespace Brelun.Xr;

/// <summary>The standalone headset family: thumbsticks in place of touchpads.</summary>
public sealed class BodyPartManagerOculusImplementation : BodyPartManagerGenericXRImplementation
{
    [Authored] private string m_chuiTooltip = "Use<br>Thumbstick";

    protected override void OnCreated()
    {
        base.OnCreated();
        if (UIManager.Instance.OrNull() is { } manager)
            manager.m_chuiMoveTooltipMC = m_chuiTooltip;
    }

    /// <summary>Whether the touchpad is touched, and where: a deflected stick is a touch of the pad where it points.</summary>
    public override bool GetTouchpad(BPNode bodyPart, out Vector2 touchPosition)
    {
        if (base.GetTouchpad(bodyPart, out touchPosition))
            return true;
        touchPosition = new Vector2(GetAxis(bodyPart, BPAxis.Horizontal), -GetAxis(bodyPart, BPAxis.Vertical));
        return touchPosition != Vector2.Zero;
    }
}
