/*
 * Adds a kinematic body to the object and moves it in physics steps: MovePosition and MoveRotation
 * hand their targets to the pending operations, which OnPhysicsStep carries out. Callers end the
 * loan with DestroyYourself, which removes the body before the component.
 */
namespace Brelun.Physics;

/// <summary>
/// Lends an object without physics a body for the time it is moved, so that it pushes what is in its way.
/// </summary>
public sealed class TempRigidbody : Component
{
    private RigidBody? m_tempRigidbody;
    private PendingRigidbodyFixedUpdateOps? m_pendingFixedUpdateOps;

    public void MovePosition(Vector3 newPosition) => m_pendingFixedUpdateOps?.MovePosition(newPosition);
    public void MoveRotation(Quaternion newRotation) => m_pendingFixedUpdateOps?.MoveRotation(newRotation);

    public void DestroyYourself()
    {
        // The body goes first and the field is cleared, so OnDestroyed finds nothing alive and
        // logs no error.
        m_tempRigidbody.OrNull()?.DestroyNow();
        m_tempRigidbody = null;
        m_pendingFixedUpdateOps?.FinishWith(Transform);
        DestroyNow();
    }

    protected override void OnCreated()
    {
        // With a body already present both fields stay null, so moves that still arrive are
        // ignored.
        if (Get<RigidBody>() is not null)
        {
            Log.Error("When TempRigidbody awakened it found a pre-existing Rigidbody!!");
            Destroy();
            return;
        }
        m_tempRigidbody = SceneObject.Add<RigidBody>(body =>
            (body.IsKinematic, body.IsInHand, body.UsesGravity, body.IsInterpolated, body.CollisionQuality) =
            (true, true, false, true, CollisionQuality.ContinuousSpeculative));
        m_pendingFixedUpdateOps = new PendingRigidbodyFixedUpdateOps(m_tempRigidbody);
    }

    protected override void OnPhysicsStep() => m_pendingFixedUpdateOps?.Operate();

    protected override void OnDestroyed()
    {
        if (!m_tempRigidbody.IsAlive())
            return;
        Log.Error("A TempRigidbody was destroyed before its body");
        m_tempRigidbody.DestroyNow();
    }
}
