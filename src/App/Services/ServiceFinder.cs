using Brelun.Content.Cloud;
using Brelun.Core;
using Brelun.Sharing;
using Cloud;
using Platform;
using Platform.Rooms.Udp;
using Platform.Storage;
using Platform.Web;

namespace App;

/// <summary>
/// Finds the services for a program: those of its room server if it answers at once, else its own, which begin when they
/// are first needed and <see cref="Begin"/> was called. Those of a host count only in the rooms there.
/// </summary>
internal sealed class ServiceFinder : I_ServiceFinder, IDisposable
{
    /// <summary>How long others may take to answer. Somebody's rooms surely do in the end.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(5);

    private static readonly HttpClient s_http = new(new SocketsHttpHandler { UseProxy = false, AllowAutoRedirect = false })
    {
        MaxResponseContentBufferSize = 64 * 1024,
    };

    /// <summary>The user as long as they have given no address.</summary>
    private static readonly string s_nobody = $"{Environment.UserName}@this-computer";

    private readonly DataFolder m_data;
    private readonly OwnRooms m_rooms;
    private readonly TaskCompletionSource m_beginning = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly Lazy<Task<CloudServer?>> m_own;

    internal ServiceFinder(DataFolder data, OwnRooms rooms)
    {
        (m_data, m_rooms) = (data, rooms);
        m_own = new Lazy<Task<CloudServer?>>(StartOwn);
    }

    /// <summary>What there is to find in every service from the start.</summary>
    internal static string Shelf { get; } = Path.Combine(AppContext.BaseDirectory, "shipped", "shelf");

    internal static string Photo { get; } = Path.Combine(AppContext.BaseDirectory, "shipped", "photos", "room.png");

    /// <summary>How long others may take to answer in a room, and at home, where they may be closed for long.</summary>
    internal (TimeSpan InRoom, TimeSpan AtHome) Patience { get; init; } = (s_patience, TimeSpan.FromSeconds(1));

    public string? LastCode => Own?.LastCode;

    public string? FindRoomCode(string email) => m_rooms.FindCode(email);

    public async Task<string?> EnterOwn(string? email)
    {
        CloudServer? own = await m_own.Value;
        if (email is null)
            own?.ForgetAddress();
        return own?.Welcome(email ?? s_nobody);
    }

    public async Task<string?> EnterRooms(string login) => (await m_own.Value)?.FindAddress(login) is { } email ? await m_rooms.Enter(email) : null;

    /// <summary>The program's own services, once they run.</summary>
    private CloudServer? Own => m_own is { IsValueCreated: true, Value: { IsCompletedSuccessfully: true, Result: var own } } ? own : null;

    /// <summary>Lets the own services start: from now on they don't slow the program's start down.</summary>
    internal void Begin() => m_beginning.TrySetResult();

    public async Task<ServicePlace?> Find(string? roomServer, bool isAtHome)
    {
        if (roomServer is not null && await FindAt(roomServer, isAtHome) is { } place)
            return place;
        return await m_own.Value is { } own ? new ServicePlace(own.Home, Welcome: own.Welcome(s_nobody)) : null;
    }

    public void Dispose()
    {
        m_beginning.TrySetCanceled();
        Own?.Dispose();
    }

    private async Task<ServicePlace?> FindAt(string roomServer, bool isAtHome)
    {
        RelayAddress address = m_rooms.Address;
        if (roomServer != NetManager.k_thisComputer && !RelayAddress.TryRead(roomServer, out address))
            return null;
        Uri home = HomeOf(address);
        return await Greet(address, isAtHome ? Patience.AtHome : Patience.InRoom) is var (name, isHosted) && !(isHosted && isAtHome)
            ? new ServicePlace(home, $"{home.Authority} {name}".TrimEnd(), IsHosted: roomServer == NetManager.k_thisComputer && m_rooms.AreOpen)
            : null;
    }

    private static Uri HomeOf(RelayAddress address) => new UriBuilder(Uri.UriSchemeHttp, address.Host, address.Port).Uri;

    /// <summary>
    /// The name of whoever keeps rooms at an address, which may be another's tomorrow, and whether they end with somebody's program. Null for nobody.
    /// </summary>
    internal static async Task<(string Name, bool IsHosted)?> Greet(RelayAddress address, TimeSpan? patience = null)
    {
        using var end = new CancellationTokenSource(patience ?? s_patience);
        try
        {
            using HttpResponseMessage answer = await s_http.GetAsync(new Uri(HomeOf(address), CloudServer.Greeting), end.Token);
            if (!answer.IsSuccessStatusCode)
                return null;
            Json greeting = Json.Parse(await answer.Content.ReadAsStringAsync(end.Token));
            return (greeting["name"].Text ?? "", greeting["isHosted"].Flag);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException)
        {
            return null;
        }
    }

    private async Task<CloudServer?> StartOwn()
    {
        await m_beginning.Task;
        try
        {
            return await Task.Run(() => CloudServer.Start(new CloudOptions
            {
                Data = m_data,
                Rooms = OwnRooms.k_folder,
                Shelf = Shelf,
                Photo = Photo,
                IsForOne = true,
                PaintPreview = PreviewPainter.Paint,
                CodePlace = CodePlace.Program,
            }));
        }
        catch (Exception e)
        {
            Log.Error("The program's own services can't run", e);
            return null;
        }
    }
}
