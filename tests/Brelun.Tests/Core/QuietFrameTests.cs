using Platform.Scene;

namespace Brelun.Tests.Core;

public sealed class QuietFrameTests : RoomTest
{
    /// <summary>Whatever is thrown away in every frame comes back as a hitch.</summary>
    [Fact]
    public void A_frame_in_which_nothing_happens_leaves_no_garbage()
    {
        World world = Start();
        Run(3);
        long[] bytes = new long[100];
        for (int i = 0; i < bytes.Length; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            world.Step(1 / 72f);
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        // A list that grows once, or a type met for the first time, is no garbage.
        Assert.True(bytes.Count(size => size > 0) <= 2, $"Bytes in each frame: {string.Join(' ', bytes)}");
    }
}
