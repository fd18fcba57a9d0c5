using System.Reflection;

namespace Platform;

/// <summary>Finds the methods that attributes may mark.</summary>
public static class MethodSearch
{
    private const BindingFlags k_declared = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    public static IEnumerable<MethodInfo> StaticMethods(this Assembly assembly) =>
        assembly.GetTypes().SelectMany(type => type.GetMethods(BindingFlags.Static | k_declared));

    /// <summary>The methods of a type of component, then those of its bases, but not of <see cref="Component"/> itself.</summary>
    internal static IEnumerable<MethodInfo> ComponentMethods(this Type type)
    {
        for (Type t = type; t != typeof(Component); t = t.BaseType!)
            foreach (MethodInfo method in t.GetMethods(BindingFlags.Instance | k_declared))
                yield return method;
    }
}
