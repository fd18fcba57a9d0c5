/*
 * Runs two equal heaps of wheeled carts at the same time and demands that they end up exactly
 * alike. Heap builds each world on the test's thread, Run then steps each on a thread of its own,
 * and the results are read after both threads have been joined. The finished heap also serves to
 * check that queries find colliders at the places their transforms show.
 */
using System.Numerics;
using Platform.Physics;

namespace Platform.Tests.Physics;

/// <summary>With so many awake toys that all processors work on them.</summary>
public class HeapTests : WorldTest
{
    private const int k_carts = 170;

    /// <summary>
    /// Shared by both worlds while they run at once, so it must not be changed during the test.
    /// </summary>
    private static readonly PhysicMaterial s_rubber = new() { Bounciness = 0.6f };

    /// <summary>Two worlds at once, so that they also meet at the threads.</summary>
    [Fact]
    public void The_same_heap_of_carts_moves_alike_each_time_and_is_found_where_it_is_seen()
    {
        World[] worlds = [AddWorld(), AddWorld()];
        RigidBody[][] heaps = [.. worlds.Select(Heap)];
        Thread[] threads = [.. worlds.Select(world => new Thread(() => Run(world)))];
        Array.ForEach(threads, thread => thread.Start());
        Array.ForEach(threads, thread => thread.Join());

        // Exact matrices, without tolerance, so any dependence on the order in which threads
        // finish shows up.
        Assert.Equal(heaps[0].Select(body => body.Transform.ToWorld), heaps[1].Select(body => body.Transform.ToWorld));
        // Makes sure that wheels really carried something, or their part in the comparison would
        // be empty.
        Assert.Contains(heaps[0], body => body.SceneObject.GetAllBelow<WheelCollider>().Any(wheel => wheel.IsGrounded));
        var found = new Collider?[100];
        foreach (BoxCollider box in heaps[0].SelectMany(body => body.SceneObject.GetAllBelow<BoxCollider>()))
            Assert.Contains(box, found.AsSpan(0, worlds[0].Physics.OverlapSphere(box.Transform.Position, 0.001f, found)).ToArray());
    }

    /// <summary>Frames and steps don't fall together, so bodies are shown between two steps.</summary>
    private static void Run(World world)
    {
        for (int frame = 0; frame < 100; frame++)
            world.Step(1 / 72f);
    }

    private static RigidBody[] Heap(World world)
    {
        world.Physics.SetLayersCollide(0, 0);
        world.Box(new Vector3(0, -0.5f, 0), new Vector3(10, 1, 10));
        // Layers of five by five, 0.1 above each other. 170 carts fill six of them and most of a
        // seventh.
        RigidBody[] carts = [.. Enumerable.Range(0, k_carts).Select(i => Cart(world, new Vector3(i % 5 * 0.12f, 0.1f + i / 25 * 0.1f, i / 5 % 5 * 0.22f)))];
        // One rides on another and hangs below it in the scene.
        carts[1].SceneObject.SetParent(carts[0].SceneObject);
        return carts;
    }

    private static RigidBody Cart(World world, Vector3 place)
    {
        SceneObject cart = world.Place(place);
        // The body is there before its colliders, which are then added below it one by one.
        RigidBody body = cart.Add<RigidBody>(body => body.IsInterpolated = true);
        for (int i = 0; i < 4; i++)
        {
            world.Box(place + new Vector3(0, 0, i * 0.04f - 0.06f), new Vector3(0.06f, 0.02f, 0.03f), parent: cart).Material = s_rubber;
            // The index gives the corner: i % 2 picks x = -0.04 or 0.04 and i / 2 picks z = -0.05
            // or 0.05.
            world.Place(place + new Vector3(i % 2 * 0.08f - 0.04f, 0, i / 2 * 0.1f - 0.05f), parent: cart).Add<WheelCollider>(wheel =>
            {
                (wheel.Radius, wheel.Mass, wheel.SuspensionDistance) = (0.02f, 0.02f, 0.01f);
                (wheel.Spring, wheel.Damper) = (100, 6);
            });
        }
        return body;
    }
}
