using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Xr;
using Platform.Maths;

namespace Brelun.Tests.Manipulation;

public sealed class SceneCenterTests : HandTest
{
    private readonly World m_world;
    private readonly Stage m_stage;

    public SceneCenterTests()
    {
        m_world = StartWithThings();
        m_stage = StageOf(m_world);
    }

    private SceneCenterGrabHandleWindow Unlock(bool searches)
    {
        In(m_world, () => m_stage.UnlockMarker(searches));
        Step(2);
        return m_world.Find<SceneCenterGrabHandleWindow>()!;
    }

    [Fact]
    public void The_scene_goes_where_its_handle_is_put_and_takes_its_table_along()
    {
        PhysicsComponent brick = In(m_world, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0.3f, 0.05f, 0)));
        Run(2);
        Vector3 place = brick.Transform.LocalPosition;
        SceneCenterGrabHandleWindow handle = Unlock(searches: false);
        Aim(m_world, handle.Transform.Position);
        Run(0.2f);
        Press(m_world, 0.1f);
        Assert.True(handle.IsBeingInteractedWith());
        Carry(m_world, new Vector3(-0.8f, 0.2f, 0.3f), 1);
        Run(0.5f);
        Press(m_world, 0.1f);
        Run(3);
        Assert.Equal(-0.8f, m_stage.Transform.Position.X, 0.05f);
        Assert.Equal(0, m_stage.Transform.Position.Y, 0.005f);
        Assert.Equal(1, m_stage.Transform.Up.Y, 1e-4f);
        Assert.True(Vector3.Distance(place, brick.Transform.LocalPosition) < 0.002f);

        In(m_world, m_stage.LockMarker);
        Step(2);
        Assert.Null(m_world.Find<SceneCenterGrabHandleWindow>());
    }

    [Fact]
    public void It_finds_the_floor_by_itself_after_a_while()
    {
        In(m_world, () => m_stage.RecenterAt(new Vector3(-1.5f, 0.4f, 0), Quaternion.Identity));
        Unlock(searches: true);
        Run(3.8f);
        Assert.Equal(0.4f, m_stage.Transform.Position.Y, 1e-3f);
        Run(0.5f);
        Assert.Equal(0, m_stage.Transform.Position.Y, 0.005f);
    }

    [Theory]
    [InlineData(0, 3.4f, 0, false)]
    [InlineData(2.8f, 0.5f, 60, false)]
    [InlineData(9, 12, 0, true)]
    public void No_wall_cuts_through_the_table_of_a_scene(float x, float z, float turn, bool wasOutdoors)
    {
        In(m_world, () => GameCamera.main.ShowsSky = wasOutdoors);
        Step();
        In(m_world, () => m_stage.MoveMarkerTo(new Vector3(x, 0, z), manualRotation: true, Rotation.FromEuler(0, turn, 0)));
        Assert.Equal(wasOutdoors, Vector3.Distance(new Vector3(x, 0, z), m_stage.Transform.Position) < 0.001f);
        In(m_world, () => GameCamera.main.ShowsSky = false);
        Step(2);
        HomeRoom room = m_world.Find<HomeRoom>()!;
        Bounds inside = HomeRoom.Inside.Grown(0.001f);
        Assert.All(Enumerable.Range(0, 4), corner => Assert.True(inside.Contains(room.GetTableCornerPosition(corner))));
        Assert.Equal(turn, m_stage.Transform.Euler.Y, 0.01f);
    }

    [Theory]
    [InlineData(-0.8f, 0.5f, 60)]
    [InlineData(0.3f, -2.4f, 0)]
    public void Whoever_begins_anew_stands_at_the_table_and_before_no_wall(float x, float z, float turn)
    {
        In(m_world, () => m_stage.RecenterAt(new Vector3(x, 0, z), Rotation.FromEuler(0, turn, 0)));
        Pose place = m_world.Xr.Rig.Place;
        Vector3 way = m_world.Find<HomeRoom>()!.GetTableCenterPosition() - place.Position;
        Assert.InRange(Vector3.Dot(Vector3.Normalize(way), place.Forward), 0.9f, 1);
        Assert.True(HomeRoom.Inside.Contains(place.Position));
    }
}
