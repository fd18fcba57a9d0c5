using Platform.Graphics;

namespace Platform.Tests.Graphics;

/// <summary>Measures the whole process, and so runs alone.</summary>
[Collection(nameof(PictureMemoryTests))]
[CollectionDefinition(nameof(PictureMemoryTests), DisableParallelization = true)]
public sealed class PictureMemoryTests
{
    /// <summary>The garbage collector doesn't know how much they take.</summary>
    [Fact]
    public void A_file_is_let_go_as_soon_as_it_is_read()
    {
        byte[] file = new byte[40_000_000];
        PictureFile.ToPng(1, 1, new byte[4]).CopyTo(file, 0);
        long before = Environment.WorkingSet;
        for (int i = 0; i < 40; i++)
            Assert.NotNull(PictureFile.Load(file));
        Assert.InRange(Environment.WorkingSet - before, long.MinValue, 1_200_000_000);
    }
}
