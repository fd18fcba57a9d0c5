namespace Brelun.Placing;

/// <summary>
/// Finds where a thing in the hand would stand. Who points at another thing wants it on that, as far as it carries this
/// one, else before it; or on the ground there, or on the board before the books.
/// </summary>
internal sealed class Surroundings
{
    /// <summary>Metres left between the thing and what is below it, which it would else drag along.</summary>
    private const float k_gap = 0.001f;

    /// <summary>Metres left before what the thing would hide, so as not to topple it.</summary>
    private const float k_berth = 0.008f;

    /// <summary>Metres above a place from where it is looked what else is there.</summary>
    private const float k_highest = 0.4f;

    /// <summary>Metres by which the thing may reach into walls and furniture beside it.</summary>
    private const float k_slack = 0.004f;

    /// <summary>How far from the top of a thing one may point and mean it, as it is seen; and metres that others rise before they go aside, and above a board.</summary>
    private const float k_farthestClimb = 0.13f, k_highestClimb = 0.25f, k_highestOver = 0.3f;

    /// <summary>Metres below a board within which one means it: who points at its edge does.</summary>
    private const float k_overBoard = 0.04f;

    /// <summary>Height of the up direction of what one can stand on, and of the direction in which a wall looks.</summary>
    private const float k_flat = 0.7f, k_steep = 0.3f;

    /// <summary>Height of the up direction of what things can be put on. From the wings of an airplane a ball rolls off.</summary>
    private const float k_level = 0.985f;

    /// <summary>Metres from the line of sight: to where a thing goes, by which point it is held still matters, and its foot alone is led onto another one.</summary>
    private const float k_farthestAside = 0.8f, k_farthestBeside = 0.35f, k_rightBelow = 0.035f;

    /// <summary>Part of a thing's width and depth that needs ground, and of another thing that it doesn't hide while it has room elsewhere.</summary>
    private const float k_leastBelow = 0.33f, k_nearlyAll = 0.85f;

    private static readonly Predicate<Collider> s_isSolid = static part => !part.IsTrigger && (Layers.k_solid >> part.SceneObject.Layer & 1) != 0;

    private readonly Predicate<Collider> m_isOther, m_isRoom, m_isOtherThing;
    private SceneObject m_thing = null!;
    private SceneObject? m_behind;

    /// <summary>Where the thing was taken.</summary>
    internal Vector3 From { get; private set; }

    internal Surroundings() => (m_isOther, m_isRoom, m_isOtherThing) = (IsOther, IsRoom, IsOtherThing);

    internal void LookFor(in HeldThing held) => m_thing = held.SceneObject;

    /// <summary>Begins with a thing that is taken. What is seen behind it where it stands isn't meant, until the mouse has been elsewhere.</summary>
    internal void Begin(in HeldThing held, Ray sight)
    {
        From = held.SceneObject.Transform.Position;
        LookFor(held);
        m_behind = held.IsSolid && FindThing(sight, out _) is { } behind
            && behind != FindThing(new Ray(held.SceneObject.Transform.Position + held.FindBox().Center, -Vector3.UnitY), out _) ? behind : null;
    }

    /// <summary>Where the thing would come to rest on its way along the line of sight. Null where it would go nowhere.</summary>
    /// <param name="start">Its place near the eyes, from where it goes along the line of sight.</param>
    /// <param name="wanted">So far it goes over what only its lower parts would touch, as the edge of a table.</param>
    /// <param name="isPassing">It doesn't stop there: it is put on nothing, and beside nothing.</param>
    internal Landing? FindLanding(HeldThing held, Vector3 start, Vector3 direction, float wanted, bool isPassing)
    {
        var way = new Ray(start, direction);
        Ray sight = way with { Origin = start - held.Offset }, foot = way with { Origin = start + held.ToFoot };
        SceneObject? pointed = FindThing(sight, out RayHit hit);
        m_behind = pointed == m_behind ? pointed : null;
        bool isPutOn = !isPassing && !(held.IsFlat && (hit.Normal.Y < k_flat || hit.SceneObject.Layer == Layers.DynamicObj))
            && !(held.BelongsOnWalls && pointed is not null && HangsOnWall(hit));
        if (isPutOn && (FindPlaceOn(sight, held, IsInPicture) ?? (held.IsFlat ? null : FindPlaceOn(foot, held, IsRightBelow))) is { } top
            && held.FindWhatItHides()(top) < k_nearlyAll)
            return Land(way, top);

        float first = FindClearWay(held, sight, way, wanted);
        bool isMet = Meets(foot with { Origin = foot.At(first) }, m_isRoom, out RayHit ground), isFlat = isMet && ground.Normal.Y > k_flat;
        float free = isMet ? ground.Distance : HandControls.k_farthest;
        free = first + (held.Cast(way.At(first), direction, free, Layers.k_solid, m_isRoom) ?? free);
        bool isStopped = free > first && free < first + HandControls.k_farthest;
        // A shelf holds a picture off the wall.
        Vector3? wall = isMet && MathF.Abs(ground.Normal.Y) < k_steep && (isPassing || free > first + ground.Distance - held.FindBox().Extents.Length())
            ? ground.Normal : null;
        // What goes on above is a wall. Before the back of a sofa a picture stands on the seat.
        bool hangs = wall is { } side && (held.BelongsOnWalls || !held.Falls
            && HangsOnWall(ground with { Point = ground.Point + side * k_gap + Vector3.UnitY * k_highest }));
        Vector3 there = way.At(free);
        bool stands = isStopped && isFlat && free > first + ground.Distance - k_berth && CountCorners(ground.Point, held.FindBox().Extents) is not (1 or 2)
            && (isPassing || (pointed is null || free <= hit.Distance) && IsFree(held, there, 0) && !held.IsInCushion(there) && !held.IsCutOff(there));
        if (!isPassing && !hangs && !(stands && m_behind.IsAlive()) && FindSpot(held, sight, way, first, isFlat ? ground : null, stands ? there : null) is { } spot)
            return Land(way, spot);
        return isStopped ? new Landing(free - k_gap, stands, Vector3.Zero, hangs ? wall : null) : null;

        // Over a thing one sees the ground behind that, too.
        bool IsRightBelow(Vector3 middle) => IsInPicture(middle) && Land(way, middle - held.FindBox().Center).Shift.Length() < k_rightBelow;
    }

    private static Landing Land(Ray way, Vector3 place)
    {
        float distance = MathF.Max(Vector3.Dot(place - way.Origin, way.Direction), 0);
        return new Landing(distance, IsGround: true, place - way.At(distance));
    }

    /// <summary>The best free spot near the line of sight: on the ground, at the wall, or before the thing that is pointed at and can't carry this one.</summary>
    /// <param name="below">What the foot of the thing would come to.</param>
    /// <param name="there">Where it has room on the line of sight itself.</param>
    private Vector3? FindSpot(HeldThing held, Ray sight, Ray way, float first, RayHit? below, Vector3? there)
    {
        bool isMet = Meets(sight, m_isRoom, out RayHit pointed), isAtThing = FindThing(sight, out RayHit thing) is not null && !m_behind.IsAlive();
        if ((below is { } lower && !(isMet && pointed.Distance < first + lower.Distance) ? below : isMet ? pointed : null) is not { } ground)
            return null;
        var price = new PlacePrice(held, From, isAtThing ? thing.SceneObject.GetAbove<Interactible>()!.SceneObject.ColliderWorldBounds(s_isSolid) : null);
        Vector3 toMiddle = held.FindBox().Center, wanted = ground.Normal.Y > k_flat
            ? way.At((ground.Point.Y - way.Origin.Y - held.ToFoot.Y) / way.Direction.Y) + toMiddle
            : (way.At(pointed.Distance) + toMiddle) with { Y = ground.Point.Y + k_overBoard };
        // It is put to the feet of a thing, whatever is seen behind that.
        if (isAtThing && Meets(new Ray(thing.Collider.WorldBounds.Center with { Y = thing.Point.Y }, -Vector3.UnitY), m_isRoom, out RayHit foot))
            (ground, wanted) = (foot, thing.Point with { Y = foot.Point.Y } - held.ToFoot + toMiddle);
        Vector3 mouse = wanted - toMiddle - held.Offset;
        if (Find(wanted, there is { } free ? price.OfPointed(free) : k_farthestBeside) is not { } place)
            return there is null ? Find(mouse, float.PositiveInfinity) : null;
        // Held by its end, it may have room only where the mouse isn't.
        return held.IsNew || held.IsAt(place, mouse) ? place : Find(mouse, new Gaze(mouse).DistanceTo(place + toMiddle) + price.Beside(mouse - toMiddle)(place)) ?? place;

        Vector3? Find(Vector3 at, float least) => FindBest(held, at, price.Beside(at - toMiddle, CanCome), least);

        // What was there before comes only to where it can go once it is high enough, and so not behind the table.
        bool CanCome(Vector3 place)
        {
            float above = place.Y + held.ToFoot.Y - ground.Point.Y;
            Vector3 start = way.At(first), along = place - start with { Y = MathF.Max(start.Y, place.Y + k_berth) };
            return above > -k_highestOver && (there is null || above < k_highest) && !price.IsAboveEyes(place) && GameCamera.main.HasInPicture(place + toMiddle)
                && !held.IsCutOff(place) && !held.IsLost(place) && (held.IsNew || (place - start).ProjectOnPlane(way.Direction).Length() < k_farthestAside
                    && (held.IsFlat || held.Cast(place - along, Vector3.Normalize(along), along.Length() - k_berth, Layers.k_solid, m_isRoom) is null));
        }
    }

    /// <summary>The best place on the ground for a thing, as it may be turned; null if there is none.</summary>
    /// <param name="price">Metres that a place counts as farther away.</param>
    /// <param name="least">A place has to be better than that.</param>
    private Vector3? FindBest(HeldThing held, Vector3 middle, Func<Vector3, float> price, float least = float.PositiveInfinity, bool staysNear = false)
    {
        Vector3? best = null;
        foreach (Quaternion heading in held.Headings)
        {
            Bounds box = held.FindBox(heading);
            Vector3 toMiddle = heading.Rotate(box.Center);
            var spot = new FreeSpot(m_thing.World, m_thing, box.Extents, heading, held.IsNew ? k_berth : k_gap, held.IsNew ? 4 : 1,
                Array.ConvertAll(held.FindBodies(heading), body => body with { Center = body.Center - box.Center }))
            {
                HasRoom = held.IsNew || held.IsFlat ? null : place => IsFree(held, place - toMiddle, k_gap) && !held.IsInCushion(place - toMiddle),
            };
            if (spot.FindBest(middle, place => price(place - toMiddle), least, staysNear) is { } found)
                (best, least) = (found.Place - toMiddle, found.Way);
        }
        return best;
    }

    /// <summary>
    /// Where a thing comes to stand that is let go in the air: on what is below it, or beside that, as far as it is seen
    /// there; else on the nearest ground in sight.
    /// </summary>
    /// <param name="isSeen">Where it may stand.</param>
    internal Vector3? FindRest(HeldThing held, Vector3 place, Predicate<Vector3> isSeen)
    {
        Vector3 toMiddle = held.FindBox().Center, from = place + toMiddle, above = from + Vector3.UnitY * k_highestClimb, highest = IsClear(from, above) ? above : from;
        return FindPlaceOn(new Ray(place + held.ToFoot, -Vector3.UnitY), held, isSeen) ?? FindGround(new PlacePrice(held, From));

        Vector3? FindGround(PlacePrice price) => FindBest(held, highest, at => CanCome(at + toMiddle) ? price.Of(at) : float.PositiveInfinity, staysNear: true);
        bool CanCome(Vector3 middle) => isSeen(middle) && (ComesTo(middle, from) || ComesTo(middle, highest));

        // The floor beneath the table is seen from before it, but nothing comes there from above.
        bool ComesTo(Vector3 at, Vector3 from) => IsClear(from, at with { Y = from.Y }) && IsClear(at with { Y = from.Y }, at);
        bool IsClear(Vector3 from, Vector3 to) => SightLine.IsClear(m_thing.World, from, to, m_isRoom);
    }

    /// <summary>Whether a thing stands firmly at a place.</summary>
    internal bool Carries(in HeldThing held, Vector3 place) => CountCorners(place + held.ToStand, held.FindBox().Extents * k_leastBelow) == 4;

    /// <summary>How much nearer to the eyes all of the thing is seen, or at least half of it, and has room before others; null if it has none there.</summary>
    /// <param name="margin">Kept from them.</param>
    /// <param name="isRising">It goes up instead, no farther than to where half of it is seen.</param>
    internal float? FindWayBack(HeldThing held, Vector3 place, Vector3 toEyes, float margin = 0, bool isRising = false)
    {
        const float step = 0.04f, farthest = 0.6f, highest = 1.2f;
        const int mostlyHidden = 5;
        Vector3 eye = GameCamera.main.Transform.Position;
        float before = !isRising && CountHidden(0) >= mostlyHidden && FindThing(new Ray(eye, -toEyes), out RayHit first) is not null
            ? MathF.Max(Vector3.Distance(eye, place - held.Offset) - first.Distance, 0) : 0;
        (float? nearest, int least) = (null, mostlyHidden);
        for (float way = before; way <= before + (isRising ? highest : farthest) && least > (isRising ? mostlyHidden - 1 : 0); way += step)
            if (HasRoomAt(way) && CountHidden(way) is var hidden && (hidden == 0 || least == mostlyHidden && hidden < least))
                (nearest, least) = (way, hidden);
        return nearest > 0
            ? Scalar.FindLast(nearest.Value, MathF.Max(nearest.Value - step, 0), halvings: 5, way => HasRoomAt(way) && CountHidden(way) <= least)
            : nearest;

        bool HasRoomAt(float way) => IsFree(held, place + toEyes * way, way == 0 ? margin : margin + k_berth);
        int CountHidden(float way) => held.CountHidden(place + toEyes * way, Layers.k_solid, isRising ? m_isOther : m_isOtherThing, HeldThing.k_body);
    }

    /// <param name="margin">Kept from other things.</param>
    internal bool IsFree(HeldThing held, Vector3 place, float margin)
    {
        Vector3 above = place + Vector3.UnitY * k_gap;
        // What hangs there on would press down what it touches.
        return HasRoom(held, above) && held.Cast(held.Falls ? above : place, Vector3.UnitY, k_gap, Layers.k_solid,
            part => m_isOtherThing(part) && !held.IsInGapOf(part, place, margin), margin - k_gap / 2) is null;
    }

    /// <summary>Whether the thing is in no wall or furniture at a place.</summary>
    internal bool HasRoom(in HeldThing held, Vector3 place) => held.Cast(place, Vector3.UnitY, k_gap, Layers.k_solid, m_isRoom, -k_slack) is null;

    /// <summary>How far the thing goes at most with room around it, while the eyes see the point by which it is held.</summary>
    private float FindClearWay(in HeldThing held, Ray sight, Ray way, float longest)
    {
        if (Meets(sight, m_isRoom, out RayHit hit))
            longest = MathF.Min(longest, hit.Distance);
        for (int tenths = 10; tenths > 5; tenths--)
            if (held.Cast(way.At(longest * tenths / 10), way.Direction, k_gap, Layers.k_solid, m_isRoom) is null)
                return longest * tenths / 10;
        return 0;
    }

    /// <summary>The first thing in sight, if no furniture is before it.</summary>
    private SceneObject? FindThing(Ray sight, out RayHit hit) =>
        Sight.Meets(m_thing.World, sight, HandControls.k_farthest, out hit, m_isOther) ? hit.SceneObject.GetAbove<Interactible>()?.SceneObject : null;

    /// <summary>Whether no wall or furniture is before a point.</summary>
    internal bool IsSeen(Vector3 point) => SightLine.IsClear(m_thing.World, GameCamera.main.Transform.Position, point + Vector3.UnitY * k_berth, m_isRoom);

    private bool Meets(Ray ray, Predicate<Collider> those, out RayHit hit) =>
        m_thing.World.Physics.Raycast(ray, HandControls.k_farthest, out hit, Layers.k_solid, triggers: false, those);

    /// <summary>Whether a thing hangs on a wall. A picture is put beside it, and not on its upper edge.</summary>
    private bool HangsOnWall(in RayHit thing)
    {
        const float thickest = 0.05f;
        return MathF.Abs(thing.Normal.Y) < k_steep
            && m_thing.World.Physics.Raycast(new Ray(thing.Point, -thing.Normal), thickest, out _, Layers.k_solid, triggers: false, m_isRoom);
    }

    /// <summary>
    /// A place on top of the thing that is met, as near to where it is met as this one doesn't hang over, or where else that is free;
    /// null where it would fall.
    /// </summary>
    private Vector3? FindPlaceOn(Ray sight, in HeldThing held, Predicate<Vector3> isSeen)
    {
        const float roundness = 0.55f, mostBehind = 0.6f;
        // From what stands on wheels, and so leans, a ball rolls off.
        bool isRound = m_thing.GetAllBelow<Collider>().FindAll(Collider.s_isSolid) is [SphereCollider];
        if (FindThing(sight, out RayHit hit) is not { } other || other == m_behind || other.ColliderWorldBounds(s_isSolid) is not { } below
            || isRound && other.GetBelow<WheelCollider>() is not null)
            return null;
        Bounds box = held.FindBox();
        Vector3 room = Vector3.Max(below.Extents - box.Extents, Vector3.Zero);
        Vector3? best = null;
        foreach (Vector3 place in Footing.FindPlaces(other, below, room, hit.Point, s_isSolid))
        {
            // What stands on it is meant, too, but not the wing of an airplane behind it.
            if (FindThing(new Ray(place with { Y = below.Max.Y + k_highest }, -Vector3.UnitY), out RayHit top) is not { } upper || top.Normal.Y < k_level
                || upper != other && upper.ColliderWorldBounds(s_isSolid)?.Min.Y < below.Center.Y)
                continue;
            Vector3 foot = top.Point;
            // Who points at the feet of a thing doesn't mean its head.
            if (foot.Y > hit.Point.Y && new Gaze(hit.Point).DistanceTo(foot) > k_farthestClimb || !IsSteady(ref foot, box, held)
                || !Footing.Carries(other, foot + Vector3.UnitY * box.Extents.Y))
                continue;
            foot += Vector3.UnitY * k_gap - held.ToFoot;
            if (!isSeen(foot + box.Center) || held.Falls && !GameCamera.main.HasInPicture(foot + box.Center with { Y = box.Max.Y })
                || held.CountHidden(foot, Layers.k_solid, m_isOtherThing, HeldThing.k_body) > HeldThing.k_half)
                continue;
            if (IsFree(held, foot, 0) && held.FindWhatHidesIt()(foot) < mostBehind && (best = foot) is { } free && held.FindWhatItHides()(free) < k_nearlyAll)
                return free;
            best ??= isRound && IsFree(held, foot, -roundness * MathF.Min(box.Extents.X, box.Extents.Z)) ? foot : null;
        }
        return best;
    }

    /// <summary>Whether a thing stands firmly, and where. What is larger than its ground stands on the middle of that, unless it has legs.</summary>
    private bool IsSteady(ref Vector3 foot, Bounds box, in HeldThing held)
    {
        const float leastBelowLegs = 0.9f, leastBelowModel = 0.6f;
        foot += new Vector3(FindWayToMiddle(foot, Vector3.UnitX * (2 * box.Extents.X)), 0, 0);
        foot += new Vector3(0, 0, FindWayToMiddle(foot, Vector3.UnitZ * (2 * box.Extents.Z)));
        return CountCorners(foot, box.Extents * (HasLegs(held, box) ? leastBelowLegs : held.Falls ? k_leastBelow : leastBelowModel)) == 4;
    }

    /// <summary>Whether the thing has legs: there is nothing below its middle.</summary>
    private static bool HasLegs(in HeldThing held, Bounds box)
    {
        const float leg = 0.03f;
        Matrix4x4 turn = Matrix4x4.CreateFromQuaternion(held.Rotation);
        return !held.Parts.Select(part => part.Transformed(turn)).Any(part => part.Min.Y < box.Min.Y + leg && part.Contains(box.Center with { Y = part.Center.Y }));
    }

    /// <summary>How far a thing has to go so as not to hang over the even ground around a place, or to the middle of that if it is larger.</summary>
    /// <param name="way">As long as the thing.</param>
    private float FindWayToMiddle(Vector3 foot, Vector3 way)
    {
        float half = way.Length() / 2, ahead = Reach(way), behind = Reach(-way);
        return ahead + behind < 2 * half ? (ahead - behind) / 2 : MathF.Min(ahead - half, 0) + MathF.Max(half - behind, 0);

        float Reach(Vector3 way) => way.Length() * Scalar.FindLast(0, 1, halvings: 7, part => CountCorners(foot + way * part, Vector3.Zero) > 0);
    }

    /// <summary>How many corners of a foot have ground below them. At an edge, where it would fall, it is one or two.</summary>
    private int CountCorners(Vector3 foot, Vector3 size)
    {
        const float unevenness = 0.005f, roundness = 0.012f;
        return Enumerable.Range(0, 4).Count(i => Sight.Meets(m_thing.World,
            new Ray(foot + new Vector3((i % 2 * 2 - 1) * size.X, unevenness, (i / 2 * 2 - 1) * size.Z), -Vector3.UnitY),
            2 * unevenness, out _, m_isOther, deepest: roundness));
    }

    internal Vector3? FindBelow(Vector3 foot) => Meets(new Ray(foot, -Vector3.UnitY), m_isOther, out RayHit ground) ? ground.Point : null;

    /// <summary>Whether somebody sees at a glance what is put down at a place, as he does not at the very edge of the picture.</summary>
    internal static bool IsInPicture(Vector3 place) => GameCamera.main.HasInPicture(place, border: 0.04f);
    private bool IsOtherThing(Collider collider) => IsOther(collider) && !IsRoom(collider);
    private bool IsRoom(Collider collider) => Aim.s_canPointAt(collider) && !Aim.CanTake(collider.SceneObject);
    private bool IsOther(Collider collider) => Aim.s_canPointAt(collider) && !collider.SceneObject.IsBelow(m_thing);
}

/// <summary>Where a thing comes to rest on its way along the line of sight.</summary>
/// <param name="IsGround">It can stand there.</param>
/// <param name="Shift">From there to where it stands well.</param>
/// <param name="Wall">Which way the wall looks that is seen there.</param>
internal readonly record struct Landing(float Distance, bool IsGround, Vector3 Shift, Vector3? Wall = null);
