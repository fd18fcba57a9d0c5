/*
 * Steps a small world by hand and checks what the physics reports to listeners on either side of a
 * touch, and how bodies get pushed out of what they overlap. A test places boxes, balls or meshes
 * through the inherited World, puts an Ear on the objects of interest, calls Step with a fixed
 * time, and then reads what the Ear has gathered. An Ear has to be added before the step in which
 * the touch begins, or that beginning is not in its list. The two theory tables supply actions
 * that start or end a touch in the middle of a test.
 */
using System.Numerics;
using Platform.Graphics;
using Platform.Physics;

namespace Platform.Tests.Physics;

public class ContactTests : WorldTest
{
    private const float k_step = 0.02f;

    /// <summary>
    /// Has to run before the tests place anything that should touch: boxes made without a layer
    /// argument rely on layer 0 colliding with itself.
    /// </summary>
    public ContactTests() => World.Physics.SetLayersCollide(0, 0);

    /// <summary>
    /// Without gravity the only motion comes from the given velocity, forces and contacts, so the
    /// distances in the tests can be worked out by hand.
    /// </summary>
    private RigidBody Toy(Vector3 position, Vector3 velocity = default) =>
        World.Box(position, new Vector3(0.1f)).SceneObject.Add<RigidBody>(body => (body.UsesGravity, body.Velocity) = (false, velocity));

    [Fact]
    public void Both_sides_hear_of_each_pair_once_and_then_in_every_step()
    {
        RigidBody toy = Toy(default);
        // Parented to the toy, these four join its own box as parts of one body, so a single wall
        // gives five pairs of colliders.
        for (int i = 0; i < 4; i++)
            World.Box(new Vector3(0, i * 0.025f, 0), new Vector3(0.1f, 0.02f, 0.1f), parent: toy.SceneObject);
        // The near face is at 0.2 - 0.05 = 0.15, which is the contact point expected below. The
        // toy's face starts at 0.05, and at 2 per second it covers the gap of 0.1 in about three
        // steps.
        BoxCollider wall = World.Box(new Vector3(0.2f, 0, 0), new Vector3(0.1f, 1, 1));
        Ear own = toy.SceneObject.Add<Ear>(), other = wall.SceneObject.Add<Ear>();
        toy.Velocity = new Vector3(2, 0, 0);
        for (int i = 0; i < 20; i++)
        {
            // The push is renewed before each step so that the toy stays pressed against the wall
            // and the pairs don't part.
            toy.AddForce(new Vector3(5, 0, 0));
            Step(1, k_step);
        }
        Assert.Equal(5, own.Begins.Count);
        // The velocity is that of the other side minus one's own: the toy sees the resting wall
        // come at -2 or a little more, as the force has sped it up, and the wall sees the opposite
        // sign.
        Assert.All(own.Begins, contact => Assert.InRange(contact.RelativeVelocity.X, -2.4f, -2));
        Assert.All(other.Begins, contact => Assert.InRange(contact.RelativeVelocity.X, 2, 2.4f));
        Assert.All(other.Begins, contact => Assert.Same(toy, contact.OtherBody));
        Assert.All(own.Begins, contact => Assert.Same(wall, contact.Other));
        Assert.All(own.Begins, contact => Assert.Equal(0.15f, contact.Point.X, 0.01f));
        int stays = own.Stays;
        toy.AddForce(new Vector3(5, 0, 0));
        Step(1, k_step);
        // One more step under pressure adds one stay for each of the five pairs and nothing else.
        Assert.Equal(stays + 5, own.Stays);
        toy.Velocity = new Vector3(-1, 0, 0);
        // Ten steps at -1 lead 0.2 away from the wall, enough for all five pairs to end on both
        // sides.
        Step(10, k_step);
        Assert.Equal(own.Begins.Count, own.Ends);
        Assert.Equal(own.Begins.Count, other.Ends);
    }

    /// <summary>Ways in which something comes to touch a thing that lies still. The wall stands in it, on a layer of its own.</summary>
    public static TheoryData<string, Action<World, BoxCollider, BoxCollider>> Arrivals => new()
    {
        { "the layers touch from now on", (world, _, _) => world.Physics.SetLayersCollide(0, 1) },
        { "the wall changes to another layer", (_, _, wall) => wall.SceneObject.Layer = 0 },
        { "another wall comes", (world, _, wall) => world.Box(wall.Transform.Position, wall.Size) },
        { "the wall moves", (world, _, wall) => Bring(world, world.Box(new Vector3(9, 0, 0), wall.Size), wall.Transform.Position) },
        { "the thing grows", (world, toy, _) => { world.Box(new Vector3(0.11f, 0, 0), new Vector3(0.1f)); toy.Size = new Vector3(0.14f); } },
    };

    /// <summary>
    /// Lets the wall be known at its far place for five steps first, so that the case tests a move
    /// and not an arrival of something new.
    /// </summary>
    private static void Bring(World world, BoxCollider wall, Vector3 place)
    {
        world.Step(k_step * 5);
        wall.Transform.Position = place;
    }

    [Theory]
    [MemberData(nameof(Arrivals))]
    public void What_lies_still_is_pushed_when(string how, Action<World, BoxCollider, BoxCollider> arrive)
    {
        World.Physics.SleepThreshold = 0;
        RigidBody toy = Toy(default);
        // The wall reaches from 0.035 on and the toy up to 0.05, so they overlap by 0.015 from the
        // start, but layer 1 doesn't touch layer 0 yet.
        BoxCollider wall = World.Box(new Vector3(0.085f, 0, 0), new Vector3(0.1f, 1, 1), layer: 1);
        Step(20, k_step);
        // Exactly zero: before the arrival nothing may have moved the toy, or the push measured
        // below would prove nothing.
        Assert.Equal(0, toy.Position.X);
        // In the growing case the second box begins at 0.06, clear of the toy's 0.05. Size 0.14
        // brings the toy's face to 0.07, an overlap of 0.01.
        arrive(World, toy.SceneObject.Get<BoxCollider>()!, wall);
        Step(50, k_step);
        Assert.True(toy.Position.X < -0.005f, how);
    }

    /// <summary>Whichever came first, and in units of what it is in: its half.</summary>
    [Theory]
    [InlineData(true, true, 0.05f, 0.6f)]
    [InlineData(true, false, 20, 0.6f)]
    [InlineData(false, true, 20, 0.6f)]
    [InlineData(false, false, 0.05f, 0.6f)]
    [InlineData(true, true, 20, 1.5f)]
    [InlineData(false, false, 20, 1.5f)]
    public void A_ball_deep_in_something_leaves_it_the_nearest_way(bool isFirst, bool isInBall, float half, float place)
    {
        // Stays null when the ball is to come last, and the later ??= then adds it after the thing
        // it is deep in.
        Ear? ear = null;
        if (isFirst)
            ear = Add();
        if (isInBall)
            World.Ball(default, half);
        else
            World.Box(default, new Vector3(half * 2));
        ear ??= Add();
        Step(5, k_step);
        Transform ball = ear.Transform;
        // The centre is off along X alone, so the shortest way out is +X. With half 0.05 and place
        // 0.6 it starts at 0.03 and has to be between 0.031 and 0.15 after five steps.
        Assert.InRange(ball.Position.X, half * place + 0.001f, half * 3);
        Assert.Equal(0, ball.Position.Y, half * 0.001f);
        Assert.Equal(0, ball.Position.Z, half * 0.001f);
        // Being pushed out counts as one unbroken touch, with no end and new beginning while the
        // two still overlap.
        Assert.Single(ear.Begins);
        Assert.Equal(0, ear.Ends);
        Step(500, k_step);
        // Small balls must be nearly clear, at 1.9 halves, while large ones need only have gone 2
        // units: for half 20 and place 0.6 that is min(38, 14) = 14. The upper limit catches a
        // ball that was shot away.
        Assert.InRange(ball.Position.X, MathF.Min(half * 1.9f, half * place + 2), half * 9);

        Ear Add()
        {
            // The ball has the same radius as the thing it is in, so they are clear of each other
            // when the centres are two halves apart.
            SceneObject made = World.Ball(new Vector3(half * place, 0, 0), half).SceneObject;
            made.Add<RigidBody>(body => body.UsesGravity = false);
            return made.Add<Ear>();
        }
    }

    /// <summary>Ways in which a touch ends that the solver doesn't report.</summary>
    public static TheoryData<string, Action<RigidBody, Collider>> Partings => new()
    {
        { "the wall goes", (_, wall) => wall.DestroyNow() },
        { "the wall is switched off", (_, wall) => wall.SceneObject.SetActive(false) },
        { "the wall becomes a trigger", (_, wall) => wall.IsTrigger = true },
        { "the wall changes to a layer that touches nothing", (_, wall) => wall.SceneObject.Layer = 7 },
        { "the toy is taken away", (toy, _) => { toy.IsKinematic = true; toy.Transform.Position = new Vector3(0, 9, 0); } },
    };

    [Theory]
    [MemberData(nameof(Partings))]
    public void A_touch_also_ends_when(string how, Action<RigidBody, Collider> part)
    {
        RigidBody toy = Toy(default, new Vector3(1, 0, 0));
        BoxCollider wall = World.Box(new Vector3(0.15f, 0, 0), new Vector3(0.1f, 1, 1));
        Ear ear = toy.SceneObject.Add<Ear>();
        // The gap is 0.1 - 0.05 = 0.05 and the toy makes 0.02 a step, so ten steps are ample for
        // the touch to begin.
        Step(10, k_step);
        Assert.Single(ear.Begins);
        part(toy, wall);
        Step(3, k_step);
        // Exactly one end: a missing report and a doubled one both fail. The text names the case.
        Assert.True(ear.Ends == 1, how);
        Assert.Single(ear.Begins);
    }

    [Fact]
    public void A_held_thing_keeps_its_touch_without_a_new_beginning()
    {
        RigidBody toy = Toy(default, new Vector3(1, 0, 0));
        RigidBody other = Toy(new Vector3(0.12f, 0, 0));
        Ear ear = other.SceneObject.Add<Ear>();
        Step(3, k_step);
        // The toy turns from a moving body into a held one while it touches, after three steps
        // across a gap of 0.02.
        toy.IsKinematic = true;
        Step(1, k_step);
        for (int i = 0; i < 10; i++)
        {
            toy.MovePosition(toy.Position + new Vector3(0.01f, 0, 0));
            Step(1, k_step);
        }
        // One second beginning is tolerated for the change to a held body, but not one for each of
        // the ten moves.
        Assert.InRange(ear.Begins.Count, 1, 2);
        // The centres are 0.1 apart when the faces meet, so the held toy may sink in by 2 mm at
        // most while it pushes.
        Assert.True(other.Position.X - toy.Position.X > 0.098f);
    }

    [Fact]
    public void Triggers_tell_of_coming_staying_and_leaving()
    {
        BoxCollider water = World.Box(new Vector3(1, 0, 0), Vector3.One, layer: 18);
        water.IsTrigger = true;
        RigidBody fish = Toy(default, new Vector3(1, 0, 0));
        Ear ear = fish.SceneObject.Add<Ear>(), surface = water.SceneObject.Add<Ear>();
        // The water begins at 0.5. After ten steps the fish's front is at 0.2 + 0.05 = 0.25, so
        // nothing may have been told yet.
        Step(10, k_step);
        Assert.Equal(0, ear.TriggerBegins);
        Step(50, k_step);
        // After 60 steps the fish is at 1.2, wholly inside. It went in at about 0.45, so some 37
        // stays are expected, well within the range below.
        Assert.Equal((1, 0), (ear.TriggerBegins, ear.TriggerEnds));
        Assert.InRange(ear.TriggerStays, 10, 50);
        Step(60, k_step);
        Assert.Equal((1, 1), (ear.TriggerBegins, ear.TriggerEnds));
        Assert.Equal((1, 1), (surface.TriggerBegins, surface.TriggerEnds));
        // A trigger reports but doesn't push, so the fish leaves as fast as it came.
        Assert.Equal(1, fish.Velocity.X, 1e-3f);
    }

    /// <summary>
    /// The same ground as a few large triangles and as thousands of small ones, since boxes smaller
    /// than a triangle and boxes across many meet it differently.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(120)]
    public void Small_boxes_come_to_rest_on_a_mesh(int cells)
    {
        Mesh ground = Shapes.Ground(2, cells, (x, z) => 0.01f * MathF.Sin(x * 5));
        World.Place(default).Add<MeshCollider>(c => c.Mesh = ground);
        var toys = new List<RigidBody>();
        // A grid of five by five, 0.1 apart, with each box 0.01 higher than the last so that they
        // land one after another.
        for (int i = 0; i < 25; i++)
            toys.Add(World.Box(new Vector3(i % 5 * 0.1f - 0.2f, 0.4f + i * 0.01f, i / 5 * 0.1f - 0.2f), new Vector3(0.03f)).SceneObject.Add<RigidBody>());
        Step(250, k_step);
        // Half a box is 0.015 and the ground lies between -0.01 and 0.01, so a flat box rests
        // between 0.005 and 0.025. The rest allows for tilting.
        Assert.All(toys, toy => Assert.InRange(toy.Position.Y, 0.004f, 0.035f));
        Assert.All(toys, toy => Assert.True(toy.IsSleeping));
    }

    [Fact]
    public void A_held_mesh_pushes_and_stands_still_again_when_its_body_goes()
    {
        SceneObject ramp = World.Place(default);
        ramp.Add<MeshCollider>(c => c.Mesh = Shapes.Ground(1, 10));
        RigidBody toy = World.Box(new Vector3(0, 0.1f, 0), new Vector3(0.05f)).SceneObject.Add<RigidBody>();
        Step(30, k_step);
        Assert.Equal(0.025f, toy.Position.Y, 0.002f);
        // Gives the mesh that stood fixed until now a held body, while the toy already lies on it.
        RigidBody held = ramp.Add<RigidBody>(body => body.IsKinematic = true);
        for (int i = 1; i <= 50; i++)
        {
            held.MovePosition(new Vector3(0, i * 0.004f, 0));
            Step(1, k_step);
        }
        // Fifty moves of 0.004 lift the ground by 0.2, and the toy must ride up from 0.025 without
        // sinking in or being thrown.
        Assert.Equal(0.225f, toy.Position.Y, 0.005f);
        // Removes the body but not the collider, which has to go on carrying the toy at the height
        // it was lifted to.
        held.DestroyNow();
        Step(50, k_step);
        Assert.Equal(0.225f, toy.Position.Y, 0.005f);
    }

    /// <summary>
    /// Keeps the contacts of beginnings for their details and merely counts the rest. It sits on
    /// the object whose side of the touch it should hear.
    /// </summary>
    private sealed class Ear : Component, I_ContactListener, I_TriggerListener
    {
        internal readonly List<Contact> Begins = [];
        internal int Stays;
        internal int Ends;
        internal int TriggerBegins;
        internal int TriggerStays;
        internal int TriggerEnds;

        public void OnContactBegin(in Contact contact) => Begins.Add(contact);
        public void OnContactStay(in Contact contact) => Stays++;
        public void OnContactEnd(in Contact contact) => Ends++;
        public void OnTriggerBegin(Collider own, Collider other) => TriggerBegins++;
        public void OnTriggerStay(Collider own, Collider other) => TriggerStays++;
        public void OnTriggerEnd(Collider own, Collider other) => TriggerEnds++;
    }
}
