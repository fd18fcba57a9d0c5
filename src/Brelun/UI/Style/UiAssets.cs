namespace Brelun.UI;

/// <summary>
/// The materials and slabs that all widgets of a world share. Get it with <c>World.Service&lt;UiAssets&gt;()</c>.
/// </summary>
public sealed partial class UiAssets
{
    private readonly Dictionary<Slab, Mesh> m_slabs = [];
    private readonly Dictionary<Colour, Material> m_flat = [];
    private readonly Dictionary<(Vector2, float, float, float), Mesh> m_pictures = [];

    public Material Rest { get; } = UiStyle.MakeSlab(SlabState.Rest);
    public Material Pointed { get; } = UiStyle.MakeSlab(SlabState.Pointed);
    public Material Pressed { get; } = UiStyle.MakeSlab(SlabState.Pressed);

    /// <summary>Pressed keys on a card before the view, which is flat.</summary>
    public Material PressedCard { get; } = UiStyle.MakeSlab(UiStyle.s_ember, UiStyle.s_honey);

    /// <summary>Chosen and staying so.</summary>
    public Material On { get; } = UiStyle.MakeSlab(SlabState.On);

    /// <summary>A widget that can't be used.</summary>
    public Material Off { get; } = UiStyle.MakeSlab(SlabState.Off);

    /// <summary>Turns cream letters into dim ones.</summary>
    public Material OffLetters { get; } = UiStyle.MakeFlat(new Colour(
        UiStyle.s_dim.R / UiStyle.s_cream.R, UiStyle.s_dim.G / UiStyle.s_cream.G, UiStyle.s_dim.B / UiStyle.s_cream.B));

    /// <summary>Ground of names that show on highlight.</summary>
    public Material Tag { get; } = UiStyle.MakeSlab(UiStyle.s_ink, UiStyle.s_periwinkle);

    /// <summary>Ground of popups, on whatever they lie.</summary>
    public Material Popup { get; } = UiStyle.MakeSlab(UiStyle.s_body, UiStyle.s_pointed);

    /// <summary>Material of something to type in: its edge alone shows its state.</summary>
    public Material Field { get; } = UiStyle.MakeFlat(UiStyle.s_groove);
    public Material FieldPointed { get; } = UiStyle.MakeSlab(UiStyle.s_groove, UiStyle.s_periwinkle);
    public Material FieldRefused { get; } = UiStyle.MakeSlab(UiStyle.s_groove, UiStyle.s_missing);
    public Material FieldOff { get; } = UiStyle.MakeFlat(UiStyle.s_fieldOff);
    public Material FieldActive { get; } = UiStyle.MakeSlab(UiStyle.s_groove, UiStyle.s_honey);

    /// <summary>What can be moved, with a pointer on it.</summary>
    public Material IvoryPointed { get; } = UiStyle.MakeSlab(UiStyle.s_ivory, UiStyle.s_periwinkle);

    /// <summary>What can be moved, while it is being moved.</summary>
    public Material IvoryHeld { get; } = UiStyle.MakeSlab(UiStyle.s_ivory, UiStyle.s_honey);

    public Material Unseen { get; } = new(Shading.Unlit, Colour.Clear) { IsTransparent = true };

    public Material Shadow { get; } = new(Shading.Unlit, UiStyle.s_shadow) { IsTransparent = true };

    /// <summary>A material with one colour in every state.</summary>
    public Material Flat(Colour colour)
    {
        if (!m_flat.TryGetValue(colour, out Material? material))
            m_flat[colour] = material = UiStyle.MakeFlat(colour);
        return material;
    }

    /// <summary>A flat box with rounded corners that a picture fills. What doesn't fit is cut off on both sides alike.</summary>
    /// <param name="aspect">Width of the picture by its height.</param>
    /// <param name="part">Of the picture, around its middle. The rest is cut off all around.</param>
    public Mesh PictureOf(Vector2 size, float radius, float aspect, float part = 1)
    {
        // Nobody sees the difference, and pictures share their meshes.
        aspect = MathF.Round(Math.Clamp(aspect, 0.1f, 10) * 20) / 20;
        part = MathF.Ceiling(part * 20) / 20;
        var key = (size, radius, aspect, part);
        if (!m_pictures.TryGetValue(key, out Mesh? mesh))
        {
            mesh = m_pictures[key] = SlabMesh.Make(new Slab(size.X, size.Y, radius) { Thickness = 0, Bevel = 0, Shadow = 0, Fade = 0 });
            float shape = size.X / size.Y;
            Vector2 whole = size / part * new Vector2(MathF.Max(1, aspect / shape), MathF.Max(1, shape / aspect));
            mesh.TexturePoints = [.. mesh.Vertices.Select(p => new Vector2(0.5f + p.X / whole.X, 0.5f - p.Y / whole.Y))];
        }
        return mesh;
    }

    public Mesh MeshOf(Slab slab)
    {
        if (!m_slabs.TryGetValue(slab, out Mesh? mesh))
            m_slabs[slab] = mesh = SlabMesh.Make(slab);
        return mesh;
    }
}
