using Brelun.Content;
using Brelun.VoxelEngine;
using Platform.Models;
using Platform.Storage;
using Platform.Web;

namespace Brelun.Sketchfab;

/// <summary>
/// Pictures of models that nobody has photographed, as people's own are. They are drawn one after the other, while somebody looks,
/// and kept: the next start needs no model for them.
/// </summary>
internal sealed class DrawnPictures : Component
{
    private const string k_file = "drawn.png";
    private const int k_side = 256;

    /// <summary>Bytes of the largest model whose picture is drawn beforehand. Larger ones are drawn once they are in the room.</summary>
    private const int k_largestModel = 32 * 1024 * 1024;

    private readonly Queue<(SketchfabModel Model, Action<Texture?> Then)> m_waiting = [];
    private readonly HashSet<string> m_cantBeDrawn = [];

    private static PersistentFileCache Kept => PersistentFileCacheManager.Instance.GetWebCache();

    /// <param name="then">Gets null when there is none.</param>
    internal void Draw(SketchfabModel model, Action<Texture?> then)
    {
        m_waiting.Enqueue((model, then));
        if (m_waiting.Count == 1)
            After(0, DrawNext);
    }

    private void DrawNext()
    {
        SketchfabModel model = m_waiting.Peek().Model;
        string uid = model.uid;
        I_FileLayer files = World.Data.Files;
        PersistentFileCache kept = Kept;
        string folder = SketchfabNetworkObject.FolderOf(uid);
        if (!model.IsInUse() || m_cantBeDrawn.Contains(uid))
            Finish(null);
        else if (kept.IsInPersistentModels(uid, k_file, null, out string? picture))
            Run(() => PictureFile.Load(files.Read(picture)));
        else if (SketchfabNetworkObject.IsCached(uid, out string? path))
            Run(() => Draw(files, path, folder, kept, uid));
        else if (DroppedModels.IsId(uid) && model.archiveSize is > 0 and <= k_largestModel)
            World.Web.Send(this, new WebRequest(DroppedModels.AddressOf(uid)) { LargestAnswer = k_largestModel }, answer =>
            {
                if (answer.HasSucceeded)
                    Run(() => DrawPacked(files, answer.Bytes, kept, uid));
                else
                    Finish(null);
            });
        else
            Finish(null);
    }

    private void Run(Func<Texture?> work) => World.Background.Run(this, work, Finish, failure =>
    {
        string uid = m_waiting.Peek().Model.uid;
        Log.Warning($"There is no picture of {uid}: {failure.Message}");
        if (failure is ModelException or InvalidDataException)
            m_cantBeDrawn.Add(uid);
        Finish(null);
    });

    private void Finish(Texture? picture)
    {
        m_waiting.Dequeue().Then(picture);
        if (m_waiting.Count > 0)
            After(0, DrawNext);
    }

    private static Texture Draw(I_FileLayer files, string path, string root, PersistentFileCache kept, string uid)
    {
        Texture picture = ModelPicture.Draw(files, path, root, k_side, DefaultThumbnail.s_ground);
        kept.SaveByteArrayToPersistentModels(PictureFile.ToPng(picture.Width, picture.Height, picture.Pixels), uid, k_file);
        return picture;
    }

    /// <summary>Draws a packed model and keeps only the picture: the model would make others go that are in somebody's scene.</summary>
    private static Texture? DrawPacked(I_FileLayer files, byte[] model, PersistentFileCache kept, string uid)
    {
        string folder = kept.GetUniqueTemporaryStoragePath();
        try
        {
            return ModelArchive.Unpack(files, model, folder) is { } path ? Draw(files, path, folder, kept, uid)
                : throw new InvalidDataException("There is no model in it");
        }
        finally
        {
            files.DeleteFolder(folder);
        }
    }
}
