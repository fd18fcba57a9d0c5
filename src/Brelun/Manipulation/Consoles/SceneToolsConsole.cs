namespace Brelun.Manipulation;

/// <summary>Scales, moves and turns the whole scene about its centre, by typed amounts.</summary>
public sealed partial class SceneToolsConsole : UIWindow3D
{
    /// <summary>By then everybody knows that the things are held.</summary>
    private const float k_timeToChange = 1;

    private const float k_timeToLetGo = 2;

    /// <summary>Only what stands on the stage itself: groups take their members along.</summary>
    private static IEnumerable<Interactible> Things =>
        GameManager.Instance.GetStage()?.GetChildren().Select(child => child.Get<Interactible>()).OfType<Interactible>() ?? [];

    public void OnScaleByPressed() => Change(ExecuteChangeScale);
    public void OnMoveByPressed() => Change(ExecuteMoveBy);
    public void OnRotateByPressed() => Change(ExecuteRotateBy);
    public void OnClosedPressed() => GameManager.Instance.HideSceneToolsConsole();

    protected override void OnDestroyed()
    {
        if (IsPending(ExecuteInteractionEnd) && GameManager.Instance.IsAlive())
            ExecuteInteractionEnd();
    }

    private void Change(Action change)
    {
        ExecuteInteractionBegin();
        After(k_timeToChange, change);
        After(k_timeToLetGo, ExecuteInteractionEnd);
    }

    private static void ExecuteInteractionBegin()
    {
        foreach (Interactible thing in Things)
            thing.LocalInteractionBegin(BPNode.CenterEye, lockBeaconLocallyToo: false);
    }

    private static void ExecuteInteractionEnd()
    {
        foreach (Interactible thing in Things)
            thing.LocalInteractionEnd(BPNode.CenterEye);
    }

    private void ExecuteChangeScale()
    {
        float scale = Read(m_scaleByText);
        if (scale <= 0)
            return;
        foreach (Interactible thing in Things)
        {
            thing.LocalScaleTo(thing.m_currentScale * scale);
            thing.LocalTranslateTo(thing.Transform.LocalPosition * scale);
        }
    }

    private void ExecuteMoveBy()
    {
        var way = new Vector3(Read(m_moveXText), Read(m_moveYText), Read(m_moveZText));
        foreach (Interactible thing in Things)
            thing.LocalTranslateTo(thing.Transform.LocalPosition + way);
    }

    private void ExecuteRotateBy()
    {
        Quaternion turn = Rotation.FromEuler(0, Read(m_rotateText), 0);
        foreach (Interactible thing in Things)
        {
            thing.LocalRotateTo(turn * thing.Transform.LocalRotation);
            thing.LocalTranslateTo(turn.Rotate(thing.Transform.LocalPosition));
        }
    }

    /// <summary>0 when it is no number.</summary>
    private static float Read(UIInputTextField field) => field.GetNumericValue(out float value) ? value : 0;
}
