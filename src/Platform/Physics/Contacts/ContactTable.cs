using System.Runtime.InteropServices;
using Jitter2.Dynamics;
using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>Which colliders touch. The solver counts pairs of shapes; listeners hear of pairs of colliders.</summary>
internal sealed class ContactTable(PhysicsSpace space)
{
    private readonly Dictionary<(Collider, Collider), Touch> m_touches = [];
    private readonly List<(Collider, Collider)> m_ended = [];
    private readonly List<RigidBody> m_recast = [];
    private readonly List<I_ContactListener> m_listeners = [];
    private readonly HashSet<SceneObject> m_listening = [];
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

    /// <summary>Out of the solver, which then tells nobody that its contacts ended.</summary>
    internal void Forget(Collider collider)
    {
        foreach (Collider other in collider.Footing.Touched)
            CollectionsMarshal.GetValueRefOrNullRef(m_touches, Pair(collider, other)).Shapes = 0;
    }

    /// <summary>The solver quietly drops or keeps the contacts of a body that turns kinematic or back.</summary>
    internal void NoteRecast(RigidBody body) => m_recast.Add(body);

    /// <summary>
    /// Friction of standing contacts, which differs once they slide and may have been changed. Plain surfaces have one
    /// value for good.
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
        FindListeners();
        foreach (((Collider, Collider) pair, Touch touch) in m_touches)
        {
            if (touch.Shapes <= 0)
                m_ended.Add(pair);
            if (IsHeard(pair.Item1) || IsHeard(pair.Item2))
                m_news.Add((pair.Item1, pair.Item2, touch));
            if (touch.IsNew)
                CollectionsMarshal.GetValueRefOrNullRef(m_touches, pair).IsNew = false;
        }
        foreach ((Collider a, Collider b) in m_ended)
        {
            m_touches.Remove((a, b));
            a.Footing.Touched.Remove(b);
            b.Footing.Touched.Remove(a);
        }
        m_ended.Clear();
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
        if (!System.Runtime.CompilerServices.Unsafe.IsNullRef(ref touch) && touch.Shapes > 0)
            touch.Shapes--;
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

    private void FindListeners()
    {
        m_listeners.Clear();
        m_listening.Clear();
        space.World.FindAll(m_listeners);
        foreach (I_ContactListener listener in m_listeners)
            m_listening.Add(((Component)listener).SceneObject);
    }

    private bool IsHeard(Collider collider) => m_listening.Count > 0
        && (m_listening.Contains(collider.SceneObject) || (collider.Footing.Carrier is { } body && m_listening.Contains(body.SceneObject)));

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

    /// <summary>Two moving bodies both report a contact; a fixed one reports nothing.</summary>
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
        internal Vector3 Point;

        /// <summary>Of the second, seen from the first.</summary>
        internal Vector3 RelativeVelocity;
    }
}
