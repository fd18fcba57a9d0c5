namespace Platform.Physics;

/// <summary>
/// All colliders and bodies of one world. Queries see every transform as it is now, and triggers too unless told
/// otherwise. A mask has one bit for each layer.
/// </summary>
public sealed partial class PhysicsSpace : IDisposable
{
    public const int k_allLayers = -1;

    internal PhysicsSpace(World world) => World = world;

    public World World { get; }
    public Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    /// <summary>Which layers touch each other. Off for all pairs at first.</summary>
    public void SetLayersCollide(int layerA, int layerB, bool collide = true) { }

    public bool Raycast(Ray ray, float length, out RayHit hit, int mask = k_allLayers, bool triggers = true, Predicate<Collider>? filter = null)
    {
        hit = default;
        return false;
    }

    public bool SphereCast(Ray ray, float radius, float length, out RayHit hit, int mask = k_allLayers, bool triggers = true, Predicate<Collider>? filter = null)
    {
        hit = default;
        return false;
    }

    /// <summary>Fills the span with what it has room for and answers how many.</summary>
    public int OverlapSphere(Vector3 center, float radius, Span<Collider?> results, int mask = k_allLayers, bool triggers = true) => 0;

    public int OverlapCapsule(Vector3 a, Vector3 b, float radius, Span<Collider?> results, int mask = k_allLayers, bool triggers = true) => 0;

    public int OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, Span<Collider?> results, int mask = k_allLayers, bool triggers = true) => 0;

    /// <summary>Before the hooks of a step: true poses go back into the transforms of interpolated bodies.</summary>
    internal void BeginStep() { }

    internal void Step(float time) { }

    /// <summary>Shows interpolated bodies between their last two steps.</summary>
    internal void Interpolate(float fraction) { }

    public void Dispose() { }
}
