namespace Platform.Xr;

/// <summary>
/// The joints of a hand of usual size. A right hand's frame has its origin at the wrist, z to the fingers, y out of
/// the back and the thumb at -x; a left hand is its mirror.
/// </summary>
public static class HandSkeleton
{
    public const int k_bonesPerFinger = 5;
    public const int k_boneCount = 25;

    // Bend of the three joints, then the sideways spread, in degrees.
    private static readonly Finger[] s_fingers =
    [
        new(new(-0.030f, 0.003f, 0.090f), new(0.040f, 0.025f, 0.019f), Rest: new(14, 20, 12, -7), Point: new(3, 6, 4, -3), Pinch: new(44, 50, 24, -2),
            Fist: new(76, 98, 46, -1)),
        new(new(-0.009f, 0.005f, 0.094f), new(0.044f, 0.028f, 0.020f), Rest: new(19, 25, 14, -1), Point: new(74, 96, 44, 0),
            Pinch: new(24, 30, 16, 2), Fist: new(80, 100, 46, 0)),
        new(new(0.012f, 0.0035f, 0.090f), new(0.041f, 0.026f, 0.019f), Rest: new(24, 29, 16, 5), Point: new(78, 98, 46, 2), Pinch: new(18, 26, 14, 8),
            Fist: new(82, 100, 46, 1)),
        new(new(0.0315f, -0.0005f, 0.081f), new(0.032f, 0.020f, 0.017f), Rest: new(27, 31, 18, 12), Point: new(80, 96, 46, 5),
            Pinch: new(12, 22, 12, 16), Fist: new(84, 98, 46, 3)),
    ];

    private static readonly Vector3 s_thumbRoot = new(-0.025f, -0.006f, 0.025f);
    private static readonly Vector3 s_thumbBones = new(0.044f, 0.031f, 0.023f);

    // Pitch, yaw and roll of the first bone; then the bends of the two others.
    private static readonly (Vector3 Turn, Vector2 Bends) s_thumbRest = (new(20, -40, 45), new(14, 18));
    private static readonly (Vector3 Turn, Vector2 Bends) s_thumbPoint = (new(20, -30, 52), new(16, 26));
    private static readonly (Vector3 Turn, Vector2 Bends) s_thumbPinch = (new(21, -34, 57), new(37, 39));
    private static readonly (Vector3 Turn, Vector2 Bends) s_thumbFist = (new(26, -22, 57), new(39, 40));

    private readonly record struct Finger(Vector3 Root, Vector3 Bones, Vector4 Rest, Vector4 Point, Vector4 Pinch, Vector4 Fist);

    /// <summary>
    /// Joints in the wrist's frame, five a finger, thumb first. A finger begins at its root in the palm; the thumb's
    /// first joint is the wrist itself. The shares of the gestures add up to 1 at most, the rest hand fills up.
    /// </summary>
    public static void Bend(bool isLeft, float point, float pinch, float fist, Span<Pose> bones)
    {
        float rest = MathF.Max(1 - point - pinch - fist, 0);
        PlaceThumb(rest, point, pinch, fist, bones[..k_bonesPerFinger]);
        for (int i = 0; i < s_fingers.Length; i++)
        {
            Finger finger = s_fingers[i];
            Vector4 angles = finger.Rest * rest + finger.Point * point + finger.Pinch * pinch + finger.Fist * fist;
            PlaceFinger(finger, angles, bones.Slice((i + 1) * k_bonesPerFinger, k_bonesPerFinger));
        }
        if (!isLeft)
            return;
        foreach (ref Pose bone in bones)
            bone = Mirror(bone);
    }

    internal static void Place(SimulatedHand hand, Span<Pose> bones)
    {
        float fist = hand.Has(HandButtons.Grab) ? 1 : 0;
        float pinch = hand.Trigger * (1 - fist);
        float point = hand.IsTouching ? 1 - fist - pinch : 0;
        Bend(hand.IsLeft, point, pinch, fist, bones);
        Quaternion palm = hand.Pose.Rotation * hand.PalmTurn;
        var wrist = new Pose(hand.Pose.Position - palm.Rotate(FindWeb(bones)), palm);
        foreach (ref Pose bone in bones)
            bone = wrist.ToWorld(bone);
    }

    /// <summary>Finds the tip of the stretched index finger, in the hand's frame.</summary>
    internal static Vector3 FindFingertip(SimulatedHand hand)
    {
        Span<Pose> bones = stackalloc Pose[k_boneCount];
        Bend(hand.IsLeft, point: 1, pinch: 0, fist: 0, bones);
        return hand.PalmTurn.Rotate(bones[2 * k_bonesPerFinger - 1].Position - FindWeb(bones));
    }

    /// <summary>The middle between thumb and index, from which a hand points however they bend.</summary>
    private static Vector3 FindWeb(ReadOnlySpan<Pose> bones) => (bones[2].Position + bones[k_bonesPerFinger + 1].Position) / 2;

    private static void PlaceFinger(Finger finger, Vector4 angles, Span<Pose> bones)
    {
        var joint = new Pose(finger.Root, Rotation.FromEuler(angles.X, angles.W, 0));
        bones[0] = new Pose(finger.Root with { Z = 0.025f }, Quaternion.Identity);
        bones[1] = joint;
        bones[2] = joint = Next(joint, finger.Bones.X, angles.Y);
        bones[3] = joint = Next(joint, finger.Bones.Y, angles.Z);
        bones[4] = Next(joint, finger.Bones.Z, 0);
    }

    private static void PlaceThumb(float rest, float point, float pinch, float fist, Span<Pose> bones)
    {
        Vector3 turn = s_thumbRest.Turn * rest + s_thumbPoint.Turn * point + s_thumbPinch.Turn * pinch + s_thumbFist.Turn * fist;
        Vector2 bends = s_thumbRest.Bends * rest + s_thumbPoint.Bends * point + s_thumbPinch.Bends * pinch + s_thumbFist.Bends * fist;
        var joint = new Pose(s_thumbRoot, Rotation.FromEuler(turn));
        bones[0] = Pose.Identity;
        bones[1] = joint;
        bones[2] = joint = Next(joint, s_thumbBones.X, bends.X);
        bones[3] = joint = Next(joint, s_thumbBones.Y, bends.Y);
        bones[4] = Next(joint, s_thumbBones.Z, 0);
    }

    private static Pose Next(Pose joint, float length, float bend) =>
        joint.ToWorld(new Pose(new Vector3(0, 0, length), Rotation.FromEuler(bend, 0, 0)));

    private static Pose Mirror(Pose pose) =>
        new(pose.Position with { X = -pose.Position.X }, new Quaternion(pose.Rotation.X, -pose.Rotation.Y, -pose.Rotation.Z, pose.Rotation.W));
}
