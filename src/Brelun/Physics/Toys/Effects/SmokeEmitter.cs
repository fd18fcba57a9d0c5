namespace Brelun.Physics;

/// <summary>Leaves smoke behind it while it is on. Each time it makes a trail of its own, which goes when it has faded.</summary>
public class SmokeEmitter : Component
{
    [Authored(optional: true)] public Colour m_smokeColor = Colour.White;

    /// <summary>Part of the wind's speed that the smoke has at first.</summary>
    [Authored(optional: true)] public float m_windMultiplier = 2;

    /// <summary>Part of the toy's speed that the smoke has at first: it is blown out backwards.</summary>
    [Authored(optional: true)] public float m_startSpeedFromRigidBodyMult = -0.25f;

    /// <summary>Seconds that smoke is seen.</summary>
    [Authored(optional: true)] public float m_timeToLive = 2.2f;

    /// <summary>Width of the smoke where it leaves and where it fades, in metres at scale 1.</summary>
    [Authored(optional: true)] public Vector2 m_width = new(0.008f, 0.045f);

    private SmokeTrail? m_currentTrail;

    protected RigidBody Body { get; private set; } = null!;
    protected PhysicsComponent Physics { get; private set; } = null!;

    public bool m_isEmitting { get; private set; }

    protected override void OnCreated()
    {
        Body = SceneObject.GetAbove<RigidBody>()!;
        Physics = SceneObject.GetAbove<PhysicsComponent>()!;
    }

    public void SetEmission(bool isOn)
    {
        if (isOn == m_isEmitting)
            return;
        m_isEmitting = isOn;
        m_currentTrail.OrNull()?.StopEmittingAndDestroyWhenDone();
        m_currentTrail = isOn ? SmokeTrail.Begin(this, Body, Physics) : null;
    }

    /// <summary>Ends the trail when the toy is put elsewhere: its smoke would be a band from there to here.</summary>
    [Notice]
    protected void OnPutElsewhere() => SetEmission(false);

    protected override void OnDestroyed() => m_currentTrail.OrNull()?.StopEmittingAndDestroyWhenDone();
}
