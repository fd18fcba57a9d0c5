/*
 * Saves scene objects with the program's own persistence and takes the written records over into
 * the shelf. PublishScene does so with the first table, and Photograph with single things that
 * have a story. Both go through Publish, which adds to the m_things that Fill lists.
 */
using Brelun.Core;
using Brelun.Previews;
using Brelun.Sharing;
using Brelun.Startup;
using Cloud.Shelves;
using Platform.Scene;

namespace App;

internal sealed partial class ShelfCommand
{
    private readonly List<ShelfThing> m_things = [];

    /// <summary>The first scene, for those who have changed theirs.</summary>
    private void PublishScene()
    {
        Stage stage = GameManager.Instance.GetStage()!;
        foreach (Shipment _ in TableScene.Build(stage))
        {
            m_studio.World.Rest(PictureWorld.k_framesToRest);
            Publish(stage.SceneObject, "The table of the first day", "Everything stands where it stood when you came.",
                ItemThumbnails.Scan(stage.SceneObject), isScene: true);
        }
        stage.ClearStage();
    }

    private void Publish(SceneObject thing, string title, string story, VoxelPreview preview, bool isScene)
    {
        // The count grows with each entry, so names don't repeat within a run: shelf/0 and
        // shelf-0, then shelf/1 and shelf-1.
        string path = $"shelf/{m_things.Count}", uid = $"shelf-{m_things.Count}";
        if (!PersistenceManager.Instance.SaveToDisk(path, thing, preview))
            throw new InvalidOperationException($"{title} can't be saved");
        // KeepRecord reads the records back at once, so they must be written by then.
        PersistenceManager.Instance.FinishWrites();
        m_things.Add(new ShelfThing(uid, isScene, title, story, k_author, AppVersion.Text, KeepRecord("prev"), KeepRecord("dat")));

        string KeepRecord(string extension) => Keep(m_studio.World.Data.Read($"{path}.{extension}")!, extension);
    }
}
