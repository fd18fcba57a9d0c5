namespace Brelun.Sharing;

/// <summary>The beam from the hand to what it holds from afar. Others see it as long, but straight.</summary>
public sealed partial class PlayerBodyPartModel
{
    private const float k_noBeam = -1;

    /// <summary>Metres by which the beam's length must change to be worth a message.</summary>
    private const float k_lengthStep = 0.02f;

    public bool IsTractorBeamEngaged() => m_tractorBeam.OrNull()?.IsOperating() ?? false;

    public void EngageTractorBeam(Vector3 targetPos)
    {
        if (!m_tractorBeam.IsAlive())
            return;
        AimBeamWithHand();
        if (m_3DModelRig.OrNull()?.IsPhysicallyInteracting() ?? false)
            m_tractorBeam.Stop();
        else
            m_tractorBeam.UpdatePoints(targetPos);
        if (!IsNetworkViewMine)
        {
            Log.Error("EngageTractorBeam should only be called locally!");
            return;
        }
        float length = Vector3.Distance(m_tractorBeam.Transform.Position, targetPos);
        if (MathF.Abs(length - m_remoteCursorLen.Value) > k_lengthStep)
            m_remoteCursorLen.Set(length);
    }

    public void TractorBeamShouldPlaySound(bool shouldPlay)
    {
        if (IsTractorBeamEngaged())
            m_tractorBeam.ShouldPlaySound(shouldPlay);
    }

    public void ChangeTractorBeamColor(bool useDefaultColor)
    {
        if (IsTractorBeamEngaged())
            m_tractorBeam.UseDefaultColor(useDefaultColor);
    }

    public void EndTractorBeam()
    {
        m_tractorBeam.UseDefaultColor(true);
        m_tractorBeam.Stop();
        m_remoteCursorLen.Set(k_noBeam);
    }

    /// <summary>Lets the beam leave the user's own hand as it is seen: this model is a little behind it.</summary>
    private void AimBeamWithHand()
    {
        if (m_myBodyPart.OrNull()?.GetCursor().Transform is { } hand)
            m_tractorBeam.Transform.SetPose(hand.Position, hand.Rotation);
    }

    /// <summary>Puts the beam of another user into the model's hand. One's own has just been put into the hand.</summary>
    private void PlaceBeam()
    {
        if (!IsNetworkViewMine)
            m_tractorBeam.Transform.SetLocalPose(m_cursorPosition.Value, m_cursorRotation.Value.Sane());
    }

    private void ShowRemoteBeam()
    {
        if (IsNetworkViewMine)
            return;
        float length = m_remoteCursorLen.Value;
        if (length <= 0)
            m_tractorBeam.Stop();
        else
            m_tractorBeam.UpdatePoints(m_tractorBeam.Transform.Position + m_tractorBeam.Transform.Forward * length);
    }
}
