using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>
/// Who has only looked on in a room loses nothing with its scene. But if he is the first one back, it stands there again, as the first toys
/// would: whoever has worked on it can bring what he has in its place.
/// </summary>
public sealed partial class KeptScenes
{
    /// <summary>Settings that say where, on which stage and as what the scene stood.</summary>
    private const string k_roomOfSeen = "SeenSceneStoodIn", k_stageOfSeen = "SeenSceneStoodOn", k_viewsOfSeen = "SeenSceneHasViews";

    private static void KeepSeen(KeptScene? scene)
    {
        Empty(k_seen);
        if (scene is null || PersistenceManager.Instance.SaveNow(NameIn(k_seen), scene.Data) is not null)
            return;
        Notes.Set(k_roomOfSeen, Notes.Get(k_roomOfScene, ""));
        Notes.Set(k_stageOfSeen, Notes.Get(k_stageOfScene, 0));
        Notes.Set(k_viewsOfSeen, DescribeViews(scene.Data));
    }

    private KeptScene? FindSeen() => IsHere(k_roomOfSeen) && Read(k_seen, k_stageOfSeen, k_viewsOfSeen) is { } scene
        ? scene with { State = new Stage.SceneState(IsFirst: true) }
        : null;
}
