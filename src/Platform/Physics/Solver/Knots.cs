using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// Bodies of many parts can be thrown so deep into each other that their contacts push in all directions: they would shake
/// for ever, and wander. After a while such a pair passes through each other, and is pushed apart until both are free.
/// </summary>
internal sealed class Knots(PhysicsSpace space)
{
    /// <summary>Seconds between two looks for knots.</summary>
    private const float k_betweenLooks = 0.25f;
    private const int k_patience = 3;

    /// <summary>Metres a second at which a knot is led apart, and the part of its turning that a body keeps in a step.</summary>
    private const float k_partingSpeed = 0.6f, k_calming = 0.9f;

    /// <summary>How fast, in its own units a second, the solver leads apart what is two millimetres in each other.</summary>
    private const float k_push = 1;

    private readonly List<(RigidBody Other, JVector Way)> m_pushes = [];
    private readonly Dictionary<(RigidBody, RigidBody), int> m_tight = [];
    private readonly List<(RigidBody, RigidBody)> m_found = [];
    private readonly List<Loose> m_loose = [];
    private float m_toNextLook;

    private readonly record struct Loose(RigidBody A, RigidBody B, float Time);

    /// <summary>Whether two parts pass through each other. The solver asks it from several threads, always between two changes.</summary>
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

    /// <summary>Looks for knots and pushes them apart, before the solver runs.</summary>
    internal void Step(float time)
    {
        for (int i = m_loose.Count - 1; i >= 0; i--)
        {
            (RigidBody a, RigidBody b, float age) = m_loose[i];
            if (!AreTogether(a, b))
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

    private static bool AreTogether(RigidBody a, RigidBody b) =>
        !a.IsKinematic && !b.IsKinematic && a.IsSolid && b.IsSolid && Crowd.AreInEachOther(a, b);

    private void Look()
    {
        m_found.Clear();
        foreach (RigidBody body in space.Bodies)
            if (!body.IsSleeping && !body.IsKinematic && body.Carried.Length > 1)
                FindAround(body);
        foreach ((RigidBody, RigidBody) pair in m_tight.Keys)
            // While they shake, their contacts come and go.
            if (!m_found.Contains(pair) && (pair.Item1.IsSleeping || !AreTogether(pair.Item1, pair.Item2)))
                m_tight.Remove(pair);
        foreach ((RigidBody, RigidBody) pair in m_found)
        {
            int times = m_tight.GetValueOrDefault(pair) + 1;
            m_tight[pair] = times;
            if (times >= k_patience)
                Untie(pair);
        }
    }

    /// <summary>Finds the bodies that push one to one side and back, each because the two are in each other there.</summary>
    private void FindAround(RigidBody body)
    {
        m_pushes.Clear();
        foreach (Arbiter arbiter in body.Solid!.Contacts)
            if (arbiter.Body1 == body.Solid && arbiter.Body2.Tag is RigidBody { IsKinematic: false } other && Pushes(arbiter.Handle.Data, out JVector way))
                m_pushes.Add((other, way));
        for (int i = 1; i < m_pushes.Count; i++)
            for (int k = 0; k < i; k++)
                if (m_pushes[i].Other == m_pushes[k].Other && JVector.Dot(m_pushes[i].Way, m_pushes[k].Way) < 0 && !m_found.Contains((body, m_pushes[i].Other)))
                    m_found.Add((body, m_pushes[i].Other));
    }

    private static bool Pushes(in ContactData contact, out JVector way)
    {
        // What the solver has used: of those that shake, most points are no longer valid after its run.
        uint used = (uint)contact.UsageMask >> 4;
        way = default;
        if ((used & ContactData.MaskContact0) != 0 && contact.Contact0.PenaltyBias > k_push)
            way = contact.Contact0.Normal;
        else if ((used & ContactData.MaskContact1) != 0 && contact.Contact1.PenaltyBias > k_push)
            way = contact.Contact1.Normal;
        else if ((used & ContactData.MaskContact2) != 0 && contact.Contact2.PenaltyBias > k_push)
            way = contact.Contact2.Normal;
        else if ((used & ContactData.MaskContact3) != 0 && contact.Contact3.PenaltyBias > k_push)
            way = contact.Contact3.Normal;
        return way != default;
    }

    private void Untie((RigidBody A, RigidBody B) pair)
    {
        m_tight.Remove(pair);
        m_loose.Add(new Loose(pair.A, pair.B, 0));
        // The solver keeps contacts that it has.
        pair.A.Wait();
        pair.A.Join();
    }

    /// <summary>Pushes two bodies apart. After two seconds it tries another way: a wall may be behind one of them.</summary>
    private static void Push(RigidBody a, RigidBody b, float age)
    {
        Vector3 way = ((b.WorldCenterOfMass - a.WorldCenterOfMass) with { Y = 0 }).NormalisedOrZero();
        if (way == Vector3.Zero)
            way = Vector3.UnitX;
        way = Rotation.FromEuler(0, 90 * (int)(age / 2), 0).Rotate(way);
        float missing = k_partingSpeed - Vector3.Dot(b.Velocity - a.Velocity, way), share = b.Mass / (a.Mass + b.Mass);
        if (missing > 0)
            (a.Velocity, b.Velocity) = (a.Velocity - way * (missing * share), b.Velocity + way * (missing * (1 - share)));
        (a.AngularVelocity, b.AngularVelocity) = (a.AngularVelocity * k_calming, b.AngularVelocity * k_calming);
    }
}
