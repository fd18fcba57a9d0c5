/*
 * Keeps five surface values, bounce, two frictions and two combine modes, as shared values and
 * copies them into one material of its own. Setters and the start in OnCreated write the shared
 * values first and then call Apply, while getters read the material. Changes that arrive as
 * properties go through the shared values as well. The starting values are set before Join,
 * ShareFirst follows in OnStart, and Leave ends the sharing.
 */
namespace Brelun.Physics;

/// <summary>What an object's surface is like, on every peer: its colliders share one material that this changes.</summary>
public sealed class PhysicMaterialComponent : Component, I_PropertyClassComponent, I_NetworkComponent
{
    private readonly SharedValues m_shared;
    private readonly SharedValue<float> m_bouncyness;
    private readonly SharedValue<float> m_staticFriction;
    private readonly SharedValue<float> m_dynamicFriction;
    private readonly SharedValue<CombineMode> m_frictionCombine;
    private readonly SharedValue<CombineMode> m_bounceCombine;
    /// <summary>
    /// Stays the same object for the component's whole life: changes are written into it, so
    /// whoever holds it needn't fetch it again.
    /// </summary>
    private readonly PhysicMaterial m_customMaterial = new();

    /// <summary>The values to begin with; the room's default material unless a template sets one.</summary>
    [Authored(true)] public PhysicMaterial? m_defaultMaterial;

    public PhysicMaterialComponent()
    {
        m_shared = new SharedValues(this, isForOwner: true);
        // The zeros and Average last only until OnCreated sets the starting values.
        m_bouncyness = m_shared.Add("BO", 0f, Apply);
        m_staticFriction = m_shared.Add("SF", 0f, Apply);
        m_dynamicFriction = m_shared.Add("DF", 0f, Apply);
        m_frictionCombine = m_shared.Add("FC", CombineMode.Average, Apply);
        m_bounceCombine = m_shared.Add("BC", CombineMode.Average, Apply);
    }

    /// <summary>
    /// Gives out the material itself, not a copy. What is written to it directly doesn't reach the
    /// shared values, and the next Apply overwrites it.
    /// </summary>
    public PhysicMaterial GetMaterial() => m_customMaterial;

    public float GetBouncyness() => m_customMaterial.Bounciness;
    public float GetStaticFriction() => m_customMaterial.StaticFriction;
    public float GetDynamicFriction() => m_customMaterial.DynamicFriction;
    public int GetFrictionCombine() => (int)m_customMaterial.FrictionCombine;
    public int GetBounceCombine() => (int)m_customMaterial.BounceCombine;

    public void SetBouncyness(float bouncyness) => Change(m_bouncyness, bouncyness);
    public void SetStaticFriction(float friction) => Change(m_staticFriction, friction);
    public void SetDynamicFriction(float friction) => Change(m_dynamicFriction, friction);
    public void SetFrictionCombine(int mode) => ChangeMode(m_frictionCombine, mode);
    public void SetBounceCombine(int mode) => ChangeMode(m_bounceCombine, mode);

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT;
    public int GetDataModelVersion() => 0;
    public void OnPropertiesChanged(PropertyTable changed) => m_shared.Take(changed);

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        Log.Error("there is something wrong, we were asked to convert data but we are at version zero");
        return oldProperties;
    }

    bool I_NetworkComponent.RequiresViewSync() => false;
    void I_NetworkComponent.OnComponentAttached() { }
    void I_NetworkComponent.OnBeforeCompomentDestroy() { }

    protected override void OnCreated()
    {
        // Takes the template's material first, then the manager's, then a plain new one. Only its
        // values are read, so a default that several objects use stays unchanged.
        PhysicMaterial start = m_defaultMaterial ?? PhysicsManager.Instance.OrNull()?.m_defaultMaterial ?? new PhysicMaterial();
        m_bouncyness.Set(start.Bounciness);
        m_staticFriction.Set(start.StaticFriction);
        m_dynamicFriction.Set(start.DynamicFriction);
        m_frictionCombine.Set(start.FrictionCombine);
        m_bounceCombine.Set(start.BounceCombine);
        Apply();
        if (!m_shared.Join())
            Log.Error("A physic material has no property set");
    }

    protected override void OnStart() => m_shared.ShareFirst();

    protected override void OnDestroyed() => m_shared.Leave();

    /// <summary>
    /// Sets before it applies, as Apply reads the shared values. A getter called right after a
    /// setter thus gives the new value.
    /// </summary>
    private void Change<T>(SharedValue<T> setting, T value)
    {
        setting.Set(value);
        Apply();
    }

    /// <summary>
    /// A number that names no mode is logged and leaves both the shared value and the material as
    /// they were.
    /// </summary>
    private void ChangeMode(SharedValue<CombineMode> setting, int mode)
    {
        if (Enum.IsDefined((CombineMode)mode))
            Change(setting, (CombineMode)mode);
        else
            Log.Error($"invalid combine value: {mode}");
    }

    /// <summary>
    /// Copies all five values whichever has changed, so that one method serves every shared value.
    /// </summary>
    private void Apply()
    {
        m_customMaterial.Bounciness = m_bouncyness.Value;
        m_customMaterial.StaticFriction = m_staticFriction.Value;
        m_customMaterial.DynamicFriction = m_dynamicFriction.Value;
        m_customMaterial.FrictionCombine = m_frictionCombine.Value;
        m_customMaterial.BounceCombine = m_bounceCombine.Value;
    }
}
