namespace Brelun.Xr;

/// <summary>
/// The user's own tracked hand. While a thing that can move is within reach, a physics hand takes the place of the mesh
/// that only follows the joints.
/// </summary>
public sealed partial class BodyPart3DModelRigPhysicsHand : BodyPart3DModelRig
{
    private const float k_reach = 0.25f;

    /// <summary>Metres a second of a hand that is done with what it touches.</summary>
    private const float k_fastHand = 0.5f;

    private const float k_timeToStart = 0.5f;

    private readonly Cooldown m_disablePhysicsInternalCooldown = new();
    private readonly Collider?[] m_nearPhysicsObjectCollider = new Collider?[1];

    [Authored] public ProxyHand m_proxyHand = null!;
    [Authored] public SceneObject m_masterHand = null!;
    [Authored] public PhysicsHand m_physicsHand = null!;
    [Authored] public ContactDetectorPhysicsHandBrelun m_wristContactDetector = null!, m_indexTipContactDetector = null!, m_thumbTipContactDetector = null!;

    private Vector3 m_lastPosition;
    private Vector3 m_modelVelocity;
    private bool m_didStart;
    private bool m_isPhysicsWanted = true;
    private bool m_isShown;
    private bool m_physicsInternalOn;
    private bool m_isPhysicallyInteracting;

    public BPNode GetBodyPart() => m_proxyHand.m_isLeft ? BPNode.LeftHand : BPNode.RightHand;

    public void SetTrackingStateHandlers(Action onRegained, Action onLost) => Add(m_proxyHand.TrackingRegained, onRegained, m_proxyHand.TrackingLost, onLost);
    public void SetPinchEventHandlers(Action onStart, Action onEnd) => Add(m_proxyHand.Pinched, onStart, m_proxyHand.Unpinched, onEnd);
    public void SetGrabEventHandlers(Action onStart, Action onEnd) => Add(m_proxyHand.FistMade, onStart, m_proxyHand.FistOpened, onEnd);

    private static void Add(ListenerList began, Action onStart, ListenerList ended, Action onEnd)
    {
        began.Add(onStart);
        ended.Add(onEnd);
    }

    private bool IsFast => m_modelVelocity.Length() > k_fastHand;

    protected override void OnStart() => After(k_timeToStart, DelayedStart);

    private void DelayedStart()
    {
        m_didStart = true;
        SetActive(m_isShown);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        Vector3 position = PlaceOfHand;
        bool isInUse = m_isPhysicsWanted && m_isShown;
        m_modelVelocity = isInUse && World.Clock.Delta > 0 ? (position - m_lastPosition) / World.Clock.Delta : Vector3.Zero;
        m_lastPosition = position;
        m_isPhysicallyInteracting = isInUse && World.Physics.OverlapSphere(position, k_reach, m_nearPhysicsObjectCollider, 1 << Layers.DynamicObj, triggers: false) > 0;
        if (!m_didStart || !isInUse)
            return;
        if (m_isPhysicallyInteracting && !m_physicsInternalOn)
            SetEnableHandPhysicsInternal(IsClearToEnableCollisions());
        else if (!m_isPhysicallyInteracting && m_physicsInternalOn && !m_disablePhysicsInternalCooldown.IsOnCooldown())
        {
            SetEnableHandPhysicsInternal(false);
            m_disablePhysicsInternalCooldown.StartCooldown(1);
        }
    }

    /// <summary>Whether the hand touches something, or is about to. One that a mouse leads only points, whatever it comes near.</summary>
    public override bool IsPhysicallyInteracting() => m_isPhysicallyInteracting && !World.Xr.Rig.Hand(m_proxyHand.m_isLeft).IsLedByMouse;

    /// <summary>Does nothing: a tracked hand has the size of the real one.</summary>
    public override void AdjustForWorldScale(float worldScale) { }

    public override void SetActive(bool isVisible)
    {
        m_isShown = isVisible;
        if (m_didStart)
            SetEnableHandPhysicsInternal(isVisible && m_isPhysicsWanted);
    }

    public override void SetEnablePhysics(bool physicsEnabled)
    {
        m_isPhysicsWanted = physicsEnabled;
        if (m_didStart)
            SetEnableHandPhysicsInternal(physicsEnabled && m_isShown);
    }

    public override bool IsClearToEnableCollisions() =>
        !m_wristContactDetector.WouldBeInContact && !m_indexTipContactDetector.WouldBeInContact && !m_thumbTipContactDetector.WouldBeInContact;

    public override bool IsHandClearToReleaseGrab() => IsFast || !m_indexTipContactDetector.IsInContact;

    public override void GrabReleased()
    {
        m_isGrabbing = false;
        if (IsFast)
            TempDisableCollisions(0.15f);
    }

    private protected override Vector3 PlaceOfHand => m_proxyHand.m_input.Bones[HandBones.k_wrist].Position;

    /// <summary>Shows the physics hand or the mesh on the joints, and none while the rig is hidden.</summary>
    private void SetEnableHandPhysicsInternal(bool isOn)
    {
        m_physicsInternalOn = isOn;
        m_physicsHand.SceneObject.SetActive(isOn);
        m_masterHand.SetActive(!isOn && m_isShown);
    }
}
