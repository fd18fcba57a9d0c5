namespace Brelun.Physics;

/// <summary>Turns softly to where the user looks, freely or about one of its own axes.</summary>
public sealed class BillboardLerped : Component
{
    public enum Pivot { Free, X, Y }

    [Authored(optional: true)] public Pivot PivotAxis;

    /// <summary>Share of the way that it turns in a second.</summary>
    [Authored(optional: true)] public float m_lerpSpeed = 5;

    protected override void OnFrame()
    {
        Transform eye = GameCamera.main.Transform;
        Vector3 right = Transform.Right, up = Transform.Up;
        (Vector3 forward, Vector3 top) = PivotAxis switch
        {
            Pivot.Y => (eye.Forward.ProjectOnPlane(up).NormalisedOrZero(), up),
            Pivot.X => (eye.Forward.ProjectOnPlane(right).NormalisedOrZero(), Vector3.Cross(eye.Forward.ProjectOnPlane(right).NormalisedOrZero(), right)),
            _ => (eye.Forward, eye.Up),
        };
        if (forward != Vector3.Zero)
            Transform.Rotation = Transform.Rotation.LerpTo(Rotation.LookRotation(forward, top), m_lerpSpeed * World.Clock.FrameDelta);
    }
}
