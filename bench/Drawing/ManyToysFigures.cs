/*
 * Fills the first scene with toys and measures it twice: once after they had time to settle, and
 * once while they are pushed upwards at regular intervals. The scene is cleared first, so that the
 * toys spawned here are what the figures compare.
 */
using Brelun.Core;
using Brelun.House;
using Brelun.Manipulation;
using Brelun.Sharing;
using Brelun.Xr;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Maths;
using Platform.Physics;

namespace Bench.Drawing;

/// <summary>The first view with sixty toys of all kinds in sight, on the table and the floor beside it: asleep, then hopping.</summary>
internal static class ManyToysFigures
{
    private const int k_framesBetweenHops = 24;

    internal static void Measure()
    {
        using World world = FirstScene.Open();
        using World.Visit visit = world.Enter();
        FirstScene.Play(world, "clear", "press left menu", "wait 1");
        Fill(world);
        FirstScene.Play(world, "wait 8");
        // Found once, after the toys are there: the hops reach every body in the world at this
        // moment, and the search is not part of the measured frames.
        List<RigidBody> bodies = world.FindAll<RigidBody>();
        using var view = new GameView(new WindowOptions { IsHeadless = true });
        FirstScene.Measure(world, view, "sixty toys");
        FirstScene.Measure(world, view, "sixty toys hopping", frame =>
        {
            // Adds to the velocity instead of replacing it, so a body keeps its sideways motion.
            // Frame 0 hops, then 24, 48 and so on.
            if (frame % k_framesBetweenHops == 0)
                foreach (RigidBody body in bodies)
                    body.Velocity += new Vector3(0, 0.6f, 0);
        });
    }

    private static void Fill(World world)
    {
        ToysItems[] kinds = [.. Enum.GetValues<ToysItems>().Where(kind => kind != ToysItems.None)];
        int count = 0;
        // 28 on the table, then 18 and 14 on the floor: sixty.
        Add(7, 4, HomeRoom.TableTop, new Vector2(0.26f, 0.2f));
        Add(3, 6, HomeRoom.TableTop with { X = -1.5f, Y = 0, Z = 1.6f }, new Vector2(0.3f, 0.3f));
        Add(2, 7, HomeRoom.TableTop with { X = 1.4f, Y = 0, Z = 1.6f }, new Vector2(0.3f, 0.3f));

        void Add(int columns, int rows, Vector3 middle, Vector2 cell)
        {
            for (int i = 0; i < columns * rows; i++)
            {
                // Centred on the middle: seven columns of 0.26 run from -0.78 to 0.78. Toys start
                // 0.08 above the surface and drop onto it.
                var offset = new Vector3((i % columns - (columns - 1) / 2f) * cell.X, 0.08f, (i / columns - (rows - 1) / 2f) * cell.Y);
                // The count goes on from one group to the next, so kinds take turns over all sixty
                // and each toy is turned 37 degrees farther than the one before.
                SceneObject toy = ItemManager.Instance.Spawn((int)kinds[count % kinds.Length], ItemType.Toys, middle + offset,
                    Rotation.FromEuler(0, 200 + 37 * count, 0), 0)!;
                toy.Get<Interactible>()!.SetIsLockedLocal(false);
                count++;
            }
        }
    }
}
