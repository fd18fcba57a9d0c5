using System.Text.RegularExpressions;

namespace Desktop.Tests;

/// <summary>Which folders of the product lean on each other, read from its sources.</summary>
public sealed partial class FolderArrowsTests
{
    /// <summary>From the bottom up: each folder uses those before it. The highest of them owns a type that lies in several.</summary>
    private static readonly string[] s_order =
    [
        "Core", "UI", "Xr", "House", "Sharing", "Manipulation", "Services", "Controls", "Placing", "Physics", "Voxel", "Content", "Previews", "Keeping", "Menus",
        "VoxelEditor", "PhysicsEditor", "Startup",
    ];

    /// <summary>Whoever opens them can read them without the rest.</summary>
    private static readonly string[] s_alone = ["Core", "UI"];

    /// <summary>How many words of the code still name something of a folder above. This number only falls.</summary>
    private const int k_left = 186;

    [Fact]
    public void No_more_words_point_up()
    {
        var texts = Directory.EnumerateFiles(FindSources(), "*.cs", SearchOption.AllDirectories)
            .Where(file => FolderOf(file) is not ("bin" or "obj" or "GlobalUsings.cs"))
            .ToLookup(FolderOf, file => NoCode().Replace(File.ReadAllText(file), ""));
        Assert.Equal(s_order.Order(), texts.Select(folder => folder.Key).Order());
        var owners = texts
            .SelectMany(folder => folder.SelectMany(text => Declared().Matches(text)).Select(match => (Name: match.Groups[1].Value, Folder: folder.Key)))
            .GroupBy(type => type.Name, type => Array.IndexOf(s_order, type.Folder))
            .ToDictionary(type => type.Key, type => type.Max());

        var up =
            from folder in texts
            let height = Array.IndexOf(s_order, folder.Key)
            from text in folder
            from word in Word().Matches(text)
            let above = owners.GetValueOrDefault(word.Value, height)
            where above > height
            group word.Value by (From: folder.Key, To: s_order[above]) into arrow
            orderby arrow.Count() descending
            select (Arrow: arrow.Key, Words: string.Join(", ", arrow.Distinct()), Count: arrow.Count());

        Assert.DoesNotContain(up, arrow => s_alone.Contains(arrow.Arrow.From));
        int count = up.Sum(arrow => arrow.Count);
        Assert.True(count <= k_left, $"{count} words point up:\n{string.Join('\n', up)}");
    }

    internal static string FindSources()
    {
        string? folder = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(folder!, "Brelun.slnx")))
            folder = Path.GetDirectoryName(folder);
        return Path.Combine(folder!, "src", "Brelun");
    }

    private static string FolderOf(string file) => Path.GetRelativePath(FindSources(), file).Split(Path.DirectorySeparatorChar)[0];

    [GeneratedRegex("""//.*|"([^"\\\r\n]|\\.)*"|^using .*""", RegexOptions.Multiline)]
    private static partial Regex NoCode();

    [GeneratedRegex(@"^(?:public|internal) .*?(?:record struct|class|interface|enum|struct|record|delegate) (\w+)", RegexOptions.Multiline)]
    private static partial Regex Declared();

    /// <summary>Neither members, which follow a point, nor names that get a value, nor methods that are called.</summary>
    [GeneratedRegex(@"(?<=new )[A-Z]\w+|(?<![.\w])[A-Z]\w+\b(?! = |\()")]
    private static partial Regex Word();
}
