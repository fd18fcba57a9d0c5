namespace Brelun.House;

/// <summary>Grass is painted and takes no shadows: where some fall on it, squares are laid over it that do.</summary>
public sealed class GrassShades : Component
{
    private const float k_square = 0.25f, k_softEdge = 0.06f, k_aboveGrass = 0.004f;

    /// <summary>Squares that a shadow may cover to each side: nothing that throws one to be seen is larger.</summary>
    private const int k_mostSquares = 24;

    /// <summary>The colour that darkens grass, as thin as the shadow is soft.</summary>
    internal static readonly Colour s_colour = Colour.Hex("#3E6B3A");

    private static readonly Material s_material = new(Shading.Shade, s_colour.WithAlpha(0.5f)) { IsTransparent = true, DrawOrder = 2501 };

    private readonly List<MeshRenderer> m_renderers = [];
    private readonly HashSet<(int, int)> m_squares = [];
    private readonly HashSet<(int, int)> m_shown = [];
    private MeshRenderer m_looks = null!;

    protected override void OnCreated() => m_looks = SceneObject.Add<MeshRenderer>(looks => (looks.Material, looks.CastsShadows) = (s_material, false));

    protected override void OnLateFrame()
    {
        m_renderers.Clear();
        World.FindAll(m_renderers);
        m_squares.Clear();
        Vector3 toSun = World.Service<Lighting>().ToSun;
        foreach (MeshRenderer renderer in m_renderers)
            if (renderer is { CastsShadows: true, IsEnabled: true, Mesh: not null, Material.IsTransparent: false })
                AddShadowOf(renderer.WorldBounds, -toSun / toSun.Y);
        if (m_squares.SetEquals(m_shown))
            return;
        m_shown.Clear();
        m_shown.UnionWith(m_squares);
        m_looks.Mesh = MakeMesh();
    }

    /// <param name="way">Of the sun's rays while they fall by a metre.</param>
    private void AddShadowOf(Bounds box, Vector3 way)
    {
        Vector3 high = way * MathF.Max(box.Max.Y, 0), low = way * MathF.Max(box.Min.Y, 0);
        Vector3 min = box.Min + Vector3.Min(high, low), max = box.Max + Vector3.Max(high, low);
        (int left, int right) = (SquareAt(min.X - k_softEdge), SquareAt(max.X + k_softEdge));
        (int near, int far) = (SquareAt(min.Z - k_softEdge), SquareAt(max.Z + k_softEdge));
        if (right - left > k_mostSquares || far - near > k_mostSquares)
            return;
        for (int x = left; x <= right; x++)
            for (int z = near; z <= far; z++)
                m_squares.Add((x, z));

        static int SquareAt(float place) => (int)MathF.Floor(place / k_square);
    }

    private Mesh MakeMesh()
    {
        var builder = new MeshBuilder();
        foreach ((int x, int z) in m_shown)
        {
            Vector3 corner = new(x * k_square, k_aboveGrass, z * k_square), right = new(k_square, 0, 0), ahead = new(0, 0, k_square);
            builder.AddFace(corner, corner + ahead, corner + ahead + right, corner + right);
        }
        return builder.ToMesh("Shades on grass");
    }
}
