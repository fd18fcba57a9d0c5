/*
 * Supplies round colour pickers with painted pictures and the flat meshes that show them.
 * Materials are made at first use and kept; meshes are kept by their three radii, so callers with
 * equal radii share one object. Paint and MakeDisc must agree on the layout: the picture's first
 * row is the top of the disc.
 */
namespace Brelun.UI;

public sealed partial class UiAssets
{
    private const int k_pictureSide = 256;
    private const int k_discSteps = 48;

    private readonly Dictionary<(float, float, float), Mesh> m_discs = [];
    private Material? m_colours, m_greys, m_dimColours;

    /// <summary>What the colour disc picks from, as a picture.</summary>
    public Material Colours => m_colours ??= Paint(isGrey: false);

    /// <summary>The picture of a colour disc that can't be used.</summary>
    public Material DimColours => m_dimColours ??= MakeDim();

    public Material Greys => m_greys ??= Paint(isGrey: true);

    /// <summary>A flat ring or disc with the picture of a whole colour disc on it.</summary>
    /// <param name="whole">Radius of that disc.</param>
    public Mesh DiscOf(float inner, float outer, float whole)
    {
        if (!m_discs.TryGetValue((inner, outer, whole), out Mesh? mesh))
            m_discs[(inner, outer, whole)] = mesh = MakeDisc(inner, outer, whole);
        return mesh;
    }

    private Material MakeDim()
    {
        // Cloned because Colours is shared: tinting it directly would dim usable discs too.
        Material dim = Colours.Clone();
        dim.Colour = UiStyle.s_dim * 0.6f;
        return dim;
    }

    private static Material Paint(bool isGrey)
    {
        byte[] pixels = new byte[k_pictureSide * k_pictureSide * 4];
        for (int i = 0; i < k_pictureSide * k_pictureSide; i++)
        {
            // Samples pixel centres, with y turned upwards: pixel 0 is (0.5, 255.5), which lies at
            // (-127.5, 127.5) from the middle.
            var point = new Vector2(i % k_pictureSide + 0.5f, k_pictureSide - i / k_pictureSide - 0.5f);
            Colour32 colour = ColorDisc.At(point - new Vector2(k_pictureSide / 2f), k_pictureSide / 2f, isGrey).ToBytes();
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = (colour.R, colour.G, colour.B, 255);
        }
        return new Material(Shading.Unlit, Colour.White) { Texture = new Texture(k_pictureSide, k_pictureSide, pixels) };
    }

    private static Mesh MakeDisc(float inner, float outer, float whole)
    {
        var points = new Vector3[k_discSteps * 2];
        var indices = new List<int>();
        for (int i = 0; i < k_discSteps; i++)
        {
            (float sin, float cos) = MathF.SinCos(-i * 2 * MathF.PI / k_discSteps);
            points[i * 2] = new Vector3(cos * inner, sin * inner, 0);
            points[i * 2 + 1] = new Vector3(cos * outer, sin * outer, 0);
        }
        // The pairs stop one step short of a full turn, so closing the ring is left to Connect.
        SlabMesh.Connect(indices, 0, k_discSteps);
        return new Mesh("Disc")
        {
            Vertices = points,
            Normals = [.. points.Select(_ => -Vector3.UnitZ)],
            TexturePoints = [.. points.Select(p => new Vector2(0.5f + p.X / (2 * whole), 0.5f - p.Y / (2 * whole)))],
            SubMeshes = [[.. indices]],
        };
    }
}
