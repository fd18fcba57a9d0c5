/*
 * Checks that a TextLog stays small and harmless whatever is written to it, and that Log cuts long
 * messages before they reach a sink. The tests write to memory or to the two small sinks at the
 * end.
 */
namespace Platform.Tests;

public sealed class LogTests
{
    [Fact]
    public void A_message_that_keeps_coming_is_written_ever_more_rarely()
    {
        // A fixed line end makes the expected text the same on all systems.
        var writer = new StringWriter { NewLine = "\n" };
        var log = new TextLog(writer, LogLevel.Warning);
        for (int i = 0; i < 150; i++)
        {
            log.Write(LogLevel.Warning, "no cursor");
            log.Write(LogLevel.Info, "all is well");
        }
        log.Write(LogLevel.Error, "torn");
        // Of 150 equal warnings the 1st, 10th and 100th are written. Messages below the log's
        // level don't interrupt the count.
        Assert.Equal("warning: no cursor\nwarning: no cursor (10 times)\nwarning: no cursor (100 times)\nerror: torn\n", writer.ToString());
    }

    [Fact]
    public void Ever_new_messages_fill_no_disk()
    {
        var writer = new StringWriter();
        var log = new TextLog(writer);
        for (int i = 0; i < 30_000; i++)
            log.Write(LogLevel.Error, $"nobody is called {i,100}");
        // Each message has 117 characters, so all 30,000 would make over 3.5 million.
        Assert.InRange(writer.ToString().Length, 1_000_000, 2_000_000);
    }

    [Fact]
    public void Nobody_fills_memory_by_long_names()
    {
        var log = new LastLine();
        using (Log.Into(log))
            Log.Error($"nobody is called {new string('x', 1_000_000)}");
        Assert.StartsWith("nobody is called xx", log.Text);
        Assert.InRange(log.Text.Length, 1000, 20_000);
    }

    [Fact]
    public void A_message_that_cannot_be_written_is_dropped()
    {
        var log = new TextLog(new FullWriter());
        // The test passes if the writer's exception doesn't come out here.
        log.Write(LogLevel.Error, "torn");
    }

    private sealed class LastLine : I_LogSink
    {
        internal string Text { get; private set; } = "";

        public void Write(LogLevel level, string text) => Text = text;
    }

    private sealed class FullWriter : StringWriter
    {
        public override void WriteLine(string? value) => throw new IOException("No space left on device");
    }
}
