using System.Net;
using Cloud.Script;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Cloud;

/// <summary>The services that the program brings along, running until disposed.</summary>
public sealed class CloudServer : IDisposable
{
    private readonly WebApplication m_app;

    private CloudServer(CloudOptions options)
    {
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel => kestrel.Listen(options.Address, options.Port));
        builder.Services.AddRoutingCore().AddSingleton<IHostLifetime, EndsWhenDisposed>();
        m_app = builder.Build();
        if (options.Script is { } script)
            m_app.Use(script.Answer);
        m_app.Start();
        string address = m_app.Services.GetRequiredService<IServer>().Features.GetRequiredFeature<IServerAddressesFeature>().Addresses.First();
        Port = new Uri(address).Port;
    }

    public int Port { get; }

    /// <summary>As this machine's own programs reach it.</summary>
    public Uri Home => new($"http://{IPAddress.Loopback}:{Port}");

    /// <exception cref="IOException">The port is taken.</exception>
    public static CloudServer Start(CloudOptions options) => new(options);

    public void Dispose()
    {
        using var now = new CancellationTokenSource(0);
        m_app.StopAsync(now.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing).GetAwaiter().GetResult();
        ((IDisposable)m_app).Dispose();
    }

    /// <summary>In place of the usual lifetime, which would take Ctrl+C from the program.</summary>
    private sealed class EndsWhenDisposed : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;
        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
