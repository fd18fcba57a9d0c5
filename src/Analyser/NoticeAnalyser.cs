using System.Collections.Concurrent;
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Analyser;

/// <summary>
/// Reports notices that nobody sends or nobody hears: sender and handler find each other by the name alone, so a slip of
/// the pen or a renamed method would go unnoticed. Handlers that only others call are marked as agreed upon.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class NoticeAnalyser : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor s_rule = new(
        "BRL004", "Notices are sent and heard", "Nobody {0} the notice '{1}'", "Scene",
        DiagnosticSeverity.Warning, isEnabledByDefault: true, customTags: WellKnownDiagnosticTags.CompilationEnd);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = [s_rule];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterCompilationStartAction(static start =>
        {
            // What sends or hears them lies in one program, the product.
            if (start.Compilation.Assembly.GetTypeByMetadataName("Brelun.Core.AgreedAttribute") is null)
                return;
            var sent = new ConcurrentDictionary<string, Location>();
            var heard = new ConcurrentDictionary<string, Location>();
            var agreed = new ConcurrentDictionary<string, bool>();
            start.RegisterSymbolAction(symbol => NoteHandler(symbol.Symbol, heard, agreed), SymbolKind.Method);
            start.RegisterOperationAction(operation => NoteSender((IArgumentOperation)operation.Operation, sent), OperationKind.Argument);
            start.RegisterCompilationEndAction(end =>
            {
                Report(end, "hears", sent.Where(notice => !heard.ContainsKey(notice.Key)));
                Report(end, "sends", heard.Where(notice => !sent.ContainsKey(notice.Key) && !agreed.ContainsKey(notice.Key)));
            });
        });
    }

    private static void NoteHandler(ISymbol method, ConcurrentDictionary<string, Location> heard, ConcurrentDictionary<string, bool> agreed)
    {
        if (!IsMarked(method, "NoticeAttribute"))
            return;
        heard.TryAdd(method.Name, method.Locations[0]);
        if (IsMarked(method, "AgreedAttribute"))
            agreed.TryAdd(method.Name, true);
    }

    /// <summary>Notes the name under which a notice is sent. Some senders choose between two.</summary>
    private static void NoteSender(IArgumentOperation argument, ConcurrentDictionary<string, Location> sent)
    {
        if (argument.Parameter is not { Type.SpecialType: SpecialType.System_String } parameter
            || parameter.Name != "notice" && !(parameter.Ordinal == 0 && parameter.ContainingSymbol.Name is "Notify" or "NotifyBelow" or "NotifyAll"))
            return;
        foreach (IOperation part in argument.DescendantsAndSelf())
            if (part is ILiteralOperation { ConstantValue: { HasValue: true, Value: string name } })
                sent.TryAdd(name, part.Syntax.GetLocation());
    }

    private static bool IsMarked(ISymbol symbol, string mark) => symbol.GetAttributes().Any(attribute => attribute.AttributeClass?.Name == mark);

    private static void Report(CompilationAnalysisContext context, string what, IEnumerable<KeyValuePair<string, Location>> notices)
    {
        foreach (KeyValuePair<string, Location> notice in notices)
            context.ReportDiagnostic(Diagnostic.Create(s_rule, notice.Value, what, notice.Key));
    }
}
