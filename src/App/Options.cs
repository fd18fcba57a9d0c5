/*
 * Turns the arguments of the interactive program into an immutable record. Parse takes words from
 * the front of a queue and swaps the record for a changed copy at each option, so the last of two
 * equal options wins. Commands such as gallery or rooms are matched in Program before Parse is
 * called; one with the wrong number of words, such as photos without a folder, ends up here and is
 * refused as unknown. Refusals are UsageExceptions, which Program reports before it returns 2.
 */
using Brelun.Startup;

namespace App;

/// <summary>What the command line asks for.</summary>
internal sealed record Options
{
    internal const string k_help = """
        brelun                         starts Brelun XR in a window
        brelun gallery DIR [NAME]      draws all windows, widgets and toys, or those with such a name;
                                       with --small as on a screen of 1280 by 720
        brelun album DIR [NAME]        takes the pictures of the README and of docs/using.md, or those with such a name
        brelun bake DIR                makes the scenes and items that come with the program
        brelun lessons DIR             films the clips of the tutorials
        brelun photos DIR              takes the pictures that menus show
        brelun shelf DIR               makes what there is to find in the services from the start
        brelun rooms [--port N]        lets programs on other machines share rooms, published things and files;
                                       with --data-dir DIR they are kept there

          --drive FILE                 uses the program by a script, "-" reads it from the terminal; say "help" there
          --headless                   without a window; needs --drive
          --data-dir DIR               where your things are kept
          --room NAME                  starts in a room with others
          --room-server HOST[:PORT]    where such rooms are; it is remembered
          --device NAME                acts as another device than a desktop: desktop,
                                       headset, seethrough, glasses, goggles, or table:
                                       a desktop for small things on the table
          --help, --version
        """;

    /// <summary>
    /// Null without --drive. Program also reads this to decide whether an error may need a window
    /// to be seen.
    /// </summary>
    internal string? Script { get; private init; }
    internal bool IsHeadless { get; private init; }
    internal string? Room { get; private init; }
    internal string? RoomServer { get; private init; }
    internal string Device { get; private init; } = DesktopDevice.k_name;

    /// <summary>
    /// DoNotVerify yields the path even while the system folder doesn't exist yet; otherwise the
    /// result could be empty and the data folder relative to the working directory. RoomsCommand
    /// derives its own folder from this one.
    /// </summary>
    internal static string DefaultDataFolder { get; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "brelun");

    internal string DataFolder { get; private init; } = DefaultDataFolder;

    /// <exception cref="UsageException">The arguments make no sense.</exception>
    internal static Options Parse(string[] arguments)
    {
        var options = new Options();
        // Shared with the local functions below: a value that Next takes is gone from the queue
        // and isn't read as an option. It is taken as it stands, so "-" after --drive gets
        // through.
        var words = new Queue<string>(arguments);
        while (words.TryDequeue(out string? word))
            options = word switch
            {
                "--drive" => options with { Script = Next(word) },
                "--headless" => options with { IsHeadless = true },
                "--data-dir" => options with { DataFolder = Next(word) },
                "--room" => options with { Room = Next(word) },
                "--room-server" => options with { RoomServer = Next(word) },
                "--device" => options with { Device = NextDevice() },
                _ => throw new UsageException($"Nothing known about {word}. Try --help."),
            };
        // Checked after the loop, so that --headless may stand before or after --drive.
        if (options.IsHeadless && options.Script is null)
            throw new UsageException("Without a window there must be a script: --drive FILE");
        return options;

        string NextDevice()
        {
            string name = Next("--device");
            // Refused here, so an unknown name is reported before any game is created.
            return DeviceFamilies.Names.Contains(name) ? name : throw new UsageException($"There is no device {name}, only {string.Join(", ", DeviceFamilies.Names)}.");
        }

        string Next(string word) =>
            words.TryDequeue(out string? value) ? value : throw new UsageException($"{word} wants something behind it. Try --help.");
    }
}

internal sealed class UsageException(string message) : Exception(message);
