namespace Brelun.Xr;

/// <summary>A spring with a damper that pulls no harder than its force. Newtons, metres and seconds; newton metres where it turns.</summary>
public readonly record struct HandDrive(float Spring, float Damper, float MaxForce)
{
    /// <summary>Makes a spring from how fast it swings, in radians a second, and how quickly that dies away: 1 does not swing over.</summary>
    public static HandDrive FromFrequency(float mass, float naturalFrequency, float dampingRatio, float maxForce)
    {
        float spring = mass * naturalFrequency * naturalFrequency;
        return new HandDrive(spring, 2 * dampingRatio * MathF.Sqrt(spring * mass), maxForce);
    }

    internal float FrequencyOf(float mass) => MathF.Sqrt(Spring / mass);

    internal float RatioOf(float mass) => Spring > 0 ? Damper / (2 * MathF.Sqrt(Spring * mass)) : 1;

    /// <summary>The velocity after a step, worked out from the end of that step: no spring is too stiff for it.</summary>
    /// <param name="way">To where it pulls.</param>
    internal Vector3 Pull(Vector3 velocity, Vector3 way, float mass, float step)
    {
        Vector3 wanted = (velocity + way * (Spring * step / mass)) / (1 + step * (Damper + Spring * step) / mass);
        return velocity.MoveTowards(wanted, MaxForce * step / mass);
    }
}
