namespace Brelun.Core;

public enum DevicePermission { NONE, INTERNET, ROOM_MESHING, CAMERA, COMPUTER_VISION }

/// <summary>What the device lets the program do.</summary>
public sealed class PermissionsManager : Singleton<PermissionsManager>
{
    private I_PermissionsImplementation m_implementation = null!;

    public bool HasPermission(DevicePermission aPermission) => m_implementation.HasPermission(aPermission);

    /// <param name="callback">Told whether it was granted, if anybody ever answers.</param>
    public void RequestPermission(DevicePermission aPermission, Action<bool>? callback) =>
        m_implementation.RequestPermission(aPermission, callback);

    protected override void OnCreated() =>
        m_implementation = World.Instantiate(DeviceManager.Instance.GetPermissionsImplementationPrefab(), SceneObject)
            .Get<I_PermissionsImplementation>()!;
}

public interface I_PermissionsImplementation
{
    bool HasPermission(DevicePermission aPermission);
    void RequestPermission(DevicePermission aPermission, Action<bool>? callback);
}

/// <summary>Permissions on devices that ask for nothing.</summary>
public sealed class PermissionsImplementationHololens : Component, I_PermissionsImplementation
{
    public bool HasPermission(DevicePermission aPermission) => true;
    public void RequestPermission(DevicePermission aPermission, Action<bool>? callback) => callback?.Invoke(true);
}

/// <summary>Permissions on devices that grant nothing and never answer.</summary>
[Agreed]
public sealed class PermissionsImplementationMagicLeap : Component, I_PermissionsImplementation
{
    public bool HasPermission(DevicePermission aPermission) => false;

    public void RequestPermission(DevicePermission aPermission, Action<bool>? callback)
    {
        // Nobody to ask.
    }
}
