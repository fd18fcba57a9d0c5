using System.Text.RegularExpressions;

namespace Desktop.Tests;

/// <summary>Which folders of the product lean on each other, read from its sources.</summary>
public sealed partial class FolderArrowsTests
{
    /// <summary>The arrows that are left. This list only shrinks.</summary>
    private static readonly string[] s_left =
    [
        "Content - Core",
        "Content - Menus",
        "Content - Startup",
        "Core - Manipulation",
        "Core - Physics",
        "Core - Players",
        "Core - Startup",
        "Core - UI",
        "Core - Voxel",
        "Core - VoxelEditor",
        "Core - Xr",
        "Manipulation - Menus",
        "Manipulation - Physics",
        "Manipulation - Players",
        "Manipulation - Services",
        "Manipulation - Startup",
        "Manipulation - UI",
        "Manipulation - VoxelEditor",
        "Manipulation - Xr",
        "Menus - Players",
        "Menus - Services",
        "Menus - Startup",
        "Menus - UI",
        "Menus - VoxelEditor",
        "Physics - Players",
        "Physics - Startup",
        "Physics - Xr",
        "Players - Startup",
        "Players - UI",
        "Players - Xr",
        "Services - Startup",
        "Startup - UI",
        "Startup - Voxel",
        "Startup - VoxelEditor",
        "Startup - Xr",
        "UI - VoxelEditor",
        "UI - Xr",
    ];

    [Fact]
    public void No_more_folders_use_each_other()
    {
        var texts = Directory.EnumerateFiles(FindSources(), "*.cs", SearchOption.AllDirectories)
            .Where(file => FolderOf(file) is not ("obj" or "bin"))
            .ToLookup(FolderOf, file => NoCode().Replace(File.ReadAllText(file), ""));
        var owners = texts
            .SelectMany(folder => folder.SelectMany(text => Declared().Matches(text)).Select(match => (Name: match.Groups[1].Value, Folder: folder.Key)))
            .DistinctBy(type => type.Name)
            .ToDictionary(type => type.Name, type => type.Folder);
        var uses = texts
            .SelectMany(folder => folder.SelectMany(text => Word().Matches(text)).Select(word => (From: folder.Key, To: owners.GetValueOrDefault(word.Value, folder.Key))))
            .ToHashSet();

        var mutual =
            from arrow in uses
            where string.CompareOrdinal(arrow.From, arrow.To) < 0 && uses.Contains((arrow.To, arrow.From))
            orderby arrow
            select $"{arrow.From} - {arrow.To}";

        Assert.Equal(s_left, mutual);
    }

    private static string FindSources()
    {
        string? folder = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(folder!, "Brelun.slnx")))
            folder = Path.GetDirectoryName(folder);
        return Path.Combine(folder!, "src", "Brelun");
    }

    private static string FolderOf(string file) => Path.GetRelativePath(FindSources(), file).Split(Path.DirectorySeparatorChar)[0];

    [GeneratedRegex("""//.*|"([^"\\\r\n]|\\.)*"|^using .*""", RegexOptions.Multiline)]
    private static partial Regex NoCode();

    [GeneratedRegex(@"^(?:public|internal) .*?(?:class|interface|enum|struct|record|delegate) (\w+)", RegexOptions.Multiline)]
    private static partial Regex Declared();

    [GeneratedRegex(@"(?<![.\w])[A-Z]\w+")]
    private static partial Regex Word();
}
