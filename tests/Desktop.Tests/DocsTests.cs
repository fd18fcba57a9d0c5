using System.Text.RegularExpressions;

namespace Desktop.Tests;

/// <summary>Whoever looks for what the pages of docs name finds it.</summary>
public sealed partial class DocsTests
{
    private static readonly string s_root = Path.GetFullPath(Path.Combine(FolderArrowsTests.FindSources(), "../.."));

    /// <summary>Paths from the root, with "/" between folders and before the first.</summary>
    private static readonly string[] s_files = [..
        from folder in (string[])["", "src", "tests", "scripts", "docs", "bench"]
        from file in Directory.EnumerateFiles(Path.Combine(s_root, folder), "*", folder.Length > 0 ? SearchOption.AllDirectories : SearchOption.TopDirectoryOnly)
        let path = $"/{Path.GetRelativePath(s_root, file).Replace(Path.DirectorySeparatorChar, '/')}"
        where !Built().IsMatch(path)
        select path];

    [Fact]
    public void Files_folders_and_names_exist()
    {
        HashSet<string> known = [.. s_files.Where(file => Code().IsMatch(file)).SelectMany(file => WordsOf(file))];
        Assert.Empty(
            from page in s_files
            where page.EndsWith(".md", StringComparison.Ordinal)
            from term in Term().Matches(Sample().Replace(File.ReadAllText(s_root + page), ""))
            let text = Quoted().Replace(term.Groups[1].Value, "")
            where FilePath().IsMatch(text) ? !Exists(text) : Name().Matches(text).Any(name => !known.Contains(name.Value))
            select $"{page}: {text}");
    }

    [Fact]
    public void What_decides_stands_in_the_file_that_is_named()
    {
        string[] rows = [..
            from line in File.ReadLines(Path.Combine(s_root, "docs/decisions.md"))
            where line.StartsWith("| ", StringComparison.Ordinal) && line != "| What | Where |"
            select line];
        Assert.True(rows.Length > 200);
        Assert.All(rows, row =>
        {
            Match decision = Decision().Match(row);
            Assert.True(decision.Success, row);
            string file = Assert.Single(s_files, file => ((string[])["/src/Brelun/", "/src/", "/"]).Any(folder => file == folder + decision.Groups[1].Value));
            Assert.Empty(Term().Matches(decision.Groups[2].Value).Select(name => name.Groups[1].Value).Except(WordsOf(file)));
        });
    }

    [Fact]
    public void The_layout_names_every_folder_of_the_product()
    {
        string page = File.ReadAllText(Path.Combine(s_root, "docs/architecture.md"));
        Assert.All(Directory.EnumerateDirectories(FolderArrowsTests.FindSources()).Select(folder => Path.GetFileName(folder)).Except(["bin", "obj"]),
            folder => Assert.Matches($@"\s{folder}/\s", page));
    }

    /// <summary>Also a part of a path, from any folder on, and a file without its ending.</summary>
    private static bool Exists(string path) =>
        Array.Exists(s_files, file => $"{file}/".Contains($"/{path.Trim('/')}/", StringComparison.Ordinal) || file.Contains($"/{path}.", StringComparison.Ordinal));

    private static IEnumerable<string> WordsOf(string file) => Word().Matches(Comment().Replace(File.ReadAllText(s_root + file), "")).Select(word => word.Value);

    [GeneratedRegex("/(bin|obj|node_modules)/")]
    private static partial Regex Built();

    [GeneratedRegex("```.*?```", RegexOptions.Singleline)]
    private static partial Regex Sample();

    [GeneratedRegex(@"`([^`\r\n]+)`")]
    private static partial Regex Term();

    [GeneratedRegex("\"[^\"]*\"")]
    private static partial Regex Quoted();

    /// <summary>Below one of the project's folders: those of the product begin with a capital.</summary>
    [GeneratedRegex(@"^((src|tests|scripts|docs|bench|[A-Z]\w+)(/[\w.]+)+/?|[\w.]+\.(cs|md|sh|shapes))$")]
    private static partial Regex FilePath();

    /// <summary>As this project writes types, members, fields and constants.</summary>
    [GeneratedRegex(@"\b([A-Z][A-Za-z]*[a-z]|[mks]_\w+|I_\w+)\b(?!=)")]
    private static partial Regex Name();

    [GeneratedRegex(@"\w+")]
    private static partial Regex Word();

    [GeneratedRegex("//.*")]
    private static partial Regex Comment();

    [GeneratedRegex(@"\.(cs|frag)$")]
    private static partial Regex Code();

    /// <summary>A row of the list of decisions: the file, and what decides it there.</summary>
    [GeneratedRegex(@"^\| .+ \| `([\w./]+)`(?:: (.+))? \|$")]
    private static partial Regex Decision();
}
