namespace Brelun.Xr;

/// <summary>Holds back the end of a gesture.</summary>
public interface I_PendingGestureState
{
    /// <summary>The end may be told now.</summary>
    bool GetPendingGestureStateReadyToExecute();
}
