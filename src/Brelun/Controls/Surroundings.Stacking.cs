namespace Brelun.Controls;

/// <summary>Who points at a thing wants what is held to stand on it, as far as it carries that.</summary>
internal sealed partial class Surroundings
{
    /// <summary>So much below the top of another thing it is held over it at once.</summary>
    private const float k_easilyOn = 0.05f;

    /// <summary>So much below the top of another thing one may point and mean it.</summary>
    private const float k_highestClimb = 0.25f;

    /// <summary>So far above the ground, before another thing that carries nothing, even what can't fall is put down.</summary>
    private const float k_low = 0.04f;

    private readonly List<Bounds> m_lowerParts = [];
    private SceneObject? m_behind;

    /// <summary>What is seen behind it where it stands isn't meant, until the mouse has been elsewhere.</summary>
    internal void Begin(in HeldThing held, Ray sight)
    {
        LookFor(held);
        m_behind = null;
        if (!held.IsSolid)
            return;
        m_behind = FindThing(sight, out _);
        Vector3 middle = held.SceneObject.Transform.Position + held.FindBox().Center;
        if (m_behind == FindThing(new Ray(middle, -Vector3.UnitY), out _))
            m_behind = null;
    }

    /// <summary>The first one in sight, if no furniture is before it.</summary>
    private SceneObject? FindThing(Ray sight, out RayHit hit) =>
        m_thing.World.Physics.Raycast(sight, HandControls.k_farthest, out hit, Layers.k_solid, triggers: false, m_isOther)
            ? hit.SceneObject.GetAbove<Interactible>()?.SceneObject
            : null;

    /// <summary>Where the foot would be in another thing: on it, behind it, or on the ground before it.</summary>
    /// <param name="isOver">The mouse points past it: so one goes on seeing what is put behind it.</param>
    private Landing FindLandingAt(in HeldThing held, SceneObject other, in RayHit hit, Vector3 start, Ray foot, float skipped, bool isOver)
    {
        float way = FindWayTo(held, other, start, foot.Direction, skipped, hit.Distance);
        Vector3 place = foot.At(way);
        Bounds box = held.FindBox();
        bool isGround = Drop(place, held.Falls ? k_highest : k_low, out Vector3 ground) && CountCorners(ground, box.Extents) == 4;
        var before = new Landing(way, isGround, isGround ? ground + Vector3.UnitY * k_gap - place : Vector3.Zero, Before: way);
        if (other == m_behind && isGround && place.Y - ground.Y < k_low)
            return before;
        if (FindTop(held, other, hit, start, foot, skipped) is { } top)
            return top;
        return isOver && held.Falls && FindGround(held, box, start, foot, skipped, berth: null) is { IsGround: true } behind
            ? behind with { Before = way }
            : before;
    }

    /// <summary>Until it is let go it is held before the other one, or over it where that is nearly the same.</summary>
    private Landing? FindTop(in HeldThing held, SceneObject other, in RayHit hit, Vector3 start, Ray foot, float skipped)
    {
        if (FindPlaceOn(other, held, held.FindBox(), hit.Point) is not { } top || top.Y - hit.Point.Y > k_highestClimb)
            return null;
        Vector3 shift = top + Vector3.UnitY * k_gap - foot.At(hit.Distance);
        float before = FindWayTo(held, other, start, foot.Direction, skipped, hit.Distance);
        if (shift.Y < k_easilyOn && foot.Direction.Y < 0)
            before = MathF.Max(hit.Distance + shift.Y / foot.Direction.Y, before);
        return new Landing(hit.Distance, IsGround: true, shift, Before: before);
    }

    /// <summary>Until it nearly touches the other thing, or the ground before that.</summary>
    private float FindWayTo(in HeldThing held, SceneObject other, Vector3 start, Vector3 direction, float skipped, float longest)
    {
        m_seen = other;
        float way = (held.Cast(start, direction, longest, Layers.k_solid, m_isSeen) ?? longest) - k_berth;
        return way > skipped && held.Cast(start + direction * skipped, direction, way - skipped, Layers.k_solid, m_isRoom) is { } toGround
            ? skipped + toGround - k_gap
            : way;
    }

    /// <summary>
    /// On top of another thing, as near to a point of it as this one doesn't hang over, or in the middle or on its highest part
    /// where only those are free, as between two ears; null where it would fall.
    /// </summary>
    private Vector3? FindPlaceOn(SceneObject other, in HeldThing held, in Bounds box, Vector3 point)
    {
        if (other.ColliderWorldBounds(m_isSolid) is not { } below)
            return null;
        Vector3 room = Vector3.Max(below.Extents - box.Extents, Vector3.Zero), toFoot = box.Center with { Y = box.Min.Y };
        bool hasLegs = HasLegs(held, box);
        Vector3? best = null;
        foreach (Vector3 place in (ReadOnlySpan<Vector3>)[Vector3.Clamp(point, below.Center - room, below.Center + room), below.Center, FindHighestPart(other)])
        {
            if (!Drop(place with { Y = below.Max.Y + k_highest }, k_highest + below.Size.Y, out Vector3 ground) || !IsSteady(ref ground, box.Extents, hasLegs))
                continue;
            if (FindRise(held, ground + Vector3.UnitY * k_gap - toFoot, 0) == 0)
                return ground;
            best ??= ground;
        }
        return best;
    }

    private Vector3 FindHighestPart(SceneObject other)
    {
        m_lowerParts.Clear();
        other.AddUnturnedBounds(m_lowerParts, m_isSolid);
        Bounds highest = m_lowerParts[0];
        foreach (Bounds part in m_lowerParts)
            if (part.Max.Y > highest.Max.Y)
                highest = part;
        Transform place = other.Transform;
        return place.Position + place.Rotation.Rotate(highest.Center - place.Position);
    }

    /// <summary>What is larger than its ground stands on the middle of that, unless it has legs.</summary>
    private bool IsSteady(ref Vector3 foot, Vector3 size, bool hasLegs)
    {
        const float leastBelow = 0.33f, leastBelowLegs = 0.9f;
        foot += new Vector3(FindWayToMiddle(foot, Vector3.UnitX * (2 * size.X)), 0, 0);
        foot += new Vector3(0, 0, FindWayToMiddle(foot, Vector3.UnitZ * (2 * size.Z)));
        return CountCorners(foot, size * (hasLegs ? leastBelowLegs : leastBelow)) == 4;
    }

    /// <summary>There is nothing below its middle.</summary>
    private static bool HasLegs(in HeldThing held, in Bounds box)
    {
        const float leg = 0.03f;
        Matrix4x4 turn = Matrix4x4.CreateFromQuaternion(held.Rotation);
        for (int i = 0; i < held.Parts.Count; i++)
        {
            Bounds part = held.Parts[i].Transformed(turn);
            if (part.Min.Y < box.Min.Y + leg && part.Contains(box.Center with { Y = part.Center.Y }))
                return false;
        }
        return true;
    }

    /// <summary>Of the even ground around a place.</summary>
    private float FindWayToMiddle(Vector3 foot, Vector3 way)
    {
        return (Reach(way) - Reach(-way)) / 2;

        float Reach(Vector3 way)
        {
            const int steps = 7;
            float on = 0, off = 1;
            for (int i = 0; i < steps; i++)
            {
                float middle = (on + off) / 2;
                (on, off) = IsOnGround(foot + way * middle) ? (middle, off) : (on, middle);
            }
            return on * way.Length();
        }
    }
}
