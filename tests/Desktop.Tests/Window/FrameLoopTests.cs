/*
 * Runs a headless FrameLoop and records the length of each frame, to see it grow at rest and
 * return to the usual one.
 */
using Desktop.Window;

namespace Desktop.Tests.Window;

[Collection(WindowCollection.k_name)]
public sealed class FrameLoopTests
{
    /// <summary>Whatever begins at rest is seen from its beginning, and goes on evenly.</summary>
    [Fact]
    public void Scene_frames_are_long_while_nothing_is_new()
    {
        const float longest = 0.1f, usual = 1 / 72f;
        using var window = new GameWindow(new WindowOptions { IsHeadless = true, Width = 64, Height = 64 });
        var frames = new List<float>();
        int news = 0;
        // Nothing is new until the frames add up to 3 s; then each call counts one piece of news,
        // and the fifth ends Run. Usual frames alone would need 216 for those 3 s, far above the
        // 100 allowed.
        var loop = new FrameLoop(window, frames.Add, () => frames.Sum() > 3 && ++news > 0);
        loop.Run(() => news < 5, () => { });
        int first = frames.FindLastIndex(time => time > usual * 1.5f);
        Assert.All(frames, time => Assert.InRange(time, usual * 0.99f, longest));
        Assert.All(frames.Take(20), time => Assert.Equal(usual, time, 1e-5));
        Assert.InRange(frames.Count, 20, 100);
        Assert.Equal(longest * 0.83f, frames[first], 0.01);
        Assert.InRange(frames.Take(first + 1).Sum(), 3, 3 + longest);
    }
}
