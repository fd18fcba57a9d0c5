/*
 * Rings one folder 200 times and after each ring waits for one Release of the semaphore, so a lost
 * ring fails the test; the first comes from another thread, may run before the Doorbell exists and
 * must succeed all the same.
 */
using App;

namespace Desktop.Tests;

public sealed class DoorbellTests
{
    [Fact]
    public async Task Each_start_with_the_same_folder_is_heard()
    {
        string folder = $"/data/{Guid.NewGuid()}";
        using var heard = new SemaphoreSlim(0);
        // Somebody clicks twice: the first program isn't ready when the second one rings.
        Task<bool> early = Task.Run(() => Doorbell.Ring(folder), TestContext.Current.CancellationToken);
        using var bell = new Doorbell(folder, () => heard.Release());
        for (int i = 0; i < 200; i++)
        {
            Assert.True(i == 0 ? await early : Doorbell.Ring(folder));
            Assert.True(await heard.WaitAsync(TimeSpan.FromSeconds(20), TestContext.Current.CancellationToken));
        }
    }
}
