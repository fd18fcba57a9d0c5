namespace Brelun.Xr;

/// <summary>The colour of a person, which the others see on head and gloves.</summary>
internal sealed class PersonDress
{
    /// <summary>How much darker colours are painted than they shall look: lit things come out lighter.</summary>
    private const float k_shade = 0.82f;

    /// <summary>How much nearer to white finger ends are than the rest of their glove.</summary>
    private const float k_tipLight = 0.4f;

    private static readonly Colour32[] s_colours = Array.ConvertAll(PersonColours.s_flat, colour => Colour.Lerp(Colour.Black, colour, k_shade).ToBytes());

    private readonly Dictionary<(Mesh, Colour32, Colour32), Mesh> m_dressed = [];
    private readonly Dictionary<Mesh, Mesh> m_plain = [];

    internal void Dress(SceneObject model, int player) => Paint(model, GloveMeshes.s_glove, ColourOf(player));

    /// <summary>Colours the ring at the wrist of the user's own gloves, which keep theirs: it says which colour the others see. Offline nobody does.</summary>
    internal void DressRing(SceneObject model, int player, bool isOnline) =>
        Paint(model, GloveMeshes.s_light, isOnline ? ColourOf(player) : GloveMeshes.s_light);

    private static Colour32 ColourOf(int player) => s_colours[World.Current.Room.FindPlayer(player)?.Seat ?? 0];

    private void Paint(SceneObject model, Colour32 from, Colour32 to)
    {
        foreach (MeshRenderer renderer in model.GetAllBelow<MeshRenderer>(inactiveToo: true))
            if (renderer.Mesh is { } mesh)
                renderer.Mesh = Painted(m_plain.GetValueOrDefault(mesh, mesh), from, to);
    }

    private Mesh Painted(Mesh mesh, Colour32 from, Colour32 to)
    {
        if (from.Equals(to))
            return mesh;
        if (m_dressed.TryGetValue((mesh, from, to), out Mesh? known))
            return known;
        Mesh dressed = mesh.Clone();
        Colour32 tip = from.Equals(GloveMeshes.s_glove) ? Colour.Lerp(Colour.FromBytes(to.R, to.G, to.B), Colour.White, k_tipLight).ToBytes() : GloveMeshes.s_tip;
        dressed.Colours = Array.ConvertAll(mesh.Colours, each => each.Equals(from) ? to : each.Equals(GloveMeshes.s_tip) ? tip : each);
        m_plain[dressed] = mesh;
        return m_dressed[(mesh, from, to)] = dressed;
    }
}
