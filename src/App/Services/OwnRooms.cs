using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using Brelun.Sharing;
using Platform;
using Platform.Rooms.Udp;

namespace App;

/// <summary>
/// Makes its user the host: where nobody keeps rooms on this computer yet, it starts a server for them. That is a process of
/// its own, which goes on while the host is elsewhere, and ends with this program, however that ends.
/// </summary>
/// <param name="folder">What is published there.</param>
internal sealed class OwnRooms(string folder) : I_OwnRooms, IDisposable
{
    /// <summary>Where what is published there lies below the program's data, which no other program uses.</summary>
    internal const string k_folder = "rooms";

    /// <summary>How long the rooms may take to answer.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(5);

    private readonly SemaphoreSlim m_turn = new(1);
    private readonly ConcurrentDictionary<string, string> m_codes = new();
    private readonly ConcurrentDictionary<string, TaskCompletionSource<string>> m_logins = new();
    private Process? m_server;

    public int Port { get; private set; } = UdpRelay.DefaultPort;

    public bool AreOpen => m_server is { HasExited: false };

    internal RelayAddress Address => new(NetManager.k_thisComputer, Port);

    /// <summary>The last access code that was given out here for an address; null for none.</summary>
    internal string? FindCode(string email) => m_codes.GetValueOrDefault(email);

    /// <summary>Makes a login for an address in the services of the rooms, which are open.</summary>
    /// <exception cref="TimeoutException">They don't answer.</exception>
    internal async Task<string> Enter(string email)
    {
        var login = new TaskCompletionSource<string>(TaskCreationOptions.RunContinuationsAsynchronously);
        m_logins[email] = login;
        await m_server!.StandardInput.WriteLineAsync(email);
        return await login.Task.WaitAsync(s_patience);
    }

    /// <summary>Where the rooms of an address are. Those of this computer are open then.</summary>
    internal Task<RelayAddress> Find(string address) =>
        address == NetManager.k_thisComputer ? Task.Run(Open) : Task.FromResult(RelayAddress.Read(address));

    public void Dispose()
    {
        m_server?.StandardInput.Dispose();
        m_server?.Dispose();
    }

    private async Task<RelayAddress> Open()
    {
        await m_turn.WaitAsync();
        try
        {
            if (!AreOpen)
                Port = await ServiceFinder.Greet(new RelayAddress(NetManager.k_thisComputer)) is not null ? UdpRelay.DefaultPort
                    : await Start(UdpRelay.DefaultPort) ?? await Start(port: 0) ?? throw new IOException("No rooms can be opened here");
            return Address;
        }
        finally
        {
            m_turn.Release();
        }
    }

    /// <returns>The port; null when it is taken.</returns>
    private async Task<int?> Start(int port)
    {
        string[] words = ["rooms", "--port", $"{port}", "--data-dir", folder, RoomsCommand.k_untilInputEnds];
        var start = new ProcessStartInfo(Environment.ProcessPath!, words) { RedirectStandardInput = true, RedirectStandardOutput = true };
        m_server = Process.Start(start)!;
        StreamReader output = m_server.StandardOutput;
        if (await output.ReadLineAsync() is not { } greeting)
            return null;
        _ = PassOn(output);
        return int.Parse(greeting.AsSpan(greeting.LastIndexOf(' ')), CultureInfo.InvariantCulture);
    }

    private async Task PassOn(StreamReader output)
    {
        while (await output.ReadLineAsync() is { } line)
        {
            // Nobody else reads that one.
            if (RoomsCommand.Read(line, RoomsCommand.k_loginFor) is var (user, login))
            {
                if (m_logins.TryRemove(user, out TaskCompletionSource<string>? waiting))
                    waiting.SetResult(login);
                continue;
            }
            if (RoomsCommand.Read(line, RoomsCommand.k_codeFor) is var (email, code))
                m_codes[email] = code;
            TextLog.TryWrite(Console.Out, line);
        }
    }
}
