using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using SharpGLTF.Schema2;
using GltfTexture = SharpGLTF.Schema2.Texture;
using Texture = Platform.Graphics.Texture;

namespace Platform.Models.Gltf;

/// <summary>Makes textures of a model's pictures, each once for each way in which it is used. From any thread.</summary>
internal sealed class GltfPictures
{
    /// <summary>More than this many points together, and all pictures are shown at half their size, or less.</summary>
    private const long k_mostPoints = 128 * 1024 * 1024;

    private readonly ConcurrentDictionary<(int Image, TextureEdge X, TextureEdge Y, bool HasAlpha, bool HasBlocks), Lazy<Texture?>> m_textures = [];
    private readonly Func<int, int, (int Width, int Height)>? m_pictureSize;
    private readonly int m_halvings;

    internal GltfPictures(ModelRoot root, Func<int, int, (int Width, int Height)>? pictureSize)
    {
        m_pictureSize = pictureSize;
        long points = root.LogicalImages.Sum(image => PictureFile.SizeOf(image.Content.Content) is var (width, height) ? (long)width * height : 0);
        while (points >> 2 * m_halvings > k_mostPoints)
            m_halvings++;
    }

    /// <summary>Some are missing or damaged, or of a kind that can't be read.</summary>
    internal bool AreIncomplete { get; private set; }

    /// <summary>Null when there is none, or when it can't be read: the model is then shown without it.</summary>
    /// <param name="hasAlpha">Otherwise its alpha means nothing and must not spoil the colours.</param>
    internal Texture? Find(GltfTexture? texture, bool hasAlpha)
    {
        if (texture is null)
            return null;
        Texture? found = Find(texture, texture.PrimaryImage, hasAlpha) ?? Find(texture, texture.FallbackImage, hasAlpha);
        AreIncomplete |= found is null;
        return found;
    }

    private Texture? Find(GltfTexture texture, Image? image, bool hasAlpha)
    {
        if (image is null)
            return null;
        TextureEdge x = EdgeOf(texture.Sampler?.WrapS), y = EdgeOf(texture.Sampler?.WrapT);
        bool hasBlocks = texture.Sampler?.MagFilter == TextureInterpolationFilter.NEAREST;
        return m_textures.GetOrAdd((image.LogicalIndex, x, y, hasAlpha, hasBlocks), _ => new Lazy<Texture?>(() => Make(image, x, y, hasAlpha, hasBlocks))).Value;
    }

    private Texture? Make(Image image, TextureEdge x, TextureEdge y, bool hasAlpha, bool hasBlocks)
    {
        if (PictureFile.Load(image.Content.Content.Span) is not { } picture)
        {
            Log.Warning($"A picture of the model can't be read: {image.Name ?? "(no name)"}");
            return null;
        }
        if (!hasAlpha)
            FillAlpha(picture.Pixels);
        return hasBlocks
            ? new Texture(picture.Width, picture.Height, picture.Pixels) { EdgeX = x, EdgeY = y, Filter = TextureFilter.Point }
            : Finish(picture, x, y, Math.Max(m_halvings, HalvingsOf(picture)));
    }

    private int HalvingsOf(Texture picture)
    {
        int wanted = m_pictureSize?.Invoke(picture.Width, picture.Height).Width ?? picture.Width, halvings = 0;
        while (picture.Width >> halvings + 1 >= wanted)
            halvings++;
        return halvings;
    }

    /// <summary>With all its smaller levels; the first ones may be left out.</summary>
    internal static Texture Finish(Texture picture, TextureEdge x, TextureEdge y, int halvings = 0)
    {
        MipMaps.AddTo(picture);
        halvings = Math.Min(halvings, picture.SmallerLevels.Length);
        (int width, int height) = MipMaps.SizeAt(halvings, picture.Width, picture.Height);
        byte[][] levels = [picture.Pixels, .. picture.SmallerLevels];
        return new Texture(width, height, levels[halvings]) { EdgeX = x, EdgeY = y, Filter = TextureFilter.SmoothWithMips, SmallerLevels = levels[(halvings + 1)..] };
    }

    private static void FillAlpha(byte[] pixels)
    {
        foreach (ref uint point in MemoryMarshal.Cast<byte, uint>(pixels.AsSpan()))
            point |= 0xFF000000;
    }

    private static TextureEdge EdgeOf(TextureWrapMode? mode) => mode switch
    {
        TextureWrapMode.CLAMP_TO_EDGE => TextureEdge.Stretched,
        TextureWrapMode.MIRRORED_REPEAT => TextureEdge.Mirrored,
        _ => TextureEdge.Repeated,
    };
}
