using System.Collections.Immutable;
using Analyser;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Desktop.Tests;

/// <summary>The rules of our own: in each text, every second part is what they must report.</summary>
public sealed class AnalyserTests
{
    [Theory]
    [InlineData("void F(int i, Vector3 v) { |v[i]| = 1; |v[0]|++; v.X = v[i]; (|v[i]|, v.Y) = (v[1], 2); }")]
    [InlineData("void F(int i, Quaternion[] all) { |all[i][i]| = 1; all[i] = all[0]; }")]
    [InlineData("void F(int i, Vector4 v, float[] f) { f[i] = 1; v = |v.WithElement(i, 2)|; var w = |Vector128<int>.Zero.WithElement(i, 2)|; }")]
    public Task Vectors_are_not_written_by_index(string code) => AssertReports(new VectorIndexAnalyser(), code);

    [Theory]
    [InlineData("Component m_field; void F(Component local) { if (|m_field| != null) |m_field|?.Destroy(); local?.Destroy(); }")]
    [InlineData("SceneObject Field { get; set; } void OnDestroyed() => Field?.Destroy(); void F() { var x = |Field| ?? null; }")]
    public Task Destroyed_things_are_not_null(string code) => AssertReports(new DestroyedAnalyser(), code);

    [Theory]
    [InlineData("[AnyThread] void F(SceneObject thing) { |thing.Destroy()|; } void G(SceneObject thing) => thing.Destroy();")]
    [InlineData("void F(Component thing) { Run(() => |thing.Destroy()|); thing.Destroy(); } void Run([AnyThread] System.Action work) { }")]
    [InlineData("class Work(SceneObject thing) : Platform.Jobs.I_Job { public void Execute() => |thing.Destroy()|; void F() => thing.Destroy(); }")]
    public Task The_scene_belongs_to_the_main_thread(string code) => AssertReports(new ThreadAnalyser(), code);

    /// <summary>Only within the product, which is known by its mark for agreed names.</summary>
    [Theory]
    [InlineData("[Notice] void OnHeard() => World.Current.NotifyAll(\"OnHeard\"); [Notice] void |OnNeverSent|() { }")]
    [InlineData("void F(SceneObject thing, bool isOn) => thing.Notify(isOn ? |\"OnNeverHeard\"| : |\"OnNorThis\"|);")]
    public Task Notices_are_sent_and_heard(string code) =>
        AssertReports(new NoticeAnalyser(), $"{code} }} namespace Brelun.Core {{ class AgreedAttribute : System.Attribute {{ }}");

    private static async Task AssertReports(DiagnosticAnalyzer rule, string code)
    {
        string[] parts = code.Split('|');
        string usings = "using System.Numerics; using System.Runtime.Intrinsics; using Platform.Scene;";
        var compilation = CSharpCompilation.Create("Sample", [CSharpSyntaxTree.ParseText($"{usings} class Sample {{ {string.Concat(parts)} }}")],
            ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator).Select(path => MetadataReference.CreateFromFile(path)),
            new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary));
        Assert.DoesNotContain(compilation.GetDiagnostics(), found => found.Severity == DiagnosticSeverity.Error);

        ImmutableArray<Diagnostic> found = await compilation.WithAnalyzers([rule]).GetAnalyzerDiagnosticsAsync(TestContext.Current.CancellationToken);
        string text = compilation.SyntaxTrees[0].ToString();
        Assert.Equal(
            parts.Where((_, i) => i % 2 == 1),
            from each in found
            let span = each.Location.SourceSpan
            orderby span.Start
            select text.Substring(span.Start, span.Length));
    }
}
