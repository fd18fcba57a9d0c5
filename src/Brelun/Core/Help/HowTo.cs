using System.Text.RegularExpressions;
using Platform.Input;

namespace Brelun.Core;

/// <summary>
/// How something is done, in the words of each device that users may have in their hands. A key stands in braces, by its place:
/// on the keyboard of another country it has another letter.
/// </summary>
/// <param name="Mouse">Also for who has nothing else.</param>
/// <param name="Keys">For who has no mouse.</param>
public sealed partial record HowTo(string Mouse, string Keys, string Gamepad, string Hands)
{
    /// <summary>Makes a text of words that name no device.</summary>
    public static implicit operator HowTo(string words) => new(words, words, words, words);

    /// <summary>The words for what the user has in the hands now.</summary>
    public string In(World world) => NameKeys(Choose(world), world);

    /// <summary>The words for what the user has in the hands now: the same object as long as that is one device.</summary>
    internal string Choose(World world) =>
        world.Desk.HasGamepad ? Gamepad
        : GameSettings.Instance.OrNull()?.GetHandTrackingEnabled() == true ? Hands
        : world.Desk.HasNoMouse ? Keys
        : Mouse;

    internal static string NameKeys(string words, World world) => Braces().Replace(words, key => world.Desk.LabelOf(Enum.Parse<Key>(key.Groups[1].Value)));

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Braces();
}
