using Jitter2.Dynamics;

namespace Platform.Physics;

/// <summary>
/// Bodies of many parts can be thrown so deep into each other that their contacts push in all directions: they would shake
/// for ever, and wander. After a while such a pair passes through each other, and is pushed apart until both are free.
/// </summary>
internal sealed class Knots(PhysicsSpace space)
{
    /// <summary>Seconds.</summary>
    private const float k_betweenLooks = 0.25f;
    private const int k_patience = 3;

    /// <summary>Metres a second, and the part of its turning that a body keeps in a step.</summary>
    private const float k_speed = 0.6f, k_calming = 0.9f;

    private readonly Dictionary<(RigidBody, RigidBody), int> m_tight = [];
    private readonly List<(RigidBody, RigidBody)> m_found = [];
    private readonly List<Loose> m_loose = [];
    private float m_toNextLook;

    private readonly record struct Loose(RigidBody A, RigidBody B, float Time);

    /// <summary>The solver asks it from several threads, always between two changes.</summary>
    internal bool Passes(SolidPart a, SolidPart b)
    {
        if (m_loose.Count == 0)
            return false;
        foreach (Loose pair in m_loose)
            if (a.RigidBody == pair.A.Solid && b.RigidBody == pair.B.Solid || a.RigidBody == pair.B.Solid && b.RigidBody == pair.A.Solid)
                return true;
        return false;
    }

    internal void Forget(RigidBody body) => m_loose.RemoveAll(pair => pair.A == body || pair.B == body);

    /// <summary>Before the solver runs.</summary>
    internal void Step(float time)
    {
        for (int i = m_loose.Count - 1; i >= 0; i--)
        {
            (RigidBody a, RigidBody b, float age) = m_loose[i];
            if (a.IsKinematic || b.IsKinematic || !a.IsSolid || !b.IsSolid || !Crowd.AreInEachOther(a, b, areDeep: false))
            {
                m_loose.RemoveAt(i);
                continue;
            }
            Push(a, b, age);
            m_loose[i] = new Loose(a, b, age + time);
        }
        m_toNextLook -= time;
        if (m_toNextLook > 0)
            return;
        m_toNextLook = k_betweenLooks;
        Look();
    }

    private void Look()
    {
        m_found.Clear();
        foreach (RigidBody body in space.Bodies)
            if (!body.IsSleeping && !body.IsKinematic && body.Carried.Length > 1)
                FindAround(body);
        foreach ((RigidBody, RigidBody) pair in m_tight.Keys)
            if (!m_found.Contains(pair))
                m_tight.Remove(pair);
        foreach ((RigidBody, RigidBody) pair in m_found)
        {
            int times = m_tight.GetValueOrDefault(pair) + 1;
            m_tight[pair] = times;
            if (times >= k_patience)
                Untie(pair);
        }
    }

    /// <summary>Whose contacts push it to one side and back, and not only because it lies in something.</summary>
    private void FindAround(RigidBody body)
    {
        foreach (Arbiter arbiter in body.Solid!.Contacts)
        {
            if (arbiter.Body1 != body.Solid || arbiter.Body2.Tag is not RigidBody { IsKinematic: false } other || m_found.Contains((body, other)))
                continue;
            var normal = arbiter.Handle.Data.Contact0.Normal;
            foreach (Arbiter second in body.Solid.Contacts)
            {
                if (second.Body2 != arbiter.Body2 || Jitter2.LinearMath.JVector.Dot(second.Handle.Data.Contact0.Normal, normal) >= 0)
                    continue;
                if (Crowd.AreInEachOther(body, other, areDeep: true))
                    m_found.Add((body, other));
                break;
            }
        }
    }

    private void Untie((RigidBody A, RigidBody B) pair)
    {
        m_tight.Remove(pair);
        m_loose.Add(new Loose(pair.A, pair.B, 0));
        // The solver keeps contacts that it has.
        pair.A.Wait();
        pair.A.Join();
    }

    /// <summary>After two seconds it tries another way: a wall may be behind one of them.</summary>
    private static void Push(RigidBody a, RigidBody b, float age)
    {
        Vector3 way = ((b.WorldCenterOfMass - a.WorldCenterOfMass) with { Y = 0 }).NormalisedOrZero();
        if (way == Vector3.Zero)
            way = Vector3.UnitX;
        way = Rotation.FromEuler(0, 90 * (int)(age / 2), 0).Rotate(way);
        float missing = k_speed - Vector3.Dot(b.Velocity - a.Velocity, way), share = b.Mass / (a.Mass + b.Mass);
        if (missing > 0)
            (a.Velocity, b.Velocity) = (a.Velocity - way * (missing * share), b.Velocity + way * (missing * (1 - share)));
        (a.AngularVelocity, b.AngularVelocity) = (a.AngularVelocity * k_calming, b.AngularVelocity * k_calming);
    }
}
