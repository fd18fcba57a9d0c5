namespace Brelun.Manipulation;

/// <summary>A soft shadow that goes where its thing goes and never turns with it.</summary>
[Agreed]
public sealed class ShadowBlob : Component
{
    /// <summary>The way from the thing to its shadow, along the axes of the room, whichever way the thing is turned.</summary>
    [Authored(optional: true)] public Vector3 offset;

    [Authored] public Template m_shadowPrefab = null!;

    private SceneObject? m_shad;

    protected override void OnStart() => m_shad = World.Instantiate(m_shadowPrefab, SceneObject.Parent);

    protected override void OnLateFrame() => m_shad.OrNull()?.Transform.Position = Transform.Position + offset;

    protected override void OnDestroyed() => m_shad.OrNull()?.Destroy();
}
