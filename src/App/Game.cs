using System.Diagnostics;
using Brelun.Core;
using Desktop.Graphics;
using Desktop.Window;
using Platform;
using Platform.Driver;
using Platform.Scene;
using Platform.Storage;

namespace App;

/// <summary>The running product: its world, and the script that uses it if there is one.</summary>
internal sealed class Game : IDisposable
{
    private const float k_frameTime = 1 / 72f;

    private readonly TemplateCatalogue m_templates = new TemplateCatalogue().AddFrom(typeof(GameManager).Assembly);
    private readonly DataFolder m_data;
    private readonly Options m_options;

    internal Game(Options options)
    {
        m_options = options;
        m_data = DataFolder.Open(options.DataFolder);
        World = MakeWorld(m_data);
        if (options.Script is { } script)
            Driver = MakeDriver(script);
    }

    internal World World { get; }
    internal ScriptDriver? Driver { get; }

    internal void Step(float time)
    {
        Driver?.Advance();
        World.Step(time);
    }

    /// <summary>As fast as it goes, until the script ends. With others in the room everybody's time is the same.</summary>
    internal void RunHeadless()
    {
        GameView? view = null;
        Driver?.AddPictures(() => view ??= new GameView(new WindowOptions { IsHeadless = true }));
        while (Driver is { IsDone: false } && !World.IsEnding)
        {
            long start = Stopwatch.GetTimestamp();
            Step(k_frameTime);
            TimeSpan left = TimeSpan.FromSeconds(k_frameTime) - Stopwatch.GetElapsedTime(start);
            if (!World.Room.IsOffline && left > TimeSpan.Zero)
                Thread.Sleep(left);
        }
        view?.Dispose();
    }

    public void Dispose()
    {
        World.Dispose();
        m_data.Dispose();
    }

    private World MakeWorld(DataFolder data)
    {
        var world = new World(new WorldOptions
        {
            Templates = m_templates,
            Data = data,
            Log = new TextLog(Console.Error, LogLevel.Warning),
            WaitsForBackgroundWork = m_options.IsHeadless,
        });
        using World.Visit visit = world.Enter();
        world.Instantiate(m_templates.Find("Scene/Managers")!);
        if (m_options.RoomServer is { } server)
            NetManager.Instance.ServerAddress = server;
        if (m_options.Room is { } room)
            NetManager.Instance.StartRoom = room;
        return world;
    }

    private ScriptDriver MakeDriver(string script)
    {
        var source = script == "-" ? new ScriptSource(Console.In) : new ScriptSource(File.ReadLines(script));
        return new ScriptDriver(World, source, Console.Out, new DriverCommands().AddFrom(typeof(GameManager).Assembly))
        {
            WaitsForLines = m_options.IsHeadless,
        };
    }
}
