namespace Brelun.Xr;

/// <summary>Sits on a held object and tells the holding body part of its knocks.</summary>
public sealed class BodyPartLocalCollisionDetector : Component, I_ContactListener
{
    private BodyPart m_owningBodyPart = null!;

    public void InitializeWith(BodyPart owningBodyPart) => m_owningBodyPart = owningBodyPart;

    public void OnContactBegin(in Contact contact)
    {
        bool isConstrained = contact.OtherBody is { Constraints: not BodyConstraints.None };
        m_owningBodyPart.LocalCollisionDetected(this, contact.RelativeVelocity.Length(), isConstrained);
    }
}
