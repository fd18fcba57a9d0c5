/*
 * Looks at each method call and property access and warns when two things hold at once: the member
 * belongs to an entity or a world, and the code around it may run on another thread. Check joins
 * these questions, which IsOfMainThread and MayRunAnywhere answer. Both read the same mark, with
 * opposite effect: on the called member it allows the call, on the calling code it forbids what
 * isn't marked. No state is kept between operations, so they can be checked concurrently and in
 * any order.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Analyser;

/// <summary>
/// Reports calls from code that may run on any thread into what belongs to the main thread: worlds, scene objects and
/// components. Such code is marked [AnyThread], or is handed to a parameter that has this mark.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class ThreadAnalyser : DiagnosticAnalyzer
{
    private const string k_mark = "AnyThreadAttribute";

    private static readonly DiagnosticDescriptor s_rule = new(
        "BRL005", "The scene belongs to the main thread", "'{0}' belongs to the main thread, and this code may run on another one", "Scene",
        DiagnosticSeverity.Warning, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = [s_rule];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterCompilationStartAction(static start =>
        {
            INamedTypeSymbol? entity = start.Compilation.GetTypeByMetadataName("Platform.Scene.Entity");
            INamedTypeSymbol? world = start.Compilation.GetTypeByMetadataName("Platform.Scene.World");
            // A project that knows no scene has nothing to check, so no action is registered for
            // it.
            if (entity is null || world is null)
                return;
            start.RegisterOperationAction(operation => Check(operation, entity, world), OperationKind.Invocation, OperationKind.PropertyReference);
        });
    }

    private static void Check(OperationAnalysisContext context, INamedTypeSymbol entity, INamedTypeSymbol world)
    {
        ISymbol called = context.Operation is IInvocationOperation call ? call.TargetMethod : ((IPropertyReferenceOperation)context.Operation).Property;
        if (IsOfMainThread(called, entity, world) && MayRunAnywhere(context.Operation, context.ContainingSymbol))
            context.ReportDiagnostic(Diagnostic.Create(s_rule, context.Operation.Syntax.GetLocation(),
                called.ToDisplayString(SymbolDisplayFormat.CSharpShortErrorMessageFormat)));
    }

    private static bool IsOfMainThread(ISymbol called, INamedTypeSymbol entity, INamedTypeSymbol world)
    {
        // A local function has the class around it as its containing type, so calling one inside a
        // component would otherwise count as a call into the scene.
        if (called is IMethodSymbol { MethodKind: MethodKind.LocalFunction } || IsMarked(called))
            return false;
        // What counts is the type that declares the member, not the type of the variable: a method
        // that a component merely inherits from object isn't reported.
        for (INamedTypeSymbol? type = called.ContainingType; type is not null; type = type.BaseType)
            if (SymbolEqualityComparer.Default.Equals(type, entity) || SymbolEqualityComparer.Default.Equals(type, world))
                return true;
        return false;
    }

    /// <summary>Whether an operation stands in something marked, or in a lambda that is handed to a marked parameter.</summary>
    private static bool MayRunAnywhere(IOperation operation, ISymbol place)
    {
        // The way up must pass a lambda before it meets the argument. In Run(() => world.Find())
        // the call runs wherever Run takes it, but in Run(world.Find()) it runs at once, on the
        // caller's thread.
        bool isInLambda = false;
        for (IOperation? outer = operation.Parent; outer is not null; outer = outer.Parent)
        {
            isInLambda |= outer is IAnonymousFunctionOperation;
            // HasMark looks at the parameter alone. IsMarked would climb on to its method and
            // class, and their marks say nothing about where a lambda runs.
            if (isInLambda && outer is IArgumentOperation { Parameter: { } parameter } && HasMark(parameter))
                return true;
        }
        return IsMarked(place);
    }

    /// <summary>Whether something is marked: itself, what it belongs to, or what it does for an interface.</summary>
    private static bool IsMarked(ISymbol symbol)
    {
        // A method takes over the mark of an interface if it implements one of its members; other
        // methods of the same class don't. The mark has to be on the interface or a type around it
        // to count here.
        if (symbol is IMethodSymbol { ContainingType: { } type } && type.AllInterfaces.Where(IsMarked).SelectMany(each => each.GetMembers(symbol.Name))
            .Any(member => SymbolEqualityComparer.Default.Equals(type.FindImplementationForInterfaceMember(member), symbol)))
            return true;
        // An accessor starts from its property or event, so a mark there covers get and set. From
        // there the search climbs through the containing types and stops at the namespace.
        for (ISymbol? place = (symbol as IMethodSymbol)?.AssociatedSymbol ?? symbol; place is not null and not INamespaceSymbol; place = place.ContainingSymbol)
            if (HasMark(place))
                return true;
        return false;
    }

    private static bool HasMark(ISymbol symbol) => symbol.GetAttributes().Any(mark => mark.AttributeClass?.Name == k_mark);
}
