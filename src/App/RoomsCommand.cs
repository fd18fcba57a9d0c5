using System.Runtime.InteropServices;
using Platform.Rooms.Udp;

namespace App;

/// <summary>`brelun rooms [--port N]`: the relay through which programs on other machines share a scene.</summary>
internal static class RoomsCommand
{
    internal static int Run(ReadOnlySpan<string> arguments)
    {
        if (ReadPort(arguments) is not { } port)
        {
            Console.Error.WriteLine("Usage: brelun rooms [--port N]");
            return 2;
        }
        using var end = new CancellationTokenSource();
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
        try
        {
            using var relay = new UdpRelay(port);
            Console.WriteLine($"Rooms on port {relay.Port}");
            relay.Run(end.Token);
            return 0;
        }
        catch (IOException e)
        {
            Console.Error.WriteLine(e.Message);
            return 1;
        }

        void Stop(PosixSignalContext context)
        {
            context.Cancel = true;
            end.Cancel();
        }
    }

    private static int? ReadPort(ReadOnlySpan<string> arguments) => arguments switch
    {
        [] => UdpRelay.DefaultPort,
        ["--port", var text] when ushort.TryParse(text, out ushort port) => port,
        _ => null,
    };
}
