namespace Platform.Graphics;

/// <summary>
/// Specks that leave the object, fly on by themselves and shrink away. It draws them through a
/// <see cref="MeshRenderer"/> that it adds to its object with the first of them.
/// </summary>
public sealed class ParticleSystem : Component
{
    private const int k_corners = 6;

    private static readonly Vector3[] s_corners =
        [Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ];

    private static readonly int[] s_triangles =
        [4, 0, 2, 4, 2, 1, 4, 1, 3, 4, 3, 0, 5, 2, 0, 5, 1, 2, 5, 3, 1, 5, 0, 3];

    private Particle[] m_particles = [];
    private Mesh? m_mesh;
    private int m_count;
    private float m_toEmit;

    /// <summary>It was told to stop, perhaps before it was enabled for the first time.</summary>
    private bool m_isStopped;

    /// <summary>New specks a second.</summary>
    public float Rate { get; set; } = 40;

    /// <summary>Specks that appear together when it begins to play.</summary>
    public int Burst { get; set; }

    /// <summary>Seconds that each speck lives.</summary>
    public float Lifetime { get; set; } = 0.5f;

    public float StartSpeed { get; set; } = 0.05f;

    /// <summary>Radius of a speck at birth.</summary>
    public float StartSize { get; set; } = 0.002f;

    /// <summary>Degrees about the object's forward axis within which they leave; 180 for all directions.</summary>
    public float Spread { get; set; } = 180;

    public Vector3 Acceleration { get; set; }
    public Material? Material { get; set; }

    /// <summary>Whether new specks appear. Those that live go on either way.</summary>
    public bool IsPlaying { get; private set; }

    public int Count => m_count;

    /// <summary>New specks begin to appear.</summary>
    public event Action? Started;

    protected override void OnEnabled()
    {
        if (!m_isStopped)
            Play();
    }

    protected override void OnLateFrame()
    {
        float delta = World.Clock.FrameDelta;
        if (IsPlaying)
            for (m_toEmit += Rate * delta; m_toEmit >= 1; m_toEmit--)
                Emit();
        if (m_count == 0)
        {
            IsIdle = !IsPlaying;
            return;
        }
        Move(delta);
        Shape();
    }

    protected override void OnDestroyed() => m_mesh?.Destroy();

    public void Play()
    {
        m_isStopped = false;
        if (IsPlaying)
            return;
        (IsPlaying, IsIdle) = (true, false);
        Started?.Invoke();
        for (int i = 0; i < Burst; i++)
            Emit();
    }

    public void Stop() => (IsPlaying, m_isStopped) = (false, true);

    /// <summary>Makes room for more specks; false when as many live as its rate keeps alive.</summary>
    private bool MakeRoom()
    {
        int most = Burst + (int)MathF.Ceiling(Rate * Lifetime) + 1;
        if (m_count >= most)
            return false;
        most = Math.Max(most, 2 * m_count);
        Array.Resize(ref m_particles, most);
        m_mesh ??= MakeMesh();
        m_mesh.Vertices = new Vector3[most * k_corners];
        m_mesh.SubMeshes = [[.. Enumerable.Range(0, most).SelectMany(i => s_triangles.Select(corner => i * k_corners + corner))]];
        m_mesh.RecalculateNormals();
        return true;
    }

    private Mesh MakeMesh()
    {
        var mesh = new Mesh("Particles");
        SceneObject.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = mesh;
            renderer.Material = Material;
            renderer.CastsShadows = false;
            renderer.IsBacking = true;
        });
        return mesh;
    }

    private void Emit()
    {
        if (m_count == m_particles.Length && !MakeRoom())
            return;
        Random random = World.Random;
        float cosine = Scalar.Lerp(1, MathF.Cos(Spread * Scalar.k_degToRad), random.NextSingle());
        float sine = MathF.Sqrt(1 - cosine * cosine), turn = random.NextSingle() * MathF.Tau;
        var direction = new Vector3(sine * MathF.Cos(turn), sine * MathF.Sin(turn), cosine);
        m_particles[m_count++] = new Particle(Transform.Position, Transform.ToWorldDirection(direction) * StartSpeed, 0);
    }

    private void Move(float delta)
    {
        for (int i = m_count - 1; i >= 0; i--)
        {
            ref Particle particle = ref m_particles[i];
            particle.Age += delta;
            particle.Velocity += Acceleration * delta;
            particle.Position += particle.Velocity * delta;
            if (particle.Age >= Lifetime)
                particle = m_particles[--m_count];
        }
    }

    private void Shape()
    {
        Matrix4x4 toLocal = Transform.ToLocal();
        Span<Vector3> vertices = m_mesh!.Vertices;
        vertices[(m_count * k_corners)..].Clear();
        for (int i = 0; i < m_count; i++)
        {
            Particle particle = m_particles[i];
            Vector3 center = Vector3.Transform(particle.Position, toLocal);
            float radius = StartSize * (1 - particle.Age / Lifetime);
            for (int corner = 0; corner < k_corners; corner++)
                vertices[i * k_corners + corner] = center + s_corners[corner] * radius;
        }
        m_mesh.Changed();
    }

    private struct Particle(Vector3 position, Vector3 velocity, float age)
    {
        public Vector3 Position = position;
        public Vector3 Velocity = velocity;
        public float Age = age;
    }
}
