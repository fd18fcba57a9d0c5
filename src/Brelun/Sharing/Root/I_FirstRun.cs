namespace Brelun.Sharing;

/// <summary>Leads from the ready local player to the main menu and the first scene.</summary>
public interface I_FirstRun
{
    /// <summary>The first window is still to come, or open.</summary>
    bool IsStartingUp { get; }

    void StageIsReady();
    void StartupWindowDone();
}
