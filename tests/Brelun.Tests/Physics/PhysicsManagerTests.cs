using Brelun.Physics;

namespace Brelun.Tests.Physics;

public class PhysicsManagerTests : RoomTest
{
    private static PhysicsManager Of(World world) => In(world, () => PhysicsManager.Instance);

    [Fact]
    public void The_master_sets_gravity_and_quality_for_all()
    {
        World a = StartOnline(), b = StartOnline();
        Assert.Equal(0.02f, b.Clock.StepTime);
        In(a, () => Of(a).SetGravityMagnitude(0.5f));
        In(a, () => Of(a).SetToQuality(2));
        Run(0.5f);
        Assert.All((World[])[a, b], world => Assert.Equal(new Vector3(0, -4.9f, 0), world.Physics.Gravity));
        Assert.All((World[])[a, b], world => Assert.Equal(0.01f, world.Clock.StepTime));
        Assert.All((World[])[a, b], world => Assert.Equal(10, world.Physics.SolverIterations));
        Assert.Equal(0.075f, b.Physics.BounceThreshold, 1e-5f);
        Assert.Equal(2, Of(b).GetCurrentQualityLevel());

        Log.Expect("can't change physics settings if you are not the room master");
        In(b, () => Of(b).SetToQuality(0));
        Run(0.5f);
        Assert.Equal(0.01f, a.Clock.StepTime);
    }

    [Fact]
    public void Nonsense_in_the_room_settings_changes_nothing()
    {
        World world = Start();
        Run(0.2f);
        var nonsense = new PropertyTable { ["TS"] = 0f, ["SI"] = -4, ["VI"] = 0, ["GI"] = float.NaN, ["ST"] = float.NegativeInfinity };
        In(world, () => Of(world).OnPropertiesChanged(nonsense));
        Assert.Equal(0.02f, world.Clock.StepTime);
        Assert.Equal(6, world.Physics.SolverIterations);
        Assert.Equal(new Vector3(0, -9.8f, 0), world.Physics.Gravity);
        In(world, () => Of(world).OnPropertiesChanged(new PropertyTable { ["GD"] = new Vector3(0, -2, 0) }));
        Assert.Equal(-19.6f, world.Physics.Gravity.Y, 1e-5f);
    }

    [Theory]
    [InlineData(0, 0.02f, 0.4f)]
    [InlineData(1, 0.02f, 0.4f)]
    [InlineData(1, 0.01f, 0.15f)]
    [InlineData(1, 0.005f, 0.15f)]
    public void Old_rooms_get_the_bounce_threshold_of_their_step_rate(int version, float timeStep, float threshold)
    {
        World world = Start();
        PropertyTable converted = In(world, () => Of(world).PerformDataModelConversion(version, new PropertyTable { ["TS"] = timeStep, ["BT"] = 9f, ["CO"] = 7f }))!;
        Assert.Equal(threshold, converted["BT"]);
        Assert.Equal(version == 0 ? 0.001f : 7f, converted["CO"]);
    }
}
