using Brelun.Core;
using Brelun.Previews;
using Brelun.Sharing;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;
using SkiaSharp;

namespace App;

/// <summary>
/// Makes the picture of a published thing for people with a browser: the photograph of a scene, else the voxel preview, seen from the
/// front, a little aside and from above.
/// </summary>
internal static class PreviewPainter
{
    private const int k_side = 640;

    /// <summary>Points along both axes that become one, so that edges are smooth and voxels leave no gaps between them.</summary>
    private const int k_finer = 4;

    private const float k_margin = 0.06f;

    /// <summary>Width of a photograph by its height.</summary>
    private const float k_shape = 4f / 3;

    private const int k_mostVoxels = 200_000;

    /// <summary>Degrees by which one looks from aside and from above.</summary>
    private const float k_aside = 27, k_above = 24;

    private static readonly (float Sine, float Cosine) s_aside = MathF.SinCos(k_aside * Scalar.k_degToRad), s_above = MathF.SinCos(k_above * Scalar.k_degToRad);

    /// <summary>A PNG, or null for what can't be read.</summary>
    internal static byte[]? Paint(byte[] record)
    {
        try
        {
            VoxelPreview preview = SaveFormat.Read<VoxelPreview>(record);
            if (preview.LoadPhoto() is { } photo)
                return Cut(photo);
            if (preview.serializedVolume is not { compressedFrames: [var frame, ..] } volume)
                return null;
            var size = new VoxelGrid(volume.xSize, volume.ySize, volume.zSize);
            return size is { IsReasonable: true, Count: <= k_mostVoxels }
                ? Paint(FrameBlob.Decompress(frame, size, Voxel.SERIALIZATION_FORMAT.SRGB), size, isTurned: preview.m_frontAngle == 0)
                : null;
        }
        catch (Exception e) when (e is InvalidDataException or EndOfStreamException)
        {
            return null;
        }
    }

    /// <summary>The things of a photograph in the shape that web pages have room for.</summary>
    private static byte[] Cut(FramedPhoto photo)
    {
        Texture whole = photo.Picture;
        float part = photo.PartFor(k_shape);
        int width = (int)(part * MathF.Min(whole.Width, whole.Height * k_shape)), height = (int)(width / k_shape);
        int left = (whole.Width - width) / 2, top = (whole.Height - height) / 2;
        byte[] pixels = new byte[4 * width * height];
        for (int y = 0; y < height; y++)
            whole.Pixels.AsSpan(4 * ((top + y) * whole.Width + left), 4 * width).CopyTo(pixels.AsSpan(4 * y * width));
        return PictureFile.ToPng(width, height, pixels);
    }

    /// <param name="isTurned">Its front is where z begins.</param>
    private static byte[] Paint(Voxel[] voxels, VoxelGrid size, bool isTurned)
    {
        float width = size.X * s_aside.Cosine + size.Z * s_aside.Sine, depth = size.X * s_aside.Sine + size.Z * s_aside.Cosine;
        float height = size.Y * s_above.Cosine + depth * s_above.Sine;
        float scale = k_side * (1 - 2 * k_margin) / MathF.Max(width, height);
        using var bitmap = new SKBitmap(new SKImageInfo(k_side * k_finer, k_side * k_finer, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColor.Parse("#F3E2C9"));
        canvas.Scale(k_finer);
        canvas.Translate((k_side - width * scale) / 2, (k_side - height * scale) / 2);
        canvas.Scale(scale);
        PaintShade();
        // From the back to the front.
        for (int x = 0; x < size.X; x++)
            for (int z = 0; z < size.Z; z++)
                for (int y = 0; y < size.Y; y++)
                    if (VoxelAt(x, y, z) is { Active: true, Color: var colour })
                        PaintVoxel(canvas, colour, x, y, z);
        canvas.Flush();
        using SKBitmap small = bitmap.Resize(bitmap.Info.WithSize(k_side, k_side), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return PictureFile.ToPng(k_side, k_side, small.Bytes);

        void PaintVoxel(SKCanvas canvas, Colour32 colour, int x, int y, int z)
        {
            if (!IsSolid(x, y + 1, z))
                Face(canvas, colour, 1, At(x, y + 1, z), At(x + 1, y + 1, z), At(x + 1, y + 1, z + 1), At(x, y + 1, z + 1));
            if (!IsSolid(x + 1, y, z))
                Face(canvas, colour, 0.72f, At(x + 1, y, z), At(x + 1, y + 1, z), At(x + 1, y + 1, z + 1), At(x + 1, y, z + 1));
            if (!IsSolid(x, y, z + 1))
                Face(canvas, colour, 0.9f, At(x, y, z + 1), At(x, y + 1, z + 1), At(x + 1, y + 1, z + 1), At(x + 1, y, z + 1));
        }

        // Soft, on the ground, and away from the light side.
        void PaintShade()
        {
            using var shade = new SKPaint { Color = SKColor.Parse("#6E4A2E").WithAlpha(90), ImageFilter = SKImageFilter.CreateBlur(0.8f, 0.5f) };
            using var ground = new SKPathBuilder();
            for (int x = 0; x < size.X; x++)
                for (int z = 0; z < size.Z; z++)
                    if (IsSolid(x, 0, z) || IsSolid(x, 1, z))
                        ground.AddPoly([At(x, 0, z), At(x + 3, 0, z), At(x + 3, 0, z + 1), At(x, 0, z + 1)], close: true);
            using SKPath path = ground.Detach();
            canvas.DrawPath(path, shade);
        }

        Voxel VoxelAt(int x, int y, int z) => voxels[isTurned ? size.IndexOf(size.X - 1 - x, y, size.Z - 1 - z) : size.IndexOf(x, y, z)];
        bool IsSolid(int x, int y, int z) => size.Contains(x, y, z) && VoxelAt(x, y, z).Active;
        SKPoint At(int x, int y, int z) => new((size.X - x) * s_aside.Cosine + z * s_aside.Sine,
            (size.Y - y) * s_above.Cosine + (x * s_aside.Sine + z * s_aside.Cosine) * s_above.Sine);
    }

    private static void Face(SKCanvas canvas, Colour32 colour, float light, params ReadOnlySpan<SKPoint> corners)
    {
        using var paint = new SKPaint { Color = new SKColor((byte)(colour.R * light), (byte)(colour.G * light), (byte)(colour.B * light)) };
        using var shape = new SKPathBuilder();
        shape.AddPoly(corners.ToArray(), close: true);
        using SKPath path = shape.Detach();
        canvas.DrawPath(path, paint);
    }
}
