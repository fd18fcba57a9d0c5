using System.Text.Json;
using Cloud.Things;

namespace Cloud.Shelves;

/// <summary>What there is to find before anybody has brought anything. Files are named by their content.</summary>
public sealed record Shelf
{
    public const string k_index = "shelf.json";

    private const int k_shortestWord = 3;

    private static readonly JsonSerializerOptions s_format = new() { PropertyNamingPolicy = JsonNamingPolicy.CamelCase, WriteIndented = true };

    public ShelfPicture[] Pictures { get; init; } = [];
    public ShelfModel[] Models { get; init; } = [];
    public ShelfFilm[] Films { get; init; } = [];
    public ShelfThing[] Things { get; init; } = [];

    /// <summary>An empty one where there is no folder.</summary>
    public static Shelf Load(string? folder)
    {
        string index = Path.Combine(folder ?? "", k_index);
        return folder is not null && File.Exists(index) ? JsonSerializer.Deserialize<Shelf>(File.ReadAllBytes(index), s_format)! : new Shelf();
    }

    internal Asset? Find(string? uid) => Things.FirstOrDefault(thing => thing.Uid == uid)?.AsAsset();

    public void Save(string folder) => File.WriteAllBytes(Path.Combine(folder, k_index), JsonSerializer.SerializeToUtf8Bytes(this, s_format));

    /// <summary>What has to do with the query, the best first; everything where there is none.</summary>
    internal static IEnumerable<T> Search<T>(IEnumerable<T> items, string? query, Func<T, string> words)
    {
        string[] wanted = [.. SplitWords(query ?? "").Select(Stem)];
        // "a horse" is no search for all that begins with an "a".
        if (wanted.Any(static word => word.Length >= k_shortestWord))
            wanted = Array.FindAll(wanted, static word => word.Length >= k_shortestWord);
        return wanted.Length == 0
            ? items
            : items.Select(item => (Item: item, Hits: CountHits(SplitWords(words(item)))))
                .Where(static found => found.Hits > 0)
                .OrderByDescending(static found => found.Hits)
                .Select(static found => found.Item);

        int CountHits(string[] known) => wanted.Count(word => Array.Exists(known, each => each.StartsWith(word, StringComparison.OrdinalIgnoreCase)));
    }

    private static string[] SplitWords(string text) =>
        text.Split([' ', '+', ',', '.', '-', '!', '?', '\''], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    /// <summary>A word without the s of many, so that whoever looks for horses finds one too.</summary>
    private static string Stem(string word) => word.Length > k_shortestWord && word.EndsWith('s') ? word[..^1] : word;
}

/// <param name="File">A picture, or a GIF that moves.</param>
/// <param name="Film">The picture as an MP4, where there is one.</param>
/// <param name="Communities">Whose listings show it.</param>
public sealed record ShelfPicture(string File, string Title, string Author, string Licence, string Words, string[] Communities, string? Film = null)
{
    internal bool Moves => File.EndsWith(".gif", StringComparison.Ordinal);

    /// <summary>Pages are named by the file without its ending.</summary>
    internal string Id => File[..File.IndexOf('.')];
}

/// <param name="Archive">A zip with "scene.gltf" and what belongs to it.</param>
/// <param name="Picture">Square, at most 256 wide.</param>
public sealed record ShelfModel(string Uid, string Name, string Description, string Author, string Licence, string Words, string Category,
    string Archive, long Size, string Picture, int PictureWidth, int Vertices, int Faces, int Animations, bool IsPicked);

/// <param name="Duration">As in "PT12S".</param>
public sealed record ShelfFilm(string Id, string Title, string Channel, string Description, string Words, string Duration, string Picture, ShelfStream[] Streams);

/// <param name="Height">In lines.</param>
public sealed record ShelfStream(int Height, string File);

/// <summary>A published thing or scene.</summary>
public sealed record ShelfThing(string Uid, bool IsScene, string Title, string Description, string Author, string Version, string Preview, string Data)
{
    internal Asset AsAsset() => new(Uid, Author, IsScene ? 1 : 0, Title, Description, Version, Asset.k_published, Preview, Data);
}
