/*
 * Compares the physics step of a world with airplanes aloft to that of the same world before they
 * were spawned. Measure sets the wind, lets the world run and records the empty steps first, then
 * spawns the planes, notifies each of them and records ten rounds of 100 steps. The two sets of
 * times are kept in separate Figures, so that the printed line shows what the planes add.
 */
using Brelun.Core;
using Brelun.Physics;
using Brelun.Sharing;
using Brelun.Startup;
using Platform.Physics;

namespace Bench.Busy;

/// <summary>A physics step with one airplane of each kind in the air, engines running, in the wind.</summary>
internal static class FlightFigures
{
    private const float k_step = 0.02f;
    private const int k_rounds = 10, k_steps = 100;

    private static readonly ToysItems[] s_kinds =
    [
        ToysItems.Biplane, ToysItems.Cessna, ToysItems.TwinEngine, ToysItems.Spitfire, ToysItems.Acrobatic, ToysItems.A10,
        ToysItems.Glider, ToysItems.F18, ToysItems.Harrier, ToysItems.SU37, ToysItems.VoxelBiplane, ToysItems.Drone,
    ];

    internal static void Measure()
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates() });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        WindManager.Instance.WindReport(new Vector3(0.3f, 0, 0), 0.5f, 0);
        for (int i = 0; i < 100; i++)
            world.Step(k_step);
        var empty = new Figures();
        for (int i = 0; i < k_steps; i++)
            empty.Add(() => world.Step(k_step));

        RigidBody[] planes = [.. s_kinds.Select((kind, i) =>
            ItemManager.Instance.Spawn((int)kind, ItemType.Toys, PlaceOf(i), Quaternion.Identity, 0)!.Get<RigidBody>()!)];
        world.Step(k_step);
        foreach (RigidBody plane in planes)
            plane.SceneObject.Notify("InputConnectedEvent");
        var flying = new Figures();
        for (int round = 0; round < k_rounds; round++)
        {
            // A round lasts 2 seconds (100 * 0.02). Putting the planes back with the same speed
            // keeps a fall or a drift in one round from adding up over the next ones.
            for (int i = 0; i < planes.Length; i++)
            {
                planes[i].Transform.SetPose(PlaceOf(i), Quaternion.Identity);
                planes[i].Velocity = Vector3.UnitZ;
            }
            for (int i = 0; i < k_steps; i++)
                flying.Add(() => world.Step(k_step));
        }
        Console.WriteLine($"| 20 ms step, {planes.Length} airplanes in the air | {flying}; without them {empty} |");
    }

    /// <summary>
    /// Neighbours are 0.6 apart along x at a height of 100, so the twelfth plane, i = 11, starts at
    /// x = 6.6.
    /// </summary>
    private static Vector3 PlaceOf(int i) => new(i * 0.6f, 100, 0);
}
