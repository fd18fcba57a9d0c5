using Platform.Web;

namespace Brelun.Content.Cloud;

public sealed partial class CloudManager
{
    private const float k_untilNextTry = 5;

    private ServicePlace? m_place;

    /// <summary>The last search for services, as long as it lasts.</summary>
    private Task<ServicePlace?>? m_finding;

    /// <summary>The present login is that of a newcomer, which no other replaces if it is refused.</summary>
    private bool m_isNewcomer;
    private string? m_toldCode;

    /// <summary>What is published reaches nobody else: the program's own service takes it.</summary>
    public bool IsOnlyHere => IsBuiltIn && m_place is { Name: "" };

    /// <summary>The built-in services belong to rooms that this program keeps: its user is who runs them.</summary>
    internal bool IsHosted => IsBuiltIn && m_place is { IsHosted: true };

    /// <summary>What the built-in services are asked now waits until it is known who they are.</summary>
    internal bool IsLookingForServices => m_finding is not null;

    /// <summary>Whether the cloud is the built-in one: whoever finds there what was published also reaches the files that belong to it.</summary>
    internal bool IsBuiltIn => m_serverURL.StartsWith('/');

    /// <summary>Where a secret of the present place may be sent, whoever is at home by then.</summary>
    /// <param name="host">One of <see cref="ServiceAddresses"/>; null for one that stands for itself.</param>
    internal Uri? HomeOf(string host) => host.StartsWith('/') ? m_place?.Home : null;

    /// <summary>Name under which a service's secret is kept, so that none ever sees another's.</summary>
    /// <param name="host">One of <see cref="ServiceAddresses"/>.</param>
    public string SecretOf(string host, string name)
    {
        string place = host.StartsWith('/') ? m_place?.Name ?? "" : host;
        return place.Length == 0 ? name : $"{name} {place}";
    }

    /// <summary>Looks for services: who was in another room may find others in this one.</summary>
    [Notice]
    private void OnLocalPlayerSpawned(Player player) => FindServices();

    private void FindServices()
    {
        if (World.ServiceOrNull<I_ServiceFinder>() is not { } finder)
            return;
        Task<ServicePlace?> finding = m_finding = ServiceAddresses.Current.Place is { } chosen
            ? Task.FromResult<ServicePlace?>(chosen)
            : finder.Find(NetManager.Instance.RememberedServer, isAtHome: !NetManager.Instance.IsOnline);
        // What is asked meanwhile waits for the answer.
        World.Web.Home = finding.ContinueWith(static found => found.IsCompletedSuccessfully ? found.Result?.Home : null, TaskScheduler.Default);
        World.Background.Run(this, finding.WaitAsync, place => EndSearch(finding, place), _ => EndSearch(finding, null));
    }

    /// <summary>Enters the services that a search has found. The room may have changed since: then another search counts.</summary>
    private void EndSearch(Task<ServicePlace?> finding, ServicePlace? place)
    {
        if (finding != m_finding)
            return;
        m_finding = null;
        if (place is not null && place.Name != m_place?.Name)
            EnterPlace(place);
    }

    /// <summary>Shows the access code that the program's own service has given out, which has no other way to bring one.</summary>
    private void TellAccessCode()
    {
        string? code = World.ServiceOrNull<I_ServiceFinder>()?.LastCode;
        if (code == m_toldCode)
            return;
        m_toldCode = code;
        if (code is not null)
            FloatingTextManager.Instance.OrNull()?.Display($"Access code:<br>{code}");
    }

    /// <summary>
    /// Lets who logs in or out in the user's own rooms do so in the program's own service too: that is the one at home.
    /// </summary>
    /// <param name="email">Null for who logs out: at home the program's own account does again.</param>
    private void EnterHomeToo(string? email)
    {
        if (!IsHosted || World.ServiceOrNull<I_ServiceFinder>() is not { } finder)
            return;
        string inRooms = RefreshTokenKey;
        World.Background.Run(this, finder.EnterOwn(email).WaitAsync, login =>
        {
            if (login is null)
                return;
            World.Data.Secrets.Set(k_refreshTokenStorageKey, login);
            // From home it comes along each time, until the user logs out.
            if (email is not null)
                World.Data.Secrets.Set(inRooms, "");
        });
    }

    private void EnterPlace(ServicePlace place)
    {
        m_place = place;
        // Another cloud is the same from everywhere.
        if (IsBuiltIn)
        {
            ForgetLogin();
            if (place.IsHosted && World.Data.Secrets.Get(k_refreshTokenStorageKey) is { Length: > 0 } atHome
                && World.ServiceOrNull<I_ServiceFinder>() is { } finder)
                World.Background.Run(this, finder.EnterRooms(atHome).WaitAsync, login => BeginLogin(place, login), _ => BeginLogin(place));
            else
                BeginLogin(place);
        }
        World.NotifyAll("OnServicesChanged");
    }

    /// <param name="brought">The login of a host who is known at home. It isn't kept here.</param>
    private void BeginLogin(ServicePlace place, string? brought = null)
    {
        if (place != m_place || HasRefreshToken())
            return;
        if (brought is not null)
        {
            LogInWith(brought);
            return;
        }
        RestoreLogin();
        if (!HasRefreshToken() && (place.Welcome is null || World.Data.Secrets.Get(RefreshTokenKey) is null))
            EnterAsNewcomer(place);
    }

    /// <summary>Enters with an account of the program's own, as the built-in services give one to each program.</summary>
    private void EnterAsNewcomer(ServicePlace place)
    {
        if (place.Welcome is { } welcome)
            TakeWelcome(welcome);
        else
            World.Web.Send(this, WebRequest.PostJson(m_serverURL + k_guestPath, "{}") with { Home = place.Home }, answer => TakeWelcome(place, answer));
    }

    private void TakeWelcome(ServicePlace place, WebTransfer answer)
    {
        if (place != m_place || HasRefreshToken())
            return;
        if (Json.Parse(answer.Text)["token"].Text is { Length: > 0 } welcome)
            TakeWelcome(welcome);
        else if (answer.Code is 0 or 429 or >= 500)
            After(k_untilNextTry, () =>
            {
                if (place == m_place && !HasRefreshToken())
                    EnterAsNewcomer(place);
            });
    }

    private void TakeWelcome(string welcome)
    {
        HandleNewRefreshToken(welcome);
        m_isNewcomer = true;
    }
}
