/*
 * Searches this assembly by reflection, once, when All is first needed, and keeps the templates
 * sorted by ordinal name.
 */
using System.Reflection;

namespace Brelun.Startup;

/// <summary>Finds the templates that classes hold in static fields, as all windows and widgets do.</summary>
internal static class GalleryTemplates
{
    internal static IReadOnlyDictionary<string, Template> All { get; } = Find();

    private static SortedDictionary<string, Template> Find()
    {
        const BindingFlags statics = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var found = new SortedDictionary<string, Template>(StringComparer.Ordinal);
        // Static fields of an open generic type can't be read. A field called Template goes by its
        // class alone, as "PartsSheet"; others add the field, as "PartsSheet.s_showing". Add
        // throws if two names are equal.
        foreach (Type type in typeof(GalleryTemplates).Assembly.GetTypes().Where(type => !type.IsGenericTypeDefinition))
            foreach (FieldInfo holder in type.GetFields(statics).Where(holder => holder.FieldType == typeof(Template)))
                found.Add(holder.Name == "Template" ? type.Name : $"{type.Name}.{holder.Name}", (Template)holder.GetValue(null)!);
        return found;
    }
}
