using Brelun.VoxelEngine;

namespace Brelun.Keeping;

/// <summary>What the local user did in an online room when the others may have heard nothing any more.</summary>
internal sealed class UnheardWork
{
    private readonly HashSet<int> m_made, m_newlyMade, m_changed, m_worked;
    private readonly NetworkObject[] m_unsent;
    private readonly Dictionary<int, DataSave> m_unsentSaves = [];

    /// <summary>Notes what the user did while the scene still stands and is edited.</summary>
    internal UnheardWork(Stage stage)
    {
        double since = World.Current.Room.HeardUntil;
        var works = World.Current.Service<Handiwork>();
        (m_made, m_newlyMade, m_changed) = (works.MadeSince(0), works.MadeSince(since), works.ChangedSince(since));
        m_worked = [.. m_made, .. works.ChangedSince(0)];
        m_unsent = [.. FindUnsent(stage)];
        // What the others never saw anything of they take for empty, and away.
        m_newlyMade.UnionWith(m_unsent.Select(thing => thing.GetNetworkViewId()).Where(m_made.Contains));
    }

    /// <summary>The user has done something since the scene came, heard or not.</summary>
    internal bool HasWorked => m_worked.Count > 0;

    internal bool IsEmpty => m_newlyMade.Count + m_changed.Count + m_unsent.Length == 0;

    /// <summary>Saves what was noted, when nobody edits anything any more.</summary>
    internal void Save()
    {
        foreach (NetworkObject thing in m_unsent)
            if (thing.IsAlive() && PersistenceManager.Instance.BuildWithoutWaiting(thing.SceneObject, out DataSave save))
                m_unsentSaves.Add(thing.GetNetworkViewId(), save);
    }

    /// <summary>
    /// Brings the work back into the same scene, which has gone on. False when it was cleared, or some of it can't be
    /// told from what the others have done since.
    /// </summary>
    /// <param name="scene">As it was left.</param>
    /// <param name="formerViews">Of those things when the scene was put back into a new room; null in the old one. Empty once it was cleared there.</param>
    internal bool BringBack(DataSave scene, HashSet<int>? formerViews)
    {
        HashSet<int> standing = [.. (scene.persistentData.childPersistentData ?? []).SelectMany(Below)];
        int[] heard = [.. standing.Except(m_newlyMade)];
        if (HasWorked && heard.Length > 0 && !Array.Exists(heard, IsThere))
            return false;
        HashSet<int> left = [.. m_changed.Where(view => standing.Contains(view) || !m_newlyMade.Contains(view))];
        foreach (PersistentData thing in scene.persistentData.childPersistentData ?? [])
            if (Below(thing).All(IsMissing) && Make(thing))
                left.ExceptWith(Below(thing));
            else if (Below(thing).Any(IsMissing))
                left.UnionWith(Below(thing));
            else if (m_newlyMade.Contains(thing.ViewId) && left.Contains(thing.ViewId) && GiveBack(thing.ViewId, thing, scene.binaryDataRepository))
                left.Remove(thing.ViewId);
        foreach ((int viewId, DataSave save) in m_unsentSaves)
            if (GiveBack(viewId, save.persistentData, save.binaryDataRepository))
                left.Remove(viewId);
            else if (!IsMissing(viewId))
                left.Add(viewId);
        return left.Count == 0;

        bool Make(PersistentData thing) =>
            ItemManager.Instance.Spawn(thing, scene.binaryDataRepository, thing.localPosition, thing.localRotation, parentNetViewId: 0) is not null;

        bool IsThere(int viewId) => formerViews?.Contains(viewId) ?? NetManager.Instance.FindNetviewById(viewId) is not null;

        bool IsMissing(int viewId) => (formerViews is null ? m_newlyMade : m_made).Contains(viewId) && !IsThere(viewId);

        // Views mean the same things only on the same stage.
        bool GiveBack(int viewId, PersistentData save, BinarySaveDataRepository bytes)
        {
            if (formerViews is not null || NetManager.Instance.FindNetviewById(viewId) is not { } view
                || view.Get<EditLock>() is { IsTakenByAnother: true } || !view.TryTakeOver())
                return false;
            view.Get<Persistence>()?.Load(save, bytes);
            return true;
        }
    }

    /// <summary>Goes on as if one had never been away: what others have taken away since is found missing by the next copy.</summary>
    internal void GoOn(SceneCopy left, LostThings lost)
    {
        World.Current.Service<Handiwork>().TakeUp(m_worked);
        lost.Remember(left.Things.Where(thing => !thing.Value.Views.All(m_newlyMade.Contains)));
    }

    /// <summary>Goes on where somebody else has put the scene back as he had it.</summary>
    internal void GoOnInNewRoom(SceneCopy left, LostThings lost) => lost.Await(left.Things.Values.Where(thing => thing.Views.Any(m_worked.Contains)));

    /// <summary>All of which the others lack something that is only here.</summary>
    internal static IEnumerable<NetworkObject> FindUnsent(Stage stage) => stage.SceneObject.GetAllBelow<NetworkObject>().Where(IsUnsent);

    private static bool IsUnsent(NetworkObject thing) =>
        thing is VoxelVolumeController { HasUnsharedFrames: true } or VoxelVolumeController { IsSharingFrames: true }
        || thing.Get<PropertyClass>() is { IsStillSending: true };

    internal static IEnumerable<int> Below(PersistentData thing) =>
        (thing.childPersistentData ?? []).SelectMany(Below).Prepend(thing.ViewId);
}
