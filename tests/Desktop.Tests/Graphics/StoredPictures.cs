/*
 * Takes a screenshot of a world into a temporary folder and compares it byte by byte, alpha
 * included, with the stored picture of the same name beside the tests.
 */
using Desktop.Graphics;
using Platform.Graphics;

namespace Desktop.Tests.Graphics;

internal static class StoredPictures
{
    /// <summary>Other processors may round otherwise: edges may differ, surfaces hardly.</summary>
    internal static void AssertLooksLike(this GameView view, World world, string stored)
    {
        const int clearlyOther = 24;
        string path = Path.Combine(Directory.CreateTempSubdirectory("brelun-").FullName, stored);
        view.Screenshot(world, path);
        byte[] drawn = PictureFile.Load(File.ReadAllBytes(path))!.Pixels;
        byte[] wanted = PictureFile.Load(File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Graphics", stored)))!.Pixels;
        Assert.Equal(wanted.Length, drawn.Length);
        long sum = 0;
        int others = 0;
        for (int i = 0; i < drawn.Length; i++)
        {
            int difference = Math.Abs(drawn[i] - wanted[i]);
            sum += difference;
            if (difference > clearlyOther)
                others++;
        }
        // Two limits, as each misses something: the mean finds a slight shift of whole surfaces,
        // the share finds a few bytes that are far off.
        double mean = sum / (double)drawn.Length, share = others / (double)drawn.Length;
        Assert.True(mean < 0.75 && share < 0.004, $"{path} differs from the stored picture by {mean:0.00} on average, clearly in {share:P2}");
        // Reached just on success, so after a failure the picture named in the message is still
        // there.
        Directory.Delete(Path.GetDirectoryName(path)!, recursive: true);
    }
}
