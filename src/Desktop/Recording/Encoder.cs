/*
 * Launches ffmpeg and turns its failures into FilmException. Start hands out the running process,
 * whose input the caller writes and closes before Await; Run does all of that for commands that
 * read nothing from standard input.
 */
using System.ComponentModel;
using System.Diagnostics;
using Platform.Video;

namespace Desktop.Recording;

/// <summary>Starts ffmpeg, which writes films, and says what it complained about when it fails.</summary>
internal static class Encoder
{
    internal static Process Start(params string[] arguments)
    {
        // With -y ffmpeg overwrites an existing file instead of asking, and -v error keeps all but
        // errors out of the pipe.
        var start = new ProcessStartInfo("ffmpeg", ["-v", "error", "-y", .. arguments])
        {
            RedirectStandardInput = true,
            RedirectStandardError = true,
            UseShellExecute = false,
        };
        try
        {
            return Process.Start(start)!;
        }
        catch (Win32Exception)
        {
            throw new FilmException("The program ffmpeg is missing");
        }
    }

    internal static void Run(params string[] arguments)
    {
        using Process process = Start(arguments);
        // Ends the input at once, so that ffmpeg can't wait for any.
        process.StandardInput.Close();
        Await(process);
    }

    internal static void Await(Process process)
    {
        // Reading comes before waiting: ffmpeg would block on a full error pipe, and WaitForExit
        // would never return.
        string complaint = process.StandardError.ReadToEnd();
        process.WaitForExit();
        if (process.ExitCode != 0)
            throw new FilmException(complaint.Split('\n', StringSplitOptions.RemoveEmptyEntries).LastOrDefault("The film can't be written"));
    }
}
