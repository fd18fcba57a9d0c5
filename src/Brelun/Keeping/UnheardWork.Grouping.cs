namespace Brelun.Keeping;

/// <summary>What the user put into groups and took out of them when the others may have heard nothing any more.</summary>
internal sealed partial class UnheardWork
{
    /// <summary>Views below which the others may still have what the user has hung elsewhere, by its own view. 0 is the stage.</summary>
    private readonly Dictionary<int, int[]> m_formerParents = [];

    /// <summary>Things that were made anew around parts which the others have, by the views that they had for the user.</summary>
    private readonly Dictionary<int, NetworkObject> m_madeAround = [];

    private void NoteParent(NetworkObject thing)
    {
        int[] told = [.. thing.ToldParentIds.Where(parent => parent != ViewOfParent(thing))];
        if (told.Length > 0)
            m_formerParents.Add(thing.GetNetworkViewId(), told);
    }

    private static int ViewOfParent(NetworkObject thing) => thing.GetParent() is { } parent and not Stage ? parent.GetNetworkViewId() : 0;

    /// <summary>The thing, or what the others know of it: its group may be new.</summary>
    private IEnumerable<SceneCopy.Thing> FindHeard(SceneCopy.Thing thing) => !m_newlyMade.Contains(thing.Record.ViewId) ? [thing]
        : (thing.Record.childPersistentData ?? []).SelectMany(part => FindHeard(thing with { Record = part }));

    /// <summary>Makes a thing without its parts: others have some of these. Null when it can't be made.</summary>
    private NetworkObject? MakeAround(PersistentData thing, BinarySaveDataRepository bytes, Pose place, int parent)
    {
        var alone = new PersistentData { data = thing.data, spawnData = thing.spawnData };
        var made = ItemManager.Instance.Spawn(alone, bytes, place.Position, place.Rotation, parent)?.Get<NetworkObject>();
        if (made is not null)
            m_madeAround[thing.ViewId] = made;
        return made;
    }

    private static Pose PlaceOf(PersistentData thing) => new(thing.localPosition, thing.localRotation);

    /// <summary>Where a part of a thing on the stage belongs, so that the user finds it in the room where he put it: others have the thing elsewhere.</summary>
    private static Pose FindPlaceIn(NetworkObject there, PersistentData whole, PersistentData part) => new(
        there.Transform.ToLocalPoint(GameUtils.StageToWorldPoint(whole.localPosition + whole.localRotation.Rotate(part.localPosition))),
        there.Transform.Rotation.Inverse() * GameUtils.StageToWorldRotation(whole.localRotation * part.localRotation));

    /// <summary>
    /// Hangs things once more where the user had hung them, unless others have put them elsewhere since. The result has the views of those
    /// that hang there.
    /// </summary>
    private HashSet<int> HangAgain(PersistentData scene, Stage stage)
    {
        var hung = new HashSet<int>();
        HangParts(scene, stage);
        return hung;

        void HangParts(PersistentData whole, NetworkObject parent)
        {
            foreach (PersistentData part in whole.childPersistentData ?? [])
            {
                if ((m_madeAround.GetValueOrDefault(part.ViewId) ?? NetManager.Instance.FindNetviewById(part.ViewId)?.Get<NetworkObject>()) is not { } thing)
                    continue;
                if (m_formerParents.TryGetValue(part.ViewId, out int[]? former) && thing.GetParent() != parent && former.Contains(ViewOfParent(thing))
                    && TryTake(thing.Get<NetView>()!))
                    parent.AdoptChild(thing, part.localPosition, part.localRotation, Vector3.Zero);
                if (thing.GetParent() == parent)
                    hung.Add(part.ViewId);
                HangParts(part, thing);
            }
        }
    }
}
