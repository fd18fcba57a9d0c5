namespace Brelun.Core;

[Pending]
public sealed class DeviceManager : Singleton<DeviceManager>
{
    public Template GetBodyPartManagerImplementationPrefab() => null!;
}
