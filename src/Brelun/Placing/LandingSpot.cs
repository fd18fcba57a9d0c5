namespace Brelun.Placing;

/// <summary>A ring that lies where a held thing will come to stand, while that is elsewhere. It is seen through the thing and others.</summary>
internal sealed class LandingSpot
{
    private const float k_thickness = 0.001f, k_nearest = 0.03f;

    /// <summary>Radius as seen a metre away, of a ring that is larger than its thing.</summary>
    private const float k_largest = 0.06f;

    private static readonly Material s_shade = new(Shading.Unlit, UiStyle.s_shadow.WithAlpha(0.3f)) { IsTransparent = true };
    private static readonly Material s_rim = new(Shading.Unlit, UiStyle.s_held) { IsForemost = true };

    /// <summary>The ring around a disc that is one wide.</summary>
    private static readonly Lazy<Mesh> s_ring = MeshBuilder.DrawLater("Landing ring", static builder =>
        Solids.AddRing(builder, 0.5f, 0.03f, Vector3.Zero, Rotation.FromEuler(90, 0, 0), sides: 36));

    private SceneObject? m_disc;

    /// <summary>The box around the ring, while it is shown.</summary>
    internal Bounds? Box { get; private set; }

    /// <param name="foot">Of the thing as it is held.</param>
    /// <param name="ground">Where that will be.</param>
    internal void Show(World world, Vector3 foot, Vector3 ground, float radius)
    {
        if (Vector3.Distance(foot, ground) < k_nearest)
        {
            Hide();
            return;
        }
        if (!m_disc.IsAlive())
        {
            m_disc = world.CreateObject("Landing spot");
            m_disc.Add<MeshRenderer>(renderer =>
            {
                renderer.Mesh = world.Service<UiAssets>().MeshOf(new Slab(1, 1, 0.5f) { Thickness = k_thickness, Bevel = 0, Shadow = 0 });
                renderer.Material = s_shade;
                renderer.CastsShadows = false;
            });
            world.CreateObject("Rim", m_disc).Add<MeshRenderer>(static rim => (rim.Mesh, rim.Material, rim.CastsShadows) = (s_ring.Value, s_rim, false));
            m_disc.Transform.Rotation = Rotation.FromEuler(90, 0, 0);
        }
        // Far away it is as large in the picture as the thing in the hand, which would hide it, but no larger than one sees it at a glance.
        Vector3 eye = GameCamera.main.Transform.Position;
        float away = Vector3.Distance(eye, ground);
        radius = MathF.Max(radius, MathF.Min(radius / Vector3.Distance(eye, foot), k_largest) * away);
        Box = new Bounds(ground, new Vector3(radius, k_thickness, radius));
        m_disc.SetActive(true);
        m_disc.Transform.Position = ground + Vector3.UnitY * k_thickness;
        m_disc.Transform.LocalScale = new Vector3(2 * radius);
    }

    internal void Hide()
    {
        Box = null;
        m_disc.OrNull()?.SetActive(false);
    }
}
