namespace Brelun.Placing;

/// <summary>While a stick still leads the thing, it passes above others, and a ring shows where it will stand.</summary>
internal sealed partial class PuttingDown
{
    /// <summary>Metres a second at which it rises over others, and comes down again behind them.</summary>
    private const float k_rising = 1.5f;

    /// <summary>Seconds of its way by which it rises before it would touch them.</summary>
    private const float k_foresight = 0.15f;

    private readonly LandingSpot m_spot = new();
    private Pose m_eyes;
    private Vector3 m_passedAt;
    private float m_rise;

    /// <summary>It is above others that are in its way.</summary>
    internal bool IsPassing => m_rise > 0;

    /// <summary>Where the thing is held that a stick has led to a place: so high above others that it touches none, and that they hide no more than half of it.</summary>
    /// <param name="velocity">By which the stick leads it on; zero while that rests.</param>
    internal Vector3 PassOthers(Interactible interactible, Vector3 place, Vector3 velocity)
    {
        HeldThing thing = HeldThing.Measure(interactible, interactible.Transform.Rotation, Vector3.Zero, m_parts);
        if (!thing.IsSolid)
            return place;
        float rise = MathF.Max(FindRise(thing, place), velocity == Vector3.Zero ? 0 : FindRise(thing, place + velocity * k_foresight));
        m_rise = Scalar.MoveTowards(m_rise, rise, k_rising * interactible.World.Clock.Delta);
        Vector3 held = place + Vector3.UnitY * m_rise;
        if (m_rest is null || held != m_passedAt || GameUtils.EyePose != m_eyes)
            m_rest = FindRest(interactible, held);
        (m_passedAt, m_eyes) = (held, GameUtils.EyePose);
        if (m_rest is { } rest)
            m_spot.Show(interactible.World, held + thing.ToFoot, rest + thing.ToFoot, MathF.Min(thing.FindBox().Extents.X, thing.FindBox().Extents.Z));
        else
            m_spot.Hide();
        return held;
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
                && thing.CountHidden(there, Layers.k_solid, isOtherThing, HeldThing.k_body) <= k_half;
        }
    }
}
