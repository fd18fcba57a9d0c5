namespace Brelun.Tests.Sharing;

/// <summary>
/// Two people build, remove and bring back, clear and go on with scenes, come and go, lose the line, close the program or are cut
/// off from power.
/// </summary>
public sealed class TwoPeopleTests : LongSessionTest
{
    private float[] m_deadUntil = [];

    [Fact]
    public void Whatever_stood_for_half_a_minute_can_be_found_again() => Play(Begin, builders: 2, Live);

    private World[] Begin()
    {
        m_deadUntil = [0, 0];
        return [Start(), Start()];
    }

    private void Live(World[] worlds, int i, Random random)
    {
        World world = worlds[i];
        if (Time >= m_deadUntil[i])
            Relay.Revive(world.Room);
        if (In(world, () => NetManager.Instance is { IsConnected: false, State: NetManager.NET_MANAGER_STATE.IN_ROOM }))
            Answer(world, i, Time >= m_deadUntil[i] && random.Next(3) > 0 ? "Reconnect" : "Offline");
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
                m_deadUntil[i] = Time + random.Next(5, 40);
                Relay.Deaden(world.Room);
                break;
            case < 150:
                In(world, () => Act(world, i, random));
                break;
        }
    }

    private void Act(World world, int i, Random random)
    {
        if (!IsReady(world))
            return;
        Stage stage = GameManager.Instance.GetStage()!;
        List<Probe> things = world.FindAll<Probe>();
        Probe? thing = things.Count > 0 ? things[random.Next(things.Count)] : null;
        switch (random.Next(20))
        {
            case < 10:
                MakeThing(i);
                break;
            case < 12 when thing is not null:
                thing.Write("Colour", random.Next(9));
                break;
            case < 13 when thing?.Get<NetView>()!.TryTakeOver() == true:
                Note(i, $"removes {thing.Transform.LocalPosition.X}");
                NoteRemoved(thing.Transform.LocalPosition.X, i);
                if (RemovedThings.Describe(thing.SceneObject) is { } described)
                    world.Service<RemovedThings>().Add(described);
                world.Service<Handiwork>().Note(Handiwork.DEED.REMOVED, thing.Get<NetView>());
                NetManager.Instance.DestroyNetworkObject(thing.SceneObject);
                break;
            case < 14 when world.Service<RemovedThings>().Latest is { Things: [{ Save.persistentData.localPosition.X: float back }] }:
                Note(i, $"brings back {back}");
                NoteMade(back, i);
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
        ForgetYoung((_, maker) => maker == i);
        End(world);
        return Start(data: world.Data);
    }
}
