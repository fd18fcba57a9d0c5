using System.Runtime.CompilerServices;

namespace Brelun.Tests.Sharing;

public sealed class LeavingPlayerTests : RoomTest
{
    [Fact]
    public void Who_has_left_stays_in_nobodys_memory()
    {
        World host = StartOnline(), guest = StartOnline();
        WeakReference[] visits = [.. Enumerable.Range(0, 4).Select(_ => Visit(host, guest))];
        GC.Collect();
        // The last of them may still be listed somewhere.
        Assert.InRange(visits.Count(player => player.IsAlive), 0, 1);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private WeakReference Visit(World host, World guest)
    {
        Run(3);
        var seen = new WeakReference(In(host, () => PlayerManager.Instance.Players.Single(player => player != PlayerManager.Instance.GetLocalPlayer())));
        GoHome(guest);
        Run(3);
        EnterDen(guest);
        Run(3);
        return seen;
    }
}
