namespace Brelun.Xr;

/// <summary>Everybody in a room has a colour of their own, which the others see on head and gloves.</summary>
internal sealed class PersonColours
{
    /// <summary>Lit things come out lighter.</summary>
    private const float k_shade = 0.82f;

    private static readonly Colour32[] s_colours = Array.ConvertAll(
        ["#D9604C", "#2F9C93", "#EBBE4A", "#E58FA6", "#6FA857", "#EE8F42", "#B0487E", "#6FB9DC", "#93623F", "#DCD5DE"],
        hex => Colour.Lerp(Colour.Black, Colour.Hex(hex), k_shade).ToBytes());

    private readonly Dictionary<(Mesh, int), Mesh> m_dressed = [];

    /// <param name="player">Numbers count from 1.</param>
    internal void Dress(SceneObject model, int player)
    {
        int colour = Math.Max(player - 1, 0) % s_colours.Length;
        foreach (MeshRenderer renderer in model.GetAllBelow<MeshRenderer>(inactiveToo: true))
            if (renderer.Mesh is { } mesh)
                renderer.Mesh = Dressed(mesh, colour);
    }

    private Mesh Dressed(Mesh mesh, int colour)
    {
        if (m_dressed.TryGetValue((mesh, colour), out Mesh? known))
            return known;
        Mesh dressed = mesh.Clone();
        dressed.Colours = Array.ConvertAll(mesh.Colours, each => each.Equals(GloveMeshes.s_glove) ? s_colours[colour] : each);
        return m_dressed[(mesh, colour)] = dressed;
    }
}
