using Platform.Storage;

namespace Brelun.Content.Cloud;

/// <summary>
/// Files that others brought, as the caches have them since they were shown here: the room where they could be had may be gone.
/// </summary>
internal sealed class ShownFiles(I_FileLayer files, PersistentFileCache pictures, PersistentFileCache models)
{
    internal static ShownFiles OfThisWorld()
    {
        PersistentFileCacheManager caches = PersistentFileCacheManager.Instance;
        return new ShownFiles(World.Current.Data.Files, caches.GetWebCache(), caches.GetSketchfabCache());
    }

    /// <summary>The bytes of a file that was shown here; null when it isn't there as it was: of a zip only what was in it is.</summary>
    [AnyThread]
    internal byte[]? Find(string name)
    {
        string id = Path.GetFileNameWithoutExtension(name), picture = $"img{Path.GetExtension(name)}";
        if (!pictures.IsInPersistentModels(GameUtils.GetSHA256(ContentFiles.k_address + name), picture, null, out string? path)
            && !models.IsInPersistentModels(id, SketchfabNetworkObject.k_expectedFile, SketchfabNetworkObject.k_otherFiles, out path))
            return null;
        byte[] content = files.Read(path);
        return ContentFiles.Fits(name, content) ? content : null;
    }
}
