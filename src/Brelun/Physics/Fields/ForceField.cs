namespace Brelun.Physics;

/// <summary>What all gravity fields share: their settings, the bodies inside, and what they do to them.</summary>
public abstract class ForceField : Component, I_ForceField
{
    /// <summary>
    /// The most that can be set: metres, metres a second squared, and the part of its speed that a body loses in a second. With more, others could send a
    /// field in which nothing drives or falls.
    /// </summary>
    public const float k_farthestReach = 4, k_mostStrength = 10, k_mostDrag = 5;

    private const float k_leastDrag = 0.001f;

    private static readonly int s_beaconLayers = Layers.Mask(Layers.Interactible, Layers.DisabledBeacon);

    /// <summary>How far the field reaches, in world units.</summary>
    protected float m_range = 1;

    /// <summary>The acceleration that the field gives, at its strongest.</summary>
    protected float m_force = 0.9f;

    protected bool m_antiGravity;
    protected ForceField_Force_Type m_forceType;

    private readonly Collider?[] m_collidersInside = new Collider?[30];
    private readonly List<PhysicsComponent> m_componentsUnderOurInfluence = [];
    private float m_drag;
    private float m_aDrag;
    private ForceFieldVisual? m_gravityFieldVisual;

    public virtual bool SetRange(float range)
    {
        m_range = MathF.Min(MathF.Abs(range), k_farthestReach);
        PlaceVisual();
        return true;
    }

    public float GetRange() => m_range;
    public void SetStrength(float strength) => m_force = Math.Clamp(strength, -k_mostStrength, k_mostStrength);
    public float GetStrength() => m_force;
    public void SetForceType(ForceField_Force_Type forceType) => m_forceType = forceType;
    public ForceField_Force_Type GetForceType() => m_forceType;
    public virtual void SetOrientation(ForceField_Orientation orientation) { }
    public virtual ForceField_Orientation GetOrientation() => ForceField_Orientation.UP;

    public void SetAntigravity(bool isAntigravity)
    {
        m_antiGravity = isAntigravity;
        m_gravityFieldVisual.OrNull()?.UpdateSettings();
    }

    public bool GetAntigravity() => m_antiGravity;
    public void SetAngularDrag(float drag) => m_aDrag = MathF.Min(drag, k_mostDrag);
    public float GetAngularDrag() => m_aDrag;
    public void SetDrag(float drag) => m_drag = MathF.Min(drag, k_mostDrag);
    public float GetDrag() => m_drag;

    public void ShowVisualField(bool show)
    {
        if (!show)
        {
            m_gravityFieldVisual.OrNull()?.SceneObject.Destroy();
            m_gravityFieldVisual = null;
            return;
        }
        if (!m_gravityFieldVisual.IsAlive())
        {
            m_gravityFieldVisual = World.Instantiate(VisualTemplate, SceneObject).Get<ForceFieldVisual>()!;
            m_gravityFieldVisual.ConfigureWith(this);
        }
        PlaceVisual();
    }

    public virtual void ScaleChanged(float newScale) { }
    public virtual void ObjectReadyStateChanged(bool isReady) { }
    public abstract ForceField_Type GetFieldType();
    public void DestroyComponent() => Destroy();

    protected abstract Template VisualTemplate { get; }

    /// <summary>The reach in the object's own frame; null while it isn't known.</summary>
    protected abstract Bounds? Reach { get; }

    protected void PlaceVisual()
    {
        if (!m_gravityFieldVisual.IsAlive() || Reach is not { } reach)
            return;
        m_gravityFieldVisual.Transform.LocalPosition = reach.Center;
        m_gravityFieldVisual.Transform.LocalScale = reach.Size;
    }

    protected override void OnDestroyed() => ShowVisualField(false);

    /// <summary>Fills the span with the colliders in the field's reach.</summary>
    protected abstract int FindColliders(Span<Collider?> results, int mask);

    /// <summary>Finds out where the field itself is, once for all bodies.</summary>
    protected abstract void BeginStep();

    /// <summary>Whether the field reaches a place, and how it pulls there.</summary>
    protected abstract bool Reaches(Vector3 position, out Vector3 pull);

    protected override void OnFrame()
    {
        m_componentsUnderOurInfluence.Clear();
        int count = FindColliders(m_collidersInside, s_beaconLayers);
        foreach (Collider? collider in m_collidersInside.AsSpan(0, count))
            // Nothing pulls itself, nor the group that it is part of.
            if (collider!.Body?.Get<PhysicsComponent>() is { } physics && !SceneObject.IsBelow(physics.SceneObject) && !m_componentsUnderOurInfluence.Contains(physics))
                m_componentsUnderOurInfluence.Add(physics);
    }

    protected override void OnPhysicsStep()
    {
        if (m_componentsUnderOurInfluence.Count == 0)
            return;
        BeginStep();
        float time = World.Clock.Delta;
        foreach (PhysicsComponent physics in m_componentsUnderOurInfluence)
        {
            if (physics.IsDestroyed() || !Reaches(physics.GetWorldCenterOfMass(), out Vector3 pull))
                continue;
            physics.ExternalGravityTick(m_antiGravity ? -pull : pull);
            if (m_drag > k_leastDrag)
                physics.SetVelocity_FixedUpdate(physics.GetVelocity() * MathF.Max(0, 1 - time * m_drag));
            if (m_aDrag > k_leastDrag)
                physics.SetAngularVelocity_FixedUpdate(physics.GetAngularVelocity() * MathF.Max(0, 1 - time * m_aDrag));
        }
    }

    /// <summary>Strength at a distance, of which the field has a largest one.</summary>
    protected float GetForceAt(float distance, float range) =>
        m_forceType == ForceField_Force_Type.CONSTANT ? m_force : m_force * (1 - distance * distance / (range * range));
}
