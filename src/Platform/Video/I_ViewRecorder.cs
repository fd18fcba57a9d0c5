namespace Platform.Video;

/// <summary>Films what the user sees and hears. A service of worlds that are shown in a window.</summary>
public interface I_ViewRecorder
{
    /// <param name="path">Of an MP4.</param>
    /// <exception cref="FilmException">It can't begin.</exception>
    void Begin(string path);

    /// <summary>Why it can't go on, once that is so. The film until then can be had as usual.</summary>
    string? Halt { get; }

    /// <summary>Ends the film: no more pictures come. The file is there when <see cref="Finish"/> returns.</summary>
    void End();

    /// <summary>Films that were begun in a folder and never finished, because the program ended or the disk was full.</summary>
    IReadOnlyList<string> FindUnfinished(string folder);

    /// <summary>Writes the rest of the film and puts it there. For workers: it may take a while.</summary>
    /// <exception cref="FilmException">There is no film, or not yet.</exception>
    void Finish(string path);
}
