using System.Net;
using System.Net.Sockets;
using Cloud;
using Platform;
using Platform.Rooms.Udp;
using Platform.Storage;

namespace App;

/// <summary>
/// `brelun rooms`: the relay through which programs on other machines share a scene, and the services for all of them
/// behind the same port number.
/// </summary>
internal static class RoomsCommand
{
    /// <summary>A folder serves one program, so this is not the one of the person at this machine.</summary>
    private static readonly string s_dataFolder = $"{Options.DefaultDataFolder}-rooms";

    /// <summary>Option for a program that starts the command: the rooms close with it, not with a key that was meant for it.</summary>
    internal const string k_untilInputEnds = "--until-input-ends";

    private const string k_is = ": ";

    /// <summary>What lines of the output begin with that tell how an address gets in.</summary>
    internal const string k_codeFor = "Access code for ", k_loginFor = "Login for ";

    private sealed record Arguments(int Port, string DataFolder, bool EndsWithInput);

    internal static int Run(ReadOnlySpan<string> words)
    {
        if (Read(words) is not { } arguments)
        {
            Console.Error.WriteLine("Usage: brelun rooms [--port N] [--data-dir DIR]");
            return 2;
        }
        using var end = new CancellationTokenSource();
        using var asked = new AskedToEnd(arguments.EndsWithInput ? static () => { } : end.Cancel);
        try
        {
            using UdpRelay relay = OpenRelay(arguments.Port);
            using var data = DataFolder.Open(arguments.DataFolder);
            using CloudServer services = CloudServer.Start(new CloudOptions
            {
                Address = IPAddress.IPv6Any,
                Port = relay.Port,
                Data = data,
                Shelf = ServiceFinder.Shelf,
                Photo = ServiceFinder.Photo,
                PaintPreview = PreviewPainter.Paint,
                IsHosted = arguments.EndsWithInput,
                CodePlace = CodePlace.Terminal,
                DeliverCode = ShowCode,
            });
            TextLog.TryWrite(Console.Out, OwnAddress.Find() is { } own
                ? $"Others type {new RelayAddress($"{own}", relay.Port).ShortText} into the field Server. The rooms are open on port {relay.Port}"
                : $"There is no network. The rooms are open for this computer, on port {relay.Port}");
            if (arguments.EndsWithInput)
                _ = Task.Run(() => FollowInput(services, end));
            relay.Run(end.Token);
            if (arguments.EndsWithInput)
                relay.SayGoodbye();
            return 0;
        }
        catch (IOException e)
        {
            TextLog.TryWrite(Console.Error, e.Message);
            return 1;
        }
    }

    /// <summary>Any port will do if none is named, but only one that the services can have, too.</summary>
    private static UdpRelay OpenRelay(int port)
    {
        var relay = new UdpRelay(port);
        while (port == 0 && !IsFreeForServices(relay.Port))
        {
            relay.Dispose();
            relay = new UdpRelay(port);
        }
        return relay;
    }

    private static bool IsFreeForServices(int port)
    {
        try
        {
            using TcpListener listener = TcpListener.Create(port);
            listener.Start();
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }

    private static void ShowCode(string email, string code)
    {
        string line = k_codeFor + email + k_is + code;
        if (!TextLog.TryWrite(Console.Out, line) && !TextLog.TryWrite(Console.Error, line))
            throw new IOException("Nobody can see the access code");
    }

    /// <summary>The address, and what lets it in, that a line of the command's output tells; null for any other line.</summary>
    /// <param name="what">What the line begins with.</param>
    internal static (string Email, string Key)? Read(string line, string what) =>
        line.StartsWith(what, StringComparison.Ordinal) && line.LastIndexOf(k_is, StringComparison.Ordinal) is var end && end > what.Length
            ? (line[what.Length..end], line[(end + k_is.Length)..])
            : null;

    /// <summary>Gives the program that keeps the rooms a login for each address on the input, and closes them when that ends.</summary>
    private static async Task FollowInput(CloudServer services, CancellationTokenSource end)
    {
        using var input = new StreamReader(Console.OpenStandardInput());
        while (await input.ReadLineAsync() is { } email)
            try
            {
                TextLog.TryWrite(Console.Out, k_loginFor + email + k_is + services.Welcome(email));
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // The user is a guest then, as others are.
                TextLog.TryWrite(Console.Error, $"No login for {email}: {e.Message}");
            }
        await end.CancelAsync();
    }

    private static Arguments? Read(ReadOnlySpan<string> words)
    {
        var arguments = new Arguments(UdpRelay.DefaultPort, s_dataFolder, EndsWithInput: false);
        for (; !words.IsEmpty; words = words[(words[0] == k_untilInputEnds ? 1 : 2)..])
            if (words is [k_untilInputEnds, ..])
                arguments = arguments with { EndsWithInput = true };
            else if (words is ["--port", var value, ..] && ushort.TryParse(value, out ushort port))
                arguments = arguments with { Port = port };
            else if (words is ["--data-dir", var folder, ..])
                arguments = arguments with { DataFolder = folder };
            else
                return null;
        return arguments;
    }
}
