namespace Brelun.Xr;

public partial class BodyPart3DModelRig
{
    /// <summary>Models for devices that bring none.</summary>
    internal static readonly Template s_rightHand = new("Right hand rig", scope => Hand(scope, isLeft: false));

    internal static readonly Template s_leftHand = new("Left hand rig", scope => Hand(scope, isLeft: true));

    internal static readonly Template s_head = new("Head rig", scope =>
    {
        scope.Add<SphereCollider>(head => head.Radius = 0.11f);
        scope.Add<BodyPart3DModelRig>();
    });

    private static void Hand(BuildScope scope, bool isLeft)
    {
        HandModel hand = HandModel.AddTo(scope.Root, isLeft);
        hand.SceneObject.Add<BoxCollider>(palm =>
        {
            palm.Center = new Vector3(0, 0, 0.045f);
            palm.Size = new Vector3(0.08f, 0.03f, 0.09f);
        });
        scope.Add<BodyPart3DModelRig>();
    }
}
