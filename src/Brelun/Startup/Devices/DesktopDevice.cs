/*
 * Describes the desktop as a device: key mappings for two hands and the gaze, and a record of
 * templates and settings for the device manager. DeviceFamilies builds the other devices from
 * copies of this record and reuses the mappings, so a change here reaches them wherever they don't
 * replace the value. The record's camera is the shared eye plus a fixed place for windows.
 */
using Platform.Input;
using Platform.Xr;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Startup;

/// <summary>The device family of this program: a person at a desk whose head and hands are simulated.</summary>
public static class DesktopDevice
{
    /// <summary>
    /// DeviceFamilies puts this name first, in step with its lists of records and differences, so
    /// those three orders have to stay alike.
    /// </summary>
    public const string k_name = "desktop";

    /// <summary>
    /// The left hand copies what it doesn't set from here, and DeviceFamilies takes the position
    /// offset for a controller and derives hands with sticks. A new value therefore reaches beyond
    /// this hand.
    /// </summary>
    internal static readonly BodyPartKeyMapping s_rightHand = new()
    {
        bodypart = BPNode.RightHand,
        m_handUIPrefab = EditModeHandUIWindow.Template,
        m_menuKey = InputCodeKey.R_MENU,
        m_selectKey = InputCodeKey.R_SELECT,
        m_selectAxis = InputCodeAxis.TRIGGER_R,
        m_grabKey = InputCodeKey.R_GRAB,
        m_cancelKey = InputCodeKey.B_R_RIGHT,
        m_secondarySelectKey = InputCodeKey.B_R_DOWN,
        m_secondarySelectIcon = Ui.KeyCap(Key.F),
        m_verticalAxis = InputCodeAxis.R_VERT,
        m_horizontalAxis = InputCodeAxis.R_HORIZ,
        m_touchpadVAxis = InputCodeAxis.R_TOUCHPAD_VERT,
        m_touchpadHAxis = InputCodeAxis.R_TOUCHPAD_HORIZ,
        m_touchpadPressKey = InputCodeKey.R_TOUCHPRESS,
        m_touchpadTouchKey = InputCodeKey.R_TOUCHPADTOUCH,
        m_axisDeadzone = 0.15f,
        // Over the back of the hand.
        m_CHUIPositionOffset = new Vector3(0, 0.055f, -0.1f),
        m_idealUIdistance = 0.5f,
        m_idealContextUIdistance = 0.4f,
        m_minUIDistance = 0.3f,
        // A mouse is steady: smoothing would only make it lag.
        m_cursorNumSamples = 1,
    };

    /// <summary>
    /// Static fields are initialised from top to bottom, so this must stay below s_rightHand, which
    /// it copies. The hands share out four B_R keys without overlap: RIGHT and DOWN for the right
    /// one, UP and LEFT for this one.
    /// </summary>
    internal static readonly BodyPartKeyMapping s_leftHand = s_rightHand with
    {
        bodypart = BPNode.LeftHand,
        m_menuKey = InputCodeKey.L_MENU,
        m_selectKey = InputCodeKey.L_SELECT,
        m_selectAxis = InputCodeAxis.TRIGGER_L,
        m_grabKey = InputCodeKey.L_GRAB,
        m_cancelKey = InputCodeKey.B_R_UP,
        m_secondarySelectKey = InputCodeKey.B_R_LEFT,
        m_verticalAxis = InputCodeAxis.L_VERT,
        m_horizontalAxis = InputCodeAxis.L_HORIZ,
        m_touchpadVAxis = InputCodeAxis.L_TOUCHPAD_VERT,
        m_touchpadHAxis = InputCodeAxis.L_TOUCHPAD_HORIZ,
        m_touchpadPressKey = InputCodeKey.L_TOUCHPRESS,
        m_touchpadTouchKey = InputCodeKey.L_TOUCHPADTOUCH,
    };

    /// <summary>The gaze, used with a game controller. Its menu key is not the left one: that opens object menus.</summary>
    internal static readonly BodyPartKeyMapping s_sight = new()
    {
        bodypart = BPNode.CenterEye,
        m_handUIPrefab = EditModeHandUIWindow.SightTemplate,
        m_menuKey = InputCodeKey.R_MENU,
        m_selectKey = InputCodeKey.B_R_DOWN,
        m_CHUIPositionOffset = new Vector3(0, -0.12f, 0.5f),
        m_axisDeadzone = 0.15f,
        m_idealUIdistance = 0.5f,
        m_idealContextUIdistance = 0.4f,
        m_minUIDistance = 0.3f,
        m_cursorNumSamples = 1,
    };

    /// <summary>
    /// Also serves as the whole camera recipe of DeviceFamilies.Family, whose devices go without a
    /// fixed window place. That is why Record adds FixedWindowPlace itself.
    /// </summary>
    internal static void AddEye(BuildScope scope)
    {
        scope.Add<Camera>();
        scope.Add<TrackedPoseDriver>();
        scope.Add<GameCameraNReal>();
        scope.Add<AutoFollowCamera>();
    }

    /// <summary>
    /// Each read builds a new record with its own DeviceConfiguration. DeviceFamilies needs that:
    /// it copies the record and then changes hasRealKeyboard or defaultApplicationMode in the
    /// copy's configuration, which could otherwise show up in the desktop's too.
    /// </summary>
    public static DeviceManager.DeviceImplementation Record => new()
    {
        m_deviceName = k_name,
        m_cameraImplementationPrefab = new Template("Camera", scope =>
        {
            AddEye(scope);
            FixedWindowPlace.AddTo(scope);
        }),
        m_bodyPartManagerImplementationPrefab = new Template("Body parts",
            BodyPartManagerGenericXRImplementation.Recipe<BodyPartManagerGenericXRImplementation>(stabilizesHands: false, HandTrackingModule.s_steady,
            s_rightHand, s_leftHand, s_sight)),
        m_spatialMappingImplementationPrefab = SpatialMappingWMRImplementation.Template,
        m_spatialAnchorsImplementationPrefab = new Template("Anchors", scope => scope.Add<SpatialAnchorsDummyImplementation>()),
        m_QRCodeTrackingImplementationPrefab = new Template("Codes", scope => scope.Add<QRCodeTrackingDesktop>()),
        m_permissionsImplementationPrefab = new Template("Permissions", scope => scope.Add<PermissionsImplementationHololens>()),
        m_deviceAudioSourcePrefab = new Template("Sound", scope => scope.Add<AudioSource>()),
        m_deviceConfiguration = new DeviceConfiguration
        {
            menuButtonTogglesVisibility = true,
            tooltipDatabase = DesktopHelp.Topics,
            versionCheckKey = "VERSION",
            defaultTextureQuality = GameSettings.TextureQuality.FULL,
        },
    };
}
