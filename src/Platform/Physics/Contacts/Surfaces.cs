using Jitter2.Dynamics;
using Jitter2.LinearMath;
using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>
/// Friction and bounce of touching colliders. The solver knows one friction for each contact and loses all bounce of
/// fast bodies, so both are worked out here.
/// </summary>
internal sealed class Surfaces(PhysicsSpace space)
{
    /// <summary>Metres a second: faster surfaces slide on each other.</summary>
    internal const float k_slideSpeed = 0.05f;

    private readonly List<Impact> m_impacts = [];

    /// <summary>A new contact: its friction, and its bounce if it comes fast enough.</summary>
    internal void Meet(Arbiter arbiter, PhysicMaterial a, PhysicMaterial b)
    {
        ref ContactData contact = ref arbiter.Handle.Data;
        Middle(ref contact, out JVector from1, out JVector from2, out JVector normal);
        JVector closing = VelocityBefore(arbiter.Body1, from1) - VelocityBefore(arbiter.Body2, from2);
        float speed = JVector.Dot(closing, normal);
        contact.Friction = PhysicMaterial.Friction(a, b, Slides(closing, normal, speed));
        float bounce = PhysicMaterial.Bounce(a, b);
        if (bounce > 0 && speed > space.BounceThreshold * Units.k_perMetre)
            m_impacts.Add(new Impact((contact.Key.Key1, contact.Key.Key2), arbiter.Body1, arbiter.Body2, from1, from2, normal, speed * MathF.Min(bounce, 1)));
    }

    /// <summary>Works out the friction of a standing contact, which changes when it begins to slide or a material was changed.</summary>
    internal static void Rub(Arbiter arbiter, PhysicMaterial a, PhysicMaterial b)
    {
        ref ContactData contact = ref arbiter.Handle.Data;
        Middle(ref contact, out JVector from1, out JVector from2, out JVector normal);
        JVector closing = VelocityAt(arbiter.Body1, from1) - VelocityAt(arbiter.Body2, from2);
        contact.Friction = PhysicMaterial.Friction(a, b, Slides(closing, normal, JVector.Dot(closing, normal)));
    }

    /// <summary>Throws back what has met, as far as it bounces, after the solver has stopped it.</summary>
    internal void Rebound()
    {
        // The solver's threads meet them in any order, and each changes the next.
        m_impacts.Sort(static (a, b) => a.Shapes.CompareTo(b.Shapes));
        foreach (Impact impact in m_impacts)
            impact.Rebound();
        m_impacts.Clear();
    }

    private static bool Slides(JVector closing, JVector normal, float speed) =>
        (closing - normal * speed).LengthSquared() > k_slideSpeed * k_slideSpeed * Units.k_perMetre * Units.k_perMetre;

    private static JVector VelocityBefore(Solid solid, JVector from) =>
        solid.Tag is RigidBody body ? body.VelocityBefore + JVector.Cross(body.SpinBefore, from) : default;

    private static JVector VelocityAt(Solid solid, JVector from) => solid.Velocity + JVector.Cross(solid.AngularVelocity, from);

    /// <summary>The middle of up to four contact points, as seen from both bodies.</summary>
    private static void Middle(ref ContactData contact, out JVector from1, out JVector from2, out JVector normal)
    {
        from1 = from2 = normal = default;
        int count = 0;
        if ((contact.UsageMask & ContactData.MaskContact0) != 0)
            Add(contact.Contact0, ref from1, ref from2, ref normal, ref count);
        if ((contact.UsageMask & ContactData.MaskContact1) != 0)
            Add(contact.Contact1, ref from1, ref from2, ref normal, ref count);
        if ((contact.UsageMask & ContactData.MaskContact2) != 0)
            Add(contact.Contact2, ref from1, ref from2, ref normal, ref count);
        if ((contact.UsageMask & ContactData.MaskContact3) != 0)
            Add(contact.Contact3, ref from1, ref from2, ref normal, ref count);
        if (count == 0)
            return;
        (from1, from2) = (from1 * (1f / count), from2 * (1f / count));

        static void Add(in ContactData.Contact point, ref JVector from1, ref JVector from2, ref JVector normal, ref int count)
        {
            from1 += point.RelativePosition1;
            from2 += point.RelativePosition2;
            normal = point.Normal;
            count++;
        }
    }

    /// <summary>Two bodies that met, and the speed at which they should part. The normal points to the second.</summary>
    private readonly record struct Impact((ulong, ulong) Shapes, Solid Body1, Solid Body2, JVector From1, JVector From2, JVector Normal, float Speed)
    {
        internal void Rebound()
        {
            if (!Body1.IsValid || !Body2.IsValid)
                return;
            float missing = Speed - JVector.Dot(VelocityAt(Body2, From2) - VelocityAt(Body1, From1), Normal);
            if (missing <= 0)
                return;
            ref RigidBodyData data1 = ref Body1.Data;
            ref RigidBodyData data2 = ref Body2.Data;
            JVector turn1 = JVector.Transform(JVector.Cross(From1, Normal), data1.InverseInertiaWorld);
            JVector turn2 = JVector.Transform(JVector.Cross(From2, Normal), data2.InverseInertiaWorld);
            JVector give1 = JVector.Multiply(data1.InverseMassVector, Normal), give2 = JVector.Multiply(data2.InverseMassVector, Normal);
            float give = JVector.Dot(give1 + give2 + JVector.Cross(turn1, From1) + JVector.Cross(turn2, From2), Normal);
            if (give <= 0)
                return;
            float impulse = missing / give;
            data1.Velocity -= give1 * impulse;
            data1.AngularVelocity -= turn1 * impulse;
            data2.Velocity += give2 * impulse;
            data2.AngularVelocity += turn2 * impulse;
        }
    }
}
