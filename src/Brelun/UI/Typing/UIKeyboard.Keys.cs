namespace Brelun.UI;

public sealed partial class UIKeyboard
{
    /// <summary>The character that each key types, in the order of the keys.</summary>
    private const string k_characters =
        "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789 \b\n!#$%&'*+-/=?^_`{|}~@.,\":()\\;";

    private static readonly string[] s_labels =
        [.. k_characters.Select(c => c switch { '\b' => "Back Space", '\n' => "Enter", _ => c.ToString() })];

    public static char CharacterOf(UI_KEYBOARD_KEY key) => k_characters[(int)key];
    public static string LabelOf(UI_KEYBOARD_KEY key) => s_labels[(int)key];

    /// <summary>The key that types a character, if there is one.</summary>
    public static UI_KEYBOARD_KEY? KeyOf(char character) =>
        k_characters.IndexOf(character) is >= 0 and int index ? (UI_KEYBOARD_KEY)index : null;
}
