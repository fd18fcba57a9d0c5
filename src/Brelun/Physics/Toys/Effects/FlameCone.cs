/*
 * Stretches a cone of flame to match the start speed of a particle system. AddTo hangs it below
 * the particles and hands it their system, the shared mesh and a material; OnCreated notes their
 * full speed. OnLateFrame then follows them until they stop and the cone has shrunk away, and
 * idles until they start again.
 */
namespace Brelun.Physics;

/// <summary>The body of a flame, as long as its specks fly and as strong as they are fast.</summary>
public sealed class FlameCone : Component
{
    private const float k_length = 0.05f, k_radius = 0.0085f;

    /// <summary>Changes of length a second, as a share of it.</summary>
    private const float k_growth = 8;

    private static readonly Mesh s_cone = MakeCone();

    [Authored] private ParticleSystem m_specks = null!;
    [Authored] private MeshRenderer m_look = null!;
    private float m_fullSpeed, m_strength, m_size;

    internal static Material MakeMaterial(string colour) => new(Shading.Unlit, Colour.Hex(colour)) { IsTransparent = true, IsDoubleSided = true };

    internal static void AddTo(ParticleSystem specks, Vector3 place, Material material, float size = 1) =>
        specks.World.CreateObject("Cone", specks.SceneObject).Add<FlameCone>(cone =>
        {
            cone.Transform.LocalPosition = place;
            (cone.m_specks, cone.m_size) = (specks, size);
            cone.m_look = cone.SceneObject.Add<MeshRenderer>(look =>
            {
                (look.Mesh, look.Material) = (s_cone, material);
                look.IsEnabled = look.CastsShadows = false;
                look.IsBacking = true;
            });
        });

    protected override void OnCreated()
    {
        // Has to be read before thrust scales StartSpeed, as later speeds are divided by it.
        m_fullSpeed = m_specks.StartSpeed;
        m_specks.Started += () => IsIdle = false;
    }

    protected override void OnLateFrame()
    {
        float wanted = m_specks.IsPlaying ? m_specks.StartSpeed / m_fullSpeed : 0;
        m_strength = Scalar.MoveTowards(m_strength, wanted, k_growth * World.Clock.FrameDelta);
        m_look.IsEnabled = m_strength > 0;
        // After the specks stop, a full flame still needs an eighth of a second to shrink, so both
        // must be over.
        IsIdle = !m_look.IsEnabled && !m_specks.IsPlaying;
        float flicker = 1 + 0.12f * MathF.Sin((float)World.Clock.Time * 60);
        // Only the length follows strength: at 0.5 and size 1 it is 0.025, give or take 12
        // percent.
        Transform.LocalScale = new Vector3(1, 1, m_strength * flicker) * m_size;
    }

    private static Mesh MakeCone()
    {
        const int sides = 12;
        var builder = new MeshBuilder { Colour = Colour32.White with { A = 0 } };
        int tip = builder.AddVertex(new Vector3(0, 0, k_length), Vector3.UnitZ);
        builder.Colour = Colour32.White with { A = 200 };
        for (int i = 0; i < sides; i++)
        {
            (float sin, float cos) = MathF.SinCos(MathF.Tau * i / sides);
            builder.AddVertex(new Vector3(cos, sin, 0) * k_radius, new Vector3(cos, sin, 0));
        }
        // The remainder closes the ring: side 11 joins tip + 12 to tip + 1.
        for (int i = 0; i < sides; i++)
            builder.AddTriangle(tip, tip + 1 + i, tip + 1 + (i + 1) % sides);
        return builder.ToMesh("Flame");
    }
}
