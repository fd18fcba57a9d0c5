namespace Brelun.Xr;

/// <summary>
/// The visible body part of a player. Its solid colliders give way for a moment around grabs and new things, so that
/// a hand does not knock away what it just let go.
/// </summary>
public partial class BodyPart3DModelRig : Component
{
    private const float k_spawnDistance = 0.35f;

    private readonly List<Collider> m_allColliders = [];
    private readonly Cooldown m_enableCollisionsCooldown = new();
    private Vector3 m_defaultModelScale = Vector3.One;
    private float m_lastWorldScale = 1;
    private bool m_initialized;
    private bool m_isActive = true;
    private bool m_physicsOn = true;
    private bool m_collisionsEnabled = true;
    private protected bool m_isGrabbing;

    protected override void OnCreated() => InitializeOnDemand();

    protected override void OnFrame()
    {
        if (!m_collisionsEnabled && !m_enableCollisionsCooldown.IsOnCooldown() && IsClearToEnableCollisions())
            EnableCollisions();
    }

    public void InitializeOnDemand()
    {
        if (m_initialized)
            return;
        m_initialized = true;
        m_defaultModelScale = Transform.LocalScale;
        foreach (Collider collider in SceneObject.GetAllBelow<Collider>(inactiveToo: true))
        {
            if (collider.IsTrigger)
                continue;
            collider.SceneObject.Layer = Layers.PlayerHands;
            m_allColliders.Add(collider);
        }
        EnableCollisions();
    }

    /// <summary>Whether the hand pushes something, or is about to.</summary>
    public virtual bool IsPhysicallyInteracting() => false;

    public virtual void AdjustForWorldScale(float worldScale)
    {
        if (Scalar.Approximately(worldScale, m_lastWorldScale))
            return;
        m_lastWorldScale = worldScale;
        Transform.LocalScale = m_defaultModelScale / worldScale;
    }

    public virtual void SetActive(bool isVisible)
    {
        m_isActive = isVisible;
        SetEnablePhysics(m_physicsOn);
    }

    public virtual void SetEnablePhysics(bool physicsEnabled)
    {
        m_physicsOn = physicsEnabled;
        SceneObject.SetActive(physicsEnabled && m_isActive);
    }

    public virtual bool IsClearToEnableCollisions() => true;

    /// <summary>Whether a hand that holds something may open.</summary>
    [Agreed]
    public virtual bool IsHandClearToReleaseGrab() => false;

    public virtual void EnableCollisions() => SetSolid(true);
    public virtual void DisableCollisions() => SetSolid(false);

    public virtual void GrabBegin() => m_isGrabbing = true;

    public virtual void GrabReleased()
    {
        m_isGrabbing = false;
        TempDisableCollisions(0.25f);
    }

    public virtual bool GetIsGrabbing() => m_isGrabbing;

    public virtual void PhysicsObjectSpawningAt(Vector3 worldPosition)
    {
        if (Vector3.Distance(PlaceOfHand, worldPosition) < k_spawnDistance)
            TempDisableCollisions(0.5f);
    }

    private protected virtual Vector3 PlaceOfHand => Transform.Position;

    /// <summary>Lets the hand go through things for so many seconds, and then until nothing is in the way.</summary>
    public void TempDisableCollisions(float howLong)
    {
        DisableCollisions();
        m_enableCollisionsCooldown.StartCooldown(howLong);
    }

    private void SetSolid(bool isSolid)
    {
        m_collisionsEnabled = isSolid;
        foreach (Collider collider in m_allColliders)
            collider.IsTrigger = !isSolid;
    }
}
