using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Xr;

public sealed class BodyPartCursorTests : RoomTest
{
    private readonly World m_world;
    private readonly BodyPartCursor m_cursor;

    public BodyPartCursorTests()
    {
        m_world = Start();
        m_world.Instantiate(new Template("Pointer", scope => BodyPartCursor.AddTo(scope))).Transform.Position = new Vector3(0, 1.2f, 0);
        m_cursor = m_world.FindAll<BodyPartCursor>().Last();
    }

    [Fact]
    public void A_ray_of_changing_length_grows_until_something_is_in_its_way()
    {
        In(m_world, () => m_cursor.ConfigureWith(new BodyPartCursorConfig { dynamicRayDistance = true, cursorNumSamples = 1 }));
        In(m_world, () => m_cursor.BodyPartActiveStateChanging(true));
        Run(0.3f);
        Assert.InRange(m_cursor.GetMaxRayDistance(), 0.2f, 5);
        Run(0.5f);
        // As far as the wall behind the table.
        Assert.InRange(m_cursor.GetMaxRayDistance(), 3.9f, 4.2f);

        AddWall(1.3f);
        Step(2);
        Assert.Equal(1.5f, m_cursor.GetMaxRayDistance(), 0.01f);

        // Swept sideways faster than 0.6 m/s it collapses.
        for (int i = 0; i < 20; i++)
        {
            m_cursor.SceneObject.Parent!.Transform.Position += new Vector3(0.02f, 0, 0);
            Step();
        }
        Assert.True(m_cursor.GetMaxRayDistance() < 0.1f);
    }

    /// <summary>Who has bare hands and clicks right after a long way of the mouse presses what is under it.</summary>
    [Fact]
    public void A_ray_that_a_mouse_chose_keeps_its_length_when_it_sweeps()
    {
        In(m_world, () => m_cursor.ConfigureWith(new BodyPartCursorConfig { dynamicRayDistance = true, cursorNumSamples = 1 }));
        m_cursor.Pointer = new Pose(Vector3.Zero, Quaternion.Identity);
        for (int i = 0; i < 20; i++)
        {
            m_cursor.SceneObject.Parent!.Transform.Position += new Vector3(i < 10 ? 0.05f : -0.05f, 0, 0);
            Step();
        }
        SceneObject wall = AddWall(2);
        Step();
        Assert.Equal(wall, m_cursor.GetHitObject());
    }

    [Theory]
    [InlineData(BPInputType.MotionControl, 5f, 0.8f)]
    [InlineData(BPInputType.MotionControl, 0.4f, 0.35f)]
    [InlineData(BPInputType.MotionControl, 0.2f, 0.3f)]
    [InlineData(BPInputType.Hand, 0.4f, 0.1f)]
    public void A_window_opens_before_what_stands_in_the_way(BPInputType inputType, float wall, float expected)
    {
        AddWall(wall);
        In(m_world, () => m_cursor.ConfigureWith(new BodyPartCursorConfig { inputType = inputType, minUIDistance = 0.3f, cursorNumSamples = 1 }));
        Step();
        Vector3 place = In(m_world, () => m_cursor.FindSuitableUIPosition(0.8f, 0));
        Assert.Equal(expected, place.Z, 0.001f);
        Assert.Equal(inputType == BPInputType.Hand ? 1.32f : 1.2f, place.Y, 0.001f);
    }

    [Fact]
    public void Lengths_that_callers_set_are_kept_within_bounds_until_taken_back()
    {
        m_cursor.SetMaxRayDistance(50);
        Assert.Equal(30, m_cursor.GetMaxRayDistance());
        m_cursor.SetMaxRayDistance(0);
        Assert.Equal(0.1f, m_cursor.GetMaxRayDistance());
        m_cursor.SetToDefaultRayDistance();
        Assert.Equal(10, m_cursor.GetMaxRayDistance());
    }

    [Fact]
    public void The_laser_shows_what_can_be_taken_and_ends_where_the_surface_is_seen()
    {
        In(m_world, () => m_cursor.ConfigureWith(new BodyPartCursorConfig { cursorNumSamples = 1 }));
        LineRenderer laser = m_cursor.SceneObject.GetBelow<LineRenderer>()!;
        Colour plain = laser.EndColour;
        // Seen and pointed at from different sides.
        SceneObject wall = AddWall(1);
        m_cursor.SceneObject.Parent!.Transform.SetPose(new Vector3(0.6f, 1.2f, 0.7f), Rotation.LookRotation(new Vector3(-0.5f, 0, 0.3f)));
        Step();
        Assert.NotEqual(plain, laser.EndColour);
        Camera eye = In(m_world, () => GameCamera.main);
        Vector3 seen = eye.ToViewport(laser.Points[^1]), surface = eye.ToViewport(new Vector3(0.1f, 1.2f, 1));
        Assert.True(((seen - surface) with { Z = 0 }).Length() < 0.0005f, $"{seen} {surface}");
        Assert.True(seen.Z < surface.Z);

        wall.Layer = Layers.SpatialMapping;
        Step();
        Assert.Equal(plain, laser.EndColour);
    }

    [Fact]
    public void The_laser_is_hidden_where_it_would_cross_a_window_and_leads_to_its_mark()
    {
        In(m_world, () => m_cursor.ConfigureWith(new BodyPartCursorConfig { cursorNumSamples = 1 }));
        AddWall(2);
        SceneObject window = m_world.CreateObject("Window");
        window.Layer = Layers.UI_BACKGROUND;
        window.Transform.Position = new Vector3(0, 1.3f, 0.6f);
        window.Add<BoxCollider>(box => box.Size = new Vector3(0.3f, 0.1f, 0.01f));
        Step(2);

        LineRenderer laser = m_cursor.SceneObject.GetBelow<LineRenderer>()!;
        Vector3 eye = In(m_world, () => GameCamera.main).Transform.Position;
        Assert.Equal(m_cursor.GetCursorPosition(), laser.Points[laser.Count!.Value - 1]);
        for (int i = 1; i < laser.Count; i++)
            Assert.Equal(i == laser.Gap, IsHidden(Vector3.Lerp(laser.Points[i - 1], laser.Points[i], 0.5f)));

        bool IsHidden(Vector3 point) => m_world.Physics.Raycast(new Ray(eye, Vector3.Normalize(point - eye)), 1, out RayHit hit) && hit.SceneObject == window;
    }

    [Fact]
    public void A_still_pointer_is_steadied_and_a_jump_is_followed()
    {
        var stabilizer = new CursorStabilizer(120, 0.3f, 3.1f);
        var random = new Random(1);
        for (int i = 0; i < 100; i++)
            stabilizer.UpdateStability(new Vector3(1 + random.NextSingle() * 0.002f, 0, 0), Quaternion.Identity);
        float before = stabilizer.StablePosition.X;
        stabilizer.UpdateStability(new Vector3(1.002f, 0, 0), Quaternion.Identity);
        Assert.Equal(before, stabilizer.StablePosition.X, 0.0001f);

        stabilizer.UpdateStability(new Vector3(6, 0, 0), Quaternion.Identity);
        Assert.Equal(before + (6 - before) * 0.3f, stabilizer.StablePosition.X, 0.01f);
    }

    private SceneObject AddWall(float distance)
    {
        SceneObject wall = m_world.CreateObject("Wall");
        wall.Layer = Layers.StaticObj;
        wall.Transform.Position = new Vector3(0, 1.2f, distance + 0.05f);
        wall.Add<BoxCollider>(box => box.Size = new Vector3(4, 4, 0.1f));
        return wall;
    }
}
