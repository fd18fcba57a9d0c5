using System.Numerics;
using Brelun.Core;
using Brelun.Sharing;
using Platform.Graphics;
using Platform.Maths;
using Platform.Scene;

namespace App;

/// <summary>Every toy and tool of the catalogue from the front, cut out. Each picture is as wide and as high as its thing.</summary>
internal static class ToyPhotos
{
    private const int k_longestSide = 360;

    /// <summary>Points of what the camera sees, of which a picture is only a part.</summary>
    private const int k_seenWidth = 1104, k_seenHeight = 864;

    /// <summary>Points around the thing: widgets cut off up to a fortieth.</summary>
    private const int k_rim = 8;

    /// <summary>Airplanes are seen from higher up: along their wings they would be thin.</summary>
    private static readonly Quaternion s_view = Rotation.FromEuler(0, 215, 0), s_viewOfWings = Rotation.FromEuler(-18, 0, 0) * s_view;

    /// <param name="folder">That of all photos.</param>
    internal static void Take(string folder)
    {
        using var studio = new Studio(k_seenWidth, k_seenHeight);
        using World.Visit visit = studio.World.Enter();
        HashSet<int> airplanes = [.. ItemSystemUtility.GetAllSubtypeItems<ItemBase>(ItemType.Toys, [nameof(ToysSubtypes.Airplanes)]).Select(static item => item.itemID)];
        foreach (ItemType type in (ReadOnlySpan<ItemType>)[ItemType.Toys, ItemType.Tools])
            foreach (ItemBase item in ItemSystemUtility.GetAllTypeItems<ItemBase>(type))
                if (ItemManager.Instance.Spawn(item.itemID, type, Vector3.Zero, Quaternion.Identity, 0) is { } thing)
                {
                    studio.Place(thing);
                    thing.Transform.Rotation = airplanes.Contains(item.itemID) ? s_viewOfWings : s_view;
                    Texture picture = Frame(studio.ShootCutOut());
                    PictureFile.SavePng(Path.Combine(folder, $"{type}/{item.itemID}.png"), picture.Width, picture.Height, picture.Pixels);
                    studio.Remove(thing);
                }
    }

    /// <summary>The part with the thing in it.</summary>
    private static Texture Frame(Texture whole)
    {
        (int left, int top, int right, int bottom) = Studio.FindThing(whole);
        (int width, int height) = (right - left + 2 * k_rim, bottom - top + 2 * k_rim);
        byte[] pixels = new byte[width * height * 4];
        for (int y = top; y < bottom; y++)
            whole.Pixels.AsSpan((y * whole.Width + left) * 4, (right - left) * 4).CopyTo(pixels.AsSpan(((y - top + k_rim) * width + k_rim) * 4));
        float scale = (float)k_longestSide / Math.Max(width, height);
        return TextureResampler.Resample(new Texture(width, height, pixels), (int)MathF.Round(width * scale), (int)MathF.Round(height * scale));
    }
}
