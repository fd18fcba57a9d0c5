namespace Brelun.Physics;

/// <summary>In water it floats, and dives only until it is under the surface.</summary>
public sealed partial class AnimalController
{
    /// <summary>Shares of the animal's height that are in the water while it floats, rises and dives.</summary>
    private const float k_afloat = 0.5f, k_rising = 0.35f, k_diving = 1.15f;

    /// <summary>Share of a wrong depth that goes in a second.</summary>
    private const float k_buoyancy = 4;

    private static readonly int s_water = Layers.Mask(Layers.Water);

    private readonly Collider?[] m_waters = new Collider?[1];

    /// <summary>How far its feet are below the surface; zero outside of water.</summary>
    private float m_depth;

    public bool IsSwimming => m_depth > k_rising * m_height;

    private void LookForWater(Vector3 up)
    {
        Vector3 middle = m_body.Position + up * (m_height / 2);
        m_depth = 0;
        if (World.Physics.OverlapSphere(middle, m_height / 2, m_waters, s_water) == 0)
            return;
        Bounds water = m_waters[0]!.WorldBounds;
        m_depth = Vector3.Dot(water.Center - m_body.Position, up) + Vector3.Dot(water.Extents, Vector3.Abs(up));
    }

    /// <summary>How fast it rises towards the depth that its rider wants, in metres a second.</summary>
    private float FindRiseInWater()
    {
        float wanted = m_height * (Climb < 0 ? k_diving : Climb > 0 ? k_rising : k_afloat);
        float most = k_climb * m_size;
        return Math.Clamp((m_depth - wanted) * k_buoyancy, -most, most);
    }
}
