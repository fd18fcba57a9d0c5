namespace Brelun.Physics;

/// <summary>
/// The settings. Each setter keeps its value here; on the peer that owns the object it also goes to all peers and their
/// bodies.
/// </summary>
public sealed partial class PhysicsComponent
{
    /// <summary>How much gravity grows with the object's scale, so that large things don't seem to fall slowly.</summary>
    private const float k_gravityPerScale = 0.977945f;
    private const float k_gravityAtNoScale = 0.0220551f;

    private BodyConstraints m_bodyConstraints;
    private bool m_gravShowingField;

    /// <summary>The intensity of gravity that holds at present: the one that follows from the scale, or the one that was set.</summary>
    private float m_currentGravityIntensity
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            NoteGravityChanged();
        }
    }

    public void SetIsFrozen(bool isFrozen)
    {
        m_isFrozen.Set(isFrozen);
        SetIsKinematicState(force: false);
    }

    public void SetMassAtFullScale(float mass)
    {
        m_massFullScale.Set(mass);
        ApplyMass(CurrentScale);
    }

    public void SetMassAtCurrentScale(float mass)
    {
        if (mass < 0)
        {
            Log.Error("Invalid mass!");
            mass = -mass + 1e-9f;
        }
        if (!m_myInteractible.IsAlive())
            Log.Error("Can't set mass without interactible scale");
        SetMassAtFullScale(mass / CurrentScale);
    }

    public void SetScaleGravity(bool scaleGravity)
    {
        m_scaleGravity.Set(scaleGravity);
        // What the scale gave so far stays; unless it is written, a later change back to the old value would reach nobody.
        if (!scaleGravity)
            SetGravityIntensity(m_currentGravityIntensity);
    }

    public void SetCollisionDetectionMode(CollisionQuality mode)
    {
        m_collisionDetection.Set(mode);
        GetRigidBody().CollisionQuality = mode;
    }

    public void SetPinConstraints(bool pinPosition, bool blockX, bool blockY, bool blockZ)
    {
        m_isPositionPinned.Set(pinPosition);
        m_rotationDisabledPinConstraints.Set(new Vector3(blockX ? 1 : 0, blockY ? 1 : 0, blockZ ? 1 : 0));
    }

    /// <summary>Whether the position is pinned.</summary>
    public bool GetPinConstraints(out bool blockX, out bool blockY, out bool blockZ)
    {
        Vector3 blocked = m_rotationDisabledPinConstraints.Value;
        (blockX, blockY, blockZ) = (blocked.X != 0, blocked.Y != 0, blocked.Z != 0);
        return m_isPositionPinned.Value;
    }

    public void SetGravityIntensity(float intensity)
    {
        m_currentGravityIntensity = intensity;
        m_gravityIntensity.Set(intensity);
    }

    public void SetUnscaledDrag(float drag) => m_unscaledDrag.Set(drag);
    public void SetUnscaledAngularDrag(float drag) => m_unscaledAngularDrag.Set(drag);
    public void SetGravitationReach(float reach) => m_gravReach.Set(reach);
    public void SetGravitationStrength(float strength) => m_gravStr.Set(strength);
    public void SetGravitationDrag(float drag) => m_gravDrag.Set(drag);
    public void SetGravitationAngularDrag(float drag) => m_gravAngularDrag.Set(drag);
    public void SetIsAntigravityField(bool isAntigravity) => m_gravAntigrav.Set(isAntigravity);
    public void SetGravitationalFieldType(ForceField_Type type) => m_gravitationFieldType.Set(type);
    public void SetGravitationalFieldForceType(ForceField_Force_Type type) => m_gravitationFieldForceType.Set(type);
    public void SetGravitationalOrientation(ForceField_Orientation orientation) => m_gravitationOrientation.Set(orientation);

    /// <summary>Shows or hides the reach of the object's gravity field, on this peer only.</summary>
    public void SetShowGravitationalField(bool show)
    {
        m_gravShowingField = show;
        m_gravitationalField.OrNull()?.ShowVisualField(show);
    }

    public bool GetIsFrozen() => m_isFrozen.Value;
    [Agreed]
    public float GetMassAtFullScale() => m_massFullScale.Value;
    public float GetMassAtCurrentScale() => !m_myInteractible.IsAlive() ? GetRigidBody().Mass : m_massFullScale.Value * CurrentScale;
    public float GetGravityIntensity() => m_currentGravityIntensity;
    public float GetScaledGravityIntensity(float scale) => k_gravityPerScale * scale + k_gravityAtNoScale;
    public float GetUnscaledDrag() => m_unscaledDrag.Value;
    public float GetUnscaledAngularDrag() => m_unscaledAngularDrag.Value;
    public CollisionQuality GetCollisionDetectionMode() => m_collisionDetection.Value;
    public ForceField_Type GetGravitationalFieldType() => m_gravitationFieldType.Value;
    public ForceField_Force_Type GetGravitationalFieldForceType() => m_gravitationFieldForceType.Value;
    public ForceField_Orientation GetGravitationalOrientation() => m_gravitationOrientation.Value;
    public float GetGravitationReach() => m_gravReach.Value;
    public float GetGravitationStrength() => m_gravStr.Value;
    public float GetGravitationDrag() => m_gravDrag.Value;
    public float GetGravitationAngularDrag() => m_gravAngularDrag.Value;
    public bool GetIsAntigravityField() => m_gravAntigrav.Value;
}
