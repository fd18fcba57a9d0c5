namespace Brelun.Placing;

/// <summary>The line from the eyes through a point.</summary>
internal readonly struct Gaze(Vector3 point)
{
    /// <summary>Metres from the eyes at which a way counts as long as it is, and within which it counts no more than there.</summary>
    private const float k_usual = 1.2f, k_near = 0.5f;

    /// <summary>How much each metre counts by which a place is nearer to the eyes.</summary>
    private const float k_leap = 0.08f;

    private readonly Vector3 m_direction = Vector3.Normalize(point - GameCamera.main.Transform.Position);

    internal Vector3 Eye { get; } = GameCamera.main.Transform.Position;

    /// <summary>Metres from the line, as they are seen: near the eyes each one is a long way in the picture.</summary>
    internal float DistanceTo(Vector3 place) => (place - Eye).ProjectOnPlane(m_direction).Length() * k_usual / MathF.Max(Vector3.Distance(Eye, place), k_near)
        + k_leap * MathF.Max(Vector3.Dot(point - place, m_direction), 0);

    /// <summary>Where the line comes to a height, and how far it leans there; at the point itself where it hardly does.</summary>
    internal (Vector3 Place, Vector3 Lean) At(float height)
    {
        const float steepness = 0.1f;
        float way = (height - Eye.Y) / m_direction.Y;
        return MathF.Abs(m_direction.Y) > steepness && way > 0 ? (Eye + m_direction * way, m_direction with { Y = 0 }) : (point, m_direction with { Y = 0 });
    }
}
