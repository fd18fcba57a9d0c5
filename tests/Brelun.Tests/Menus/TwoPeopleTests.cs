using Brelun.Menus;
using Brelun.Xr;
using Platform.Storage;

namespace Brelun.Tests.Menus;

/// <summary>
/// For ten minutes two people build, remove and bring back, clear and go on with scenes, come and go, lose the line, close the
/// program or are cut off from power. Whatever stood for half a minute, and nobody removed by hand, can be found again.
/// BRELUN_SESSIONS says how many such sessions are played.
/// </summary>
public sealed class TwoPeopleTests : RoomTest
{
    private const float k_frame = 0.1f, k_length = 600;

    /// <summary>Seconds after which nothing may be lost.</summary>
    private const float k_safe = 30;

    private static readonly int s_sessions = int.Parse(Environment.GetEnvironmentVariable("BRELUN_SESSIONS") ?? "1");
    private static readonly int s_first = int.Parse(Environment.GetEnvironmentVariable("BRELUN_FIRST_SESSION") ?? "0");

    private readonly List<string> m_deeds = [];

    /// <summary>When it was made and by whom, by its place.</summary>
    private readonly Dictionary<float, (float Time, int Maker)> m_made = [];

    private float m_time;

    [Fact]
    public void Whatever_stood_for_half_a_minute_can_be_found_again()
    {
        var lost = new List<string>();
        for (int seed = s_first; seed < s_first + s_sessions; seed++)
        {
            (m_time, World[] worlds) = (0, [Start(), Start()]);
            m_made.Clear();
            m_deeds.Clear();
            Play(worlds, new Random(seed));
            HashSet<float> found = [.. worlds.SelectMany(ProbePlaces), .. worlds.SelectMany(world => PlacesIn(world.Data))];
            float[] missing = [.. m_made.Where(thing => thing.Value.Time < k_length).Select(thing => thing.Key).Except(found)];
            if (missing.Length > 0)
                lost.Add($"session {seed} lost {string.Join(", ", missing)}\n{string.Join("\n", m_deeds)}");
            foreach (World world in worlds)
                End(world);
        }
        Assert.True(lost.Count == 0, string.Join("\n\n", lost));
    }

    private void Play(World[] worlds, Random random)
    {
        float[] deadUntil = [0, 0];
        for (; m_time < k_length; m_time += k_frame)
        {
            for (int i = 0; i < worlds.Length; i++)
            {
                World world = worlds[i];
                if (m_time >= deadUntil[i])
                    Relay.Revive(world.Room);
                if (In(world, () => NetManager.Instance is { IsConnected: false, State: NetManager.NET_MANAGER_STATE.IN_ROOM }))
                    Answer(world, i, m_time >= deadUntil[i] && random.Next(3) > 0 ? "Reconnect" : "Offline");
                switch (random.Next(6000))
                {
                    case < 8:
                        Note(i, "is cut off from power");
                        worlds[i] = Restart(world, i);
                        break;
                    case < 12:
                        Note(i, "closes the program");
                        In(world, () => KeptScenes.Instance.KeepForNextTime());
                        worlds[i] = Restart(world, i);
                        break;
                    case < 18 when In(world, () => NetManager.Instance.IsOnline):
                        Note(i, "loses the line");
                        deadUntil[i] = m_time + random.Next(5, 40);
                        Relay.Deaden(world.Room);
                        break;
                    case < 150:
                        In(world, () => Act(world, i, random));
                        break;
                }
            }
            Step(1, k_frame);
        }
        Run(k_safe);
    }

    private void Act(World world, int i, Random random)
    {
        bool isHere = world.Room.IsInRoom && NetManager.Instance.State == NetManager.NET_MANAGER_STATE.IN_ROOM;
        if (!isHere || GameManager.Instance.GetStage() is not { IsLoading: false } stage)
            return;
        List<Probe> things = world.FindAll<Probe>();
        Probe? thing = things.Count > 0 ? things[random.Next(things.Count)] : null;
        switch (random.Next(20))
        {
            case < 10:
                float place = m_made.Count + 1;
                if (ItemManager.Instance.Spawn(Probe.ItemId, ItemType.Props, place * Vector3.UnitX, Quaternion.Identity, 0) is null)
                    break;
                m_made.Add(place, (m_time, i));
                Note(i, $"makes {place}");
                break;
            case < 12 when thing is not null:
                thing.Write("Colour", random.Next(9));
                break;
            case < 13 when thing?.Get<NetView>()!.TryTakeOver() == true:
                Note(i, $"removes {thing.Transform.LocalPosition.X}");
                m_made[thing.Transform.LocalPosition.X] = (float.MaxValue, i);
                if (RemovedThings.Describe(thing.SceneObject) is { } described)
                    world.Service<RemovedThings>().Add(described);
                world.Service<Handiwork>().Note(Handiwork.DEED.REMOVED, thing.Get<NetView>());
                NetManager.Instance.DestroyNetworkObject(thing.SceneObject);
                break;
            case < 14 when world.Service<RemovedThings>().Latest is { Things: [{ Save.persistentData.localPosition.X: float back }] }:
                Note(i, $"brings back {back}");
                m_made[back] = (m_time, i);
                world.Service<RemovedThings>().BringBackLatest();
                break;
            case < 15 when NetManager.Instance.IsOnline:
                Note(i, "goes home");
                NetManager.Instance.GoOffline();
                break;
            case < 17 when !NetManager.Instance.IsOnline:
                Note(i, "goes online");
                NetManager.Instance.ConnectToOnlineRoom(s_den);
                break;
            case < 18 when !NetManager.Instance.IsMasterClient:
                NetManager.Instance.RequestBecomeMaster();
                break;
            case < 19 when NetManager.Instance.IsMasterClient:
                Note(i, "clears");
                stage.ClearStage();
                break;
            case < 20 when KeptScenes.Instance.FindSceneToGoOnWith() is { } name:
                Note(i, $"goes on with {name}");
                PersistenceManager.Instance.LoadDataFromDiskAsync(name, KeptScenes.Instance, null);
                break;
        }
    }

    private void Answer(World world, int i, string answer)
    {
        Note(i, answer);
        Drive(world, $"click {answer}");
    }

    private World Restart(World world, int i)
    {
        // What is younger may be lost with the program.
        foreach ((float place, (float time, int maker)) in m_made)
            if (maker == i && m_time - time < k_safe)
                m_made[place] = (float.MaxValue, i);
        End(world);
        return Start(data: world.Data);
    }

    private void End(World world)
    {
        Asleep.Add(world);
        Relay.Cut(world.Room);
    }

    private void Note(int i, string deed) => m_deeds.Add($"{m_time:0.0} {"AB"[i]} {deed}");

    private static IEnumerable<float> PlacesIn(DataFolder data) =>
        from folder in (string[])["kept", "layouts"]
        where data.Files.FolderExists(data.PathOf(folder))
        from file in data.Files.FilesBelow(data.PathOf(folder))
        where file.Name.EndsWith(".dat", StringComparison.Ordinal)
        from thing in SaveFormat.Read<DataSave>(data.Files.Read(file.Path)).persistentData.childPersistentData ?? []
        select thing.localPosition.X;
}
