namespace Brelun.Manipulation;

[Pending]
public abstract class BeaconTrackerBase : Component
{
    public void AddInterfaceListener(I_BeaconTrackerListener listener) { }
}
