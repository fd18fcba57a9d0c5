namespace Brelun.Physics;

/// <summary>Sets the gravity of the whole room. An arrow shows where it pulls and how strongly, and an apple falls by it again and again.</summary>
public sealed partial class GravityTool : NetworkObject, I_KeyDriven
{
    /// <summary>Seconds between two falls in full gravity and above; without any it is four times as long.</summary>
    private const float k_appleTimeToReset = 2;

    private readonly KeyGroup m_keys = new("Gravity") { Icon = Icons.Physics };

    private RigidBody m_appleRigid = null!;
    private Vector3 m_appleStartPos;
    private Vector3 m_arrowDefaultScale;
    private double m_nextAppleResetTime;

    KeyGroup I_KeyDriven.Keys => m_keys;

    private static float Gravity => PhysicsManager.Instance.GetGravityMagnitude();

    /// <summary>Shows the gravity that the room has.</summary>
    public void SyncValues()
    {
        m_slider.SetValueVisual(Gravity);
        if (World.Physics.Gravity.NormalisedOrZero() is var down && down != Vector3.Zero)
            m_arrowTransform.Rotation = Rotation.LookRotation(down, Transform.Forward);
        SyncArrow();
    }

    /// <summary>Makes the arrow as long as gravity is strong; half as large without any.</summary>
    public void SyncArrow() => m_arrowTransform.LocalScale = m_arrowDefaultScale * (0.5f + 0.5f * Gravity);

    /// <summary>Gives the room the gravity that it has at first.</summary>
    public void ResetValues()
    {
        PhysicsManager.Instance.SetGravityDirection(-Vector3.UnitY);
        PhysicsManager.Instance.SetGravityMagnitude(1);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_arrowDefaultScale = m_arrowTransform.LocalScale;
        m_appleStartPos = m_apple.Transform.LocalPosition;
        m_appleRigid = m_apple.Get<RigidBody>()!;
        m_nextAppleResetTime = World.Clock.Time + 2 * k_appleTimeToReset;
        m_controlPanel = UIManager.Instance.MakeElement(s_panel);
        m_controlPanel.Transform.LocalScale = new Vector3(k_panelScale);
        m_slider = m_controlPanel.GetBelow<UISlider3D>(inactiveToo: true)!;
        m_slider.m_onValueChanged.Add(OnSliderValueChanged);
        m_controlPanel.SetActive(false);
        PhysicsManager.Instance.AddOnSettingsChangedListener(SyncValues);
        SyncValues();
    }

    protected override void OnFrame()
    {
        // To the camera, which follows the tool: the user is elsewhere.
        GameUtils.TurnToEyes(m_controlPanelTransform);
        if (World.Clock.Time < m_nextAppleResetTime)
            return;
        m_nextAppleResetTime = World.Clock.Time + k_appleTimeToReset * (1 + 3 * MathF.Max(1 - m_slider.GetValue(), 0));
        m_appleRigid.IsKinematic = true;
        m_apple.Transform.SetLocalPose(m_appleStartPos, Quaternion.Identity);
        m_appleRigid.IsKinematic = false;
        (m_appleRigid.Velocity, m_appleRigid.AngularVelocity) = (default, default);
    }

    /// <summary>Resets the room's gravity, on the master's peer only: others may leave the room with their copies.</summary>
    protected override void OnDestroyed()
    {
        PhysicsManager.Instance.OrNull()?.RemoveOnSettingsChangedListener(SyncValues);
        if (PhysicsManager.Instance.IsAlive() && NetManager.Instance.OrNull() is { IsMasterClient: true })
            ResetValues();
        m_controlPanel.Destroy();
        base.OnDestroyed();
    }

    private void OnSliderValueChanged()
    {
        if (!NetManager.Instance.IsMasterClient)
        {
            FloatingTextManager.Instance.DisplayAnswer("You are not the room master<br>Become it in the menu: Scene, Physics");
            SyncValues();
            return;
        }
        PhysicsManager.Instance.SetGravityMagnitude(m_slider.GetValue());
        SyncArrow();
    }

    [Notice]
    private void InputConnectedEvent()
    {
        if (IsNetworkViewMine)
            BeaconTrackerManager.Instance.SetToUICursor_Mode();
        if (GetOwnerPlayer() is { } player)
            player.ShowUI(m_controlPanel, BPNode.CenterEye, m_controlPanelTransform, autoRotation: false, fastTracking: false, keepInView: false);
        else
            Log.Error("GravityTool found no player to show UI");
    }

    [Notice]
    private void InputDisconnectedEvent() => GetOwnerPlayer()?.StopShowingUI(m_controlPanel);
}
