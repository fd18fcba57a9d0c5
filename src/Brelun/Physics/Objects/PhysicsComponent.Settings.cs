namespace Brelun.Physics;

/// <summary>
/// The settings. Each setter keeps its value here; on the peer that owns the object it also goes to all peers, where
/// <see cref="OnPropertiesChanged"/> gives it to the body.
/// </summary>
public sealed partial class PhysicsComponent
{
    /// <summary>Gravity follows the size, so that large things don't seem to fall slowly.</summary>
    private const float k_gravityPerScale = 0.977945f;
    private const float k_gravityAtNoScale = 0.0220551f;

    /// <summary>Templates may start with other values.</summary>
    [Authored(true)] public float m_massFullScale = 1;
    [Authored(true)] public bool m_scaleGravity = true;
    [Authored(true)] public float m_gravityIntensity;
    [Authored(true)] public CollisionQuality m_collisionDetection = CollisionQuality.Continuous;
    [Authored(true)] public float m_unscaledDrag = 0.05f;
    [Authored(true)] public float m_unscaledAngularDrag;

    private bool m_isFrozen;
    private bool m_isPositionPinned;
    private Vector3 m_rotationDisabledPinConstraints;
    private BodyConstraints m_bodyConstraints;

    private ForceField_Type m_gravitationFieldType;
    private ForceField_Force_Type m_gravitationFieldForceType;
    private ForceField_Orientation m_gravitationOrientation;
    private float m_gravReach = 1;
    private float m_gravStr = 1;
    private float m_gravDrag;
    private float m_gravAngularDrag;
    private bool m_gravAntigrav;
    private bool m_gravShowingField;

    public void SetIsFrozen(bool isFrozen)
    {
        Change(ref m_isFrozen, isFrozen, k_frozenKey);
        SetIsKinematicState(force: false);
    }

    public void SetMassAtFullScale(float mass)
    {
        Change(ref m_massFullScale, mass, k_massKey);
        ApplyMass(CurrentScale);
    }

    public void SetMassAtCurrentScale(float mass)
    {
        if (mass < 0)
        {
            Log.Error("Invalid mass!");
            mass = -mass + 1e-9f;
        }
        if (m_myInteractible is null)
            Log.Error("Can't set mass without interactible scale");
        SetMassAtFullScale(mass / CurrentScale);
    }

    public void SetScaleGravity(bool scaleGravity)
    {
        Change(ref m_scaleGravity, scaleGravity, k_scaleGravityKey);
        // What the scale gave so far stays; unless it is written, a later change back to the old value would reach nobody.
        if (!scaleGravity)
            SetGravityIntensity(m_gravityIntensity);
    }

    public void SetCollisionDetectionMode(CollisionQuality mode)
    {
        m_collisionDetection = mode;
        GetProperties()?.UpdateProperty(this, k_collisionDetectionKey, (byte)mode);
        GetRigidBody().CollisionQuality = mode;
    }

    public void SetPinConstraints(bool pinPosition, bool blockX, bool blockY, bool blockZ)
    {
        Change(ref m_isPositionPinned, pinPosition, k_positionPinnedKey);
        Change(ref m_rotationDisabledPinConstraints, new Vector3(blockX ? 1 : 0, blockY ? 1 : 0, blockZ ? 1 : 0), k_rotationPinnedKey);
    }

    /// <summary>Whether the position is pinned.</summary>
    public bool GetPinConstraints(out bool blockX, out bool blockY, out bool blockZ)
    {
        Vector3 blocked = m_rotationDisabledPinConstraints;
        (blockX, blockY, blockZ) = (blocked.X != 0, blocked.Y != 0, blocked.Z != 0);
        return m_isPositionPinned;
    }

    public void SetGravityIntensity(float intensity) => Change(ref m_gravityIntensity, intensity, k_gravityIntensityKey);
    public void SetUnscaledDrag(float drag) => Change(ref m_unscaledDrag, drag, k_dragKey);
    public void SetUnscaledAngularDrag(float drag) => Change(ref m_unscaledAngularDrag, drag, k_angularDragKey);
    public void SetGravitationReach(float reach) => Change(ref m_gravReach, reach, k_fieldReachKey);
    public void SetGravitationStrength(float strength) => Change(ref m_gravStr, strength, k_fieldStrengthKey);
    public void SetGravitationDrag(float drag) => Change(ref m_gravDrag, drag, k_fieldDragKey);
    public void SetGravitationAngularDrag(float drag) => Change(ref m_gravAngularDrag, drag, k_fieldAngularDragKey);
    public void SetIsAntigravityField(bool isAntigravity) => Change(ref m_gravAntigrav, isAntigravity, k_fieldAntigravityKey);

    public void SetGravitationalFieldType(ForceField_Type type)
    {
        m_gravitationFieldType = type;
        GetProperties()?.UpdateProperty(this, k_fieldTypeKey, (byte)type);
    }

    public void SetGravitationalFieldForceType(ForceField_Force_Type type)
    {
        m_gravitationFieldForceType = type;
        GetProperties()?.UpdateProperty(this, k_fieldForceTypeKey, (byte)type);
    }

    public void SetGravitationalOrientation(ForceField_Orientation orientation)
    {
        m_gravitationOrientation = orientation;
        GetProperties()?.UpdateProperty(this, k_fieldOrientationKey, (byte)orientation);
    }

    /// <summary>On this peer only.</summary>
    public void SetShowGravitationalField(bool show)
    {
        m_gravShowingField = show;
        m_gravitationalField?.ShowVisualField(show);
    }

    public bool GetIsFrozen() => m_isFrozen;
    public float GetMassAtFullScale() => m_massFullScale;
    public float GetMassAtCurrentScale() => m_myInteractible is null ? GetRigidBody().Mass : m_massFullScale * CurrentScale;
    public float GetGravityIntensity() => m_gravityIntensity;
    public float GetScaledGravityIntensity(float scale) => k_gravityPerScale * scale + k_gravityAtNoScale;
    public float GetUnscaledDrag() => m_unscaledDrag;
    public float GetUnscaledAngularDrag() => m_unscaledAngularDrag;
    public CollisionQuality GetCollisionDetectionMode() => m_collisionDetection;
    public ForceField_Type GetGravitationalFieldType() => m_gravitationFieldType;
    public ForceField_Force_Type GetGravitationalFieldForceType() => m_gravitationFieldForceType;
    public ForceField_Orientation GetGravitationalOrientation() => m_gravitationOrientation;
    public float GetGravitationReach() => m_gravReach;
    public float GetGravitationStrength() => m_gravStr;
    public float GetGravitationDrag() => m_gravDrag;
    public float GetGravitationAngularDrag() => m_gravAngularDrag;
    public bool GetIsAntigravityField() => m_gravAntigrav;

    private void Change<T>(ref T field, T value, string key)
    {
        field = value;
        GetProperties()?.UpdateProperty(this, key, value);
    }
}
