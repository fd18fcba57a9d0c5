namespace Platform.Xr;

/// <summary>Points that the device keeps fixed to the room, however its idea of the room shifts.</summary>
public interface I_AnchorSubsystem
{
    bool TryAdd(Pose pose, out UInt128 id);
    bool TryRemove(UInt128 id);

    /// <summary>Adds the points that changed since the last call.</summary>
    void TakeChanges(List<AnchorChange> into);
}

public readonly record struct AnchorChange(UInt128 Id, Pose Pose, AnchorTracking Tracking);

public enum AnchorTracking { None = 0, Limited = 1, Tracking = 2 }
