using Jitter2.Collision;
using Jitter2.DataStructures;
using Jitter2.LinearMath;
using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>
/// Bodies that were put into each other push each other apart, but only a few at a time: hundreds would hold everybody up.
/// The others rest where they are and touch nothing until it is their turn.
/// </summary>
internal sealed class Crowd(PhysicsSpace space)
{
    /// <summary>Bodies at one place that part at once.</summary>
    private const int k_few = 10;

    /// <summary>How often bodies that part at once may be in one another: each of them in all others.</summary>
    private const int k_mostOverlaps = k_few * (k_few - 1);

    /// <summary>Seconds after which those that can't part make room for the next all the same.</summary>
    private const float k_patience = 2;

    /// <summary>Seconds in which a body looks for its way out beside others. Then it rises out of them, at so many metres a second.</summary>
    private const float k_timeAside = 0.5f, k_rising = 0.4f;

    /// <summary>Waiting bodies that are looked at in a step.</summary>
    private const int k_looks = 20;

    /// <summary>Metres, and part of the thinner one's thickness: what lies on something sinks in less.</summary>
    private const float k_leastDepth = 0.002f;
    private const float k_deep = 0.25f;

    private readonly List<RigidBody> m_arrived = [];
    private readonly List<RigidBody> m_waiting = [];
    private readonly List<Leaver> m_parting = [];

    /// <summary>Bodies that touch nothing until they are out of others: in a hand, or while they rise.</summary>
    private readonly List<(RigidBody Body, float Left)> m_passing = [];
    private readonly List<SolidPart> m_near = [];
    private readonly HashSet<RigidBody> m_others = [];
    private readonly Parting m_easing = new();
    private int m_next;

    /// <summary>A body on its way out of others.</summary>
    /// <param name="Left">Seconds until it makes room for the next.</param>
    /// <param name="Others">That it is still deep in.</param>
    /// <param name="IsGentle">A whole heap has to be quick.</param>
    /// <param name="Tried">Seconds for which it has looked for a way out.</param>
    private readonly record struct Leaver(RigidBody Body, float Left, int Others, bool IsGentle, float Tried = 0);

    /// <summary>So many bodies part that even few more give the solver much to do.</summary>
    internal bool IsParting { get; private set; }

    /// <summary>
    /// Notes a body that was put somewhere and may be in others now, or that somebody wants to move: it is the next to
    /// be looked at.
    /// </summary>
    internal void Note(RigidBody body)
    {
        if (body.IsQueued)
            return;
        body.IsQueued = true;
        m_arrived.Add(body);
        if (body.IsWaiting)
            m_waiting.Remove(body);
    }

    internal void Forget(RigidBody body)
    {
        if (body.IsQueued)
            m_arrived.Remove(body);
        body.IsQueued = false;
        if (body.IsWaiting)
            m_waiting.Remove(body);
        EndParting(body);
        EndPassing(body);
        m_easing.Forget(body);
    }

    /// <summary>Decides who takes part, before the solver runs.</summary>
    internal void Step(float time)
    {
        IsParting = false;
        if (m_arrived.Count + m_waiting.Count + m_parting.Count + m_passing.Count == 0)
            return;
        Pass(time);
        int inside = CountParting(time);
        foreach (RigidBody body in m_arrived)
        {
            body.IsQueued = false;
            if (IsOneOfMany(body) || !LetIn(body, ref inside))
                m_waiting.Add(body);
        }
        m_arrived.Clear();
        for (int i = Math.Min(k_looks, m_waiting.Count); i > 0; i--)
        {
            m_next %= m_waiting.Count;
            if (LetIn(m_waiting[m_next], ref inside))
                m_waiting.RemoveAt(m_next);
            else
                m_next++;
            if (m_waiting.Count == 0)
                break;
        }
        IsParting = inside > k_mostOverlaps / 2;
        for (int i = 0; i < m_parting.Count; i++)
        {
            Leaver leaver = m_parting[i];
            if (!leaver.IsGentle)
                continue;
            if (m_waiting.Count > 0)
                m_parting[i] = leaver with { IsGentle = false };
            else
                // The solver has to see each time how deep it is in the others.
                leaver.Body.LookAnew();
        }
    }

    /// <summary>Lets bodies part slowly, in each run of the solver, when it knows what touches.</summary>
    internal void Ease(float time)
    {
        foreach (Leaver leaver in m_parting)
            if (leaver.IsGentle)
                m_easing.Ease(leaver.Body, time);
    }

    /// <summary>After each run of the solver.</summary>
    internal void EndRun() => m_easing.Release();

    /// <summary>Lets those touch others again that are out of them, and lifts the rest.</summary>
    private void Pass(float time)
    {
        for (int i = m_passing.Count - 1; i >= 0; i--)
        {
            (RigidBody body, float left) = m_passing[i];
            if (body.IsQueued)
                continue;
            if (CountAround(body, 0, deep: 0) > 0 || !body.IsKinematic && left > 0 && IsInGround(body, deep: 0))
            {
                if (!body.IsKinematic && !space.IsHeld)
                {
                    body.Rise(k_rising * time);
                    m_passing[i] = (body, left - time);
                }
                continue;
            }
            m_passing.RemoveAt(i);
            body.Join();
            if (body.IsKinematic)
                continue;
            m_parting.Add(new Leaver(body, k_patience, 1, IsGentle: true));
            body.IsParting = true;
        }
    }

    /// <summary>Lets a body rise out of all in which it is, without touching them. It comes down on them again.</summary>
    private void RiseOut(RigidBody body)
    {
        body.Wait();
        (body.Velocity, body.AngularVelocity) = (default, default);
        m_passing.Add((body, k_patience));
    }

    private void EndParting(RigidBody body)
    {
        // In each frame for what is led: without garbage.
        for (int i = body.IsParting ? m_parting.Count - 1 : -1; i >= 0; i--)
            if (m_parting[i].Body == body)
                m_parting.RemoveAt(i);
        body.IsParting = false;
    }

    private void EndPassing(RigidBody body)
    {
        for (int i = m_passing.Count - 1; i >= 0; i--)
            if (m_passing[i].Body == body)
                m_passing.RemoveAt(i);
    }

    private int CountParting(float time)
    {
        int inside = 0;
        for (int i = m_parting.Count - 1; i >= 0; i--)
        {
            Leaver leaver = m_parting[i];
            int others = leaver.Others > 0 && leaver.Left > 0 ? CountAround(leaver.Body, k_mostOverlaps) : 0;
            inside += others;
            float tried = others > 0 && !leaver.Body.IsSleeping && !space.IsHeld ? leaver.Tried + time : leaver.Tried;
            m_parting[i] = leaver with { Left = leaver.Left - time, Others = others, Tried = tried };
            if (leaver.IsGentle && tried > k_timeAside)
            {
                m_parting.RemoveAt(i);
                RiseOut(leaver.Body);
                continue;
            }
            if (leaver.Left > 0 || m_waiting.Count > 0)
                continue;
            leaver.Body.IsParting = false;
            m_parting.RemoveAt(i);
        }
        return inside;
    }

    /// <summary>
    /// Lets a body wait that was made where many others are. New things can't move until they are finished, and most then fall: they needn't all meet before
    /// that.
    /// </summary>
    private bool IsOneOfMany(RigidBody body)
    {
        if (!body.IsKinematic || body.IsSolid || body.IsWaiting || body.IsLed || body.IsInHand || CountAround(body, k_few) <= k_few)
            return false;
        body.Wait();
        return true;
    }

    private bool LetIn(RigidBody body, ref int inside)
    {
        // While nobody parts, even the one that is in all others may begin.
        int room = inside == 0 ? int.MaxValue : Math.Max((k_mostOverlaps - inside) / 2, 0);
        int others = CountAround(body, body.IsKinematic ? 0 : room);
        if (others > room && !body.IsKinematic)
        {
            body.Wait();
            return false;
        }
        EndPassing(body);
        if (others > 0 && !body.IsKinematic && m_waiting.Count == 0 && IsInGround(body))
        {
            // Between the two it would shake, and throw the others about.
            RiseOut(body);
            return true;
        }
        bool passes = body.IsInHand && others > 0;
        body.Join(isSolid: !passes);
        if (passes)
            m_passing.Add((body, 0));
        EndParting(body);
        if (others == 0 || passes)
            return true;
        bool isGentle = others <= k_few && m_waiting.Count == 0;
        // It stays where it is held, and the others part from it.
        if (body.IsKinematic)
            others = 0;
        inside += 2 * others;
        m_parting.Add(new Leaver(body, k_patience, others, isGentle));
        body.IsParting = true;
        return true;
    }

    /// <summary>How many bodies it is deep in; one more than the most is all of them.</summary>
    /// <param name="deep">Part of the thinner one's thickness: what is less deep in it lies on it.</param>
    private int CountAround(RigidBody body, int most, float deep = k_deep)
    {
        Solid solid = body.Solid!;
        // Hands are kinematic too.
        bool countsFixed = body.IsKinematic && !body.IsInHand;
        m_others.Clear();
        foreach (Footing footing in body.Carried)
            foreach (SolidPart part in footing.Parts)
            {
                FindNear(part, solid, out JBoundingBox box);
                foreach (SolidPart other in m_near)
                    if (other.RigidBody!.Tag is RigidBody carrier && carrier != body && (countsFixed || !carrier.IsKinematic) && !m_others.Contains(carrier)
                        && space.Layers.Touch(part.Layer, other.Layer) && !space.Bypasses.Passes(part, other)
                        && IsDeepIn(part, box, solid, other, deep) && m_others.Add(carrier) && m_others.Count > most)
                        return m_others.Count;
            }
        return m_others.Count;
    }

    /// <summary>Whether it is deep in what never moves.</summary>
    private bool IsInGround(RigidBody body, float deep = k_deep)
    {
        Solid solid = body.Solid!;
        foreach (Footing footing in body.Carried)
            foreach (SolidPart part in footing.Parts)
            {
                FindNear(part, solid, out JBoundingBox box);
                foreach (SolidPart other in m_near)
                    if (other.RigidBody!.Tag is not RigidBody && space.Layers.Touch(part.Layer, other.Layer) && IsDeepIn(part, box, solid, other, deep))
                        return true;
            }
        return false;
    }

    private void FindNear(SolidPart part, Solid solid, out JBoundingBox box)
    {
        part.CalculateBoundingBox(solid.Orientation, solid.Position, out box);
        m_near.Clear();
        var sink = new PartSink(m_near);
        space.Solver.DynamicTree.Query(ref sink, box);
    }

    internal static bool AreInEachOther(RigidBody a, RigidBody b)
    {
        (Solid first, Solid second) = (a.Solid!, b.Solid!);
        foreach (Footing footing in a.Carried)
            foreach (SolidPart part in footing.Parts)
            {
                part.CalculateBoundingBox(first.Orientation, first.Position, out JBoundingBox box);
                foreach (Footing otherFooting in b.Carried)
                    foreach (SolidPart other in otherFooting.Parts)
                        if (!JBoundingBox.Disjoint(box, other.WorldBoundingBox)
                            && NarrowPhase.Overlap(part, other, first.Orientation, second.Orientation, first.Position, second.Position))
                            return true;
            }
        return false;
    }

    private static bool IsDeepIn(SolidPart part, in JBoundingBox box, Solid solid, SolidPart other, float deep)
    {
        Solid otherSolid = other.RigidBody!;
        float least = MathF.Max(k_leastDepth, MathF.Min(part.Thickness, other.Thickness) * deep);
        // Saves much where all are at one place, and holds for sizes at which the solver's own test fails.
        if (Vector3.Distance(box.Center.ToMetres(), other.WorldBoundingBox.Center.ToMetres()) < least)
            return true;
        return NarrowPhase.MprEpa(part, other, solid.Orientation, otherSolid.Orientation, solid.Position, otherSolid.Position, out _, out _, out _, out float depth)
            && depth > least * Units.k_perMetre;
    }

    private readonly struct PartSink(List<SolidPart> into) : ISink<IDynamicTreeProxy>
    {
        public void Add(in IDynamicTreeProxy proxy)
        {
            if (proxy is SolidPart part)
                into.Add(part);
        }
    }
}
