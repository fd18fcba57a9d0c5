/*
 * Times the search for a free spot above a table covered with locked balls. Measure builds the
 * world, lays out the balls in a grid and hands 300 searches to one Figures, which keeps their
 * times. The world isn't stepped between the searches, so the balls stay where they are meanwhile.
 */
using Brelun.Controls;
using Brelun.Core;
using Brelun.House;
using Brelun.Manipulation;
using Brelun.Placing;
using Brelun.Sharing;
using Brelun.Startup;
using Brelun.Xr;

namespace Bench.Busy;

/// <summary>What it costs to look for room on a table that is full, as it is done in each frame while a thing is held over it.</summary>
internal static class CrowdedFigures
{
    private const int k_frames = 300, k_side = 18;
    private const float k_distance = 0.07f;

    internal static void Measure()
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates() });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        world.Run(100);
        for (int i = 0; i < k_side * k_side; i++)
        {
            // The whole vector is scaled by k_distance: columns run from -9 to 8 times 0.07, which
            // is -0.63 to 0.56, and the 0.5 lifts a ball by only 0.035.
            Vector3 place = HomeRoom.TableTop + new Vector3(i % k_side - k_side / 2, 0.5f, i / k_side - k_side / 2) * k_distance;
            ItemManager.Instance.Spawn((int)ToysItems.SoccerBall, ItemType.Toys, place, Quaternion.Identity, 0)!.Get<Interactible>()!.SetIsLockedLocal(true);
        }
        world.Run(100);
        SceneObject thing = world.CreateObject("Held");
        var half = new Vector3(0.08f);
        Vector3 point = HomeRoom.TableTop + Vector3.UnitY * half.Y;
        var search = new Figures();
        for (int i = 0; i < k_frames; i++)
        {
            // The wanted point moves on by 0.0003 each time, up to 0.0897, so that the searches
            // don't repeat one and the same question.
            Vector3 place = point + Vector3.UnitX * (0.0003f * i);
            search.Add(() => new FreeSpot(world, thing, half, Quaternion.Identity).FindNearest(place));
        }
        bool hasRoom = new FreeSpot(world, thing, half, Quaternion.Identity).FindNearest(point) is not null;
        Console.WriteLine($"| a search on a full table{(hasRoom ? ", which has room" : "")} | {search}; {search.Jerks} |");
    }
}
