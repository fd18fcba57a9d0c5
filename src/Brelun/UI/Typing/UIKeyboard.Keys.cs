namespace Brelun.UI;

public sealed partial class UIKeyboard
{
    /// <summary>The character that each key types, in the order of the keys.</summary>
    private const string k_characters =
        "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789 \b\n!#$%&'*+-/=?^_`{}|~@.,\":()\\;";

    public static readonly IReadOnlyDictionary<UI_KEYBOARD_KEY, char> s_keyToCharMap =
        k_characters.Index().ToDictionary(key => (UI_KEYBOARD_KEY)key.Index, key => key.Item);

    public static readonly IReadOnlyDictionary<UI_KEYBOARD_KEY, string> s_keyToVisualStringMap =
        s_keyToCharMap.ToDictionary(key => key.Key, key => key.Value switch { '\b' => "Back Space", '\n' => "Enter", _ => $"{key.Value}" });

    /// <summary>The key that types a character, if there is one.</summary>
    public static UI_KEYBOARD_KEY? KeyOf(char character) =>
        k_characters.IndexOf(character) is >= 0 and int index ? (UI_KEYBOARD_KEY)index : null;
}
