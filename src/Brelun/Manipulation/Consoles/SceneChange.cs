namespace Brelun.Manipulation;

/// <summary>One change of everything that stands on the stage, or of one thing: takes hold of it, changes it once everybody knows that, and lets go.</summary>
internal sealed class SceneChange : Component
{
    /// <summary>Seconds from taking hold of the things to changing them: by then everybody knows that they are held.</summary>
    private const float k_timeToChange = 1;

    private const float k_timeToLetGo = 2;

    private Action m_change = null!;
    private Interactible? m_only;

    /// <summary>All things on the stage itself: groups take their members along.</summary>
    internal static IEnumerable<Interactible> Things =>
        GameManager.Instance.GetStage()?.GetChildren().Select(child => child.Get<Interactible>()).OfType<Interactible>() ?? [];

    private IEnumerable<Interactible> Changed => m_only.IsHeld() ? [m_only] : Things;

    /// <param name="only">The thing that changes; by default all do.</param>
    internal static void Begin(Action change, Interactible? only = null)
    {
        if (GameManager.Instance.GetStage() is { } stage)
            stage.World.CreateObject("Change of the scene", stage.SceneObject).Add<SceneChange>(begun => (begun.m_change, begun.m_only) = (change, only));
    }

    protected override void OnCreated()
    {
        ExecuteInteractionBegin();
        After(k_timeToChange, m_change);
        After(k_timeToLetGo, ExecuteInteractionEnd);
    }

    private void ExecuteInteractionBegin()
    {
        foreach (Interactible thing in Changed)
            thing.LocalInteractionBegin(BPNode.CenterEye, lockBeaconLocallyToo: false);
    }

    private void ExecuteInteractionEnd()
    {
        foreach (Interactible thing in Changed)
            thing.LocalInteractionEnd(BPNode.CenterEye);
        SceneObject.Destroy();
    }
}
