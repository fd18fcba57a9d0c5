namespace Brelun.Xr;

/// <summary>The joints of the standalone headset family: here those of the simulated hands.</summary>
public sealed class OculusQuestSkeletonTracker : GenericXRSkeletonTracker;
