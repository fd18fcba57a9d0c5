namespace Brelun.Services;

/// <summary>An edit service: a tool that takes over one object at a time.</summary>
public interface I_ServiceProvider
{
    ServiceMetaData GetServiceMetadata();

    /// <summary>Number of the service, one of <see cref="ServiceManager.SERVICE_IDS"/>.</summary>
    int GetServiceID();

    /// <summary>The application that makes a new item of the service's kind, if it has one.</summary>
    Template? GetCreateNewApplicationPrefab();

    /// <summary>Starts to edit the object, which was made just now when <paramref name="isNewItem"/> is true.</summary>
    void ConnectToService(SceneObject? parameter, bool isNewItem);

    void DisconnectFromService();
    bool IsConnected();

    /// <param name="beaconOperationMask">The operations that the object's beacon offers, a bit each.</param>
    bool CanServiceEditBeacon(int beaconOperationMask);

    /// <summary>Whether it stays active while it edits nothing.</summary>
    bool IsAlwaysOn();

    SceneObject GetSceneObject();
}

/// <summary>What menus show of a service. "&lt;br&gt;" in the name is a line break.</summary>
/// <param name="description">What it does, in a few words.</param>
public sealed record ServiceMetaData(string displayName, Template? iconPrefab = null, string description = "");
