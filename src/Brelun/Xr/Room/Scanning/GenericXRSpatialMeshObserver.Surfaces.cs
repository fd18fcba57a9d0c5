/*
 * Fetches surfaces from the device one at a time. Request readies a surface and has the device
 * fill its mesh; Take receives the answer and puts the surface in m_meshes in place of the older
 * one with that id. Surfaces no longer needed go through Reclaim, which keeps one for the next
 * request. Request doesn't look whether a mesh is still on its way, so its caller must.
 */
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>The surfaces that were found. One mesh is on its way at a time.</summary>
public sealed partial class GenericXRSpatialMeshObserver
{
    private readonly Dictionary<UInt128, RoomSurface> m_meshes = [];
    private RoomSurface? m_outstandingMesh;

    /// <summary>A surface that is kept for the next mesh.</summary>
    private RoomSurface? m_spareMesh;

    /// <summary>The object below which all surfaces are put.</summary>
    public SceneObject? ObservedObjectParent { get; set; }

    private void Request(I_MeshSubsystem device, UInt128 id)
    {
        // OrNull, as the spare may have been destroyed while the field still refers to it.
        RoomSurface surface = m_spareMesh.OrNull() ?? World.CreateObject("SpatialMesh").Add<RoomSurface>();
        m_spareMesh = null;
        surface.SceneObject.Layer = MeshPhysicsLayer;
        surface.Await(id);
        // Set before Generate, so that Take finds it however soon it is called.
        m_outstandingMesh = surface;
        device.Generate(id, surface.Mesh, Take);
    }

    private void Take(MeshGeneration result)
    {
        if (!this.IsAlive())
            return;
        if (!m_outstandingMesh.IsAlive())
        {
            Log.Warning($"MeshGenerationAction called for mesh id {result.Id} while no request was outstanding.");
            return;
        }
        RoomSurface surface = m_outstandingMesh;
        m_outstandingMesh = null;
        // Whoever looks away now asks again later.
        if (!IsRunning || !result.IsSuccess)
        {
            Reclaim(surface);
            return;
        }
        // Only after success, so a failed update leaves the older surface in place.
        Remove(result.Id);
        surface.Show(PresentMaterial, DisplayOption != SpatialAwarenessMeshDisplayOptions.None);
        if (RecalculateNormals)
            surface.Mesh.RecalculateNormals();
        if (surface.IsShown)
            surface.PhysicsMaterial = PhysicsMaterial;
        m_meshes[result.Id] = surface;
        surface.SceneObject.SetParent(ObservedObjectParent.OrNull());
    }

    private void Remove(UInt128 id)
    {
        if (m_meshes.Remove(id, out RoomSurface? surface) && surface.IsAlive())
            Reclaim(surface);
    }

    private void Reclaim(RoomSurface surface)
    {
        // One spare is enough for one request at a time; a second is destroyed.
        if (m_spareMesh.IsAlive())
        {
            surface.SceneObject.Destroy();
            return;
        }
        surface.Rest();
        m_spareMesh = surface;
    }
}
