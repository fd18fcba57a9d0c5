namespace Brelun.Physics;

/// <summary>Wing tips that draw lines into the air in tight turns.</summary>
public sealed class ContrailEmitter : SmokeEmitter
{
    /// <summary>Acceleration from which on lines are drawn, in that of the room's gravity.</summary>
    [Authored(optional: true)] public float m_emitGforce = 1;

    private Vector3 m_lastFrameVelocity;

    protected override void OnPhysicsStep()
    {
        Vector3 velocity = Body.VelocityAt(Transform.Position), change = velocity - m_lastFrameVelocity;
        m_lastFrameVelocity = velocity;
        float gravity = Physics.GetGravity().Length();
        // Without gravity nothing is heavy.
        SetEmission(gravity > 0.01f && !Body.IsKinematic && !Body.IsSleeping
            && MathF.Abs(Vector3.Dot(change, Transform.Up)) > m_emitGforce * gravity * World.Clock.Delta);
    }
}
