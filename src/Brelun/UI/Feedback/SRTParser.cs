/*
 * Turns subtitle text into timed blocks and finds the one for a moment of a clip. Load walks the
 * lines in three steps, number, times and text, and keeps its step until a fitting line comes.
 * GetForTime then searches the list that the constructor loaded.
 */
using System.Globalization;

namespace Brelun.UI;

/// <summary>A text that stands below the pictures for a while. Times are seconds from the beginning.</summary>
[Agreed]
public sealed record SubtitleBlock(int Index, double From, double To, string Text)
{
    /// <summary>The block in which nothing is said.</summary>
    public static SubtitleBlock Blank { get; } = new(0, 0, 0, "");

    [Agreed]
    public double Length => To - From;
}

/// <summary>Subtitles in the SubRip format. Lines that make no sense are passed over.</summary>
public sealed class SRTParser(string text)
{
    /// <summary>
    /// The pair must stand first: if "\r" matched before it, each Windows line end would give an
    /// extra empty line and end a block early.
    /// </summary>
    private static readonly string[] s_lineEnds = ["\r\n", "\r", "\n"];

    private readonly List<SubtitleBlock> m_allSubtitles = Load(text);

    private enum Expected { Number, Times, Text }

    public static List<SubtitleBlock> Load(string text)
    {
        var blocks = new List<SubtitleBlock>();
        if (text.Length == 0)
            return blocks;
        string[] lines = text.Split(s_lineEnds, StringSplitOptions.None);
        Expected expected = Expected.Number;
        var told = new List<string>();
        (int index, double from, double to) = (0, 0, 0);
        for (int i = 0; i < lines.Length; i++)
            switch (expected)
            {
                case Expected.Number when int.TryParse(lines[i], NumberStyles.Integer, CultureInfo.InvariantCulture, out index):
                    expected = Expected.Times;
                    break;
                case Expected.Times when ReadTimes(lines[i]) is { } times:
                    ((from, to), expected) = (times, Expected.Text);
                    break;
                case Expected.Text:
                    told.Add(lines[i]);
                    // An empty line or the last line of all ends a block. The empty one is kept,
                    // so "Hello" and "" become "Hello\r\n".
                    if (lines[i].Length > 0 && i < lines.Length - 1)
                        break;
                    blocks.Add(new SubtitleBlock(index, from, to, string.Join("\r\n", told)));
                    told.Clear();
                    expected = Expected.Number;
                    break;
            }
        return blocks;
    }

    /// <summary>
    /// Counts on blocks in order of time. With blocks of 1 to 3 and 5 to 8 seconds, 4 finds the
    /// second, which hasn't begun, and gives Blank.
    /// </summary>
    public SubtitleBlock GetForTime(double time) =>
        m_allSubtitles.Find(block => time < block.To) is { } next && time >= next.From ? next : SubtitleBlock.Blank;

    /// <summary>
    /// "00:00:01,500 --&gt; 00:00:04,000" gives (1.5, 4). The comma becomes a point because the
    /// invariant culture expects one.
    /// </summary>
    private static (double From, double To)? ReadTimes(string line) =>
        line.Replace(',', '.').Split("-->", StringSplitOptions.RemoveEmptyEntries) is [var from, var to]
        && TimeSpan.TryParse(from, CultureInfo.InvariantCulture, out TimeSpan start) && TimeSpan.TryParse(to, CultureInfo.InvariantCulture, out TimeSpan end)
            ? (start.TotalSeconds, end.TotalSeconds)
            : null;
}
