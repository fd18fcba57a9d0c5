using Brelun.Manipulation;
using Platform.Physics;

namespace Brelun.Tests.Manipulation;

public sealed class BeaconLockTests : WorldTest
{
    /// <summary>Each step is "+key" or "-key" ("+" and "-" without one), and whether it is granted.</summary>
    [Theory]
    [InlineData("+toy yes +group no +toy yes -group no - no -toy yes", false)]
    [InlineData("+ yes + yes +toy yes - no", true)]
    [InlineData("+ yes -toy yes", false)]
    [InlineData("+toy yes -toy yes +group yes", true)]
    public void A_key_holds_against_all_others(string steps, bool isLockedInTheEnd)
    {
        SceneObject thing = World.CreateObject("Thing");
        thing.Add<BoxCollider>();
        var beacon = Beacon.GetOrCreateBeacon(thing, "Interactible");
        string[] words = steps.Split(' ');
        for (int i = 0; i < words.Length; i += 2)
        {
            string? key = words[i].Length > 1 ? words[i][1..] : null;
            bool isGranted = words[i][0] == '+' ? beacon.Lock(1, key) : beacon.Unlock(key);
            Assert.True(isGranted == (words[i + 1] == "yes"), $"{words[i]} in {steps}");
        }
        Assert.Equal(isLockedInTheEnd, beacon.IsLocked());
        Assert.Equal(isLockedInTheEnd ? Layers.DisabledBeacon : Layers.Interactible, beacon.SceneObject.Layer);
    }

    [Fact]
    public void Its_box_goes_round_place_and_colliders_however_the_thing_is_turned_and_scaled()
    {
        SceneObject parent = World.CreateObject("Parent");
        parent.Transform.LocalScale = new Vector3(2);
        SceneObject thing = World.CreateObject("Thing", parent);
        thing.Transform.LocalEuler = new Vector3(30, 40, 50);
        thing.Add<BoxCollider>(box => (box.Size, box.Center) = (new Vector3(0.1f), new Vector3(0.2f, 0, 0)));
        var beacon = Beacon.GetOrCreateBeacon(thing, "Interactible");
        Assert.Equal(-0.05f, beacon.GetBounds().Min.Y, 1e-4f);
        Assert.Equal(0, beacon.GetBounds().Min.X, 1e-4f);
        Assert.Equal(0.25f, beacon.GetBounds().Max.X, 1e-4f);
        Assert.Same(beacon, Beacon.GetOrCreateBeacon(thing, "Interactible"));
    }
}
