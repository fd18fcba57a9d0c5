namespace Brelun.Physics;

/// <summary>
/// The physics settings that a room shares: step rate, quality of the solver, and gravity, by which all objects with
/// physics fall. The room's master writes them.
/// </summary>
public sealed partial class PhysicsManager : Singleton<PhysicsManager>, I_PropertyClassComponent
{
    private readonly ListenerList m_onSettingsChangedEvents = new();
    private NetView? m_myView;
    private PropertyClass m_myProperties = null!;
    private Player? m_localPlayer;

    private float m_currentBounceThreshold = 0.15f;
    private float m_fullGravityMagnitude = 9.8f;
    private float m_currentGravityIntensity = 1;

    /// <summary>Its length counts too.</summary>
    private Vector3 m_gravityDirection = -Vector3.UnitY;

    /// <summary>What objects without a material of their own are made of.</summary>
    public PhysicMaterial m_defaultMaterial { get; } = new() { Bounciness = 0.2f };

    private PhysicsSpace Space => World.Physics;

    public float GetTimestep() => World.Clock.StepTime;

    /// <summary>The room's intensity: 1 is normal.</summary>
    public float GetGravityMagnitude() => m_currentGravityIntensity;

    public void AddOnSettingsChangedListener(Action listener) => m_onSettingsChangedEvents.Add(listener);
    public void RemoveOnSettingsChangedListener(Action listener) => m_onSettingsChangedEvents.Remove(listener);

    /// <summary>Hands make way for what appears where they are.</summary>
    public void RegisterPhysicsComponent(PhysicsComponent component) =>
        m_localPlayer.OrNull()?.PhysicsObjectSpawningAt(component.Transform.Position);

    public void UnRegisterPhysicsComponent(PhysicsComponent component) { }
    public void OnBeforeStageRepositions() { }
    public void OnAfterStageRepositions() { }

    protected override void OnCreated()
    {
        m_myView = Get<NetView>();
        if (Get<PropertyClass>() is not { } properties)
        {
            Log.Error("The physics manager has no property set");
            return;
        }
        m_myProperties = properties;
        m_myProperties.RegisterComponent(this);
        SetToDefaultQuality();
        CalculateGravity();
    }

    [Notice]
    private void OnLocalPlayerSpawned(Player player)
    {
        m_localPlayer = player;
        OnMasterClientChanged();
        if (m_myView is { } view && view.IsMasterOfView() && !m_myProperties.HasInitializedValues(this))
            WriteFirstSet();
    }

    [Notice]
    private void OnLocalPlayerDespawned() => m_localPlayer = null;

    [Notice]
    private void OnMasterClientChanged()
    {
        if (NetManager.Instance.IsMasterClient && m_localPlayer.IsAlive())
            m_myView?.TransferOwnershipRequest(m_localPlayer.m_playerId, transferAllChildren: false);
    }

    private void CalculateGravity() => Space.Gravity = m_gravityDirection * (m_currentGravityIntensity * m_fullGravityMagnitude);
}
