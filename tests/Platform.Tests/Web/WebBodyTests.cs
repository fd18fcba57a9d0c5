/*
 * Checks how WebBody gathers a download of unknown length and shares limited room with others.
 * Fill plays the network: it asks for room, copies a piece in and raises Length, until all is
 * there or no room is given. All bodies draw on FileMemory.Downloads, so these tests must not run
 * beside others that use it.
 */
using Platform.Jobs;
using Platform.Web;

namespace Platform.Tests.Web;

[CollectionDefinition(nameof(WebBodyTests), DisableParallelization = true)]
[Collection(nameof(WebBodyTests))]
public sealed class WebBodyTests
{
    private const int k_megabyte = 1 << 20;

    /// <summary>As the web brings it: in pieces of any size.</summary>
    private static async Task<bool> Fill(WebBody body, byte[] content)
    {
        while (body.Length < content.Length)
        {
            // Empty room means the body can't grow any further, which ends the download.
            Memory<byte> room = await body.FindRoom(TestContext.Current.CancellationToken);
            if (room.IsEmpty)
                return false;
            // The odd limit keeps the pieces from lining up with round block sizes.
            int length = Math.Min(Math.Min(room.Length, 70_001), content.Length - body.Length);
            content.AsMemory(body.Length, length).CopyTo(room);
            body.Length += length;
        }
        return true;
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(100, 100)]
    [InlineData(100, 0)]
    [InlineData(k_megabyte, k_megabyte)]
    [InlineData(5 * k_megabyte + 1, 5 * k_megabyte + 1)]
    [InlineData(5 * k_megabyte + 1, 0)]
    public async Task All_bytes_come_through_whatever_was_promised(int length, int promised)
    {
        byte[] content = new byte[length];
        new Random(7).NextBytes(content);
        using var body = new WebBody(promised, static () => { });
        Assert.True(await Fill(body, content));
        Assert.True(content.AsSpan().SequenceEqual(body.ToArray()));
    }

    [Fact]
    public async Task Promises_take_no_room_and_where_there_is_none_the_slowest_gives_way()
    {
        // What other tests have dropped gives its room back only then.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        using FileMemory.Share? others = FileMemory.Downloads.TryTake(FileMemory.Downloads.Left - 7 * k_megabyte);
        var ended = new List<string>();
        WebBody slow = Begin("slow"), fast = Begin("fast");
        // Fill goes on from the length already reached, so each array gives the new total and not
        // an addition. With 7 megabytes left, 2 and 4 fit side by side. When the fast one grows to
        // 5, the slow one has to go, and even alone it can't reach 7. The promised 256 each would
        // never have fitted.
        Assert.True(await Fill(slow, new byte[2 * k_megabyte]));
        Assert.True(await Fill(fast, new byte[4 * k_megabyte]));
        Assert.Empty(ended);
        Assert.True(await Fill(fast, new byte[5 * k_megabyte]));
        Assert.Equal(["slow"], ended);
        Assert.False(await Fill(fast, new byte[7 * k_megabyte]));
        fast.Dispose();

        WebBody Begin(string name)
        {
            // The callback needs the body before the constructor has returned it, hence the
            // variable set first. Disposing it there gives its room back to the other.
            WebBody body = null!;
            return body = new WebBody(256 * k_megabyte, () =>
            {
                ended.Add(name);
                body.Dispose();
            });
        }
    }
}
