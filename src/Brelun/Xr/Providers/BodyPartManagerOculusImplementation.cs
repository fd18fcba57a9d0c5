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

    /// <summary>A deflected stick touches the middle of the pad.</summary>
    public override bool GetTouchpad(BPNode bodyPart, out Vector2 touchPosition) =>
        base.GetTouchpad(bodyPart, out touchPosition) || GetAxis(bodyPart, BPAxis.Horizontal) != 0 || GetAxis(bodyPart, BPAxis.Vertical) != 0;
}
