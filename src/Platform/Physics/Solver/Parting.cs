using System.Runtime.CompilerServices;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// The solver throws apart what is deep in each other. For bodies that were put there it is told that they are hardly in each
/// other at all: so they part slowly, and keep what else moves them. Who came goes, and the others hardly move.
/// </summary>
internal sealed class Parting
{
    /// <summary>Seconds in which bodies that were put into each other come apart.</summary>
    private const float k_timeToPart = 0.25f;

    /// <summary>How deep bodies may seem in each other, two millimetres: the solver takes its time for these by itself.</summary>
    private const float k_little = 0.002f * Units.k_perMetre;

    /// <summary>How far the solver parts bodies in one of its runs, as a share of their depth, and the depth that it leaves them.</summary>
    private const float k_share = ContactData.Contact.BiasFactor, k_slack = ContactData.Contact.AllowedPenetration;

    /// <summary>
    /// Metres a second below which bodies move only because they part, and how much of that each run takes from them: the solver
    /// gives them anew what they need, and once they are apart nothing rolls on.
    /// </summary>
    private const float k_slow = 0.5f * Units.k_perMetre, k_calming = 0.5f;

    /// <summary>Part of a push that a body takes from one which was put into it.</summary>
    private const float k_firmness = 0.02f;

    /// <summary>What is faster, in metres a second, was thrown, and pushes and is pushed as ever.</summary>
    private const float k_still = 0.1f * Units.k_perMetre;

    private readonly List<(RigidBody Body, JVector Give, JSymmetricMatrix TurningGive)> m_firm = [];

    internal void Forget(RigidBody body) => m_firm.RemoveAll(firm => firm.Body == body);

    /// <summary>Lets the others take pushes as ever again.</summary>
    internal void Release()
    {
        foreach ((RigidBody body, JVector give, JSymmetricMatrix turningGive) in m_firm)
            (body.Solid!.Data.InverseMassVector, body.Solid.Data.InverseInertiaWorld) = (give, turningGive);
        m_firm.Clear();
    }

    /// <summary>Makes a body seem hardly in others, after the solver has found all contacts and before it uses them.</summary>
    /// <param name="time">Of this run.</param>
    internal void Ease(RigidBody body, float time)
    {
        foreach (Arbiter arbiter in body.Solid!.Contacts)
        {
            if (arbiter.Body1.Tag is not RigidBody || arbiter.Body2.Tag is not RigidBody)
                continue;
            ref ContactData contact = ref arbiter.Handle.Data;
            bool isDeep = false;
            if ((contact.UsageMask & ContactData.MaskContact0) != 0)
                isDeep |= Ease(arbiter, ref contact, ref contact.Contact0, time);
            if ((contact.UsageMask & ContactData.MaskContact1) != 0)
                isDeep |= Ease(arbiter, ref contact, ref contact.Contact1, time);
            if ((contact.UsageMask & ContactData.MaskContact2) != 0)
                isDeep |= Ease(arbiter, ref contact, ref contact.Contact2, time);
            if ((contact.UsageMask & ContactData.MaskContact3) != 0)
                isDeep |= Ease(arbiter, ref contact, ref contact.Contact3, time);
            if (!body.IsKinematic && (arbiter.Body1 == body.Solid ? arbiter.Body2 : arbiter.Body1).Tag is RigidBody { IsParting: false, IsKinematic: false } other)
                StandFirm(other);
            if (isDeep)
                Calm(ref arbiter.Body1.Data, ref arbiter.Body2.Data);
        }
    }

    private void StandFirm(RigidBody body)
    {
        foreach ((RigidBody firm, _, _) in m_firm)
            if (firm == body)
                return;
        ref RigidBodyData data = ref body.Solid!.Data;
        if (data.Velocity.Length() > k_still)
            return;
        m_firm.Add((body, data.InverseMassVector, data.InverseInertiaWorld));
        (data.InverseMassVector, data.InverseInertiaWorld) = (data.InverseMassVector * k_firmness, data.InverseInertiaWorld * k_firmness);
    }

    /// <returns>Whether they are deep in each other there.</returns>
    private static unsafe bool Ease(Arbiter arbiter, ref ContactData contact, ref ContactData.Contact point, float time)
    {
        JVector normal = point.Normal, first = arbiter.Body1.Position + point.RelativePosition1, second = arbiter.Body2.Position + point.RelativePosition2;
        float depth = JVector.Dot(first - second, normal), shown = MathF.Max(depth / k_timeToPart * time / k_share + k_slack, k_little);
        if (depth > shown)
            point.Initialize((ContactData*)Unsafe.AsPointer(ref contact), first, second + normal * (depth - shown), normal, newContact: false);
        return depth > k_little;
    }

    private static void Calm(ref RigidBodyData a, ref RigidBodyData b)
    {
        JVector between = a.Velocity - b.Velocity, giveA = a.InverseMassVector, giveB = b.InverseMassVector;
        float mostA = LargestOf(giveA), mostB = LargestOf(giveB), most = mostA + mostB;
        if (most <= 0 || between.Length() > k_slow)
            return;
        between *= k_calming / most;
        a.Velocity -= JVector.Multiply(giveA, between);
        b.Velocity += JVector.Multiply(giveB, between);
        a.AngularVelocity *= 1 - k_calming * mostA / most;
        b.AngularVelocity *= 1 - k_calming * mostB / most;

        static float LargestOf(JVector give) => MathF.Max(give.X, MathF.Max(give.Y, give.Z));
    }
}
