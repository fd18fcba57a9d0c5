namespace Brelun.Xr;

/// <summary>Where people look for their videos.</summary>
public sealed class FilmAlbum
{
    private const string k_name = "brelun";

    /// <summary>Path of the album, whether it exists or not.</summary>
    public string Folder { get; set; } = Path.Combine(Videos, k_name);

    private static string Videos => Environment.GetFolderPath(Environment.SpecialFolder.MyVideos, Environment.SpecialFolderOption.DoNotVerify) is { Length: > 0 } known
        ? known
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), "Videos");

    /// <summary>Moves a film into the album. Answers where it is now.</summary>
    /// <exception cref="IOException">It stays where it was.</exception>
    [AnyThread]
    internal string Take(string file)
    {
        Directory.CreateDirectory(Folder);
        string target = Path.Combine(Folder, Path.GetFileName(file)), draft = target + ".part";
        try
        {
            File.Copy(file, draft, overwrite: true);
            File.Move(draft, target);
        }
        catch (IOException)
        {
            File.Delete(draft);
            throw;
        }
        File.Delete(file);
        return target;
    }
}
