namespace Brelun.Placing;

/// <summary>Where a box has room on the ground among others. Thumbnails may be smaller, and nobody knows how large a model will be.</summary>
/// <param name="thing">No hindrance to itself; null before it is there.</param>
/// <param name="half">Of its box.</param>
/// <param name="rotation">About the upright.</param>
/// <param name="gap">Between it and its neighbours.</param>
/// <param name="bodies">What of the box needs room, seen from its middle; null for all.</param>
internal sealed class FreeSpot(World world, SceneObject? thing, Vector3 half, Quaternion rotation, float gap = 0.01f, int mostHidden = 4, Bounds[]? bodies = null)
{
    /// <summary>Metres that it may fall to be near below a point, and how much that counts beside those to the sides, and how far it goes at most.</summary>
    private const float k_deepestFall = 3, k_lightness = 0.25f, k_farthest = 1.3f;

    /// <summary>Metres below the point within which there may be ground, and how far that may go on to each side.</summary>
    private const float k_deepest = 0.5f, k_widest = 0.8f;

    /// <summary>Metres above the ground up to which the middle of a waiting thing is that stands on something.</summary>
    private const float k_standing = 0.12f;

    /// <summary>Metres kept above the ground: what is flat below would else lie in the table top itself. And by which ground may be uneven.</summary>
    private const float k_aboveGround = 0.0015f, k_unevenness = 0.01f;

    /// <summary>Parts of its width and depth that need ground on both sides: where it was put down itself, elsewhere, and near a point, as on a board.</summary>
    private const float k_leastBelow = 0.35f, k_mostBelow = 0.8f, k_mostBelowNear = 0.7f;

    /// <summary>Part of the box around a neighbour that it fills for certain, however it is turned. Of long furniture that is its middle only.</summary>
    private const float k_core = 0.7f;

    /// <summary>Part of the gap that has to be free: what is a little nearer is still as far as it should be.</summary>
    private const float k_touching = 0.9f;

    /// <summary>Metres that it goes farther to show one more of its eight corners, if too many are hidden: along the line of sight, and near a point.</summary>
    private const float k_hidden = 0.1f, k_hiddenBelow = 0.25f;

    /// <summary>Where ground is looked for around the point, the nearest first. Boards are narrow.</summary>
    private static readonly Vector3[] s_around = MakePlacesAround(0, 0.04f, 0.1f, 0.25f, 0.55f, 1.1f);

    /// <summary>Whether a thing has room with its middle at a place, where its parts may reach between others; null if all of its box needs that.</summary>
    internal Predicate<Vector3>? HasRoom { private get; init; }

    private readonly Predicate<Collider> m_isOther = thing is null ? Aim.s_canPointAt : Aim.AtOthersThan(thing);
    /// <summary>Of what has to be free above the ground, also for what is flat.</summary>
    private readonly float m_halfAbove = MathF.Max(half.Y - k_unevenness, k_unevenness);
    private readonly Bounds[] m_bodies = bodies ?? [new Bounds(default, half)];
    private readonly Collider?[] m_found = new Collider?[256];

    /// <summary>
    /// A free place for the middle of the box. It stands on what is below the point, and is seen there, unless it would
    /// touch others: then it stands on the ground as near to that as they leave room for it. What hangs in the air
    /// stays there.
    /// </summary>
    /// <param name="point">Where its middle is now.</param>
    internal Vector3 Find(Vector3 point)
    {
        if (!FindGround(point, Layers.k_solid, k_standing, out Vector3 below))
            return point;
        Vector3 wanted = SightLine.Raise(world, point, below.Y + half.Y + k_aboveGround - point.Y, half, rotation);
        return new Gaze(point).DistanceTo(wanted) < gap && IsFree(wanted) && IsCarried(wanted, Layers.k_solid, k_leastBelow) ? wanted : FindNearest(point) ?? wanted;
    }

    /// <summary>
    /// A free place on the ground, in sight, as near to the line of sight through the point as the others leave room;
    /// null if they leave none, or only farther ones.
    /// </summary>
    /// <param name="isGood">What else the place of its middle has to be.</param>
    /// <param name="staysNear">Near to the point itself.</param>
    internal Vector3? FindNearest(Vector3 point, Predicate<Vector3>? isGood = null, bool staysNear = false) =>
        FindBest(point, place => isGood?.Invoke(place) == false ? float.PositiveInfinity : 0, float.PositiveInfinity, staysNear)?.Place;

    /// <summary>The best free place: near, and cheap.</summary>
    /// <param name="price">How many metres farther a better place may be.</param>
    /// <param name="farthest">Way and price together.</param>
    internal (Vector3 Place, float Way)? FindBest(Vector3 point, Func<Vector3, float> price, float farthest, bool staysNear = false)
    {
        (float below, farthest) = staysNear ? (k_mostBelowNear, MathF.Min(farthest, k_farthest)) : (k_mostBelow, farthest);
        var gaze = new Gaze(point);
        var frame = new Pose(point, rotation);
        var grounds = new List<(Rect Area, float Height)>();
        Vector3? best = null;
        foreach (Vector3 aside in s_around)
        {
            if (!FindGround(frame.ToWorld(aside), Layers.k_room, staysNear ? MathF.Min(k_deepestFall, half.Y + farthest / k_lightness) : k_deepest, out Vector3 ground)
                || IsKnown(aside, ground.Y) || Measure(frame, aside, ground.Y, below) is not { } area)
                continue;
            grounds.Add((area, ground.Y));
            float height = ground.Y + half.Y + k_aboveGround;
            (Vector3 wanted, Vector3 lean) = staysNear ? (point, Vector3.Zero) : gaze.At(height);
            (wanted, lean) = (frame.ToLocal(wanted), rotation.Inverse().Rotate(lean));
            FindNeighbours(frame, area, height, staysNear).FindNearest(half.FromAbove() * 2, wanted.FromAbove(), lean.FromAbove(),
                place => DistanceTo(PlaceAt(place)), place => IsBest(PlaceAt(place)));

            Vector3 PlaceAt(Vector2 place) => frame.ToWorld(new Vector3(place.X, 0, place.Y)) with { Y = height };
        }
        return best is { } found ? (found, farthest) : null;

        bool IsKnown(Vector3 place, float height) => grounds.Exists(known =>
            MathF.Abs(known.Height - height) < k_unevenness && known.Area.Touches(Rect.Around(place.FromAbove(), Vector2.Zero)));

        float DistanceTo(Vector3 place) => staysNear ? ((place - point) * new Vector3(1, k_lightness, 1)).Length() : gaze.DistanceTo(place);

        // The search ends where nothing that follows can be better.
        bool IsBest(Vector3 place)
        {
            float distance = DistanceTo(place);
            if (distance >= farthest)
                return true;
            if (m_bodies.Any(body => !IsSeen(place, body.Center)) || !IsCarried(place, Layers.k_room, below) || !IsFree(place))
                return false;
            if (distance + price(place) is var cheapest && cheapest < farthest && cheapest + PriceOfHidden(place) is var whole && whole < farthest)
                (best, farthest) = (place, whole);
            return false;
        }

        float PriceOfHidden(Vector3 place) => (staysNear ? k_hiddenBelow : k_hidden) * Math.Max(m_bodies.Max(body =>
            Enumerable.Range(0, 8).Count(i => !IsSeen(place, new Bounds(body.Center, body.Extents * (staysNear ? 1 : HeldThing.k_body)).Corner(i)))) - mostHidden, 0);

        bool IsSeen(Vector3 place, Vector3 aside) => SightLine.IsClear(world, gaze.Eye, place + rotation.Rotate(aside), m_isOther);
    }

    /// <summary>The level ground on which it can stand around a place, with so much of it; null where that is too small.</summary>
    private Rect? Measure(Pose frame, Vector3 from, float ground, float below)
    {
        Vector3 middle = from + new Vector3(FindMiddle(Vector3.UnitX, half.X), 0, FindMiddle(Vector3.UnitZ, half.Z));
        if (!Carries(middle, below))
            return null;
        var least = new Vector2(middle.X - half.X - Reach(middle, -Vector3.UnitX, below), middle.Z - half.Z - Reach(middle, -Vector3.UnitZ, below));
        var most = new Vector2(middle.X + half.X + Reach(middle, Vector3.UnitX, below), middle.Z + half.Z + Reach(middle, Vector3.UnitZ, below));
        return Rect.Between(least, most);

        // As far from both edges as it needs.
        float FindMiddle(Vector3 way, float half)
        {
            float ahead = Reach(from, way, 0), behind = Reach(from, -way, 0);
            return ahead + behind < 2 * half ? (ahead - behind) / 2 : MathF.Min(ahead - half, 0) + MathF.Max(half - behind, 0);
        }

        float Reach(Vector3 from, Vector3 way, float part) => Carries(from + way * k_widest, part)
            ? k_widest
            : Scalar.FindLast(0, k_widest, halvings: 7, on => Carries(from + way * on, part));

        bool Carries(Vector3 place, float part) => IsCarried(frame.ToWorld(place) with { Y = ground + half.Y }, Layers.k_room, part);
    }

    /// <summary>Finds the neighbours on a level ground. Meshes of a room are left to the last question, and so are the corners of what is turned.</summary>
    /// <param name="showsAll">Beside what a neighbour hides there is room for all of it, not only for its middle.</param>
    private Plan FindNeighbours(Pose frame, Rect area, float height, bool showsAll)
    {
        const float toEdge = 0.96f, nearSide = 0.4f;
        var plan = new Plan(area, gap);
        Camera camera = GameCamera.main;
        Vector3 eye = camera.Transform.Position, seenFrom = frame.ToLocal(eye);
        // Who points to a lower corner of the picture gets the last place in it, and not one before the next neighbour.
        float side = camera.ToViewport(frame.Position).X - 0.5f;
        Vector2 corner = toEdge * camera.HalfHeight * new Vector2(MathF.Abs(side) > nearSide ? MathF.Sign(side) * camera.Aspect : 0, -1);
        Vector3 last = frame.ToLocal(new Gaze(camera.Transform.ToWorldPoint(new Vector3(corner, 1))).At(height - half.Y).Place);
        plan.Take(Rect.Around(last.FromAbove(), Vector2.Zero), weight: 0);
        int count = world.Physics.OverlapBox(frame.ToWorld(new Vector3(area.Middle.X, 0, area.Middle.Y)) with { Y = height + k_unevenness },
            new Vector3(area.Width / 2, m_halfAbove, area.Height / 2), rotation, m_found, Layers.k_solid);
        for (int i = 0; i < count;)
        {
            Collider first = m_found[i]!;
            NetworkObject? owner = first.SceneObject.GetAbove<NetworkObject>();
            Bounds box = BoxOf(first);
            // Things are taken as a whole, and their parts were made one after the other.
            while (++i < count && owner is not null && m_found[i]!.SceneObject.GetAbove<NetworkObject>() == owner)
                box = box.With(BoxOf(m_found[i]!));
            if (!SightLine.FillsRoom(first) || owner is null && first is MeshCollider || owner is { IsPartOfPerson: true }
                || thing is not null && first.SceneObject.IsBelow(thing))
                continue;
            Rect room = Footprint(box);
            Take(room, weight: 0);
            if (HasRoom is not null && first.SceneObject.GetAbove<I_HasGaps>() is { Boxes.Count: > 1 } model)
                foreach (Bounds part in model.BoxesTurned(frame.Position, rotation.Inverse()).Where(part => part.Min.Y < height + half.Y))
                    Take(Footprint(part), weight: 1, k_core);
            else
                Take(Rect.Around(room.Middle, owner is null ? Vector2.Zero : room.Size * k_core), weight: 1, HasRoom is null ? 1 : k_core);
            if (FindHidden(room, box.Max.Y, showsAll ? height - half.Y : height) is { } hidden)
                Take(hidden, weight: 0, showsAll ? 1 : 0);
        }
        return plan;

        // The plan has places for the middle of the box. Each body is elsewhere in that, and smaller.
        void Take(Rect room, float weight, float part = 1) => Array.ForEach(m_bodies, body => plan.Take(weight: weight, room: Rect.Around(
            room.Middle - body.Center.FromAbove(), room.Size - 2 * (half - body.Extents * part).FromAbove())));

        // What the eyes don't see behind the neighbour.
        Rect? FindHidden(Rect neighbour, float top, float level)
        {
            if (top <= level || top >= eye.Y)
                return null;
            float longer = (eye.Y - level) / (eye.Y - top);
            return neighbour.With(Rect.Around(Vector2.Lerp(seenFrom.FromAbove(), neighbour.Middle, longer), neighbour.Size * longer));
        }

        Bounds BoxOf(Collider part) => part.BoundsTurned(frame.Position, rotation.Inverse());
        Rect Footprint(Bounds part) => Rect.Around((part.Center - frame.Position).FromAbove(), part.Size.FromAbove());
    }

    private bool IsFree(Vector3 place) => HasRoom?.Invoke(place) ?? Array.TrueForAll(m_bodies, body => SightLine.IsFree(world,
        place + rotation.Rotate(body.Center with { Y = 0 }) + Vector3.UnitY * k_unevenness,
        new Vector3(body.Extents.X + gap * k_touching, m_halfAbove, body.Extents.Z + gap * k_touching), rotation, thing));

    private bool IsCarried(Vector3 place, int layers, float part)
    {
        for (int i = 0; i < (part == 0 ? 1 : 4); i++)
            if (!FindGround(place + rotation.Rotate(new Vector3((i % 2 * 2 - 1) * half.X, 0, (i / 2 * 2 - 1) * half.Z) * part), layers, half.Y + k_unevenness, out _))
                return false;
        return true;
    }

    private bool FindGround(Vector3 from, int layers, float depth, out Vector3 ground)
    {
        bool isThere = world.Physics.Raycast(new Ray(from, -Vector3.UnitY), depth, out RayHit hit, layers, triggers: false, m_isOther);
        ground = hit.Point;
        return isThere;
    }

    private static Vector3[] MakePlacesAround(params float[] sides)
    {
        float[] all = [.. sides, .. sides.Skip(1).Select(static side => -side)];
        return [.. all.SelectMany(_ => all, static (x, z) => new Vector3(x, 0, z)).OrderBy(static place => place.LengthSquared())];
    }
}
