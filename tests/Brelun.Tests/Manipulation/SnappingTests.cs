using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Maths;

namespace Brelun.Tests.Manipulation;

public sealed class SnappingTests : HandTest
{
    private readonly World m_world;

    public SnappingTests() => m_world = StartWithThings();

    /// <summary>A cube of 20 cm, a little tilted and turned, held 10 cm above the table.</summary>
    private Interactible HoldTiltedCube(bool snaps)
    {
        In(m_world, () => GameSettings.Instance.SetSnappingEnabled(snaps));
        Interactible cube = In(m_world, () => Cube.Spawn(HomeRoom.TableTop + new Vector3(0, 0.2f, -0.1f)));
        cube.Transform.LocalEuler = new Vector3(7, 12, 0);
        Take(m_world, cube);
        Run(0.3f);
        return cube;
    }

    private static float Height(Interactible cube) => cube.Transform.Position.Y - HomeRoom.TableTop.Y;

    [Fact]
    public void A_held_thing_lies_down_flush_and_comes_free_when_it_is_pulled()
    {
        Interactible cube = HoldTiltedCube(snaps: true);
        Assert.Equal(0, cube.Transform.LocalRotation.AngleTo(Rotation.FromEuler(5, 10, 0)), 0.1f);

        Carry(m_world, new Vector3(0, -0.13f, 0), 1);
        Run(0.5f);
        Assert.Equal(0.1f, Height(cube), 0.002f);
        Assert.True(cube.Transform.Up.AngleTo(Vector3.UnitY) < 0.5f);

        Carry(m_world, new Vector3(0, 0.1f, 0), 0.5f);
        Run(0.5f);
        Assert.Equal(0.17f, Height(cube), 0.01f);
        Assert.Equal(5, cube.Transform.Up.AngleTo(Vector3.UnitY), 0.5f);
    }

    [Fact]
    public void Without_snapping_it_moves_freely()
    {
        Interactible cube = HoldTiltedCube(snaps: false);
        Carry(m_world, new Vector3(0, -0.13f, 0), 1);
        Run(0.5f);
        Assert.Equal(0.07f, Height(cube), 0.002f);
        Assert.Equal(7, cube.Transform.Up.AngleTo(Vector3.UnitY), 0.2f);
    }

    [Fact]
    public void Things_that_can_move_catch_nothing()
    {
        for (int i = 0; i < 4; i++)
            In(m_world, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0.101f * (i % 2) - 0.05f, 0.051f, 0.101f * (i / 2) - 0.15f)));
        Run(1);
        Interactible cube = HoldTiltedCube(snaps: true);
        Carry(m_world, new Vector3(0, -0.015f, 0), 0.3f);
        Run(0.5f);
        Assert.Equal(5, cube.Transform.Up.AngleTo(Vector3.UnitY), 0.5f);
    }
}
