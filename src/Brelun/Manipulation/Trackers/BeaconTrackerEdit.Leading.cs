namespace Brelun.Manipulation;

/// <summary>Who has a mouse leads the object itself, and the hand only points at it.</summary>
public partial class BeaconTrackerEdit
{
    /// <summary>Seconds that the beam hums after a notch of the wheel.</summary>
    private const double k_hum = 0.2;

    private (Vector3 Point, bool MayFly)? m_lead;
    private double m_humsUntil;

    /// <summary>The object was dragged: however short the press was, it doesn't stay in the hand.</summary>
    internal bool EndsWithPress { private get; set; }

    /// <summary>Lets the beam hum for a moment, as mouse or keys push, turn or size what the hand has.</summary>
    internal void Hum() => m_humsUntil = World.Clock.Time + k_hum;

    /// <summary>What this hand has; null for two hands, which have it between them.</summary>
    internal VirtualHand? Held => !m_collaboratingWith.IsAlive() ? m_virtualHand : null;

    /// <summary>What the menu on the hand asks for, from -1 for nearer to 1 for farther: whoever leads the object chooses its distance.</summary>
    internal float WantedPush => m_inputMotionVector.Y;

    /// <summary>Leads the point by which the object is held to a place. To be called in each frame: else it hangs on the hand.</summary>
    /// <param name="mayFly">Let go now, it is thrown.</param>
    internal void LeadTo(Vector3 point, bool mayFly) => m_lead = (point, mayFly);

    /// <summary>Turns the object about the point where it is held.</summary>
    internal void TurnInHand(Quaternion turn) => m_virtualHand?.TurnObject(turn);

    /// <summary>Makes the object larger about the point where it is held, as far as its size may be changed.</summary>
    internal void GrowInHand(float factor)
    {
        if (m_virtualHand is { } hand && m_interactibleBeingEdited.OrNull() is { } interactible
            && m_beaconBeingEdited!.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_SCALE)
            && interactible.LocalScaleTo(interactible.m_currentScale * factor))
            hand.GrowObject(factor);
    }
}
