/*
 * Holds the source side of a scan: the object being scanned, its measured box and counts, and the
 * grid that frames it. SetScanSourceObject takes the object on connecting, MeasureAgain measures
 * it anew whenever its scale changes, and ClearScanSourceObject lets go of it on leaving. The edit
 * panel and the grid must exist before an object is set, because both are configured there.
 */
using Brelun.Physics;
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>The thing that is scanned. Meanwhile it stands still.</summary>
public sealed partial class ModelScanningService
{
    private readonly Stillness m_stillness = new();
    private SceneObject? m_objectBeingScanned;
    private Interactible? m_scannedInteractible;
    private ScannedThing m_source;
    private bool m_objectIs2D;

    public Vector3 GetEditObjectPosition() => m_objectBeingScanned.OrNull()?.Transform is { } place
        ? place.Position + place.Rotation.Rotate(m_source.Box.Center)
        : Vector3.Zero;

    public Vector3 GetTargetModelDimensions(out float maxDimension)
    {
        maxDimension = m_source.Box.Size.LargestComponent();
        return m_source.Box.Size;
    }

    [Agreed]
    public (int Triangles, long Memory) GetSourceObjectStats() => (m_source.Triangles, m_source.Memory);

    /// <summary>Puts the grid round the thing.</summary>
    public void OnGridParametersChanged(float voxelSize, int sizeX, int sizeY, int sizeZ)
    {
        Vector3 size = new Vector3(sizeX, sizeY, sizeZ) * voxelSize;
        // The offset moves the box's centre to the grid's middle. Voxels of 0.01 in a 10 x 20 x 10
        // grid give a size of (0.1, 0.2, 0.1); a box centred at (0, 0.1, 0) then yields (0.05, 0,
        // 0.05).
        m_grid.SetPrintParameters(voxelSize, sizeX, sizeY, sizeZ, size / 2 - m_source.Box.Center, 1);
    }

    private void SetScanSourceObject(SceneObject source, Interactible interactible)
    {
        (m_objectBeingScanned, m_scannedInteractible) = (source, interactible);
        interactible.AddOnScaleChangedListener(MeasureAgain);
        source.Get<NetworkObject>()?.PrepareToBeScanned();
        // Measured before the steps below, since flatness, wall direction and the default meshing
        // mode all follow from the box.
        m_source = ScannedThing.Measure(source);
        m_objectIs2D = GameUtils.CountSpatialDimensions(m_source.Box.Size) < 3;
        m_editPanel.ConfigureForSourceObject(m_objectIs2D);
        m_grid.SetWallsInverted(m_objectIs2D);
        m_defaultMeshingMode = m_objectIs2D ? MeshingMode.Marching : MeshingMode.Greedy;
        // A source without a NetworkObject counts as licence 0 and so raises no licence warning.
        int licence = source.Get<NetworkObject>()?.GetLicenseMask() ?? 0;
        m_editPanel.DisplayWarnings((licence & (int)NetworkObject.Model_License.NO_DERIVS) != 0, source.GetAllBelow<SkinnedMeshRenderer>().Count > 0);
        m_grid.SceneObject.SetActive(true);
    }

    private void ClearScanSourceObject()
    {
        // Counterpart of PrepareToBeScanned; skipped when the source has been destroyed meanwhile.
        m_objectBeingScanned.OrNull()?.Get<NetworkObject>()?.ScanComplete();
        m_scannedInteractible.OrNull()?.RemoveOnScaleChangedListener(MeasureAgain);
        m_grid.OrNull()?.SceneObject.SetActive(false);
        (m_objectBeingScanned, m_scannedInteractible) = (null, null);
    }

    private void MeasureAgain()
    {
        if (m_objectBeingScanned.OrNull() is not { } source)
            return;
        m_source = ScannedThing.Measure(source);
        m_editPanel.OnScannedObjectScaleChanged();
    }
}
