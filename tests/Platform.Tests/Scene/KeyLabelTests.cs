/*
 * Checks that LabelOf gives the printed letter for the Latin and Cyrillic samples, falls back to
 * the key's own sign for the Arabic and Hebrew ones, and makes no garbage when asked.
 */
using Platform.Input;

namespace Platform.Tests.Scene;

public sealed class KeyLabelTests
{
    [Theory]
    [InlineData(Key.Q, "É", "É")]
    [InlineData(Key.Q, "Й", "Й")]
    [InlineData(Key.Q, "ض", "Q")]
    [InlineData(Key.Semicolon, "ك", ";")]
    [InlineData(Key.Slash, "ץ", "/")]
    [InlineData(Key.Backslash, null, "\\")]
    public void Keys_show_what_is_printed_on_them_as_far_as_it_can_be_drawn(Key key, string? printed, string expected)
    {
        var input = new DeskInput();
        // Null leaves the key out of Printed, so the label must come from the key alone.
        if (printed is not null)
            input.Printed[key] = printed;
        Assert.Equal(expected, input.LabelOf(key));
    }

    [Theory]
    [InlineData("H")]
    [InlineData("Й")]
    [InlineData("ض")]
    public void Cards_ask_for_the_name_of_a_key_in_every_frame(string printed)
    {
        var input = new DeskInput { Printed = { [Key.H] = printed } };
        Assert.Equal(0, Garbage.Of(() => input.LabelOf(Key.H)));
    }
}
