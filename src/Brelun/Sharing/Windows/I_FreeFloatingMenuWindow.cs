namespace Brelun.Sharing;

/// <summary>A window that floats in the room and belongs to the present menu.</summary>
public interface I_FreeFloatingMenuWindow
{
    /// <summary>Asks the window to close itself.</summary>
    void ManagerRequestsClose();

    void StageIsBeingCleared();
}
