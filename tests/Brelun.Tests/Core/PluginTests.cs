using Brelun.Core;
using Brelun.Manipulation;
using Brelun.Xr;

namespace Brelun.Tests.Core;

public sealed class PluginTests : RoomTest
{
    [Fact]
    public void Whoever_cannot_get_a_toy_gives_up_after_three_requests()
    {
        World a = StartOnline(), b = StartOnline();
        Probe toy = Spawn(a);
        Run(0.2f);
        SceneObject copy = SeenBy(b, toy)!.SceneObject;
        copy.Get<NetView>()!.AllowsTakeover = false;
        Beacon beacon = In(b, () =>
        {
            copy.Add<InputSocket>();
            return copy.Add<Beacon>(beacon => beacon.m_owner = copy);
        });
        Log.Expect("ownership transfer is not takeover2");
        Log.Expect("Couldn't connect to socket after retrying.");

        In(b, () => PlayerManager.Instance.GetLocalPlayer()!.ConnectToBeacon(beacon, BPNode.RightHand));
        Run(2);
        Assert.Equal(3, Log.Count("is not takeover2"));
        Assert.False(Log.Has("after retrying"));
        Run(0.5f);
        Assert.Equal(3, Log.Count("is not takeover2"));
        Assert.False(toy.SceneObject.Get<NetView>()!.Owner!.Number == 2);
    }
}
