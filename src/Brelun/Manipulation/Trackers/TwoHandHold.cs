namespace Brelun.Manipulation;

/// <summary>
/// Where two hands together put an object. It goes along with the middle of the hands, turns with the line between them,
/// and rolls about that line as far as both wrists do.
/// </summary>
internal sealed class TwoHandHold
{
    private readonly Quaternion m_fromStartBar;
    private readonly Quaternion m_startRotation;
    private readonly Quaternion m_primaryStart;
    private readonly Quaternion m_secondaryStart;

    /// <summary>How far before the hands the object is, seen from above.</summary>
    private readonly float m_reach;

    private Vector3 m_handsMiddle;
    private Vector3 m_viewDirection;

    internal TwoHandHold(Pose primary, Pose secondary, Vector3 primaryContact, Vector3 secondaryContact, Quaternion rotation, Vector3 eye)
    {
        m_handsMiddle = (primary.Position + secondary.Position) / 2;
        Middle = (primaryContact + secondaryContact) / 2;
        m_reach = Flat(Middle - m_handsMiddle).Length();
        m_viewDirection = Flat(Middle - eye).NormalisedOrZero();
        Quaternion bar = Bar(primary.Position - secondary.Position, Middle);
        (m_fromStartBar, m_startRotation) = (bar.Inverse(), rotation);
        m_primaryStart = (bar.Inverse() * primary.Rotation).Inverse();
        m_secondaryStart = (bar.Inverse() * secondary.Rotation).Inverse();
    }

    /// <summary>Point between the two places where the object is held.</summary>
    internal Vector3 Middle { get; private set; }

    internal Pose Move(Pose primary, Pose secondary, Vector3 primaryContact, Vector3 secondaryContact, Vector3 eye)
    {
        Vector3 handsMiddle = (primary.Position + secondary.Position) / 2, viewDirection = Flat(Middle - eye).NormalisedOrZero();
        Middle += handsMiddle - m_handsMiddle + (viewDirection - m_viewDirection) * m_reach;
        (m_handsMiddle, m_viewDirection) = (handsMiddle, viewDirection);

        Quaternion bar = Bar(primary.Position - secondary.Position, (primaryContact + secondaryContact) / 2);
        Quaternion primaryTurn = bar.Inverse() * primary.Rotation * m_primaryStart;
        Quaternion secondaryTurn = bar.Inverse() * secondary.Rotation * m_secondaryStart;
        float roll = primaryTurn.SlerpTo(secondaryTurn, 0.5f).ToEuler().Z;
        return new Pose(Middle, bar * Rotation.FromEuler(0, 0, roll) * m_fromStartBar * m_startRotation);
    }

    /// <summary>Turn of the line between the hands, its top up as seen from them towards the object.</summary>
    private Quaternion Bar(Vector3 line, Vector3 contact) =>
        Rotation.LookRotation(line, Vector3.Cross(Flat(contact - m_handsMiddle), line));

    private static Vector3 Flat(Vector3 v) => v with { Y = 0 };
}
