using System.Numerics;
using Brelun.Core;
using Brelun.UI;
using Brelun.Xr;
using Desktop.Input;
using Platform.Maths;
using Platform.Physics;
using Platform.Scene;

namespace App;

/// <summary>Tells the controls what the product makes of the scene.</summary>
internal sealed class ControlHost(World world) : I_ControlHost
{
    public int PointerMask => Layers.k_pointable;
    public Predicate<Collider> CanPointAt { get; } = static collider => !IsOnPlayer(collider.SceneObject);
    public int InterfaceMask => Layers.k_interface;

    public bool WantsGamepad => GameManager.Instance.m_localConnectedToy.IsAlive();

    public (SceneObject Slider, Vector3 Point)? LeadSlider(in Ray ray) =>
        UIInputManager.Instance.LeadsSlider(ray, out PointerHit hit) ? (hit.Target!, hit.Point) : null;

    public void LeaveWidget(bool isLeft) => UIInputManager.Instance.LeaveWidget(isLeft ? BPNode.LeftHand : BPNode.RightHand);

    public bool CanTake(SceneObject sceneObject) =>
        sceneObject.Layer is Layers.StaticObj or Layers.DynamicObj or Layers.UI_GRAB_ONLY
        || sceneObject.Get<UI3DModel>()?.GetOwner() is UIButtonWithDeployablePreview { HasDeployable: true };

    public bool HoldsThing(bool isLeft) => PartOf(isLeft)?.IsHoldingThing ?? false;

    public void ToggleHandTracking()
    {
        if (!BodyPartManager.Instance.HandTrackingCanBeToggled())
            return;
        bool isEnabled = !GameSettings.Instance.GetHandTrackingEnabled();
        world.Xr.Rig.HasBareHands = isEnabled;
        GameSettings.Instance.SetHandTrackingEnabled(isEnabled);
        BodyPartManager.Instance.SetHandTrackingEnabled(isEnabled);
    }

    public void PressMenu(bool isLeft) => PartOf(isLeft)?.SimulateAction(BPAction.Menu);

    private static bool IsOnPlayer(SceneObject sceneObject) =>
        PlayerManager.Instance.GetLocalPlayer() is { } player && sceneObject.IsBelow(player.SceneObject);

    private static BodyPart? PartOf(bool isLeft) =>
        PlayerManager.Instance.GetLocalPlayer().OrNull()?.GetBodyPart(isLeft ? BPNode.LeftHand : BPNode.RightHand);
}
