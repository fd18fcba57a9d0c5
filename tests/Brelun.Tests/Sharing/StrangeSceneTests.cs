using Brelun.Content;
using Brelun.VoxelEngine;
using Platform.Maths;

namespace Brelun.Tests.Sharing;

/// <summary>Scenes that somebody has made to do harm. BRELUN_LONG_TESTS=1 loads fifty times as many.</summary>
public sealed class StrangeSceneTests : VoxelTest
{
    private static readonly int s_scenes = Environment.GetEnvironmentVariable("BRELUN_LONG_TESTS") == "1" ? 500 : 10;

    private readonly Random m_random = new(5);

    [Fact]
    public void Whatever_the_values_of_a_scene_are_it_can_be_seen_saved_and_replaced()
    {
        World world = Start();
        byte[] sound = MakeScene(world);
        int things = In(world, () => StageOf(world).GetItemCount());
        // Whatever is refused is told in the log, also with how it failed to be read.
        Log.Expect("");
        for (int i = 0; i < s_scenes; i++)
        {
            var scene = (PropertyTable)RecordMapper.ToValue(SaveFormat.Read<DataSave>(sound));
            for (int changes = m_random.Next(1, 30); changes > 0; changes--)
                SpoilOneIn(scene, isData: false);
            Load(world, SaveFormat.Write(scene));
            Assert.True(In(world, () => PersistenceManager.Instance.SaveToDisk("strange", StageOf(world).SceneObject, null)));
        }
        Load(world, sound);
        Assert.Equal(things, In(world, () => StageOf(world).GetItemCount()));
        Assert.False(Log.Has("Failed while") || Log.Has("A physics step failed"));
    }

    [Fact]
    public void A_published_scene_that_would_fill_all_memory_is_none()
    {
        PersistentData Thing(params List<PersistentData> parts) => new() { data = new PropertyTable { [Persistence.versionKey] = "1" }, childPersistentData = parts };
        PersistentData[] group = [.. Enumerable.Range(0, 150).Select(_ => Thing([.. Enumerable.Range(0, 150).Select(_ => Thing())]))];
        Assert.Throws<InvalidDataException>(() => DataSave.ReadForeign(SaveFormat.Write(new DataSave { persistentData = Thing([.. group]) })));
        Assert.Throws<InvalidDataException>(() => DataSave.ReadForeign(SaveFormat.Write(new DataSave())));
        Assert.Equal(152, DataSave.ReadForeign(SaveFormat.Write(new DataSave { persistentData = Thing(group[0]) })).persistentData.Count);
    }

    private void Load(World world, byte[] scene)
    {
        In(world, () => StageOf(world).LoadStageFromDataSave(SaveFormat.Read<DataSave>(scene), loadFast: true));
        Run(2);
        Assert.False(StageOf(world).IsLoading);
    }

    private byte[] MakeScene(World world)
    {
        foreach (ToysItems toy in Enum.GetValues<ToysItems>())
            if (toy != ToysItems.None)
                SpawnToy<NetworkObject>(world, toy, new Vector3(m_random.Next(5), 1, m_random.Next(5)));
        TextNetworkObject text = SpawnItem<TextNetworkObject>(world, InternalItems.TextLabel, Vector3.One);
        Run(0.1f);
        In(world, () => text.SetText("Hello"));
        VoxelVolumeController figure = SpawnModel(world, setUp: volume => volume.SetVoxelAtArrayPosition(1, 1, 1, Voxel.Solid(Colour32.White)));
        Probe whole = Spawn(world, Vector3.UnitY), part = Spawn(world, Vector3.UnitY, whole);
        foreach (NetworkObject thing in (NetworkObject[])[figure, part])
            In(world, () => thing.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT));
        whole.Write(Probe.Blob, new byte[100]);
        Run(1);
        return In(world, () =>
        {
            Assert.True(PersistenceManager.Instance.BuildDataSave(StageOf(world).SceneObject, out DataSave save));
            return SaveFormat.Write(save);
        });
    }

    /// <param name="isData">What components wrote. All else has to be of its kind, or nothing is loaded at all.</param>
    private void SpoilOneIn(object node, bool isData)
    {
        if (node is PropertyTable { Count: > 0 } table)
        {
            string key = table.Keys.ElementAt(m_random.Next(table.Count));
            table[key] = Spoil(table[key], isData, isData || key == "data");
        }
        else if (node is object?[] { Length: > 0 } list)
        {
            int i = m_random.Next(list.Length);
            list[i] = Spoil(list[i], isData, isData);
        }
    }

    private object? Spoil(object? value, bool isData, bool holdsData)
    {
        if (value is not (PropertyTable or object?[] and not string[]) || (isData && m_random.Next(12) == 0))
            return Strange(isData && m_random.Next(4) == 0 ? null : value);
        SpoilOneIn(value, holdsData);
        return value;
    }

    /// <summary>Of the same kind: that gets further.</summary>
    private object? Strange(object? value) => value switch
    {
        byte => (byte)m_random.Next(256),
        int => AnyOf(int.MinValue, -1, 0, 3, 100, 70_000, int.MaxValue),
        float => AnyOf(0, -1, 1e-30f, 1e5f, 1e30f, float.MaxValue, float.NaN),
        string => AnyOf("", "../../etc/x", "/", "\0", new string('x', 100_000), "http://127.0.0.1/", "<size=99999>x"),
        Vector3 => new Vector3(AnyOf(0, -1, 1e-20f, 1e4f, 1e30f), AnyOf(0, 1, -1e30f), AnyOf(0, 1, 1e9f)),
        Quaternion => new Quaternion(AnyOf(0, 1e30f, 1e-30f), 0, 0, AnyOf(0, 1)),
        byte[] => AnyBytes(),
        int[] => new[] { AnyOf(0, 1, -5, 12, int.MaxValue), AnyOf(0, 1, -5, 12, int.MinValue) },
        string[] => new[] { "", "B:x:y", new string('y', 10_000) },
        bool flag => !flag,
        _ => AnyOf<object?>(null, 7, "x", 1.5f, Vector3.One, new object?[] { null, 1 }, new PropertyTable { ["x"] = new PropertyTable { ["y"] = null } }),
    };

    private byte[] AnyBytes()
    {
        var bytes = new byte[m_random.Next(2000)];
        m_random.NextBytes(bytes);
        return bytes;
    }

    private T AnyOf<T>(params T[] values) => values[m_random.Next(values.Length)];
}
