namespace Brelun.Keeping;

/// <summary>The first toys at home are nobody's work, also after something was made beside them and has gone again.</summary>
public sealed partial class KeptScenes
{
    private void FollowWork(Handiwork.DEED deed)
    {
        if (deed == Handiwork.DEED.REMOVED)
            After(0, ForgetUndoneWork);
        if (deed == Handiwork.DEED.MADE)
            FloatingTextManager.Instance.Withdraw(k_cleared);
    }

    private void ForgetUndoneWork()
    {
        if (GameManager.Instance.GetStage() is { } stage)
            ForgetUndoneWork(stage);
    }

    /// <summary>
    /// Lets the first scene count as untouched, and deletes its copy, if nothing is left of what was done there: a model in which
    /// nothing was drawn goes by itself.
    /// </summary>
    private void ForgetUndoneWork(Stage stage)
    {
        if (NetManager.Instance.IsOnline || stage.State is not { IsFirst: true, HasUnsavedWork: true } || !IsAsItCame(stage))
            return;
        stage.State = stage.State with { Unsaved = Stage.WORK.NONE };
        ForgetCopy();
    }

    /// <summary>Whether all that the user has worked on was made by him and has gone.</summary>
    private bool IsAsItCame(Stage stage)
    {
        var works = World.Service<Handiwork>();
        HashSet<int> made = works.MadeSince(0);
        return made.Union(works.ChangedSince(0)).All(view =>
            view == stage.GetNetworkViewId() || (made.Contains(view) && !NetManager.Instance.FindNetviewById(view).IsAlive()));
    }
}
