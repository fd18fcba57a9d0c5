using System.Net;
using System.Security.Cryptography;
using System.Text;
using Cloud.Accounts;
using Cloud.Files;
using Cloud.Pages;
using Cloud.Shelves;
using Cloud.Things;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Platform.Storage;

namespace Cloud;

/// <summary>The services that the program brings along, running until disposed.</summary>
public sealed class CloudServer : IDisposable
{
    /// <summary>The address that answers whoever looks for services.</summary>
    public const string Greeting = "/cloud";

    private const string k_database = "cloud/accounts.db";
    private const string k_configuration = "cloud/configuration.json";
    private const string k_key = "cloud/key";
    private const int k_keySize = 32;
    private const long k_largestBody = Uploads.k_largestFile + 1024 * 1024;

    private readonly Database m_data;
    private readonly Users m_users;
    private readonly ShelfMemory m_memory;
    private readonly LinkedFiles m_links;
    private readonly WebApplication m_app;

    private CloudServer(CloudOptions options)
    {
        DataFolder folder = options.Data ?? DataFolder.InMemory();
        DiskReserve? reserve = options.IsForOne || folder.Files is not DiskFiles ? null : new DiskReserve(folder.Root);
        m_data = new Database(folder.Files is DiskFiles ? PlaceFor(folder, k_database) : null, reserve);
        var tokens = new Tokens(FindKey(folder), options.Clock);
        m_users = new Users(m_data, tokens, options.Clock, options.IsForOne);
        var crowd = new Crowd();
        m_app = Build(options, crowd);
        OpenDoor(m_app, options, crowd);

        var shelf = Shelf.Load(options.Shelf);
        var files = new FileStore(folder, options.Shelf, m_data, options.Clock, options.Rooms);
        var uploads = new Uploads(folder, reserve);
        m_memory = new ShelfMemory(shelf, files, m_data);
        var assets = new Assets(m_data, options.Clock);
        var imports = new Imports(m_data);
        var visits = new Visits(options.Clock);
        var catalogue = new Catalogue(shelf, m_memory, assets, files, new ModelCounts(files.Open, m_data),
            options.Rooms is { } rooms ? new ThingsOfRooms(folder, $"{rooms}/{k_database}") : null);
        m_links = new LinkedFiles(uploads, options.Web);
        I_Routes[] all =
        [
            new LoginRoutes(m_users, visits, tokens, options),
            new LibraryLogin(new LibraryMembers(m_data, tokens, m_users, options.Clock), tokens),
            new AssetRoutes(assets, catalogue, m_users, files, uploads, shelf, tokens),
            new GraphQLRoutes(assets, imports, tokens),
            new FileRoutes(files, uploads),
            new SharePages(catalogue, m_users, new PaintedPreviews(files, options.PaintPreview)),
            new ImportPages(m_users, visits, imports, catalogue, files, uploads, m_links, tokens, options),
            new LibraryPages(catalogue),
            new PageParts(options.Photo),
            new PictureRoutes(shelf),
            new FilmRoutes(shelf),
            new ModelRoutes(shelf, catalogue, files, tokens),
        ];
        foreach (I_Routes routes in all)
            routes.Map(m_app);
        m_app.MapGet("/config", context => context.Response.WriteAsync(ReadConfiguration(folder)));
        m_app.MapGet(Greeting, context => context.Answer(new { service = "Brelun", name = tokens.Name, isHosted = options.IsHosted }));
        m_app.Start();
        if (folder.Files is DiskFiles)
            m_memory.Begin();
        string address = m_app.Services.GetRequiredService<IServer>().Features.GetRequiredFeature<IServerAddressesFeature>().Addresses.First();
        Port = new Uri(address).Port;
    }

    /// <summary>What every request passes before it finds its route.</summary>
    private static void OpenDoor(WebApplication app, CloudOptions options, Crowd crowd)
    {
        bool isForThisMachine = IPAddress.IsLoopback(options.Address);
        app.Use(new Door(isForThisMachine).LetIn);
        // A proxy on this machine says who asks it, and for what.
        if (!isForThisMachine)
            app.UseForwardedHeaders(new ForwardedHeadersOptions { ForwardedHeaders = ForwardedHeaders.All });
        app.Use(crowd.LetIn);
        if (options.Script is { } script)
            app.Use(script.Answer);
        app.Use(Page.ExplainNothing);
    }

    public int Port { get; }

    /// <summary>The accounts, for tests that fill them.</summary>
    internal Database Data => m_data;

    /// <summary>The address by which this machine's own programs reach it.</summary>
    public Uri Home => new($"http://{IPAddress.Loopback}:{Port}");

    /// <exception cref="IOException">The port is taken, or the data can't be opened.</exception>
    public static CloudServer Start(CloudOptions options) => new(options);

    /// <summary>What was last sent to anybody and still lets them in, for a program that shows it itself.</summary>
    public string? LastCode => m_users.LastCode;

    /// <summary>A login for a user of this program, without a code.</summary>
    public string Welcome(string email) => m_users.MakeRefreshToken(m_users.Enter(email));

    /// <summary>Takes its address from the only user, who then is whoever is welcomed next.</summary>
    public void ForgetAddress() => m_users.ForgetAddress();

    /// <summary>The address that somebody has logged in with; null for who has none, or isn't logged in any more.</summary>
    /// <param name="login">As <see cref="Welcome"/> gives it.</param>
    public string? FindAddress(string login) => m_users.FindAddress(login);

    public void Dispose()
    {
        using var now = new CancellationTokenSource(0);
        m_app.StopAsync(now.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing).GetAwaiter().GetResult();
        ((IDisposable)m_app).Dispose();
        m_links.Dispose();
        m_memory.Dispose();
        m_data.Dispose();
    }

    private static WebApplication Build(CloudOptions options, Crowd crowd)
    {
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxRequestBodySize = k_largestBody;
            Crowd.Limit(kestrel.Limits);
            if (options.Address.Equals(IPAddress.IPv6Any))
                kestrel.ListenAnyIP(options.Port, crowd.Watch);
            else
                kestrel.Listen(options.Address, options.Port, crowd.Watch);
        }).UseSockets(Crowd.Limit);
        builder.Services.AddRoutingCore().AddSingleton<IHostLifetime, EndsWhenDisposed>();
        return builder.Build();
    }

    /// <summary>Texts that whoever runs the service has for all programs, such as a message of the day.</summary>
    private static string ReadConfiguration(DataFolder folder) => folder.Read(k_configuration) is { } texts ? Encoding.UTF8.GetString(texts) : "{}";

    /// <summary>Where a file lies that only its owner may read. It is made when it is missing.</summary>
    private static string PlaceFor(DataFolder folder, string file)
    {
        string path = folder.PathOf(file);
        if (!folder.Files.FileExists(path))
            folder.Write(file, [], isPrivate: true);
        return path;
    }

    private static byte[] FindKey(DataFolder folder)
    {
        if (folder.Read(k_key) is { Length: k_keySize } key)
            return key;
        key = RandomNumberGenerator.GetBytes(k_keySize);
        folder.Write(k_key, key, isPrivate: true);
        return key;
    }

    /// <summary>Takes the place of the usual lifetime, which would take Ctrl+C from the program.</summary>
    private sealed class EndsWhenDisposed : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;
        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
