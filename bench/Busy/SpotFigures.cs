/*
 * Times frames in which toys that were spawned too close together push each other apart. Measure
 * calls Put for each distance, and Put builds a new world each time, so no case inherits the
 * bodies of another. Timing begins right after the last toy is unlocked.
 */
using Brelun.Core;
using Brelun.Manipulation;
using Brelun.Sharing;
using Brelun.Startup;

namespace Bench.Busy;

/// <summary>What a frame costs everybody after somebody has put hundreds of toys into each other.</summary>
internal static class SpotFigures
{
    private const int k_frames = 300;

    internal static void Measure(int toys, ToysItems kind = ToysItems.FlyingCar)
    {
        // This result is dropped: the run only gets compiling and first loads out of the way.
        Put(toys, kind, 0);
        foreach (float distance in (float[])[0.1f, 0])
        {
            Figures frames = Put(toys, kind, distance);
            Console.WriteLine($"| a frame with {toys} toys ({kind}) {distance * 100:0} cm apart | {frames}; {frames.Jerks} |");
        }
    }

    private static Figures Put(int toys, ToysItems kind, float distance)
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates() });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        world.Run(100);
        int side = (int)MathF.Ceiling(MathF.Sqrt(toys));
        for (int i = 0; i < toys; i++)
        {
            // Only the grid is scaled, not the height. 200 toys have a side of 15 and reach from
            // -0.7 to 0.7 at a distance of 0.1; at 0 they share one point.
            Vector3 place = new Vector3(i % side - side / 2, 0, i / side - side / 2) * distance + new Vector3(0, 0.05f, 0);
            ItemManager.Instance.Spawn((int)kind, ItemType.Toys, place, Quaternion.Identity, 0)!.Get<Interactible>()!.SetIsLockedLocal(false);
        }
        var frames = new Figures();
        for (int i = 0; i < k_frames; i++)
            frames.Add(() => world.Step(1 / 72f));
        return frames;
    }
}
