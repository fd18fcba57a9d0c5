namespace Brelun.Xr;

/// <summary>Smooths a pose by distance, not by time: a tremble moves it little, a large motion is followed almost at once.</summary>
public sealed class HandStabilizer(float halfLifePos, float halfLifeDir)
{
    private bool m_isInitialized;

    /// <summary>A sample so far away moves it half the way. 0 follows every sample.</summary>
    public float HalfLifePosition { get; } = halfLifePos;

    /// <summary>A direction so far away turns it half the way, as a distance between unit vectors.</summary>
    public float HalfLifeDirection { get; } = halfLifeDir;

    public Vector3 StabilizedPosition { get; private set; }
    public Vector3 StabilizedForward { get; private set; }
    public Vector3 StabilizedUp { get; private set; }

    public Quaternion StabilizedRotation =>
        StabilizedForward.Length() < 0.00001f ? Quaternion.Identity : Rotation.LookRotation(StabilizedForward, StabilizedUp);

    public void AddSample(Vector3 position, Vector3 forward, Vector3 up)
    {
        if (m_isInitialized)
        {
            position = DynamicExpDecay(StabilizedPosition, position, HalfLifePosition);
            forward = DynamicExpDecay(StabilizedForward, forward, HalfLifeDirection);
            up = DynamicExpDecay(StabilizedUp, up, HalfLifeDirection);
        }
        Reset(position, forward, up);
    }

    public void Reset(Vector3 position, Vector3 forward, Vector3 up) =>
        (StabilizedPosition, StabilizedForward, StabilizedUp, m_isInitialized) = (position, forward, up, true);

    public static Vector3 DynamicExpDecay(Vector3 from, Vector3 to, float hLife) =>
        from + (to - from) * Math.Clamp(DynamicExpCoefficient(hLife, Vector3.Distance(from, to)), 0, 1);

    public static float DynamicExpCoefficient(float hLife, float delta) => hLife == 0 ? 1 : 1 - MathF.Pow(0.5f, delta / hLife);
}
