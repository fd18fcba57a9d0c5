/*
 * Checks the three ways to get a share of a FileMemory: Take waits for room, TryTake gives null
 * when there is none, and TakePart gives a smaller share. Disposing a share gives its bytes back.
 */
using Platform.Jobs;

namespace Platform.Tests.Jobs;

public sealed class FileMemoryTests
{
    /// <summary>
    /// Two shares of 100 MB fit into 256, a third has to wait.
    /// </summary>
    [Fact]
    public void Who_finds_no_room_waits_for_the_others_and_huge_ones_are_alone()
    {
        var models = new FileMemory(256);
        int inside = 0, most = 0;
        Parallel.For(0, 12, new ParallelOptions { MaxDegreeOfParallelism = 6 }, i =>
        {
            using FileMemory.Share share = models.Take(i % 3 == 0 ? long.MaxValue : 100 << 20);
            int now = Interlocked.Increment(ref inside);
            // A huge one counts as two, so that it gives 2 when alone and 3 beside another. The
            // lock keeps two threads from overwriting each other's maximum.
            lock (this)
                most = Math.Max(most, i % 3 == 0 ? now + 1 : now);
            Thread.Sleep(5);
            Interlocked.Decrement(ref inside);
        });
        Assert.Equal(2, most);
    }

    [Fact]
    public void Who_does_not_wait_gets_only_what_is_left()
    {
        const long more = 400 << 20;
        var films = new FileMemory(640);
        using (films.TryTake(more))
            Assert.Null(films.TryTake(more));
        FileMemory.Share? free = films.TryTake(more);
        Assert.NotNull(free);
        free.Dispose();
    }

    [Fact]
    public void There_is_always_room_for_a_smaller_picture()
    {
        var pictures = new FileMemory(800);
        var shares = new List<FileMemory.Share>();
        for (int i = 0; i < 100; i++)
            shares.Add(pictures.TakePart(long.MaxValue));
        // Shares shrink as room runs out, but even the hundredth has at least a byte.
        Assert.InRange(shares[^1].Bytes, 1, shares[0].Bytes / 50);
        shares.ForEach(static share => share.Dispose());
        using FileMemory.Share again = pictures.TakePart(long.MaxValue);
        Assert.InRange(again.Bytes, shares[0].Bytes / 2, long.MaxValue);
    }
}
