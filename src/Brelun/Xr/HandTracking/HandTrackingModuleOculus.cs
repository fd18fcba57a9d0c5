namespace Brelun.Xr;

/// <summary>The standalone headset family brings its own joints.</summary>
public sealed class HandTrackingModuleOculus : HandTrackingModule
{
    internal static readonly Template s_template = new("Hand tracking", scope => AddTo<HandTrackingModuleOculus, OculusQuestSkeletonTracker>(scope, _ => { }));
}
