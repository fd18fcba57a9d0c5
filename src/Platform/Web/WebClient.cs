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

    /// <summary>Begins a transfer, which ends with its owner.</summary>
    /// <param name="then">Called once, however it ended, unless it was cancelled.</param>
    public WebTransfer Send(object owner, WebRequest request, Action<WebTransfer>? then = null)
    {
        var transfer = new WebTransfer();
        Task work = world.Background.Run(owner, cancel => new WebExchange(s_http, request, transfer).Run(cancel), answer =>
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
