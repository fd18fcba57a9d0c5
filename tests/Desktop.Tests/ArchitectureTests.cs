using System.Reflection;
using System.Runtime.CompilerServices;
using Brelun.Core;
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
