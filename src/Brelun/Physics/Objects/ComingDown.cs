namespace Brelun.Physics;

/// <summary>Lets something without physics, as a word, a picture or a model, fall when the thing on which it stands goes away.</summary>
public sealed class ComingDown : Component, I_InteractibleExtension
{
    private const float k_timeBetweenLooks = 0.2f;

    /// <summary>How often it looks for what carries it after it was put down or made: in a scene that is opened that may come later.</summary>
    private const int k_mostLooks = 20;

    /// <summary>Metres between it and what it stands on, at most, and left between them; and by which others reach into its sides that don't carry it.</summary>
    private const float k_touch = 0.01f, k_gap = 0.001f, k_slack = 0.004f;

    /// <summary>Metres from a picture to the wall on which it hangs, at most: a ledge may keep it off.</summary>
    private const float k_toWall = 0.1f;

    /// <summary>Metres a second below which something carries it. What only passes below doesn't.</summary>
    private const float k_still = 0.02f;

    private readonly List<Bounds> m_parts = [];
    private readonly Predicate<Collider> m_isOther, m_isMovable, m_isCarrier, m_isLyingThere;

    /// <summary>Its own place when something carried it last.</summary>
    private Vector3? m_stoodAt;

    private int m_looksLeft;

    /// <summary>Metres a second; null while it doesn't fall.</summary>
    private float? m_speed;

    public ComingDown()
    {
        m_isOther = part => Aim.s_canPointAt(part) && !part.SceneObject.IsBelow(SceneObject);
        m_isMovable = part => m_isOther(part) && part.SceneObject.GetAbove<Interactible>() is not null;
        // It falls past what is just taken away.
        m_isLyingThere = part => m_isOther(part) && part.SceneObject.GetAbove<Interactible>() is not { IsInHand: true };
        m_isCarrier = part => m_isOther(part) && part.SceneObject.GetAbove<Interactible>() is { IsInHand: false } carrier
            && (carrier.Get<PhysicsComponent>()?.GetRigidBody() is not { } body || !body.IsInHand && body.Velocity.Length() < k_still);
    }

    protected override void OnStart()
    {
        Get<Interactible>()!.RegisterExtension(this);
        Begin();
    }

    void I_InteractibleExtension.OnInteractionBegin() => PhysicsComponent.HaveRide(SceneObject);
    void I_InteractibleExtension.OnInteractionEnd() => Begin();

    private void Begin()
    {
        m_looksLeft = k_mostLooks;
        if (!IsPending(Look))
            After(k_timeBetweenLooks, Look);
    }

    private void Look()
    {
        // Most hang in the air for ever.
        if (m_stoodAt is null && m_looksLeft-- <= 0)
            return;
        After(k_timeBetweenLooks, Look);
        if (m_speed is not null || Measure() is not { } thing)
            return;
        Vector3 place = Transform.Position;
        if (StandsOn(m_isCarrier) && !(thing.IsFlat && (IsWallAt(Transform.Forward) || IsWallAt(-Transform.Forward))))
            m_stoodAt = place;
        else if (m_stoodAt == place && !StandsOn(m_isMovable) && World.Physics.Gravity.Y < 0)
        {
            m_speed = 0;
            Fall();
        }

        bool StandsOn(Predicate<Collider> those) => thing.Cast(place, -Vector3.UnitY, k_touch, Layers.k_solid, those, -k_slack) is not null;
        // A picture that hangs there may touch what stands below it.
        bool IsWallAt(Vector3 side) => thing.Cast(place, side, k_toWall, Layers.k_room, m_isOther) is not null;
    }

    /// <summary>Falls for one frame, and on until something carries it.</summary>
    private void Fall()
    {
        float speed = (m_speed ?? 0) - World.Physics.Gravity.Y * World.Clock.Delta;
        float way = speed * World.Clock.Delta;
        (m_speed, m_stoodAt) = (null, null);
        if (Measure() is not { } thing || thing.Cast(Transform.Position, -Vector3.UnitY, HandControls.k_farthest, Layers.k_solid, m_isLyingThere) is not { } left
            || left <= k_gap)
            return;
        if (way < left - k_gap)
        {
            m_speed = speed;
            After(0, Fall);
        }
        thing.Interactible.LocalTranslateTo(Transform.WorldToParent(Transform.Position - Vector3.UnitY * MathF.Min(way, left - k_gap)));
    }

    /// <summary>The thing itself; null while others move it, or physics does.</summary>
    private HeldThing? Measure() =>
        Get<Interactible>() is { IsInHand: false } thing && Get<NetView>() is { IsMine: true } && Get<PhysicsComponent>() is null
        && HeldThing.Measure(thing, m_parts) is { IsSolid: true } measured ? measured : null;
}
