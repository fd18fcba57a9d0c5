using System.Runtime.InteropServices;

namespace Platform.Models.Gltf;

/// <summary>The colours of a mesh as a small picture, one block of points each: many programs know no colours of vertices.</summary>
internal sealed class Palette
{
    private const int k_mostColours = 1024;

    private Palette(Texture picture, Vector2[] points) => (Picture, Points) = (picture, points);

    internal Texture Picture { get; }

    /// <summary>Where each vertex finds its colour.</summary>
    internal Vector2[] Points { get; }

    /// <summary>Finds the colours of a mesh. Null when there are too many.</summary>
    internal static Palette? Of(Mesh mesh)
    {
        // Alpha may hold shade that was worked out before.
        Colour32[] colours = [.. mesh.Colours.Select(static colour => colour with { A = 255 }).Distinct()];
        if (colours.Length is 0 or > k_mostColours)
            return null;
        int side = (int)BitOperations.RoundUpToPowerOf2((uint)MathF.Ceiling(MathF.Sqrt(colours.Length)));
        byte[] pixels = new byte[side * side * 4];
        var places = new Dictionary<Colour32, Vector2>();
        MemoryMarshal.AsBytes<Colour32>(colours).CopyTo(pixels);
        for (int i = 0; i < colours.Length; i++)
            places[colours[i]] = (new Vector2(i % side, i / side) + new Vector2(0.5f)) / side;
        var picture = new Texture(side, side, pixels) { Filter = TextureFilter.Point };
        return new Palette(picture, Array.ConvertAll(mesh.Colours, colour => places[colour with { A = 255 }]));
    }
}
