namespace Brelun.Manipulation;

/// <summary>The round menu of a hand that edits. Still without pages.</summary>
[Pending]
public sealed class EditModeHandUIWindow : HandUIWindow
{
    public static readonly Template Template = new("Hand menu", scope => scope.Add<EditModeHandUIWindow>());
}
