using Brelun.Physics;

namespace Brelun.Sharing;

/// <summary>The stage stands on an anchor that the device keeps fixed to the room, and follows it.</summary>
public sealed partial class Stage
{
    private const string k_stageSpatialId = "Brelun_local_stage";
    private const float k_secondsBetweenChecks = 5;
    private const float k_largestDrift = 0.01f;
    private const float k_largestTurn = 1;

    private readonly Cooldown m_syncSpatialAnchorCooldown = new();
    private SceneObject? m_currentSpatialAnchor;

    /// <summary>Takes the anchor of an earlier time, if the device still knows it. The stage moves with the next check.</summary>
    public bool TryAndLoadSpatialAnchor()
    {
        SpatialManager anchors = SpatialManager.Instance;
        if (!anchors.SpatialAnchorExists(k_stageSpatialId))
            return false;
        if (m_currentSpatialAnchor.OrNull() is { } held)
            anchors.DisposeOfSpatialAnchor(held);
        m_currentSpatialAnchor = anchors.GetSpatialAnchor(k_stageSpatialId);
        return true;
    }

    public bool HasSpatialAnchor(out Vector3 worldPosition)
    {
        worldPosition = m_currentSpatialAnchor.OrNull()?.Transform.Position ?? Vector3.Zero;
        return m_currentSpatialAnchor.IsAlive();
    }

    /// <summary>Moves the stage onto its anchor at once. It always stands upright.</summary>
    public void SyncToSpatialAnchor()
    {
        if (!m_currentSpatialAnchor.IsAlive())
            return;
        PhysicsManager.Instance.OrNull()?.OnBeforeStageRepositions();
        Pose place = PlaceAt(m_currentSpatialAnchor.Transform);
        Transform.SetPose(place.Position, place.Rotation);
        World.Find<HomeRoom>()?.CarryTable(Transform);
        PhysicsManager.Instance.OrNull()?.OnAfterStageRepositions();
        SpatialManager.Instance.SceneCenterChanged();
        m_centerMarker.StageHasMoved();
    }

    /// <summary>Puts the stage to another place in the room, for good.</summary>
    public void RecenterAt(Vector3 position, Quaternion rotation)
    {
        SpatialManager anchors = SpatialManager.Instance;
        if (m_currentSpatialAnchor.OrNull() is { } held)
            anchors.EraseSpatialAnchor(held);
        m_currentSpatialAnchor = anchors.CreateSpatialAnchor(k_stageSpatialId, position, YawOf(rotation));
        SyncToSpatialAnchor();
    }

    /// <summary>Puts the stage where its centre marker was moved to; the marker itself returns to the centre.</summary>
    public void MoveMarkerTo(Vector3 worldPosition, bool manualRotation, Quaternion theRotation)
    {
        RecenterAt(worldPosition, manualRotation ? theRotation : Transform.Rotation);
        m_centerMarker.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
    }

    private void FollowAnchor()
    {
        if (!m_currentSpatialAnchor.IsAlive() || m_syncSpatialAnchorCooldown.IsOnCooldown())
            return;
        m_syncSpatialAnchorCooldown.StartCooldown(k_secondsBetweenChecks);
        CompareWith(m_currentSpatialAnchor.Transform);
    }

    [Notice]
    private void OnRoomIsBack()
    {
        if (m_currentSpatialAnchor.IsAlive())
            CompareWith(m_currentSpatialAnchor.Transform);
    }

    private void CompareWith(Transform anchor)
    {
        Pose place = PlaceAt(anchor);
        if (Vector3.Distance(Transform.Position, place.Position) > k_largestDrift || Transform.Rotation.AngleTo(place.Rotation) > k_largestTurn)
            SyncToSpatialAnchor();
    }

    /// <summary>Where the stage stands for an anchor: one that was set outdoors may lie behind the walls.</summary>
    private Pose PlaceAt(Transform anchor)
    {
        Quaternion rotation = YawOf(anchor.Rotation);
        return new Pose(HomeRoom.HasWalls(World) ? HomeRoom.FindPlaceWithinWalls(anchor.Position, rotation) : anchor.Position, rotation);
    }

    private static Quaternion YawOf(Quaternion rotation) => Rotation.FromEuler(0, rotation.ToEuler().Y, 0);
}
