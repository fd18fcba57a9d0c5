namespace Brelun.Xr;

/// <summary>Faces the eyes, and grows with its distance from them, so that a small mark is still seen across the room.</summary>
public sealed class SteadySize : Component
{
    /// <summary>Up to here it has the size that it was made with.</summary>
    private const float k_nearDistance = 0.7f;

    private Vector3 m_ownScale;

    protected override void OnCreated() => m_ownScale = Transform.LocalScale;

    protected override void OnLateFrame()
    {
        Vector3 sight = Transform.Position - GameCamera.main.Transform.Position;
        Transform.Rotation = Rotation.LookRotation(sight);
        Transform.LocalScale = m_ownScale * MathF.Max(sight.Length() / k_nearDistance, 1);
    }
}
