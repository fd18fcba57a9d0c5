using Brelun.Content;
using Platform.Storage;

namespace Brelun.Tests.Sharing;

/// <summary>
/// People build for ten minutes while much happens to them. Whatever stood for half a minute, and its maker didn't remove, can be
/// found again: in the room, kept or in an inventory. BRELUN_SESSIONS says how many such sessions are played, BRELUN_FIRST_SESSION
/// which is the first.
/// </summary>
public abstract class LongSessionTest : VoxelTest
{
    protected const float k_frame = 0.1f, k_length = 600;

    /// <summary>Seconds after which nothing may be lost.</summary>
    protected const float k_safe = 30;

    private const string k_verse = "a long verse that somebody wrote, number ";

    private static readonly int s_sessions = int.Parse(Environment.GetEnvironmentVariable("BRELUN_SESSIONS") ?? "1");
    private static readonly int s_first = int.Parse(Environment.GetEnvironmentVariable("BRELUN_FIRST_SESSION") ?? "0");

    private readonly List<string> m_deeds = [];
    private readonly HashSet<string> m_faults = [];

    /// <summary>When it was made and by whom. Its number is also its place.</summary>
    private readonly Dictionary<float, (float Time, int Maker)> m_made = [];

    protected float Time { get; private set; }

    /// <summary>Plays all sessions.</summary>
    /// <param name="start">The programs of those who build, and of others behind them.</param>
    /// <param name="act">What one of them may do now.</param>
    protected void Play(Func<World[]> start, int builders, Action<World[], int, Random> act)
    {
        var lost = new List<string>();
        for (int seed = s_first; seed < s_first + s_sessions; seed++)
        {
            World[] worlds = start();
            var random = new Random(seed);
            m_made.Clear();
            m_deeds.Clear();
            m_faults.Clear();
            for (Time = 0; Time < k_length; Time += k_frame)
            {
                for (int i = 0; i < worlds.Length; i++)
                    act(worlds, i, random);
                Step(1, k_frame);
            }
            Run(k_safe);
            foreach (World world in worlds)
                m_faults.UnionWith(Holdings.Of(world).Forgotten.Select(name => $"{name} tells somebody twice, or who is gone"));
            HashSet<float> found = [.. worlds.Take(builders).SelectMany(world => ThingsOf(world).Concat(ThingsIn(world.Data)))];
            float[] missing = [.. m_made.Where(thing => thing.Value.Time < k_length).Select(thing => thing.Key).Except(found)];
            if (missing.Length + m_faults.Count > 0)
                lost.Add($"session {seed} lost {string.Join(", ", missing.Select(number => $"{number}").Concat(m_faults))}\n{string.Join("\n", m_deeds)}");
            Array.ForEach(worlds, End);
        }
        Assert.True(lost.Count == 0, string.Join("\n\n", lost));
    }

    protected void MakeThing(int maker, bool isText = false)
    {
        float number = m_made.Count + 1;
        (int item, ItemType type) = isText ? ((int)InternalItems.TextLabel, ItemType.Internal) : (Probe.ItemId, ItemType.Props);
        if (ItemManager.Instance.Spawn(item, type, number * Vector3.UnitX, Quaternion.Identity, 0) is not { } thing)
            return;
        thing.Get<TextNetworkObject>()?.SetText(k_verse + number);
        NoteMade(number, maker);
        Note(maker, $"{(isText ? "writes" : "makes")} {number}");
    }

    protected void NoteMade(float number, int maker) => m_made[number] = (Time, maker);

    protected void NoteRemoved(float number, int maker) => m_made[number] = (float.MaxValue, maker);

    /// <summary>What is younger may be lost.</summary>
    protected void ForgetYoung(Func<float, int, bool> isMeant)
    {
        foreach ((float number, (float time, int maker)) in m_made)
            if (Time - time < k_safe && isMeant(number, maker))
                NoteRemoved(number, maker);
    }

    protected void End(World world)
    {
        Asleep.Add(world);
        Relay.Cut(world.Room);
    }

    protected void Note(int i, string deed) => m_deeds.Add($"{Time:0.0} {"ABC"[i]} {deed}");

    /// <summary>Something went wrong that costs no thing. It is told at the end of the session.</summary>
    protected void NoteFault(string fault) => m_faults.Add(fault);

    protected static bool IsReady(World world) => world.Room.IsInRoom && NetManager.Instance.State == NetManager.NET_MANAGER_STATE.IN_ROOM
        && GameManager.Instance.GetStage() is { IsLoading: false };

    private static IEnumerable<float> ThingsOf(World world) =>
        ProbePlaces(world).Concat(world.FindAll<TextNetworkObject>().Select(text => NumberOf(text.GetText())).OfType<float>());

    protected static IEnumerable<float> ThingsIn(DataFolder data) =>
        from folder in (string[])["kept", "layouts"]
        where data.Files.FolderExists(data.PathOf(folder))
        from file in data.Files.FilesBelow(data.PathOf(folder))
        where file.Name.EndsWith(".dat", StringComparison.Ordinal)
        from thing in PartsOf(SaveFormat.Read<DataSave>(data.Files.Read(file.Path)).persistentData)
        let texts = thing.data!.Values.OfType<PropertyTable>().SelectMany(table => table.Values).OfType<string>()
        select thing.spawnData!.itemId == Probe.ItemId ? thing.localPosition.X : texts.Select(NumberOf).FirstOrDefault(number => number is not null) ?? 0;

    private static IEnumerable<PersistentData> PartsOf(PersistentData thing) =>
        (thing.childPersistentData ?? []).SelectMany(part => PartsOf(part).Prepend(part));

    protected static float? NumberOf(string text) => text.StartsWith(k_verse, StringComparison.Ordinal) ? float.Parse(text[k_verse.Length..]) : null;
}
