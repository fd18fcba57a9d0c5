/*
 * Answers what the controls ask about the scene, mostly for one hand at a time. A bool picks the
 * hand, NodeOf turns it into a node, and PartOf or TrackerOf looks up the body part or the edit
 * tracker there. Either can be missing, so callers get null or false, or the action does nothing.
 * FindHeldThing gathers the boxes of the held thing in one list that is shared by both hands and
 * refilled at each call.
 */
using System.Numerics;
using Brelun.Core;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Players;
using Brelun.Startup;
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
    private const int k_solid = 1 << Layers.StaticObj | 1 << Layers.DynamicObj;

    /// <summary>Height of the up direction of what has fallen over.</summary>
    private const float k_lying = 0.85f;

    /// <summary>What has more, as large voxel models do, counts as one box.</summary>
    private const int k_mostParts = 16;

    /// <summary>
    /// Shifts come before &amp;, so this tests the one bit of the collider's layer against the
    /// mask. Triggers don't count, whatever their layer.
    /// </summary>
    private static readonly Predicate<Collider> s_isSolid = static collider => !collider.IsTrigger && (1 << collider.SceneObject.Layer & k_solid) != 0;

    private readonly List<Bounds> m_parts = [];

    public int PointerMask => Layers.k_pointable;
    public Predicate<Collider> CanPointAt { get; } = static collider => !IsOnPlayer(collider.SceneObject);
    public int InterfaceMask => Layers.k_interface;

    public bool WantsGamepad => GameManager.Instance.m_localConnectedToy.IsAlive();

    public (SceneObject Slider, Vector3 Point)? LeadSlider(bool isLeft, in Ray ray) =>
        UIInputManager.Instance.LeadsSlider(NodeOf(isLeft), ray, out PointerHit hit) ? (hit.Target!, hit.Point) : null;

    public void LeaveWidget(bool isLeft) => UIInputManager.Instance.LeaveWidget(NodeOf(isLeft));

    /// <summary>
    /// Things on the three layers can be taken whatever they are; a model from the interface only
    /// if the button that owns it has something to deploy.
    /// </summary>
    public bool CanTake(SceneObject sceneObject) =>
        sceneObject.Layer is Layers.StaticObj or Layers.DynamicObj or Layers.UI_GRAB_ONLY
        || sceneObject.Get<UI3DModel>()?.GetOwner() is UIButtonWithDeployablePreview { HasDeployable: true };

    /// <summary>
    /// True also where there is nothing to wait for: the tracker isn't looking, the part isn't on a
    /// solid layer, or it belongs to no thing. Otherwise the owner of the tracker's target beacon
    /// decides.
    /// </summary>
    public bool HasFound(bool isLeft, SceneObject part)
    {
        if (TrackerOf(isLeft) is not { IsLookingForThings: true } tracker || (k_solid >> part.Layer & 1) == 0 || FindThing(part) is not { } thing)
            return true;
        // Members of a group are found as the group.
        return tracker.GetTargetBeacon().OrNull()?.GetOwner() is { } owner && thing.IsBelow(owner);
    }

    public bool HoldsThing(bool isLeft) => PartOf(isLeft)?.IsHoldingThing ?? false;

    /// <summary>
    /// Null without an edit tracker, a grip or a thing being edited, and also when no box is found
    /// for it.
    /// </summary>
    public HeldThing? FindHeldThing(bool isLeft)
    {
        if (TrackerOf(isLeft) is not { } tracker
            || tracker.GetGrip() is not { } grip
            || tracker.GetInteractibleBeingEdited() is not { } thing)
            return null;
        m_parts.Clear();
        thing.SceneObject.AddUnturnedBounds(m_parts, s_isSolid);
        Vector3 place = thing.Transform.Position;
        // Makes the boxes relative to the thing's position: a centre at height 2 on a thing at
        // height 1.5 becomes 0.5. Sizes stay.
        for (int i = 0; i < m_parts.Count; i++)
            m_parts[i] = m_parts[i] with { Center = m_parts[i].Center - place };
        if (m_parts.Count > k_mostParts)
        {
            // Starts from a real part, as a default box would draw the origin in. 16 parts stay as
            // they are, 17 become one.
            Bounds all = m_parts[0];
            foreach (Bounds part in m_parts)
                all = all.With(part);
            m_parts.Clear();
            m_parts.Add(all);
        }
        // The model of something new has no solid parts, but is put down all the same.
        bool isNew = thing is InteractibleDeployable, falls = isNew || thing.Get<PhysicsComponent>() is not null;
        if (isNew)
            m_parts.Add(thing.GetMeshBounds(returnBeaconBoundsifEmpty: true));
        // && comes before ||: new things stand up in any case, others only with physics, in play
        // mode and when tipped far enough. Up.Y is the cosine of the tilt, so 30 degrees (0.87)
        // stays and 45 degrees (0.71) stands up.
        bool standsUp = isNew || falls && GameSettings.Instance.GetPlayModeEnabled() && thing.Transform.Up.Y < k_lying;
        return m_parts.Count > 0 ? new HeldThing(thing.SceneObject, grip, m_parts, falls, standsUp) : null;
    }

    public void TurnHeldThing(bool isLeft, Quaternion turn) => TrackerOf(isLeft)?.TurnInHand(turn);

    public SceneObject? FindThing(SceneObject part) => part.GetAbove<Interactible>()?.SceneObject;

    public void PassThings(bool isLeft) => PartOf(isLeft)?.PauseCollisions();

    /// <summary>
    /// The saved setting says what the state is now. Its opposite goes to the rig, the setting and
    /// the body parts alike, so that the three agree.
    /// </summary>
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
        PlayerManager.Instance.GetLocalPlayer().OrNull()?.GetBodyPart(NodeOf(isLeft));

    /// <summary>
    /// Null for a tracker of another kind too, not only for none.
    /// </summary>
    private static BeaconTrackerEdit? TrackerOf(bool isLeft) => BeaconTrackerManager.Instance.FindTracker(NodeOf(isLeft)) as BeaconTrackerEdit;

    private static BPNode NodeOf(bool isLeft) => isLeft ? BPNode.LeftHand : BPNode.RightHand;
}
