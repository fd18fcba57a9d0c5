using System.Net;

namespace Platform.Web;

/// <summary>The one way to the web. Answers come on the main thread, in a later frame.</summary>
public sealed class WebClient(World world)
{
    private static readonly HttpClient s_http = new(new SocketsHttpHandler
    {
        ConnectTimeout = TimeSpan.FromSeconds(15),
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
        Proxy = new ProxyForOthers(HttpClient.DefaultProxy),
        UseCookies = false,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
        DefaultRequestHeaders = { { "User-Agent", "BrelunXR" } },
    };

    /// <summary>
    /// Where addresses without a host are asked, such as "/files/NAME"; null for nowhere. Who asks before it is known
    /// waits.
    /// </summary>
    public Task<Uri?> Home { get; set; } = Task.FromResult<Uri?>(null);

    /// <summary>Decides where there are no services at home.</summary>
    public I_NetworkProbe Probe { get; set; } = new NetworkProbe();

    /// <summary>Whether it makes sense to ask anything.</summary>
    public bool IsReachable => !Home.IsCompleted || Home is { IsCompletedSuccessfully: true, Result: not null } || Probe.IsReachable;

    /// <summary>The address with the host that it has for now, to show it to people.</summary>
    public string WithHost(string address) =>
        address.StartsWith('/') && Home is { IsCompletedSuccessfully: true, Result: { } home } ? home.GetLeftPart(UriPartial.Authority) + address : address;

    /// <summary>Begins a transfer, which ends with its owner.</summary>
    /// <param name="then">Called once, however it ended, unless it was cancelled.</param>
    public WebTransfer Send(object owner, WebRequest request, Action<WebTransfer>? then = null)
    {
        var transfer = new WebTransfer();
        Task<Uri?> home = Home;
        Task work = world.Background.Run(owner, cancel => new WebExchange(s_http, request, home, transfer).Run(cancel), answer =>
        {
            transfer.Finish(answer);
            then?.Invoke(transfer);
        });
        transfer.Abort = () => world.Background.Forget(owner, work);
        return transfer;
    }

    /// <summary>Begins to fetch what lies at an address.</summary>
    public WebTransfer Get(object owner, string address, Action<WebTransfer>? then = null) => Send(owner, new WebRequest(address), then);

    /// <summary>What runs on this machine is asked directly.</summary>
    private sealed class ProxyForOthers(IWebProxy proxy) : IWebProxy
    {
        public ICredentials? Credentials { get => proxy.Credentials; set => proxy.Credentials = value; }
        public Uri? GetProxy(Uri destination) => destination.IsLoopback ? null : proxy.GetProxy(destination);
        public bool IsBypassed(Uri host) => host.IsLoopback || proxy.IsBypassed(host);
    }
}
