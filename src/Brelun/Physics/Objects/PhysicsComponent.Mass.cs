namespace Brelun.Physics;

/// <summary>Mass, its centre and its tensor, and how they follow the object's scale.</summary>
public sealed partial class PhysicsComponent
{
    private bool m_tensorOverride;

    /// <summary>The tensor set by hand, for a kilogram at scale 1, and where the centre was then.</summary>
    private Vector3 m_unscaledTensor;
    private Vector3 m_tensorCGPos;

    private bool m_centerOfMassOverride;

    /// <summary>Moved by a change of scale, and to be settled when the hand lets go.</summary>
    private bool m_centerOfMassChanged;
    private Vector3 m_unscaledCenterOfMass;
    private Vector3 m_currentCenterOfMass;

    /// <summary>In the object's frame, at the present scale.</summary>
    public Vector3 GetCenterOfMass()
    {
        if (!m_myBody.IsAlive())
            Log.Error("I was asked for the center of mass but i have no body!");
        else if (!m_centerOfMassOverride && !m_isBeingInteractedWith)
            m_currentCenterOfMass = m_myBody.CenterOfMass;
        return m_currentCenterOfMass;
    }

    public Vector3 GetWorldCenterOfMass() => GetRigidBody().Position + GetRigidBody().Rotation.Rotate(GetCenterOfMass());

    public void SetCenterOfMass(Vector3 centerOfMass)
    {
        if (m_myInteractible is null)
            Log.Error("Why are we doing this without an interactible?");
        m_centerOfMassOverride = true;
        m_currentCenterOfMass = centerOfMass;
        m_unscaledCenterOfMass = centerOfMass / CurrentScale;
        GetRigidBody().CenterOfMass = centerOfMass;
        GetProperties()?.UpdateProperty(this, k_centerOfMassKey, m_unscaledCenterOfMass);
    }

    public void ResetCenterOfMass()
    {
        if (GetProperties() is not { } properties)
            return;
        if (properties.PropertyExists(this, k_centerOfMassKey))
            properties.UpdateProperty(this, k_centerOfMassKey, null);
        else if (m_centerOfMassOverride)
            Log.Error("How did we not have a center of mass property yet we were set as overriding the center of mass?");
    }

    public bool IsOverridingIntertiaTensor() => m_tensorOverride;
    public Vector3 GetInertiaTensor() => GetRigidBody().InertiaTensor;

    public void SetInertiaTensorOverride(Vector3 tensor)
    {
        m_tensorOverride = true;
        GetRigidBody().InertiaTensor = tensor;
        if (m_myInteractible is null)
        {
            Log.Error("No interactible when calculate unscaled tensor");
            return;
        }
        m_tensorCGPos = m_myBody!.CenterOfMass;
        m_unscaledTensor = tensor / m_myBody.Mass / (CurrentScale * CurrentScale);
    }

    public void ResetInertiaTensor()
    {
        m_tensorOverride = false;
        GetRigidBody().ResetInertiaTensor();
    }

    void I_InteractibleExtension.ScaleTo(float newScale, float deltaScale)
    {
        ApplyMass(newScale);
        ApplyDrags();
        m_currentCenterOfMass *= deltaScale;
        m_centerOfMassChanged = true;
        if (m_tensorOverride)
            ScaleTensor(newScale, deltaScale);
        m_gravitationalField?.ScaleChanged(newScale);
        if (m_scaleGravity)
            m_gravityIntensity = GetScaledGravityIntensity(newScale);
    }

    /// <summary>The model itself became larger or smaller while the object kept its size: so it keeps its mass.</summary>
    [Notice]
    private void InteractibleModelScaleReset(Vector2 scales)
    {
        float change = scales.X / scales.Y;
        SetMassAtFullScale(change * m_massFullScale);
        m_currentCenterOfMass *= change;
        m_centerOfMassChanged = true;
        EvaluateCenterOfMassChange();
    }

    private void ApplyScale(float scale)
    {
        ApplyMass(scale);
        ApplyDrags();
        if (m_scaleGravity)
            m_gravityIntensity = GetScaledGravityIntensity(scale);
        if (!m_centerOfMassOverride)
            return;
        GetRigidBody().CenterOfMass = m_unscaledCenterOfMass * scale;
        m_currentCenterOfMass = m_myBody!.CenterOfMass;
    }

    private void ApplyMass(float scale) => GetRigidBody().Mass = m_massFullScale * scale;

    private void ApplyDrags() => (GetRigidBody().Drag, GetRigidBody().AngularDrag) = (m_unscaledDrag, m_unscaledAngularDrag);

    private void ScaleTensor(float newScale, float deltaScale)
    {
        float mass = m_myBody!.Mass;
        Vector3 way = m_myBody.CenterOfMass * deltaScale - m_tensorCGPos, square = way * way;
        m_myBody.InertiaTensor = m_unscaledTensor * (mass * newScale * newScale)
            + mass * new Vector3(square.Y + square.Z, square.X + square.Z, square.X + square.Y);
    }

    private void ApplyCenterOfMass(PropertyTable changed)
    {
        if (!changed.TryGetValue(k_centerOfMassKey, out object? value))
            return;
        m_centerOfMassOverride = value is not null && changed.Take(k_centerOfMassKey, ref m_unscaledCenterOfMass);
        if (m_centerOfMassOverride)
            GetRigidBody().CenterOfMass = m_unscaledCenterOfMass * CurrentScale;
        else
            GetRigidBody().ResetCenterOfMass();
        m_currentCenterOfMass = m_myBody!.CenterOfMass;
    }

    private void EvaluateCenterOfMassChange()
    {
        if (!m_centerOfMassChanged)
            return;
        m_centerOfMassChanged = false;
        if (!m_centerOfMassOverride)
            m_currentCenterOfMass = GetRigidBody().CenterOfMass;
        else if (GetProperties() is not null)
            SetCenterOfMass(m_currentCenterOfMass);
    }
}
