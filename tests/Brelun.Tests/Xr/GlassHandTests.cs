using Brelun.Xr;
using Platform.Graphics;

namespace Brelun.Tests.Xr;

public sealed class GlassHandTests : RoomTest
{
    /// <summary>The horse stands a metre before the eyes.</summary>
    [Theory]
    [InlineData("covers it", "0 1.3 0.5", 0.45f)]
    [InlineData("covers nothing", "0.6 1.3 0.5", 1)]
    [InlineData("touches it", "0 1.02 0.93", 1)]
    public void A_hand_before_a_thing_is_glass_until_it_touches_it(string what, string place, float alpha)
    {
        World world = Start();
        Drive(world, $"clear\nhead 0 1.6 0 0 30\nspawn Horse 0 0.95 1\nwait 0.5\nhand right {place}\nwait 0.3");
        Material material = In(world, () => world.FindAll<GlassHand>().First(hand => hand.SceneObject.IsActiveInHierarchy).SceneObject.Get<MeshRenderer>()!.Material!);
        Assert.True(material.Colour.A == alpha && material.IsTransparent == alpha < 1, $"{what}: {material.Colour.A}");
    }
}
