namespace Brelun.Xr;

/// <summary>The order in which a hand's bones are given to its models.</summary>
public static class HandBones
{
    public const int k_count = 24;
    public const int k_wrist = 0;
    public const int k_jointsPerFinger = 4;

    // Root, two joints and tip.
    private static readonly int[][] s_fingers = [[2, 4, 5, 19], [6, 7, 8, 20], [9, 10, 11, 21], [12, 13, 14, 22], [16, 17, 18, 23]];

    /// <summary>Number of a joint's bone, thumb first: the joint at the root, the two after it, and the tip.</summary>
    public static int Of(int finger, int joint) => s_fingers[finger][joint];
}
