namespace Brelun.Manipulation;

/// <summary>Scales, moves and turns the whole scene by typed amounts. It stays where it stands.</summary>
public sealed partial class SceneToolsConsole : UIWindow3D
{
    /// <summary>Seconds from taking hold of the things to changing them: by then everybody knows that they are held.</summary>
    private const float k_timeToChange = 1;

    private const float k_timeToLetGo = 2;

    /// <summary>Metres that a thing may sink into the ground and still stands there.</summary>
    private const float k_footInGround = 0.02f;

    private const float k_deepestGround = 3;

    /// <summary>All things on the stage itself: groups take their members along.</summary>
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
        if (scale > 0)
            ChangeAboutMiddle(scale, 0);
    }

    private void ExecuteMoveBy()
    {
        var way = new Vector3(Read(m_moveXText), Read(m_moveYText), Read(m_moveZText));
        foreach (Interactible thing in Things)
            thing.LocalTranslateTo(thing.Transform.LocalPosition + way);
    }

    private void ExecuteRotateBy() => ChangeAboutMiddle(1, Read(m_rotateText));

    /// <summary>
    /// Scales and turns things and the ways between them about the middle of all, each at the height where it stands.
    /// What then has no table below it may fall: the opposite step brings it back.
    /// </summary>
    private static void ChangeAboutMiddle(float scale, float degrees)
    {
        if (GameManager.Instance.GetStage() is not { } stage || scale == 1 && degrees == 0)
            return;
        SceneSpread steps = stage.Spread;
        bool takesBack = steps.TakesBack(scale, degrees, out int step);
        stage.Spread = steps;
        Interactible[] things = [.. Things];
        Vector3 middle = MiddleOf(things);
        Quaternion turn = Rotation.FromEuler(0, degrees, 0);
        foreach (Interactible thing in things)
        {
            if (!takesBack)
                thing.ChangeInStep(step, () => ChangeOne(thing));
            else if (!thing.GoBack(step))
                ChangeOne(thing);
        }

        void ChangeOne(Interactible thing)
        {
            Vector3 place = thing.Transform.LocalPosition, foot = middle with { Y = FindGround(thing) ?? place.Y };
            thing.LocalScaleTo(thing.m_currentScale * scale);
            thing.LocalTranslateTo(foot + turn.Rotate(place - foot) * scale);
            thing.LocalRotateTo(turn * thing.Transform.LocalRotation);
        }
    }

    private static Vector3 MiddleOf(Interactible[] things) =>
        things.Aggregate(Vector3.Zero, (sum, thing) => sum + thing.Transform.LocalPosition) / Math.Max(things.Length, 1);

    /// <summary>Height of the room below the thing, in the scene. Null where there is nothing.</summary>
    private static float? FindGround(Interactible thing)
    {
        var down = new Ray(thing.Transform.Position + new Vector3(0, k_footInGround, 0), -Vector3.UnitY);
        return thing.World.Physics.Raycast(down, k_deepestGround, out RayHit ground, Layers.k_room, triggers: false)
            ? GameUtils.WorldToStagePoint(ground.Point).Y
            : null;
    }

    /// <summary>The number in a field; 0 when there is none.</summary>
    private static float Read(UIInputTextField field) => field.GetNumericValue(out float value) ? value : 0;
}
