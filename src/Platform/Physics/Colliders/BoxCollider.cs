using Jitter2.Collision.Shapes;

namespace Platform.Physics;

public sealed class BoxCollider : Collider
{
    private Vector3 m_half;

    public Vector3 Center { get; set => Change(ref field, value); }

    public Vector3 Size { get; set => Change(ref field, value); } = Vector3.One;

    internal override Vector3 LocalCenter => Center;

    private protected override RigidBodyShape MakeShape(Vector3 scale)
    {
        m_half = Vector3.Abs(Size * scale) / 2;
        return new BoxShape(Vector3.Max(m_half * 2, new Vector3(k_thinnest)).ToUnits());
    }

    private protected override Vector3 ClosestLocal(Vector3 local) => Vector3.Clamp(local, -m_half, m_half);

    private protected override bool HitsLocal(Ray ray, float length, out Vector3 normal, out float distance)
    {
        normal = default;
        distance = 0;
        float near = float.NegativeInfinity, far = float.PositiveInfinity;
        int side = 0;
        for (int i = 0; i < 3; i++)
        {
            float origin = ray.Origin[i], direction = ray.Direction[i], half = m_half[i];
            if (MathF.Abs(direction) < 1e-9f)
            {
                if (MathF.Abs(origin) > half)
                    return false;
                continue;
            }
            float a = (-half - origin) / direction, b = (half - origin) / direction;
            float enter = MathF.Min(a, b);
            if (enter > near)
            {
                near = enter;
                side = i;
            }
            far = MathF.Min(far, MathF.Max(a, b));
        }
        if (near > far || near < 0 || near > length)
            return false;
        distance = near;
        normal = Axes.Along(side, -MathF.Sign(ray.Direction[side]));
        return true;
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (BoxCollider)source;
        Center = original.Center;
        Size = original.Size;
    }
}
