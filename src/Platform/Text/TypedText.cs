namespace Platform.Text;

/// <summary>Makes texts out of what people typed, where markup would be read: names, titles.</summary>
public static class TypedText
{
    /// <summary>Stands in a text where the next letter comes in. It is no letter: nothing of it is seen.</summary>
    public const char k_caret = '\uFDD2';

    /// <summary>Lets a text be shown as it was typed: its brackets begin no tags.</summary>
    public static string AsLetters(this string typed) => typed.Replace("<", "<<").Replace(">", ">>");
}
