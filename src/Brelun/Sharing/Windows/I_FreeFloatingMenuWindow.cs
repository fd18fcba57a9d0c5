namespace Brelun.Sharing;

/// <summary>A window that floats in the room and belongs to the present menu.</summary>
public interface I_FreeFloatingMenuWindow
{
    /// <summary>Called when the window has to close itself.</summary>
    void ManagerRequestsClose();

    void StageIsBeingCleared();
}
