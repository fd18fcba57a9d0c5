using Brelun.VoxelEngine;

namespace Brelun.Keeping;

/// <summary>What the local user did in an online room when the others may have heard nothing any more.</summary>
internal sealed partial class UnheardWork
{
    private readonly HashSet<int> m_made, m_newlyMade, m_changed, m_worked;

    /// <summary>What the user removed, as it was, by its view.</summary>
    private Dictionary<int, Removal> m_removed = [];

    /// <summary>What else the others may have of things that he changed or moved, by their views.</summary>
    private readonly Dictionary<int, FormerState> m_former = [];

    /// <summary>States of a thing that were replaced when the others may have heard nothing any more.</summary>
    /// <param name="Moved">When the user last moved it.</param>
    internal readonly record struct FormerState(HashSet<(string Component, string Key, object? Value)> Values, Vector3[] Places, double Moved)
    {
        /// <summary>Sizes that the user changed.</summary>
        internal float[] Scales { get; private init; } = [];

        internal static FormerState Of(NetworkObject thing)
        {
            Interactible.PlaceLeft[] places = thing.Get<Interactible>()?.FindPlacesLeft() ?? [];
            return new FormerState([.. thing.Get<PropertyClass>()?.FormerValues ?? []], [.. places.Select(place => place.Position)], places.LastOrDefault().Time)
            {
                Scales = [.. places.Select(place => place.Scale)],
            };
        }
    }

    /// <summary>A thing as it was when the user removed it.</summary>
    /// <param name="Time">When he did, in the world's unscaled time.</param>
    internal readonly record struct Removal(PersistentData Thing, FormerState Former, double Time);

    /// <summary>Notes what the user did while the scene still stands and is edited.</summary>
    internal UnheardWork(Stage stage)
    {
        double since = World.Current.Room.HeardUntil;
        var works = World.Current.Service<Handiwork>();
        int[] unsent = [.. FindUnsent(stage).Select(thing => thing.GetNetworkViewId())];
        (m_made, m_newlyMade, m_changed) = (works.MadeSince(0), works.MadeSince(since), [.. works.ChangedSince(since), .. unsent]);
        m_worked = [.. m_made, .. works.ChangedSince(0)];
        // What the others never saw anything of they take for empty, and away.
        m_newlyMade.UnionWith(unsent.Where(m_made.Contains));
    }

    /// <summary>The user has done something since the scene came, heard or not.</summary>
    internal bool HasWorked => m_worked.Count > 0;

    internal bool IsEmpty => m_newlyMade.Count + m_changed.Count == 0;

    /// <summary>The user has changed something that the others have, too.</summary>
    internal bool HasChanged => m_former.Count + m_removed.Count > 0;

    /// <summary>Saves what was noted, when nobody edits anything any more.</summary>
    /// <param name="removed">Things that the user removed, by their views. A figure in which he has left nothing goes only as its editor closes.</param>
    internal void Save(Stage stage, Dictionary<int, Removal> removed)
    {
        m_removed = removed.Where(thing => m_changed.Contains(thing.Key)).ToDictionary();
        foreach (NetworkObject thing in stage.SceneObject.GetAllBelow<NetworkObject>().Where(thing => thing != stage && !thing.IsPartOfPerson))
        {
            NoteParent(thing);
            if (FormerState.Of(thing) is var former && (former.Places.Length > 0 || m_changed.Contains(thing.GetNetworkViewId())))
                m_former.Add(thing.GetNetworkViewId(), former);
        }
    }

    /// <summary>
    /// Brings the work back into the same scene, which has gone on. False when it was cleared, or others have since changed
    /// something that the user changed, too.
    /// </summary>
    /// <param name="scene">As it was left.</param>
    /// <param name="formerViews">Of those things when the scene was put back into a new room; null in the old one. Empty once it was cleared there.</param>
    internal bool BringBack(DataSave scene, Stage stage, HashSet<int>? formerViews)
    {
        HashSet<int> standing = [.. (scene.persistentData.childPersistentData ?? []).SelectMany(Below)];
        int[] heard = [.. standing.Except(m_newlyMade)];
        if (HasWorked && heard.Length > 0 && !Array.Exists(heard, IsThere))
            return false;
        // Later some of it can't be saved: what is just being made, and a group from which all has been taken.
        PersistentData[] present = HasChanged ? RecordsOn(stage) : [];
        HashSet<int> left = [.. m_changed.Where(view => standing.Contains(view) || !m_newlyMade.Contains(view))];
        foreach (PersistentData thing in scene.persistentData.childPersistentData ?? [])
            if (Below(thing).Any(IsMissing))
                Make(thing, PlaceOf(thing), parent: 0);
        if (HasChanged)
            left.ExceptWith(ChangeAgain(scene, stage, present, isSameStage: formerViews is null));
        return left.Count == 0;

        void Make(PersistentData thing, Pose place, int parent)
        {
            if (Below(thing).All(IsMissing)
                && ItemManager.Instance.Spawn(thing, scene.binaryDataRepository, place.Position, place.Rotation, parent) is not null)
            {
                left.ExceptWith(Below(thing));
                return;
            }
            // Views mean the same things only on the same stage.
            NetworkObject? whole = formerViews is not null ? null
                : IsMissing(thing.ViewId) ? MakeAround(thing, scene.binaryDataRepository, place, parent)
                : parent == 0 ? NetManager.Instance.FindNetviewById(thing.ViewId)?.Get<NetworkObject>() : null;
            if (whole is null)
            {
                left.UnionWith(Below(thing));
                return;
            }
            bool isNew = whole.GetNetworkViewId() != thing.ViewId;
            if (isNew)
                left.Remove(thing.ViewId);
            foreach (PersistentData part in (thing.childPersistentData ?? []).Where(part => Below(part).Any(IsMissing)))
                Make(part, isNew ? PlaceOf(part) : FindPlaceIn(whole, thing, part), whole.GetNetworkViewId());
        }

        bool IsThere(int viewId) => formerViews?.Contains(viewId) ?? NetManager.Instance.FindNetviewById(viewId) is not null;

        bool IsMissing(int viewId) => (formerViews is null ? m_newlyMade : m_made).Contains(viewId) && !IsThere(viewId);
    }

    /// <summary>
    /// Does once more to things that stand there what the user did to them, where nobody else has changed them since. The result has
    /// the views that they had for him.
    /// </summary>
    private List<int> ChangeAgain(DataSave scene, Stage stage, PersistentData[] present, bool isSameStage)
    {
        var done = new List<int>();
        HashSet<int> hung = isSameStage ? HangAgain(scene.persistentData, stage) : [];
        foreach (PersistentData thing in RecordsBelow(scene.persistentData))
        {
            if (!m_former.TryGetValue(thing.ViewId, out FormerState former) || (m_formerParents.ContainsKey(thing.ViewId) && !hung.Contains(thing.ViewId)))
                continue;
            PersistentData? untouched = Find(thing, isSameStage ? former with { Places = [] } : former), now = untouched ?? (isSameStage
                ? Array.Find(present, other => other.ViewId == thing.ViewId && ThingContent.IsChangedBeside(thing, other, former.Values))
                : null);
            if (now is null || NetManager.Instance.FindNetviewById(now.ViewId) is not { } view || !TryTake(view))
                continue;
            if (untouched is null)
                view.Get<PropertyClass>()?.LoadOnly(former.Values.Select(value => (value.Component, value.Key)), thing.data!, scene.binaryDataRepository);
            else if (!ThingContent.HasSameValues(thing, now))
                view.Get<Persistence>()?.Load(thing, scene.binaryDataRepository);
            // Of two who have moved it, the later one has it where he put it.
            if (former.Places.Length > 0 && view.Get<Interactible>() is { } there)
                if (!there.WasInUseAfter(former.Moved))
                    there.PutAsSaved(thing);
                else if (former.Scales.Contains(there.m_currentScale))
                    there.ScaleAsSaved(thing);
            done.Add(thing.ViewId);
        }
        foreach ((int viewId, Removal removed) in m_removed.Where(thing => isSameStage || !m_newlyMade.Contains(thing.Key)))
        {
            PersistentData? now = Find(removed.Thing, removed.Former);
            NetworkObject? there = NetManager.Instance.FindNetviewById(now?.ViewId ?? (isSameStage ? viewId : 0))?.Get<NetworkObject>();
            // A group that he broke is empty by now, whatever it weighed. What hangs only for others below a thing would go with it.
            bool goes = there?.Get<Interactible>() is { } thing && (there.IsEmpty || (now is not null && !thing.WasInUseAfter(removed.Time)
                && there.GetChildrenCount() <= (removed.Thing.childPersistentData?.Count ?? 0))) && thing.DespawnRequest();
            // What others have changed since stays, and is nobody's loss.
            if (there is not null && !goes)
                World.Current.Service<RemovedThings>().Forget(viewId);
            done.Add(viewId);
        }
        return done;

        PersistentData? Find(PersistentData left, FormerState former) => isSameStage
            ? Array.Find(present, now => now.ViewId == left.ViewId && ThingContent.IsUntouched(left, now, former))
            : Array.Find(present, now => ThingContent.IsOfKind(left, now)
                && ThingContent.IsUntouched(left, now, former with { Places = [.. former.Places, left.localPosition] }));
    }

    /// <summary>All things that stand on a stage, also those in which nobody sees anything.</summary>
    private static PersistentData[] RecordsOn(Stage stage)
    {
        var copy = new SceneCopy(stage, before: null);
        copy.Finish(isPrepared: true);
        return [.. copy.Things.Values.SelectMany(thing => RecordsBelow(thing.Record).Prepend(thing.Record))];
    }

    private static bool TryTake(NetView view) => view.Get<EditLock>() is not { IsTakenByAnother: true } && view.TryTakeOver();

    /// <summary>Goes on as if one had never been away: what others have taken away since is found missing by the next copy.</summary>
    internal void GoOn(SceneCopy left, LostThings lost)
    {
        World.Current.Service<Handiwork>().TakeUp(m_worked);
        lost.Remember(left.Things.Values.SelectMany(FindHeard));
    }

    /// <summary>Goes on where somebody else has put the scene back as he had it.</summary>
    internal void GoOnInNewRoom(SceneCopy left, LostThings lost) => lost.Await(left.Things.Values.Where(thing => thing.Views.Any(m_worked.Contains)));

    /// <summary>All of which the others lack something that is only here.</summary>
    internal static IEnumerable<NetworkObject> FindUnsent(Stage stage) => stage.SceneObject.GetAllBelow<NetworkObject>().Where(IsUnsent);

    private static bool IsUnsent(NetworkObject thing) =>
        thing is VoxelVolumeController { HasUnsharedFrames: true } or VoxelVolumeController { IsSharingFrames: true }
        || thing.Get<PropertyClass>() is { IsStillSending: true };

    internal static IEnumerable<int> Below(PersistentData thing) => RecordsBelow(thing).Select(part => part.ViewId).Prepend(thing.ViewId);

    internal static IEnumerable<PersistentData> RecordsBelow(PersistentData thing) =>
        (thing.childPersistentData ?? []).SelectMany(part => RecordsBelow(part).Prepend(part));
}
