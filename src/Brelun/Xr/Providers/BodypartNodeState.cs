namespace Brelun.Xr;

/// <summary>What a provider reports of one slot.</summary>
public sealed class BodypartNodeState
{
    /// <summary>Metres a second from which a hand is followed as closely as possible.</summary>
    private const float k_fastHand = 1;

    private const float k_slowestRate = 18;
    private const float k_fastestRate = 54;

    /// <summary>Smooths the pose, for a tracking that trembles.</summary>
    public bool shouldStabilize;

    public bool isTracked;
    public bool inPointingPose = true;
    public Vector3 effectivePosition;
    public Quaternion effectiveRotation = Quaternion.Identity;

    /// <summary>Takes over a tracked pose; parts that are not known stay as they were.</summary>
    public void Follow(Vector3? position, Quaternion? rotation, float frameTime)
    {
        float fraction = 1;
        if (shouldStabilize && position is { } wanted && frameTime > 0)
            fraction = FindRate(Vector3.Distance(wanted, effectivePosition) / frameTime) * frameTime;
        if (position is { } newPosition)
            effectivePosition = effectivePosition.LerpTo(newPosition, fraction);
        if (rotation is { } newRotation)
            effectiveRotation = effectiveRotation.LerpTo(newRotation, fraction);
    }

    /// <summary>How fast a pose is followed: the faster the hand, the less it may lag.</summary>
    private static float FindRate(float speed) => speed > k_fastHand ? k_fastestRate : Math.Clamp(speed * k_fastestRate, k_slowestRate, k_fastestRate);
}
