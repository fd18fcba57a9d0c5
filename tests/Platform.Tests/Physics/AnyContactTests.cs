/*
 * Drops boxes onto a floor for 300 frames while changing, moving and destroying them at random,
 * and checks that contact and trigger events come in order for each pair of colliders. An Ear on
 * each object passes its events to Hear, which compares them with the last one kept for that pair.
 * Hear sometimes calls Meddle itself, so objects also change in the middle of an event. In the end
 * the colliders are destroyed and no touch of a living object may remain open.
 */
using System.Numerics;
using Platform.Physics;

namespace Platform.Tests.Physics;

/// <summary>Things that fall onto each other and are changed, moved and destroyed in the middle of it.</summary>
public sealed class AnyContactTests : WorldTest
{
    /// <summary>
    /// The last event of each ordered pair, own collider first. A pair that is missing has not
    /// begun or has ended. Two objects with an Ear each give two entries, one from either side.
    /// </summary>
    private readonly Dictionary<(Collider, Collider), string> m_touching = [];
    private readonly Dictionary<(Collider, Collider), string> m_inside = [];
    private Random m_random = new(1);
    /// <summary>
    /// Counts the events, so that the test cannot pass because nothing was heard.
    /// </summary>
    private int m_heard;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Every_touch_has_one_beginning_and_one_end(int seed)
    {
        using World.Visit visit = World.Enter();
        m_random = new Random(seed);
        World.Physics.SetLayersCollide(1, 1);
        World.Physics.SetLayersCollide(1, 2);
        // The floor has an Ear as well, so it can be picked, changed and destroyed like any box.
        World.Box(new Vector3(0, -0.5f, 0), new Vector3(2, 1, 2), 1).SceneObject.Add<Ear>(Prepare);
        for (int frame = 0; frame < 300; frame++)
        {
            List<Ear> all = World.FindAll<Ear>();
            // New boxes come only while fewer than 25 are found, which makes up for those
            // destroyed and keeps the heap small.
            if (all.Count < 25)
                Drop();
            if (m_random.Next(2) == 0)
                Meddle(all[m_random.Next(all.Count)].SceneObject);
            Step(1, 0.02f);
        }
        Assert.True(m_heard > 100, $"{m_heard}");
        // Taking the colliders away has to end each touch still open, also for inactive objects.
        // The two steps after it leave time for the last events.
        foreach (Ear ear in World.FindAll<Ear>(inactiveToo: true))
            ear.SceneObject.Get<Collider>()?.DestroyNow();
        Step(2, 0.02f);
        // Entries of destroyed objects may stay, since their Ear went with them and could not hear
        // the end.
        Assert.DoesNotContain(m_touching, pair => pair.Key.Item1.SceneObject.IsAlive());
        Assert.DoesNotContain(m_inside, pair => pair.Key.Item1.SceneObject.IsAlive());
    }

    private void Prepare(Ear ear) => ear.m_test = this;

    /// <summary>
    /// Drops a 15 cm box from just above the floor on layer 1 or 2. One in eight is a trigger, and
    /// one in five gets no body and stays where it is.
    /// </summary>
    private void Drop()
    {
        BoxCollider box = World.Box(new Vector3(m_random.NextSingle() - 0.5f, 0.3f, m_random.NextSingle() - 0.5f), new Vector3(0.15f), m_random.Next(1, 3));
        box.IsTrigger = m_random.Next(8) == 0;
        box.SceneObject.Add<Ear>(Prepare);
        if (m_random.Next(5) > 0)
            box.SceneObject.Add<RigidBody>();
    }

    private void Meddle(SceneObject thing)
    {
        // Hear may pass an object that an earlier change has already destroyed.
        if (!thing.IsAlive())
            return;
        List<Ear> all = World.FindAll<Ear>();
        // One of fourteen changes; where a guard fails, nothing happens. Destroy and DestroyNow
        // are both tried, on the whole object, while its collider and body are only taken off at
        // once.
        switch (m_random.Next(14))
        {
            case 0: thing.Destroy(); break;
            case 1: thing.DestroyNow(); break;
            case 2: thing.Get<Collider>()?.DestroyNow(); break;
            case 3: thing.Get<RigidBody>()?.DestroyNow(); break;
            case 4 when thing.Get<RigidBody>() is null: thing.Add<RigidBody>(); break;
            case 5 when thing.Get<RigidBody>() is { } body: body.IsKinematic = !body.IsKinematic; break;
            case 6 when thing.Get<Collider>() is { } collider: collider.IsTrigger = !collider.IsTrigger; break;
            case 7 when thing.Get<Collider>() is { } collider: collider.IsEnabled = !collider.IsEnabled; break;
            case 8: thing.Layer = m_random.Next(0, 3); break;
            // A parent that hangs below the thing itself is turned down, as it would close a loop
            // in the tree.
            case 9 when all[m_random.Next(all.Count)].SceneObject is var parent && !parent.IsBelow(thing): thing.SetParent(parent); break;
            case 10: thing.SetParent(null); break;
            case 11: thing.Transform.Position = new Vector3(m_random.NextSingle() - 0.5f, 0.2f, 0); break;
            case 12: thing.Transform.LocalScale = new Vector3(0.5f + m_random.NextSingle()); break;
            case 13 when thing.Get<BoxCollider>() is { } box: box.Size = new Vector3(0.1f + m_random.NextSingle() * 0.1f); break;
        }
    }

    private void Hear(Dictionary<(Collider, Collider), string> touches, Collider own, Collider other, string what)
    {
        m_heard++;
        string before = touches.GetValueOrDefault((own, other), "End");
        // Begin must follow End, and Stay and End must not. Stay after End gives false != true and
        // is logged; so does a second Begin, with true != false.
        if (what == "Begin" != (before == "End"))
            Platform.Log.Error($"{what} after {before}");
        if (what == "End")
            touches.Remove((own, other));
        else
            touches[(own, other)] = what;
        // Comes last because Meddle may destroy a collider and bring further events for the same
        // pair, which must find the entry up to date.
        if (m_random.Next(40) == 0)
            Meddle(m_random.Next(2) == 0 ? own.SceneObject : other.SceneObject);
    }

    private sealed class Ear : Component, I_ContactListener, I_TriggerListener
    {
        public AnyContactTests m_test = null!;

        public void OnContactBegin(in Contact contact) => Tell(m_test.m_touching, contact.Own, contact.Other, "Begin");
        public void OnContactStay(in Contact contact) => Tell(m_test.m_touching, contact.Own, contact.Other, "Stay");
        public void OnContactEnd(in Contact contact) => Tell(m_test.m_touching, contact.Own, contact.Other, "End");
        public void OnTriggerBegin(Collider own, Collider other) => Tell(m_test.m_inside, own, other, "Begin");
        public void OnTriggerStay(Collider own, Collider other) => Tell(m_test.m_inside, own, other, "Stay");
        public void OnTriggerEnd(Collider own, Collider other) => Tell(m_test.m_inside, own, other, "End");

        /// <summary>A body hears of its children's touches too; each touch is followed where it happens.</summary>
        private void Tell(Dictionary<(Collider, Collider), string> touches, Collider own, Collider other, string what)
        {
            // Without this a child's touch would be told by its own Ear and by that of the body
            // above it, and the second Begin would count as an error.
            if (own.SceneObject == SceneObject)
                m_test.Hear(touches, own, other, what);
        }
    }
}
