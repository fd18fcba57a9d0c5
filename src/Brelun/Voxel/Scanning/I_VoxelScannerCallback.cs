namespace Brelun.VoxelEngine;

public interface I_VoxelScannerCallback
{
    void ScanComplete();

    /// <param name="progress">0 to 1.</param>
    void ProgressUpdate(float progress);
}
