using Brelun.Content.Cloud;
using Platform.Storage;

namespace Brelun.Content;

/// <summary>
/// Pictures that somebody brought as a file. Their address is made of their content, so it holds in every room, and the
/// services hand the file to whoever sees the picture.
/// </summary>
internal static class DroppedPicture
{
    /// <summary>By what is in the file: names lie. Null when it is no picture that can be shown.</summary>
    internal static string? ExtensionOf(ReadOnlySpan<byte> file)
    {
        if (file.StartsWith((ReadOnlySpan<byte>)[0x89, 0x50, 0x4E, 0x47]))
            return "png";
        if (file.StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8, 0xFF]))
            return "jpg";
        return file.StartsWith("GIF8"u8) ? "gif" : null;
    }

    /// <param name="point">A place on a surface.</param>
    internal static void Bring(Component owner, byte[] file, string title, string extension, Vector3 point, Vector3 normal)
    {
        World world = owner.World;
        PersistentFileCache cache = PersistentFileCacheManager.Instance.GetWebCache();
        world.Background.Run(owner, () => Keep(file, extension, cache), address =>
        {
            if (address is null || PictureFile.SizeOf(file) is not var (width, height))
            {
                FloatingTextManager.Instance.Display("This picture can't be read");
                return;
            }
            SharedFiles.Instance.Share(address, file, new BrelunImport { type = BrelunImport.ImportType.IMAGE, title = title, data = address });
            Vector2 size = new Vector2(width, height) / Math.Max(width, height) * GameManager.Instance.GetDefaultImageSize();
            Place(address, PicturePlace.Find(world.Physics, point, normal, size));
        }, DroppedFiles.TellWhyNot);
    }

    /// <summary>Where pictures from the web lie. Null when it is damaged.</summary>
    private static string? Keep(byte[] file, string extension, PersistentFileCache cache)
    {
        bool isWhole = extension == "gif" ? MovingPicture.Load(file, mostBytes: 1) is not null : PictureFile.LoadPhoto(file, 256) is not null;
        if (!isWhole)
            return null;
        string address = ContentFiles.k_address + ContentFiles.NameOf(file, extension), key = GameUtils.GetSHA256(address)!, name = "img." + extension;
        return cache.IsInPersistentModels(key, name, null, out _) || cache.SaveByteArrayToPersistentModels(file, key, name) ? address : throw new IOException("It can't be kept");
    }

    private static void Place(string address, Pose place)
    {
        SceneObject? made = ItemManager.Instance.Spawn(GameManager.m_imageObjectItemId, ItemType.Internal,
            GameUtils.WorldToStagePoint(place.Position), GameUtils.WorldToStageRotation(place.Rotation), 0);
        if (made?.Get<ImageNetworkObject>() is not { } image)
            return;
        image.InitializeWith(address);
        image.LocalSetCollisionMode(BrelunModel.CollisionMode.BasicBox);
    }
}
