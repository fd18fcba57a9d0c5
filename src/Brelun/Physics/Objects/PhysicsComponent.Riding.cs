using Brelun.Controls;

namespace Brelun.Physics;

/// <summary>
/// On a thing that somebody takes it rides along, or falls straight down as soon as it slips: swept off, it would roll away. So it falls where it is let
/// go at rest: an airplane would glide off.
/// </summary>
public sealed partial class PhysicsComponent
{
    /// <summary>Metres that it slips until it falls, and that count for nothing in a frame.</summary>
    private const float k_slip = 0.02f, k_still = 0.0005f;

    /// <summary>Metres a second below which it lies, seconds until it is faster, and those after which it does as it likes: what floats never lies.</summary>
    private const float k_lying = 0.02f, k_shortestFall = 0.1f, k_longestFall = 1.5f;

    /// <summary>The thing on which it stands, in somebody's hand.</summary>
    private Interactible? m_carrier;

    /// <summary>Its place there.</summary>
    private Vector3 m_seat;

    /// <summary>When it began to fall straight down; null while it doesn't.</summary>
    private double? m_fallsSince;

    private Vector3 PlaceOnCarrier => m_carrier!.Transform.Rotation.Inverse().Rotate(Transform.Position - m_carrier.Transform.Position);

    /// <summary>Tells all that stands on a thing that this is in somebody's hand now.</summary>
    internal static void HaveRide(SceneObject thing)
    {
        const float highest = 0.5f;
        if (thing.ColliderWorldBounds(Collider.s_isSolid) is not { } box || thing.Get<Interactible>() is not { } carrier)
            return;
        var found = new Collider?[32];
        Bounds above = Bounds.FromMinMax(box.Center - box.Extents with { Y = 0 }, box.Max + Vector3.UnitY * highest);
        int count = thing.World.Physics.OverlapBox(above.Center, above.Extents, Quaternion.Identity, found, 1 << Layers.DynamicObj, triggers: false);
        foreach (PhysicsComponent rider in found.Take(count).Select(static part => part!.SceneObject.GetAbove<PhysicsComponent>()).OfType<PhysicsComponent>().Distinct())
            if (!rider.SceneObject.IsBelow(thing) && rider.SceneObject.ColliderWorldBounds(Collider.s_isSolid)?.Min.Y > box.Center.Y)
                rider.RideOn(carrier);
    }

    private void RideOn(Interactible carrier)
    {
        if (m_carrier.IsAlive() || m_myNetview.OrNull() is { IsMine: false } || IsPartOfGroup || GetRigidBody().Velocity.Length() > k_lying)
            return;
        m_carrier = carrier;
        m_seat = PlaceOnCarrier;
        GoOn();
    }

    private void Ride()
    {
        RigidBody body = GetRigidBody();
        bool isTaken = m_isBeingInteractedWith || Get<InputSocket>()?.IsConnected() == true, isCarried = m_carrier.OrNull() is { IsInHand: true };
        Vector3 seat = isCarried ? PlaceOnCarrier : m_seat;
        if (m_fallsSince is { } start)
        {
            double passed = World.Clock.Time - start;
            bool lies = passed > k_shortestFall && body.Velocity.Length() < k_lying && Vector3.Distance(seat, m_seat) < k_still;
            m_seat = seat;
            // It may be put to sleep in the air, and falls later.
            if (m_tempSleeping)
                m_fallsSince = World.Clock.Time;
            else if (isTaken || lies || !isCarried && passed > k_longestFall)
                EndFall(body);
            else
                // Kept from going aside by its constraints, it would shoot up from what it touches there.
                body.Velocity = Vector3.UnitY * MathF.Min(body.Velocity.Y, 0);
        }
        else if (!isTaken && Vector3.Distance(seat, m_seat) > k_slip)
            FallStraight();
        if (m_fallsSince is not null || isCarried && !isTaken)
            GoOn();
        else
            m_carrier = null;
    }

    private void FallStraight()
    {
        m_fallsSince = World.Clock.Time;
        RigidBody body = GetRigidBody();
        body.Halt();
        body.Constraints = m_bodyConstraints | BodyConstraints.Rotation;
        GoOn();
    }

    private void EndFall(RigidBody body)
    {
        m_fallsSince = null;
        if (!m_isBeingInteractedWith)
            body.Constraints = m_bodyConstraints;
    }

    private void GoOn()
    {
        if (!IsPending(Ride))
            After(0, Ride);
    }
}
