using Platform.Input;

namespace Brelun.Menus;

/// <summary>Where a code is typed or pasted. Enter or Paste is enough.</summary>
public sealed class CodeField : Component
{
    private static readonly char[] s_around = [.. ".,;!?()<>\"'"];

    [Authored] public UIInputTextField m_field = null!;
    [Authored] public UIButton3D m_pasteButton = null!;

    /// <summary>What is done with a code. By default it hangs in the room.</summary>
    [Authored(optional: true)] public Action<string>? m_take;

    internal static CodeField AddTo(Ui ui, string example) => ui.Group<CodeField>("Code", code => ui.Row(() =>
    {
        code.m_field = ui.TextField(example, static () => { });
        code.m_field.m_onEnteredEvents.Add(code.Enter);
        code.m_pasteButton = ui.IconButton(Icons.Paste, "Paste", code.Paste);
    }));

    /// <summary>Pastes with Ctrl and V, also before anybody has pressed the field.</summary>
    protected override void OnFrame()
    {
        if (World.Desk is { HasCtrl: true, PressedLetter: Key.V } && World.Text.Receiver is null && !m_field.LooksOff)
            Paste();
    }

    protected override void OnDisabled()
    {
        if (m_field.IsAlive())
            Clear();
    }

    /// <summary>Empties the field, for codes that led somewhere. Others stay, to be corrected.</summary>
    internal void Clear() => m_field.SetTextString("");

    internal void SetInteractionEnabled(bool isEnabled)
    {
        m_field.SetInteractionEnabled(isEnabled);
        m_pasteButton.SetInteractionEnabled(isEnabled);
    }

    internal void Paste()
    {
        m_field.SetTextString(FindCode(World.Text.Clipboard.Text));
        Enter();
    }

    /// <summary>The code or link in a message: friends send it with some words around it. All of the text if there is none.</summary>
    internal static string FindCode(string message)
    {
        string[] words = message.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        return words.Length == 1
            ? words[0]
            : words.Select(static word => word.Trim(s_around)).FirstOrDefault(QRCodeTrackingDesktop.IsCodeOrLink) ?? message.Trim();
    }

    private void Enter()
    {
        if (FindCode(m_field.GetTextString()) is not { Length: > 0 } text)
            return;
        if (m_take is not null)
            m_take(text);
        else if (QRCodeTrackingManager.Instance.Desktop is { } codes)
            codes.Enter(text);
        else
            FloatingTextManager.Instance.Display("Codes are simulated now:<br>see Settings, Workshop", m_field.Transform.Position);
    }
}
