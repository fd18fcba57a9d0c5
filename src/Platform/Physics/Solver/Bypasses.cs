using Jitter2.Collision;
using Jitter2.DataStructures;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// What grows or turns in a hand passes through what is beside it: nobody means to sweep that away. What stands on it is carried, and what it is moved
/// against is pushed as ever.
/// </summary>
internal sealed class Bypasses(PhysicsSpace space)
{
    /// <summary>Metres around a thing within which it may reach others in a step.</summary>
    private const float k_reach = 0.01f;

    private readonly List<(RigidBody Held, RigidBody Other)> m_pairs = [];
    private readonly List<RigidBody> m_changing = [];
    private readonly List<RigidBody> m_beside = [];

    /// <summary>Notes that a body grows or turns in a hand, in this step.</summary>
    internal void Note(RigidBody held)
    {
        if (!m_changing.Contains(held))
            m_changing.Add(held);
    }

    internal void Forget(RigidBody body)
    {
        m_changing.Remove(body);
        m_pairs.RemoveAll(pair => pair.Held == body || pair.Other == body);
    }

    /// <summary>Whether two parts pass through each other. The solver asks it from several threads, always between two changes.</summary>
    internal bool Passes(SolidPart a, SolidPart b)
    {
        foreach ((RigidBody held, RigidBody other) in m_pairs)
            if (a.RigidBody == held.Solid && b.RigidBody == other.Solid || a.RigidBody == other.Solid && b.RigidBody == held.Solid)
                return true;
        return false;
    }

    /// <summary>Finds out who passes through whom, before the solver runs.</summary>
    internal void Step()
    {
        for (int i = m_pairs.Count - 1; i >= 0; i--)
            if (!m_changing.Contains(m_pairs[i].Held) && !AreTogether(m_pairs[i]))
            {
                m_pairs[i].Other.LookAnew();
                m_pairs.RemoveAt(i);
            }
        foreach (RigidBody held in m_changing)
            if (held.IsSolid)
                PassOthers(held);
        m_changing.Clear();
    }

    private static bool AreTogether((RigidBody Held, RigidBody Other) pair) =>
        pair.Held is { IsInHand: true, IsKinematic: true, IsSolid: true } && pair.Other.IsSolid && Crowd.AreInEachOther(pair.Held, pair.Other);

    private void PassOthers(RigidBody held)
    {
        FindBeside(held);
        bool hadContact = false;
        foreach (RigidBody other in m_beside)
        {
            if (m_pairs.Contains((held, other)))
                continue;
            m_pairs.Add((held, other));
            foreach (Arbiter arbiter in other.Solid!.Contacts)
                hadContact |= arbiter.Body1 == held.Solid || arbiter.Body2 == held.Solid;
        }
        // The solver keeps contacts that it has.
        if (hadContact)
            held.DropContacts();
    }

    private void FindBeside(RigidBody held)
    {
        m_beside.Clear();
        var margin = new JVector(k_reach * Units.k_perMetre);
        foreach (Footing footing in held.Carried)
            foreach (SolidPart part in footing.Parts)
            {
                part.CalculateBoundingBox(held.Solid!.Orientation, held.Solid.Position, out JBoundingBox box);
                var sink = new BodySink(held, box.Center.Y, m_beside);
                space.Solver.DynamicTree.Query(ref sink, new JBoundingBox(box.Min - margin, box.Max + margin));
            }
    }

    /// <param name="middle">Height above which whoever has his foot there stands on it.</param>
    private readonly struct BodySink(RigidBody held, float middle, List<RigidBody> into) : ISink<IDynamicTreeProxy>
    {
        public void Add(in IDynamicTreeProxy proxy)
        {
            if (proxy is SolidPart { RigidBody.Tag: RigidBody { IsKinematic: false } body } && body != held && FootOf(body) < middle && !into.Contains(body))
                into.Add(body);
        }

        private static float FootOf(RigidBody body)
        {
            float foot = float.MaxValue;
            foreach (Footing footing in body.Carried)
                foreach (SolidPart part in footing.Parts)
                    foot = MathF.Min(foot, part.WorldBoundingBox.Min.Y);
            return foot;
        }
    }
}
