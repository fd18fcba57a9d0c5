/*
 * Sorts the five poses that a device reports for one finger into named joints. The map gives each
 * joint its place among those poses, and Update copies them into the key points.
 */
namespace Brelun.Xr;

/// <summary>Which of the bones that a device reports for a finger is which joint; -1 for none.</summary>
public readonly record struct BoneToIndexMap(int CMIndex, int MCPIndex, int PIPIndex, int DIPIndex, int TIPIndex);

public sealed class XRFinger(BoneToIndexMap map)
{
    private const int k_boneCount = 5;

    private readonly int[] m_indices = [map.CMIndex, map.MCPIndex, map.PIPIndex, map.DIPIndex, map.TIPIndex];
    /// <summary>
    /// A joint mapped to -1 is marked unsupported and skipped by Update, so its GetPose stays null.
    /// </summary>
    private readonly XRKeyPoint[] m_joints =
        [new(map.CMIndex >= 0), new(map.MCPIndex >= 0), new(map.PIPIndex >= 0), new(map.DIPIndex >= 0), new(map.TIPIndex >= 0)];

    public XRKeyPoint CM => m_joints[0];
    public XRKeyPoint MCP => m_joints[1];
    public XRKeyPoint PIP => m_joints[2];
    public XRKeyPoint DIP => m_joints[3];
    public XRKeyPoint Tip => m_joints[4];

    public void Update(ReadOnlySpan<Pose> bones)
    {
        // After a wrong count the joints keep their last poses.
        if (bones.Length != k_boneCount)
        {
            Log.Error("Error: Finger the number of bones returned was invalid.");
            return;
        }
        for (int i = 0; i < m_joints.Length; i++)
            if (m_indices[i] >= 0)
                m_joints[i].Populate(bones[m_indices[i]]);
    }
}
