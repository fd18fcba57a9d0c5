namespace Brelun.Xr;

/// <summary>Grows with its distance from the eyes, so that a small mark is still seen across the room.</summary>
public sealed class SteadySize : Component
{
    /// <summary>Metres from the eyes up to which it has the size that it was made with.</summary>
    private const float k_nearDistance = 0.7f;

    /// <summary>Turns to the eyes, for marks that have a side for them.</summary>
    [Authored] internal bool m_facesEyes;

    private Vector3 m_ownScale;

    protected override void OnCreated() => m_ownScale = Transform.LocalScale;

    protected override void OnLateFrame()
    {
        if (m_facesEyes)
            GameUtils.TurnToEyes(Transform);
        float distance = Vector3.Distance(Transform.Position, GameCamera.main.Transform.Position);
        Transform.LocalScale = m_ownScale * MathF.Max(distance / k_nearDistance, 1);
    }
}
