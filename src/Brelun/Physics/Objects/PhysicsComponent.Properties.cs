/*
 * Holds the object's settings as shared values and carries each change over to the body and the
 * gravity field. The constructor ties a key, a starting value and a callback to each setting, and
 * OnPropertiesChanged hands incoming tables to the same set. The callbacks take no argument: they
 * read the values anew and work out the result with the current scale, pins or field. Tables of an
 * older data model go through PerformDataModelConversion.
 */
namespace Brelun.Physics;

/// <summary>What it shares, and what happens on every peer when that changes.</summary>
public sealed partial class PhysicsComponent
{
    private const int k_dataModelVersion = 7;

    private readonly SharedValues m_shared;

    // Templates may start with other values.
    public readonly SharedValue<float> m_massFullScale;
    public readonly SharedValue<bool> m_scaleGravity;
    public readonly SharedValue<float> m_gravityIntensity;
    public readonly SharedValue<CollisionQuality> m_collisionDetection;
    public readonly SharedValue<float> m_unscaledDrag;
    public readonly SharedValue<float> m_unscaledAngularDrag;

    /// <summary>Centre of mass at scale 1, if it isn't that of the colliders.</summary>
    public readonly SharedValue<Vector3?> m_unscaledCenterOfMass;

    private readonly SharedValue<bool> m_isFrozen;
    private readonly SharedValue<bool> m_isPositionPinned;
    /// <summary>
    /// Three flags in a vector, one per axis: anything but 0 blocks rotation about it, so (0, 1, 0)
    /// blocks Y alone.
    /// </summary>
    private readonly SharedValue<Vector3> m_rotationDisabledPinConstraints;

    private readonly SharedValue<ForceField_Type> m_gravitationFieldType;
    private readonly SharedValue<ForceField_Force_Type> m_gravitationFieldForceType;
    private readonly SharedValue<ForceField_Orientation> m_gravitationOrientation;
    private readonly SharedValue<float> m_gravReach;
    private readonly SharedValue<float> m_gravStr;
    private readonly SharedValue<float> m_gravDrag;
    private readonly SharedValue<float> m_gravAngularDrag;
    private readonly SharedValue<bool> m_gravAntigrav;

    public PhysicsComponent()
    {
        m_shared = new SharedValues(this, isForOwner: true);
        // The value is the mass at scale 1, so the callback multiplies: 2 at scale 3 gives the
        // body 6.
        m_massFullScale = m_shared.Add("UM", 1f, () => ApplyMass(CurrentScale));
        m_unscaledDrag = m_shared.Add("D", 0.05f, ApplyDrags);
        m_unscaledAngularDrag = m_shared.Add("AD", 0f, ApplyDrags);
        m_scaleGravity = m_shared.Add("SG", true, () => ApplyScaledGravity(CurrentScale));
        // The 0 has no effect while SG is on, since ApplyGravityIntensity then leaves the
        // intensity to the scale.
        m_gravityIntensity = m_shared.Add("GI", 0f, ApplyGravityIntensity);
        m_unscaledCenterOfMass = m_shared.Add<Vector3?>("CM", null, ApplyCenterOfMass);
        m_gravitationFieldType = m_shared.Add("GF", ForceField_Type.NONE, ApplyFieldType);
        m_gravReach = m_shared.Add("GR", 1f, ApplyFieldSettings);
        m_gravStr = m_shared.Add("GS", 1f, ApplyFieldSettings);
        m_gravDrag = m_shared.Add("GVD", 0f, ApplyFieldSettings);
        m_gravAngularDrag = m_shared.Add("GAD", 0f, ApplyFieldSettings);
        m_gravAntigrav = m_shared.Add("GA", false, ApplyFieldSettings);
        m_gravitationFieldForceType = m_shared.Add("GFT", default(ForceField_Force_Type), ApplyFieldSettings);
        m_gravitationOrientation = m_shared.Add("GD", default(ForceField_Orientation), ApplyFieldSettings);
        m_isPositionPinned = m_shared.Add("CPP", false, ApplyPins);
        m_rotationDisabledPinConstraints = m_shared.Add("CPR", Vector3.Zero, ApplyPins);
        // Forced, because a new quality leaves the kinematic state as it was, and
        // SetIsKinematicState would return before it reached the body.
        m_collisionDetection = m_shared.Add("CD", CollisionQuality.Continuous, () => SetIsKinematicState(force: true));
        m_isFrozen = m_shared.Add("FRO", false, () => SetIsKinematicState(force: false));
    }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT;
    public int GetDataModelVersion() => k_dataModelVersion;

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) =>
        PhysicsDataModel.Convert(oldVersion, oldProperties, Get<RigidBody>());

    public void OnPropertiesChanged(PropertyTable changed) => m_shared.Take(changed);

    private void ApplyPins()
    {
        GetPinConstraints(out bool blockX, out bool blockY, out bool blockZ);
        BodyConstraints before = m_bodyConstraints;
        m_bodyConstraints = (m_isPositionPinned.Value ? BodyConstraints.Position : 0)
            | (blockX ? BodyConstraints.RotationX : 0) | (blockY ? BodyConstraints.RotationY : 0) | (blockZ ? BodyConstraints.RotationZ : 0);
        // SetIsKinematicState resets the tensor only while some constraint remains, so letting go
        // of the last one is dealt with here. The reset also ends a tensor override.
        if (before != BodyConstraints.None && m_bodyConstraints == BodyConstraints.None)
            ResetInertiaTensor();
        // Forced, so that new constraints reach a body whose kinematic state is unchanged. A
        // kinematic body gets none until it moves by itself again.
        SetIsKinematicState(force: true);
    }

    private void ApplyFieldType()
    {
        // Without a field the left side is null, which doesn't equal NONE: the method then runs
        // on, but destroys nothing and leaves the field null.
        if (m_gravitationalField.OrNull()?.GetFieldType() == m_gravitationFieldType.Value)
            return;
        m_gravitationalField.OrNull()?.DestroyComponent();
        m_gravitationalField = m_gravitationFieldType.Value switch
        {
            ForceField_Type.NONE => null,
            ForceField_Type.SPHERE => SceneObject.Add<CircularGravity>(),
            _ => SceneObject.Add<FlatGravity>(),
        };
        // Settings that came while there was no field were only stored, so a new field must be
        // given them all now.
        ApplyFieldSettings();
        // Whether the field is shown is known to this peer only and must be passed on to the new
        // component.
        m_gravitationalField.OrNull()?.ShowVisualField(m_gravShowingField);
    }

    private void ApplyFieldSettings()
    {
        if (m_gravitationalField.OrNull() is not { } field)
            return;
        field.SetRange(m_gravReach.Value);
        field.SetStrength(m_gravStr.Value);
        field.SetAntigravity(m_gravAntigrav.Value);
        field.SetForceType(m_gravitationFieldForceType.Value);
        field.SetOrientation(m_gravitationOrientation.Value);
        field.SetDrag(m_gravDrag.Value);
        field.SetAngularDrag(m_gravAngularDrag.Value);
    }
}
