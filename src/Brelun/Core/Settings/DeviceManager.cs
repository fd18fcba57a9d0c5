namespace Brelun.Core;

/// <summary>
/// Answers what depends on the device family: the templates of its services and its settings. It makes the camera.
/// </summary>
public sealed class DeviceManager : Singleton<DeviceManager>
{
    /// <summary>One device family.</summary>
    public sealed record DeviceImplementation
    {
        public required string m_deviceName;
        public Template? m_cameraImplementationPrefab;
        public required Template m_bodyPartManagerImplementationPrefab;

        /// <summary>None on a device that can't scan its room.</summary>
        public Template? m_spatialMappingImplementationPrefab;

        public required Template m_spatialAnchorsImplementationPrefab;
        public Template? m_QRCodeTrackingImplementationPrefab;
        public required Template m_permissionsImplementationPrefab;
        public required Template m_deviceAudioSourcePrefab;
        public DeviceConfiguration m_deviceConfiguration = new();
    }

    [Authored]
    public DeviceImplementation[] m_deviceImplementations = [];

    /// <summary>The family that this build is for.</summary>
    public int m_implementationIndex;

    private DeviceImplementation? m_selected;
    private I_TableModeImplementation? m_tableModeManager;
    private bool m_forceVRMode;

    public DeviceConfiguration GetDeviceConfiguration() => Selected.m_deviceConfiguration;
    public Template GetBodyPartManagerImplementationPrefab() => Selected.m_bodyPartManagerImplementationPrefab;
    public Template? GetSpatialMappingImplementationPrefab() => Selected.m_spatialMappingImplementationPrefab;
    public Template GetSpatialAnchorsImplementationPrefab() => Selected.m_spatialAnchorsImplementationPrefab;
    public Template? GetQRCodeTrackingImplementationPrefab() => Selected.m_QRCodeTrackingImplementationPrefab;
    public Template GetPermissionsImplementationPrefab() => Selected.m_permissionsImplementationPrefab;
    public Template GetDeviceAudioSourcePrefab() => Selected.m_deviceAudioSourcePrefab;

    /// <summary>What the user sees with. It enters itself here.</summary>
    internal Camera Eye { get; set; } = null!;

    /// <summary>What knows the real table. Null as long as there is none.</summary>
    public I_TableModeImplementation? GetTableModeManager() => m_tableModeManager;

    public void SetTableModeManager(I_TableModeImplementation? manager) => m_tableModeManager = manager;

    public bool IsSeeThroughDisplay() => GetDeviceConfiguration().seeThroughDisplay && !m_forceVRMode;

    internal bool IsVRForced => m_forceVRMode;

    /// <summary>Shows the meadow in place of the room until it is taken back or the program ends: a see-through display counts as an opaque one.</summary>
    public void ForceVRMode(bool isVR)
    {
        m_forceVRMode = isVR;
        World.NotifyAll("SeeThroughDisplayChanged");
    }

    /// <summary>A sound source with the device's settings, at the place of <paramref name="parentTransform"/>.</summary>
    public AudioSource BuildAudioSourceFor(Transform parentTransform, AudioClip? clip, bool loop, float dopplerLevel)
    {
        SceneObject sceneObject = World.Instantiate(GetDeviceAudioSourcePrefab(), parentTransform.SceneObject);
        sceneObject.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        AudioSource source = sceneObject.Get<AudioSource>()!;
        if (clip is not null)
        {
            sceneObject.Name = clip.Name;
            source.Clip = clip;
        }
        source.IsLooping = loop;
        source.DopplerLevel = dopplerLevel;
        return source;
    }

    protected override void OnCreated() => _ = Selected;

    // Managers that are created earlier ask too, so the first question selects.
    private DeviceImplementation Selected => m_selected ?? Select();

    private DeviceImplementation Select()
    {
        if (m_implementationIndex < 0 || m_implementationIndex >= m_deviceImplementations.Length)
            throw new InvalidOperationException($"There is no device record {m_implementationIndex}");
        m_selected = m_deviceImplementations[m_implementationIndex];
        if (m_selected.m_cameraImplementationPrefab is { } camera)
            World.Instantiate(camera);
        return m_selected;
    }
}
