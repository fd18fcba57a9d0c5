using Platform.Input;

namespace Brelun.UI;

/// <summary>While it serves a text field, the real keyboard types into that field too.</summary>
public sealed partial class UIKeyboard : I_TextReceiver
{
    public void OnTextTyped(string text)
    {
        foreach (char character in text)
            if (KeyOf(character) is { } key)
                KeyPressed(key);
    }

    public void OnTextKey(TextKey key)
    {
        if (key == TextKey.Backspace)
            KeyPressed(UI_KEYBOARD_KEY.BACKSPACE);
        else if (key == TextKey.Enter && Receiver?.UsesEnterKey() == true)
            KeyPressed(UI_KEYBOARD_KEY.ENTER);
        else if (key is TextKey.Enter or TextKey.Escape)
            CloseRequest();
    }
}
