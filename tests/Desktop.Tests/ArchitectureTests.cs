using System.Reflection;
using System.Runtime.CompilerServices;
using System.Xml.Linq;
using Brelun.Sharing;
using Cloud;
using Desktop.Window;

namespace Desktop.Tests;

public sealed class ArchitectureTests
{
    private static readonly Assembly s_platform = typeof(World).Assembly;
    private static readonly Assembly s_product = typeof(GameManager).Assembly;
    private static readonly Assembly s_desktop = typeof(GameWindow).Assembly;
    private static readonly Assembly s_cloud = typeof(CloudServer).Assembly;

    [Fact]
    public void Arrows_point_down_only()
    {
        Assembly[] all = [s_platform, s_product, s_desktop, s_cloud];
        Assert.Empty(Uses(s_platform));
        Assert.Equal([s_platform], Uses(s_product));
        Assert.Equal([s_platform], Uses(s_desktop));
        Assert.Equal([s_platform], Uses(s_cloud));

        Assembly[] Uses(Assembly assembly)
        {
            var names = assembly.GetReferencedAssemblies().Select(name => name.Name).ToHashSet();
            return [.. all.Where(other => names.Contains(other.GetName().Name))];
        }
    }

    /// <summary>Even code that can't be broken well: beside it another window must fit.</summary>
    [Fact]
    public void No_line_is_longer_than_170_letters()
    {
        string root = Path.GetFullPath(Path.Combine(FolderArrowsTests.FindSources(), "../.."));
        char separator = Path.DirectorySeparatorChar;
        Assert.Empty(
            from file in Directory.EnumerateFiles(root, "*.cs", SearchOption.AllDirectories)
            where !file.Contains($"{separator}obj{separator}") && !file.Contains($"{separator}bin{separator}")
            from line in File.ReadLines(file).Index()
            where line.Item.Length > 170
            select $"{Path.GetRelativePath(root, file)}:{line.Index + 1}");
    }

    /// <summary>The build would never notice that something has moved away.</summary>
    [Fact]
    public void Pictures_depend_on_files_that_exist()
    {
        string app = Path.GetFullPath(Path.Combine(FolderArrowsTests.FindSources(), "../App"));
        string[] recipes = [..
            from item in XDocument.Load(Path.Combine(app, "App.csproj")).Descendants()
            where item.Name.LocalName is "BakeRecipe" or "Look" or "Lesson"
            from recipe in item.Attribute("Include")!.Value.Split(';')
            select recipe];
        Assert.NotEmpty(recipes);
        Assert.All(recipes, recipe =>
        {
            string[] parts = recipe.Split("**/");
            string folder = Path.Combine(app, parts.Length > 1 ? parts[0] : Path.GetDirectoryName(recipe)!);
            Assert.NotEmpty(Directory.EnumerateFiles(folder, Path.GetFileName(recipe), parts.Length > 1 ? SearchOption.AllDirectories : SearchOption.TopDirectoryOnly));
        });
    }

    /// <summary>What changes belongs to a world: several run in one process.</summary>
    [Fact]
    public void No_static_field_can_be_set_anew()
    {
        string[] found = [..
            from assembly in (Assembly[])[s_platform, s_product]
            from type in assembly.GetTypes()
            where !type.IsDefined(typeof(CompilerGeneratedAttribute), false)
            from field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            where !field.IsInitOnly && !field.IsLiteral && !field.IsDefined(typeof(ThreadStaticAttribute), false)
            select $"{type.Name}.{field.Name}"];
        // These only hand out numbers that no two things share.
        Assert.Equal(["ComponentType.s_count", "Mesh.s_count", "SurfaceDetail.s_count", "Texture.s_count", "World.s_singleSlots"], found.Order());
    }
}
