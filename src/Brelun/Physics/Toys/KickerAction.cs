namespace Brelun.Physics;

/// <summary>Gives a push to whatever is near it, but for the toy that it belongs to.</summary>
public sealed class KickerAction : Component
{
    private const int k_mostKicked = 16;

    [Authored(optional: true)] public float m_kickSphereRadius = 0.09f;

    /// <summary>How hard it kicks along the kick and upwards, in newton seconds.</summary>
    [Authored(optional: true)] public Vector2 m_kickForce = new(0.07f, 0.03f);

    private readonly Collider?[] m_found = new Collider?[k_mostKicked];
    private bool m_constantKick;
    private float m_kickDelay = -1;
    private Vector3 m_kickDir;
    private RigidBody m_myBody = null!;

    public bool IsKicking() => m_constantKick || m_kickDelay > 0;

    /// <param name="dir">Zero for straight ahead.</param>
    /// <param name="timeDelay">Seconds; negative to kick until told to stop.</param>
    public void KickWithDirection(Vector3 dir, float timeDelay)
    {
        (m_kickDelay, m_constantKick) = (timeDelay, timeDelay < 0);
        IsIdle = false;
        m_kickDir = dir == Vector3.Zero ? Transform.Forward : Vector3.Normalize(dir);
    }

    public void StopKicking() => (m_constantKick, m_kickDelay) = (false, -1);

    protected override void OnStart() => m_myBody = SceneObject.GetAbove<RigidBody>()!;

    protected override void OnPhysicsStep()
    {
        if (m_kickDelay >= 0)
        {
            m_kickDelay -= World.Clock.Delta;
            if (m_kickDelay <= 0)
            {
                m_kickDelay = -1;
                Kick();
            }
        }
        else if (m_constantKick)
        {
            Kick();
        }
        else
        {
            IsIdle = true;
        }
    }

    private void Kick()
    {
        float scale = Transform.WorldScale.Z;
        int count = World.Physics.OverlapSphere(Transform.Position, m_kickSphereRadius * scale, m_found, Layers.Mask(Layers.Interactible));
        for (int i = 0; i < count; i++)
            if (m_found[i]!.SceneObject.Get<Beacon>()?.GetOwner()?.Get<RigidBody>() is { IsKinematic: false } body && body != m_myBody)
                body.AddForce((m_kickDir * m_kickForce.X + Transform.Up * m_kickForce.Y) * scale, ForceMode.Impulse);
    }
}
