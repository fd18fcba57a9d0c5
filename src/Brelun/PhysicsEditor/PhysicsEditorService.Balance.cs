/*
 * Reads and changes the weight's place and the inertia of the edited thing. Reading takes the
 * world position of the weight, turns it into the thing's own axes and divides by the half sizes;
 * writing goes the opposite way. Both rest on GetBoundsInWorldUnits, and all changes go through
 * ChangeField. With nothing edited, the getters return zero or identity.
 */
namespace Brelun.PhysicsEditor;

/// <summary>Where the thing is and where its weight lies, as parts of its size: -1 to 1 from one face to the other.</summary>
public sealed partial class PhysicsEditorService
{
    public Vector3 GetEditObjectPosition() => m_objectBeingEdited.OrNull()?.Transform.Position ?? Vector3.Zero;
    internal Vector3 GetNearestPoint(Vector3 from) => Interactible?.GetNearestPoint(from) ?? GetEditObjectPosition();
    public Quaternion GetEditObjectRotation() => m_objectBeingEdited.OrNull()?.Transform.Rotation ?? Quaternion.Identity;
    public Vector3 GetCenterOfGravityWorldPos() => m_physicsComponent.OrNull()?.GetWorldCenterOfMass() ?? Vector3.Zero;

    /// <summary>The place of the weight, -1 to 1 on each axis. Pictures are flat: on that axis there is only one place, 0.</summary>
    public Vector3 GetCenterOfGravityNormalized()
    {
        // The component is tested first, so that asking with nothing edited logs no error.
        if (!m_physicsComponent.IsAlive() || !GetBoundsInWorldUnits(out Vector3 center, out Vector3 extents))
            return Vector3.Zero;
        Vector3 way = GetEditObjectRotation().Inverse().Rotate(GetCenterOfGravityWorldPos() - center);
        // With extents (0.2, 0.1, 0), an offset of (0.05, -0.1, 0) gives (0.25, -1, 0). Nothing is
        // clamped: a weight outside the bounds gives more than 1.
        for (int axis = 0; axis < 3; axis++)
            way = way.With(axis, extents[axis] == 0 ? 0 : way[axis] / extents[axis]);
        return way;
    }

    public void SetCenterOfGravityNormalized(Vector3 normalized)
    {
        if (!GetBoundsInWorldUnits(out Vector3 center, out Vector3 extents))
            return;
        // The centre of mass is set from the thing's origin, not from the middle of its bounds. If
        // the middle lies 0.1 above the origin and the half height is 0.2, then -1 gives -0.1.
        Vector3 fromOrigin = GetEditObjectRotation().Inverse().Rotate(center - GetEditObjectPosition());
        ChangeField(physics => physics.SetCenterOfMass(fromOrigin + extents * normalized));
    }

    public void ResetCenterOfGravity() => ChangeField(physics => physics.ResetCenterOfMass());

    /// <param name="extents">Along the thing's own axes.</param>
    public bool GetBoundsInWorldUnits(out Vector3 center, out Vector3 extents)
    {
        if (m_physicsComponent.IsAlive() && Interactible?.GetBeacon() is { } beacon)
        {
            Bounds bounds = beacon.GetBounds();
            center = beacon.Transform.ToWorldPoint(bounds.Center);
            // Half sizes, as long as the beacon is turned as the thing is.
            extents = GetEditObjectRotation().Inverse().Rotate(beacon.Transform.ToWorldPoint(bounds.Center + bounds.Extents) - center);
            return true;
        }
        // The extents become one, not zero, so dividing by them still works.
        Log.Error("failed to GetBeaconExtentsInWorldUnits");
        (center, extents) = (Vector3.Zero, Vector3.One);
        return false;
    }

    [Agreed]
    public void ResetTensor() => ChangeField(physics => physics.ResetInertiaTensor());
    [Agreed]
    public void SetTensor(Vector3 tensor) => ChangeField(physics => physics.SetInertiaTensorOverride(tensor));
    [Agreed]
    public Vector3 GetInertiaTensor() => m_physicsComponent.OrNull()?.GetInertiaTensor() ?? Vector3.Zero;
}
