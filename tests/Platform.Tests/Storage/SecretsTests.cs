/*
 * Checks that secrets can be read back through a new DataFolder, stay unreadable in the stored
 * files, and are given up when either file has changed. The first test needs a real directory,
 * because it looks at raw bytes and file permissions on disk. The second works on files in memory,
 * where it can change a byte between two folders.
 */
using System.Text;
using Platform.Storage;

namespace Platform.Tests.Storage;

public sealed class SecretsTests : WorldTest
{
    /// <summary>
    /// The test framework makes a new instance for each case, so no two cases share this directory,
    /// and Dispose removes it after each.
    /// </summary>
    private readonly string m_root = Directory.CreateTempSubdirectory("brelun-").FullName;

    public override void Dispose()
    {
        Directory.Delete(m_root, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void A_secret_comes_back_but_no_file_shows_it()
    {
        DataFolder folder = new(m_root, new DiskFiles());
        folder.Secrets.Set("token", "open sesame");
        folder.Secrets.Set("other", "x");
        // Setting null takes a secret away, and the new folder below must not find it either.
        folder.Secrets.Set("other", null);

        Secrets found = new DataFolder(m_root, new DiskFiles()).Secrets;

        Assert.Equal("open sesame", found.Get("token"));
        Assert.Null(found.Get("other"));
        foreach (string file in (string[])["secrets", "secrets.key"])
        {
            string path = Path.Combine(m_root, "system", file);
            // Latin1 maps each byte to one character, so the search works on arbitrary bytes and
            // would find the word if it were stored as plain text.
            Assert.DoesNotContain("sesame", Encoding.Latin1.GetString(File.ReadAllBytes(path)));
            if (!OperatingSystem.IsWindows())
                Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(path));
        }
    }

    [Theory]
    [InlineData("secrets")]
    [InlineData("secrets.key")]
    public void A_changed_file_gives_no_secrets_and_new_ones_can_be_kept(string file)
    {
        using World.Visit visit = World.Enter();
        var files = new MemoryFiles();
        new DataFolder("/data", files).Secrets.Set("token", "open sesame");
        byte[] content = files.Read($"/data/system/{file}");
        // Flipping one bit of the last byte keeps the length, so only a check of the content can
        // notice it.
        content[^1] ^= 1;
        files.Write($"/data/system/{file}", content, isPrivate: true);

        Secrets found = new DataFolder("/data", files).Secrets;
        Assert.Null(found.Get("token"));
        Assert.True(Log.Has("The stored secrets can't be read"));

        // Unreadable files must not block later use: a third folder has to find what is set after
        // the failure.
        found.Set("token", "another");
        Assert.Equal("another", new DataFolder("/data", files).Secrets.Get("token"));
    }
}
