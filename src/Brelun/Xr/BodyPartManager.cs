/*
 * Creates the device family's provider once, in OnCreated, and answers questions about poses,
 * actions, feedback and models through it. The forwarding methods keep no state and take the slot
 * as given. Get3DModelRig adds a decision of its own: it falls back to default templates when the
 * provider has neither a template nor a standing rig. Changes go the other way:
 * BodyPartConfigChanged and BodyPartInputTypeChanged tell the registered observers, among them
 * each bound BodyPart, which picks out its own slot.
 */
namespace Brelun.Xr;

/// <summary>
/// Where the product meets the input devices: passes every question on to the provider of the device family, and
/// tells observers when a slot's settings change.
/// </summary>
public sealed partial class BodyPartManager : Singleton<BodyPartManager>
{
    private readonly Observers<I_BodyPartConfigChangedObserver> m_changeObservers = new();

    /// <summary>
    /// These three are used by Get3DModelRig when the provider offers nothing for a hand or the
    /// head.
    /// </summary>
    [Authored] private Template m_defaultPlayerRightHandPrefab = BodyPart3DModelRig.s_rightHand;
    [Authored] private Template m_defaultPlayerLeftHandPrefab = BodyPart3DModelRig.s_leftHand;
    [Authored] private Template m_defaultPlayerHeadPrefab = BodyPart3DModelRig.s_head;

    /// <summary>
    /// Set in OnCreated; until then, any forwarded question fails on null.
    /// </summary>
    private I_BodyPartManagerImplementation m_implementation = null!;

    protected override void OnCreated()
    {
        Template provider = DeviceManager.Instance.GetBodyPartManagerImplementationPrefab();
        // The template must carry an I_BodyPartManagerImplementation, as the result is not checked
        // here. The instance is created with this object as its parent.
        m_implementation = World.Instantiate(provider, SceneObject).Get<I_BodyPartManagerImplementation>()!;
    }

    public bool IsBodyPartActive(BPNode bodyPart) => m_implementation.IsBodyPartActive(bodyPart);
    public BPInputType GetBodyPartInputType(BPNode bodyPart) => m_implementation.GetBodyPartInputType(bodyPart);
    /// <summary>
    /// BodyPart applies the offsets in the config to its cursor and to its context window source
    /// alike.
    /// </summary>
    public void GetCursorConfig(BPNode bodyPart, out BodyPartCursorConfig config) => m_implementation.GetCursorConfig(bodyPart, out config);

    /// <summary>
    /// A null parent means that the provider names no place of its own; BodyPart then hangs the
    /// menu under itself.
    /// </summary>
    public void GetHandUIConfig(BPNode bodyPart, out Vector3 position, out Quaternion rotation, out Transform? parent) =>
        m_implementation.GetHandUIConfig(bodyPart, out position, out rotation, out parent);

    public Vector3 GetPosition(BPNode bodyPart) => m_implementation.GetPosition(bodyPart);
    public Quaternion GetRotation(BPNode bodyPart) => m_implementation.GetRotation(bodyPart);
    public Pose? GetPointer(BPNode bodyPart) => m_implementation.GetPointer(bodyPart);
    public bool IsInPointingState(BPNode bodyPart) => m_implementation.IsInPointingState(bodyPart);
    public bool GetIndexFingerPosition(BPNode bodyPart, out Vector3 position) => m_implementation.GetIndexFingerPosition(bodyPart, out position);

    public bool GetCursorForHandDrawing(BPNode bodyPart, out Quaternion rotation, out Vector3 origin) =>
        m_implementation.GetCursorForHandDrawing(bodyPart, out rotation, out origin);

    /// <summary>
    /// The slot is not mapped here: LeftFingerCursor reaches the provider as such, not as LeftHand.
    /// A caller that means the hand behind a pointer asks GetPrimaryBodypart first.
    /// </summary>
    public bool GetActionStart(BPNode bodyPart, BPAction gesture) => m_implementation.GetActionStart(bodyPart, gesture);
    public bool GetActionActive(BPNode bodyPart, BPAction gesture) => m_implementation.GetActionActive(bodyPart, gesture);

    /// <summary>Whether either hand holds its trigger.</summary>
    internal bool IsSelecting => GetActionActive(BPNode.RightHand, BPAction.Select) || GetActionActive(BPNode.LeftHand, BPAction.Select);

    public float GetActionStrength(BPNode bodyPart, BPAction gesture) => m_implementation.GetActionStrength(bodyPart, gesture);
    public bool GetActionEnd(BPNode bodyPart, BPAction gesture) => m_implementation.GetActionEnd(bodyPart, gesture);
    public bool SupportsGesture(BPNode bodyPart, BPAction gesture) => m_implementation.SupportsGesture(bodyPart, gesture);
    public Template? GetGestureIcon(BPNode bodyPart, BPAction gesture) => m_implementation.GetGestureIcon(bodyPart, gesture);
    public float GetAxis(BPNode bodyPart, BPAxis anAxis) => m_implementation.GetAxis(bodyPart, anAxis);
    public bool GetTouchpad(BPNode bodyPart, out Vector2 touchPosition) => m_implementation.GetTouchpad(bodyPart, out touchPosition);
    public float GetTouchpadRadius(BPNode bodyPart) => m_implementation.GetTouchpadRadius(bodyPart);
    public void PerformTouchPadClickFeedback(BPNode bodyPart) => m_implementation.PerformTouchPadClickFeedback(bodyPart);
    /// <summary>
    /// Each call goes straight to the provider, so a caller that gets many contacts in a row has to
    /// space them out itself, as BodyPart does with its cooldown.
    /// </summary>
    public void PerformCollisionFeedback(BPNode bodyPart, float relativeSpeed) => m_implementation.PerformCollisionFeedback(bodyPart, relativeSpeed);
    [Agreed]
    public bool SupportsHandTracking() => m_implementation.SupportsHandTracking();
    public bool HandTrackingCanBeToggled() => m_implementation.HandTrackingCanBeToggled();
    public void SetHandTrackingEnabled(bool isEnabled) => m_implementation.SetHandTrackingEnabled(isEnabled);
    public bool SupportsEyeTracking() => m_implementation.SupportsEyeTracking();
    public bool GetEyesFixationPoint(out Vector3 fixationPoint) => m_implementation.GetEyesFixationPoint(out fixationPoint);
    public Template? GetEditHandUIPrefabFor(BPNode bodyPart) => m_implementation.GetEditHandUIPrefabFor(bodyPart);

    /// <summary>The provider's model of a body part, or one of our own.</summary>
    /// <param name="doParentAndManage">Whether the caller instantiates and moves it; else it stands already.</param>
    public Template? Get3DModelRig(BPNode bodyPart, bool forRemotePeer, out bool doParentAndManage)
    {
        // With a template from the provider, its answer in doParentAndManage stands too. Without
        // one, the flag still matters below.
        if (m_implementation.Get3DModelRig(bodyPart, forRemotePeer, out doParentAndManage) is { } rig)
            return rig;
        // Null together with false tells the caller that a rig stands in the scene already and is
        // to be had from FindStandingRig. A default template here would give the user a second
        // hand.
        if (!doParentAndManage && m_implementation.FindStandingRig(bodyPart) is not null)
            return null;
        // A default template has to be instantiated and moved by the caller, whatever the provider
        // said. For example, if it answers null and false for RightHand and no rig stands, the
        // caller gets the default right hand and true.
        doParentAndManage = true;
        switch (bodyPart)
        {
            case BPNode.RightHand: return m_defaultPlayerRightHandPrefab;
            case BPNode.LeftHand: return m_defaultPlayerLeftHandPrefab;
            case BPNode.CenterEye: return m_defaultPlayerHeadPrefab;
            // Virtual pointers and TrackingReference have no default, so the caller can get null
            // with doParentAndManage true and must check the result before instantiating.
            default:
                Log.Error($"don't know what model to use for: {bodyPart}");
                return null;
        }
    }

    public BodyPart3DModelRig? FindStandingRig(BPNode bodyPart) => m_implementation.FindStandingRig(bodyPart);

    /// <summary>The hand behind a virtual pointer; every other slot is its own.</summary>
    public BPNode GetPrimaryBodypart(BPNode bodyPart) => bodyPart switch
    {
        BPNode.LeftFingerCursor or BPNode.LeftTouchpadCursor => BPNode.LeftHand,
        BPNode.RightFingerCursor or BPNode.RightTouchpadCursor => BPNode.RightHand,
        _ => bodyPart,
    };

    public void AddBodyPartConfigChangeObserver(I_BodyPartConfigChangedObserver observer)
    {
        // An observer is held once, so a second Add is logged and changes nothing that one Remove
        // could not undo. BodyPart adds itself in Bind and removes itself in Unbind.
        if (!m_changeObservers.Add(observer))
            Log.Error("observer added twice!");
    }

    public void RemoveBodyPartConfigChangeObserver(I_BodyPartConfigChangedObserver observer)
    {
        if (!m_changeObservers.Remove(observer))
            Log.Error("I didn't have that observer!");
    }

    public bool IsObservingChanges(I_BodyPartConfigChangedObserver observer) => m_changeObservers.Contains(observer);

    /// <summary>
    /// Observers hear of every slot and must compare it with their own. A BodyPart whose slot
    /// matches loads its cursor, menu and model settings again.
    /// </summary>
    public void BodyPartConfigChanged(BPNode bodyPart) => m_changeObservers.Tell(observer => observer.BodyPartConfigChanged(bodyPart));
    /// <summary>
    /// Separate from the config change: here a matching BodyPart informs its model and leaves
    /// cursor and menu where they are.
    /// </summary>
    public void BodyPartInputTypeChanged(BPNode bodyPart) => m_changeObservers.Tell(observer => observer.BodyPartInputTypeChanged(bodyPart));
}
