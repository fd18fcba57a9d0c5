using System.Text;
using Platform.Storage;

namespace Brelun.Tests.Menus;

public sealed class InventoryStorageTests : WorldTest
{
    private readonly string m_shipped = Directory.CreateTempSubdirectory("brelun-").FullName;

    public override void Dispose()
    {
        Directory.Delete(m_shipped, recursive: true);
        base.Dispose();
    }

    /// <param name="slots">As "A/03"; "B/" is an empty box.</param>
    private World StartWith(params string[] slots)
    {
        World world = AddWorld(new WorldOptions { Shipped = new ShippedFiles(m_shipped) });
        using World.Visit visit = world.Enter();
        TestDevice.Add(world);
        world.CreateObject("Files").Add<FileStorageManager>();
        foreach (string slot in slots)
            if (slot.EndsWith('/'))
                world.Data.Files.CreateFolder(world.Data.PathOf($"items/{slot[..^1]}"));
            else
                world.Data.Write($"items/{slot}/{slot[2..]}.dat", [1]);
        return world;
    }

    [Theory]
    [InlineData("", "", "New<br>Box A:0")]
    [InlineData("A/01 C/02", "A:0 C:1", "A:0 C:1 New<br>Box B:2")]
    [InlineData("A/01 B/ C/01 D/", "A:0 C:1", "A:0 C:2 New<br>Box B:1")]
    [InlineData("A/1 B/1 C/1 D/1 E/1 F/1 G/1 H/1 I/1 J/1 K/1 L/1 M/1 N/1 O/1 P/1 Q/1 R/1", null,
        "A:0 B:1 C:2 D:3 E:4 F:5 G:6 H:7 I:8 J:9 K:10 L:11 M:12 N:13 O:14 P:15 Q:16 R:17")]
    public void One_empty_box_is_offered_to_save_into(string slots, string? toLoad, string toSave)
    {
        World world = StartWith(slots.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        using World.Visit visit = world.Enter();
        var storage = new InventoryStorage("items");
        Assert.Equal(toLoad ?? toSave, Describe(onlyWithContents: true));
        Assert.Equal(toSave, Describe(onlyWithContents: false));

        string Describe(bool onlyWithContents) => string.Join(' ', storage.GetBoxes(onlyWithContents).Select(box => $"{box.displayName}:{box.sortingNumber}"));
    }

    [Fact]
    public void Slots_are_listed_filled_and_emptied()
    {
        World world = StartWith("A/10", "A/03");
        using World.Visit visit = world.Enter();
        var storage = new InventoryStorage("items");
        Assert.Equal(["03", "10"], storage.GetBoxContents("A", includeEmptySlots: false).Select(slot => slot.contentName));
        List<InventoryStorage.BoxContent> all = storage.GetBoxContents("A", includeEmptySlots: true);
        Assert.Equal(24, all.Count);
        Assert.Equal(["02 Empty", "03", "04 Empty"], all[1..4].Select(slot => slot.contentName));
        Assert.Equal("items/A/03/03", storage.GetContentFilename("A", "03"));
        Assert.True(storage.DestroyContent("A", "03"));
        Assert.Equal(["10"], storage.GetBoxContents("A", includeEmptySlots: false).Select(slot => slot.contentId));
    }

    [Fact]
    public void New_samples_replace_old_ones_but_nothing_that_the_user_saved()
    {
        World world = StartWith();
        Ship("A/01/01.dat", "old");
        Ship("A/02/02.dat", "old");
        Ship("A/03/03.dat", "old");
        using World.Visit visit = world.Enter();
        _ = new InventoryStorage("items");
        Assert.Equal("old", Read("A/01"));
        world.Data.Write("items/A/02/02.dat", Encoding.UTF8.GetBytes("mine"));
        new InventoryStorage("items").DestroyContent("A", "03");
        foreach (string slot in (string[])["01", "02", "03", "04"])
            Ship($"A/{slot}/{slot}.dat", "new");

        _ = new InventoryStorage("items");
        Assert.Equal(("old", "mine"), (Read("A/01"), Read("A/02")));
        world.Data.Write("items/samplesVersion", Encoding.UTF8.GetBytes("0.0.1"));
        _ = new InventoryStorage("items");
        Assert.Equal(("new", "mine", "new"), (Read("A/01"), Read("A/02"), Read("A/04")));
        Assert.False(new InventoryStorage("items").ContentExists("A", "03"));

        string Read(string slot) => Encoding.UTF8.GetString(world.Data.Read($"items/{slot}/{slot[2..]}.dat")!);
    }

    private void Ship(string path, string content)
    {
        string file = Path.Combine(m_shipped, "samples/items", path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, content);
    }
}
