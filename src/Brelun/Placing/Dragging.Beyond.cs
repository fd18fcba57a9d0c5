namespace Brelun.Placing;

/// <summary>Who points past the table means the ground beyond: the floor, a seat, a board or the meadow.</summary>
internal sealed partial class Dragging
{
    /// <summary>Metres before the ground beyond within which others stand on that.</summary>
    private const float k_besideBeyond = 0.4f;

    /// <summary>Metres before a wall or flowerpot where a thing stands at its foot.</summary>
    private const float k_besideEdge = 0.08f;

    /// <summary>Metres before a wall within which the back of a sofa stands.</summary>
    private const float k_overBack = 0.2f;

    /// <summary>How far beside the table, as seen a metre away, that is still meant: so far a mouse slips over the edge.</summary>
    private const float k_slip = 0.022f;

    /// <summary>The same for other things at which one still points.</summary>
    private const float k_touch = 0.01f;

    /// <summary>Part of the way to the ground beyond within which the table is.</summary>
    private const float k_farBefore = 0.8f;

    /// <summary>How steeply one looks down at the ground to which a thing goes. Flatter, as on the back of a sofa, one points at what is behind it.</summary>
    private const float k_flattest = 0.22f;

    /// <summary>The same on the meadow. What is put farther away is out of reach.</summary>
    private const float k_flattestOutside = 0.16f;

    /// <summary>How steeply one looks up to the top of the hills behind the meadow. Above them is the sky.</summary>
    private const float k_highestHill = 0.035f;

    /// <summary>Metres above the ground at which one points up to which a thing comes to stand on others.</summary>
    private const float k_highestAbove = 0.33f;

    /// <summary>How far below the mouse, as seen a metre away, a toy that is led to a wall may still mean what is seen at its foot.</summary>
    private const float k_rightAbove = 0.05f;

    /// <summary>Metres above the floor within which a wall counts as that, and the end of the stage, which nobody sees.</summary>
    private const float k_lowOnWall = 0.2f, k_lowOnEnd = 0.5f;

    /// <summary>Metres below a place within which others are looked for first.</summary>
    private const float k_hardlyLower = 0.35f;

    /// <summary>Height of the up direction of ground on which things stand.</summary>
    private const float k_level = 0.9f;

    /// <summary>Metres before the eyes up to which there is such ground.</summary>
    private const float k_farthestGround = 60;

    /// <summary>
    /// The level ground out of reach that is meant: where the mouse points, or the seat or board before that; null where there is none, or the thing
    /// goes along with a person or was drawn near.
    /// </summary>
    private Vector3? FindGroundBeyond(in HandInput input, in HeldThing held, Landing? landing)
    {
        Ray sight = input.Aim.Ray;
        Vector3? ground = FindGroundBeyond(input, held, landing, sight);
        if (ground is { } place && !HomeRoom.HasWalls(input.World))
        {
            Bounds box = held.FindBox();
            return Meadow.BesideFlowers(Meadow.ToShore(place, sight.Origin), box with { Center = box.Center - held.ToFoot }, sight.Origin, input.World.Physics.Baked);
        }
        if (ground is not null || !held.Falls)
            return ground;
        // Right above an armrest a toy seems to stand on that already.
        Vector3 toFoot = Vector3.Normalize(FootOf(input, held) - sight.Origin);
        Ray lower = sight with { Direction = Vector3.Normalize(sight.Direction.MoveTowards(toFoot, k_rightAbove)) };
        return FindGroundBeyond(input, held, landing, lower) is { } seat
            && MeetsRoom(input.World.Physics, seat + Vector3.UnitY * k_aboveBoard, -Vector3.UnitY, 2 * k_aboveBoard, out RayHit below)
            && below.SceneObject.Layer != Layers.Floor ? seat : null;
    }

    private Vector3? FindGroundBeyond(in HandInput input, in HeldThing held, Landing? landing, Ray sight)
    {
        PhysicsSpace space = input.World.Physics;
        if (m_isOverGround && !(held.Falls && IsLedOn(input)) || m_companionDepth is not null || !Meets(sight, out RayHit pointed))
            return null;
        // Who points at a thing means its top, or else the ground on which it stands, and not what is seen behind it. A picture counts as the wall on which it hangs.
        if (Sight.Meets(input.World, sight, pointed.Distance - k_thickest, out RayHit thing, Aim.AtOthersThan(held.SceneObject), Layers.k_things))
        {
            if (thing.Normal.Y > k_level && IsBeyond(thing.Point))
                return thing.Point + Vector3.UnitY * k_aboveBoard;
            if (landing is { IsGround: true } there && PlaceAt(input, held, there.Distance) + there.Shift + held.ToFoot is var top
                && top.Y > thing.Point.Y && IsBeyond(top))
                return top + Vector3.UnitY * k_aboveBoard;
            // A large thing may stand out over the edge of a seat.
            if (!Meets(new Ray(thing.Collider.WorldBounds.Center, -Vector3.UnitY), out pointed))
                return null;
        }
        if (IsBeyond(pointed.Point) && FindGroundAt(input, held, sight, pointed) is { } furniture)
            return furniture;
        // Above a sofa the wall means the seat. Toys may be meant to come down to the table.
        if ((IsModel(held) || IsCardOfModel(held)) && MathF.Abs(pointed.Normal.Y) < k_steepest
            && MeetsRoom(space, pointed.Point + pointed.Normal * k_overBack, -Vector3.UnitY, k_farthestGround, out RayHit back)
            && IsBeyond(back.Point) && FindSeatBefore(space, back.Point) is { } below)
            return below;
        bool isEnd = pointed.SceneObject.GetAbove<StageBoundary>() is not null;
        // Before a flowerpot, a wall or the end of the stage it stands on the floor, unless the table hides that. Toys and pictures may mean the wall.
        if (MathF.Abs(pointed.Normal.Y) < k_steepest && IsBeyond(pointed.Point)
            && MeetsRoom(space, pointed.Point + pointed.Normal * k_besideEdge, -Vector3.UnitY, k_farthestGround, out RayHit foot)
            && foot.SceneObject.Layer == Layers.Floor && (!IsWall(input.World, pointed) || !IsBehindTable(foot.Point)
                && (foot.Distance < (isEnd ? k_lowOnEnd : k_lowOnWall) || !held.IsFlat && (!held.Falls || isEnd && sight.Direction.Y < 0))))
            return foot.Point;
        if (sight.Direction.Y < -(pointed.SceneObject.Layer == Layers.Floor ? k_flattestOutside : k_flattest))
            return pointed.Normal.Y > k_level && IsBeyond(pointed.Point) ? pointed.Point : null;
        // Far out on the meadow, or beyond the end of the stage, it comes to where the grass is still seen steeply enough.
        Vector3 ahead = Vector3.Normalize(sight.Direction with { Y = 0 }) * MathF.Sqrt(1 - k_flattestOutside * k_flattestOutside);
        bool isAtSky = sight.Direction.Y > (held.IsText ? 0 : held.Falls || held.IsFlat ? k_highestHill : 1);
        if (isAtSky || pointed.SceneObject.Layer != Layers.Floor && !isEnd)
            return null;
        // Others may be before that.
        return Meets(sight with { Direction = ahead with { Y = -k_flattestOutside } }, out RayHit nearer) && nearer.SceneObject.Layer == Layers.Floor ? nearer.Point
            : pointed.Distance < BodyPartCursor.k_reach ? pointed.Point : null;

        bool IsBeyond(Vector3 ground) => Vector3.Distance(sight.Origin, ground) > k_nearby;

        bool IsBehindTable(Vector3 ground) =>
            Meets(new Ray(sight.Origin, Vector3.Normalize(ground - sight.Origin)), out RayHit before) && before.Distance < k_pastTable;

        // Cushions are triggers.
        bool Meets(Ray ray, out RayHit hit) => space.Raycast(ray, k_farthestGround, out hit, Layers.k_room, triggers: true);
    }

    /// <summary>The seat or board at which one points, or the floor before a shelf, where all stands that is too deep for a board.</summary>
    private Vector3? FindGroundAt(HandInput input, HeldThing held, Ray sight, RayHit pointed)
    {
        return IsTooDeep(held.FindBox().Size) ? FindFloor() ?? FindBoard() : FindBoard() ?? FindFloor();

        Vector3? FindFloor() => held.IsFlat ? null : FindFloorBeforeShelf(input.World.Physics, pointed);
        Vector3? FindBoard() => pointed.Normal.Y < k_level || pointed.SceneObject.Layer != Layers.Floor && sight.Direction.Y > -k_flattest
            ? FindGroundBefore(input, held, pointed) : null;
    }

    /// <summary>
    /// Where the thing stands on the ground beyond if the mouse points past all others at that, while there is no room right below it on the table; else
    /// null. What stands at the far edge of the table is seen before the sofa, too.
    /// </summary>
    private Vector3? FindMeantBeyond(in HandInput input, HeldThing held, Vector3? ground, Landing landing)
    {
        Ray sight = input.Aim.Ray;
        if (ground is not { } beyond || landing.Shift == Vector3.Zero || m_roof is not null
            || held is { GoesFar: true, IsNew: false } && !IsFarBefore(landing, Vector3.Distance(sight.Origin, beyond))
            && landing.Shift.Length() < k_farthestAside)
            return null;
        Vector3 near = PlaceAt(input, held, landing.Distance) + landing.Shift, foot = near + held.ToFoot, berth = new(0, k_settled, 0);
        Predicate<Collider> isOther = Aim.AtOthersThan(held.SceneObject);
        float way = Vector3.Distance(sight.Origin, beyond) - k_besideBeyond;
        // Right above a thing or between its head and its tail one points at that, too, and what stands there itself is meant.
        return !Sight.Meets(input.World, Beside(sight, foot, k_touch), way, out _, isOther, Layers.k_things, triggers: true)
            && SightLine.IsClear(input.World, foot + berth, foot - berth, isOther, Layers.k_things)
            && FindPlaceBeyond(input, held, ground, near) is { } place && Vector3.Distance(place, beyond) < Vector3.Distance(near, beyond) ? place : null;
    }

    /// <summary>Whether a place is on the table while one points at what is far behind that.</summary>
    private static bool IsFarBefore(Landing landing, float away) => landing.IsGround && landing.Distance < away / 2;

    /// <summary>Where the thing stands on that ground or nearest to it, all of it in sight; null if it can't, or the mouse is only a little beside the table.</summary>
    private Vector3? FindPlaceBeyond(in HandInput input, HeldThing held, Vector3? ground, Vector3? near)
    {
        if (ground - held.ToFoot is not { } pointed || near is { } place
            && IsInReach(Vector3.Distance(input.Aim.Ray.Origin, place)) && IsSlip(input, place + held.ToFoot, pointed + held.ToFoot))
            return null;
        Vector3 toMiddle = held.FindBox().Center;
        Predicate<Collider> isOther = Aim.AtOthersThan(held.SceneObject);
        PhysicsSpace space = input.World.Physics;
        // From the back or arm of a sofa it goes to the seat rather than to the floor beside that.
        return m_surroundings.FindRest(held, pointed, middle => middle.Y - toMiddle.Y > pointed.Y - k_hardlyLower && IsSeen(middle))
            ?? m_surroundings.FindRest(held, pointed, IsSeen);

        // The edge of the table hides some of what stands beside it, and a high board its feet.
        bool IsSeen(Vector3 middle) => !IsTooHigh(middle - toMiddle) && !IsInWater(held, middle) && GameCamera.main.HasInPicture(middle)
            && held.CountHidden(middle - toMiddle, Layers.k_solid | Layers.k_interface, isOther, HeldThing.k_body) < HeldThing.k_half
            && !IsOnArm(space, middle - toMiddle + held.ToFoot);

        // It may come onto other things, but not from the seat of a sofa onto its back, or on a shelf onto the books.
        bool IsTooHigh(Vector3 place) => place.Y > pointed.Y + k_floating
            && (held.IsFlat || place.Y > pointed.Y + k_highestAbove || MeetsRoom(space, place + held.ToFoot, -Vector3.UnitY, k_floating, out _));
    }

    private static bool IsInWater(in HeldThing held, Vector3 place) => !HomeRoom.HasWalls(held.SceneObject.World) && Meadow.IsInPond(place);

    /// <summary>Whether the mouse is only a little beside the table on which a place is, however high above that the thing is held.</summary>
    private static bool IsSlip(in HandInput input, Vector3 foot, Vector3 ground)
    {
        Vector3 eye = input.Aim.Ray.Origin, way = foot - eye;
        return way.Length() < k_farBefore * Vector3.Distance(eye, ground)
            && input.World.Physics.Raycast(Beside(input.Aim.Ray, foot), way.Length() + k_farthestAside, out RayHit edge, Layers.k_room, triggers: false)
            && edge.Point.Y > ground.Y + k_floating;
    }

    /// <summary>The line of sight if the mouse had not slipped over an edge.</summary>
    private static Ray Beside(in Ray sight, Vector3 place, float slip = k_slip) =>
        sight with { Direction = Vector3.Normalize(sight.Direction.MoveTowards(Vector3.Normalize(place - sight.Origin), slip)) };
}
