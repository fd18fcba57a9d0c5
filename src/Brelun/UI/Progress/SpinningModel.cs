namespace Brelun.UI;

/// <summary>Turns a preview about its upright axis.</summary>
public class SpinningModel : Component
{
    /// <summary>Degrees a second.</summary>
    [Authored(optional: true)] public float m_rotationSpeed = 20;

    [Authored(optional: true)] public bool m_isSpinning = true;

    /// <summary>Turns after which it stops: then it has been seen from all sides, and the window may rest.</summary>
    [Authored(optional: true)] public float m_turns = 3;

    /// <summary>The time at which it begins to spin; until then one sees its face.</summary>
    private double m_spinsFrom;

    public void SetIsSpinning(bool isSpinning)
    {
        m_isSpinning = isSpinning;
        RestFor(0);
    }

    [Agreed]
    public bool GetIsSpinning() => m_isSpinning;

    protected void RestFor(float seconds) => m_spinsFrom = Math.Max(m_spinsFrom, World.Clock.Time + seconds);

    protected override void OnEnabled() => RestFor(0);

    protected override void OnFrame()
    {
        double time = World.Clock.Time - m_spinsFrom;
        if (m_isSpinning && time >= 0 && time * m_rotationSpeed < m_turns * 360)
            Transform.LocalRotation = Rotation.AngleAxis(m_rotationSpeed * World.Clock.FrameDelta, Vector3.UnitY) * Transform.LocalRotation;
    }
}
