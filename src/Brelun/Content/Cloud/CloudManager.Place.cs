namespace Brelun.Content.Cloud;

public sealed partial class CloudManager
{
    private ServicePlace? m_place;
    private string? m_toldCode;

    /// <summary>What is published reaches nobody else: the program's own service takes it.</summary>
    public bool IsOnlyHere => m_serverURL.StartsWith('/') && m_place is { Name: "" };

    /// <summary>Under which name a service's secret is kept, so that none ever sees another's.</summary>
    /// <param name="host">One of <see cref="ServiceAddresses"/>.</param>
    public string SecretOf(string host, string name)
    {
        string place = host.StartsWith('/') ? m_place?.Name ?? "" : host;
        return place.Length == 0 ? name : $"{name} {place}";
    }

    /// <summary>Who was in another room may find other services in this one.</summary>
    [Notice]
    private void OnLocalPlayerSpawned(Player player) => FindServices();

    private void FindServices()
    {
        if (World.ServiceOrNull<I_ServiceFinder>() is not { } finder)
            return;
        Task<ServicePlace?> finding = ServiceAddresses.Current.Place is { } chosen
            ? Task.FromResult<ServicePlace?>(chosen)
            : finder.Find(NetManager.Instance.RememberedServer);
        // What is asked meanwhile waits for the answer.
        World.Web.Home = finding.ContinueWith(static found => found.IsCompletedSuccessfully ? found.Result?.Home : null, TaskScheduler.Default);
        World.Background.Run(this, finding.WaitAsync, EnterPlace);
    }

    /// <summary>The program's own service has no other way to bring a code.</summary>
    private void TellAccessCode()
    {
        string? code = World.ServiceOrNull<I_ServiceFinder>()?.LastCode;
        if (code == m_toldCode)
            return;
        m_toldCode = code;
        if (code is not null)
            FloatingTextManager.Instance.OrNull()?.Display($"Access code:<br>{code}");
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
