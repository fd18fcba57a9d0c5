/*
 * Finds two ways of replacing one number of a vector by its index: writing through the indexer,
 * and calling WithElement. Each has its own check, and both end in Report, which quotes the code
 * and proposes another form. Reading by index isn't reported. The checks depend only on the
 * operation at hand and share no state that changes.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Analyser;

/// <summary>
/// Reports vectors of which a number is written by its index. .NET 10 writes the first one instead as soon as it optimises
/// a method that uses the index twice and writes a constant.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class VectorIndexAnalyser : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor s_rule = new(
        "BRL003", "Vectors aren't written by index", "Optimised code may write another part than '{0}' names: write {1}", "Maths",
        DiagnosticSeverity.Warning, isEnabledByDefault: true);

    /// <summary>
    /// Names alone would also fit a project's own Vector3, so CheckIndexer asks for the namespace
    /// as well.
    /// </summary>
    private static readonly HashSet<string> s_vectors = ["Vector2", "Vector3", "Vector4", "Quaternion"];

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = [s_rule];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterOperationAction(CheckIndexer, OperationKind.PropertyReference);
        context.RegisterOperationAction(CheckCall, OperationKind.Invocation);
    }

    private static void CheckIndexer(OperationAnalysisContext context)
    {
        var part = (IPropertyReferenceOperation)context.Operation;
        // IsIndexer comes first because the message needs an instance and an argument, which a
        // plain property may lack. For v[0] = 1 the advice reads "v = v.With(0, ...), or a part's
        // own name".
        if (part.Property.IsIndexer && s_vectors.Contains(part.Property.ContainingType.Name) && IsNumerics(part.Property.ContainingType) && IsWritten(part))
            Report(context, $"{part.Instance!.Syntax} = {part.Instance.Syntax}.With({part.Arguments[0].Syntax}, ...), or a part's own name");
    }

    private static void CheckCall(OperationAnalysisContext context)
    {
        IMethodSymbol method = ((IInvocationOperation)context.Operation).TargetMethod;
        if (method.Name != "WithElement" || !IsNumerics(method.ContainingType))
            return;
        // The result type decides the advice: Vector2 to Vector4 are told to use With, while
        // others, such as Quaternion or Vector128, are told to go through a span.
        Report(context, method.ReturnType.Name is "Vector2" or "Vector3" or "Vector4" ? "With" : "all parts into a span, and create the vector from that");
    }

    private static void Report(OperationAnalysisContext context, string form) =>
        context.ReportDiagnostic(Diagnostic.Create(s_rule, context.Operation.Syntax.GetLocation(), context.Operation.Syntax.ToString(), form));

    private static bool IsNumerics(ITypeSymbol type) => type.ContainingNamespace.ToDisplayString() is "System.Numerics" or "System.Runtime.Intrinsics";

    private static bool IsWritten(IOperation target)
    {
        // In (v[0], v[1]) = (a, b) the parent of v[0] is a tuple, and only the outermost tuple is
        // the target of the assignment.
        while (target.Parent is ITupleOperation tuple)
            target = tuple;
        // The comparison with Target keeps out the right side, so x = v[0] is no write. Compound
        // assignments such as v[0] += 1 are assignments here too.
        return target.Parent is IAssignmentOperation assignment && assignment.Target == target || target.Parent is IIncrementOrDecrementOperation;
    }
}
