namespace Brelun.Xr;

/// <summary>How much a hand is a fist, 0 to 1. One open finger is enough for none.</summary>
public static class PhysicsHandFistRule
{
    private const int k_fingers = 5;
    private const float k_leastFlex = 0.5f;

    /// <summary>How much shorter a closed finger is than a stretched one, from root to tip.</summary>
    private const float k_fullFlex = 0.5f;

    /// <summary>How far a fingertip is from the line between its root and the wrist, for an open and a closed finger.</summary>
    private const float k_openTip = 0.08f, k_closedTip = 0.035f;

    public static float FindStrength(ReadOnlySpan<Pose> bones)
    {
        float sum = 0;
        for (int finger = 1; finger < k_fingers; finger++)
        {
            if (FlexStrength(bones, finger) <= k_leastFlex)
                return 0;
            sum += PalmLineStrength(bones, finger);
        }
        return sum / (k_fingers - 1);
    }

    /// <summary>How far a finger is rolled up: 0 for a stretched one, 1 for one that is rolled up.</summary>
    private static float FlexStrength(ReadOnlySpan<Pose> bones, int finger)
    {
        float length = 0;
        for (int joint = 1; joint < HandBones.k_jointsPerFinger; joint++)
            length += Vector3.Distance(Joint(bones, finger, joint - 1), Joint(bones, finger, joint));
        float reach = Vector3.Distance(Joint(bones, finger, 0), Joint(bones, finger, HandBones.k_jointsPerFinger - 1));
        return length > 0 ? Math.Clamp((1 - reach / length) / k_fullFlex, 0, 1) : 0;
    }

    /// <summary>How near a fingertip is to the palm: 1 for one that lies in it.</summary>
    private static float PalmLineStrength(ReadOnlySpan<Pose> bones, int finger)
    {
        Vector3 root = Joint(bones, finger, 0), line = bones[HandBones.k_wrist].Position - root;
        Vector3 tip = Joint(bones, finger, HandBones.k_jointsPerFinger - 1) - root;
        float along = Math.Clamp(Vector3.Dot(tip, line) / MathF.Max(line.LengthSquared(), float.Epsilon), 0, 1);
        return Math.Clamp((k_openTip - Vector3.Distance(tip, line * along)) / (k_openTip - k_closedTip), 0, 1);
    }

    private static Vector3 Joint(ReadOnlySpan<Pose> bones, int finger, int joint) => bones[HandBones.Of(finger, joint)].Position;
}
