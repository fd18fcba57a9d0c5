/*
 * Answers whether a type in source can stand for an entity or something derived from it. Contains
 * asks a cache first and has IsThing decide by the kind of type: classes by their base types, type
 * parameters by their constraints, interfaces by a set. That set needs a walk through the whole
 * assembly, which is put off until the first interface is asked about.
 */
using System.Collections.Concurrent;
using Microsoft.CodeAnalysis;

namespace Analyser;

/// <summary>The types behind which something destroyed may hide: scene objects, components, and interfaces that components have.</summary>
internal sealed class Things(INamedTypeSymbol entity, Compilation compilation)
{
    private readonly ConcurrentDictionary<ITypeSymbol, bool> m_known = new(SymbolEqualityComparer.Default);
    private readonly Lazy<HashSet<ISymbol>> m_interfaces = new(() => FindInterfaces(entity, compilation));

    internal bool Contains(ITypeSymbol? type) => type is not null && m_known.GetOrAdd(type, IsThing);

    /// <summary>
    /// One fitting constraint is enough for a type parameter. Without constraints it is no thing,
    /// and neither are structs, arrays or enums.
    /// </summary>
    private bool IsThing(ITypeSymbol type) => type.TypeKind switch
    {
        TypeKind.Class => IsEntity(type, entity),
        TypeKind.Interface => m_interfaces.Value.Contains(type.OriginalDefinition),
        TypeKind.TypeParameter => ((ITypeParameterSymbol)type).ConstraintTypes.Any(Contains),
        _ => false,
    };

    private static bool IsEntity(ITypeSymbol? type, INamedTypeSymbol entity)
    {
        for (; type is not null; type = type.BaseType)
            if (SymbolEqualityComparer.Default.Equals(type, entity))
                return true;
        return false;
    }

    private static HashSet<ISymbol> FindInterfaces(INamedTypeSymbol entity, Compilation compilation)
    {
        var found = new HashSet<ISymbol>(SymbolEqualityComparer.Default);
        // Holds the namespaces and types still to be searched, so nested types are found too.
        // Referenced assemblies aren't walked.
        var open = new Stack<INamespaceOrTypeSymbol>([compilation.Assembly.GlobalNamespace]);
        while (open.Count > 0)
            foreach (ISymbol member in open.Pop().GetMembers())
            {
                if (member is not INamespaceOrTypeSymbol inner)
                    continue;
                open.Push(inner);
                // A variable of type IDisposable is no thing, even if a component has that
                // interface. Generic interfaces are kept as definitions, so that IPart<int> is
                // found under IPart<T>, which is how IsThing asks.
                if (inner is INamedTypeSymbol type && IsEntity(type, entity))
                    found.UnionWith(type.AllInterfaces.Where(i => i.ContainingNamespace?.ToString().StartsWith("System") != true).Select(i => i.OriginalDefinition));
            }
        return found;
    }
}
