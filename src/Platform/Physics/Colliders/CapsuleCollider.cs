using Jitter2.Collision.Shapes;

namespace Platform.Physics;

/// <summary>Along the local y axis.</summary>
public sealed class CapsuleCollider : Collider
{
    private Vector3 m_center;
    private float m_radius = 0.5f;
    private float m_height = 2;

    public Vector3 Center
    {
        get => m_center;
        set
        {
            m_center = value;
            NoteChanged();
        }
    }

    public float Radius
    {
        get => m_radius;
        set
        {
            m_radius = value;
            NoteChanged();
        }
    }

    /// <summary>Over all, with both round ends.</summary>
    public float Height
    {
        get => m_height;
        set
        {
            m_height = value;
            NoteChanged();
        }
    }

    internal override Vector3 LocalCenter => m_center;

    private protected override RigidBodyShape MakeShape(Vector3 scale)
    {
        float radius = MathF.Max(MathF.Abs(m_radius) * MathF.Max(scale.X, scale.Z), k_thinnest);
        float straight = MathF.Max(MathF.Abs(m_height) * scale.Y - 2 * radius, k_thinnest);
        return new CapsuleShape(radius * Units.k_perMetre, straight * Units.k_perMetre);
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (CapsuleCollider)source;
        Center = original.Center;
        Radius = original.Radius;
        Height = original.Height;
    }
}
