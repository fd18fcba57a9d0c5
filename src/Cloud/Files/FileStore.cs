using Cloud.Accounts;
using Microsoft.AspNetCore.Http;
using Platform.Graphics;
using Platform.Jobs;
using Platform.Storage;

namespace Cloud.Files;

/// <summary>Files by their content: everybody may bring one, and nobody can change one.</summary>
/// <param name="rooms">Where below the folder other services keep theirs, which are handed out here too.</param>
internal sealed class FileStore(DataFolder folder, string? shelves, Database data, TimeProvider clock, string? rooms = null)
{
    private const long k_mostFromOneInADay = 4L * 1024 * 1024 * 1024;

    /// <summary>Bytes that the smallest file takes of a disk.</summary>
    private const int k_leastOnDisk = 4096;

    internal bool Has(string name) => ContentFiles.IsName(name) && (FindBrought(name) is not null || File.Exists(ShippedPath(name)));

    /// <summary>Opens a file. Null when there is none.</summary>
    internal Stream? Open(string name)
    {
        if (!Has(name))
            return null;
        return FindBrought(name) is { } brought ? folder.Files.Open(brought) : File.OpenRead(ShippedPath(name)!);
    }

    internal long? SizeOf(string name)
    {
        using Stream? file = Open(name);
        return file?.Length;
    }

    /// <summary>Whether a file has a model in it that the program would find.</summary>
    internal bool HasModel(string name)
    {
        using Stream? file = Open(name);
        return file is not null && ModelFacts.IsIn(file);
    }

    /// <summary>Whether a file is a picture of which the program would show anything.</summary>
    internal bool HasPicture(string name)
    {
        // The file, and its copy for whoever unpacks it.
        using FileMemory.Share memory = FileMemory.Downloads.Take(2 * SizeOf(name) ?? 0);
        return Read(name) is { } picture && PictureFile.FindFlaw(picture) == PictureFlaw.None;
    }

    internal byte[]? Read(string name)
    {
        using Stream? file = Open(name);
        if (file is null)
            return null;
        byte[] content = new byte[file.Length];
        file.ReadExactly(content);
        return content;
    }

    /// <summary>Keeps all that came with the program, for when a newer one has something else in its place.</summary>
    internal void KeepShipped(CancellationToken cancel)
    {
        foreach (string path in shelves is null || !Directory.Exists(shelves) ? [] : Directory.GetFiles(shelves))
            if (ContentFiles.IsName(Path.GetFileName(path)) && !folder.Files.FileExists(OwnPath(Path.GetFileName(path))))
            {
                cancel.ThrowIfCancellationRequested();
                folder.Write(ContentFiles.PlaceOf(Path.GetFileName(path)), File.ReadAllBytes(path));
            }
    }

    /// <param name="sender">The machine: accounts cost nothing.</param>
    /// <exception cref="BadHttpRequestException">The sender has brought too much today.</exception>
    internal void Add(string name, Upload upload, string sender)
    {
        if (Has(name))
            return;
        long now = clock.GetUtcNow().ToUnixTimeSeconds(), yesterday = now - (long)TimeSpan.FromDays(1).TotalSeconds;
        long today = data.Read($"select total(max(size, {k_leastOnDisk})) from files where sender = {sender} and came > {yesterday}", row => row.GetInt64(0)).Single();
        if (today + upload.Length > k_mostFromOneInADay)
            throw new BadHttpRequestException("You have sent very much today. Go on tomorrow", StatusCodes.Status429TooManyRequests);
        upload.Keep(name);
        data.Execute($"replace into files (name, sender, size, came) values ({name}, {sender}, {upload.Length}, {now})");
    }

    private string? FindBrought(string name)
    {
        if (OwnPath(name) is var own && folder.Files.FileExists(own))
            return own;
        return rooms is not null && folder.PathOf($"{rooms}/{ContentFiles.PlaceOf(name)}") is var inRooms && folder.Files.FileExists(inRooms) ? inRooms : null;
    }

    private string OwnPath(string name) => folder.PathOf(ContentFiles.PlaceOf(name));
    private string? ShippedPath(string name) => shelves is null ? null : Path.Combine(shelves, name);
}
