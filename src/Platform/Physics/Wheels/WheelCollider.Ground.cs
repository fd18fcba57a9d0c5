using Jitter2.LinearMath;

namespace Platform.Physics;

public sealed partial class WheelCollider
{
    /// <summary>All that can carry it near by. Nothing is moved during a step, so it is asked for once, not in every run of the solver.</summary>
    private readonly List<Collider> m_near = [];

    private Bounds m_nearBox;
    private int m_nearStep = -1;

    /// <summary>What a ray from the top of the wheel meets first.</summary>
    private bool FindGround(Ray ray, float length, out RayHit hit)
    {
        Vector3 end = ray.At(length);
        var way = Bounds.FromMinMax(Vector3.Min(ray.Origin, end), Vector3.Max(ray.Origin, end));
        JBoundingBox box = way.ToUnits();
        if (m_nearStep != World.Physics.StepCount || !(m_nearBox.Contains(way.Min) && m_nearBox.Contains(way.Max)))
            LookAround(way.Grown(WorldRadius));
        hit = default;
        foreach (Collider collider in m_near)
            if (!JBoundingBox.Disjoint(collider.Proxy.WorldBoundingBox, box) && collider.Hits(ray, length, out Vector3 normal, out float distance))
                (hit, length) = (new RayHit(collider, ray.At(distance), normal, distance), distance);
        return hit.Collider is not null;
    }

    private void LookAround(Bounds reach)
    {
        m_near.Clear();
        World.Physics.FindNear(reach, m_near);
        m_near.RemoveAll(m_isNoGround);
        (m_nearBox, m_nearStep) = (reach, World.Physics.StepCount);
    }

    private bool IsNoGround(Collider collider) => !collider.IsAlive() || !collider.Footing.IsSolid || collider.Footing.Carrier == m_body
        || !World.Physics.Layers.Touch(SceneObject.Layer, collider.SceneObject.Layer);
}
