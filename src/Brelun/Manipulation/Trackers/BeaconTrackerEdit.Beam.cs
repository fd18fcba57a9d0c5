namespace Brelun.Manipulation;

/// <summary>What menus and touchpads do to a held object: push and pull, turn, scale. All of it about the contact point.</summary>
public partial class BeaconTrackerEdit
{
    /// <summary>Metres before the nearest place over which a pulled object slows down.</summary>
    private const float k_slowDown = 0.035f;

    /// <summary>Distance from the hand within which the floor does not matter.</summary>
    private const float k_nearHand = 0.1f;

    private Vector3 m_inputMotionVector;
    private float m_inputScaleValue;

    /// <summary>How strongly the beam pulls the object; negative away from the hand.</summary>
    private float m_currentTractorBeamMagnitude;

    /// <param name="input">Each from -1 to 1: x turns sideways, y pushes away, z turns up and down.</param>
    public void SetInputMotionVector(Vector3 input) => m_inputMotionVector = input;

    /// <param name="input">Growth in a second.</param>
    public void SetInputScaleValue(float input) => m_inputScaleValue = input;

    private void GrabTractorBeamMotion(VirtualHand hand, float verticalAxisMag)
    {
        float unit = 1 / GameManager.s_worldScale, delta = World.Clock.Delta;
        m_currentTractorBeamMagnitude = Scalar.Lerp(m_currentTractorBeamMagnitude, -verticalAxisMag, unit * delta * 5);
        float nearest = m_myBodyPartCursor.GetMinTractorBeamGrabDistance();
        Vector3 contact = hand.ContactPoint, toHand = m_myBodyPartCursor.GetCursorOrigin() - contact;
        float left = toHand.Length() - nearest;
        if (m_currentTractorBeamMagnitude < 0)
        {
            Push(-m_myBodyPartCursor.GetCursorDirection());
        }
        else if (left > 0)
        {
            m_currentTractorBeamMagnitude *= MathF.Min(left / (unit * k_slowDown), 1);
            Push(toHand.NormalisedOrZero());
        }
        KeepAboveFloor(hand, contact, nearest);

        void Push(Vector3 direction) =>
            hand.MoveObject(direction * (m_currentTractorBeamMagnitude * delta * GameManager.Instance.GetTractorBeamSpeed() * unit));
    }

    /// <param name="contact">Where the object was held before it moved.</param>
    private void KeepAboveFloor(VirtualHand hand, Vector3 contact, float nearest)
    {
        Vector3 way = contact - hand.Position;
        float length = way.Length();
        if (length <= k_nearHand)
            return;
        Vector3 direction = way / length;
        if (World.Physics.Raycast(new Ray(hand.Position, direction), length, out RayHit floor, 1 << Layers.Floor))
            hand.MoveObject(hand.Position + direction * MathF.Max(floor.Distance, nearest) - contact);
    }

    private void GrabTractorBeamRotation(VirtualHand hand, Vector3 motion)
    {
        if (motion == Vector3.Zero)
            return;
        motion *= World.Clock.Delta * GameManager.m_interactibleRotationSpeed;
        Vector3 up = m_myBodyPartCursor.GetCursorUp(), forward = m_myBodyPartCursor.GetCursorDirection();
        hand.TurnObject(Rotation.AngleAxis(motion.Z, forward) * Rotation.AngleAxis(motion.X, Vector3.Cross(up, forward)) * Rotation.AngleAxis(motion.Y, up));
    }

    /// <summary>Scales the object and answers the new scale. On its way down it settles on round numbers.</summary>
    private float GrabTractorBeamScale(VirtualHand hand, float scale)
    {
        float delta = World.Clock.Delta, grown = scale * (delta * m_inputScaleValue + 1);
        if (m_inputScaleValue < 0)
            grown = Scalar.Lerp(grown, GameUtils.RoundWithStep(grown, StepOfScale(scale)), delta * 10);
        hand.GrowObject(grown / scale);
        return grown;
    }

    /// <summary>Step in which a scale is chosen: 0.01 at scale 1, and ten times as much for each further digit.</summary>
    internal static float StepOfScale(float scale) => MathF.Pow(10, -MathF.Truncate(MathF.Log10(100 / scale)));
}
