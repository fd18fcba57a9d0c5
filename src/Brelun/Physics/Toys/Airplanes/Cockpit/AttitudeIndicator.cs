namespace Brelun.Physics;

/// <summary>A ball that stays level: before it the airplane's nose is seen to rise and fall.</summary>
public sealed class AttitudeIndicator : Component
{
    private Aircraft m_aircraft = null!;

    protected override void OnStart() => m_aircraft = SceneObject.GetAbove<Aircraft>()!;

    protected override void OnFrame()
    {
        Vector3 ahead = m_aircraft.Transform.Forward with { Y = 0 };
        if (ahead == Vector3.Zero)
            return;
        Transform.Rotation = Rotation.LookRotation(ahead);
        Vector3 turn = Transform.LocalRotation.ToEuler();
        Transform.LocalRotation = Rotation.FromEuler(turn with { X = -turn.X });
    }
}
