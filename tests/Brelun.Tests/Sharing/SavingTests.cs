using Brelun.VoxelEngine;
using Platform.Storage;

namespace Brelun.Tests.Sharing;

public sealed class SavingTests : WorldTest, I_PersistenceAsyncCallback
{
    private readonly MemoryFiles m_files = new();
    private readonly List<(string Name, string? Text, object? Parameters)> m_loaded = [];

    /// <summary>Keeps one of every kind of value.</summary>
    private sealed class Keeper : Component, I_BeforeSaveHook, I_SaveHook, I_LoadHook
    {
        public string m_text = "";
        public Exception? m_failure;
        public SerializedVoxelVolume? m_volume;
        public PropertyTable? m_values;
        private bool m_isPrepared;

        public void OnBeforeSaveDataEvent() => m_isPrepared = true;

        public void SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
        {
            Assert.True(m_isPrepared);
            if (m_failure is not null)
                throw m_failure;
            persistence.SaveData("text", m_text);
            persistence.SaveData("values", m_values);
            persistence.SaveData("volume", m_volume);
            persistence.SaveData("blob", binaryDataRepository.AddDataToRepository([1, 2, 3]));
            persistence.SaveData("again", binaryDataRepository.AddDataToRepository([1, 2, 3]));
        }

        public void LoadDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
        {
            m_text = (string)persistence.LoadData("text")!;
            m_values = (PropertyTable?)persistence.LoadData("values");
            m_volume = persistence.LoadRecord<SerializedVoxelVolume>("volume");
            Assert.Equal([1, 2, 3], binaryDataRepository.RetrieveDataFromRepository((string?)persistence.LoadData("blob"))!);
            string version = "as it was";
            Assert.Null(persistence.LoadData("absent", ref version));
            Assert.Equal("as it was", version);
        }
    }

    private PersistenceManager Start(I_FileLayer? files = null)
    {
        World world = AddWorld(new WorldOptions { Data = new DataFolder("/data", files ?? m_files) });
        SceneObject managers = world.CreateObject("Managers");
        managers.Add<MultithreadedTaskManager>();
        managers.Add<FileStorageManager>();
        return managers.Add<PersistenceManager>();
    }

    private static Keeper MakeKeeper(World world, string text)
    {
        SceneObject sceneObject = world.CreateObject("Keeper");
        sceneObject.Add<Persistence>();
        return sceneObject.Add<Keeper>(keeper => keeper.m_text = text);
    }

    private static string? TextIn(DataSave? save) => (string?)save?.persistentData.data?["text"];

    void I_PersistenceAsyncCallback.PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters) =>
        m_loaded.Add((filename, result is VoxelPreview preview ? preview.title : TextIn(result as DataSave), yourParameters));

    [Fact]
    public void A_saved_object_comes_back_from_its_file()
    {
        PersistenceManager saves = Start();
        using World.Visit visit = World.Enter();
        Keeper keeper = MakeKeeper(World, "hello");
        keeper.Transform.SetLocalPose(new Vector3(1, 2, 3), new Quaternion(0, 1, 0, 0));
        keeper.m_volume = new SerializedVoxelVolume { xSize = 4, pivot = Vector3.UnitY, compressedFrames = [[1], [2, 3]] };
        keeper.m_values = new PropertyTable
        {
            ["flag"] = true, ["int"] = 7, ["float"] = 0.5f, ["vector"] = Vector3.One, ["rotation"] = Quaternion.Identity,
            ["ints"] = new[] { 1, 2 }, ["texts"] = new[] { "a", "b" }, ["table"] = new PropertyTable { ["deep"] = 1L },
        };
        Assert.True(saves.SaveToDisk("items/A/01", keeper.SceneObject, new VoxelPreview { title = "A keeper" }));

        DataSave loaded = saves.LoadDataFromDisk("items/A/01")!;
        Keeper copy = MakeKeeper(World, "");
        copy.Get<Persistence>()!.Load(loaded.persistentData, loaded.binaryDataRepository);

        Assert.Equal("hello", copy.m_text);
        Assert.Equal(keeper.m_values, copy.m_values);
        Assert.Equivalent(keeper.m_volume, copy.m_volume);
        Assert.Equal((keeper.Transform.LocalPosition, keeper.Transform.LocalRotation), (loaded.persistentData.localPosition, loaded.persistentData.localRotation));
        Assert.Equal(["039058C6F2C0CB492C533B0A4D14EF77CC0F78ABCCCED5287D84A1A2011CFB81"], loaded.binaryDataRepository.binaryDataHashmap.Keys);
        Assert.Equal("A keeper", saves.LoadPreviewFromDisk("items/A/01")!.title);
        Assert.Equal(["01"], saves.GetAllPreviewsFrom("items/A"));
    }

    [Fact]
    public void Whoever_reads_after_a_save_gets_what_was_saved()
    {
        PersistenceManager saves = Start();
        using World.Visit visit = World.Enter();
        Keeper keeper = MakeKeeper(World, "");
        for (int i = 0; i < 30; i++)
        {
            keeper.m_text = $"{i}";
            saves.SaveToDisk("scene", keeper.SceneObject, null);
            saves.LoadDataFromDiskAsync("scene", this, i);
            if (i % 3 == 0)
                Assert.Equal($"{i}", TextIn(saves.LoadDataFromDisk("scene")));
        }
        Assert.True(saves.DataFileExists("scene"));
        saves.SaveToDisk("folder/scene", keeper.SceneObject, null);
        Assert.Contains(FileStorageManager.Instance.GetDirectories(""), folder => folder.Name == "folder");
        FileStorageManager.Instance.Delete("folder");
        Assert.False(saves.DataFileExists("folder/scene"));
        saves.SaveToDisk("other", keeper.SceneObject, null);
        saves.LoadDataFromDiskAsync("other", this, 0);
        FileStorageManager.Instance.Delete("other.dat");
        Assert.False(saves.DataFileExists("other"));
        Assert.Empty(m_loaded);

        Step();

        Assert.Equal(31, m_loaded.Count);
        // A later save may overtake a load, an earlier one never.
        Assert.All(m_loaded, load => Assert.True(int.Parse(load.Text!) >= (int)load.Parameters!));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_save_that_fails_or_stops_anywhere_leaves_a_whole_scene(bool stops)
    {
        bool hasFailed = true;
        for (int change = 1; hasFailed; change++)
        {
            var files = new MemoryFiles();
            PersistenceManager saves = Start(files);
            using (saves.World.Enter())
                Assert.True(saves.SaveToDisk("scene", MakeKeeper(saves.World, "old").SceneObject, new VoxelPreview { title = "old" }));
            Step();

            var faulty = new FaultyFiles(files, change, stops);
            try
            {
                PersistenceManager next = Start(faulty);
                using (next.World.Enter())
                    next.SaveToDisk("scene", MakeKeeper(next.World, "new").SceneObject, new VoxelPreview { title = "new" });
                next.World.Step(0.01f);
            }
            catch (IOException)
            {
                // It did not even start.
            }
            hasFailed = faulty.HasFailed;

            PersistenceManager found = Start(files);
            string[] allowed = hasFailed ? ["old", "new"] : ["new"];
            Assert.Contains(TextIn(found.LoadDataFromDisk("scene")), allowed);
            Assert.Contains(found.LoadPreviewFromDisk("scene")!.title, allowed);
        }
        Log.Expect("Couldn't save scene");
        Log.Expect("Couldn't save the thumbnail of scene");
    }

    /// <summary>Groups are quickly copied, with all that is in them.</summary>
    [Fact]
    public void A_scene_can_be_read_however_much_its_user_has_put_into_it()
    {
        const int things = 10_000, values = 200;
        PersistenceManager saves = Start();
        using World.Visit visit = World.Enter();
        Keeper keeper = MakeKeeper(World, "one of many");
        keeper.m_values = Enumerable.Range(0, values).ToDictionary(i => $"{i}", i => (object?)i);
        Assert.True(saves.BuildWithoutWaiting(keeper.SceneObject, out DataSave scene));
        scene.persistentData.childPersistentData = [.. Enumerable.Repeat(new PersistentData { data = scene.persistentData.data }, things)];
        Assert.Null(saves.SaveNow("scene", scene));
        Assert.Equal(things, saves.LoadDataFromDisk("scene")?.persistentData.childPersistentData!.Count);
        Assert.Throws<InvalidDataException>(() => DataSave.ReadForeign(World.Data.Read("scene.dat")!));
    }

    [Fact]
    public void A_cut_or_foreign_file_gives_nothing_and_says_so()
    {
        PersistenceManager saves = Start();
        using World.Visit visit = World.Enter();
        saves.SaveToDisk("scene", MakeKeeper(World, "whole").SceneObject, null);
        saves.FinishWrites();
        byte[] whole = World.Data.Read("scene.dat")!;
        for (int length = 0; length < whole.Length; length++)
        {
            World.Data.Write("cut.dat", whole.AsSpan(0, length));
            Assert.Null(saves.LoadDataFromDisk("cut"));
        }
        for (int place = 0; place < whole.Length; place++)
        {
            byte[] damaged = [.. whole];
            damaged[place] ^= 1;
            World.Data.Write("cut.dat", damaged);
            Assert.Null(saves.LoadDataFromDisk("cut"));
        }
        foreach (PropertyTable foreign in (PropertyTable[])[new() { ["persistentData"] = "a text" }, new() { ["gameVersion"] = new PropertyTable() }])
        {
            World.Data.Write("cut.dat", SaveFormat.Write(foreign));
            Assert.Null(saves.LoadDataFromDisk("cut"));
        }

        // As it was written before files had a digest.
        byte[] plain = whole[36..];
        World.Data.Write("old.dat", plain);
        Assert.Equal("whole", TextIn(saves.LoadDataFromDisk("old")));
        plain[plain.AsSpan().IndexOf("persistentData"u8)]++;
        World.Data.Write("cut.dat", plain);
        Assert.Null(saves.LoadDataFromDisk("cut"));
        Log.Expect("Load data - Failed cut");

        saves.LoadDataFromDiskAsync("cut", this, "cut");
        saves.LoadDataFromDiskAsync("missing", this, "missing");
        saves.LoadPreviewFromDiskAsync("missing", this, "preview");
        Step();
        Assert.Equal(["cut", "missing", "preview"], m_loaded.Select(load => load.Parameters).Order());
        Assert.All(m_loaded, load => Assert.Null(load.Text));
    }

    [Fact]
    public void A_failing_component_refuses_the_save_and_keeps_the_old_file()
    {
        PersistenceManager saves = Start();
        using World.Visit visit = World.Enter();
        Keeper keeper = MakeKeeper(World, "old");
        Assert.True(saves.SaveToDisk("scene", keeper.SceneObject, null));
        (keeper.m_text, keeper.m_failure) = ("new", new InvalidOperationException("not now"));
        Log.Expect("not now");
        Log.Expect("Attempted save but it failed");
        Assert.False(saves.SaveToDisk("scene", keeper.SceneObject, null));
        Assert.Equal("old", TextIn(saves.LoadDataFromDisk("scene")));

        keeper.m_failure = null;
        Assert.True(saves.SaveToDisk("scene", keeper.SceneObject, null));
        Assert.Equal("new", TextIn(saves.LoadDataFromDisk("scene")));
    }

    [Theory]
    [InlineData("../scene")]
    [InlineData("/tmp/scene")]
    [InlineData("")]
    public void A_name_that_leads_out_of_the_store_is_refused(string name)
    {
        PersistenceManager saves = Start();
        using World.Visit visit = World.Enter();
        Log.Expect("Not a name below the data folder");
        Log.Expect("Attempted save but it failed");
        Assert.False(saves.SaveToDisk(name, MakeKeeper(World, "x").SceneObject, null));
        Assert.Null(saves.LoadDataFromDisk(name));
        FileStorageManager.Instance.Delete(name);
    }

    [Fact]
    public void A_forgotten_callback_hears_nothing_of_old_loads_but_all_of_new_ones()
    {
        PersistenceManager saves = Start();
        using World.Visit visit = World.Enter();
        saves.SaveToDisk("scene", MakeKeeper(World, "x").SceneObject, null);
        saves.LoadDataFromDiskAsync("scene", this, "old");
        saves.ForgetCallback(this);
        saves.LoadDataFromDiskAsync("scene", this, "new");
        Step(2);
        Assert.Equal(["new"], m_loaded.Select(load => load.Parameters));
    }
}
