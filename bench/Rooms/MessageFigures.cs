/*
 * Measures throughput, processor time and the delay of single messages for the relay and for the
 * bare library, and prints a line for each. Measure starts this program twice more as the servers,
 * then lets CountMany and TimeSingleOnes test them in alternation, so that a slow spell of the
 * machine touches both. Both methods get their callers from Enter, which returns only ready ones.
 */
using System.Diagnostics;
using Platform.Rooms.Udp;

namespace Bench.Rooms;

/// <summary>
/// `messages`: how many small messages a relay passes on, and how long a single one takes, beside the network library alone.
/// Both run in processes of their own and take turns.
/// </summary>
internal static class MessageFigures
{
    private const int k_rounds = 5;
    private const int k_callers = 4;
    /// <summary>
    /// The relay listens here and the echo server on the next port, so both can run at once.
    /// </summary>
    private const int k_port = 5078;

    /// <summary>On their way at a time, for each caller.</summary>
    private const int k_begun = 8000;

    private static readonly byte[] s_contents = new byte[16];

    /// <summary>
    /// Set so high that throttling does not shape the figures. The relay and LoneCaller both use
    /// them.
    /// </summary>
    internal static RelayLimits Limits { get; } = new() { MessagesPerSecond = 1e9, MessagesAtOnce = 1e9, BytesPerSecond = 1e12, BytesAtOnce = 1e12 };

    internal static void Serve()
    {
        using var relay = new UdpRelay(k_port, Limits);
        relay.Run(CancellationToken.None);
    }

    internal static void ServeEcho() => Echo.Serve(k_port + 1);

    internal static void Measure()
    {
        using Process relay = Process.Start(Environment.ProcessPath!, "message-server"), echo = Process.Start(Environment.ProcessPath!, "echo-server");
        try
        {
            // Gives both processes time to open their ports before the first caller connects.
            Thread.Sleep(1000);
            // In these arrays index 0 is the relay and index 1 the library alone.
            var many = new List<double>[2] { [], [] };
            var single = new List<double>[2] { [], [] };
            var work = new List<double>[2] { [], [] };
            for (int round = 0; round < k_rounds; round++)
                for (int i = 0; i < 2; i++)
                {
                    (double perSecond, double microseconds) = CountMany(i == 0, i == 0 ? relay : echo);
                    many[i].Add(perSecond);
                    work[i].Add(microseconds);
                    single[i].AddRange(TimeSingleOnes(i == 0));
                }
            Report("relay", many[0], work[0], single[0]);
            Report("library alone", many[1], work[1], single[1]);
        }
        finally
        {
            // The servers run until killed, and disposing a Process does not end it; the finally
            // keeps them from outliving a failed run.
            relay.Kill();
            echo.Kill();
        }
    }

    private static void Report(string name, List<double> many, List<double> work, List<double> single) => Console.WriteLine(
        $"| {name} | {many.Max() / 1e6:0.00} million messages a second, median {At(many, 0.5) / 1e6:0.00}, {At(work, 0.5):0.00} us of a core each "
        + $"| a single one takes {At(single, 0.5):0.00} ms, 99 % at most {At(single, 0.99):0.00} |");

    /// <summary>
    /// Picks by rank without interpolating: of five values, share 0.5 gives index 2, the middle
    /// one. The list must not be empty, and share must stay below 1.
    /// </summary>
    private static double At(List<double> values, double share) => values.Order().ElementAt((int)(values.Count * share));

    private static I_Caller Enter(bool isRelay, int number)
    {
        I_Caller caller = isRelay ? new LoneCaller(k_port, $"room {number}", s_contents) : Echo.Connect(k_port + 1, s_contents);
        // The loop header polls after each pause, since the connection only advances that way;
        // after 10 seconds it gives up.
        for (var clock = Stopwatch.StartNew(); !caller.IsReady; caller.Poll())
        {
            Thread.Sleep(1);
            if (clock.Elapsed.TotalSeconds > 10)
                throw new InvalidOperationException("Nobody answers");
        }
        return caller;
    }

    private static (double PerSecond, double Microseconds) CountMany(bool isRelay, Process server)
    {
        const double seconds = 1.5;
        I_Caller[] callers = [.. Enumerable.Range(0, k_callers).Select(i => Enter(isRelay, i))];
        var clock = Stopwatch.StartNew();
        // The threads flood for 2 s. Counting starts after 0.5 s and lasts about 1.4 s, so neither
        // the start nor the end of the flood falls inside it.
        Thread[] threads = [.. callers.Select(caller => new Thread(() => Flood(caller, clock, seconds + 0.5)))];
        foreach (Thread thread in threads)
            thread.Start();
        Thread.Sleep(500);
        (long before, TimeSpan workBefore, double start) = (callers.Sum(caller => caller.Answers), WorkOf(server), clock.Elapsed.TotalSeconds);
        Thread.Sleep(TimeSpan.FromSeconds(seconds - 0.1));
        long answers = callers.Sum(caller => caller.Answers) - before;
        // Divides by the time that really passed, as Sleep may overrun.
        double work = (WorkOf(server) - workBefore).TotalMicroseconds, time = clock.Elapsed.TotalSeconds - start;
        // The threads must be done with the callers before these are disposed.
        foreach (Thread thread in threads)
            thread.Join();
        foreach (I_Caller caller in callers)
            caller.Dispose();
        return (answers / time, work / answers);
    }

    private static void Flood(I_Caller caller, Stopwatch clock, double until)
    {
        for (long called = 0; clock.Elapsed.TotalSeconds < until; caller.Poll())
        {
            // What may still be sent: with 20,000 called and 12,500 answered, 7,500 are under way
            // and 500 are free. That is below an eighth, 1,000, so it waits for a larger batch.
            // The poll in the loop header runs after `continue` too, and brings in the answers.
            int free = k_begun - (int)(called - caller.Answers);
            if (free < k_begun / 8)
            {
                Thread.Yield();
                continue;
            }
            caller.Call(free);
            called += free;
        }
    }

    private static TimeSpan WorkOf(Process process)
    {
        // Process keeps the values it has read until it is refreshed.
        process.Refresh();
        return process.TotalProcessorTime;
    }

    private static double[] TimeSingleOnes(bool isRelay)
    {
        using I_Caller caller = Enter(isRelay, 0);
        var random = new Random(1);
        var times = new double[300];
        for (int i = 0; i < times.Length; i++)
        {
            // Pauses of 1 to 7 ms keep the calls from falling into step with a timer; the fixed
            // seed gives both servers the same pauses.
            Thread.Sleep(random.Next(1, 8));
            long start = Stopwatch.GetTimestamp();
            caller.Call(1);
            // Call i, counted from 0, is answered once i + 1 answers are in. Polling without a
            // sleep keeps the sleep's coarse steps out of the result.
            while (caller.Answers <= i)
                caller.Poll();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        return times;
    }
}
