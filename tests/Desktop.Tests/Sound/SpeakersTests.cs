/*
 * Checks that Speakers keep the mixer going whether a sound server is absent, silent, halted or
 * running. The mixer's Mixed event adds to one counter, and GoesOn waits for that counter to grow,
 * with or without calling MixWhatIsDue itself. Where it calls nothing, only the server can be
 * driving the mixer. The server's socket lies in a temporary folder, which Dispose removes after
 * the server has ended.
 */
using System.ComponentModel;
using System.Diagnostics;
using System.Net.Sockets;
using Desktop.Sound;

namespace Desktop.Tests.Sound;

/// <summary>Only a server lets the mixer mix here, unless a test asks for silence.</summary>
[Collection(WindowCollection.k_name)]
public sealed class SpeakersTests : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("brelun-sound-").FullName;
    private readonly Mixer m_mixer = new();
    private long m_mixed;
    private Process? m_server;

    public SpeakersTests() => m_mixer.Mixed += samples => Interlocked.Add(ref m_mixed, samples.Length);

    private string Address => $"unix:{m_folder}/native";

    [Fact]
    public async Task A_server_that_never_answers_stops_neither_time_nor_the_end()
    {
        using var server = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        server.Bind(new UnixDomainSocketEndPoint($"{m_folder}/native"));
        server.Listen();
        var speakers = new Speakers(m_mixer, Address);
        using Socket program = await server.AcceptAsync(TestContext.Current.CancellationToken);
        // The connection is accepted but no byte is sent back, so MixWhatIsDue has to keep the
        // time without the server's help.
        Assert.True(GoesOn(speakers.MixWhatIsDue));
        // Dispose runs on another thread with a limit, so that a hang ends in a TimeoutException
        // after 20 s and not in a stuck test run.
        await Task.Run(speakers.Dispose, TestContext.Current.CancellationToken).WaitAsync(TimeSpan.FromSeconds(20), TestContext.Current.CancellationToken);
    }

    [Fact]
    public void Servers_come_hang_and_go()
    {
        using var speakers = new Speakers(m_mixer, Address);
        Assert.True(GoesOn(speakers.MixWhatIsDue));
        for (int round = 0; round < 2; round++)
        {
            StartServer();
            Assert.True(GoesOn());
            Send("STOP");
            // A halted server keeps its connection open. This waits until half a second passes
            // without enough new samples; only then does the next check show MixWhatIsDue taking
            // over.
            while (GoesOn(seconds: 0.5))
                ;
            Assert.True(GoesOn(speakers.MixWhatIsDue));
            Send("CONT");
            Assert.True(GoesOn());
            EndServer();
        }
    }

    public void Dispose()
    {
        EndServer();
        m_mixer.Dispose();
        Directory.Delete(m_folder, recursive: true);
    }

    private bool GoesOn(Action? update = null, double seconds = 60)
    {
        // More than what a server has taken in before it hangs.
        long wanted = Interlocked.Read(ref m_mixed) + Mixer.k_sampleRate / 2;
        for (var time = Stopwatch.StartNew(); time.Elapsed.TotalSeconds < seconds; Thread.Sleep(10))
        {
            update?.Invoke();
            if (Interlocked.Read(ref m_mixed) >= wanted)
                return true;
        }
        return false;
    }

    private void StartServer()
    {
        var start = new ProcessStartInfo("pulseaudio", ["-n", "--daemonize=no", "--use-pid-file=no", "--exit-idle-time=-1", "--disable-shm=yes", "--log-level=error",
            "-L", $"module-native-protocol-unix socket={m_folder}/native auth-anonymous=1", "-L", "module-null-sink"]);
        (start.Environment["HOME"], start.Environment["PULSE_RUNTIME_PATH"]) = (m_folder, m_folder);
        try
        {
            m_server = Process.Start(start);
        }
        catch (Win32Exception)
        {
            Assert.Skip("There is no pulseaudio here");
        }
    }

    private void EndServer()
    {
        // Kill ends a halted process too. The wait keeps the next round's server from meeting this
        // one at the same address, and the null lets Dispose call this again without effect.
        m_server?.Kill();
        m_server?.WaitForExit();
        m_server = null;
    }

    private void Send(string signal) => Process.Start("kill", [$"-{signal}", $"{m_server!.Id}"]).WaitForExit();
}
