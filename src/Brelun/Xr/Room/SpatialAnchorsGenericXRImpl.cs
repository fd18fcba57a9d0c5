/*
 * Ties named scene objects to anchors of the device through m_trackIdToInfoMap, whose keys are the
 * device's ids. CreateSpatialAnchor fills the map, and OnFrame moves the objects when the device
 * reports a better pose. Disposing drops only the object, so that GetSpatialAnchor can make it
 * again at the last known pose; erasing removes the entry and the device's anchor as well.
 * Subclasses can keep anchors between runs by overriding the persistence hooks, which by default
 * store nothing.
 */
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>Anchors of the device's own anchor service. They last as long as the program runs.</summary>
public class SpatialAnchorsGenericXRImpl : Component, I_SpatialAnchorsImplementation
{
    private const float k_secondsBetweenQueries = 1;

    private readonly Dictionary<UInt128, AnchorInfo> m_trackIdToInfoMap = [];
    private readonly List<AnchorChange> m_changes = [];
    private readonly Cooldown m_updateQueryCooldown = new();

    private sealed class AnchorInfo(string anchorName, Pose currentPose)
    {
        internal string AnchorName { get; } = anchorName;

        /// <summary>The object handed out for it, if any.</summary>
        internal SceneObject? TheAnchor { get; set; }

        /// <summary>Where the anchor is, as the device last knew it.</summary>
        internal Pose CurrentPose { get; set; } = currentPose;
    }

    protected override void OnFrame()
    {
        if (m_updateQueryCooldown.IsOnCooldown())
            return;
        // The device is asked at most once a second, so a corrected pose can reach the object up
        // to about a second late.
        m_updateQueryCooldown.StartCooldown(k_secondsBetweenQueries);
        m_changes.Clear();
        World.Xr.Anchors?.TakeChanges(m_changes);
        foreach (AnchorChange change in m_changes)
        {
            // An anchor that is not being tracked keeps its last good pose, and ids that are not
            // in the map are passed over.
            if (change.Tracking != AnchorTracking.Tracking || !m_trackIdToInfoMap.TryGetValue(change.Id, out AnchorInfo? info))
                continue;
            // Kept even if no object is handed out, so that one made later starts at the right
            // place.
            info.CurrentPose = change.Pose;
            info.TheAnchor.OrNull()?.Transform.SetPose(change.Pose.Position, change.Pose.Rotation);
        }
    }

    public virtual bool SpatialAnchorExists(string? anchorName)
    {
        // An anchor missing from the map gets a chance to be loaded by the hook. GetSpatialAnchor
        // looks only in the map, so a stored anchor has to be asked for here first.
        if (anchorName is not null)
            return Find(anchorName) is not null || TryLoadPersistedAnchor(anchorName);
        Log.Error("null spatial anchor name");
        return false;
    }

    public virtual SceneObject? GetSpatialAnchor(string anchorName)
    {
        if (Find(anchorName) is not { } info)
            return null;
        // The object is missing after DisposeOfSpatialAnchor or when something else destroyed it;
        // the entry still knows the pose.
        if (!info.TheAnchor.IsAlive())
            info.TheAnchor = MakeObject(anchorName, info.CurrentPose);
        return info.TheAnchor;
    }

    public virtual void DisposeOfSpatialAnchor(SceneObject? spatialAnchor)
    {
        if (!spatialAnchor.IsAlive())
        {
            Log.Error("null spatial anchor");
            return;
        }
        // An object without an entry, such as one whose anchor the device refused, is simply
        // destroyed.
        if (IdOf(spatialAnchor) is { } id)
            m_trackIdToInfoMap[id].TheAnchor = null;
        spatialAnchor.Destroy();
    }

    public virtual void EraseSpatialAnchor(SceneObject? spatialAnchor)
    {
        if (!spatialAnchor.IsAlive())
        {
            Log.Error("null spatial anchor");
            return;
        }
        // The entry is taken out first and handed over in info, because its name is still needed
        // to undo the storing.
        if (IdOf(spatialAnchor) is { } id && m_trackIdToInfoMap.Remove(id, out AnchorInfo? info))
        {
            UnpersistAnchor(info.AnchorName);
            // Also true when there is no anchor service, since the call then gives null.
            if (World.Xr.Anchors?.TryRemove(id) != true)
                Log.Error($"could not remove anchor {id:X}");
        }
        spatialAnchor.Destroy();
    }

    public virtual SceneObject CreateSpatialAnchor(string anchorName, Vector3 worldPos, Quaternion worldRotation)
    {
        var pose = new Pose(worldPos, worldRotation);
        // Made before the device is asked and returned even if it refuses. The caller then has an
        // object at the wanted pose, but it has no entry, so it is neither corrected nor found by
        // name.
        SceneObject anchor = MakeObject(anchorName, pose);
        if (World.Xr.Anchors is { } anchors && anchors.TryAdd(pose, out UInt128 id))
        {
            PersistAnchor(anchorName, id);
            m_trackIdToInfoMap[id] = new AnchorInfo(anchorName, pose) { TheAnchor = anchor };
        }
        else
        {
            Log.Error("couldn't create spatial anchor");
        }
        return anchor;
    }

    // For devices that keep anchors from one run to the next.
    protected virtual bool PersistAnchor(string anchorName, UInt128 trackId) => false;
    protected virtual void UnpersistAnchor(string anchorName) { }
    protected virtual bool TryLoadPersistedAnchor(string anchorName) => false;

    private SceneObject MakeObject(string name, Pose pose)
    {
        SceneObject anchor = World.CreateObject(name);
        anchor.Transform.SetPose(pose.Position, pose.Rotation);
        return anchor;
    }

    private AnchorInfo? Find(string anchorName) => m_trackIdToInfoMap.Values.FirstOrDefault(info => info.AnchorName == anchorName);

    private UInt128? IdOf(SceneObject anchor)
    {
        foreach ((UInt128 id, AnchorInfo info) in m_trackIdToInfoMap)
            if (info.TheAnchor == anchor)
                return id;
        return null;
    }
}

/// <summary>
/// Takes over the hooks that store nothing, so its anchors end with the run too.
/// </summary>
[Agreed]
public sealed class SpatialAnchorsWindowsMRImpl : SpatialAnchorsGenericXRImpl;
