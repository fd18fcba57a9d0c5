using System.Runtime.CompilerServices;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// The solver throws apart what is deep in each other. For bodies that were put there it is told that they are hardly in each
/// other at all: so they part slowly, and keep what else moves them.
/// </summary>
internal static class Parting
{
    /// <summary>Seconds in which bodies that were put into each other come apart.</summary>
    private const float k_time = 0.25f;

    /// <summary>How deep bodies may seem in each other, two millimetres: the solver takes its time for these by itself.</summary>
    private const float k_little = 0.002f * Units.k_perMetre;

    /// <summary>How far the solver parts bodies in one of its runs, as a share of their depth, and the depth that it leaves them.</summary>
    private const float k_share = ContactData.Contact.BiasFactor, k_slack = ContactData.Contact.AllowedPenetration;

    /// <summary>Makes a body seem hardly in others, after the solver has found all contacts and before it uses them.</summary>
    /// <param name="time">Of this run.</param>
    internal static void Ease(RigidBody body, float time)
    {
        foreach (Arbiter arbiter in body.Solid!.Contacts)
        {
            if (arbiter.Body1.Tag is not RigidBody || arbiter.Body2.Tag is not RigidBody)
                continue;
            ref ContactData contact = ref arbiter.Handle.Data;
            if ((contact.UsageMask & ContactData.MaskContact0) != 0)
                Ease(arbiter, ref contact, ref contact.Contact0, time);
            if ((contact.UsageMask & ContactData.MaskContact1) != 0)
                Ease(arbiter, ref contact, ref contact.Contact1, time);
            if ((contact.UsageMask & ContactData.MaskContact2) != 0)
                Ease(arbiter, ref contact, ref contact.Contact2, time);
            if ((contact.UsageMask & ContactData.MaskContact3) != 0)
                Ease(arbiter, ref contact, ref contact.Contact3, time);
        }
    }

    private static unsafe void Ease(Arbiter arbiter, ref ContactData contact, ref ContactData.Contact point, float time)
    {
        JVector normal = point.Normal, first = arbiter.Body1.Position + point.RelativePosition1, second = arbiter.Body2.Position + point.RelativePosition2;
        float depth = JVector.Dot(first - second, normal), shown = MathF.Max(depth / k_time * time / k_share + k_slack, k_little);
        if (depth > shown)
            point.Initialize((ContactData*)Unsafe.AsPointer(ref contact), first, second + normal * (depth - shown), normal, newContact: false);
    }
}
