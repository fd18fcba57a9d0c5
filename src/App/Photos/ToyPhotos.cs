using System.Numerics;
using Brelun.Core;
using Brelun.Sharing;
using Platform.Graphics;
using Platform.Maths;
using Platform.Scene;

namespace App;

/// <summary>Every toy and tool of the catalogue from the front, cut out and as large as its picture.</summary>
internal static class ToyPhotos
{
    private const int k_width = 276;
    private const int k_height = 216;

    /// <summary>How many times as large it stands before the camera: its picture is only a part of what is seen.</summary>
    private const int k_enlarged = 4;

    private static readonly Quaternion s_view = Rotation.FromEuler(0, 215, 0);

    /// <param name="folder">That of all photos.</param>
    internal static void Take(string folder)
    {
        using var studio = new Studio(k_width * k_enlarged, k_height * k_enlarged);
        using World.Visit visit = studio.World.Enter();
        foreach (ItemType type in (ReadOnlySpan<ItemType>)[ItemType.Toys, ItemType.Tools])
            foreach (ItemBase item in ItemSystemUtility.GetAllTypeItems<ItemBase>(type))
                if (ItemManager.Instance.Spawn(item.itemID, type, Vector3.Zero, Quaternion.Identity, 0) is { } thing)
                {
                    studio.Place(thing);
                    thing.Transform.Rotation = s_view;
                    Texture picture = Frame(studio.ShootCutOut());
                    PictureFile.SavePng(Path.Combine(folder, $"{type}/{item.itemID}.png"), k_width, k_height, picture.Pixels);
                    studio.Remove(thing);
                }
    }

    /// <summary>The part with the thing in it.</summary>
    private static Texture Frame(Texture whole)
    {
        (int left, int top, int right, int bottom) = Studio.FindThing(whole);
        int height = Math.Max(bottom - top, ((right - left) * k_height + k_width - 1) / k_width), width = height * k_width / k_height;
        byte[] pixels = new byte[width * height * 4];
        int fromX = (left + right - width) / 2, fromY = (top + bottom - height) / 2;
        for (int y = top; y < bottom; y++)
            whole.Pixels.AsSpan((y * whole.Width + left) * 4, (right - left) * 4).CopyTo(pixels.AsSpan(((y - fromY) * width + left - fromX) * 4));
        return TextureResampler.Resample(new Texture(width, height, pixels), k_width, k_height);
    }
}
