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
        world.Data.Preferences.Set("share", 0.1f);
        world.Data.Preferences.Set("text", "täglich \"eins\"");
        world.Data.Preferences.Set("gone", 1);
        world.Data.Preferences.Delete("gone");
        Step();

        Preferences found = new DataFolder("/data", files).Preferences;

        Assert.Equal((7, 0.1f, "täglich \"eins\""), (found.Get("number", 0), found.Get("share", 0f), found.Get("text", "")));
        Assert.False(found.Has("gone"));
        Assert.Equal(3, found.Get("never", 3));
        Assert.Equal("a number is no text", found.Get("number", "a number is no text"));
    }

    [Fact]
    public void A_damaged_file_is_kept_aside()
    {
        var files = new MemoryFiles();
        DataFolder folder = new("/data", files);
        folder.Write("system/preferences.json", "{\"number\": "u8);

        Log.Expect("The preferences can't be read");
        using (World.Enter())
            Assert.Equal(1, new DataFolder("/data", files).Preferences.Get("number", 1));
        Assert.Equal("{\"number\": "u8.ToArray(), files.Read("/data/system/preferences.json.old"));
    }
}
