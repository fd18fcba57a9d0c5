namespace Brelun.Manipulation;

/// <summary>
/// What hands find in place of an object: an invisible box around it, which knows what may be done with the object, who
/// has locked it and which hand is busy with it.
/// </summary>
public sealed partial class Beacon : Component
{
    private BoxCollider m_myCollider = null!;
    private int m_myLayer;

    /// <summary>The object that it stands for.</summary>
    public SceneObject? m_owner;

    /// <summary>The beacon that the place has on this layer, or a new one.</summary>
    /// <param name="referenceTransform">What it hangs from; the owner itself by default.</param>
    public static Beacon GetOrCreateBeacon(SceneObject owner, string layerName, Transform? referenceTransform = null, bool useCustomBounds = false,
        Bounds customBounds = default)
    {
        int layer = FindLayer(layerName);
        SceneObject parent = (referenceTransform ?? owner.Transform).SceneObject;
        foreach (SceneObject child in parent.Children)
            if (child.Layer == layer && child.Get<Beacon>() is { } known && known.IsAlive())
                return known;
        Beacon beacon = owner.World.CreateObject(layerName, parent).Add<Beacon>();
        beacon.Startup(layer, layerName, owner);
        if (useCustomBounds)
            beacon.SetCustomBounds(customBounds);
        return beacon;
    }

    public SceneObject? GetOwner() => m_owner.OrNull();
    public BoxCollider GetCollider() => m_myCollider;

    /// <summary>The boxes around all things of a scene.</summary>
    internal static IEnumerable<BoxCollider> FindColliders(World world, Beacon? except = null) =>
        world.FindAll<Beacon>().Where(beacon => beacon != except).Select(static beacon => beacon.GetCollider());

    public void SetEnabledState(bool isEnabled) => SceneObject.SetActive(isEnabled);

    /// <param name="bounds">Around the beacon's place in world size, as if the object were not turned.</param>
    public void SetCustomBounds(Bounds bounds)
    {
        Vector3 scale = Transform.WorldScale;
        m_myCollider.Size = Divide(bounds.Size, scale);
        m_myCollider.Center = Divide(bounds.Center, scale);
    }

    /// <summary>Fits the box to the owner's colliders. Not for every frame.</summary>
    public void RecalculateBounds()
    {
        if (m_owner.IsAlive())
            SetCustomBounds(GetWholeBounds(m_owner));
    }

    /// <summary>The box around an object and all its colliders but the beacon's own, relative to the object and not turned.</summary>
    public Bounds GetWholeBounds(SceneObject sceneObject) => GameUtils.GetWholeBounds(sceneObject, except: m_myCollider);

    /// <summary>The box in the beacon's own frame.</summary>
    public Bounds GetBounds() => Bounds.FromSize(m_myCollider.Center, m_myCollider.Size);

    internal Bounds WorldBounds => m_myCollider.WorldBounds;

    public bool IsPointWithinBounds(Vector3 point) => WorldBounds.Contains(point);

    protected override void OnDestroyed()
    {
        foreach (SceneObject child in SceneObject.Children.ToArray())
            child.SetParent(null);
    }

    private void Startup(int layer, string name, SceneObject owner)
    {
        m_owner = owner;
        m_myLayer = layer;
        SceneObject.Layer = layer;
        SceneObject.Name = name + "Beacon";
        m_myCollider = SceneObject.Add<BoxCollider>(box => box.IsTrigger = true);
        RecalculateBounds();
    }

    private static int FindLayer(string name) => name switch
    {
        nameof(Layers.Interactible) => Layers.Interactible,
        nameof(Layers.UI) => Layers.UI,
        _ => throw new ArgumentException($"There are no beacons on the layer {name}", nameof(name)),
    };

    private static Vector3 Divide(Vector3 size, Vector3 scale) =>
        new(scale.X == 0 ? 0 : size.X / scale.X, scale.Y == 0 ? 0 : size.Y / scale.Y, scale.Z == 0 ? 0 : size.Z / scale.Z);
}
