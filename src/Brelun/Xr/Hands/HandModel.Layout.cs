/*
 * Builds the objects of a gloved hand: the palm at the wrist and beneath it one object for each
 * bone, which HandModel then moves.
 */
using Platform.Xr;

namespace Brelun.Xr;

public sealed partial class HandModel
{
    /// <summary>Adds a hand so that its index finger points along the z axis of its holder.</summary>
    internal static HandModel AddTo(SceneObject holder, bool isLeft)
    {
        Pose wrist = WristOfPointer(isLeft);
        SceneObject hand = holder.World.CreateObject("Hand", holder);
        hand.Transform.SetLocalPose(wrist.Position, wrist.Rotation);
        Show(hand, GloveMeshes.Palm(isLeft));
        var bones = new SceneObject[HandSkeleton.k_boneCount];
        for (int i = 0; i < bones.Length; i++)
        {
            // Bones hang directly from the hand, not from each other, because Bend sets their
            // poses in the wrist's frame. Those without a mesh are still made, as m_bones is
            // indexed by bone number.
            bones[i] = holder.World.CreateObject($"Bone {i}", hand);
            if (GloveMeshes.Bones[i] is { } mesh)
                Show(bones[i], mesh);
        }
        return hand.Add<HandModel>(model =>
        {
            model.m_isLeft = isLeft;
            model.m_bones = bones;
        });

        static void Show(SceneObject part, Mesh mesh) => part.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = mesh;
            renderer.Material = GloveMeshes.Material;
        });
    }
}
