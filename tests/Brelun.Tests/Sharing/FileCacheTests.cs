/*
 * Tests a file cache of limited size for what it throws out, finds, refuses and leaves behind
 * after a failure. Its files live in memory under /data, while shipped samples come from a real
 * temporary folder. Calling Start again on the same files stands for the next start of the
 * program, which is when old entries are removed and samples copied.
 */
using Platform.Storage;

namespace Brelun.Tests.Sharing;

public sealed class FileCacheTests : WorldTest
{
    private const int k_mebibyte = 1024 * 1024;

    private readonly MemoryFiles m_files = new();
    private readonly string m_shipped = Directory.CreateTempSubdirectory("brelun-").FullName;

    public override void Dispose()
    {
        Directory.Delete(m_shipped, recursive: true);
        base.Dispose();
    }

    /// <summary>
    /// Makes a new world and cache over the given files, or over those the test shares. The storage
    /// manager is added before the cache is made, and the world is left again on return, so some
    /// tests enter a world themselves.
    /// </summary>
    private PersistentFileCache Start(int sizeMB = 100, I_FileLayer? files = null)
    {
        World world = AddWorld(new WorldOptions { Data = new DataFolder("/data", files ?? m_files), Shipped = new ShippedFiles(m_shipped) });
        world.CreateObject("Files").Add<FileStorageManager>();
        using World.Visit visit = world.Enter();
        return new PersistentFileCache(world, "web", sizeMB);
    }

    /// <summary>
    /// Without a pattern the file is looked for by its name alone. Asking also counts as using the
    /// entry, on which the first test relies.
    /// </summary>
    private static bool Has(PersistentFileCache cache, string entry) => cache.IsInPersistentModels(entry, "a.png", null, out _);

    [Fact]
    public void The_entry_used_longest_ago_makes_room_at_the_next_start()
    {
        PersistentFileCache cache = Start();
        foreach (string entry in (string[])["first", "second", "third"])
            Assert.True(cache.SaveByteArrayToPersistentModels(new byte[k_mebibyte], entry, "a.png"));
        DateTime now = DateTime.UtcNow;
        foreach ((string entry, int age) in (ReadOnlySpan<(string, int)>)[("first", 3), ("second", 2), ("third", 1)])
            m_files.SetLastWrite($"/data/web/{entry}", now.AddHours(-age));
        // By the times just set first would be the oldest, but this look makes it the latest used.
        // Three entries of one mebibyte don't fit into two, so second, now unused for longest, has
        // to go.
        Assert.True(Has(cache, "first"));

        PersistentFileCache next = Start(sizeMB: 2);

        Assert.True(Has(next, "first") && Has(next, "third"));
        Assert.False(Has(next, "second"));
    }

    [Fact]
    public void A_file_deep_in_an_entry_is_found_by_its_pattern()
    {
        PersistentFileCache cache = Start();
        string folder = cache.GetUniqueTemporaryStoragePath();
        m_files.CreateFolder($"{folder}/model/deep");
        m_files.Write($"{folder}/model/deep/thing.gltf", [1], isPrivate: false);
        using World.Visit visit = World.Enter();
        Assert.True(cache.MoveToPersistentModels(folder, "model"));

        Assert.True(cache.IsInPersistentModels("model", "scene.gltf", "*.gltf", out string? path));
        // The first model is the entry's id, the second the folder that lay inside the moved one.
        // The name asked for, scene.gltf, doesn't exist; only the pattern leads to thing.gltf, as
        // the next check without it shows.
        Assert.Equal("/data/web/model/model/deep/thing.gltf", path);
        Assert.False(cache.IsInPersistentModels("model", "scene.gltf", null, out _));
    }

    [Theory]
    [InlineData("../x", "a.png")]
    [InlineData("..", "a.png")]
    [InlineData("", "a.png")]
    [InlineData("x", "../../a.png")]
    [InlineData("x/y", "a.png")]
    public void No_id_or_name_from_outside_leads_out_of_the_cache(string entry, string file)
    {
        PersistentFileCache cache = Start();
        using World.Visit visit = World.Enter();
        Log.Expect("invalid ");
        Assert.False(cache.SaveByteArrayToPersistentModels([1], entry, file));
        Assert.False(cache.IsInPersistentModels(entry, file, null, out _));
        string folder = cache.GetUniqueTemporaryStoragePath();
        m_files.CreateFolder(folder);
        // For x the id is good and only the file name is bad. Moving takes no file name, so there
        // would be nothing to refuse.
        if (entry != "x")
            Assert.False(cache.MoveToPersistentModels(folder, entry));
    }

    [Fact]
    public void A_stop_while_storing_leaves_no_entry_or_a_whole_one()
    {
        using World.Visit visit = World.Enter();
        Log.Expect("Change ");
        bool hasFailed = true;
        // Lets the first change to the files fail, then in a new round the second, and so on,
        // until a round gets through without a failure. So the store is interrupted at each of its
        // changes in turn, however many there are.
        for (int change = 1; hasFailed; change++)
        {
            var files = new MemoryFiles();
            var faulty = new FaultyFiles(files, change, stops: true);
            try
            {
                Start(files: faulty).SaveByteArrayToPersistentModels(new byte[1000], "entry", "a.png");
            }
            catch (IOException)
            {
                // It did not even start.
            }
            hasFailed = faulty.HasFailed;
            // Starts again on the same files without the faults, as after a crash. The entry may
            // be absent only if something failed; if it is there, it must have its 1000 bytes.
            // Temporary files must be gone either way.
            bool isStored = Start(files: files).IsInPersistentModels("entry", "a.png", null, out string? path);
            Assert.True(isStored ? files.Read(path!).Length == 1000 : hasFailed);
            Assert.False(files.FolderExists("/data/tmp"));
        }
    }

    [Fact]
    public void Samples_come_once_a_version()
    {
        Directory.CreateDirectory(Path.Combine(m_shipped, "samples_cache/web/sample"));
        File.WriteAllBytes(Path.Combine(m_shipped, "samples_cache/web/sample/a.png"), [1]);
        Assert.True(Has(Start(), "sample"));

        // A sample that was deleted stays away at the next start of the same version. Only the
        // version written below, which differs from the running one, brings it back.
        m_files.DeleteFolder("/data/web/sample");
        Assert.False(Has(Start(), "sample"));

        m_files.Write("/data/web/samplesVersion", SaveFormat.Write("0.0.0"), isPrivate: false);
        Assert.True(Has(Start(), "sample"));
    }
}
