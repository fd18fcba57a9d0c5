using Brelun.Core;
using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.UI;

public sealed class WindowsBesideThingsTests : RoomTest
{
    [Fact]
    public void A_window_hides_nothing_where_there_is_room()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        Camera eye = GameCamera.main;
        Bounds[] things = [.. new[] { -0.6f, -0.3f, 0, 0.3f, 0.6f }.Select(x => new Bounds(eye.Transform.ToWorldPoint(new Vector3(x, -0.1f, 1)), new Vector3(0.03f)))];
        var window = new Rect(-0.1f, -0.1f, 0.2f, 0.2f);
        Rect[] areas = Array.ConvertAll(things, static thing => WindowsInView.AreaOf(thing, 1));
        Vector3 place = WindowsInView.FindPlaceBesideThings(eye.Transform.ToWorldPoint(new Vector3(0, 0, 0.5f)), window, areas[2], areas);

        Vector3 seen = eye.Transform.ToLocalPoint(place);
        Assert.Equal(0.5f, seen.Z, 0.001f);
        Assert.InRange(MathF.Abs(seen.Y) + 0.1f, 0, eye.HalfHeight * seen.Z);
        Assert.InRange(MathF.Abs(seen.X) + 0.1f, 0, eye.HalfHeight * eye.Aspect * seen.Z);
        Assert.All(things, thing =>
        {
            (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(thing, seen.Z);
            Assert.True(most.X < seen.X - 0.1f || least.X > seen.X + 0.1f || most.Y < seen.Y - 0.1f || least.Y > seen.Y + 0.1f);
        });
    }
}
