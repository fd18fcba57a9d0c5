namespace Brelun.Services;

/// <summary>
/// Knows the edit services, starts and stops editing, and runs the one application at a time that makes a new item.
/// </summary>
public sealed partial class ServiceManager : Singleton<ServiceManager>
{
    public enum SERVICE_IDS { NONE, VOXEL_EDIT, GROUP_EDIT, PHYSICS_EDIT, MODEL_SCANNER, TEXT_EDIT }

    /// <summary>The services. Each registers itself when it is created.</summary>
    [Authored]
    public Template[] m_serviceList = [];

    private readonly OrderedDictionary<int, I_ServiceProvider> m_availableEditServices = [];
    private readonly ListenerList<bool> m_serviceStateChangeCallbacks = new();

    /// <summary>Edits at present. A thing's menu may lead from one service to the next.</summary>
    private I_ServiceProvider? m_activeService;

    public void RegisterEditService(I_ServiceProvider service)
    {
        m_availableEditServices[service.GetServiceID()] = service;
        if (!service.IsAlwaysOn())
            service.GetSceneObject().SetActive(false);
    }

    public bool CanServiceEditBeacon(int beaconOperationMask, int serviceId) =>
        m_availableEditServices.TryGetValue(serviceId, out I_ServiceProvider? service) && service.CanServiceEditBeacon(beaconOperationMask);

    /// <summary>The ids of the services that can edit such an object, in order of registration.</summary>
    public List<int> GetServicesThatEditBeacon(int beaconOperationMask) =>
        [.. m_availableEditServices.Keys.Where(id => CanServiceEditBeacon(beaconOperationMask, id))];

    public I_ServiceProvider? GetServiceById(SERVICE_IDS id)
    {
        if (m_availableEditServices.TryGetValue((int)id, out I_ServiceProvider? service))
            return service;
        Log.Error($"I don't know about service {id}");
        return null;
    }

    public ServiceMetaData? GetServiceMetaData(int serviceId)
    {
        if (m_availableEditServices.TryGetValue(serviceId, out I_ServiceProvider? service))
            return service.GetServiceMetadata();
        Log.Error($"couldnt find service: {serviceId}");
        return null;
    }

    public Dictionary<int, ServiceMetaData> GetAvailableServicesMetaData() =>
        m_availableEditServices.ToDictionary(service => service.Key, service => service.Value.GetServiceMetadata());

    public void StartEditingItem(SceneObject? parameter, bool isNewItem, int serviceId)
    {
        if (!m_availableEditServices.TryGetValue(serviceId, out I_ServiceProvider? service))
        {
            Log.Error("StartEditService error, no service available");
            return;
        }
        if (parameter.OrNull()?.Get<EditLock>() is { IsTakenByAnother: true })
        {
            FloatingTextManager.Instance.OrNull()?.Display("Somebody else<br>edits this", parameter!.Transform.Position);
            return;
        }
        // Also the same one: it has yet to give back what it edits.
        if (m_activeService.IsAlive())
            StopEditService(m_activeService);
        m_activeService = service;
        m_serviceStateChangeCallbacks.Run(true);
        if (parameter.OrNull()?.Get<NetView>() is { } view && !view.TryTakeOver())
            Log.Error("We could not transfer ownership of object we tried to service edit, there's probably something wrong ");
        service.GetSceneObject().SetActive(true);
        service.ConnectToService(parameter.OrNull(), isNewItem);
    }

    public void StopEditService(I_ServiceProvider? service)
    {
        if (!service.IsAlive())
        {
            Log.Error("StopEditService error, no service available");
            return;
        }
        if (m_activeService == service)
            m_activeService = null;
        service.DisconnectFromService();
        m_serviceStateChangeCallbacks.Run(false);
        if (!service.IsAlwaysOn())
            service.GetSceneObject().SetActive(false);
    }

    public void DisconnectFromAllServices()
    {
        if (IsCreatingNewItem)
            CreateNewItemCancelled();
        // Not each says that it is connected whenever it edits.
        if (m_activeService.IsAlive())
            StopEditService(m_activeService);
        foreach (I_ServiceProvider service in m_availableEditServices.Values.ToArray())
            if (service.IsConnected())
                service.DisconnectFromService();
    }

    /// <param name="listener">Told true when editing starts and false when it stops.</param>
    [Agreed]
    public void RegisterForServiceChangeNotifications(Action<bool> listener) => m_serviceStateChangeCallbacks.Add(listener);

    [Agreed]
    public void UnRegisterForServiceChangeNotifications(Action<bool> listener) => m_serviceStateChangeCallbacks.Remove(listener);

    protected override void OnCreated()
    {
        foreach (Template service in m_serviceList)
            World.Instantiate(service, SceneObject);
    }

    [Notice]
    private void OnLocalPlayerDespawned() => DisconnectFromAllServices();
}
