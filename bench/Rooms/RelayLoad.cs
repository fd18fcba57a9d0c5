/*
 * Measures a relay's processor share and traffic, with ten client worlds in this process and the
 * relay in a child process. Measure enters the worlds into one room, gives each its marbles, then
 * has Report cover 10 s of movement and 10 s of rest. Run steps all worlds on one thread at 72
 * frames a second, and Report takes the difference of the counters before and after it.
 */
using System.Diagnostics;
using Platform.Rooms.Udp;

namespace Bench.Rooms;

/// <summary>
/// What a relay costs while ten players move thirty objects each, and while nothing moves. It runs in a process of its own.
/// </summary>
internal static class RelayLoad
{
    private const int k_players = 10;
    private const int k_objects = 30;
    private const int k_port = 5077;
    private const double k_frame = 1.0 / 72;

    internal static void Serve()
    {
        using var relay = new UdpRelay(k_port);
        relay.Run(CancellationToken.None);
    }

    internal static void Measure()
    {
        using Process server = Process.Start(Environment.ProcessPath!, "relay-server");
        try
        {
            // Worlds enter one after another, so the first can create the room and the later ones
            // find it.
            World[] worlds = [.. Enumerable.Range(0, k_players).Select(_ => Enter())];
            Marble[] marbles = [.. worlds.SelectMany(world => Enumerable.Range(0, k_objects).Select(_ => Make(world)))];
            // Two seconds that are not counted, to keep the traffic of making 300 marbles out of
            // the figures.
            Run(worlds, 2, _ => { });
            Report(server, worlds, "moving", time =>
            {
                // The planned time serves as x, so each frame brings a new position to send.
                foreach (Marble marble in marbles)
                    marble.Transform.LocalPosition = new Vector3((float)time, 1, 2);
            });
            // Lets the last movements pass through before rest is measured.
            Run(worlds, 1, _ => { });
            Report(server, worlds, "at rest", _ => { });
            foreach (World world in worlds)
                world.Dispose();
        }
        finally
        {
            server.Kill();
        }
    }

    private static void Report(Process server, World[] worlds, string name, Action<double> move)
    {
        const double seconds = 10;
        server.Refresh();
        TimeSpan before = server.TotalProcessorTime;
        (long messagesOut, long messagesIn, long bytesIn) = Sum(worlds);
        Run(worlds, seconds, move);
        server.Refresh();
        // Processor time over planned time: 0.5 s of work in 10 s prints as 5 % of one core.
        double share = (server.TotalProcessorTime - before).TotalSeconds / seconds;
        (long messagesOutAfter, long messagesInAfter, long bytesInAfter) = Sum(worlds);
        Console.WriteLine($"{name}: {share:P1} of a core; a second: {(messagesOutAfter - messagesOut) / seconds} packets to the relay, "
            + $"{(messagesInAfter - messagesIn) / seconds} back, {(bytesInAfter - bytesIn) / seconds / 1024:0} KB");
    }

    private static (long Out, long In, long BytesIn) Sum(World[] worlds) =>
        (worlds.Sum(w => w.Room.Traffic.MessagesOut), worlds.Sum(w => w.Room.Traffic.MessagesIn), worlds.Sum(w => w.Room.Traffic.BytesIn));

    private static void Run(World[] worlds, double seconds, Action<double> move)
    {
        var clock = Stopwatch.StartNew();
        // Frames are due at fixed times from the start, so a late one is followed by others
        // without a wait and the average rate holds: 10 s make about 720 frames.
        for (double next = 0; next < seconds; next += k_frame)
        {
            while (clock.Elapsed.TotalSeconds < next)
                Thread.Sleep(1);
            // Moves before the step, so that the step already sees the new positions.
            move(next);
            foreach (World world in worlds)
                world.Step((float)k_frame);
        }
    }

    private static World Enter()
    {
        var world = new World(Marble.Options);
        world.Room.Connect($"localhost:{k_port}", "bench");
        Wait(world, 10, () => world.Room.IsConnected);
        // Tries to join first and creates the room only if that has not worked within 0.2 s.
        world.Room.Join("load");
        Wait(world, 0.2, () => world.Room.IsInRoom);
        if (!world.Room.IsInRoom)
            world.Room.Create("load");
        Wait(world, 1, () => world.Room.IsInRoom);
        return world.Room.IsInRoom ? world : throw new InvalidOperationException("No relay");
    }

    private static void Wait(World world, double seconds, Func<bool> until)
    {
        var clock = Stopwatch.StartNew();
        // Runs out without an error, so Enter checks IsInRoom itself afterwards. The world has to
        // be stepped here, or its connection would not advance.
        while (clock.Elapsed.TotalSeconds < seconds && !until())
        {
            world.Step((float)k_frame);
            Thread.Sleep(5);
        }
    }

    private static Marble Make(World world) => world.Room.Instantiate(Marble.Path, Vector3.Zero, Quaternion.Identity)!.Get<Marble>()!;
}
