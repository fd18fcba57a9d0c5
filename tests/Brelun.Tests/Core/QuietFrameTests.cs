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
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++)
            world.Step(1 / 72f);
        long perFrame = (GC.GetAllocatedBytesForCurrentThread() - before) / 100;
        Assert.True(perFrame == 0, $"{perFrame} bytes a frame");
    }
}
