namespace Brelun.Manipulation;

/// <summary>
/// Follows the real hand and carries what it holds: the object's pose, and on it the point by which it was taken.
/// </summary>
internal sealed class VirtualHand(Pose hand, Pose grabbedObject, Vector3 contactPoint)
{
    private Pose m_hand = hand;

    /// <summary>Where the object is in the hand's frame.</summary>
    private Pose m_object = hand.ToLocal(grabbedObject);

    /// <summary>Where the hand touches the object, in the object's frame, in metres.</summary>
    private Vector3 m_contact = grabbedObject.Rotation.Inverse().Rotate(contactPoint - grabbedObject.Position);

    internal Vector3 Position => m_hand.Position;

    internal Pose Object => m_hand.ToWorld(m_object);
    internal Vector3 ContactPoint => Object.ToWorld(m_contact);

    /// <summary>The same point of the object where it really is.</summary>
    internal Vector3 ContactOn(Transform held) => new Pose(held.Position, held.Rotation).ToWorld(m_contact);

    internal void Follow(Pose hand, float fraction) =>
        m_hand = new Pose(m_hand.Position.LerpTo(hand.Position, fraction), m_hand.Rotation.LerpTo(hand.Rotation, fraction));

    /// <summary>Puts the virtual hand where the real one is at once, and the object where it is wanted.</summary>
    internal void Lead(Pose hand, Vector3 contactPoint)
    {
        Pose held = Object;
        m_hand = hand;
        m_object = hand.ToLocal(held);
        MoveObject(contactPoint - ContactPoint);
    }

    internal void MoveObject(Vector3 way) => m_object = m_object with { Position = m_object.Position + m_hand.Rotation.Inverse().Rotate(way) };

    /// <summary>Turns the object about the contact point.</summary>
    internal void TurnObject(Quaternion turn)
    {
        Vector3 contact = ContactPoint;
        m_object = m_object with { Rotation = (m_hand.Rotation.Inverse() * turn * Object.Rotation).Sane() };
        MoveObject(contact - ContactPoint);
    }

    /// <summary>Holds the object by another point from now on, given from its place, as if it were not turned.</summary>
    internal void HoldBy(Vector3 point) => m_contact = point;

    /// <summary>Scales the object about the contact point, which stays where it is, on the object and in the world.</summary>
    internal void GrowObject(float factor)
    {
        Vector3 contact = ContactPoint;
        m_contact *= factor;
        MoveObject(contact - ContactPoint);
    }
}
