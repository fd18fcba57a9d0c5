/*
 * Compares frames with a force switched on and off, for balls near a planet and for gliders in
 * wind. Both cases go through one comparison, which puts the things back to the same places and
 * speed before each round, so that the force is the only difference. Rounds without and with it
 * alternate, which spreads slow drifts of the machine over both. The best round of each kind
 * counts.
 */
using System.Diagnostics;
using Brelun.Core;
using Brelun.Physics;
using Brelun.Sharing;
using Brelun.Startup;
using Platform.Rooms;

namespace Bench;

/// <summary>What gravity fields and wind add to a frame in which the same things move without them, in turn.</summary>
internal static class FieldFigures
{
    private const int k_rounds = 30, k_frames = 60;

    internal static void Measure()
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates() });
        world.Room.Network = new MemoryRelay();
        using World.Visit visit = world.Enter();
        Product.Start(world);
        Run(world, 100);
        // Without general gravity, the field alone pulls at the balls. The gliders get gravity
        // back further down.
        PhysicsManager.Instance.SetGravityMagnitude(0);

        PhysicsComponent planet = Spawn(ToysItems.SoccerBall, new Vector3(0, 3, 0));
        // Frozen, so that the planet keeps its place among the balls.
        planet.SetIsFrozen(true);
        planet.SetGravitationReach(1);
        planet.SetGravitationStrength(0.01f);
        PhysicsComponent[] balls = [.. Enumerable.Range(0, 30).Select(i => Spawn(ToysItems.SoccerBall, PlaceOf(i)))];
        Compare(world, "30 balls in a field", balls, isOn => planet.SetGravitationalFieldType(isOn ? ForceField_Type.SPHERE : ForceField_Type.NONE));
        // The balls would otherwise add their cost to the gliders' frames.
        foreach (PhysicsComponent ball in balls)
            ball.SceneObject.Destroy();

        PhysicsManager.Instance.SetGravityMagnitude(1);
        PhysicsComponent[] gliders = [.. Enumerable.Range(0, 10).Select(i => Spawn(ToysItems.Glider, PlaceOf(i)))];
        Compare(world, "10 gliders in the wind", gliders, isOn => WindManager.Instance.WindReport(isOn ? new Vector3(0.5f, 0, 0) : default, 0.5f, 0));
    }

    private static PhysicsComponent Spawn(ToysItems toy, Vector3 place) =>
        ItemManager.Instance.Spawn((int)toy, ItemType.Toys, place, Quaternion.Identity, 0)!.Get<PhysicsComponent>()!;

    /// <summary>
    /// Five across, three deep and two layers: thirty different places. Number 17 is at (0, 3.2,
    /// -0.4).
    /// </summary>
    private static Vector3 PlaceOf(int i) => new(i % 5 * 0.3f - 0.6f, 2.6f + i / 15 * 0.6f, i / 5 % 3 * 0.4f - 0.4f);

    private static void Compare(World world, string what, PhysicsComponent[] things, Action<bool> set)
    {
        var best = new Dictionary<bool, double> { [false] = double.MaxValue, [true] = double.MaxValue };
        for (int round = 0; round < 2 * k_rounds; round++)
        {
            // Even rounds run without the force, odd ones with it.
            bool isOn = round % 2 == 1;
            set(isOn);
            for (int i = 0; i < things.Length; i++)
            {
                things[i].Transform.SetPose(PlaceOf(i), Quaternion.Identity);
                things[i].SetVelocity_FixedUpdate(new Vector3(0, 0, 0.4f));
            }
            // Five frames pass uncounted, so that the jump to the new poses and the switch don't
            // fall into the figure.
            Run(world, 5);
            // Disturbances from outside only add time, so the smallest average is the closest to
            // the true cost.
            best[isOn] = Math.Min(best[isOn], Run(world, k_frames));
        }
        // The ratio less one, as a signed percentage: 1.2 ms against 1.0 ms prints +20 %.
        Console.WriteLine($"{what}: {best[true]:0.000} ms a frame, {best[false]:0.000} without: {best[true] / best[false] - 1:+0 %;-0 %}");
    }

    /// <returns>Milliseconds a frame.</returns>
    private static double Run(World world, int frames)
    {
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < frames; i++)
            world.Step(1 / 72f);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / frames;
    }
}
