namespace Brelun.Placing;

/// <summary>Brings a thing that is let go to where it can stand. Past the edge of a table it would fall, and be lost.</summary>
internal sealed partial class PuttingDown
{
    private readonly Surroundings m_surroundings = new();
    private readonly List<Bounds> m_parts = [];

    /// <summary>Where its foot will stand, how large it will be there, and would be with room around it.</summary>
    private (Vector3 Foot, float Scale, float? OwnScale)? m_rest;

    /// <summary>
    /// Settles what was just made where its thumbnail hung by its middle: it has its own middle there, which may be far
    /// from its origin, goes through nothing, and drives off the way it looks.
    /// </summary>
    internal static void Settle(Interactible thing)
    {
        Transform place = thing.Transform;
        thing.MeshSizeChanged();
        Vector3 middle = thing.GetMeshBounds(returnBeaconBoundsifEmpty: false).Center;
        place.Position -= place.Rotation.Rotate(middle);
        if (thing.Get<I_KeyDriven>() is { FallsFromEdges: true })
            FreeWay.Face(thing, middle);
        place.Position = SolidGround.KeepAbove(thing, place.Position);
        GiveWay(thing.SceneObject);
        thing.MeshSizeChanged();
        thing.ShareWhereItIs();
    }

    /// <summary>Moves a new thing to the nearest free place. Its thumbnail had room there, but that may be smaller, or was turned otherwise.</summary>
    private static void GiveWay(SceneObject thing) => GiveWay(thing, static (spot, box) => spot.FindNearest(box.Center));

    /// <summary>Moves a thing out of others into which it was put, to the nearest place where none hides the middle of another.</summary>
    internal static void StepAside(SceneObject thing)
    {
        // Things in a row may hide an edge of each other. On the floor below the table it would be lost.
        const float heart = 0.3f, deepest = 0.3f;
        GiveWay(thing, (spot, box) =>
            FindBeside(thing, spot, box, heart, place => place.Y > box.Min.Y - deepest, staysNear: true) ?? spot.FindNearest(box.Center));
    }

    /// <summary>The nearest free place for the middle of a thing in which it hides no other, and neither things nor windows hide it; null if there is none.</summary>
    /// <param name="box">Around the thing where it would like to be.</param>
    /// <param name="part">Of the box, which has to be seen.</param>
    /// <param name="isGood">What else the place has to be.</param>
    /// <param name="staysNear">Nearest in the room, not as the eyes see it.</param>
    internal static Vector3? FindBeside(SceneObject thing, FreeSpot spot, Bounds box, float part, Predicate<Vector3>? isGood = null, bool staysNear = false)
    {
        const float whole = 0.99f;
        List<Rect> others = WindowsInView.FindAreas(
            [.. WindowsInView.FindThings(thing.World).Where(other => !other.SceneObject.IsBelow(thing)), .. WindowsInView.FindBodies(thing.World)]);
        bool isInPicture = GameCamera.main.HasInPicture(box.Center);
        return spot.FindNearest(box.Center, place =>
        {
            Rect seen = WindowsInView.AreaSeenFrom(GameUtils.EyePose, new Bounds(place, box.Extents * part));
            return isGood?.Invoke(place) != false && (!isInPicture || seen.SharedWith(WindowsInView.Picture) > whole * seen.Surface)
                && !others.Exists(other => other.Touches(seen));
        }, staysNear: staysNear);
    }

    private static void GiveWay(SceneObject thing, Func<FreeSpot, Bounds, Vector3?> find)
    {
        if (SightLine.TouchesOthers(thing) && thing.ColliderWorldBounds(Collider.s_isSolid) is { } box
            && find(new FreeSpot(thing.World, thing, box.Extents, Quaternion.Identity), box) is { } free)
            thing.Transform.Position += free - box.Center;
    }

    /// <summary>The thing hasn't come to its place yet.</summary>
    internal bool IsOnWay { get; private set; }

    /// <summary>Forgets where the thing was to stand.</summary>
    internal void Cancel()
    {
        (m_rest, m_searched, m_rise, m_isTaken, m_hangsAt, m_way) = (null, null, 0, false, null, Vector3.Zero);
        m_spot.Hide();
        KeepInSight(null);
    }

    /// <summary>The place of the thing one frame later; null if it can stay where it is, or there is no ground for it.</summary>
    internal Vector3? Next(Interactible interactible, Vector3 place)
    {
        m_rest ??= FindRest(HeldThing.Measure(interactible, m_parts), place, isPassing: false);
        m_rise = 0;
        if (m_rest is not { } rest)
            return null;
        bool fits = Grow(interactible, rest.Scale, rest.OwnScale);
        Vector3 there = rest.Foot - HeldThing.Measure(interactible, m_parts).ToFoot;
        place = Dragging.Approach(place, there, interactible.World.Clock.Delta, isLetGo: true);
        IsOnWay = !fits || Vector3.Distance(place, there) > Dragging.k_settled;
        if (!IsOnWay)
            m_spot.Hide();
        return place;
    }

    private (Vector3 Foot, float Scale, float? OwnScale)? FindRest(HeldThing thing, Vector3 place, bool isPassing)
    {
        // Words and pictures may hang anywhere.
        bool comesDown = thing.Falls || m_hangsAt is null && thing is { IsText: false, IsFlat: false };
        if (!comesDown || thing is not { IsNew: false, IsSolid: true })
            return null;
        m_surroundings.LookFor(thing);
        Interactible model = thing.Interactible;
        (float scale, float own) = (model.m_currentScale, Dragging.FindOwnScale(model));
        if (scale == own && Stays(thing, place))
            return null;
        if (isPassing || thing.IsGroup || !model.m_scaleSupport)
            return FindPlace(thing, place) + thing.ToFoot is { } foot ? (foot, scale, null) : null;
        Vector3 from = m_takenAt;
        HeldThing whole = thing.Scaled(own / scale);
        // What one has made larger is meant to be no larger than it has room there.
        return Crowding.Fit(whole, place + thing.ToFoot, FindInSize) is { } best
            ? (best.Place + whole.Scaled(best.Part).ToFoot, best.Part * own, scale > m_takenScale ? null : own) : null;

        (Vector3, float)? FindInSize(HeldThing there, Vector3 wanted) => (Stays(there, wanted) ? wanted : FindPlace(there, wanted)) is { } found
            ? (found, new Crowding(there).PriceOf(found, wanted) + PlacePrice.OfStaying(there, from, wanted)(found)) : null;
    }

    /// <summary>Whether a thing can stay at a place. The stick leads it into others, too, and into walls.</summary>
    private bool Stays(HeldThing thing, Vector3 place)
    {
        const float deep = 0.01f;
        return m_surroundings.Carries(thing, place) && m_surroundings.IsFree(thing, place + Vector3.UnitY * deep, -deep)
            && CountHidden(thing, place, Layers.k_solid | Layers.k_interface) < HeldThing.k_half;
    }

    /// <summary>Where a thing comes to stand that is let go at a place.</summary>
    private Vector3? FindPlace(HeldThing thing, Vector3 place)
    {
        return FindRestNear(BringBack(thing.SceneObject.World, place)) ?? FindRestNear(place);

        // Where the edge of the table would hide some of it, it comes only if there is nothing better.
        Vector3? FindRestNear(Vector3 place)
        {
            const float near = 0.4f;
            Vector3 toMiddle = thing.FindBox().Center;
            bool isInPicture = GameCamera.main.HasInPicture(place);
            return m_surroundings.FindRest(thing, place, there => IsGood(there) && IsSeenWhole(there)) ?? m_surroundings.FindRest(thing, place, IsGood);

            // Who leads it by a stick may look elsewhere meanwhile.
            bool IsGood(Vector3 there) => !HomeRoom.IsSeenBelowTable(thing.SceneObject.World, there) && (isInPicture ? GameCamera.main.HasInPicture(there)
                : IsBeforeFeet(there) || Vector3.Distance(there, place + toMiddle) < near);
            bool IsSeenWhole(Vector3 there) => CountHidden(thing, there - toMiddle, Layers.k_room | Layers.k_interface) == 0;
        }
    }

    private static int CountHidden(in HeldThing thing, Vector3 place, int mask) => thing.CountHidden(place, mask, Aim.AtOthersThan(thing.SceneObject), HeldThing.k_body);

    /// <summary>A place no higher than the eyes, before the wall or furniture that hides one: a stick leads things through both.</summary>
    private static Vector3 BringBack(World world, Vector3 place)
    {
        const float berth = 0.1f;
        Vector3 eye = GameCamera.main.Transform.Position, way = place - eye;
        Vector3 seen = world.Physics.Raycast(new Ray(eye, Vector3.Normalize(way)), way.Length(), out RayHit wall, Layers.k_room, triggers: false)
            ? wall.Point + wall.Normal * berth
            : place;
        return seen with { Y = MathF.Min(seen.Y, eye.Y) };
    }

    /// <summary>Whether a person sees a place without bending over. Nobody looks for a thing at his own feet.</summary>
    private static bool IsBeforeFeet(Vector3 place)
    {
        const float steepest = 0.5f;
        Vector3 way = place - GameCamera.main.Transform.Position;
        return (way with { Y = 0 }).Length() > steepest * way.Length();
    }
}
