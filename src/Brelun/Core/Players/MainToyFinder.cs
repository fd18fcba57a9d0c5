/*
 * Takes a beacon, or null, and keeps nothing of it.
 */
namespace Brelun.Core;

[Pending]
public sealed class MainToyFinder : Singleton<MainToyFinder>
{
    public void TrackBeacon(Beacon? beacon) { }
}
