namespace Brelun.Physics;

/// <summary>
/// The physics settings that a room shares: step rate, quality of the solver, and gravity, by which all objects with
/// physics fall. The room's master writes them.
/// </summary>
public sealed partial class PhysicsManager : Singleton<PhysicsManager>, I_PropertyClassComponent
{
    private readonly ListenerList m_onSettingsChangedEvents = new();
    private NetView? m_myView;
    private Player? m_localPlayer;

    /// <summary>What objects without a material of their own are made of.</summary>
    public PhysicMaterial m_defaultMaterial { get; } = new() { Bounciness = 0.2f };

    private PhysicsSpace Space => World.Physics;

    public float GetTimestep() => World.Clock.StepTime;

    /// <summary>The room's intensity: 1 is normal.</summary>
    public float GetGravityMagnitude() => m_gravityIntensity.Value;

    public void AddOnSettingsChangedListener(Action listener) => m_onSettingsChangedEvents.Add(listener);
    public void RemoveOnSettingsChangedListener(Action listener) => m_onSettingsChangedEvents.Remove(listener);

    /// <summary>To be called when an object with physics appears: hands make way for it.</summary>
    public void RegisterPhysicsComponent(PhysicsComponent component) =>
        m_localPlayer.OrNull()?.PhysicsObjectSpawningAt(component.Transform.Position);

    public void UnRegisterPhysicsComponent(PhysicsComponent component) { }
    public void OnBeforeStageRepositions() { }
    public void OnAfterStageRepositions() { }

    protected override void OnCreated()
    {
        m_myView = Get<NetView>();
        if (!m_shared.Join())
            Log.Error("The physics manager has no property set");
        SetToDefaultQuality();
    }

    [Notice]
    private void OnLocalPlayerSpawned(Player player)
    {
        m_localPlayer = player;
        OnMasterClientChanged();
        m_shared.ShareFirst();
    }

    [Notice]
    private void OnLocalPlayerDespawned() => m_localPlayer = null;

    [Notice]
    private void OnMasterClientChanged()
    {
        if (NetManager.Instance.IsMasterClient && m_localPlayer.IsAlive())
            m_myView.OrNull()?.TransferOwnershipRequest(m_localPlayer.m_playerId, transferAllChildren: false);
    }
}
