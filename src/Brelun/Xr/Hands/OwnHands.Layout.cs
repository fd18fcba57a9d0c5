/*
 * Builds both glass hands under one root and only then adds the component, whose callback stores
 * them in the fields that its late-frame step reads to pose, show or hide them.
 */
namespace Brelun.Xr;

public sealed partial class OwnHands
{
    internal static OwnHands AddTo(BuildScope scope)
    {
        SceneObject root = scope.Child("Own hands");
        HandModel left = Hand("Left", isLeft: true), right = Hand("Right", isLeft: false);
        return root.Add<OwnHands>(hands =>
        {
            hands.m_left = left;
            hands.m_right = right;
        });

        HandModel Hand(string name, bool isLeft)
        {
            HandModel hand = HandModel.AddTo(scope.Child(name, parent: root), isLeft);
            hand.SceneObject.Add<GlassHand>();
            return hand;
        }
    }
}
