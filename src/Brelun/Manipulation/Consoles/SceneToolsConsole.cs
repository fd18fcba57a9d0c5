namespace Brelun.Manipulation;

/// <summary>Scales, moves and turns the whole scene by typed amounts. It stays where it stands.</summary>
public sealed partial class SceneToolsConsole : UIWindow3D
{
    /// <summary>By then everybody knows that the things are held.</summary>
    private const float k_timeToChange = 1;

    private const float k_timeToLetGo = 2;

    /// <summary>A thing may sink in by as much and still stands there.</summary>
    private const float k_footInGround = 0.02f;

    private const float k_deepestGround = 3;

    /// <summary>Of what it is scaled by: so finely a way is found on which nothing falls off the table.</summary>
    private const float k_step = 0.04f;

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
        if (scale <= 0 || GameManager.Instance.GetStage() is not { } stage)
            return;
        SceneSpread way = stage.Spread;
        float spread = way.Follow(scale, FindSpread);
        stage.Spread = way;
        ChangeAboutMiddle((thing, fromMiddle) =>
        {
            thing.LocalScaleTo(thing.m_currentScale * scale);
            return fromMiddle * new Vector3(spread, scale, spread);
        });
    }

    /// <summary>Things grow in full, but move apart only as far as all of them still stand on what is below them now.</summary>
    private static float FindSpread(float scale, float least, float most)
    {
        Interactible[] things = [.. Things];
        Vector3 middle = MiddleOf(things);
        float spread = most;
        while (spread > least && !things.All(StaysOnGround))
            spread -= k_step * scale;
        return MathF.Max(spread, least);

        bool StaysOnGround(Interactible thing)
        {
            Vector3 place = thing.Transform.LocalPosition, way = (place - middle) with { Y = 0 }, size = thing.GetBoundingBoxSize();
            Vector3 rim = way.NormalisedOrZero() * (MathF.Min(size.X, size.Z) * scale / 2);
            return FindGround(thing, default) is not { } ground || FindGround(thing, way * (spread - 1) + rim) > ground - k_footInGround;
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
        ChangeAboutMiddle((thing, way) =>
        {
            thing.LocalRotateTo(turn * thing.Transform.LocalRotation);
            return turn.Rotate(way);
        });
    }

    /// <param name="change">Answers the thing's new way from a point below the middle of all, at the height where this one stands.</param>
    private static void ChangeAboutMiddle(Func<Interactible, Vector3, Vector3> change)
    {
        Interactible[] things = [.. Things];
        Vector3 middle = MiddleOf(things);
        foreach (Interactible thing in things)
        {
            Vector3 place = thing.Transform.LocalPosition;
            Vector3 foot = middle with { Y = FindGround(thing, default) ?? place.Y };
            thing.LocalTranslateTo(foot + change(thing, place - foot));
        }
    }

    private static Vector3 MiddleOf(Interactible[] things) =>
        things.Aggregate(Vector3.Zero, (sum, thing) => sum + thing.Transform.LocalPosition) / Math.Max(things.Length, 1);

    /// <summary>How high the room is below the thing, in the scene. Null where there is nothing.</summary>
    /// <param name="aside">From the thing, in the scene.</param>
    private static float? FindGround(Interactible thing, Vector3 aside)
    {
        Vector3 place = GameUtils.StageToWorldPoint(GameUtils.WorldToStagePoint(thing.Transform.Position) + aside);
        var down = new Ray(place + new Vector3(0, k_footInGround, 0), -Vector3.UnitY);
        return thing.World.Physics.Raycast(down, k_deepestGround, out RayHit ground, Layers.k_room, triggers: false)
            ? GameUtils.WorldToStagePoint(ground.Point).Y
            : null;
    }

    /// <summary>0 when it is no number.</summary>
    private static float Read(UIInputTextField field) => field.GetNumericValue(out float value) ? value : 0;
}
