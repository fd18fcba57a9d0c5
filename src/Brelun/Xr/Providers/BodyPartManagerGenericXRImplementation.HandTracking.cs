namespace Brelun.Xr;

public partial class BodyPartManagerGenericXRImplementation
{
    public bool SupportsHandTracking() => false;
    public bool HandTrackingCanBeToggled() => false;

    public virtual void SetHandTrackingEnabled(bool isEnabled) =>
        Log.Error("why tell me to toggle hand tracking when we don't support it?");
}
