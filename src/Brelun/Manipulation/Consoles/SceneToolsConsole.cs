namespace Brelun.Manipulation;

/// <summary>Scales, moves and turns the whole scene by typed amounts. It stays where it stands, and what was done can be taken back like a removal.</summary>
public sealed partial class SceneToolsConsole : UIWindow3D
{
    /// <summary>Metres that a thing may sink into the ground and still stands there.</summary>
    private const float k_footInGround = 0.02f;

    private const float k_deepestGround = 3;

    /// <summary>Metres from the middle of the stage up to which there is ground: farther away things fall for ever, and nobody finds them.</summary>
    private const float k_reach = 16;

    /// <summary>Metres of the longest side that a thing may come to have in this way: a larger one is around everybody, a smaller one a speck.</summary>
    private const float k_largest = 2 * k_reach, k_smallest = 0.002f;

    /// <summary>Part by which a thing may be larger or smaller than before, and still has the same size.</summary>
    private const float k_otherSize = 0.01f;

    public void OnScaleByPressed()
    {
        float scale = Read(m_scaleByText);
        SceneChange.Begin(() => ExecuteChangeScale(scale));
    }

    public void OnMoveByPressed()
    {
        var way = new Vector3(Read(m_moveXText), Read(m_moveYText), Read(m_moveZText));
        SceneChange.Begin(() => ExecuteMoveBy(way));
    }

    public void OnRotateByPressed()
    {
        float degrees = Read(m_rotateText);
        SceneChange.Begin(() => ExecuteRotateBy(degrees));
    }

    public void OnClosedPressed() => GameManager.Instance.HideSceneToolsConsole();

    private static void ExecuteChangeScale(float scale)
    {
        if (scale > 0)
            ChangeAboutMiddle([.. SceneChange.Things], scale, 0);
        else
            FloatingTextManager.Instance.DisplayAnswer("Scale needs a number above 0");
    }

    private static void ExecuteMoveBy(Vector3 way)
    {
        var before = SceneChange.Things.ToDictionary(static thing => thing, static thing => new Pose(thing.Transform.LocalPosition, thing.Transform.LocalRotation));
        if (way == Vector3.Zero || before.Count == 0 || IsRefused(before.Values.Any(place => IsTooFar(place.Position, place.Position + way))))
            return;
        foreach ((Interactible thing, Pose place) in before)
            thing.LocalTranslateTo(place.Position + way);
        OfferWayBack(things =>
        {
            foreach (Interactible thing in things)
            {
                Pose place = before.GetValueOrDefault(thing, new Pose(thing.Transform.LocalPosition - way, thing.Transform.LocalRotation));
                thing.LocalTranslateTo(place.Position);
                thing.LocalRotateTo(place.Rotation);
            }
        });
    }

    private static void ExecuteRotateBy(float degrees) => ChangeAboutMiddle([.. SceneChange.Things], 1, degrees);

    /// <summary>
    /// Scales and turns things and the ways between them about the middle of all, each at the height where it stands.
    /// What then has no table below it may fall: the opposite step brings it back.
    /// </summary>
    /// <param name="isWayBack">The user takes an earlier change back.</param>
    private static void ChangeAboutMiddle(Interactible[] things, float scale, float degrees, bool isWayBack = false)
    {
        if (GameManager.Instance.GetStage() is not { } stage || things.Length == 0 || scale == 1 && degrees == 0)
            return;
        SceneSpread steps = stage.Spread;
        bool takesBack = steps.TakesBack(scale, degrees, out int step);
        Vector3 middle = MiddleOf(things);
        Quaternion turn = Rotation.FromEuler(0, degrees, 0);
        if (!takesBack && !isWayBack && IsRefused(things.Any(thing => IsTooFar(thing.Transform.LocalPosition, FindPlace(thing)) || HasOddSize(thing, scale))))
            return;
        stage.Spread = steps;
        foreach (Interactible thing in things)
        {
            if (!takesBack)
                thing.ChangeInStep(step, () => ChangeOne(thing));
            else if (!thing.GoBack(step, place => IsInSight(thing, place, thing.m_currentScale * scale)))
                ChangeOne(thing);
        }
        if (!isWayBack)
            OfferWayBack(changed => ChangeAboutMiddle(changed, 1 / scale, -degrees, isWayBack: true), step);

        void ChangeOne(Interactible thing)
        {
            Vector3 place = FindPlace(thing);
            thing.LocalScaleTo(thing.m_currentScale * scale);
            thing.LocalTranslateTo(place);
            thing.LocalRotateTo(turn * thing.Transform.LocalRotation);
        }

        Vector3 FindPlace(Interactible thing)
        {
            Vector3 place = thing.Transform.LocalPosition, foot = middle with { Y = FindGround(thing) ?? place.Y };
            return foot + turn.Rotate(place - foot) * scale;
        }
    }

    private static bool IsInSight(Interactible thing, PlaceBefore place, float scale) =>
        !IsTooFar(thing.Transform.LocalPosition, place.Position) && MathF.Abs(place.Scale / scale - 1) < k_otherSize
        && GameUtils.StageToWorldPoint(place.Position).Y > MathF.Min(0, thing.Transform.Position.Y) - k_footInGround;

    private static bool IsTooFar(Vector3 before, Vector3 place) => Farthest(place) > MathF.Max(k_reach, Farthest(before));

    private static float Farthest(Vector3 place) => MathF.Max(MathF.Abs(place.X), MathF.Max(MathF.Abs(place.Y), MathF.Abs(place.Z)));

    private static bool HasOddSize(Interactible thing, float scale) =>
        scale > 1 ? thing.LongestSide * scale > k_largest : scale < 1 && thing.LongestSide * scale < k_smallest;

    /// <summary>Says why nothing changes, if things would be lost.</summary>
    private static bool IsRefused(bool losesThings)
    {
        if (losesThings)
            FloatingTextManager.Instance.DisplayAnswer("That is too much:<br>things would be out of sight");
        return losesThings;
    }

    /// <summary>Offers to take a change back for all that stood there. What people have made since stays as it is.</summary>
    /// <param name="step">By which things know it that were cleared and have come back. 0 for none.</param>
    private static void OfferWayBack(Action<Interactible[]> change, int step = 0)
    {
        HashSet<NetworkObject> changed = [.. SceneChange.Things.SelectMany(thing => thing.SceneObject.GetAllBelow<NetworkObject>(inactiveToo: true))];
        World.Current.Service<RemovedThings>().Add(new RemovedThings.Removed([])
        {
            WayBack = () =>
            {
                if (!FindChanged().Any())
                    return false;
                SceneChange.Begin(() => change([.. FindChanged()]));
                return true;
            },
        });

        IEnumerable<Interactible> FindChanged() =>
            SceneChange.Things.Where(thing => thing.WasChangedIn(step) || thing.Get<NetworkObject>() is { } whole && IsChanged(whole));

        // Also in a group that was made since.
        bool IsChanged(NetworkObject thing) =>
            changed.Contains(thing) || thing.GetChildren() is { Length: > 0 } parts && Array.TrueForAll(parts, IsChanged);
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
