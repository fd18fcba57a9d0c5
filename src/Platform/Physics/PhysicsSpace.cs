namespace Platform.Physics;

/// <summary>
/// All colliders and bodies of one world. Queries see every transform as it is now, and triggers too unless told
/// otherwise. A mask has one bit for each layer.
/// </summary>
public sealed partial class PhysicsSpace : IDisposable
{
    public const int k_allLayers = -1;

    internal PhysicsSpace(World world)
    {
        World = world;
        m_rayFilter = proxy => m_question.Allows(((ColliderProxy)proxy).Collider);
        m_sweepFilter = proxy => m_question.Allows(((ColliderProxy)proxy).Collider);
    }

    public World World { get; }
    public BakedMeshes Baked { get; } = new();
    public Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    /// <summary>Which layers touch each other. Off for all pairs at first.</summary>
    public void SetLayersCollide(int layerA, int layerB, bool collide = true) { }

    /// <summary>Before the hooks of a step: true poses go back into the transforms of interpolated bodies.</summary>
    internal void BeginStep() { }

    internal void Step(float time) { }

    /// <summary>Shows interpolated bodies between their last two steps.</summary>
    internal void Interpolate(float fraction) { }

    public void Dispose() { }
}
