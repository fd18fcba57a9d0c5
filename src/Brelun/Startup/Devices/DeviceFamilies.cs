using Platform.Input;

namespace Brelun.Startup;

/// <summary>
/// All devices that the program can act as. Here each is fed by the same simulated head, hands and phone; a real one
/// would only have to fill the same state.
/// </summary>
public static class DeviceFamilies
{
    private static readonly BodyPartManagerMagicLeapImplementation.InputTypeOffsets s_controller = new(BPInputType.MotionControl)
    {
        m_chuiPositionOffset = DesktopDevice.s_rightHand.m_CHUIPositionOffset,
    };

    private static readonly string[] s_names = [DesktopDevice.k_name, "headset", "seethrough", "glasses", "goggles", "table"];

    /// <summary>What is different with each device, in the order of <see cref="Names"/>.</summary>
    private static readonly string[] s_differences =
    [
        "",
        "Headset: windows come to where you look",
        "See-through: a hand works a second after it rises",
        "Glasses: the phone has a trigger and a touchpad too",
        "Goggles: windows come to where you look",
        "Table: things come smaller, and stand on it",
    ];

    internal static IReadOnlyList<string> Names => s_names;

    /// <summary>All devices, in the order of <see cref="Names"/>.</summary>
    internal static DeviceManager.DeviceImplementation[] All =>
    [
        DesktopDevice.Record,
        Family(1, BodyPartManagerGenericXRImplementation.Recipe<BodyPartManagerOculusImplementation>(stabilizesHands: true,
            HandTrackingModuleOculus.s_template, Sticks(DesktopDevice.s_rightHand), Sticks(DesktopDevice.s_leftHand), DesktopDevice.s_sight)),
        Family(2, BodyPartManagerGenericXRImplementation.Recipe<BodyPartManagerHololens1Implementation>(stabilizesHands: true, null,
            DesktopDevice.s_rightHand, DesktopDevice.s_leftHand, DesktopDevice.s_sight)),
        Family(3, scope =>
        {
            OwnHands.AddTo(scope);
            scope.Add<PhoneInCorner>();
            scope.Add<BodyPartManagerNRealImplementation>(glasses =>
                (glasses.m_handUIPrefab, glasses.m_secondarySelectIcon) = (EditModeHandUIWindow.Template, Ui.KeyCap(Key.F)));
        }) with { m_spatialMappingImplementationPrefab = SpatialMappingNRealImplementation.Template },
        Family(4, scope =>
        {
            OwnHands.AddTo(scope);
            scope.Add<BodyPartManagerMagicLeapImplementation>(headset =>
                (headset.m_editModeHandUIPrefab, headset.m_inputTypeOffsetsData) = (EditModeHandUIWindow.Template, [s_controller]));
        }),
        AtTable,
    ];

    /// <summary>Chooses the device, before the world's managers are made.</summary>
    internal static void Choose(World world, string name) => world.Service<ChosenDevice>().Index = Array.IndexOf(s_names, name);

    /// <summary>Tells in a line what somebody who knows the desktop has to know of the chosen device.</summary>
    internal static string DescribeChosen(World world) => s_differences[world.Service<ChosenDevice>().Index];

    /// <summary>A family without a fixed place for windows: a companion brings them to where one looks. One types by hand.</summary>
    private static DeviceManager.DeviceImplementation Family(int index, Action<BuildScope> bodyParts)
    {
        DeviceManager.DeviceImplementation family = DesktopDevice.Record with
        {
            m_deviceName = s_names[index],
            m_cameraImplementationPrefab = new Template("Camera", DesktopDevice.AddEye),
            m_bodyPartManagerImplementationPrefab = new Template("Body parts", bodyParts),
        };
        family.m_deviceConfiguration.hasRealKeyboard = false;
        return family;
    }

    /// <summary>A desktop whose user sits at the table: things come smaller, and nearer to it.</summary>
    private static DeviceManager.DeviceImplementation AtTable
    {
        get
        {
            DeviceManager.DeviceImplementation table = DesktopDevice.Record with { m_deviceName = s_names[5] };
            table.m_deviceConfiguration.defaultApplicationMode = DeviceConfiguration.ApplicationMode.TABLE;
            return table;
        }
    }

    /// <summary>The same keys for a hand whose thumb is on a stick in place of a touchpad.</summary>
    private static BodyPartKeyMapping Sticks(BodyPartKeyMapping hand) => hand with
    {
        m_touchpadTouchKey = AbstractInputController.InputCodeKey.NONE,
        m_horizontalAxis = hand.m_touchpadHAxis,
        m_verticalAxis = hand.m_touchpadVAxis,
    };
}

/// <summary>Which of the <see cref="DeviceFamilies"/> a world is for.</summary>
internal sealed class ChosenDevice
{
    internal int Index { get; set; }
}
