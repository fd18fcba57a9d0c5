/*
 * Feeds letters and keys to the world's text input, one each frame, so that a receiver sees them
 * one after another as from a real keyboard.
 */
using System.Text;
using Platform.Input;

namespace Platform.Driver.Commands;

internal static class KeyboardCommands
{
    [DriverCommand("type", "TEXT")]
    private static IEnumerable<float> Type(DriverCall call)
    {
        string text = call.Word("text");
        if (call.World.Text.Receiver is null)
            throw new DriverException("nothing takes text now");
        // Goes by runes, not chars: an emoji made of two chars is typed once and whole.
        foreach (Rune letter in text.EnumerateRunes())
        {
            call.World.Text.Type(letter.ToString());
            yield return 0;
        }
    }

    [DriverCommand("key", "NAME")]
    private static IEnumerable<float> Key(DriverCall call)
    {
        string name = call.Word("key");
        if (!Enum.TryParse(name, ignoreCase: true, out TextKey key))
            throw new DriverException($"no key {name}: {string.Join(", ", Enum.GetNames<TextKey>())}");
        call.World.Text.Press(key);
        yield return 0;
    }
}
