namespace Brelun.Physics;

/// <summary>
/// Shows the gusts as a cloud of small cubes that drift with the wind, larger where it is stronger. They are one mesh, and
/// solid: thousands of transparent ones would cover each other many times over.
/// </summary>
public sealed class NoiseCubes : Component
{
    /// <summary>Cubes along the wind; there are half as many upwards, and a quarter across.</summary>
    private const int k_gridCount = 30;

    /// <summary>Metres from one cube to the next.</summary>
    private const float k_gridScale = 0.03f;

    /// <summary>Half the side of the smallest and of the largest cube.</summary>
    private const float k_smallestCube = 0.0005f, k_largestCube = 0.002f;

    private const int k_corners = 8;

    private static readonly Vector3 s_count = new(k_gridCount / 4 + 1, k_gridCount / 2, k_gridCount);
    private static readonly Colour32 s_calm = Colour.Hex("#7FD0FF").ToBytes(), s_strong = Colour.Hex("#7E9BFF").ToBytes();

    private static readonly int[] s_triangles =
        [0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4, 2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5];

    private Vector3[] m_places = [];
    private Mesh m_mesh = null!;
    private float m_drift;

    private static float Length => s_count.Z * k_gridScale;

    [Agreed]
    public int Count => m_places.Length;

    protected override void OnCreated()
    {
        m_places = [.. Places()];
        m_mesh = new Mesh("Gusts")
        {
            Vertices = new Vector3[m_places.Length * k_corners],
            Normals = new Vector3[m_places.Length * k_corners],
            Colours = new Colour32[m_places.Length * k_corners],
            SubMeshes = [[.. Enumerable.Range(0, m_places.Length).SelectMany(i => s_triangles.Select(corner => i * k_corners + corner))]],
        };
        SceneObject.Add<MeshRenderer>(renderer =>
            (renderer.Mesh, renderer.Material, renderer.CastsShadows) = (m_mesh, new Material(Shading.Unlit, Colour.White), false));
    }

    protected override void OnLateFrame()
    {
        WindManager wind = WindManager.Instance;
        m_drift = Scalar.Repeat(m_drift + wind.DebugGetWind() * World.Clock.FrameDelta, Length);
        Matrix4x4 toWorld = Transform.ToWorld;
        Span<Vector3> vertices = m_mesh.Vertices;
        Span<Colour32> colours = m_mesh.Colours;
        for (int i = 0; i < m_places.Length; i++)
        {
            Vector3 place = m_places[i];
            place.Z = Scalar.Repeat(place.Z + m_drift, Length) - Length / 2;
            float strength = (1 + wind.GetNoise(Vector3.Transform(place, toWorld), mirror: false)) / 2;
            float side = Scalar.Lerp(k_smallestCube, k_largestCube, strength);
            colours.Slice(i * k_corners, k_corners).Fill(strength > 0.6f ? s_strong : s_calm);
            for (int corner = 0; corner < k_corners; corner++)
                vertices[i * k_corners + corner] = place + side * new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner >> 2) * 2 - 1);
        }
        m_mesh.Changed();
    }

    protected override void OnDestroyed() => m_mesh.Destroy();

    /// <summary>Places of the cubes around the object, each somewhere in its cell: rows would be seen as such.</summary>
    private static IEnumerable<Vector3> Places()
    {
        var random = new Random(1);
        for (int i = 0; i < s_count.X; i++)
            for (int j = 0; j < s_count.Y; j++)
                for (int k = 0; k < s_count.Z; k++)
                    yield return (new Vector3(i + random.NextSingle(), j + random.NextSingle(), k + random.NextSingle()) - s_count / 2) * k_gridScale;
    }
}
