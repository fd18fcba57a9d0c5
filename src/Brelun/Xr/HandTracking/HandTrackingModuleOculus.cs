namespace Brelun.Xr;

/// <summary>The standalone headset family brings its own joints.</summary>
public sealed class HandTrackingModuleOculus : HandTrackingModule
{
    internal static readonly Template s_template = Steady<HandTrackingModuleOculus, OculusQuestSkeletonTracker>();
}
