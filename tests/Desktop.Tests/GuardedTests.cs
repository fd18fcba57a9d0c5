using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Desktop.Tests;

/// <summary>A lock that is missing shows on other machines, and rarely. Here the sources tell.</summary>
public sealed class GuardedTests
{
    private static readonly string[] s_changes = ["Add", "Remove", "Clear", "Enqueue", "Dequeue", "TryDequeue", "Push", "Pop"];

    /// <summary>Threads can't meet there, or it does no harm.</summary>
    private static readonly string[] s_known = ["AskedToEnd.Dispose", "FilmReader.Failure", "FilmReader.Read", "Job.Finish"];

    [Fact]
    public void What_changes_under_a_lock_is_never_touched_without_it()
    {
        string root = Path.GetFullPath(Path.Combine(FolderArrowsTests.FindSources(), ".."));
        string[] found = [..
            from file in Directory.EnumerateFiles(root, "*.cs", SearchOption.AllDirectories)
            let text = File.ReadAllText(file)
            where text.Contains("lock (", StringComparison.Ordinal)
            from type in CSharpSyntaxTree.ParseText(text).GetRoot().DescendantNodes().OfType<TypeDeclarationSyntax>()
            from place in FindUnguarded(type)
            select place];
        Assert.Equal(s_known, found.Distinct().Order(StringComparer.Ordinal));
    }

    private static IEnumerable<string> FindUnguarded(TypeDeclarationSyntax type)
    {
        var safe = type.Members.OfType<FieldDeclarationSyntax>()
            .Where(field => field.Declaration.Type.ToString().StartsWith("Concurrent", StringComparison.Ordinal))
            .SelectMany(field => field.Declaration.Variables).Select(variable => variable.Identifier.Text).ToHashSet();
        IdentifierNameSyntax[] names = [.. type.Members.SelectMany(member => member.DescendantNodes()).OfType<IdentifierNameSyntax>()];
        var shared = names.Where(name => name.Identifier.Text.StartsWith("m_", StringComparison.Ordinal) && IsLocked(name) && IsChange(name))
            .Select(name => name.Identifier.Text).Except(safe).ToHashSet();
        return
            from name in names
            where shared.Contains(name.Identifier.Text) && !IsLocked(name) && name.Parent is not ArgumentSyntax { RefKindKeyword.RawKind: (int)SyntaxKind.RefKeyword }
            let member = NameOf(name)
            where member is not null && !IsCalledUnderLock(member)
            select $"{type.Identifier.Text}.{member}";

        bool IsCalledUnderLock(string method) => names.Where(name => name.Identifier.Text == method && !IsOfAnother(name)).ToArray() is { Length: > 0 } calls
            && Array.TrueForAll(calls, call => IsLocked(call) || NameOf(call) is { } caller && caller != method && IsCalledUnderLock(caller));
    }

    /// <summary>Of the method or property around; null in a constructor, which nobody else knows yet.</summary>
    private static string? NameOf(SyntaxNode node) => node.FirstAncestorOrSelf<MemberDeclarationSyntax>() switch
    {
        MethodDeclarationSyntax method => method.Identifier.Text,
        PropertyDeclarationSyntax property => property.Identifier.Text,
        _ => null,
    };

    private static bool IsOfAnother(SyntaxNode name) => name.Parent is MemberAccessExpressionSyntax member && member.Name == name;

    private static bool IsLocked(SyntaxNode node) => node.Ancestors().OfType<LockStatementSyntax>().Any();

    private static bool IsChange(IdentifierNameSyntax name) => name.Parent switch
    {
        AssignmentExpressionSyntax set => set.Left == name,
        PostfixUnaryExpressionSyntax or PrefixUnaryExpressionSyntax => true,
        MemberAccessExpressionSyntax call => s_changes.Contains(call.Name.Identifier.Text),
        ElementAccessExpressionSyntax item => item.Parent is AssignmentExpressionSyntax set && set.Left == item,
        _ => false,
    };
}
