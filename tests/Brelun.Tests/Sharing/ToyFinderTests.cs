using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Graphics;

namespace Brelun.Tests.Sharing;

public sealed class ToyFinderTests : RoomTest
{
    [Fact]
    public void An_arrow_shows_the_way_to_a_toy_that_is_out_of_view()
    {
        World world = Start();
        Beacon beacon = world.CreateObject("Toy").Add<Beacon>();
        Transform eye = In(world, () => GameCamera.main.Transform);
        In(world, () => MainToyFinder.Instance.TrackBeacon(beacon));
        Renderer arrow = In(world, () => MainToyFinder.Instance.SceneObject.GetBelow<Renderer>()!);

        beacon.Transform.Position = eye.Position + eye.Forward * 2;
        Step();
        Assert.False(arrow.IsEnabled);

        beacon.Transform.Position = eye.Position - eye.Forward * 2;
        Step();
        Assert.True(arrow.IsEnabled);
        Assert.True(Vector3.Distance(eye.Position + eye.Forward + eye.Right * 0.3f, arrow.Transform.Position) < 1e-4f);
        Assert.True(Vector3.Dot(arrow.Transform.Forward, Vector3.Normalize(beacon.Transform.Position - arrow.Transform.Position)) > 0.999f);

        In(world, () => MainToyFinder.Instance.TrackBeacon(null));
        Step();
        Assert.False(arrow.IsEnabled);
    }
}
