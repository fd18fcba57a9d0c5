
namespace Brelun.Tests.Core;

public sealed class QuietFrameTests : RoomTest
{
    /// <summary>Whatever is thrown away in every frame comes back as a hitch.</summary>
    [Fact]
    public void A_frame_in_which_nothing_happens_leaves_no_garbage()
    {
        _ = new Desk(Start());
        Run(3);
        Assert.Equal(0, Garbage.Of(() => Step(30)));
    }
}
