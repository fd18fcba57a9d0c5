namespace Brelun.Physics;

public sealed partial class PhysicsComponent
{
    private const int k_dataModelVersion = 7;

    private const string k_frozenKey = "FRO";
    private const string k_massKey = "UM";
    private const string k_dragKey = "D";
    private const string k_angularDragKey = "AD";
    private const string k_scaleGravityKey = "SG";
    private const string k_gravityIntensityKey = "GI";
    private const string k_collisionDetectionKey = "CD";
    private const string k_positionPinnedKey = "CPP";
    private const string k_rotationPinnedKey = "CPR";
    private const string k_fieldTypeKey = "GF";
    private const string k_fieldForceTypeKey = "GFT";
    private const string k_fieldOrientationKey = "GD";
    private const string k_fieldReachKey = "GR";
    private const string k_fieldStrengthKey = "GS";
    private const string k_fieldDragKey = "GVD";
    private const string k_fieldAngularDragKey = "GAD";
    private const string k_fieldAntigravityKey = "GA";
    private const string k_centerOfMassKey = "CM";

    /// <summary>Where the owner writes; null on all other peers. The first use writes all values.</summary>
    public PropertyClass? GetProperties()
    {
        if (m_myProperties is null || m_myNetview is { IsMine: false })
            return null;
        if (!m_myProperties.HasInitializedValues(this))
            m_myProperties.SetProperties(this, new PropertyTable
            {
                [k_frozenKey] = m_isFrozen,
                [k_massKey] = m_massFullScale,
                [k_dragKey] = m_unscaledDrag,
                [k_angularDragKey] = m_unscaledAngularDrag,
                [k_scaleGravityKey] = m_scaleGravity,
                [k_gravityIntensityKey] = m_gravityIntensity,
                [k_collisionDetectionKey] = (byte)m_collisionDetection,
                [k_positionPinnedKey] = m_isPositionPinned,
                [k_rotationPinnedKey] = m_rotationDisabledPinConstraints,
                [k_fieldTypeKey] = (byte)m_gravitationFieldType,
                [k_fieldForceTypeKey] = (byte)m_gravitationFieldForceType,
                [k_fieldOrientationKey] = (byte)m_gravitationOrientation,
                [k_fieldReachKey] = m_gravReach,
                [k_fieldStrengthKey] = m_gravStr,
                [k_fieldDragKey] = m_gravDrag,
                [k_fieldAngularDragKey] = m_gravAngularDrag,
                [k_fieldAntigravityKey] = m_gravAntigrav,
            });
        return m_myProperties;
    }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT;
    public int GetDataModelVersion() => k_dataModelVersion;
    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) =>
        PhysicsDataModel.Convert(oldVersion, oldProperties, Get<RigidBody>());

    public void OnPropertiesChanged(PropertyTable changed)
    {
        bool isFrozenChanged = changed.Take(k_frozenKey, ref m_isFrozen);
        if (changed.Take(k_massKey, ref m_massFullScale))
            ApplyMass(CurrentScale);
        if (changed.Take(k_angularDragKey, ref m_unscaledAngularDrag) | changed.Take(k_dragKey, ref m_unscaledDrag))
            ApplyDrags();
        changed.Take(k_scaleGravityKey, ref m_scaleGravity);
        bool isQualityChanged = changed.TakeByte(k_collisionDetectionKey, ref m_collisionDetection);
        ApplyCenterOfMass(changed);
        ApplyFieldType(changed);
        bool arePinsChanged = changed.Take(k_positionPinnedKey, ref m_isPositionPinned) | changed.Take(k_rotationPinnedKey, ref m_rotationDisabledPinConstraints);
        if (arePinsChanged)
            ApplyPins();
        ApplyFieldSettings(changed);
        if (m_scaleGravity)
            m_gravityIntensity = GetScaledGravityIntensity(CurrentScale);
        else
            changed.Take(k_gravityIntensityKey, ref m_gravityIntensity);
        if (isFrozenChanged || isQualityChanged || arePinsChanged)
            SetIsKinematicState(force: isQualityChanged || arePinsChanged);
    }

    private void ApplyPins()
    {
        GetPinConstraints(out bool blockX, out bool blockY, out bool blockZ);
        BodyConstraints before = m_bodyConstraints;
        m_bodyConstraints = (m_isPositionPinned ? BodyConstraints.Position : 0)
            | (blockX ? BodyConstraints.RotationX : 0) | (blockY ? BodyConstraints.RotationY : 0) | (blockZ ? BodyConstraints.RotationZ : 0);
        if (before != BodyConstraints.None && m_bodyConstraints == BodyConstraints.None)
            ResetInertiaTensor();
    }

    private void ApplyFieldType(PropertyTable changed)
    {
        if (!changed.TakeByte(k_fieldTypeKey, ref m_gravitationFieldType) || m_gravitationalField?.GetFieldType() == m_gravitationFieldType)
            return;
        m_gravitationalField?.DestroyComponent();
        m_gravitationalField = m_gravitationFieldType switch
        {
            ForceField_Type.NONE => null,
            ForceField_Type.SPHERE => SceneObject.Add<CircularGravity>(),
            _ => SceneObject.Add<FlatGravity>(),
        };
        if (m_gravitationalField is not { } field)
            return;
        field.SetRange(m_gravReach);
        field.SetStrength(m_gravStr);
        field.SetAntigravity(m_gravAntigrav);
        field.ShowVisualField(m_gravShowingField);
        field.SetForceType(m_gravitationFieldForceType);
        field.SetOrientation(m_gravitationOrientation);
        field.SetDrag(m_gravDrag);
        field.SetAngularDrag(m_gravAngularDrag);
    }

    private void ApplyFieldSettings(PropertyTable changed)
    {
        I_ForceField? field = m_gravitationalField;
        if (changed.Take(k_fieldReachKey, ref m_gravReach))
            field?.SetRange(m_gravReach);
        if (changed.Take(k_fieldStrengthKey, ref m_gravStr))
            field?.SetStrength(m_gravStr);
        if (changed.Take(k_fieldDragKey, ref m_gravDrag))
            field?.SetDrag(m_gravDrag);
        if (changed.Take(k_fieldAngularDragKey, ref m_gravAngularDrag))
            field?.SetAngularDrag(m_gravAngularDrag);
        if (changed.Take(k_fieldAntigravityKey, ref m_gravAntigrav))
            field?.SetAntigravity(m_gravAntigrav);
        if (changed.TakeByte(k_fieldForceTypeKey, ref m_gravitationFieldForceType))
            field?.SetForceType(m_gravitationFieldForceType);
        if (changed.TakeByte(k_fieldOrientationKey, ref m_gravitationOrientation))
            field?.SetOrientation(m_gravitationOrientation);
    }
}
