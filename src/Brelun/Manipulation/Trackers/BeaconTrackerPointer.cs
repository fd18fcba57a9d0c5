namespace Brelun.Manipulation;

/// <summary>Keeps the hand's cursor on and takes nothing.</summary>
public sealed class BeaconTrackerPointer : BeaconTrackerBase;
