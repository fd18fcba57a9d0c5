/*
 * Collects the public names of the assembly at the start, crosses off those that some other code
 * mentions, and reports the rest at the end. FindOffered and IsOffered choose the candidates, Note
 * resolves each simple name in the source to its symbol, and the end action compares the two. The
 * candidates don't change once they are found, while the uses come in from several threads and are
 * therefore kept in a concurrent dictionary.
 */
using System.Collections.Concurrent;
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Analyser;

/// <summary>
/// Reports what the product offers to others and uses nowhere itself, unless it is marked as agreed upon. What is called
/// by its name alone (notices, remote calls, commands, templates) counts as used, and so does what an interface asks for.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class UnusedAnalyser : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor s_rule = new(
        "BRL002", "Public names are used or agreed upon", "Nothing uses '{0}': mark it [Agreed] if others know it, else make it internal or remove it",
        "Scene", DiagnosticSeverity.Warning, isEnabledByDefault: true, customTags: WellKnownDiagnosticTags.CompilationEnd);

    /// <summary>
    /// One of these is enough. They are compared by class name, without the namespace.
    /// </summary>
    private static readonly HashSet<string> s_marks =
        ["AgreedAttribute", "NoticeAttribute", "RemoteCallAttribute", "DriverCommandAttribute", "DriverTargetAttribute", "TemplateAttribute", "ShippedAttribute"];

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = [s_rule];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterCompilationStartAction(static start =>
        {
            // Asks the assembly being compiled and not its references, so the check runs only
            // where the attribute itself is defined.
            if (start.Compilation.Assembly.GetTypeByMetadataName("Brelun.Core.AgreedAttribute") is null)
                return;
            ILookup<string, ISymbol> offered = FindOffered(start.Compilation.Assembly.GlobalNamespace).ToLookup(symbol => symbol.Name);
            var used = new ConcurrentDictionary<ISymbol, bool>(SymbolEqualityComparer.Default);
            start.RegisterSyntaxNodeAction(node => Note(node, offered, used), SyntaxKind.IdentifierName, SyntaxKind.GenericName);
            // Has to wait for the end: before that, a name without a use may still be mentioned in
            // a file not yet visited.
            start.RegisterCompilationEndAction(end =>
            {
                foreach (ISymbol symbol in offered.SelectMany(group => group).Where(symbol => !used.ContainsKey(symbol)))
                    end.ReportDiagnostic(Diagnostic.Create(s_rule, symbol.Locations[0], symbol.ToDisplayString()));
            });
        });
    }

    private static void Note(SyntaxNodeAnalysisContext context, ILookup<string, ISymbol> offered, ConcurrentDictionary<ISymbol, bool> used)
    {
        // Spares the costly question to the semantic model. All is true for an empty group, so
        // this skips names that nobody offers as well as those whose bearers are all known to be
        // used.
        if (offered[((SimpleNameSyntax)context.Node).Identifier.ValueText].All(used.ContainsKey))
            return;
        SymbolInfo info = context.SemanticModel.GetSymbolInfo(context.Node, context.CancellationToken);
        // Where a name fits several symbols and none is chosen, as for a method group in nameof,
        // all candidates count as used.
        foreach (ISymbol found in info.Symbol is { } one ? [one] : info.CandidateSymbols)
        {
            // Brings a use into the form in which FindOffered lists it: an extension called on a
            // value goes back to its static method, and a member of Box<int> to that of Box<T>.
            // Otherwise the lookup would miss it.
            ISymbol symbol = ((found as IMethodSymbol)?.ReducedFrom ?? found).OriginalDefinition;
            // A mention inside the symbol itself is no use: a method that only calls itself, or a
            // class named only by its own members, is still reported.
            if (!IsWithin(context.ContainingSymbol, symbol))
                used.TryAdd(symbol, true);
            // An extension is called without the name of its class.
            if (symbol is IMethodSymbol { IsExtensionMethod: true })
                used.TryAdd(symbol.ContainingType, true);
            else if (symbol.ContainingType is { CanBeReferencedByName: false, ContainingType: { } holder })
                used.TryAdd(holder, true);
        }
    }

    private static bool IsWithin(ISymbol? place, ISymbol symbol)
    {
        for (; place is not null; place = place.ContainingSymbol)
            if (SymbolEqualityComparer.Default.Equals(place, symbol))
                return true;
        return false;
    }

    /// <summary>
    /// Types that aren't public are skipped with all they contain. Members of interfaces and enums
    /// aren't listed, only the types themselves. A type without a name isn't offered but is
    /// searched, as its members can be. Constructors, operators, indexers and accessors fall
    /// through to the last case.
    /// </summary>
    private static IEnumerable<ISymbol> FindOffered(INamespaceOrTypeSymbol scope) => scope.GetMembers().SelectMany(member => member switch
    {
        INamespaceSymbol inner => FindOffered(inner),
        { DeclaredAccessibility: not Accessibility.Public } or { IsImplicitlyDeclared: true } => [],
        INamedTypeSymbol type => (IsOffered(type) ? [type] : Enumerable.Empty<ISymbol>())
            .Concat(type.TypeKind is TypeKind.Class or TypeKind.Struct || !type.CanBeReferencedByName ? FindOffered(type) : []),
        IMethodSymbol { MethodKind: MethodKind.Ordinary } or IFieldSymbol or IEventSymbol or IPropertySymbol { IsIndexer: false } => IsOffered(member) ? [member] : [],
        _ => Enumerable.Empty<ISymbol>(),
    });

    /// <summary>
    /// A mark on a record covers its members, but a mark on another class covers only the class.
    /// The other way round, one marked member spares the type that holds it.
    /// </summary>
    private static bool IsOffered(ISymbol symbol) =>
        symbol.CanBeReferencedByName && !symbol.IsOverride && !IsMarked(symbol) && !(symbol.ContainingType is { IsRecord: true } record && IsMarked(record))
        && !(symbol is INamedTypeSymbol type && type.GetMembers().Any(IsMarked)) && !IsAskedFor(symbol);

    private static bool IsMarked(ISymbol symbol) => symbol.GetAttributes().Any(mark => mark.AttributeClass is { } type && s_marks.Contains(type.Name));

    /// <summary>
    /// Compares the implementation that the type gives for an interface member with the symbol,
    /// since an overload may share the name without implementing anything.
    /// </summary>
    private static bool IsAskedFor(ISymbol symbol) => symbol is not INamedTypeSymbol && symbol.ContainingType.AllInterfaces
        .SelectMany(type => type.GetMembers(symbol.Name))
        .Any(member => SymbolEqualityComparer.Default.Equals(symbol.ContainingType.FindImplementationForInterfaceMember(member), symbol));
}
