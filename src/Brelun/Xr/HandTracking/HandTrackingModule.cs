using Brelun.Physics;

namespace Brelun.Xr;

/// <summary>
/// Makes pointers of the user's bare hands: where they point, and what pinch, fist and the menu button at the wrist
/// mean. It lives as long as hand tracking is on.
/// </summary>
[FrameOrder(FrameOrder.HandTracking)]
public partial class HandTrackingModule : Component
{
    /// <summary>Rounds of the solver for the hands' bodies, at a physics step of <see cref="m_iterationsReferenceTimestep"/>.</summary>
    public int m_handSolverIterations { get; private set; } = 1;

    public int m_handSolverVelocityIterations { get; private set; } = 12;
    public float m_iterationsReferenceTimestep { get; private set; } = 1 / 60f;

    [Authored] public BodyPart3DModelRigPhysicsHand m_handRigLeft = null!, m_handRigRight = null!;
    [Authored] public SceneObject m_leftHandSkeletonGO = null!, m_rightHandSkeletonGO = null!;
    [Authored] public Material m_playModeMaterial = null!, m_createModeMaterial = null!;
    [Authored] public Template m_menuButtonPrefab = null!, m_virtualHandTouchpadPrefab = null!;
    [Authored(optional: true)] public HandConfigValues m_leftHandConfigValues = new();
    [Authored(optional: true)] public HandConfigValues m_rightHandConfigValues = new HandConfigValues().Mirrored;

    /// <summary>Half-lives of the palm pointers.</summary>
    [Authored(optional: true)] public float m_stabilizerPositionValue = 0.02f, m_stabilizerRotationValue = 0.1f;

    [Authored(optional: true)] public int m_secondaryStabilizerNumSamples = 120;
    [Authored(optional: true)] public float m_secondaryStabilizeFactor = 10, m_secondaryStabilizerBoost = 3.1f;

    private HandInternals m_leftHandInternals = null!;
    private HandInternals m_rightHandInternals = null!;

    protected override void OnCreated()
    {
        m_leftHandInternals = new HandInternals(this, m_leftHandSkeletonGO, m_handRigLeft, m_leftHandConfigValues);
        m_rightHandInternals = new HandInternals(this, m_rightHandSkeletonGO, m_handRigRight, m_rightHandConfigValues);
    }

    protected override void OnStart()
    {
        PhysicsManager.Instance.AddOnSettingsChangedListener(OnGamePhysicsQualityChanged);
        OnGamePhysicsQualityChanged();
        GameSettings.Instance.AddOnPlaymodeChangedListener(OnPlaymodeChanged);
        OnPlaymodeChanged();
    }

    protected override void OnFrame()
    {
        m_leftHandInternals.OnUpdate();
        m_rightHandInternals.OnUpdate();
    }

    protected override void OnDestroyed()
    {
        m_leftHandInternals.OnBeforeDestroy();
        m_rightHandInternals.OnBeforeDestroy();
        PhysicsManager.Instance.OrNull()?.RemoveOnSettingsChangedListener(OnGamePhysicsQualityChanged);
        GameSettings.Instance.OrNull()?.RemoveOnPlaymodeChangedListener(OnPlaymodeChanged);
    }

    /// <summary>Colours the hands: one can see by them whether things are to be built or played with.</summary>
    private void OnPlaymodeChanged()
    {
        Material skin = GameSettings.Instance.GetPlayModeEnabled() ? m_playModeMaterial : m_createModeMaterial;
        foreach (BodyPart3DModelRigPhysicsHand rig in (ReadOnlySpan<BodyPart3DModelRigPhysicsHand>)[m_handRigLeft, m_handRigRight])
            foreach (MeshRenderer renderer in rig.SceneObject.GetAllBelow<MeshRenderer>(inactiveToo: true))
                renderer.Material = skin;
    }
}
