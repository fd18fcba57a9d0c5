using Platform.Input;

namespace Brelun.UI;

/// <summary>While it serves a text field, the real keyboard types into that field too.</summary>
public sealed partial class UIKeyboard : I_TextReceiver
{
    public void OnTextTyped(string text)
    {
        if (Receiver is not { } receiver)
            return;
        receiver.OnTextTyped(receiver.UsesEnterKey() ? text : InOneLine(text));
        EndShift();
        RefreshClearButton();
    }

    /// <summary>A pasted text as a field takes it that has one line: line ends become spaces.</summary>
    internal static string InOneLine(string text) => text.TrimEnd('\r', '\n').ReplaceLineEndings(" ");

    public void OnTextKey(TextKey key)
    {
        if (key == TextKey.Backspace)
            KeyPressed(UI_KEYBOARD_KEY.BACKSPACE);
        else if (key == TextKey.Tab)
            Receiver?.OnTabbed();
        else if (key is not (TextKey.Enter or TextKey.Escape))
        {
            Receiver?.OnCaretKey(key);
            RefreshClearButton();
        }
        else if (key == TextKey.Enter && Receiver?.UsesEnterKey() == true)
            KeyPressed(UI_KEYBOARD_KEY.ENTER);
        else
        {
            I_KeyboardInputReceiver? receiver = Receiver;
            CloseRequest();
            if (key == TextKey.Enter)
                receiver?.OnEntered();
        }
    }
}
