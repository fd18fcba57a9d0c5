using Brelun.Content.Cloud;
using Platform.Storage;

namespace Brelun.Content;

/// <summary>
/// Pictures that somebody brought as a file. Their address is made of their content, so it holds in every room, and the
/// services hand the file to whoever sees the picture.
/// </summary>
internal static class DroppedPicture
{
    /// <summary>Finds the kind of a picture by what is in the file: names lie. Null when it is none that can be shown.</summary>
    [AnyThread]
    internal static string? ExtensionOf(ReadOnlySpan<byte> file)
    {
        if (file.StartsWith((ReadOnlySpan<byte>)[0x89, 0x50, 0x4E, 0x47]))
            return "png";
        if (file.StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8, 0xFF]))
            return "jpg";
        return file.StartsWith("GIF8"u8) ? "gif" : null;
    }

    /// <summary>Whether there is a picture in a file, as far as its beginning tells.</summary>
    [AnyThread]
    internal static bool IsOne(string path)
    {
        Span<byte> beginning = stackalloc byte[8];
        try
        {
            using FileStream file = File.OpenRead(path);
            return ExtensionOf(beginning[..file.ReadAtLeast(beginning, beginning.Length, throwOnEndOfStream: false)]) is not null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Told when it is brought.
            return false;
        }
    }

    internal static void Bring(Component owner, byte[] file, string title, string extension, DroppedFiles.Place place)
    {
        World world = owner.World;
        PersistentFileCache cache = PersistentFileCacheManager.Instance.GetWebCache();
        world.Background.Run(owner, () => Keep(file, extension, cache), ((string Address, Vector2 Size) kept) =>
        {
            (string address, Vector2 size) = kept;
            SharedFiles.Instance.Share(address, file, new BrelunImport { type = BrelunImport.ImportType.IMAGE, title = title, data = address });
            // The pictures of a GIF that are there are shown.
            if (extension == "gif" && FileEnd.IsMissing(file))
                DroppedFiles.Instance.Refuse(FileEnd.k_missing);
            size *= PicturePlace.FirstSideOf(size) / MathF.Max(size.X, size.Y);
            DroppedFiles.Instance.PlaceWhenThereIsRoom(() =>
            {
                float growth = place.Growth;
                Place(address, PicturePlace.Find(world, place.Point, place.Normal, size, ref growth), growth);
            });
        }, DroppedFiles.TellWhyNot);
    }

    /// <summary>Where pictures from the web lie. Answers with its address, width and height.</summary>
    /// <exception cref="RefusalException">It can't be shown.</exception>
    private static (string Address, Vector2 Size) Keep(byte[] file, string extension, PersistentFileCache cache)
    {
        if (PictureFile.FindFlaw(file) is not PictureFlaw.None and var flaw)
            throw new RefusalException(flaw switch
            {
                PictureFlaw.TooLarge => "This picture is too large:<br>it may have up to 67 million points",
                PictureFlaw.Clear => "This picture is clear:<br>there is nothing to see in it",
                _ => FileEnd.IsMissing(file) ? FileEnd.k_missing : "This picture can't be read",
            });
        (int width, int height) = PictureFile.SizeOf(file)!.Value;
        string address = ContentFiles.k_address + ContentFiles.NameOf(file, extension), key = GameUtils.GetSHA256(address)!, name = "img." + extension;
        // Copies of one picture may come together.
        lock (cache)
            return cache.IsInPersistentModels(key, name, null, out _) || cache.SaveByteArrayToPersistentModels(file, key, name)
                ? (address, new Vector2(width, height))
                : throw new IOException("It can't be kept");
    }

    private static void Place(string address, Pose place, float growth)
    {
        SceneObject? made = ItemManager.Instance.Spawn(GameManager.m_imageObjectItemId, ItemType.Internal,
            GameUtils.WorldToStagePoint(place.Position), GameUtils.WorldToStageRotation(place.Rotation), 0);
        if (made?.Get<ImageNetworkObject>() is not { } image)
            return;
        image.Growth = growth;
        image.InitializeWith(address);
        image.LocalSetCollisionMode(BrelunModel.CollisionMode.BasicBox);
    }
}
