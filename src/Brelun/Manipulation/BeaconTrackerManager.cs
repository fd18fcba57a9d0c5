/*
 * Singleton that takes calls about settings and modes, none of which changes anything.
 */
namespace Brelun.Manipulation;

[Pending]
public sealed class BeaconTrackerManager : Singleton<BeaconTrackerManager>
{
    public void OnGameSettingsChanged() { }
    public void SetToEditMode() { }
    public void SetToNull_Mode() { }
}
