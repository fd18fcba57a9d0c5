using System.Runtime.InteropServices;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// All that can carry the wheels of one body. It is asked for once, for all wheels, and holds until the body leaves the place
/// or something comes there.
/// </summary>
internal sealed class WheelGround(RigidBody body)
{
    private readonly List<Collider> m_found = [];

    /// <summary>What may carry the wheels, with the boxes side by side: most are only passed over.</summary>
    private readonly List<(JBoundingBox Box, int Layer, Collider Collider)> m_near = [];

    private Bounds m_reach;
    private int m_step = -1;

    /// <summary>Gathers what may carry the wheels before they look down, with a box around all their ways.</summary>
    internal void Prepare(Bounds ways, float margin, int mask)
    {
        PhysicsSpace space = body.Space;
        bool isKnown = m_step == space.StepCount || m_step == space.StepCount - 1 && !space.News.Concern(m_reach);
        m_step = space.StepCount;
        if (isKnown && m_reach.Contains(ways.Min) && m_reach.Contains(ways.Max))
            return;
        m_reach = ways.Grown(margin);
        m_near.Clear();
        space.FindNearAtOnce(m_reach, mask, m_found);
        foreach (Collider collider in m_found)
            if (collider.Footing.Carrier != body && collider.Footing.IsSolid && collider.IsAlive())
                m_near.Add((collider.Proxy.WorldBoundingBox, 1 << collider.Proxy.Layer, collider));
        m_found.Clear();
    }

    /// <summary>What a ray from the top of a wheel meets first.</summary>
    internal RayHit Find(Ray ray, float length, Bounds way, int mask)
    {
        JBoundingBox box = way.ToUnits();
        RayHit hit = default;
        foreach (ref readonly (JBoundingBox Box, int Layer, Collider Collider) near in CollectionsMarshal.AsSpan(m_near))
            if (!JBoundingBox.Disjoint(near.Box, box) && (near.Layer & mask) != 0
                && near.Collider.Hits(ray, length, out Vector3 normal, out float distance, isTouched: true))
                (hit, length) = (new RayHit(near.Collider, ray.At(distance), normal, distance), distance);
        return hit;
    }
}
