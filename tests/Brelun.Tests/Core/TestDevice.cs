using Platform.Audio;

namespace Brelun.Tests.Core;

/// <summary>A device family with nothing but what every family has.</summary>
internal static class TestDevice
{
    internal static DeviceManager Add(World world, DeviceConfiguration? configuration = null, Template? camera = null) =>
        world.CreateObject("Device").Add<DeviceManager>(devices => devices.m_deviceImplementations =
        [
            new DeviceManager.DeviceImplementation
            {
                m_deviceName = "test",
                m_cameraImplementationPrefab = camera,
                m_bodyPartManagerImplementationPrefab = new Template("Body parts", _ => { }),
                m_spatialAnchorsImplementationPrefab = new Template("Anchors", _ => { }),
                m_permissionsImplementationPrefab = new Template("Permissions", scope => scope.Add<PermissionsImplementationHololens>()),
                m_deviceAudioSourcePrefab = new Template("Sound", scope => scope.Add<AudioSource>()),
                m_deviceConfiguration = configuration ?? new DeviceConfiguration(),
            },
        ]);
}
