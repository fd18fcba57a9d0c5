using Brelun.Keeping;
using System.Diagnostics;
using Brelun.Content.Cloud;
using Brelun.Core;
using Brelun.Menus;
using Brelun.Sharing;
using Brelun.Startup;
using Brelun.Xr;
using Desktop.Graphics;
using Desktop.Window;
using Platform;
using Platform.Driver;
using Platform.Rooms;
using Platform.Rooms.Udp;
using Platform.Scene;
using Platform.Storage;

namespace App;

/// <summary>The running product: its world, and the script that uses it if there is one.</summary>
internal sealed class Game : IDisposable
{
    internal const float k_frameTime = 1 / 72f;

    /// <summary>Seconds in which the first window opens. The own services would take its time.</summary>
    private const float k_opening = 1;

    /// <summary>How long a frame of a script waits for its work in a real room: on a dead line some answers take a minute.</summary>
    private static readonly TimeSpan s_longestWait = TimeSpan.FromSeconds(2);

    private const string k_peersRoom = "Peers";

    private readonly TemplateCatalogue m_templates = Product.FindTemplates();
    private readonly List<World> m_worlds = [];
    private readonly DataFolder m_data;
    private readonly OwnRooms m_rooms;
    private readonly ServiceFinder m_services;
    private readonly Options m_options;

    /// <summary>Messages that have come and gone through the room so far.</summary>
    private long m_messages;

    /// <summary>Joins the peers of a script inside this program; null where rooms are real.</summary>
    private readonly MemoryRelay? m_relay;

    /// <param name="answers">Those to a script; by default they go to the terminal.</param>
    /// <param name="data">The folder that the options name, if it is open already.</param>
    internal Game(Options options, TextWriter? answers = null, DataFolder? data = null)
    {
        m_options = options;
        m_relay = options.Script is not null && options.Room is null && options.RoomServer is null ? new MemoryRelay() : null;
        m_data = data ?? DataFolder.Open(options.DataFolder);
        m_rooms = new OwnRooms(Path.Combine(options.DataFolder, OwnRooms.k_folder));
        m_services = new ServiceFinder(m_data, m_rooms);
        if (options.IsHeadless)
            m_services.Begin();
        AddWorld(m_data);
        if (options.Script is { } script)
            Driver = MakeDriver(script, answers ?? Console.Out);
    }

    /// <summary>The world that is seen.</summary>
    internal World World => Driver?.World ?? m_worlds[0];

    internal ScriptDriver? Driver { get; }

    /// <summary>The user quit or the script is through.</summary>
    internal bool IsOver => World.IsEnding || Driver is { IsDone: true };

    /// <summary>Whether anything may be going on that isn't seen: a script, work in the background, news for others or from them.</summary>
    internal bool IsBusy()
    {
        long messages = World.Room.Traffic.MessagesIn + World.Room.Traffic.MessagesOut;
        bool hasNews = messages != m_messages;
        m_messages = messages;
        return hasNews || Driver is not null || World.Background.IsBusy;
    }

    internal int ExitCode => Driver is { HasFailed: true } ? 1 : 0;

    internal void Step(float time)
    {
        Driver?.Advance();
        foreach (World world in m_worlds)
            world.Step(time);
        if (m_worlds[0].Clock.UnscaledTime > k_opening)
            m_services.Begin();
    }

    internal void Quit()
    {
        using (World.Enter())
            KeptScenes.Instance.Quit();
    }

    /// <summary>Runs without a window as fast as it goes, until the script ends. In a real room everybody's time is the same.</summary>
    internal int RunHeadless()
    {
        GameView? view = null;
        Driver?.AddPictures(() => view ??= new GameView(new WindowOptions { IsHeadless = true }));
        while (!IsOver)
        {
            long start = Stopwatch.GetTimestamp();
            Step(k_frameTime);
            TimeSpan left = TimeSpan.FromSeconds(k_frameTime) - Stopwatch.GetElapsedTime(start);
            if (m_relay is null && !World.Room.IsOffline && left > TimeSpan.Zero)
                Thread.Sleep(left);
        }
        view?.Dispose();
        return ExitCode;
    }

    public void Dispose()
    {
        using (m_worlds[0].Enter())
            KeptScenes.Instance.KeepForNextTime();
        foreach (World world in m_worlds)
            world.Dispose();
        m_services.Dispose();
        m_rooms.Dispose();
        m_data.Dispose();
    }

    private void AddWorld(DataFolder? data)
    {
        var world = new World(new WorldOptions
        {
            Templates = m_templates,
            Data = data,
            Log = new TextLog(Console.Error, LogLevel.Warning),
            WaitsForBackgroundWork = m_options.IsHeadless,
        });
        if (m_relay is null)
            world.Background.LongestWait = s_longestWait;
        world.Room.Network = m_relay ?? (I_RoomNetwork)new UdpNetwork(m_rooms.Find);
        world.SetService<I_OwnRooms>(m_rooms);
        world.SetService<I_ServiceFinder>(m_services);
        using World.Visit visit = world.Enter();
        Product.Start(world, m_options.Device);
        // Windows stand where they would in a window; without one no picture says how large it is.
        if (m_options.IsHeadless)
            GameCamera.main.Height = new WindowOptions().Height;
        if (m_options.RoomServer is { } server)
            NetManager.Instance.ServerAddress = server;
        if (m_options.Room is { } room)
            NetManager.Instance.StartRoom = room;
        m_worlds.Add(world);
    }

    private ScriptDriver MakeDriver(string script, TextWriter answers)
    {
        if (script != "-" && !File.Exists(script))
            throw new UsageException($"There is no script {script}.");
        var source = script == "-" ? new ScriptSource(Console.In) : new ScriptSource(File.ReadLines(script));
        var driver = new ScriptDriver(m_worlds[0], source, answers, Product.FindCommands())
        {
            WaitsForLines = m_options.IsHeadless,
        };
        driver.Commands.Add("peer", "NUMBER", GoOnAsPeer);
        return driver;
    }

    /// <summary>The commands that follow act on another user of the same room, who comes when first called.</summary>
    private IEnumerable<float> GoOnAsPeer(DriverCall call)
    {
        const float longestWait = 10;
        int number = (int)call.Number("number");
        if (m_relay is null || number is < 1 or > 10)
            throw new DriverException(m_relay is null ? "the room is a real one" : "a room has ten places");
        bool isNew = m_worlds.Count < number;
        while (m_worlds.Count < number)
            AddWorld(data: null);
        while (!IsInRoom(call.World))
            yield return 0;
        string room = call.World.Room.IsOffline ? k_peersRoom : call.World.Room.RoomName;
        double end = call.World.Clock.Time + longestWait;
        foreach (World world in m_worlds.Take(Math.Max(number, 2)))
        {
            // A new world enters its offline room first.
            while (!IsInRoom(world))
                yield return 0;
            using (world.Enter())
                if (!NetManager.Instance.IsOnline)
                    NetManager.Instance.ConnectToOnlineRoom(RoomDetails.Named(room));
            while (world.Room.RoomName != room || !IsInRoom(world))
                yield return call.World.Clock.Time < end ? 0 : throw new DriverException("nobody came in time");
        }
        // Everybody hears of the newcomers and their hands.
        if (isNew)
            yield return 0.5f;
        ShowInSameSize(call.World, m_worlds[number - 1]);
        call.Driver.World = m_worlds[number - 1];
    }

    /// <summary>Gives one world's camera the picture size of another's: windows find their places by it before the first picture is taken.</summary>
    private static void ShowInSameSize(World world, World next)
    {
        (float Aspect, int Height) picture;
        using (world.Enter())
            picture = (GameCamera.main.Aspect, GameCamera.main.Height);
        using (next.Enter())
            (GameCamera.main.Aspect, GameCamera.main.Height) = picture;
    }

    private static bool IsInRoom(World world)
    {
        using (world.Enter())
            return NetManager.Instance.State == NetManager.NET_MANAGER_STATE.IN_ROOM && PlayerManager.Instance.GetLocalPlayer().IsAlive();
    }
}
