using Platform.Physics;

namespace Desktop.Input;

/// <summary>What a thing in the hand would stand on or run into.</summary>
internal sealed class Surroundings
{
    /// <summary>Left between the thing and what is below it.</summary>
    private const float k_gap = 0.001f;

    /// <summary>It may touch so much of what stands beside it.</summary>
    private const float k_slack = 0.004f;

    /// <summary>The highest thing that another one rises over.</summary>
    private const float k_highest = 0.4f;

    private readonly Predicate<Collider> m_isSolid;
    private readonly Predicate<Collider> m_isOther;
    private readonly Predicate<Collider> m_isRoom;
    private readonly Predicate<Collider> m_isOtherThing;
    private I_ControlHost m_host = null!;
    private SceneObject m_thing = null!;

    internal Surroundings() => (m_isSolid, m_isOther, m_isRoom, m_isOtherThing) = (IsSolid, IsOther, IsRoom, IsOtherThing);

    private int Mask => m_host.PointerMask & ~m_host.InterfaceMask;

    internal void LookFor(I_ControlHost host, in HeldThing held) => (m_host, m_thing) = (host, held.SceneObject);

    /// <summary>
    /// How far the thing goes along the line of sight until it stands on what is seen below it, or touches a wall.
    /// </summary>
    /// <param name="onlyRoom">Other things don't count.</param>
    /// <param name="shift">From there to where it stands well on another thing.</param>
    internal float? FindWay(in HeldThing held, Pose from, Vector3 direction, bool onlyRoom, out Vector3 shift)
    {
        const float longest = HandControls.k_farthest;
        PhysicsSpace physics = m_thing.World.Physics;
        Bounds box = held.FindBox(from.Rotation);
        var foot = new Ray(from.Position + box.Center with { Y = box.Min.Y }, direction);
        shift = Vector3.Zero;
        if (!onlyRoom && physics.Raycast(foot, longest, out RayHit hit, Mask, triggers: false, m_isOther)
            && m_host.FindThing(hit.SceneObject) is { } other && FindPlaceOn(other, hit.Point, box.Extents) is { } place)
        {
            shift = place - hit.Point;
            return hit.Distance;
        }
        float way = physics.Raycast(foot, longest, out hit, Mask, triggers: false, m_isRoom) ? hit.Distance : longest;
        way = held.Cast(from, direction, way, Mask, m_isRoom) ?? way;
        return way is > 0 and < longest ? way - k_gap : null;
    }

    /// <summary>On top of another thing, as near to a point of it as this one doesn't hang over; null where it would fall.</summary>
    private Vector3? FindPlaceOn(SceneObject other, Vector3 point, Vector3 size)
    {
        const float inner = 0.45f, unevenness = 0.01f;
        if (other.ColliderWorldBounds(m_isSolid) is not { } below)
            return null;
        Vector3 room = Vector3.Max(below.Extents - size, Vector3.Zero);
        Vector3 place = Vector3.Clamp(point, below.Center - room, below.Center + room);
        if (!Drop(place with { Y = below.Max.Y + k_highest }, k_highest + below.Size.Y, out place))
            return null;
        for (int i = 0; i < 4; i++)
        {
            var corner = new Vector3((i % 2 * 2 - 1) * size.X * inner, unevenness, (i / 2 * 2 - 1) * size.Z * inner);
            if (!Drop(place + corner, 2 * unevenness, out _))
                return null;
        }
        return place;
    }

    private bool Drop(Vector3 from, float height, out Vector3 ground)
    {
        bool hits = m_thing.World.Physics.Raycast(new Ray(from, -Vector3.UnitY), height, out RayHit hit, Mask, triggers: false, m_isOther);
        ground = hit.Point;
        return hits;
    }

    /// <summary>How much higher nothing is in its way.</summary>
    /// <param name="margin">Kept from other things; the room doesn't count then.</param>
    internal float FindRise(in HeldThing held, Pose place, float? margin = null)
    {
        // From just above where something hangs over the place, as below a table.
        foreach (float height in (ReadOnlySpan<float>)[k_highest, k_highest / 4])
        {
            Pose above = place with { Position = place.Position + Vector3.UnitY * height };
            if (held.Cast(above, -Vector3.UnitY, height, Mask, margin is null ? m_isOther : m_isOtherThing, margin - k_slack ?? -k_slack) is not { } way)
                return 0;
            if (way > 0)
                return height - way;
        }
        return 0;
    }

    private bool IsOtherThing(Collider collider) => IsOther(collider) && !IsRoom(collider);
    private bool IsSolid(Collider collider) => !collider.IsTrigger && (Mask >> collider.SceneObject.Layer & 1) != 0;
    private bool IsRoom(Collider collider) => m_host.CanPointAt(collider) && !m_host.CanTake(collider.SceneObject);
    private bool IsOther(Collider collider) => m_host.CanPointAt(collider) && !collider.SceneObject.IsBelow(m_thing);
}
