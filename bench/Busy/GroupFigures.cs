/*
 * Times the frames that follow after many airplanes were frozen in one place or joined into a
 * group. The private Measure makes a new world for each case, lets the given action fill it and
 * only then starts timing, so the spawning itself isn't counted. Fix and Group are those actions,
 * and both get their airplanes from Spawn.
 */
using Brelun.Core;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Sharing;
using Brelun.Startup;

namespace Bench.Busy;

/// <summary>Hundreds of airplanes that can't move by themselves: fixed in one spot, or side by side in a group that falls.</summary>
internal static class GroupFigures
{
    private const int k_frames = 300, k_rounds = 2;
    private const float k_distance = 0.06f;

    internal static void Measure(int toys)
    {
        // The first round does all the work but prints nothing, so that compiling and first loads
        // don't distort the figures of the second.
        for (int round = 0; round < k_rounds; round++)
        {
            Figures fix = Measure(_ => Fix(toys)), fall = Measure(world => Group(world, toys));
            if (round > 0)
                Console.WriteLine($"| {toys} fixed airplanes in one spot | {fix}; {fix.Jerks} |\n| {toys} airplanes become a group and fall | {fall}; {fall.Jerks} |");
        }
    }

    private static Figures Measure(Action<World> put)
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates() });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        world.Run(100);
        put(world);
        var frames = new Figures();
        for (int i = 0; i < k_frames; i++)
            frames.Add(() => world.Step(1 / 72f));
        return frames;
    }

    private static void Fix(int toys)
    {
        for (int i = 0; i < toys; i++)
            Spawn(Vector3.UnitY, 0).Get<PhysicsComponent>()!.SetIsFrozen(true);
    }

    private static void Group(World world, int toys)
    {
        var group = ItemManager.Instance.Spawn((int)InternalItems.EmptyGroup, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0)!.Get<GroupController>()!;
        world.Run(1);
        group.EditingStarted();
        // The smallest square that holds all toys: 200 of them give a side of 15, and toy 16 lands
        // in column 1, row 1.
        int side = (int)MathF.Ceiling(MathF.Sqrt(toys));
        for (int i = 0; i < toys; i++)
            Spawn(new Vector3(i % side, 0, i / side) * k_distance, group.GetNetworkViewId());
        // The toys get 50 frames as children of the group before editing ends. Ending it is the
        // last act before the timing, so its consequences fall into the measured frames.
        world.Run(50);
        group.EditingFinished();
    }

    private static SceneObject Spawn(Vector3 place, int parentView) =>
        ItemManager.Instance.Spawn((int)ToysItems.Biplane, ItemType.Toys, place, Quaternion.Identity, parentView)!;
}
