namespace Brelun.VoxelEngine;

/// <summary>What is shown of a thing's content, and may move by itself. It stands still while it is scanned.</summary>
public interface I_ScannedModel
{
    bool IsPlayingAnimation();
    void StopAnimation();
    void PlayAnimation();
    void PrepareForScan();
    void ScanComplete();
}
