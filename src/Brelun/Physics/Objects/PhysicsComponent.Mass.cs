namespace Brelun.Physics;

/// <summary>Mass, its centre and its tensor, and how they follow the object's scale.</summary>
public sealed partial class PhysicsComponent
{
    /// <summary>Times the room's gravity: far more than anybody chooses. With much more a toy goes through the table.</summary>
    private const float k_mostGravity = 20;

    private bool m_tensorOverride;

    /// <summary>The tensor set by hand, for a kilogram at scale 1, and where the centre was then.</summary>
    private Vector3 m_unscaledTensor;
    private Vector3 m_tensorCGPos;

    /// <summary>The centre of mass was moved by a change of scale, and is to be settled when the hand lets go.</summary>
    private bool m_centerOfMassChanged;
    private Vector3 m_currentCenterOfMass;

    private bool IsCenterOfMassSet => m_unscaledCenterOfMass.Value is not null;

    /// <summary>Centre of mass in the object's frame, at the present scale.</summary>
    public Vector3 GetCenterOfMass()
    {
        if (!m_myBody.IsAlive())
            Log.Error("I was asked for the center of mass but i have no body!");
        else if (!IsCenterOfMassSet && !m_isBeingInteractedWith)
            m_currentCenterOfMass = m_myBody.CenterOfMass;
        return m_currentCenterOfMass;
    }

    public Vector3 GetWorldCenterOfMass() => GetRigidBody().Position + GetRigidBody().Rotation.Rotate(GetCenterOfMass());

    public void SetCenterOfMass(Vector3 centerOfMass)
    {
        if (!m_myInteractible.IsAlive())
            Log.Error("Why are we doing this without an interactible?");
        m_currentCenterOfMass = centerOfMass;
        GetRigidBody().CenterOfMass = centerOfMass;
        m_unscaledCenterOfMass.Set(centerOfMass / CurrentScale);
    }

    public void ResetCenterOfMass()
    {
        if (IsCenterOfMassSet)
            m_unscaledCenterOfMass.Set(null);
    }

    public bool IsOverridingIntertiaTensor() => m_tensorOverride;
    public Vector3 GetInertiaTensor() => GetRigidBody().InertiaTensor;

    public void SetInertiaTensorOverride(Vector3 tensor)
    {
        m_tensorOverride = true;
        GetRigidBody().InertiaTensor = tensor;
        if (!m_myInteractible.IsAlive())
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
        if (m_unscaledCenterOfMass.Value is { } center)
            GetRigidBody().CenterOfMass = center * newScale;
        m_gravitationalField.OrNull()?.ScaleChanged(newScale);
        ApplyScaledGravity(newScale);
    }

    /// <summary>Keeps the mass when the model itself became larger or smaller while the object kept its size.</summary>
    [Notice]
    private void InteractibleModelScaleReset(Vector2 scales)
    {
        float change = scales.X / scales.Y;
        SetMassAtFullScale(change * m_massFullScale.Value);
        m_currentCenterOfMass *= change;
        m_centerOfMassChanged = true;
        EvaluateCenterOfMassChange();
    }

    private void ApplyScale(float scale)
    {
        ApplyMass(scale);
        ApplyDrags();
        ApplyScaledGravity(scale);
        if (m_unscaledCenterOfMass.Value is not { } center)
            return;
        GetRigidBody().CenterOfMass = center * scale;
        m_currentCenterOfMass = m_myBody!.CenterOfMass;
    }

    private void ApplyMass(float scale) => GetRigidBody().Mass = m_massFullScale.Value * scale;

    private void ApplyDrags() => (GetRigidBody().Drag, GetRigidBody().AngularDrag) = (m_unscaledDrag.Value, m_unscaledAngularDrag.Value);

    private void ApplyScaledGravity(float scale)
    {
        if (m_scaleGravity.Value)
            m_currentGravityIntensity = GetScaledGravityIntensity(scale);
    }

    private void ApplyGravityIntensity()
    {
        // What was enlarged keeps what its scale gave it.
        float most = MathF.Max(k_mostGravity, GetScaledGravityIntensity(CurrentScale));
        if (!m_scaleGravity.Value)
            m_currentGravityIntensity = Math.Clamp(m_gravityIntensity.Value, -most, most);
    }

    private void ScaleTensor(float newScale, float deltaScale)
    {
        float mass = m_myBody!.Mass;
        Vector3 way = m_myBody.CenterOfMass * deltaScale - m_tensorCGPos, square = way * way;
        m_myBody.InertiaTensor = m_unscaledTensor * (mass * newScale * newScale)
            + mass * new Vector3(square.Y + square.Z, square.X + square.Z, square.X + square.Y);
    }

    private void ApplyCenterOfMass()
    {
        if (m_unscaledCenterOfMass.Value is { } center)
            GetRigidBody().CenterOfMass = center * CurrentScale;
        else
            GetRigidBody().ResetCenterOfMass();
        m_currentCenterOfMass = m_myBody!.CenterOfMass;
    }

    private void EvaluateCenterOfMassChange()
    {
        if (!m_centerOfMassChanged)
            return;
        m_centerOfMassChanged = false;
        if (!IsCenterOfMassSet)
            m_currentCenterOfMass = GetRigidBody().CenterOfMass;
        else if (m_myNetview.OrNull() is not { IsMine: false })
            SetCenterOfMass(m_currentCenterOfMass);
    }
}
