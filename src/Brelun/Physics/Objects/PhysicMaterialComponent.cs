namespace Brelun.Physics;

/// <summary>What an object's surface is like, on every peer: its colliders share one material that this changes.</summary>
public sealed class PhysicMaterialComponent : Component, I_PropertyClassComponent, I_NetworkComponent
{
    private const string k_bouncynessKey = "BO";
    private const string k_staticFrictionKey = "SF";
    private const string k_dynamicFrictionKey = "DF";
    private const string k_frictionCombineKey = "FC";
    private const string k_bounceCombineKey = "BC";

    private PhysicMaterial m_customMaterial = new();
    private NetView? m_myNetview;
    private PropertyClass? m_myProperties;

    /// <summary>The values to begin with; the room's default material unless a template sets one.</summary>
    [Authored(true)] public PhysicMaterial? m_defaultMaterial;

    public PhysicMaterial GetMaterial() => m_customMaterial;

    public float GetBouncyness() => m_customMaterial.Bounciness;
    public float GetStaticFriction() => m_customMaterial.StaticFriction;
    public float GetDynamicFriction() => m_customMaterial.DynamicFriction;
    public int GetFrictionCombine() => (int)m_customMaterial.FrictionCombine;
    public int GetBounceCombine() => (int)m_customMaterial.BounceCombine;

    public void SetBouncyness(float bouncyness) => Change(k_bouncynessKey, bouncyness);
    public void SetStaticFriction(float friction) => Change(k_staticFrictionKey, friction);
    public void SetDynamicFriction(float friction) => Change(k_dynamicFrictionKey, friction);
    public void SetFrictionCombine(int mode) => Change(k_frictionCombineKey, mode);
    public void SetBounceCombine(int mode) => Change(k_bounceCombineKey, mode);

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT;
    public int GetDataModelVersion() => 0;
    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        Log.Error("there is something wrong, we were asked to convert data but we are at version zero");
        return oldProperties;
    }

    bool I_NetworkComponent.RequiresViewSync() => false;
    void I_NetworkComponent.OnComponentAttached() { }
    void I_NetworkComponent.OnBeforeCompomentDestroy() => LeaveProperties();

    public void OnPropertiesChanged(PropertyTable changed)
    {
        float bounciness = m_customMaterial.Bounciness, staticFriction = m_customMaterial.StaticFriction, dynamicFriction = m_customMaterial.DynamicFriction;
        changed.Take(k_bouncynessKey, ref bounciness);
        changed.Take(k_staticFrictionKey, ref staticFriction);
        changed.Take(k_dynamicFrictionKey, ref dynamicFriction);
        (m_customMaterial.Bounciness, m_customMaterial.StaticFriction, m_customMaterial.DynamicFriction) = (bounciness, staticFriction, dynamicFriction);
        m_customMaterial.FrictionCombine = TakeMode(changed, k_frictionCombineKey, m_customMaterial.FrictionCombine);
        m_customMaterial.BounceCombine = TakeMode(changed, k_bounceCombineKey, m_customMaterial.BounceCombine);
    }

    protected override void OnCreated()
    {
        PhysicMaterial start = m_defaultMaterial ?? PhysicsManager.Instance.OrNull()?.m_defaultMaterial ?? new PhysicMaterial();
        m_customMaterial = start.Copy();
        m_myProperties = Get<PropertyClass>();
        if (m_myProperties is null)
        {
            Log.Error("A physic material has no property set");
            return;
        }
        m_myNetview = Get<NetView>();
        m_myProperties.RegisterComponent(this);
    }

    protected override void OnStart() => GetProperties();

    protected override void OnDestroyed() => LeaveProperties();

    /// <summary>Where the owner writes; null on all other peers. The first use writes all values.</summary>
    private PropertyClass? GetProperties()
    {
        if (m_myProperties is null || m_myNetview is { IsMine: false })
            return null;
        if (!m_myProperties.HasInitializedValues(this))
            m_myProperties.SetProperties(this, new PropertyTable
            {
                [k_bouncynessKey] = GetBouncyness(),
                [k_staticFrictionKey] = GetStaticFriction(),
                [k_dynamicFrictionKey] = GetDynamicFriction(),
                [k_frictionCombineKey] = GetFrictionCombine(),
                [k_bounceCombineKey] = GetBounceCombine(),
            });
        return m_myProperties;
    }

    private void Change<T>(string key, T value) where T : struct
    {
        if (value is int mode && !IsMode(mode))
            return;
        OnPropertiesChanged(new PropertyTable { [key] = value });
        GetProperties()?.UpdateProperty(this, key, value);
    }

    private static CombineMode TakeMode(PropertyTable changed, string key, CombineMode mode)
    {
        int number = (int)mode;
        return changed.Take(key, ref number) && IsMode(number) ? (CombineMode)number : mode;
    }

    private static bool IsMode(int mode)
    {
        if (Enum.IsDefined((CombineMode)mode))
            return true;
        Log.Error($"invalid combine value: {mode}");
        return false;
    }

    private void LeaveProperties()
    {
        m_myProperties?.UnregisterComponent(this);
        m_myProperties = null;
    }
}
