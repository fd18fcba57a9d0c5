using App;
using Brelun.Core;
using Platform.Storage;

switch (args)
{
    case ["rooms", ..]:
        return RoomsCommand.Run(args.AsSpan(1));
    case ["bake", string folder]:
        return BakeCommand.Run(folder);
    case ["--help" or "-h"]:
        Console.WriteLine(Options.k_help);
        return 0;
    case ["--version"]:
        Console.WriteLine($"Brelun XR {AppVersion.Text}");
        return 0;
}
try
{
    using var game = new Game(Options.Parse(args));
    game.RunHeadless();
    return game.Driver is { HasFailed: true } ? 1 : 0;
}
catch (Exception e) when (e is UsageException or DataFolderInUseException or FileNotFoundException)
{
    Console.Error.WriteLine(e.Message);
    return 2;
}
