using Brelun.Content.Cloud;
using Brelun.Sketchfab;
using Platform.Storage;
using Platform.Web;

namespace Brelun.Content;

/// <summary>
/// Models of the library that the services of this room don't know, because they come from another version of the program.
/// Whoever brings one has it in the cache: from there it goes to the others as a file of its own.
/// </summary>
internal sealed class UnknownModels
{
    /// <summary>Those who wait for what becomes of an id.</summary>
    private readonly Dictionary<string, Action<string>> m_asked = [];

    /// <param name="rename">Gets the id under which others find it, if they don't know this one.</param>
    internal void Offer(string uid, Action<string> rename)
    {
        // A public library is the same for all, and what isn't in the cache yet comes from these very services.
        PersistentFileCache cache = PersistentFileCacheManager.Instance.GetSketchfabCache();
        if (DroppedModels.IsId(uid) || !ServiceAddresses.Current.Models.StartsWith('/')
            || !cache.IsInPersistentModels(uid, SketchfabNetworkObject.k_expectedFile, SketchfabNetworkObject.k_otherFiles, out _))
            return;
        if (m_asked.TryGetValue(uid, out Action<string>? others))
        {
            m_asked[uid] = others + rename;
            return;
        }
        m_asked[uid] = rename;
        SharedFiles files = SharedFiles.Instance;
        files.World.Web.Send(files, new WebRequest(Utils.buildModelFetchUrl(uid)) { Method = HttpMethod.Head }, answer =>
        {
            if (answer.Code == 404)
                Bring(files, cache, uid);
            else
                m_asked.Remove(uid);
        });
    }

    private void Bring(SharedFiles files, PersistentFileCache cache, string uid)
    {
        I_FileLayer layer = files.World.Data.Files;
        files.World.Background.Run(files, () =>
        {
            byte[] archive = Pack(cache, layer, uid);
            return (Archive: archive, Id: DroppedModels.Keep(cache, layer, archive) ?? throw new InvalidDataException("There is no model in it"));
        }, brought =>
        {
            files.Share(DroppedModels.AddressOf(brought.Id), brought.Archive);
            if (m_asked.Remove(uid, out Action<string>? rename))
                rename(brought.Id);
        }, failure =>
        {
            Log.Warning($"Others can't see the model {uid}: {failure.Message}");
            m_asked.Remove(uid);
        });
    }

    private static byte[] Pack(PersistentFileCache cache, I_FileLayer files, string uid)
    {
        string entry = Path.Combine(cache.GetPersistentStoragePath(), uid);
        return Archives.Pack(files.FilesBelow(entry).Select(file => (Path.GetRelativePath(entry, file.Path).Replace('\\', '/'), files.Read(file.Path))));
    }
}
