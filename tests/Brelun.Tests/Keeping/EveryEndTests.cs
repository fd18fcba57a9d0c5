using Brelun.UI;
using Platform.Rooms;

namespace Brelun.Tests.Keeping;

/// <summary>
/// Ann works in a room with Bob until something ends that for her. Whatever he does meanwhile, and however she comes back: her work is
/// on the table or on her disk, a text says where, and no table comes back that is older than the last one she saw there.
/// </summary>
public sealed class EveryEndTests : LongSessionTest
{
    private const float k_old = 1, k_new = 2, k_ofBob = 9;

    private readonly HashSet<string> m_told = [];
    private MemoryRelay m_relay = new();
    private World m_ann = null!, m_bob = null!;

    public enum Way { LineBreaks, IsKilled, Closes, GoesHome }

    private enum Meanwhile { GoesOn, Clears, Loads, Removes, Leaves, EndsAsHost }

    private enum Back { AtOnce, AfterAMinute, AsTheFirst, Never }

    [Theory]
    [InlineData(Way.LineBreaks)]
    [InlineData(Way.IsKilled)]
    [InlineData(Way.Closes)]
    [InlineData(Way.GoesHome)]
    public void Her_work_outlasts(Way way)
    {
        string[] faults =
        [
            .. from meanwhile in Enum.GetValues<Meanwhile>()
               from back in Enum.GetValues<Back>()
               from isSaved in back == Back.AtOnce ? (bool[])[false, true] : [false]
               let fault = Play(way, meanwhile, back, isSaved)
               where fault.Length > 0
               select $"Bob {meanwhile}, she comes back {back}, {(isSaved ? "saved" : "not saved")}: {fault}",
        ];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    private string Play(Way way, Meanwhile meanwhile, Back back, bool isSaved)
    {
        m_told.Clear();
        m_relay = new MemoryRelay();
        (m_bob, m_ann) = (Enter(Start()), Enter(Start()));
        Spawn(m_ann, k_old * Vector3.UnitX);
        if (isSaved)
            Drive(m_ann, "save layouts/C/01/01");
        Wait(k_safe);
        if (way == Way.LineBreaks)
            m_relay.Deaden(m_ann.Room);
        float[] work = isSaved ? [k_old] : [k_old, k_new];
        if (!isSaved)
            Spawn(m_ann, k_new * Vector3.UnitX);
        Leave(way);
        Act(meanwhile);
        Wait(back == Back.AfterAMinute ? 60 : 1);
        if (back == Back.AsTheFirst && In(m_bob, () => NetManager.Instance.IsOnline))
            GoHome(m_bob);
        Return(way, back);
        string fault = Check(way, work, isSaved);
        if (back != Back.Never)
            fault += ComeAsTheFirst() + Check(way, work, isSaved);
        Break(m_ann);
        Break(m_bob);
        return fault;
    }

    private void Leave(Way way)
    {
        switch (way)
        {
            case Way.LineBreaks:
                Wait(12);
                m_relay.Revive(m_ann.Room);
                break;
            case Way.IsKilled:
                Break(m_ann);
                break;
            case Way.Closes:
                In(m_ann, () => KeptScenes.Instance.KeepForNextTime());
                Break(m_ann);
                break;
            case Way.GoesHome:
                GoHome(m_ann);
                break;
        }
        Wait(1);
    }

    private void Act(Meanwhile meanwhile)
    {
        switch (meanwhile)
        {
            case Meanwhile.GoesOn:
                Spawn(m_bob, k_ofBob * Vector3.UnitX);
                break;
            case Meanwhile.Clears:
                In(m_bob, StageOf(m_bob).ClearStage);
                break;
            case Meanwhile.Loads:
                In(m_bob, StageOf(m_bob).ClearStage);
                Spawn(m_bob, k_ofBob * Vector3.UnitX);
                Drive(m_bob, "save layouts/C/01/01");
                In(m_bob, () => StageOf(m_bob).LoadStage("layouts/C/01/01"));
                break;
            case Meanwhile.Removes:
                In(m_bob, () =>
                {
                    foreach (Probe probe in m_bob.FindAll<Probe>())
                    {
                        probe.Get<NetView>()!.TryTakeOver();
                        NetManager.Instance.DestroyNetworkObject(probe.SceneObject);
                    }
                });
                break;
            case Meanwhile.Leaves:
                GoHome(m_bob);
                break;
            case Meanwhile.EndsAsHost:
                m_relay.ShutDown(RoomFailure.HostLeft);
                m_relay = new MemoryRelay();
                m_ann.Room.Network = m_bob.Room.Network = m_relay;
                break;
        }
    }

    private void Return(Way way, Back back)
    {
        if (way is Way.IsKilled or Way.Closes)
            m_ann = Start(data: m_ann.Data);
        if (way == Way.LineBreaks)
            Drive(m_ann, back == Back.Never ? "click Offline" : "click Reconnect");
        else if (back != Back.Never)
            Enter(m_ann);
        Wait(8);
    }

    private string Check(Way way, float[] work, bool isSaved)
    {
        float[] table = ProbePlaces(m_ann);
        float[] kept = [.. ThingsIn(m_ann.Data)];
        float[] lost = [.. work.Except(table).Except(kept).Where(thing => way != Way.IsKilled || thing != k_new)];
        if (lost.Length > 0)
            return $"{string.Join(", ", lost)} lost; ";
        bool isFound = isSaved || !work.Except(table).Except([k_new]).Any() || m_told.Any(text => text.Contains("Inventory, Scenes"))
            || In(m_ann, () => KeptScenes.Instance.FindSceneToGoOnWith()) is not null;
        return isFound ? "" : $"nothing says where the rest is ({string.Join("; ", m_told)}); ";
    }

    private string ComeAsTheFirst()
    {
        float[] seen = ProbePlaces(m_ann);
        GoHome(m_ann);
        if (In(m_bob, () => NetManager.Instance.IsOnline))
            GoHome(m_bob);
        Wait(3);
        Enter(m_ann);
        float[] now = ProbePlaces(m_ann);
        return now.Except(seen).Any() ? $"a table came back with {string.Join(", ", now)} after one with {string.Join(", ", seen)}; " : "";
    }

    private void Break(World world)
    {
        Asleep.Add(world);
        m_relay.Cut(world.Room);
    }

    private World Enter(World world)
    {
        world.Room.Network = m_relay;
        EnterDen(world);
        Wait(4);
        return world;
    }

    /// <summary>Reads what Ann is told.</summary>
    private void Wait(float seconds)
    {
        for (float time = 0; time < seconds; time += 0.5f)
        {
            Step((int)(0.5f / k_frame), k_frame);
            m_told.UnionWith(m_ann?.FindAll<FloatingText>().Select(text => text.m_myText!.GetTextString()) ?? []);
        }
    }
}
