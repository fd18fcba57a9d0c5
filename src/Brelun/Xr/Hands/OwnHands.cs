using Platform.Xr;

namespace Brelun.Xr;

/// <summary>
/// The user's own hands, which a see-through display shows by itself. Nobody else sees these: others see the models
/// of body parts.
/// </summary>
public sealed partial class OwnHands : Component
{
    /// <summary>How long a buzz of the controller is seen at least.</summary>
    private const float k_shortestFlash = 0.08f;

    [Authored] private HandModel m_left = null!;
    [Authored] private HandModel m_right = null!;

    protected override void OnEnabled() => World.Xr.ImpulseSent += Flash;

    protected override void OnDisabled() => World.Xr.ImpulseSent -= Flash;

    [Notice]
    private void OnLocalPlayerSpawned(Player player) =>
        World.Service<PersonDress>().DressRing(SceneObject, player.GetID(), NetManager.Instance.IsOnline);

    /// <summary>Moves the hands last of all, so that no frame shows one where it was before.</summary>
    protected override void OnLateFrame()
    {
        Follow(m_left, World.Xr.Rig.Left, BPNode.LeftHand);
        Follow(m_right, World.Xr.Rig.Right, BPNode.RightHand);
    }

    private void Follow(HandModel model, SimulatedHand hand, BPNode node)
    {
        SceneObject holder = model.SceneObject.Parent!;
        // Bare hands are seen by their joints. None is near while the view is elsewhere.
        bool isShown = hand.IsRaised && !World.Xr.Rig.HasBareHands && !GameCamera.IsAway;
        holder.SetActive(isShown);
        if (!isShown)
            return;
        holder.Transform.SetPose(hand.Pose.Position, hand.Pose.Rotation);
        // A beam comes out of the stretched index.
        bool isBeaming = PlayerManager.Instance.OrNull()?.GetLocalPlayer()?.IsTractorBeamEngaged(node) == true;
        float fist = hand.Has(HandButtons.Grab) && !isBeaming ? 1 : 0;
        float pinch = isBeaming ? 0 : hand.Trigger * (1 - fist);
        model.Blend(1 - fist - pinch, pinch, fist, World.Clock.FrameDelta);
    }

    private void Flash(XrImpulse impulse) =>
        (impulse.Node == XrNode.LeftHand ? m_left : m_right).Flash(MathF.Max(impulse.Seconds, k_shortestFlash));
}
