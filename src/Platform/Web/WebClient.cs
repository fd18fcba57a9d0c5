using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Platform.Web;

/// <summary>
/// The one way to the web. Answers come on the main thread, in a later frame. Near this machine only known services are
/// called, whoever names an address.
/// </summary>
public sealed class WebClient(World world)
{
    private static readonly HttpRequestOptionsKey<WebClient> s_sender = new("sender");
    private static readonly ProxyForOthers s_proxy = new(HttpClient.DefaultProxy);

    private static readonly HttpClient s_http = new(new SocketsHttpHandler
    {
        ConnectCallback = Connect,
        ConnectTimeout = TimeSpan.FromSeconds(15),
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
        Proxy = s_proxy,
        UseCookies = false,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
        DefaultRequestHeaders = { { "User-Agent", "BrelunXR" } },
    };

    /// <summary>All services that may be called near this machine. Who was at home once may still be answering.</summary>
    private readonly ConcurrentQueue<Task<Uri?>> m_services = [];

    /// <summary>
    /// Where addresses without a host are asked, such as "/files/NAME"; null for nowhere. Who asks before it is known
    /// waits.
    /// </summary>
    public Task<Uri?> Home
    {
        get;
        set
        {
            m_services.Enqueue(value);
            field = value;
        }
    } = Task.FromResult<Uri?>(null);

    /// <summary>Tells that nobody answered at home: whoever asks again should be asking elsewhere.</summary>
    public event Action? HomeIsSilent;

    /// <summary>Decides where there are no services at home.</summary>
    public I_NetworkProbe Probe { get; set; } = new NetworkProbe();

    /// <summary>Whether it makes sense to ask anything.</summary>
    public bool IsReachable => !Home.IsCompleted || Home is { IsCompletedSuccessfully: true, Result: not null } || Probe.IsReachable;

    /// <summary>The address with the host that it has for now, to show it to people.</summary>
    public string WithHost(string address) =>
        address.StartsWith('/') && Home is { IsCompletedSuccessfully: true, Result: { } home } ? home.GetLeftPart(UriPartial.Authority) + address : address;

    /// <summary>Lets a service be called that the user chose: it may be anywhere.</summary>
    public void Know(string address)
    {
        if (Uri.TryCreate(address, UriKind.Absolute, out Uri? service))
            m_services.Enqueue(Task.FromResult<Uri?>(service));
    }

    /// <summary>Begins a transfer, which ends with its owner.</summary>
    /// <param name="then">Called once, however it ended, unless it was cancelled.</param>
    public WebTransfer Send(object owner, WebRequest request, Action<WebTransfer>? then = null)
    {
        var transfer = new WebTransfer();
        Task<Uri?> home = request.Home is { } chosen && !(Home is { IsCompletedSuccessfully: true, Result: { } present } && present == chosen)
            ? Task.FromResult<Uri?>(chosen)
            : Home;
        Task work = world.Background.Run(owner, cancel => new WebExchange(Ask, request, home, transfer).Run(cancel), answer =>
        {
            transfer.Finish(answer);
            if (answer.Code == 0 && request.Address.StartsWith('/') && home == Home && home is { IsCompletedSuccessfully: true, Result: not null })
                HomeIsSilent?.Invoke();
            then?.Invoke(transfer);
        });
        transfer.Abort = () => world.Background.Forget(owner, work);
        return transfer;
    }

    public WebTransfer Get(object owner, string address, Action<WebTransfer>? then = null) => Send(owner, new WebRequest(address), then);

    /// <summary>Asks for an answer, whose body is still to come.</summary>
    internal Task<HttpResponseMessage> Ask(HttpRequestMessage message, CancellationToken cancel)
    {
        message.Options.Set(s_sender, this);
        return s_http.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, cancel);
    }

    private static ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken cancel)
    {
        DnsEndPoint place = context.DnsEndPoint;
        HttpRequestMessage message = context.InitialRequestMessage;
        return IsAt(place, s_proxy.GetProxy(message.RequestUri!)) || message.Options.TryGetValue(s_sender, out WebClient? sender) && sender.Knows(place)
            ? PublicWeb.Connect(socket => socket.ConnectAsync(place, cancel))
            : PublicWeb.Connect(context, cancel);
    }

    private static bool IsAt(DnsEndPoint place, Uri? address) =>
        address is not null && address.Port == place.Port && address.IdnHost.Equals(place.Host, StringComparison.OrdinalIgnoreCase);

    private bool Knows(DnsEndPoint place) =>
        m_services.Any(service => service is { IsCompletedSuccessfully: true, Result: { } address } && IsAt(place, address));

    /// <summary>What is on this machine or its network is asked directly, or not at all: a proxy might take us there.</summary>
    private sealed class ProxyForOthers(IWebProxy proxy) : IWebProxy
    {
        public ICredentials? Credentials { get => proxy.Credentials; set => proxy.Credentials = value; }

        public Uri? GetProxy(Uri destination) =>
            !proxy.IsBypassed(destination) && proxy.GetProxy(destination) is { } way && !IsNear(destination) ? way : null;

        public bool IsBypassed(Uri host) => proxy.IsBypassed(host);

        private static bool IsNear(Uri address)
        {
            try
            {
                return !PublicWeb.MayHave(address) || !Array.Exists(Dns.GetHostAddresses(address.IdnHost), PublicWeb.Has);
            }
            catch (SocketException)
            {
                // Many who have a proxy leave names to it.
                return false;
            }
        }
    }
}
