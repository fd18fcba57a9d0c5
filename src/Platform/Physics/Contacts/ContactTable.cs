using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Jitter2.Dynamics;
using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>Which colliders touch. The solver counts pairs of shapes; listeners hear of pairs of colliders.</summary>
internal sealed class ContactTable(PhysicsSpace space)
{
    private readonly Dictionary<(Collider, Collider), Touch> m_touches = [];

    /// <summary>Pairs that began to touch since the listeners were told last, or ceased to.</summary>
    private readonly List<(Collider, Collider)> m_changed = [];

    private readonly List<RigidBody> m_recast = [];
    private readonly List<I_ContactListener> m_listeners = [];
    private readonly List<(Collider, Collider, Touch)> m_news = [];

    internal Surfaces Surfaces { get; } = new(space);

    internal void Watch(Solid solid)
    {
        solid.BeginCollide += arbiter =>
        {
            if (IsFirstToTell(arbiter, solid))
                Begin(arbiter);
        };
        solid.EndCollide += arbiter =>
        {
            if (IsFirstToTell(arbiter, solid))
                End(arbiter);
        };
    }

    /// <summary>Ends all contacts of a collider that leaves the solver, which tells nobody of it.</summary>
    internal void Forget(Collider collider)
    {
        foreach (Collider other in collider.Footing.Touched)
        {
            CollectionsMarshal.GetValueRefOrNullRef(m_touches, Pair(collider, other)).Shapes = 0;
            m_changed.Add(Pair(collider, other));
        }
    }

    /// <summary>Has the contacts of a body looked at that turned kinematic or back: the solver quietly drops or keeps them.</summary>
    internal void NoteRecast(RigidBody body) => m_recast.Add(body);

    /// <summary>
    /// Works out the friction of a body's standing contacts, which differs once they slide and may have been changed. Plain surfaces have one value for good.
    /// </summary>
    internal void Rub(RigidBody body)
    {
        foreach (Arbiter arbiter in body.Solid!.Contacts)
        {
            if (!IsFirstToTell(arbiter, body.Solid))
                continue;
            (Collider? a, Collider? b) = Find(arbiter);
            if (a is not null && b is not null && (a.Material ?? b.Material) is not null)
                Surfaces.Rub(arbiter, a.Material ?? PhysicMaterial.Plain, b.Material ?? PhysicMaterial.Plain);
        }
    }

    /// <summary>Tells the listeners what happened in the step.</summary>
    internal void Tell()
    {
        Recount();
        m_listeners.Clear();
        space.World.FindAll(m_listeners);
        foreach (I_ContactListener listener in m_listeners)
            GatherNews(((Component)listener).SceneObject);
        ForgetEnded();
        foreach ((Collider a, Collider b, Touch touch) in m_news)
        {
            Tell(new Contact(a, b, touch.Point, touch.RelativeVelocity), touch);
            Tell(new Contact(b, a, touch.Point, -touch.RelativeVelocity), touch);
        }
        m_news.Clear();
    }

    private void Begin(Arbiter arbiter)
    {
        (Collider? a, Collider? b) = Find(arbiter);
        if (a is null || b is null)
            return;
        PhysicMaterial first = a.Material ?? PhysicMaterial.Plain, second = b.Material ?? PhysicMaterial.Plain;
        Surfaces.Meet(arbiter, first, second);
        ref Touch touch = ref CollectionsMarshal.GetValueRefOrAddDefault(m_touches, Pair(a, b), out bool isKnown);
        touch.Shapes++;
        if (isKnown)
            return;
        m_changed.Add(Pair(a, b));
        a.Footing.Touched.Add(b);
        b.Footing.Touched.Add(a);
        touch.IsNew = true;
        touch.Point = (arbiter.Body1.Position + arbiter.Handle.Data.Contact0.RelativePosition1).ToMetres();
        touch.RelativeVelocity = VelocityAt(Pair(a, b).Item2, touch.Point) - VelocityAt(Pair(a, b).Item1, touch.Point);
    }

    private void End(Arbiter arbiter)
    {
        (Collider? a, Collider? b) = Find(arbiter);
        if (a is null || b is null)
            return;
        ref Touch touch = ref CollectionsMarshal.GetValueRefOrNullRef(m_touches, Pair(a, b));
        if (!Unsafe.IsNullRef(ref touch) && touch.Shapes > 0 && --touch.Shapes == 0)
            m_changed.Add(Pair(a, b));
    }

    private void Recount()
    {
        foreach (RigidBody body in m_recast)
        {
            if (body.Solid is null)
                continue;
            foreach (Footing footing in body.Carried)
                Forget(footing.Collider);
            foreach (Arbiter arbiter in body.Solid.Contacts)
                if (Find(arbiter) is var (a, b) && a is not null && b is not null && m_touches.ContainsKey(Pair(a, b)))
                    CollectionsMarshal.GetValueRefOrNullRef(m_touches, Pair(a, b)).Shapes++;
        }
        m_recast.Clear();
    }

    /// <summary>Gathers news of whatever touches the colliders on an object, or those that its body carries.</summary>
    private void GatherNews(SceneObject listening)
    {
        foreach (Component component in listening.Components)
            if (component is Collider collider)
                GatherNews(collider);
            else if (component is RigidBody body)
                foreach (Footing footing in body.Carried)
                    GatherNews(footing.Collider);
    }

    private void GatherNews(Collider collider)
    {
        foreach (Collider other in collider.Footing.Touched)
        {
            (Collider, Collider) pair = Pair(collider, other);
            ref Touch touch = ref CollectionsMarshal.GetValueRefOrNullRef(m_touches, pair);
            if (touch.ToldIn == space.StepCount)
                continue;
            touch.ToldIn = space.StepCount;
            m_news.Add((pair.Item1, pair.Item2, touch));
        }
    }

    private void ForgetEnded()
    {
        foreach ((Collider a, Collider b) in m_changed)
        {
            ref Touch touch = ref CollectionsMarshal.GetValueRefOrNullRef(m_touches, (a, b));
            if (Unsafe.IsNullRef(ref touch))
                continue;
            touch.IsNew = false;
            if (touch.Shapes > 0)
                continue;
            m_touches.Remove((a, b));
            a.Footing.Touched.Remove(b);
            b.Footing.Touched.Remove(a);
        }
        m_changed.Clear();
    }

    private static void Tell(in Contact contact, in Touch touch)
    {
        SceneObject own = contact.Own.SceneObject;
        TellAt(own, contact, touch);
        if (contact.Own.Body?.SceneObject is { } body && body != own)
            TellAt(body, contact, touch);
    }

    private static void TellAt(SceneObject sceneObject, in Contact contact, in Touch touch)
    {
        foreach (Component component in sceneObject.Components)
        {
            if (component is not I_ContactListener listener || !component.IsActiveAndEnabled)
                continue;
            try
            {
                if (touch.IsNew)
                    listener.OnContactBegin(contact);
                if (touch.Shapes > 0)
                    listener.OnContactStay(contact);
                else
                    listener.OnContactEnd(contact);
            }
            catch (Exception e)
            {
                Log.Error($"{component} failed in a contact", e);
            }
        }
    }

    /// <summary>Whether a contact is to be looked at from this body. Two moving bodies both report it; a fixed one reports nothing.</summary>
    private static bool IsFirstToTell(Arbiter arbiter, Solid solid) => solid == arbiter.Body1 || arbiter.Body1.Tag is not RigidBody;

    private static (Collider? A, Collider? B) Find(Arbiter arbiter)
    {
        ArbiterKey key = arbiter.Handle.Data.Key;
        return (Find(arbiter.Body1, key), Find(arbiter.Body2, key));
    }

    private static Collider? Find(Solid solid, ArbiterKey key) => solid.Tag switch
    {
        Collider collider => collider,
        RigidBody body => body.FindCarried(key.Key1) ?? body.FindCarried(key.Key2),
        _ => null,
    };

    private static Vector3 VelocityAt(Collider collider, Vector3 point) => collider.Footing.Carrier is { } body
        ? body.VelocityBefore.ToMetres() + Vector3.Cross(body.SpinBefore.Plain(), point - body.Solid!.Position.ToMetres())
        : Vector3.Zero;

    private static (Collider, Collider) Pair(Collider a, Collider b) => a.Serial < b.Serial ? (a, b) : (b, a);

    private struct Touch
    {
        /// <summary>How many pairs of shapes touch; none means that it is over.</summary>
        internal int Shapes;

        internal bool IsNew;

        /// <summary>The last step that was told of to anybody.</summary>
        internal int ToldIn;

        internal Vector3 Point;

        /// <summary>Speed of the second body, seen from the first.</summary>
        internal Vector3 RelativeVelocity;
    }
}
