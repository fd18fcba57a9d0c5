namespace Brelun.Menus;

/// <summary>Where a code is typed or pasted. Enter or Paste is enough.</summary>
public sealed class CodeField : Component
{
    private const int k_longest = 300;

    [Authored] public UIInputTextField m_field = null!;

    internal static CodeField AddTo(Ui ui, string example) => ui.Group<CodeField>("Code", code => ui.Row(() =>
    {
        code.m_field = ui.TextField(example, static () => { });
        (code.m_field.m_characterLimit, code.m_field.m_linesAtRest) = (k_longest, 1);
        code.m_field.m_onEnteredEvents.Add(code.Enter);
        ui.IconButton(Icons.Paste, "Paste", code.Paste);
    }));

    protected override void OnDisabled()
    {
        if (m_field.IsAlive())
            Clear();
    }

    /// <summary>For codes that led somewhere. Others stay, to be corrected.</summary>
    internal void Clear() => m_field.SetTextString("");

    private void Paste()
    {
        m_field.SetTextString(World.Text.Clipboard.Text.Trim());
        Enter();
    }

    private void Enter()
    {
        if (m_field.GetTextString() is not { Length: > 0 } text)
            return;
        if (QRCodeTrackingManager.Instance.Desktop is { } codes)
            codes.Enter(text);
        else
            FloatingTextManager.Instance.Display("Codes are simulated now:<br>see Settings, Workshop", m_field.Transform.Position);
    }
}
