/*
 * Starts the program and sets its exit code. Commands with their own first word run and return
 * from the switch; all other arguments go through Options.Parse to a game, either headless or in a
 * window with a Seat. Expected failures return 2, unexpected ones 3.
 */
using App;
using Brelun.Core;
using Desktop;
using Desktop.Window;
using Platform;
using Platform.Storage;

NativeSettings.Apply();
switch (args)
{
    case ["rooms", ..]:
        return RoomsCommand.Run(args.AsSpan(1));
    case ["gallery", string folder, .. string[] choice]:
        return GalleryCommand.Run(folder, choice);
    case ["shelf", string folder]:
        return ShelfCommand.Run(folder);
    case ["photos", string folder]:
        return Renewal.Renew(folder, static draft =>
        {
            ToyPhotos.Take(draft);
            RoomPhotos.Take(draft);
        });
    case ["album", string folder, .. string[] choice]:
        return AlbumCommand.Run(folder, string.Concat(choice));
    case ["lessons", string folder]:
        return LessonsCommand.Run(folder);
    case ["bake", string folder]:
        return BakeCommand.Run(folder);
    case ["--help" or "-h"]:
        Console.WriteLine(Options.k_help);
        return 0;
    case ["--version"]:
        Console.WriteLine($"Brelun XR {AppVersion.Text}");
        return 0;
}
// Declared outside the try because the catch reads it; still null there if Parse threw.
Options? options = null;
try
{
    options = Options.Parse(args);
    if (options.IsHeadless)
    {
        using var game = new Game(options);
        return game.RunHeadless();
    }
    GameWindow.ReachDisplay();
    // Whoever finds it taken opens no window.
    var data = DataFolder.Open(options.DataFolder);
    // The game is made on another thread while Seat sets up window and sound. The doorbell,
    // declared later, is disposed of first, so it can't call a seat that is gone.
    using var seat = new Seat(Task.Run(() => new Game(options, data: data)));
    using var doorbell = new Doorbell(options.DataFolder, seat.ComeToFront);
    return seat.Run();
}
catch (Exception e) when (e is UsageException or DataFolderException or FileNotFoundException or WindowException)
{
    TextLog.TryWrite(Console.Error, e.Message);
    // True if parsing failed or a script was given, or if the folder is in use and the ring
    // succeeded.
    bool isSeen = options is not { Script: null } || (e is DataFolderException { IsInUse: true } && Doorbell.Ring(options.DataFolder));
    // Whoever started it by a click has no terminal.
    if (!isSeen && Console.IsErrorRedirected)
        GameWindow.Tell(e.Message);
    return 2;
}
catch (Exception e)
{
    // Caught, so that the game is disposed of before: it keeps the scene.
    TextLog.TryWrite(Console.Error, $"{e}");
    return 3;
}
