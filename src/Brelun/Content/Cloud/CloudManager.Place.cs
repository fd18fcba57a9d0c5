namespace Brelun.Content.Cloud;

public sealed partial class CloudManager
{
    private ServicePlace? m_place;

    /// <summary>What is asked before the services are found waits for it.</summary>
    private TaskCompletionSource<Uri?> m_home = new();

    /// <summary>Under which name a service's secret is kept, so that none ever sees another's.</summary>
    /// <param name="host">One of <see cref="ServiceAddresses"/>.</param>
    public string SecretOf(string host, string name)
    {
        string place = host.StartsWith('/') ? m_place?.Name ?? "" : host;
        return place.Length == 0 ? name : $"{name} {place}";
    }

    /// <summary>Who was in another room may find other services in this one.</summary>
    [Notice]
    private void OnLocalPlayerSpawned(Player player)
    {
        if (NetManager.Instance.IsOnline)
            FindServices();
    }

    private void FindServices()
    {
        if (World.ServiceOrNull<I_ServiceFinder>() is not { } finder)
            return;
        if (m_home.Task.IsCompleted)
            World.Web.Home = (m_home = new()).Task;
        TaskCompletionSource<Uri?> home = m_home;
        Task<ServicePlace?> finding = finder.Find(NetManager.Instance.RememberedServer);
        finding.ContinueWith(found => home.TrySetResult(found.IsCompletedSuccessfully ? found.Result?.Home : null), TaskScheduler.Default);
        World.Background.Run(this, finding.WaitAsync, EnterPlace);
    }

    private void EnterPlace(ServicePlace? place)
    {
        if (place is null || place.Name == m_place?.Name)
            return;
        m_place = place;
        ForgetLogin();
        RestoreLogin();
        if (place.Welcome is { } welcome && World.Data.Secrets.Get(RefreshTokenKey) is null)
            HandleNewRefreshToken(welcome);
        World.NotifyAll("OnServicesChanged");
    }
}
