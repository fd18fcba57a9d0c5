namespace Brelun.Xr;

public partial class HandTrackingModule
{
    private static readonly Material s_playSkin = new(Shading.Lit, Colour.White) { Roughness = 0.72f };
    private static readonly Material s_createSkin = new(Shading.Lit, new Colour(0.86f, 0.93f, 1)) { Roughness = 0.72f };

    private const float k_buttonWidth = 0.045f;

    /// <summary>How pointer and menu sit on a gloved hand, which is thicker than a bare one.</summary>
    private static readonly HandConfigValues s_overGlove = new()
    {
        m_menuButtonOffsetPosition = new Vector3(0, 0.0285f, -0.02f),
        m_menuButtonOffsetRotation = new Vector3(90, 0, 0),
    };

    private static readonly Template s_menuButton = Ui.LoneButton("Wrist button", "Menu", k_buttonWidth);

    internal static readonly Template s_steady = Steady<HandTrackingModule, GenericXRSkeletonTracker>();

    /// <summary>Makes a module for hands that don't tremble. They are followed exactly: smoothing would only make them lag.</summary>
    /// <typeparam name="TModule">The kind of module.</typeparam>
    /// <typeparam name="TJoints">Where the joints of its hands come from.</typeparam>
    private protected static Template Steady<TModule, TJoints>()
        where TModule : HandTrackingModule, new()
        where TJoints : HandInputDataProvider, new() => new("Hand tracking", scope =>
    {
        scope.Add<SimulatedBareHands>();
        var left = BodyPart3DModelRigPhysicsHand.AddTo<TJoints>(scope.Child("Left"), isLeft: true);
        var right = BodyPart3DModelRigPhysicsHand.AddTo<TJoints>(scope.Child("Right"), isLeft: false);
        scope.Add<TModule>(module =>
        {
            (module.m_handRigLeft, module.m_handRigRight) = (left, right);
            (module.m_leftHandSkeletonGO, module.m_rightHandSkeletonGO) = (left.m_proxyHand.m_input.SceneObject, right.m_proxyHand.m_input.SceneObject);
            (module.m_playModeMaterial, module.m_createModeMaterial) = (s_playSkin, s_createSkin);
            (module.m_leftHandConfigValues, module.m_rightHandConfigValues) = (s_overGlove, s_overGlove.Mirrored);
            (module.m_menuButtonPrefab, module.m_virtualHandTouchpadPrefab) = (s_menuButton, VirtualHandTouchpad.Template);
            module.m_stabilizerPositionValue = module.m_stabilizerRotationValue = 0;
            module.m_secondaryStabilizerNumSamples = 1;
        });
    });
}
