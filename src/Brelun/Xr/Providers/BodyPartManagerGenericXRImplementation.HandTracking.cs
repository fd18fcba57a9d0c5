/*
 * Switches the hands between controllers and a HandTrackingModule, and turns what the module sees
 * into node states and pointer settings. SetHandTrackingEnabled, which OnStart may call, makes or
 * destroys the module; whether m_handTrackingModule is there decides who answers for the hands.
 * TakeHand copies a hand's cursor pose into its node, and FitToBareHand sets up a pointer's config
 * for use without a controller.
 */
namespace Brelun.Xr;

/// <summary>Bare hands, on devices that see them: a module then answers for both.</summary>
public partial class BodyPartManagerGenericXRImplementation
{
    /// <summary>Makes a <see cref="HandTrackingModule"/>. Absent on devices that see no hands.</summary>
    [Authored(optional: true)] private protected Template? m_handTrackingModulePrefab;

    /// <summary>
    /// False leaves bare hands as the only way: where supported, they are switched on at start
    /// whatever the setting says, and cannot be toggled.
    /// </summary>
    [Authored(optional: true)] private protected bool m_supportsMotionControllers = true;

    private HandTrackingModule? m_handTrackingModule;

    private static bool IsHand(BPNode bodyPart) => bodyPart is BPNode.LeftHand or BPNode.RightHand;

    public bool SupportsHandTracking() => m_handTrackingModulePrefab is not null;
    public bool HandTrackingCanBeToggled() => SupportsHandTracking() && m_supportsMotionControllers;

    protected override void OnStart()
    {
        if (SupportsHandTracking() && (!m_supportsMotionControllers || GameSettings.Instance.GetHandTrackingEnabled()))
            SetHandTrackingEnabled(true);
    }

    /// <summary>Changes between bare hands and controllers. Both hands are gone until they are seen the new way.</summary>
    public virtual void SetHandTrackingEnabled(bool isEnabled)
    {
        if (m_handTrackingModulePrefab is null)
        {
            Log.Error("why tell me to toggle hand tracking when we don't support it?");
            return;
        }
        // Switching on twice keeps the module that is there.
        if (isEnabled)
            m_handTrackingModule = m_handTrackingModule.OrNull() ?? World.Instantiate(m_handTrackingModulePrefab, SceneObject).Get<HandTrackingModule>();
        else
        {
            m_handTrackingModule.OrNull()?.SceneObject.Destroy();
            m_handTrackingModule = null;
        }
        // Told only after the module is swapped, so that whoever asks back already gets answers
        // for the new kind of hand.
        BodyPartManager devices = BodyPartManager.Instance;
        devices.BodyPartInputTypeChanged(BPNode.LeftHand);
        devices.BodyPartInputTypeChanged(BPNode.RightHand);
        devices.BodyPartConfigChanged(BPNode.LeftHand);
        devices.BodyPartConfigChanged(BPNode.RightHand);
        NodeOf(BPNode.LeftHand).isTracked = NodeOf(BPNode.RightHand).isTracked = false;
        // Trackers and hand menus were made for the other kind of hand.
        if (PlayerManager.Instance.GetLocalPlayer() is not { } player || BeaconTrackerManager.Instance.OrNull() is not { } trackers || !trackers.IsInEditMode())
            return;
        // Read before SetToEditMode and restored after it, so that a hidden menu ends up hidden
        // whatever that call does to it.
        bool isMenuHidden = !player.IsShowingUI();
        trackers.SetToEditMode();
        if (isMenuHidden)
            player.StopShowingUI();
    }

    public BodyPart3DModelRig? FindStandingRig(BPNode bodyPart) => m_handTrackingModule.OrNull()?.Get3DModelRig(bodyPart);

    private void TakeHand(HandTrackingModule module, BPNode hand)
    {
        BodypartNodeState node = NodeOf(hand);
        // The pointing pose is written even for a hand that is not seen, while position and
        // rotation keep their last values.
        node.isTracked = module.GetHandCursor(hand, out Vector3 origin, out Quaternion rotation, out node.inPointingPose);
        if (node.isTracked)
            (node.effectivePosition, node.effectiveRotation) = (origin, rotation);
    }

    private static void FitToBareHand(BodyPartCursorConfig config, HandTrackingModule module, bool isLeft)
    {
        config.idealContextUIDistance = 0.2f;
        config.minUIDistance = 0.13f;
        config.usesTouchpadCursor = false;
        config.usesFingerCursor = true;
        config.localPositionOffset = Vector3.Zero;
        config.localRotationOffset = Quaternion.Identity;
        // The tuning window's ray rows change these same three numbers; fitting a config again
        // puts the module's back.
        config.cursorNumSamples = module.m_secondaryStabilizerNumSamples;
        config.cursorLerpFactor = module.m_secondaryStabilizeFactor;
        config.cursorLerpBoost = module.m_secondaryStabilizerBoost;
        config.dynamicRayDistance = config.dynamicOriginPosition = true;
        config.dynamicOriginPositionNearFieldDistance = 0.25f;
        config.dynamicOriginNearFieldTranslation = new Vector3(isLeft ? 0.02f : -0.02f, 0, 0);
        config.brushDistanceForDrawing = 0.08f;
    }
}
