/*
 * Checks that preferences outlive the world that set them. The tests work on files in memory: they
 * change preferences through a world or write the stored file directly, then read with a new
 * DataFolder over the same files. Whatever that second folder finds must therefore have come from
 * stored bytes and not from the first folder's memory.
 */
using System.Text;
using Platform.Storage;

namespace Platform.Tests.Storage;

public sealed class PreferencesTests : WorldTest
{
    [Fact]
    public void What_a_frame_changed_is_there_after_a_crash()
    {
        var files = new MemoryFiles();
        World world = AddWorld(new WorldOptions { Data = new DataFolder("/data", files) });
        world.Data.Preferences.Set("number", 7);
        world.Data.Preferences.Set("text", "täglich \"eins\"");
        Step();

        // The first world is still running and hasn't been disposed, so only what the step itself
        // stored can be found here.
        Preferences found = new DataFolder("/data", files).Preferences;

        Assert.Equal((7, "täglich \"eins\""), (found.Get("number", 0), found.Get("text", "")));
        Assert.True(found.Has("number") && !found.Has("never"));
        Assert.Equal(3, found.Get("never", 3));
        // The stored 7 isn't turned into "7": a value of another kind than the fallback counts as
        // missing.
        Assert.Equal("a number is no text", found.Get("number", "a number is no text"));
    }

    [Fact]
    public void What_is_set_to_the_same_again_is_not_written()
    {
        var files = new MemoryFiles();
        World world = AddWorld(new WorldOptions { Data = new DataFolder("/data", files) });
        Set(7);
        // Deleting the file behind the world's back makes a write visible. Setting 7 again leaves
        // the file missing, while 8 brings it back.
        files.DeleteFile("/data/system/preferences.json");
        Set(7);
        Assert.False(files.FileExists("/data/system/preferences.json"));
        Set(8);
        Assert.True(files.FileExists("/data/system/preferences.json"));

        void Set(int number)
        {
            world.Data.Preferences.Set("number", number);
            world.Data.Preferences.Set("text", "eins");
            Step();
        }
    }

    [Fact]
    public void What_a_full_disk_refused_is_stored_at_the_end()
    {
        var files = new MemoryFiles();
        // HasFailed is checked after a single step, so saving once must take at least three
        // changes to the files. With fewer, the failure wouldn't come in time and the test would
        // stop there.
        var faulty = new FaultyFiles(files, failingChange: 3, stops: false);
        Log.Expect("Couldn't save the preferences");
        using (var world = new World(new WorldOptions { Log = Log, Data = new DataFolder("/data", faulty) }))
        {
            world.Data.Preferences.Set("number", 7);
            world.Step(0.01f);
            Assert.True(faulty.HasFailed);
        }
        // This reads the inner files, past the faulty ones. The world has been disposed by now,
        // which is the second chance to store what the step couldn't.
        Assert.Equal(7, new DataFolder("/data", files).Preferences.Get("number", 0));
    }

    [Theory]
    [InlineData("{\"number\": ")]
    [InlineData("[]")]
    [InlineData("{\"number\": 1, \"number\": 2}")]
    [InlineData("{\"numb\u00C5r\": 1}")]
    [InlineData("{\"number\": 1, \"text\": \"\u00C5\"}")]
    public void A_damaged_file_is_kept_aside(string damaged)
    {
        var files = new MemoryFiles();
        DataFolder folder = new("/data", files);
        // Latin1 turns Å into the single byte 0xC5. UTF-8 would need a continuation byte after it,
        // so the last two cases are broken text inside a key and inside a value.
        folder.Write("system/preferences.json", Encoding.Latin1.GetBytes(damaged));

        Log.Expect("The preferences can't be read");
        using (World.Enter())
            Assert.Equal(5, new DataFolder("/data", files).Preferences.Get("number", 5));
        Assert.Equal(Encoding.Latin1.GetBytes(damaged), files.Read("/data/system/preferences.json.old"));
    }
}
