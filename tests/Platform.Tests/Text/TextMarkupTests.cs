/*
 * Checks how TextMarkup splits marked-up text into the letters shown and the runs that style them.
 * Each case parses one text and compares the letters and a short list of changes. Describe makes
 * that list from neighbouring runs, so the first run is never listed itself.
 */
using Platform.Text;

namespace Platform.Tests.Text;

public sealed class TextMarkupTests : WorldTest
{
    /// <summary>
    /// Positions count in the shown text: "Hi " puts the first change at 3. A doubled sign gives a
    /// single one, while a lone one leaves the whole text as it stands, tags included. A value that
    /// can't be read, such as #ffff0, removes its tag but changes nothing. Sizes and depths that
    /// are too small are raised, here to 0.001 and 0.
    /// </summary>
    [Theory]
    [InlineData("Hi <color=#FF8000>you<br><<3", "Hi you\n<3", "3:#FF8000")]
    [InlineData("a<color=#ffff00ff>b<color=#ffff0>c", "abc", "1:#FFFF00")]
    [InlineData("<COLOR=Red>a<color='blue'>b", "ab", "0:#FF0000 1:#0000FF")]
    [InlineData("a<color=purple>b<color=#12>c<b>d", "abcd", "")]
    [InlineData("a > <color=red>b", "a > <color=red>b", "")]
    [InlineData("a < b", "a < b", "")]
    [InlineData("x\0y<BR>z>>", "xy\nz>", "")]
    [InlineData("a<color=red>>>", "a>", "1:#FF0000")]
    [InlineData("<size=0>a< size = \"0.02\" >b", "ab", "0:size 0.001 1:size 0.02")]
    [InlineData("<size=1,5>a<size=99999999999999999999999999999999999999999>b<depth=-1>c", "abc", "2:depth 0")]
    [InlineData("<font=1>a<font=roboto slab>b<font=99>c<font=-1>d", "abcd", "0:font 1 1:font 2")]
    [InlineData("<justify=Left>a<justify=right>b", "ab", "1:Right")]
    public void Tags_leave_the_text_and_change_what_follows(string text, string shown, string changes)
    {
        var markup = new TextMarkup();
        using (World.Enter())
            markup.Parse(text, new TextStyle { Size = 0.01f, Depth = 0.001f });
        Assert.Equal(shown, markup.Shown.ToString());
        Assert.Equal(changes, string.Join(' ', markup.Runs.Zip(markup.Runs.Skip(1), Describe)));
    }

    [Fact]
    public void An_unknown_tag_goes_with_a_warning()
    {
        var markup = new TextMarkup();
        Log.Expect("Unknown tag: colour");
        using (World.Enter())
            markup.Parse("a<Colour=red>b", new TextStyle());
        Assert.Equal("ab", markup.Shown.ToString());
    }

    /// <summary>
    /// Names only the first difference, in the order justify, colour, size, font; depth is what
    /// remains and isn't compared. A case should therefore change one thing per run.
    /// </summary>
    private static string Describe(TextRun before, TextRun run)
    {
        (LetterLook old, LetterLook look) = (before.Look, run.Look);
        string what = run.Justify?.ToString()
            ?? (old.Colour != look.Colour ? $"#{look.Colour.R:X2}{look.Colour.G:X2}{look.Colour.B:X2}"
            : old.Size != look.Size ? FormattableString.Invariant($"size {look.Size}")
            : old.Font != look.Font ? $"font {look.Font}"
            : $"depth {look.Depth}");
        return $"{run.Start}:{what}";
    }
}
