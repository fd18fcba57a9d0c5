namespace Brelun.Physics;

/// <summary>Turns the wheels of a flying car flat, with rings of light under each.</summary>
public sealed class HoverWheels : Component
{
    private const float k_seconds = 0.2f;

    /// <summary>Metres that flat wheels stand out further.</summary>
    private const float k_outward = 0.013f;

    private static readonly Material s_light = new(Shading.Unlit, Colour.Hex("#7FD4FF")) { IsTransparent = true, IsDoubleSided = true };

    [Authored] private SceneObject[] m_wheels = [];
    [Authored] private Vector3[] m_places = [];
    private MeshRenderer[] m_rings = [];
    [Authored] private float m_radius;
    private float m_flat;

    public bool IsOn
    {
        get;
        set
        {
            field = value;
            IsIdle = false;
        }
    }

    /// <summary>Gives a car wheels that turn flat. To be called after it has its wheels: this goes on from where they roll.</summary>
    internal static void AddTo(SceneObject model, SceneObject[] wheels, float radius)
    {
        model.Add<HoverWheels>(hover =>
        {
            (hover.m_wheels, hover.m_radius) = (wheels, radius);
            hover.m_places = Array.ConvertAll(wheels, wheel => wheel.Transform.LocalPosition);
        });
    }

    protected override void OnLateFrame()
    {
        if (m_flat == 0 && !IsOn)
        {
            IsIdle = true;
            return;
        }
        if (m_rings.Length == 0)
            MakeRings();
        Get<CarController>()?.ShowWheels();
        m_flat = Scalar.MoveTowards(m_flat, IsOn ? 1 : 0, World.Clock.FrameDelta / k_seconds);
        for (int i = 0; i < m_wheels.Length; i++)
        {
            Transform wheel = m_wheels[i].Transform;
            float side = MathF.Sign(m_places[i].X);
            Vector3 place = m_places[i] + new Vector3(side * k_outward, 0, 0);
            wheel.SetLocalPose(Vector3.Lerp(wheel.LocalPosition, place, m_flat), Quaternion.Slerp(wheel.LocalRotation, Rotation.FromEuler(0, 0, side * 90), m_flat));
            m_rings[i].IsEnabled = m_flat > 0;
            m_rings[i].Transform.LocalPosition = place;
            m_rings[i].Transform.LocalScale = new Vector3(m_flat);
        }
    }

    /// <summary>Makes the rings of light when the car first takes off: few of all cars ever do.</summary>
    private void MakeRings()
    {
        var builder = new MeshBuilder();
        foreach ((float ring, float below, byte alpha) in (ReadOnlySpan<(float, float, byte)>)[(m_radius + 0.003f, 0, 230),
            (m_radius * 0.8f, 0.017f, 160), (m_radius * 0.5f, 0.029f, 100)])
        {
            builder.Colour = Colour32.White with { A = alpha };
            Solids.AddRing(builder, ring, 0.0022f, new Vector3(0, -below, 0), Quaternion.Identity);
        }
        Mesh mesh = builder.ToMesh("Hover rings");
        m_rings = Array.ConvertAll(m_wheels, _ => World.CreateObject("Rings", SceneObject).Add<MeshRenderer>(rings =>
        {
            (rings.Mesh, rings.Material) = (mesh, s_light);
            rings.IsEnabled = rings.CastsShadows = false;
        }));
    }
}
