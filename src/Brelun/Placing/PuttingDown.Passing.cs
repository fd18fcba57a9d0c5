namespace Brelun.Placing;

/// <summary>While a stick still leads the thing, it passes above others, and a ring shows where it will stand.</summary>
internal sealed partial class PuttingDown
{
    /// <summary>Metres a second at which it rises over others, and comes down again behind them.</summary>
    private const float k_rising = 1.5f;

    /// <summary>Seconds of its way by which it rises before it would touch them.</summary>
    private const float k_foresight = 0.15f;

    /// <summary>Metres a second below which a thing keeps its way.</summary>
    private const float k_still = 0.05f;

    /// <summary>Metres on the ground from where a model was lifted from which on it comes down.</summary>
    private const float k_ledOn = 0.2f;

    private readonly LandingSpot m_spot = new();
    private SceneObject? m_foremost;

    /// <summary>Metres that the thing is held above its place, and the height at which that is.</summary>
    private float m_rise, m_height;

    private bool m_isTaken, m_isLying;

    /// <summary>Where the thing was taken, and how large it was.</summary>
    private Vector3 m_takenAt;
    private float m_takenScale;

    /// <summary>Where and how the thing was when it was searched last for where it would stand.</summary>
    private (Vector3 Place, Quaternion Rotation, float Scale, bool IsPassing)? m_searched;

    /// <summary>Which way it was led last, on the ground.</summary>
    private Vector3 m_way;

    /// <summary>Where a model hung when it was taken, or was lifted to last: there it stays.</summary>
    private Vector3? m_hangsAt;

    /// <summary>It is above others that are in its way.</summary>
    internal bool IsPassing => m_rise > 0;

    /// <summary>Where the thing is held that a stick has led to a place: so high above others that it touches none, and that they hide less than half of it.</summary>
    /// <param name="velocity">By which the stick leads it on; zero while that rests.</param>
    /// <param name="isLifted">On purpose, and not by what is below it.</param>
    internal Vector3 PassOthers(Interactible interactible, Vector3 place, Vector3 velocity, bool isLifted)
    {
        HeldThing thing = HeldThing.Measure(interactible, m_parts);
        if (!thing.IsSolid)
            return place;
        NoteTaken(thing);
        if (isLifted)
            m_hangsAt = place;
        else if (m_hangsAt is { } from && ((place - from) with { Y = 0 }).Length() > k_ledOn)
            m_hangsAt = null;
        float rise = MathF.Max(FindRise(thing, place), velocity == Vector3.Zero ? 0 : FindRise(thing, place + velocity * k_foresight));
        m_way = velocity with { Y = 0 } is var way && way.Length() > k_still ? Vector3.Normalize(way) : m_way;
        rise = MathF.Max(rise, FindWayOntoTable(thing, place));
        // The ground may have raised the place itself.
        float risen = IsPassing ? MathF.Max(m_height - place.Y, 0) : 0;
        m_rise = Scalar.MoveTowards(risen, rise, k_rising * interactible.World.Clock.Delta);
        Vector3 held = place + Vector3.UnitY * m_rise;
        m_height = held.Y;
        ShowRest(thing, held, isPassing: velocity.Length() > k_still);
        return held;
    }

    /// <summary>Keeps what doesn't fall out of walls and furniture, where nobody could take it again. It slides along them.</summary>
    internal Vector3 KeepOutOfWalls(Interactible interactible, Vector3 place)
    {
        const float step = 0.01f, deepest = 0.3f;
        HeldThing thing = HeldThing.Measure(interactible, m_parts);
        if (!thing.IsSolid || thing.Falls)
            return place;
        m_surroundings.LookFor(thing);
        if (m_surroundings.HasRoom(thing, place))
            return place;
        Vector3 eye = GameCamera.main.Transform.Position, toMiddle = Vector3.Normalize(place + thing.FindBox().Center - eye);
        Vector3 wall = thing.SceneObject.World.Physics.Raycast(new Ray(eye, toMiddle), HandControls.k_farthest, out RayHit hit, Layers.k_room, triggers: false)
            ? hit.Normal : -toMiddle;
        for (float way = step; way <= deepest; way += step)
            foreach (Vector3 side in (ReadOnlySpan<Vector3>)[Vector3.UnitY, wall])
                if (m_surroundings.HasRoom(thing, place + side * way))
                    return place + side * Scalar.FindLast(way, way - step, halvings: 4, part => m_surroundings.HasRoom(thing, place + side * part));
        return place;
    }

    /// <summary>Shows where a thing would come to stand from where it is.</summary>
    internal void ShowRest(Interactible interactible)
    {
        HeldThing thing = HeldThing.Measure(interactible, m_parts);
        NoteTaken(thing);
        ShowRest(thing, interactible.Transform.Position, isPassing: false);
    }

    /// <summary>How a thing stands one frame later that had fallen over when it was taken.</summary>
    internal Quaternion StandUp(Interactible thing)
    {
        Quaternion rotation = thing.Transform.Rotation;
        return m_isLying ? Dragging.TurnUpright(rotation, thing.World.Clock.Delta) * rotation : rotation;
    }

    private void NoteTaken(in HeldThing thing)
    {
        if (m_isTaken)
            return;
        m_isTaken = true;
        Crowding.NotePart(thing.Interactible);
        (m_takenAt, m_takenScale) = (thing.SceneObject.Transform.Position, thing.Interactible.m_currentScale);
        m_isLying = thing.Falls && Dragging.HasFallenOver(thing.Rotation);
        if (!Dragging.Stands(thing))
            m_hangsAt = thing.SceneObject.Transform.Position;
    }

    /// <param name="place">At which it is held.</param>
    private void ShowRest(HeldThing thing, Vector3 place, bool isPassing)
    {
        // Its place is searched for long, and is hardly elsewhere in the next frame. What only passes keeps its size.
        const float near = 0.015f, same = 0.01f;
        float scale = thing.Interactible.m_currentScale;
        if (m_searched is not { } last || Vector3.Distance(last.Place, place) > near || MathF.Abs(last.Scale / scale - 1) > same
            || last.Rotation != thing.Rotation || last.IsPassing != isPassing)
        {
            m_searched = (place, thing.Rotation, scale, isPassing);
            m_rest = FindRest(thing, place, isPassing);
        }
        if (m_rest is { } rest)
        {
            Vector3 half = thing.FindBox().Extents * (rest.Scale / scale);
            m_spot.Show(thing.SceneObject.World, place + thing.ToFoot, rest.Foot, MathF.Min(half.X, half.Z));
        }
        else
            m_spot.Hide();
        KeepInSight(IsOutOfSight(thing, place) ? thing.SceneObject : null);
    }

    /// <summary>Whether windows would hide some of it there, or the table and walls most: a stick leads it below and through those.</summary>
    private static bool IsOutOfSight(in HeldThing thing, Vector3 place) => thing.CountBehindWindows(place) > 0
        || thing.CountHidden(place, Layers.k_room, Aim.s_canPointAt, HeldThing.k_body) > HeldThing.k_half;

    /// <summary>Shows a thing before all that would hide it.</summary>
    private void KeepInSight(SceneObject? thing)
    {
        if (m_foremost.IsHeld() && GameCamera.main.Foreground == m_foremost || thing is not null)
            GameCamera.main.Foreground = thing;
        m_foremost = thing;
    }

    /// <summary>How much higher the top of the table is to which a thing is led below that, and out of sight.</summary>
    private float FindWayOntoTable(in HeldThing thing, Vector3 place)
    {
        const float farthest = 1.1f, step = 0.1f;
        if (thing.SceneObject.World.Find<HomeRoom>() is not { } home
            || thing.CountHidden(place, Layers.k_room, Aim.s_canPointAt, HeldThing.k_body) <= HeldThing.k_half)
            return 0;
        for (float ahead = 0; ahead < farthest; ahead += step)
            if (home.FindHeightAboveTable(place + thing.ToFoot + m_way * ahead) is < 0 and var height)
                return -height;
        return 0;
    }

    private static float FindRise(HeldThing thing, Vector3 place)
    {
        const float step = 0.04f, highest = 1.2f, slack = 0.005f;
        Predicate<Collider> isOther = Aim.AtOthersThan(thing.SceneObject), isOtherThing = part => Aim.CanTake(part.SceneObject) && isOther(part);
        for (float way = 0; way < highest; way += step)
            if (IsClear(way))
                return way == 0 ? 0 : Scalar.FindLast(way, way - step, halvings: 4, IsClear);
        return 0;

        bool IsClear(float way)
        {
            Vector3 there = place + Vector3.UnitY * way;
            return thing.Cast(there + Vector3.UnitY * slack, Vector3.UnitY, slack, Layers.k_solid, isOtherThing, -slack) is null
                && thing.CountHidden(there, Layers.k_solid, isOtherThing, HeldThing.k_body) < HeldThing.k_half;
        }
    }
}
