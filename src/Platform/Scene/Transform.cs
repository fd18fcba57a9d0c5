namespace Platform.Scene;

/// <summary>
/// Place, turn and scale of one scene object. World values are computed when they are read, so they always
/// show every change made before, also to parents.
/// </summary>
public sealed class Transform
{
    private readonly SceneObject m_owner;
    private Vector3 m_localPosition;
    private Quaternion m_localRotation = Quaternion.Identity;
    private Vector3 m_localScale = Vector3.One;
    private Matrix4x4 m_toWorld = Matrix4x4.Identity;
    private Quaternion m_rotation = Quaternion.Identity;
    private uint m_stamp;
    private bool m_isStale = true;

    internal Transform(SceneObject owner) => m_owner = owner;

    /// <summary>
    /// The world pose or the layer changed: called at the first change after each time the pose was read. Whoever moves many
    /// objects at once gives a list, which takes what is to be looked at afterwards.
    /// </summary>
    internal event Action<List<Collider>?>? Moved;

    internal void TellMoved() => Moved?.Invoke(null);

    public SceneObject SceneObject => m_owner;
    public Transform? Parent => m_owner.Parent?.Transform;

    public Vector3 LocalPosition
    {
        get => m_localPosition;
        set
        {
            m_localPosition = value;
            MarkStale();
        }
    }

    public Quaternion LocalRotation
    {
        get => m_localRotation;
        set
        {
            m_localRotation = value.Sane();
            MarkStale();
        }
    }

    public Vector3 LocalScale
    {
        get => m_localScale;
        set
        {
            m_localScale = value;
            MarkStale();
        }
    }

    public Vector3 LocalEuler
    {
        get => m_localRotation.ToEuler();
        set => LocalRotation = Maths.Rotation.FromEuler(value);
    }

    public Vector3 Position
    {
        get
        {
            Refresh();
            return m_toWorld.Translation;
        }
        set => LocalPosition = WorldToParent(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Refresh();
            return m_rotation;
        }
        set => LocalRotation = ParentToLocal(value);
    }

    public Vector3 Euler
    {
        get => Rotation.ToEuler();
        set => Rotation = Maths.Rotation.FromEuler(value);
    }

    /// <summary>Product of the local scales up to the root.</summary>
    public Vector3 WorldScale
    {
        get
        {
            Vector3 scale = m_localScale;
            for (Transform? t = Parent; t is not null; t = t.Parent)
                scale *= t.m_localScale;
            return scale;
        }
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    public Matrix4x4 ToWorld
    {
        get
        {
            Refresh();
            return m_toWorld;
        }
    }

    /// <summary>Another number after every change of the world pose: remember it to see whether something moved.</summary>
    public uint Stamp
    {
        get
        {
            Refresh();
            return m_stamp;
        }
    }

    /// <summary>Takes a point of the object's own frame into the world: rotation, scale and place.</summary>
    public Vector3 ToWorldPoint(Vector3 local) => Vector3.Transform(local, ToWorld);

    /// <summary>Takes a way in the object's own frame into the world: rotation and scale.</summary>
    public Vector3 ToWorldVector(Vector3 local) => Vector3.TransformNormal(local, ToWorld);

    /// <summary>Takes a direction of the object's own frame into the world: rotation only.</summary>
    public Vector3 ToWorldDirection(Vector3 local) => Vector3.Transform(local, Rotation);

    /// <summary>The <see cref="LocalPosition"/> that would put the object at a place of the world.</summary>
    public Vector3 WorldToParent(Vector3 world) => Parent is { } parent ? parent.ToLocalPoint(world) : world;

    public Quaternion WorldToParent(Quaternion rotation) => Parent is { } parent ? parent.Rotation.Inverse() * rotation : rotation;

    /// <summary>Where a <see cref="LocalPosition"/> lies in the world.</summary>
    public Vector3 ParentToWorld(Vector3 localPosition) => Parent is { } parent ? parent.ToWorldPoint(localPosition) : localPosition;

    public Quaternion ParentToWorld(Quaternion localRotation) => Parent is { } parent ? parent.Rotation * localRotation : localRotation;

    public Vector3 ToLocalPoint(Vector3 world) => Vector3.Transform(world, ToLocal());
    public Vector3 ToLocalVector(Vector3 world) => Vector3.TransformNormal(world, ToLocal());
    public Vector3 ToLocalDirection(Vector3 world) => Vector3.Transform(world, Rotation.Inverse());

    public void SetPose(Vector3 position, Quaternion rotation) => SetPose(position, rotation, null);

    /// <inheritdoc cref="Moved"/>
    internal void SetPose(Vector3 position, Quaternion rotation, List<Collider>? moved)
    {
        m_localPosition = WorldToParent(position);
        m_localRotation = ParentToLocal(rotation).Sane();
        MarkStale(moved);
    }

    public void SetLocalPose(Vector3 position, Quaternion rotation)
    {
        m_localPosition = position;
        m_localRotation = rotation.Sane();
        MarkStale();
    }

    /// <summary>The inverse of <see cref="ToWorld"/>; everything maps to the origin when a scale is zero.</summary>
    public Matrix4x4 ToLocal() => Matrix4x4.Invert(ToWorld, out Matrix4x4 inverse) ? inverse : default;

    /// <summary>Notes that the world poses here and below are old. A stale transform has only stale ones below it, so marking may stop there.</summary>
    internal void MarkStale(List<Collider>? moved = null)
    {
        if (m_isStale)
            return;
        m_isStale = true;
        Moved?.Invoke(moved);
        foreach (SceneObject child in m_owner.ChildSpan)
            child.Transform.MarkStale(moved);
    }

    private Quaternion ParentToLocal(Quaternion world) => Parent is { } parent ? parent.Rotation.Inverse() * world.Sane() : world;

    private void Refresh()
    {
        if (!m_isStale)
            return;
        Matrix4x4 local = Matrix4x4.CreateFromQuaternion(m_localRotation);
        local.M11 *= m_localScale.X; local.M12 *= m_localScale.X; local.M13 *= m_localScale.X;
        local.M21 *= m_localScale.Y; local.M22 *= m_localScale.Y; local.M23 *= m_localScale.Y;
        local.M31 *= m_localScale.Z; local.M32 *= m_localScale.Z; local.M33 *= m_localScale.Z;
        local.Translation = m_localPosition;
        if (Parent is { } parent)
        {
            parent.Refresh();
            m_toWorld = local * parent.m_toWorld;
            m_rotation = (parent.m_rotation * m_localRotation).Sane();
        }
        else
        {
            m_toWorld = local;
            m_rotation = m_localRotation;
        }
        m_stamp++;
        m_isStale = false;
    }
}
