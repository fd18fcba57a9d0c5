/*
 * Polls the device's mesh subsystem and turns its answers into work: LookAround queues the ids of
 * changed meshes, and OnFrame hands them to Request one at a time, waiting as long as
 * m_outstandingMesh is alive. The device is asked again only when the queue has run dry and
 * UpdateInterval has passed. Resume and Suspend switch this loop and the subsystem together, and
 * ClearObservations goes through both.
 */
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>Asks the device every few seconds what it found of the room around the user, and fetches one mesh after the other.</summary>
public sealed partial class GenericXRSpatialMeshObserver : Component
{
    private readonly Queue<UInt128> m_meshWorkQueue = [];
    private readonly List<MeshInfo> m_meshInfos = [];
    /// <summary>
    /// Clock time of the last look. 0 means none since Resume, so OnFrame looks without waiting out
    /// the interval.
    /// </summary>
    private double m_lastUpdated;

    private I_MeshSubsystem? Device => World.Xr.Meshes.OrNull();

    public bool IsRunning { get; private set; }
    public float UpdateInterval { get; set; } = 2;

    /// <summary>The observed volume stays where it is; else it follows the head.</summary>
    public bool IsStationaryObserver { get; set; }

    /// <summary>
    /// Overwritten with the head's position at each look unless IsStationaryObserver is set.
    /// </summary>
    public Vector3 ObserverOrigin { get; set; }
    public Quaternion ObserverRotation { get; set; } = Quaternion.Identity;

    /// <summary>Half the size of the observed box.</summary>
    public Vector3 ObservationExtents { get; set; } = new(3);

    public VolumeType ObserverVolumeType { get; set; } = VolumeType.AxisAlignedCube;

    public void Resume()
    {
        // Comes before the check of IsRunning, so a second Resume still starts a subsystem that
        // has stopped meanwhile.
        if (Device is not { } device)
            Log.Warning("No active XR mesh subsystem is available: the XR loader must be configured to support meshing");
        else if (!device.IsRunning)
            device.Start();
        if (IsRunning)
        {
            Log.Warning("The room is already being observed");
            return;
        }
        m_lastUpdated = 0;
        IsRunning = true;
    }

    public void Suspend()
    {
        if (!IsRunning)
        {
            Log.Warning("The room is not being observed");
            return;
        }
        if (Device is { IsRunning: true } device)
            device.Stop();
        IsRunning = false;
        // Dropped ids that are not yet in m_meshes are queued again by a later look, even if the
        // device then calls them unchanged.
        m_meshWorkQueue.Clear();
    }

    /// <summary>Forgets the whole room. If it is being observed it is found again.</summary>
    public void ClearObservations()
    {
        bool wasRunning = IsRunning;
        if (wasRunning)
            Suspend();
        // The keys are copied, so the loop does not depend on m_meshes staying as it is during
        // Remove.
        foreach (UInt128 id in m_meshes.Keys.ToArray())
            Remove(id);
        if (wasRunning)
            Resume();
    }

    protected override void OnFrame()
    {
        if (!IsRunning || m_outstandingMesh.IsAlive() || Device is not { } device)
            return;
        // The queue goes before the clock. With an interval of 2 and a look at 10, a queue emptied
        // at 11 means the next look at 12; one emptied at 13 means a look in the next free frame.
        if (m_meshWorkQueue.TryDequeue(out UInt128 id))
            Request(device, id);
        else if (m_lastUpdated == 0 || World.Clock.Time - m_lastUpdated >= UpdateInterval)
            LookAround(device);
    }

    protected override void OnDestroyed()
    {
        if (IsRunning)
            Suspend();
        m_outstandingMesh.OrNull()?.SceneObject.Destroy();
        m_spareMesh.OrNull()?.SceneObject.Destroy();
    }

    private void LookAround(I_MeshSubsystem device)
    {
        Pose head = GameCamera.Head;
        if (ObserverVolumeType == VolumeType.UserAlignedCube)
            ObserverRotation = head.Rotation;
        if (!IsStationaryObserver)
            ObserverOrigin = head.Position;
        if (ObserverVolumeType == VolumeType.AxisAlignedCube)
            device.SetBoundingVolume(new Pose(ObserverOrigin, Quaternion.Identity), ObservationExtents);
        else
            Log.Error($"Unsupported ObserverVolumeType value {ObserverVolumeType}");
        // Set before the device answers, so that a failed query also waits a whole interval
        // instead of being repeated in each frame.
        m_lastUpdated = World.Clock.Time;
        m_meshInfos.Clear();
        if (!device.TryGetMeshInfos(m_meshInfos))
            return;
        foreach (MeshInfo info in m_meshInfos)
            if (info.Change == MeshChange.Removed)
                Remove(info.Id);
            // What was found while nobody took it is not reported as new again.
            else if (info.Change != MeshChange.Unchanged || !m_meshes.ContainsKey(info.Id))
                m_meshWorkQueue.Enqueue(info.Id);
    }

    public enum VolumeType { None, AxisAlignedCube, UserAlignedCube, Sphere }
}
