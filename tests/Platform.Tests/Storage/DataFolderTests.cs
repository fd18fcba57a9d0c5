/*
 * Checks that a data folder keeps its content whole, keeps names inside itself and is held by one
 * program at a time, and that the disk and memory file layers behave alike. The tests of failing
 * writes and bad names work in memory; those of locking, refusal and vanishing use a temporary
 * folder on disk, which Dispose deletes. The comparison of the two layers runs the same steps on
 * both.
 */
using System.Text;
using Platform.Storage;

namespace Platform.Tests.Storage;

public sealed class DataFolderTests : IDisposable
{
    private readonly string m_root = Directory.CreateTempSubdirectory("brelun-").FullName;

    public void Dispose() => Directory.Delete(m_root, recursive: true);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_write_that_fails_anywhere_leaves_the_old_or_the_new_content(bool stops)
    {
        byte[] old = Encoding.UTF8.GetBytes("the old content"), next = Encoding.UTF8.GetBytes("another content, and a longer one");
        bool hasFailed = true;
        // Lets the first change to the files fail, then the second and so on, each time from a
        // fresh start. The loop ends with the first write that gets through without meeting its
        // failure, so each point of failure has been tried.
        for (int change = 1; hasFailed; change++)
        {
            var files = new MemoryFiles();
            new DataFolder("/data", files).Write("saves/a.dat", old);
            var faulty = new FaultyFiles(files, change, stops);
            try
            {
                new DataFolder("/data", faulty).Write("saves/a.dat", next);
                // Reached when Write returned normally, and then the new content must be in place.
                Assert.Equal(next, files.Read("/data/saves/a.dat"));
            }
            catch (IOException)
            {
            }
            hasFailed = faulty.HasFailed;

            // Opened anew on the files without faults, as a program would find them after a
            // restart.
            byte[] found = new DataFolder("/data", files).Read("saves/a.dat")!;
            Assert.True(found.SequenceEqual(old) || found.SequenceEqual(next), $"Torn at change {change}");
            // Whatever the broken write left in the incoming folder must be gone by now.
            Assert.Empty(files.Files("/data/system/incoming"));
        }
    }

    /// <summary>
    /// Covers steps upwards, a rooted path, an empty part between slashes, backslashes and an empty
    /// name.
    /// </summary>
    [Theory]
    [InlineData("../outside")]
    [InlineData("saves/../../outside")]
    [InlineData("/etc/passwd")]
    [InlineData("saves//a")]
    [InlineData("saves/a\\..\\b")]
    [InlineData("")]
    public void No_name_leads_out_of_the_folder(string name) =>
        Assert.Throws<IOException>(() => DataFolder.InMemory().Write(name, [1]));

    [Fact]
    public void One_program_at_a_time_holds_a_folder()
    {
        using (DataFolder.Open(m_root))
            Assert.Contains("Another program", Assert.Throws<DataFolderException>(() => DataFolder.Open(m_root)).Message);
        // Once the first holder has let go, the folder can be opened again.
        DataFolder.Open(m_root).Dispose();
    }

    [Fact]
    public void A_folder_that_cant_be_written_to_is_refused_in_a_sentence()
    {
        string file = Path.Combine(m_root, "file");
        File.WriteAllText(file, "");
        // A plain file stands where the parent folder would have to be, so the folder can't be
        // made.
        Assert.Contains("Can't use the data folder", Assert.Throws<DataFolderException>(() => DataFolder.Open(Path.Combine(file, "data"))).Message);
    }

    [Fact]
    public void A_folder_that_vanished_is_made_again_by_the_next_save()
    {
        using DataFolder folder = DataFolder.Open(m_root);
        // Deleted while the folder is held open, so Write has to create the root again as well as
        // "saves".
        Directory.Delete(m_root, recursive: true);
        folder.Write("saves/a.dat", [1, 2]);
        Assert.Equal([1, 2], folder.Read("saves/a.dat")!);
    }

    [Fact]
    public void Listings_come_by_name_and_moves_replace_files_in_memory_as_on_disk()
    {
        // Both layers use the same paths; the round on disk cleans up after itself by deleting
        // "c".
        foreach (I_FileLayer files in (I_FileLayer[])[new DiskFiles(), new MemoryFiles()])
        {
            files.CreateFolder(Path.Combine(m_root, "b"));
            foreach (string name in (string[])["b/10", "b/2", "b/B", "b/a"])
                files.Write(Path.Combine(m_root, name), [1, 2], isPrivate: false);
            files.CreateFolder(Path.Combine(m_root, "b", "deep", "er"));
            files.Write(Path.Combine(m_root, "b", "deep", "er", "x"), [1, 2, 3], isPrivate: false);

            // The order goes by character code: "10" before "2", and capital "B" before small "a".
            // Files in deeper folders are not listed.
            Assert.Equal(["10", "2", "B", "a"], files.Files(Path.Combine(m_root, "b")).Select(file => file.Name));
            Assert.Equal(["deep"], files.Folders(Path.Combine(m_root, "b")).Select(folder => folder.Name));
            // Four files of 2 bytes and one of 3 in the deepest folder make 11.
            Assert.Equal(11, files.FilesBelow(Path.Combine(m_root, "b")).Sum(file => file.Size));

            // The target exists and is replaced, which is why "a" is gone from the next listing
            // and "B" is there once.
            files.Move(Path.Combine(m_root, "b", "a"), Path.Combine(m_root, "b", "B"));
            // A folder moves with all that is below it.
            files.Move(Path.Combine(m_root, "b"), Path.Combine(m_root, "c"));
            Assert.Equal(["10", "2", "B"], files.Files(Path.Combine(m_root, "c")).Select(file => file.Name));
            Assert.Equal([1, 2, 3], files.Read(Path.Combine(m_root, "c", "deep", "er", "x")));
            Assert.False(files.FolderExists(Path.Combine(m_root, "b")));
            // Listing a missing folder throws rather than giving an empty list.
            Assert.Throws<DirectoryNotFoundException>(() => files.Files(Path.Combine(m_root, "b")));
            files.DeleteFolder(Path.Combine(m_root, "c"));
            Assert.False(files.FileExists(Path.Combine(m_root, "c", "2")));
        }
    }
}
