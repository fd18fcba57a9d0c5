using System.Runtime.InteropServices;

namespace Platform.Scene;

/// <summary>A named place in a world that carries components and children.</summary>
public sealed partial class SceneObject : Entity
{
    /// <summary>Far more than any scene needs: whatever walks a tree must not run out of stack, whoever built it.</summary>
    private const int k_mostLevels = 1000;

    private readonly List<SceneObject> m_children = [];
    private Component[] m_components = [];
    private bool m_isActive = true;

    internal SceneObject(World world, string name, SceneObject? parent)
    {
        World = world;
        Name = name;
        Transform = new Transform(this);
        Parent = parent;
        m_isBuilding = parent?.m_isBuilding ?? false;
        IsActiveInHierarchy = parent?.IsActiveInHierarchy ?? true;
        (parent?.m_children ?? world.m_roots).Add(this);
        if (parent is { m_isDestroyed: true })
            world.m_doomed.Add(this);
    }

    [AnyThread] public World World { get; }
    public string Name { get; set; }
    public Transform Transform { get; }
    public SceneObject? Parent { get; private set; }

    /// <summary>0 to 31. Not inherited by children.</summary>
    public int Layer
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Transform.TellMoved();
        }
    }

    /// <summary>The object's own flag; it acts only while all objects above it are active too.</summary>
    public bool IsActive
    {
        get => m_isActive;
        set => SetActive(value);
    }

    public bool IsActiveInHierarchy { get; private set; }

    public IReadOnlyList<SceneObject> Children => m_children;
    internal ReadOnlySpan<SceneObject> ChildSpan => CollectionsMarshal.AsSpan(m_children);

    /// <summary>The components in their order, without destroyed ones. The span is a snapshot.</summary>
    public ReadOnlySpan<Component> Components => m_components;

    /// <summary>The names from the root down to this object, as "/a/b/c".</summary>
    public string Path => $"{Parent?.Path}/{Name}";

    public SceneObject? FindChild(string name) => m_children.Find(child => child.Name == name);

    /// <summary>How many objects are above it, and how many lie below each other under it.</summary>
    private int Depth => Parent is null ? 0 : Parent.Depth + 1;

    private int Height
    {
        get
        {
            int height = 0;
            foreach (SceneObject child in ChildSpan)
                height = Math.Max(height, child.Height + 1);
            return height;
        }
    }

    public bool IsBelow(SceneObject other)
    {
        for (SceneObject? o = this; o is not null; o = o.Parent)
            if (o == other)
                return true;
        return false;
    }

    /// <summary>Hangs the object elsewhere; null is the scene's root. By default it stays where it is in the world.</summary>
    public void SetParent(SceneObject? parent, bool keepWorldPose = true)
    {
        if (parent == Parent || m_isDestroyed)
            return;
        if (parent is not null && parent.IsBelow(this))
        {
            Log.Error($"{Path} can't hang below itself");
            return;
        }
        if (parent is not null && parent.Depth + Height > k_mostLevels)
        {
            Log.Error($"{Name} would hang too deep");
            return;
        }
        (Vector3 position, Quaternion rotation, Vector3 scale) = (Transform.Position, Transform.Rotation, Transform.WorldScale);
        bool leavesSite = Parent is { m_isBuilding: true } && parent is not { m_isBuilding: true };
        (Parent?.m_children ?? World.m_roots).Remove(this);
        Parent = parent;
        (parent?.m_children ?? World.m_roots).Add(this);
        if (parent is { m_isDestroyed: true })
            World.m_doomed.Add(this);
        Transform.MarkStale();
        if (keepWorldPose)
        {
            Transform.SetPose(position, rotation);
            Transform.LocalScale = parent is null ? scale : Divide(scale, parent.Transform.WorldScale);
        }
        if (leavesSite)
            EndBuilding();
        else
            RefreshActivation();

        static Vector3 Divide(Vector3 a, Vector3 b) =>
            new(b.X == 0 ? a.X : a.X / b.X, b.Y == 0 ? a.Y : a.Y / b.Y, b.Z == 0 ? a.Z : a.Z / b.Z);
    }

    public override string ToString() => Path;
}
