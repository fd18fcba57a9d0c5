using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Platform.Jobs;
using SharpGLTF.Schema2;
using GltfTexture = SharpGLTF.Schema2.Texture;
using Texture = Platform.Graphics.Texture;

namespace Platform.Models.Gltf;

/// <summary>Makes textures of a model's pictures, each once for each way in which it is used.</summary>
[AnyThread]
internal sealed class GltfPictures : IDisposable
{
    /// <summary>All pictures of a model together get as much memory as so many single ones.</summary>
    private const int k_timesOnePicture = 3;

    private const int k_mostHalvings = 12;

    private readonly ConcurrentDictionary<(int Image, TextureEdge X, TextureEdge Y, bool HasAlpha, bool HasBlocks), Lazy<Texture?>> m_textures = [];

    /// <summary>The same points may be used in many ways, and are there once.</summary>
    private readonly ConcurrentDictionary<(int Image, bool HasAlpha, bool HasBlocks), Lazy<Texture?>> m_read = [];
    private readonly Func<int, int, (int Width, int Height)>? m_pictureSize;
    private readonly int m_halvings;

    /// <summary>Memory for all pictures, until each counts by itself.</summary>
    private readonly FileMemory.Share m_reserved;

    internal GltfPictures(ModelRoot root, Func<int, int, (int Width, int Height)>? pictureSize)
    {
        m_pictureSize = pictureSize;
        long points = root.LogicalTextures.DistinctBy(static texture => (texture.PrimaryImage, texture.Sampler)).Sum(PointsOf);
        m_reserved = FileMemory.Shown.TakePart(points * PictureFile.k_bytesPerShownPoint, k_timesOnePicture);
        while (points * PictureFile.k_bytesPerShownPoint >> 2 * m_halvings > m_reserved.Bytes && m_halvings < k_mostHalvings)
            m_halvings++;
    }

    public void Dispose() => m_reserved.Dispose();

    /// <summary>Some are missing or damaged, or of a kind that can't be read.</summary>
    internal bool AreIncomplete { get; private set; }

    /// <summary>Finds a picture of the model. Null when there is none, or when it can't be read: the model is then shown without it.</summary>
    /// <param name="hasAlpha">Otherwise its alpha means nothing and must not spoil the colours.</param>
    internal Texture? Find(GltfTexture? texture, bool hasAlpha)
    {
        if (texture is null)
            return null;
        Texture? found = Find(texture, texture.PrimaryImage, hasAlpha) ?? Find(texture, texture.FallbackImage, hasAlpha);
        if (found is null)
            AreIncomplete = true;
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
        if (m_read.GetOrAdd((image.LogicalIndex, hasAlpha, hasBlocks), _ => new Lazy<Texture?>(() => Read(image, hasAlpha, hasBlocks))).Value is not { } picture)
            return null;
        return new Texture(picture.Width, picture.Height, picture.Pixels)
        {
            EdgeX = x,
            EdgeY = y,
            Filter = hasBlocks ? TextureFilter.Point : TextureFilter.SmoothWithMips,
            SmallerLevels = picture.SmallerLevels,
            Memory = FileMemory.Shown.Count(PictureFile.k_bytesPerShownPoint * picture.Width * picture.Height),
        };
    }

    private Texture? Read(Image image, bool hasAlpha, bool hasBlocks)
    {
        ReadOnlySpan<byte> file = image.Content.Content.Span;
        (int width, int height) = PictureFile.SizeOf(image.Content.Content) ?? default;
        (width, height) = MipMaps.SizeAt(hasBlocks ? m_halvings : Math.Max(m_halvings, HalvingsOf(width, height)), width, height);
        if (PictureFile.Load(file, width, height) is not { } picture)
        {
            Log.Warning($"A picture of the model can't be read: {image.Name ?? "(no name)"}");
            return null;
        }
        if (!hasAlpha)
            FillAlpha(picture.Pixels);
        if (!hasBlocks)
            MipMaps.AddTo(picture);
        return picture;
    }

    /// <summary>How many points a texture has, as it will be shown.</summary>
    private long PointsOf(GltfTexture texture)
    {
        if (texture.PrimaryImage is not { } image || PictureFile.SizeOf(image.Content.Content) is not var (width, height))
            return 0;
        return (long)width * height >> 2 * HalvingsOf(width, height);
    }

    private int HalvingsOf(int width, int height)
    {
        int wanted = m_pictureSize?.Invoke(width, height).Width ?? width, halvings = 0;
        while (halvings < k_mostHalvings && width >> halvings + 1 >= wanted)
            halvings++;
        return halvings;
    }

    /// <summary>Adds all its smaller levels to a picture.</summary>
    internal static Texture Finish(Texture picture, TextureEdge x, TextureEdge y)
    {
        MipMaps.AddTo(picture);
        return new Texture(picture.Width, picture.Height, picture.Pixels)
        {
            EdgeX = x,
            EdgeY = y,
            Filter = TextureFilter.SmoothWithMips,
            SmallerLevels = picture.SmallerLevels,
        };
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
