namespace Platform.Video;

/// <summary>Films what the user sees and hears. A service of worlds that are shown in a window.</summary>
public interface I_ViewRecorder
{
    /// <param name="path">Of an MP4.</param>
    /// <exception cref="FilmException">It can't begin.</exception>
    void Begin(string path);

    /// <summary>No more pictures. The file is whole when <see cref="Finish"/> returns.</summary>
    void End();

    /// <summary>For workers: it may take a while.</summary>
    /// <exception cref="FilmException">There is no film, or not all of it.</exception>
    void Finish();
}
