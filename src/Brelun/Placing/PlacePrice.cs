namespace Brelun.Placing;

/// <summary>
/// What is wrong with a place for a thing, as the metres that a better one may be farther away: it goes aside for what it would
/// hide, but not far.
/// </summary>
/// <param name="from">Where it was taken.</param>
/// <param name="pointed">Another thing that is met and can't carry this one: it is meant to stand before or beside that.</param>
internal sealed class PlacePrice(HeldThing held, Vector3 from, Bounds? pointed = null)
{
    /// <summary>Metres for hiding all of another thing, and the part of that which it may hide.</summary>
    internal const float k_hiding = 0.35f, k_mayHide = 0.4f;

    /// <summary>The same for a picture that is pointed at that thing, and how much more it counts then: there is room beside it, too.</summary>
    private const float k_pictureMayHide = 0.2f, k_picture = 3;

    /// <summary>Part of that where one points at free ground: for something new, on the table, and for pictures and models behind that.</summary>
    private const float k_new = 0.1f, k_free = 0.55f, k_large = 2;

    /// <summary>Metres from the eyes to the far edge of the table.</summary>
    private const float k_table = 1.6f;

    /// <summary>Metres for each one that it is behind what is pointed at, and at most: something new, and what was there before.</summary>
    private const float k_behind = 2, k_newBehind = 0.2f, k_farthestBehind = 0.05f;

    /// <summary>Metres for being partly outside the picture, where one points and so far from there, and for being out of sight.</summary>
    private const float k_cutOffThere = 0.05f, k_cutOff = 0.15f, k_nearby = 0.15f, k_lost = 1;

    /// <summary>Metres for being no nearer than where it was taken, and part of that way from which on some of that counts.</summary>
    private const float k_staying = 0.2f, k_hardlyNearer = 0.5f;

    /// <summary>Metres for standing where it was, and up to which it does.</summary>
    private const float k_stuck = 0.1f, k_hardlyMoved = 0.1f;

    /// <summary>Metres up to which a thing was only nudged, and from which on it was led away.</summary>
    private const float k_nudged = 0.05f, k_led = 0.2f;

    /// <summary>Metres for standing with its feet below the picture where one doesn't point, and for being outside that as a whole.</summary>
    private const float k_footless = 0.1f, k_outside = 0.3f;

    /// <summary>Part of it that is outside the picture where nobody wants it, and metres for that.</summary>
    private const float k_mostCutOff = 0.4f, k_halfGone = 0.25f;

    /// <summary>Metres for being hidden by others, and the part that may be: elsewhere, and where one points.</summary>
    private const float k_behindOthers = 0.7f, k_mayBeHidden = 0.15f, k_half = 0.5f;

    /// <summary>The same for being hidden by half, and at most where one points, as long as that is less.</summary>
    private const float k_hardlySeen = 1, k_nearlyHalf = 0.35f, k_aside = 0.07f;

    /// <summary>Corners of a thing that others may hide where one points at free ground, and metres for each one more.</summary>
    private const int k_mostHidden = 3, k_nearlyAll = 5;
    private const float k_hidden = 0.1f;

    private readonly Func<Vector3, float> m_hides = held.FindWhatItHides();
    private readonly Func<Vector3, float> m_hidden = held.FindWhatHidesIt();

    private bool GoesBeside => held is { IsFlat: true, IsNew: false } && pointed is not null;

    /// <summary>For the place at which one points. Others are searched where the thing is seen.</summary>
    internal float OfPointed(Vector3 place) => Find(place, held.IsCutOff(place, large: 0, k_mostCutOff) ? k_halfGone : k_cutOffThere)
        + held.CountHidden(place) switch { > k_nearlyAll => k_lost, int hidden => OfHidden(hidden) }
        + FarAway(place) * OfBeingBehindThere(place, m_hidden(place))
        + (GameCamera.main.HasInPicture(place + held.FindBox().Center) && !IsBehindRoom(place) && !IsAboveEyes(place) ? 0 : k_lost);

    /// <param name="corners">That others hide.</param>
    internal static float OfHidden(int corners) => k_hidden * Math.Max(corners - k_mostHidden, 0);

    /// <summary>Tells of places what is wrong with them for a thing that would be at one if it had room there: right beside that it may be cut off.</summary>
    /// <param name="canCome">Whether it can come to a place at all.</param>
    internal Func<Vector3, float> Beside(Vector3 wanted, Predicate<Vector3>? canCome = null)
    {
        var gaze = new Gaze(wanted);
        Func<Vector3, float> staying = OfStaying(held, from, wanted);
        return place => canCome?.Invoke(place) == false ? float.PositiveInfinity
            : staying(place) + Of(place, Scalar.Lerp(k_cutOffThere, k_cutOff, MathF.Min(gaze.DistanceTo(place) / k_nearby, 1)));
    }

    internal float Of(Vector3 place, float cutOff = k_cutOff) => Find(place, cutOff)
        + (held.IsNew ? 0 : (GameCamera.main.HasInPicture(place + held.ToFoot) ? 0 : k_footless)
        + (pointed is null ? 0 : k_outside * held.FindPartOutside(place)))
        + FarAway(place) * OfBeingBehind(held, place, m_hidden(place));

    /// <summary>The same where one points: who points past others wants it behind them, if only as far as that hides it.</summary>
    private float OfBeingBehindThere(Vector3 place, float part) =>
        MathF.Max(k_behindOthers * (part - k_half), MathF.Min(OfBeingBehind(held, place, part), k_aside));

    /// <summary>Metres for being hidden by others. What is new may be so by a third.</summary>
    /// <param name="part">Of it that they hide as far as their boxes tell. Those may be nearly empty.</param>
    internal static float OfBeingBehind(in HeldThing held, Vector3 place, float part)
    {
        part = part > k_mayBeHidden ? held.FindPartHidden(place) : part;
        return (held.IsNew ? 0 : k_behindOthers * MathF.Max(part - k_mayBeHidden, 0)) + k_hardlySeen * MathF.Max(part - k_nearlyHalf, 0);
    }

    /// <summary>The same for being hardly nearer there than before: who leads a thing away doesn't want that.</summary>
    internal static Func<Vector3, float> OfStaying(in HeldThing held, Vector3 from, Vector3 wanted)
    {
        if (held.Covers(from, wanted - held.Offset))
            return static _ => 0;
        var gaze = new Gaze(wanted);
        float before = gaze.DistanceTo(from), led = Scalar.InverseLerp(k_nudged, k_led, before);
        return place => led * (k_staying * Scalar.InverseLerp(k_hardlyNearer, 1, gaze.DistanceTo(place) / before)
            + (Vector3.Distance(place, from) < k_hardlyMoved ? k_stuck : 0));
    }

    /// <summary>Whether it would stand on something of which the eyes don't see the top, as on a shelf.</summary>
    internal bool IsAboveEyes(Vector3 place) => place.Y + held.ToFoot.Y > GameCamera.main.Transform.Position.Y;

    /// <summary>Whether its middle is hidden, as by the edge of the table.</summary>
    private bool IsBehindRoom(Vector3 place) => held.CountHidden(place, Layers.k_room, Aim.s_canPointAt, part: 0) > 0;

    private float Find(Vector3 place, float cutOff) =>
        FindWeight(FarAway(place)) * k_hiding * MathF.Max(m_hides(place) - (GoesBeside ? k_pictureMayHide : k_mayHide), 0)
        + Math.Clamp(k_behind * FindWayBehind(place), 0, held.IsNew ? k_newBehind : k_farthestBehind)
        + (held.IsCutOff(place, large: 0) ? FarAway(place) * cutOff : 0)
        + (held.IsBehindWindow(place) || held.IsNew && m_hidden(place) > k_half ? k_lost : 0);

    /// <summary>How much it counts that others are hidden.</summary>
    private float FindWeight(float far) => far * (GoesBeside ? k_picture : pointed is not null ? 1 : held.IsNew ? k_new : far == 1 ? k_free : held.GoesFar ? k_large : 1);

    /// <summary>How many times farther away than the table it is: so much farther it has to go to be seen elsewhere.</summary>
    private static float FarAway(Vector3 place) => MathF.Max(Vector3.Distance(GameCamera.main.Transform.Position, place) / k_table, 1);

    private float FindWayBehind(Vector3 place)
    {
        if (pointed is not { } other)
            return 0;
        Vector3 ahead = Vector3.Normalize((other.Center - GameCamera.main.Transform.Position) with { Y = 0 });
        return Vector3.Dot(place + held.FindBox().Center - other.Center, ahead) - (held.IsFlat ? 0 : MathF.Min(other.Extents.X, other.Extents.Z));
    }
}
