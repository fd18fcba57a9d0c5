namespace Brelun.UI;

/// <summary>Turns a preview about its upright axis.</summary>
public class SpinningModel : Component
{
    /// <summary>Degrees a second.</summary>
    [Authored(optional: true)] public float m_rotationSpeed = 20;

    [Authored(optional: true)] public bool m_isSpinning = true;

    /// <summary>Until then one sees its face.</summary>
    private double m_spinsFrom;

    public void SetIsSpinning(bool isSpinning) => m_isSpinning = isSpinning;
    [Agreed]
    public bool GetIsSpinning() => m_isSpinning;

    protected void RestFor(float seconds) => m_spinsFrom = World.Clock.Time + seconds;

    protected override void OnFrame()
    {
        if (m_isSpinning && World.Clock.Time >= m_spinsFrom)
            Transform.LocalRotation = Rotation.AngleAxis(m_rotationSpeed * World.Clock.FrameDelta, Vector3.UnitY) * Transform.LocalRotation;
    }
}
