namespace Brelun.UI;

/// <summary>An effect that removes itself.</summary>
public sealed class FloatingVFX : Component
{
    [Authored(optional: true)] public float m_duration = 0.5f;

    protected override void OnStart() => After(m_duration, SceneObject.Destroy);
}
