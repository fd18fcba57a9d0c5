using Jitter2.Collision;
using Jitter2.DataStructures;

namespace Platform.Physics;

public sealed partial class PhysicsSpace
{
    private readonly ColliderTrees m_trees = new();
    private readonly List<Collider> m_moved = [];
    private readonly List<Collider> m_candidates = [];
    private readonly DynamicTree.RayCastFilterPre m_rayFilter;
    private readonly DynamicTree.SweepCastFilterPre m_sweepFilter;
    private Question m_question;

    internal GroundNews News { get; } = new();

    /// <summary>How far the sweep has come that is under way, in multiples of its direction.</summary>
    internal float SweepLength { get; private set; }

    /// <summary>The nearest hit. Colliders that the ray starts in are passed.</summary>
    public bool Raycast(Ray ray, float length, out RayHit hit, int mask = k_allLayers, bool triggers = true, Predicate<Collider>? filter = null)
    {
        hit = default;
        if (!IsSound(ray, length))
            return false;
        Refresh();
        m_question = new Question(triggers, filter);
        if (!m_trees.RayCast(ray.Origin.ToUnits(), ray.Direction.ToUnits(), MathF.Min(length, Intake.k_reach), mask, m_rayFilter, out DynamicTree.RayCastResult nearest))
            return false;
        hit = new RayHit(((ColliderProxy)nearest.Entity!).Collider, ray.At(nearest.Lambda), nearest.Normal.Plain(), nearest.Lambda);
        return true;
    }

    /// <summary>The first thing that a ball meets on its way; the distance is that of its middle.</summary>
    public bool SphereCast(Ray ray, float radius, float length, out RayHit hit, int mask = k_allLayers, bool triggers = true, Predicate<Collider>? filter = null)
    {
        hit = default;
        return radius is > 0 and < Intake.k_reach
            && Sweep(SupportPrimitives.CreateSphere(radius * Units.k_perMetre), Quaternion.Identity, ray, length, mask, new Question(triggers, filter), out hit);
    }

    /// <summary>The first thing that a box meets on its way; the distance is that of its middle.</summary>
    public bool BoxCast(Ray ray, Vector3 halfSize, Quaternion rotation, float length, out RayHit hit, int mask = k_allLayers, bool triggers = true,
        Predicate<Collider>? filter = null)
    {
        hit = default;
        return halfSize.IsInReach() && rotation.IsFinite()
            && Sweep(MakeBox(halfSize), rotation, ray, length, mask, new Question(triggers, filter), out hit);
    }

    /// <summary>Fills the span with what it has room for, in order of creation, and answers how many.</summary>
    public int OverlapSphere(Vector3 center, float radius, Span<Collider?> results, int mask = k_allLayers, bool triggers = true)
    {
        if (!center.IsInReach() || !(radius is > 0 and < Intake.k_reach))
            return 0;
        SupportPrimitives.Sphere sphere = SupportPrimitives.CreateSphere(radius * Units.k_perMetre);
        return Overlap(sphere, Quaternion.Identity, center, new Bounds(center, new Vector3(radius)), results, mask, triggers);
    }

    /// <summary>The round body between two points, which may be the same.</summary>
    public int OverlapCapsule(Vector3 a, Vector3 b, float radius, Span<Collider?> results, int mask = k_allLayers, bool triggers = true)
    {
        float half = Vector3.Distance(a, b) / 2;
        if (half < 1e-4f)
            return OverlapSphere(a, radius, results, mask, triggers);
        if (!a.IsInReach() || !b.IsInReach() || !(radius is > 0 and < Intake.k_reach))
            return 0;
        SupportPrimitives.Capsule capsule = SupportPrimitives.CreateCapsule(radius * Units.k_perMetre, half * Units.k_perMetre);
        Bounds reach = Bounds.FromMinMax(Vector3.Min(a, b), Vector3.Max(a, b)).Grown(radius);
        return Overlap(capsule, Rotation.FromTo(Vector3.UnitY, b - a), (a + b) / 2, reach, results, mask, triggers);
    }

    public int OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, Span<Collider?> results, int mask = k_allLayers, bool triggers = true)
    {
        if (!center.IsInReach() || !halfSize.IsInReach() || !rotation.IsFinite())
            return 0;
        Bounds reach = new Bounds(Vector3.Zero, Vector3.Abs(halfSize)).Transformed(Matrix4x4.CreateFromQuaternion(rotation));
        return Overlap(MakeBox(halfSize), rotation, center, reach with { Center = center }, results, mask, triggers);
    }

    /// <summary>Adds every collider whose box meets the given one, and some that only come close.</summary>
    private void FindNear(Bounds reach, int mask, List<Collider> into)
    {
        Refresh();
        FindNearAtOnce(reach, mask, into);
    }

    /// <summary>Adds the colliders near a box, while the tree is up to date and nothing moves.</summary>
    [AnyThread]
    internal void FindNearAtOnce(Bounds reach, int mask, List<Collider> into)
    {
        var sink = new CandidateSink(into);
        m_trees.Query(ref sink, reach.ToUnits(), mask);
    }

    /// <summary>Adds every collider that a given one reaches into.</summary>
    internal void OverlapCollider(Collider collider, List<Collider> into)
    {
        Bounds box = collider.WorldBounds;
        if (collider.Convex is not { } shape)
            return;
        FindNear(box, k_allLayers, m_candidates);
        foreach (Collider candidate in m_candidates)
            if (candidate != collider && candidate.IsAlive() && candidate.Overlaps(shape, collider.Turn.ToJitter(), collider.Place.ToUnits()))
                into.Add(candidate);
        m_candidates.Clear();
    }

    /// <summary>A flat one gets a little thickness.</summary>
    private static SupportPrimitives.Box MakeBox(Vector3 halfSize) =>
        SupportPrimitives.CreateBox(Vector3.Max(Vector3.Abs(halfSize), new Vector3(Collider.k_thinnest)).ToUnits());

    private bool Sweep<T>(in T body, Quaternion turn, Ray ray, float length, int mask, in Question question, out RayHit hit) where T : ISupportMappable
    {
        hit = default;
        if (!IsSound(ray, length))
            return false;
        Refresh();
        m_question = question;
        SweepLength = MathF.Min(length, Intake.k_reach);
        if (!m_trees.SweepCast(body, turn.ToJitter(), ray.Origin.ToUnits(), ray.Direction.ToUnits(), SweepLength, mask, m_sweepFilter,
            out DynamicTree.SweepCastResult nearest))
            return false;
        hit = new RayHit(((ColliderProxy)nearest.Entity!).Collider, nearest.PointB.ToMetres(), -nearest.Normal.Plain(), nearest.Lambda);
        return true;
    }

    private int Overlap<T>(in T body, Quaternion turn, Vector3 place, Bounds reach, Span<Collider?> results, int mask, bool triggers) where T : ISupportMappable
    {
        var question = new Question(triggers, null);
        FindNear(reach, mask, m_candidates);
        int count = 0;
        foreach (Collider candidate in m_candidates)
        {
            if (!question.Allows(candidate) || !candidate.Overlaps(body, turn.ToJitter(), place.ToUnits()))
                continue;
            if (count == results.Length)
                break;
            // The tree's own order changes with every move.
            int at = count++;
            for (; at > 0 && results[at - 1]!.Serial > candidate.Serial; at--)
                results[at] = results[at - 1];
            results[at] = candidate;
        }
        m_candidates.Clear();
        return count;
    }

    private static bool IsSound(Ray ray, float length) => length > 0 && ray.Origin.IsInReach() && ray.Direction.LengthSquared() is > 0.5f and < 2;

    /// <summary>Brings what moved since the last question to its present place.</summary>
    private void Refresh()
    {
        foreach (Collider collider in m_moved)
        {
            collider.Proxy.IsQueued = false;
            if (!collider.Proxy.IsListed)
                continue;
            if (collider.Proxy.Refresh() || collider.Proxy.Layer != collider.SceneObject.Layer)
            {
                m_trees.Update(collider.Proxy);
                News.Add(collider.Proxy.WorldBoundingBox);
            }
        }
        m_moved.Clear();
    }

    internal void Add(Collider collider)
    {
        collider.Proxy.Refresh();
        collider.Proxy.IsListed = true;
        m_trees.Add(collider.Proxy);
        News.Add(collider.Proxy.WorldBoundingBox);
        NoteUnsettled(collider);
    }

    internal void Remove(Collider collider)
    {
        collider.Proxy.IsListed = false;
        m_trees.Remove(collider.Proxy);
        News.Add(collider.Proxy.WorldBoundingBox);
        collider.Footing.Lift();
    }

    internal void NoteMoved(Collider collider)
    {
        NoteUnsettled(collider);
        NoteStale(collider);
    }

    /// <summary>The tree has to be told where it is before the next question.</summary>
    private void NoteStale(Collider collider)
    {
        if (collider.Proxy.IsQueued)
            return;
        collider.Proxy.IsQueued = true;
        m_moved.Add(collider);
    }

    /// <summary>What a query wants to know of.</summary>
    private readonly record struct Question(bool Triggers, Predicate<Collider>? Filter)
    {
        internal bool Allows(Collider collider) =>
            (Triggers || !collider.IsTrigger)
            && collider.IsAlive()
            && (Filter is null || Filter(collider));
    }

    private readonly struct CandidateSink(List<Collider> into) : ISink<IDynamicTreeProxy>
    {
        public void Add(in IDynamicTreeProxy proxy) => into.Add(((ColliderProxy)proxy).Collider);
    }
}
