using Jitter2.Dynamics;

namespace Platform.Physics;

/// <summary>
/// What hangs between others on two points would swing there for a minute, and keep awake whatever it touches: the solver's
/// friction holds against sliding, not against turning. So slow turns between others cease soon.
/// </summary>
public sealed partial class RigidBody
{
    /// <summary>Seconds after which a slow turn counts as swinging.</summary>
    private const float k_swingTime = 2;

    /// <summary>Metres and radians a second: whatever is faster is on its way somewhere.</summary>
    private const float k_slow = 0.1f, k_slowTurn = 2;

    /// <summary>Share of its turning that swinging loses in a second.</summary>
    private const float k_swingDrag = 2;

    private float m_slowFor;

    private float TurningDrag(float time)
    {
        ref RigidBodyData data = ref m_solid!.Data;
        const float slow = k_slow * Units.k_perMetre;
        bool isSlow = !m_isWoken && data.Velocity.LengthSquared() < slow * slow && data.AngularVelocity.LengthSquared() < k_slowTurn * k_slowTurn;
        m_slowFor = isSlow ? m_slowFor + time : 0;
        return m_slowFor > k_swingTime && m_solid.Contacts.Count > 1 ? AngularDrag + k_swingDrag : AngularDrag;
    }
}
