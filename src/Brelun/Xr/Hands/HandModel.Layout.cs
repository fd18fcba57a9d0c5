using Platform.Xr;

namespace Brelun.Xr;

public sealed partial class HandModel
{
    /// <summary>Adds a hand so that its index finger points along the z axis of the object that is being built.</summary>
    internal static HandModel AddTo(BuildScope scope, bool isLeft)
    {
        Pose wrist = WristOfPointer(isLeft);
        SceneObject hand = scope.Child("Hand", wrist.Position, wrist.Rotation);
        var bones = new SceneObject[HandSkeleton.k_boneCount];
        for (int i = 0; i < bones.Length; i++)
            bones[i] = scope.Child($"Bone {i}", parent: hand);
        return hand.Add<HandModel>(model =>
        {
            model.m_isLeft = isLeft;
            model.m_bones = bones;
        });
    }
}
