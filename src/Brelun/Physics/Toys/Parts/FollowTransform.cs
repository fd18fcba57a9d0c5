namespace Brelun.Physics;

/// <summary>Comes softly to where another object is.</summary>
[Agreed]
public sealed class FollowTransform : Component
{
    [Authored(optional: true)] public SceneObject? m_target;

    /// <summary>Share of the way that it goes in a second.</summary>
    [Authored(optional: true)] public float m_speed = 5;

    protected override void OnFrame()
    {
        if (m_target.OrNull()?.Transform is not { } target)
            return;
        float share = World.Clock.FrameDelta * m_speed;
        Transform.SetPose(Transform.Position.LerpTo(target.Position, share), Transform.Rotation.LerpTo(target.Rotation, share));
    }
}
