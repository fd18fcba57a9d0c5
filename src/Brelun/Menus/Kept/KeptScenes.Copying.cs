using Brelun.VoxelEditor;
using static Brelun.Menus.KeptFolders;

namespace Brelun.Menus;

/// <summary>
/// While people work on a scene, it is written again and again: neither a power cut nor another user can take away what
/// stood there half a minute before.
/// </summary>
public sealed partial class KeptScenes
{
    /// <summary>Seconds. A copy takes some more.</summary>
    private const float k_timeBetweenCopies = 20;

    /// <summary>Seconds until it is looked again whether a scene that is being loaded stands.</summary>
    private const float k_timeToCome = 1;

    /// <summary>Of each frame.</summary>
    private static readonly TimeSpan s_share = TimeSpan.FromMilliseconds(2);

    private SceneCopy? m_copying;

    /// <summary>The last whole one of this scene.</summary>
    private SceneCopy? m_copy;

    /// <summary>What others have taken away since, thing by thing.</summary>
    private readonly Dictionary<int, SceneCopy.Thing> m_lost = [];

    private bool m_hasToldFailure;

    protected override void OnFrame()
    {
        if (m_copying is not { } copy || GameManager.Instance.GetStage() is not { } stage || !copy.Advance(s_share))
            return;
        m_copying = null;
        DataSave data = copy.Finish(isPrepared: true);
        KeepWhatOthersRemove(copy);
        // A better one follows when the scene ends.
        VoxelPreview? thumbnail = m_copy is null ? VoxelPreviewController.FindThumbnail(stage) : null;
        m_copy = copy;
        if (copy.Things.Count > 0)
            PersistenceManager.Instance.SaveCopy(NameIn(k_now), data, thumbnail is null ? null : SaveFormat.Write(thumbnail), TellFirstFailure);
    }

    private void BeginCopy()
    {
        Stage? stage = GameManager.Instance.GetStage();
        bool isComing = stage is { IsLoading: true } or { AwaitsChildren: true };
        After(isComing ? k_timeToCome : k_timeBetweenCopies, BeginCopy);
        if (stage is { State.HasUnsavedWork: true } && !isComing)
            m_copying = new SceneCopy(stage, m_copy);
    }

    private void TellFirstFailure(string? whyNot)
    {
        if (whyNot is not null && !m_hasToldFailure)
            Tell($"What you make can't be kept.<br>{whyNot}");
        m_hasToldFailure = whyNot is not null;
    }

    /// <summary>The scene ends.</summary>
    private void StopCopying()
    {
        (m_copying, m_copy, m_written) = (null, null, null);
        m_lost.Clear();
    }

    /// <summary>It is saved, or nobody's loss.</summary>
    private void ForgetCopy()
    {
        StopCopying();
        Empty(k_now);
    }

    /// <summary>Somebody else clears the scene, or replaces it. All of it still stands.</summary>
    [Notice]
    private void OnSceneIsBeingEmptied(int player)
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        RememberClearing(stage);
        bool isTheirs = Array.TrueForAll(stage.GetChildren(), thing => thing.IsPartOfPerson || thing.Get<NetView>()!.Maker == player);
        if ((isTheirs && !HasWorked(stage)) || !stage.State.HasUnsavedWork || Record(stage) is not { } scene)
        {
            ForgetCopy();
            return;
        }
        Write(stage, scene);
        StopCopying();
        PutAway(k_now, "What stood here");
    }

    /// <summary>Once it is more than half of the scene, all of that goes into the inventory.</summary>
    private void KeepWhatOthersRemove(SceneCopy now)
    {
        if (m_copy is not { IsOfRoom: true })
            return;
        foreach ((int view, SceneCopy.Thing thing) in m_copy.Things)
            if (!IsPresent(thing.Maker) && UnheardWork.Below(thing.Record).All(HaveOthersRemoved))
                m_lost[view] = thing;
        if (m_lost.Count <= now.Things.Count)
            return;
        DataSave all = now.With([.. now.Things.Values, .. m_lost.Values]);
        m_lost.Clear();
        if (PersistenceManager.Instance.SaveNow(NameIn(k_now), all) is null)
            PutAway(k_now, "What others took away");
    }

    private bool HaveOthersRemoved(int view) => NetManager.Instance.FindNetviewById(view) is null && !World.Service<Handiwork>().HasRemoved(view);

    /// <summary>Others may remove what they have made themselves.</summary>
    private bool IsPresent(int maker) => maker != World.Room.LocalPlayer.Number && World.Room.FindPlayer(maker) is not null;

    /// <summary>Whether the local user has made, changed or removed anything there.</summary>
    private static bool HasWorked(Stage stage)
    {
        var works = World.Current.Service<Handiwork>();
        return works.MadeSince(0).Union(works.ChangedSince(0)).Select(NetManager.Instance.FindNetviewById)
            .Any(view => view is null || (view.Get<NetworkObject>() is { } thing && thing != stage));
    }
}
