using System.Runtime.InteropServices;

namespace Platform.Models.Gltf;

/// <summary>
/// Turns a surface that is told by what it scatters, what it mirrors and its gloss into one told by colour, metal and
/// roughness.
/// </summary>
internal sealed class GlossConverter(Vector4 scattered, Vector3 mirrored, float gloss)
{
    /// <summary>What everything mirrors that is no metal.</summary>
    private const float k_plain = 0.04f;

    private static readonly float[] s_toLight = [.. Enumerable.Range(0, 256).Select(i => Colour.ToLight(i / 255f))];

    internal Material Convert(SurfaceDetail? detail)
    {
        (Vector4 colour, float metal) = Convert(scattered, mirrored);
        return new Material(Shading.Lit, Colour.FromLight(colour)) { Metallic = metal, Roughness = Scalar.Clamp01(1 - gloss), Detail = detail };
    }

    /// <summary>Pictures of colour and of metal, of which either source may be missing.</summary>
    internal (Texture Colour, Texture Metal) Convert(Texture? scatteredMap, Texture? mirroredMap)
    {
        Texture leader = scatteredMap ?? mirroredMap!;
        (int width, int height) = (leader.Width, leader.Height);
        byte[] colours = new byte[width * height * 4], metals = new byte[width * height * 4];
        Parallel.For(0, height, y =>
        {
            Span<Colour32> toColour = MemoryMarshal.Cast<byte, Colour32>(colours.AsSpan()).Slice(y * width, width);
            Span<Colour32> toMetal = MemoryMarshal.Cast<byte, Colour32>(metals.AsSpan()).Slice(y * width, width);
            for (int x = 0; x < width; x++)
            {
                Colour32 first = PointOf(scatteredMap, x, y, width, height), second = PointOf(mirroredMap, x, y, width, height);
                (Vector4 colour, float metal) = Convert(scattered * Light(first), mirrored * Light(second).AsVector3());
                toColour[x] = Colour.FromLight(colour).ToBytes();
                toMetal[x] = new Colour(0, 1 - gloss * second.A / 255f, metal).ToBytes();
            }
        });
        return (GltfPictures.Finish(new Texture(width, height, colours), leader.EdgeX, leader.EdgeY),
            GltfPictures.Finish(new Texture(width, height, metals), leader.EdgeX, leader.EdgeY));
    }

    /// <summary>
    /// Colour and metal of one point. With u the part that is no metal, a colour c scatters c·u and mirrors 0.04·u + c·(1 - u). Both are known, so u solves
    /// 0.04·u² - (mirrored + scattered)·u + scattered = 0.
    /// </summary>
    private static (Vector4 Colour, float Metal) Convert(Vector4 scattered, Vector3 mirrored)
    {
        Vector3 colour = scattered.AsVector3() * (1 - Math.Clamp(mirrored.LargestComponent(), 0, 1)) / (1 - k_plain);
        float scatters = Brightness(colour), mirrors = Brightness(mirrored), sum = scatters + mirrors;
        float plain = mirrors <= k_plain ? 1 : Scalar.Clamp01((sum - MathF.Sqrt(MathF.Max(sum * sum - 4 * k_plain * scatters, 0))) / (2 * k_plain));
        colour += Vector3.Max(mirrored - new Vector3(k_plain * plain), Vector3.Zero);
        return (new Vector4(colour, scattered.W), 1 - plain);
    }

    private static float Brightness(Vector3 light) => Vector3.Dot(light, new Vector3(0.299f, 0.587f, 0.114f));

    private static Vector4 Light(Colour32 c) => new(s_toLight[c.R], s_toLight[c.G], s_toLight[c.B], c.A / 255f);

    private static Colour32 PointOf(Texture? map, int x, int y, int width, int height) =>
        map is null ? Colour32.White : MemoryMarshal.Cast<byte, Colour32>(map.Pixels.AsSpan())[y * map.Height / height * map.Width + x * map.Width / width];
}
