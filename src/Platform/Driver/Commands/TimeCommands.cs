/*
 * Holds a script up for seconds, for frames or until a target appears: ScriptDriver steps through
 * these iterators, and a yielded 0 goes on at the next frame.
 */
namespace Platform.Driver.Commands;

internal static class TimeCommands
{
    [DriverCommand("wait", "SECONDS")]
    private static IEnumerable<float> Wait(DriverCall call)
    {
        yield return call.Number("seconds");
    }

    [DriverCommand("frames", "COUNT")]
    private static IEnumerable<float> Frames(DriverCall call)
    {
        // The cast cuts 2.9 to 2 frames.
        for (int left = (int)call.Number("count"); left > 0; left--)
            yield return 0;
    }

    [DriverCommand("until", "SECONDS TARGET")]
    private static IEnumerable<float> Until(DriverCall call)
    {
        double end = call.World.Clock.Time + call.Number("seconds");
        string word = call.Word("target");
        while (call.TryTarget(word) is null)
        {
            // Checked only after a failed look, so a target already there succeeds even with 0
            // seconds.
            if (call.World.Clock.Time >= end)
                throw new DriverException($"no target {word} in time");
            yield return 0;
        }
    }
}
