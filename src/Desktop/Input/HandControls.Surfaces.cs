using Platform.Physics;

namespace Desktop.Input;

/// <summary>
/// A thing that is dragged goes along what is seen below it: over the table, up on another thing, down to the floor. So
/// it lies where it is let go. The wheel lifts it towards the eyes.
/// </summary>
internal sealed partial class HandControls
{
    /// <summary>Parts of the way in a second, and metres a second: away is a throw, back only has to be quick.</summary>
    private const float k_approach = 18, k_fastestAway = 4;
    private const float k_retreat = 30, k_fastestBack = 8;

    /// <summary>The same up over other things and down behind them.</summary>
    private const float k_rising = 50, k_fastestUp = 6;
    private const float k_sinking = 12, k_fastestDown = 1.5f;

    /// <summary>Seconds by which the thing sees where it is dragged, so that it sweeps nothing away.</summary>
    private const float k_foresight = 0.1f;

    /// <summary>Metres a second above which it only passes over other things: to be put on one, it has to slow down there.</summary>
    private const float k_passingSpeed = 0.3f;
    private const float k_clearance = 0.02f;

    /// <summary>The highest thing that it rises over.</summary>
    private const float k_highest = 0.4f;

    /// <summary>Metres between the thing and what is below it.</summary>
    private const float k_gap = 0.001f;

    /// <summary>Farther than this above every surface, a thing that can't fall was put there on purpose.</summary>
    private const float k_floating = 0.05f;

    private readonly Predicate<Collider> m_isOther;
    private readonly Predicate<Collider> m_isRoom;
    private readonly Predicate<Collider> m_isOtherThing;
    private I_ControlHost? m_host;
    private SceneObject? m_thing;

    /// <summary>The line of sight when the thing was taken; null once it has been dragged.</summary>
    private Ray? m_restingSight;

    /// <summary>As far from the eyes as the wheel lets it go.</summary>
    private float m_reach;

    /// <summary>Metres above its place on the line of sight.</summary>
    private float m_rise;

    private Vector3 m_lastPlace;
    private Vector3 m_drag;

    private void FollowSurfaces(in HandInput input)
    {
        if (input.Spread != Vector3.Zero || input.Host.FindHeldThing(Hand.IsLeft) is not { } held)
        {
            m_depth = Pushed(m_depth, input.Push);
            m_thing = null;
            return;
        }
        Ray sight = input.Aim.Ray;
        bool isNew = m_thing != held.SceneObject;
        (m_host, m_thing) = (input.Host, held.SceneObject);
        bool isFast = !isNew && m_drag.Length() > k_passingSpeed;
        float? surface = FindSurface(input, held, isFast ? m_isRoom : m_isOther);
        if (isNew)
        {
            m_restingSight = sight;
            m_reach = !held.Falls && surface > m_depth + k_floating ? m_depth : k_farthest;
            m_drag = default;
            m_lastPlace = PlaceOf(held, input).Position;
        }
        if (input.Push != 0)
        {
            m_restingSight = null;
            m_reach = Pushed(m_depth, input.Push);
            if (m_reach >= surface)
                m_reach = k_farthest;
        }
        if (m_restingSight is { } before && !IsDragged(before, sight))
            return;
        m_restingSight = null;
        m_depth = Ease(m_depth, MathF.Min(surface ?? m_depth, m_reach), (k_approach, k_fastestAway), (k_retreat, k_fastestBack), input.Delta);

        Pose place = PlaceOf(held, input);
        m_drag = Vector3.Lerp(m_drag, (place.Position - m_lastPlace) / input.Delta, 0.5f);
        m_lastPlace = place.Position;
        float rise = MathF.Max(FindRise(held, place), FindRise(held, place with { Position = place.Position + m_drag * k_foresight }));
        if (rise > 0 && isFast)
            rise += k_clearance;
        m_rise = Ease(m_rise, rise, (k_rising, k_fastestUp), (k_sinking, k_fastestDown), input.Delta);
    }

    private static float Ease(float from, float to, (float Rate, float Fastest) up, (float Rate, float Fastest) down, float delta)
    {
        float way = to - from;
        (float rate, float fastest) = way > 0 ? up : down;
        return from + Math.Clamp(way * (1 - MathF.Exp(-rate * delta)), -fastest * delta, fastest * delta);
    }

    /// <summary>Without its rise.</summary>
    private Pose PlaceOf(in HeldThing held, in HandInput input) => HandAt(input, m_depth).ToWorld(held.Grip);

    /// <summary>How far from the eyes the thing stands on what is seen below it, or before the wall that it touches.</summary>
    private float? FindSurface(in HandInput input, in HeldThing held, Predicate<Collider> filter)
    {
        int mask = input.Host.PointerMask & ~input.Host.InterfaceMask;
        Vector3 direction = input.Aim.Ray.Direction;
        Pose nearest = HandAt(input, k_nearest).ToWorld(held.Grip);
        var sight = new Ray(nearest.Position + held.FindFoot(nearest.Rotation), direction);
        float way = input.World.Physics.Raycast(sight, k_farthest, out RayHit ground, mask, triggers: false, filter) ? ground.Distance : k_farthest;
        if (held.Cast(nearest, direction, way, mask, m_isRoom) is { } free)
            way = free;
        return way is > 0 and < k_farthest ? k_nearest + (way - k_gap) * Vector3.Dot(direction, input.Head.Forward) : null;
    }

    /// <summary>How much higher nothing else is in its way.</summary>
    private float FindRise(in HeldThing held, Pose place)
    {
        int mask = m_host!.PointerMask & ~m_host.InterfaceMask;
        Pose above = place with { Position = place.Position + Vector3.UnitY * k_highest };
        return held.Cast(above, -Vector3.UnitY, k_highest, mask, m_isOtherThing) is { } way ? k_highest - way : 0;
    }

    private bool IsRoom(Collider collider) => m_host!.CanPointAt(collider) && !m_host.CanTake(collider.SceneObject);
    private bool IsOther(Collider collider) => m_host!.CanPointAt(collider) && !collider.SceneObject.IsBelow(m_thing!);
    private bool IsOtherThing(Collider collider) => IsOther(collider) && m_host!.CanTake(collider.SceneObject);

    private static bool IsDragged(Ray before, Ray now) =>
        Vector3.Dot(before.Direction, now.Direction) < 0.99998f || Vector3.Distance(before.Origin, now.Origin) > 0.01f;

    /// <summary>The same turn of the wheel goes a long way far off and a short one near by.</summary>
    private static float Pushed(float depth, float push) => Math.Clamp(depth * (1 + push * k_pushStep), k_nearest, k_farthest);

    private Pose HandAt(in HandInput input, float depth) => new Pose(input.Aim.AtDepth(input.Head, depth), Heading(input.Head)).ToWorld(m_held);

    /// <summary>Things stay upright when the head nods.</summary>
    private static Quaternion Heading(Pose head) => Rotation.FromEuler(0, head.Rotation.ToEuler().Y, 0);
}
