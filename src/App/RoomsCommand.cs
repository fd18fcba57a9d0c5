using System.Net;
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

    private sealed record Arguments(int Port, string DataFolder);

    internal static int Run(ReadOnlySpan<string> words)
    {
        if (Read(words) is not { } arguments)
        {
            Console.Error.WriteLine("Usage: brelun rooms [--port N] [--data-dir DIR]");
            return 2;
        }
        using var end = new CancellationTokenSource();
        using var asked = new AskedToEnd(end.Cancel);
        try
        {
            using var relay = new UdpRelay(arguments.Port);
            using var data = DataFolder.Open(arguments.DataFolder);
            using CloudServer services = CloudServer.Start(new CloudOptions
            {
                Address = IPAddress.Any,
                Port = relay.Port,
                Data = data,
                Shelf = ServiceFinder.Shelf,
                PaintPreview = PreviewPainter.Paint,
                CodePlace = CodePlace.Terminal,
                DeliverCode = ShowCode,
            });
            TextLog.TryWrite(Console.Out, $"Rooms on port {relay.Port}");
            relay.Run(end.Token);
            return 0;
        }
        catch (IOException e)
        {
            TextLog.TryWrite(Console.Error, e.Message);
            return 1;
        }
    }

    private static void ShowCode(string email, string code)
    {
        string line = $"Access code for {email}: {code}";
        if (!TextLog.TryWrite(Console.Out, line) && !TextLog.TryWrite(Console.Error, line))
            throw new IOException("Nobody can see the access code");
    }

    private static Arguments? Read(ReadOnlySpan<string> words)
    {
        var arguments = new Arguments(UdpRelay.DefaultPort, s_dataFolder);
        for (; words is [var name, var value, .. var rest]; words = rest)
        {
            if (name == "--port" && ushort.TryParse(value, out ushort port))
                arguments = arguments with { Port = port };
            else if (name == "--data-dir")
                arguments = arguments with { DataFolder = value };
            else
                return null;
        }
        return words.IsEmpty ? arguments : null;
    }
}
