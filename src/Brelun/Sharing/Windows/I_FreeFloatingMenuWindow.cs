namespace Brelun.Sharing;

/// <summary>A window that floats in the room and belongs to the present menu.</summary>
public interface I_FreeFloatingMenuWindow
{
    /// <summary>It closes itself.</summary>
    void ManagerRequestsClose();

    void StageIsBeingCleared();
}
