using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>Where too many others are, it waits: it rests and touches nothing. What it was given to do, it does afterwards.</summary>
public sealed partial class RigidBody
{
    /// <summary>The solver knows its parts.</summary>
    internal bool IsSolid { get; private set; }

    /// <summary>It rests only until others make room for it, or rises out of them: then it goes on.</summary>
    public bool IsWaiting { get; private set; }

    /// <summary>It comes out of a crowd, in which looking ahead costs much and helps nobody.</summary>
    internal bool IsParting { get; set; }

    /// <summary>The crowd looks at it before the next run of the solver.</summary>
    internal bool IsQueued { get; set; }

    /// <summary>Somebody has it in the hand. Whatever it is put or grown into there stays where it is.</summary>
    [AnyThread] public bool IsInHand { get; set; }

    /// <summary>Lifts a waiting body out of others.</summary>
    internal void Rise(float way) => m_solid!.Position += new JVector(0, way * Units.k_perMetre, 0);

    /// <summary>Has the solver forget whom it touches, and find out anew.</summary>
    internal void DropContacts()
    {
        if (!IsSolid)
            return;
        ShowParts(false);
        ShowParts(true);
    }

    internal void Wait()
    {
        ShowParts(false);
        if (IsWaiting)
            return;
        (m_velocity, m_angularVelocity) = (Velocity, AngularVelocity);
        IsWaiting = true;
        (m_solid!.Velocity, m_solid.AngularVelocity) = (default, default);
    }

    /// <param name="isSolid">False while it is in others that it shall not push.</param>
    internal void Join(bool isSolid = true)
    {
        ShowParts(isSolid && !IsLed);
        if (!IsWaiting)
            return;
        IsWaiting = false;
        WakeUp();
        if (!m_isKinematic)
            (m_solid!.Velocity, m_solid.AngularVelocity) = (Limit(m_velocity.ToUnits()), Limit(m_angularVelocity.ToJitter()));
    }

    private void ShowParts(bool areSolid)
    {
        if (IsSolid == areSolid)
            return;
        IsSolid = areSolid;
        LookAnew();
        Space.News.AddEverywhere();
        foreach (Footing footing in m_carried)
        {
            if (!areSolid && footing.Parts is not [])
                Space.Contacts.Forget(footing.Collider);
            Show(footing, areSolid);
        }
    }

    private void Show(Footing footing, bool isSolid)
    {
        foreach (SolidPart part in footing.Parts)
            if (isSolid)
                m_solid!.AddShape(part, MassInertiaUpdateMode.Preserve);
            else
                m_solid!.RemoveShape(part, MassInertiaUpdateMode.Preserve);
    }
}
