/*
 * Warns where code tests a field or auto-property for null although its type counts as a scene
 * thing. Initialize registers Check for five kinds of operation, but only in a compilation that
 * knows Platform.Scene.Entity. Check picks out the tested operand and a form for the advice, drops
 * the cases that don't apply, and reports the rest with the test rewritten.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Analyser;

/// <summary>
/// Reports null tests of fields that hold scene objects or components: what was destroyed isn't null, so such a test
/// answers wrongly. Inside the last hooks an object's own parts are used directly, there it is right.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class DestroyedAnalyser : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor s_rule = new(
        "BRL001", "Destroyed things aren't null", "'{0}' may hold something destroyed, which isn't null: write {1}", "Scene",
        DiagnosticSeverity.Warning, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = [s_rule];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterCompilationStartAction(static start =>
        {
            if (start.Compilation.GetTypeByMetadataName("Platform.Scene.Entity") is not { } entity)
                return;
            // Made once for each compilation and shared by all its checks, which may run at the
            // same time.
            var things = new Things(entity, start.Compilation);
            start.RegisterOperationAction(
                operation => Check(operation, things),
                OperationKind.ConditionalAccess, OperationKind.Coalesce, OperationKind.CoalesceAssignment, OperationKind.IsPattern, OperationKind.Binary);
        });
    }

    private static void Check(OperationAnalysisContext context, Things things)
    {
        (IOperation? tested, string form) = context.Operation switch
        {
            IConditionalAccessOperation access => (access.Operation, "{0}.OrNull()?."),
            ICoalesceOperation coalesce => (coalesce.Value, "{0}.OrNull() ??"),
            ICoalesceAssignmentOperation assignment => (assignment.Target, "{0} = {0}.OrNull() ??"),
            IIsPatternOperation match => (match.Value, FormOf(match.Pattern)),
            IBinaryOperation { OperatorKind: BinaryOperatorKind.Equals } equals => (ComparedToNull(equals), "!{0}.IsAlive()"),
            IBinaryOperation { OperatorKind: BinaryOperatorKind.NotEquals } differs => (ComparedToNull(differs), "{0}.IsAlive()"),
            _ => (null, ""),
        };
        // An implicit conversion, say to a base class, would hide the field from IsField, so it is
        // peeled off first.
        while (tested is IConversionOperation { IsImplicit: true } conversion)
            tested = conversion.Operand;
        // tested is null when == or != compares two operands of which neither is the null
        // constant.
        if (tested is null || !IsField(tested) || !things.Contains(tested.Type) || IsLastHook(context.ContainingSymbol))
            return;
        // For m_label == null the text is m_label and the advice !m_label.IsAlive(). The form for
        // ??= takes the text twice.
        string text = tested.Syntax.ToString();
        context.ReportDiagnostic(Diagnostic.Create(s_rule, tested.Syntax.GetLocation(), text, string.Format(form, text)));
    }

    /// <summary>
    /// For a field x, "is null" gives !x.IsAlive() and "is not null" gives x.IsAlive(). Other
    /// patterns, such as { } y, stay as they are behind x.OrNull() is.
    /// </summary>
    private static string FormOf(IPatternOperation pattern) => pattern switch
    {
        IConstantPatternOperation => "!{0}.IsAlive()",
        INegatedPatternOperation { Pattern: IConstantPatternOperation } => "{0}.IsAlive()",
        _ => "{0}.OrNull() is",
    };

    private static IOperation? ComparedToNull(IBinaryOperation comparison) =>
        IsNull(comparison.RightOperand) ? comparison.LeftOperand : IsNull(comparison.LeftOperand) ? comparison.RightOperand : null;

    /// <summary>
    /// A null literal often comes wrapped in a conversion to the other side's type, so the
    /// converted operand is looked at too.
    /// </summary>
    private static bool IsNull(IOperation operation) =>
        operation.ConstantValue is { HasValue: true, Value: null } || operation is IConversionOperation { Operand.ConstantValue: { HasValue: true, Value: null } };

    /// <summary>
    /// A property counts when a field of its class belongs to it, as with a plain { get; set; }.
    /// One that computes its value has no such field and isn't reported.
    /// </summary>
    private static bool IsField(IOperation operation) => operation switch
    {
        IFieldReferenceOperation => true,
        IPropertyReferenceOperation { Property: var property } => property.ContainingType.GetMembers().OfType<IFieldSymbol>()
            .Any(field => SymbolEqualityComparer.Default.Equals(field.AssociatedSymbol, property)),
        _ => false,
    };

    /// <summary>
    /// Goes by the member's name alone, in whatever class it stands.
    /// </summary>
    private static bool IsLastHook(ISymbol symbol) => symbol.Name is "OnDisabled" or "OnDestroyed";
}
