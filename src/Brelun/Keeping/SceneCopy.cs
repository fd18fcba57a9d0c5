using System.Diagnostics;
using Brelun.VoxelEngine;

namespace Brelun.Keeping;

/// <summary>
/// What stands on a stage as it is saved. It can be taken thing by thing over many frames, while people go on working. What
/// can't be saved now is in it as it was in the copy before.
/// </summary>
internal sealed class SceneCopy
{
    /// <summary>Seconds for which a thing may prepare itself. What takes longer is saved as it was.</summary>
    private const double k_patience = 5;

    private readonly Stage m_stage;
    private readonly Queue<NetworkObject> m_waiting;
    private readonly Dictionary<int, Thing> m_before;

    /// <param name="before">Of the same scene, if there is one.</param>
    internal SceneCopy(Stage stage, SceneCopy? before)
    {
        (m_stage, m_before, Begin) = (stage, before?.Things ?? [], stage.World.Clock.UnscaledTime);
        m_waiting = new Queue<NetworkObject>(ThingsOn(stage));
    }

    /// <summary>The copy is of an online room: others may be there, or have been.</summary>
    internal bool IsOfRoom { get; } = NetManager.Instance.IsOnline;

    /// <summary>When the copy began: what happened later may lack.</summary>
    internal double Begin { get; }

    /// <summary>The things of the scene, by their views.</summary>
    internal Dictionary<int, Thing> Things { get; } = [];

    internal bool IsWorthKeeping => Things.Values.Any(thing => !thing.IsEmpty);

    /// <param name="TouchedByOthers">When they last changed any of it.</param>
    /// <param name="IsEmpty">There to be compared with what it was.</param>
    internal sealed record Thing(PersistentData Record, BinarySaveDataRepository Bytes, double TouchedByOthers, bool IsEmpty)
    {
        /// <summary>How people see it and its parts, by their views.</summary>
        internal Dictionary<int, Visibility> Visibility { get; } = [];

        /// <summary>View of the thing, and those of its parts.</summary>
        internal IEnumerable<int> Views => UnheardWork.Below(Record);
    }

    /// <summary>Goes on copying for a while. True when it has come to the end.</summary>
    internal bool Advance(TimeSpan most)
    {
        long start = Stopwatch.GetTimestamp();
        bool isLate = m_stage.World.Clock.UnscaledTime > Begin + k_patience;
        for (int i = m_waiting.Count; i > 0 && Stopwatch.GetElapsedTime(start) < most; i--)
        {
            NetworkObject thing = m_waiting.Dequeue();
            if (!thing.IsAlive())
                continue;
            if (AreReady(thing) || isLate)
                Save(thing, isPrepared: true);
            else
                m_waiting.Enqueue(thing);
        }
        return m_waiting.Count == 0;
    }

    /// <summary>The whole scene as it stands now, wherever things were put meanwhile.</summary>
    internal DataSave Finish(bool isPrepared)
    {
        var standing = new List<Thing>();
        foreach (NetworkObject thing in ThingsOn(m_stage))
        {
            int view = thing.GetNetworkViewId();
            if (!Things.TryGetValue(view, out Thing? saved) || !saved.Views.SequenceEqual(ViewsBelow(thing)))
                Save(thing, isPrepared);
            if (Things.TryGetValue(view, out saved))
                standing.Add(saved);
        }
        return With(standing);
    }

    /// <summary>A scene with these things on its stage.</summary>
    internal DataSave With(IReadOnlyList<Thing> all)
    {
        Thing[] things = [.. all.Where(thing => !thing.IsEmpty)];
        var save = new DataSave { gameVersion = AppVersion.Text };
        m_stage.Get<Persistence>()!.SaveAlone(save.persistentData, save.binaryDataRepository, isPrepared: true);
        save.persistentData.childPersistentData = [.. things.Select(thing => thing.Record)];
        foreach ((string key, byte[] bytes) in things.SelectMany(thing => thing.Bytes.binaryDataHashmap))
            save.binaryDataRepository.binaryDataHashmap.TryAdd(key, bytes);
        return save;
    }

    private void Save(NetworkObject thing, bool isPrepared)
    {
        int view = thing.GetNetworkViewId();
        Thing? before = m_before.GetValueOrDefault(view);
        Things.Remove(view);
        if ((Take(thing, before, isPrepared) ?? before) is { } taken)
            Things.Add(view, taken);
    }

    /// <summary>Copies a thing as it stands now; null when that can't be saved.</summary>
    internal static Thing? Take(NetworkObject thing, Thing? before, bool isPrepared)
    {
        double touched = thing.SceneObject.GetAllBelow<PropertyClass>(inactiveToo: true).Max(properties => properties.ChangedByOthers);
        var made = new Thing(new PersistentData(), new BinarySaveDataRepository(before?.Bytes), touched, thing.IsEmpty);
        if (PersistenceManager.AwaitsChildren(thing.SceneObject) || !TrySave(thing.Get<Persistence>()!, made, isPrepared)
            || !PartsToCome.LeaveOut(made.Record, view => FindFormer(view, before, made.Bytes)))
            return null;
        foreach (int view in made.Views)
            if (Keeping.Visibility.Of(view) is { } visibility)
                made.Visibility[view] = visibility;
        return made;
    }

    /// <summary>What a part held in an earlier copy, with the bytes that belong to it. Null if it is whole as it stands.</summary>
    private static PropertyTable? FindFormer(int view, Thing? before, BinarySaveDataRepository bytes)
    {
        PropertyTable? former = before is null ? null : ThingContent.FindPart(before.Record, view)?.data;
        if (former is not null && IsWhole(view, former))
            return null;
        foreach (PropertyTable component in former?.Values.OfType<PropertyTable>() ?? [])
            foreach (string name in component.Values.OfType<string>())
                if (before!.Bytes.binaryDataHashmap.TryGetValue(name, out byte[]? content))
                    bytes.binaryDataHashmap.TryAdd(name, content);
        return former;
    }

    /// <summary>Whether a figure lacks only what somebody has promised: its own bytes are here, and belong to its size.</summary>
    private static bool IsWhole(int view, PropertyTable former) =>
        NetManager.Instance.FindNetviewById(view)?.Get<VoxelVolumeController>() is { } figure && figure.Get<PropertyClass>() is { HasBytes: true } properties
        && (World.Current.Service<Handiwork>().ChangedSince(properties.ChangedByOthers).Contains(view)
            || former.Values.OfType<PropertyTable>().Any(figure.HasSizeOf));

    /// <summary>Saves a thing, if that can be: one must not cost the others.</summary>
    private static bool TrySave(Persistence persistence, Thing thing, bool isPrepared)
    {
        try
        {
            return persistence.Save(thing.Record, thing.Bytes, isPrepared);
        }
        catch (Exception e)
        {
            Log.Warning($"{persistence.SceneObject.Name} can't be kept: {e.Message}");
            return false;
        }
    }

    private static IEnumerable<NetworkObject> ThingsOn(NetworkObject parent) =>
        parent.GetChildren().Where(thing => !thing.IsPartOfPerson && thing.Get<Persistence>() is not null);

    private static IEnumerable<int> ViewsBelow(NetworkObject thing) => ThingsOn(thing).SelectMany(ViewsBelow).Prepend(thing.GetNetworkViewId());

    private static bool AreReady(NetworkObject thing)
    {
        bool areReady = true;
        foreach (I_KeepHook part in thing.SceneObject.GetAllBelow<I_KeepHook>(inactiveToo: true))
            areReady &= part.PrepareToBeKept();
        return areReady;
    }
}
