namespace Platform.Physics;

/// <summary>
/// How well a tyre grips: up to the first slip as well as its value says, then less and less down to the last one.
/// Slip is the speed of the tyre over the ground as a part of the car's own speed; values are parts of the load.
/// </summary>
public readonly record struct WheelFriction(float ExtremumSlip, float ExtremumValue, float AsymptoteSlip, float AsymptoteValue)
{
    /// <summary>Below this speed slip counts as if the car moved so fast.</summary>
    private const float k_slowest = 0.5f;

    public static WheelFriction Forward { get; } = new(0.4f, 1, 0.8f, 0.5f);
    public static WheelFriction Sideways { get; } = new(0.2f, 1, 0.5f, 0.75f);

    internal float GripAt(float slipSpeed, float speed)
    {
        float slip = MathF.Abs(slipSpeed) / MathF.Max(MathF.Abs(speed), k_slowest);
        return Scalar.Lerp(ExtremumValue, AsymptoteValue, Scalar.InverseLerp(ExtremumSlip, AsymptoteSlip, slip));
    }
}
