using Brelun.Core;
using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.UI;

public sealed class WindowsBesideThingsTests : RoomTest
{
    [Fact]
    public void A_window_hides_nothing_where_there_is_room()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        Camera eye = GameCamera.main;
        BoxCollider[] things = [.. new[] { -0.6f, -0.3f, 0, 0.3f, 0.6f }.Select(x =>
        {
            SceneObject thing = world.CreateObject("Thing");
            thing.Transform.Position = eye.Transform.ToWorldPoint(new Vector3(x, -0.1f, 1));
            return thing.Add<BoxCollider>(box => box.Size = new Vector3(0.06f));
        })];
        var window = new Rect(-0.1f, -0.1f, 0.2f, 0.2f);
        Vector3 start = eye.Transform.ToWorldPoint(new Vector3(0, 0, 0.5f));
        Vector3 place = WindowsInView.FindPlaceFor(world.CreateObject("Window"), start, window, [WindowsInView.AreaSeenFrom(GameUtils.EyePose, things[2])], things,
            out bool isFree);
        Assert.True(isFree);

        Vector3 seen = eye.Transform.ToLocalPoint(place);
        Assert.Equal(0.5f, seen.Z, 0.001f);
        Assert.InRange(MathF.Abs(seen.Y) + 0.1f, 0, eye.HalfHeight * seen.Z);
        Assert.InRange(MathF.Abs(seen.X) + 0.1f, 0, eye.HalfHeight * eye.Aspect * seen.Z);
        Assert.All(things, thing =>
        {
            (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(thing.WorldBounds, seen.Z);
            Assert.True(most.X < seen.X - 0.1f || least.X > seen.X + 0.1f || most.Y < seen.Y - 0.1f || least.Y > seen.Y + 0.1f);
        });
    }
}
