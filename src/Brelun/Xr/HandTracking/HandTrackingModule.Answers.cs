/*
 * Routes each question by body part to the left or right HandInternals, or to one of its gesture
 * states. GetHandCursor does more than read: it adds a sample to the stabilizers and places the
 * hand's widgets, so it belongs once in a frame for each hand, before GetCursorForHandDrawing,
 * which reads what it left. The gesture answers only read states that OnFrame moves on, so they
 * can be asked repeatedly within a frame.
 */
namespace Brelun.Xr;

/// <summary>What a provider asks about its hands. Other slots are no hands: they answer false, zero and identity.</summary>
public partial class HandTrackingModule
{
    private HandInternals? HandOf(BPNode bodyPart) => bodyPart switch
    {
        BPNode.LeftHand => m_leftHandInternals,
        BPNode.RightHand => m_rightHandInternals,
        _ => null,
    };

    /// <summary>
    /// Anything but LeftHand is taken for the right hand, so callers check with HandOf first.
    /// </summary>
    private bool IsLedByMouse(BPNode hand) => World.Xr.Rig.Hand(hand == BPNode.LeftHand).IsLedByMouse;

    public bool GetHandCursor(BPNode aBodypart, out Vector3 cursorOrigin, out Quaternion cursorRotation, out bool isInPointingPose)
    {
        if (HandOf(aBodypart) is { } hand)
        {
            bool isVisible = hand.UpdateHandCursor(out cursorOrigin, out cursorRotation, out isInPointingPose);
            // A hand led by the mouse counts as pointing whatever its angle, unless it grabs; a
            // true answer from the hand itself stays.
            isInPointingPose |= IsLedByMouse(aBodypart) && !GetActionActive(aBodypart, BPAction.Grab);
            return isVisible;
        }
        Log.Error($"can't get a hand cursor for a non hand {aBodypart}");
        (cursorOrigin, cursorRotation, isInPointingPose) = (Vector3.Zero, Quaternion.Identity, false);
        return false;
    }

    public bool GetCursorForHandDrawing(BPNode bodyPart, out Quaternion cursorRotation, out Vector3 cursorOrigin)
    {
        if (HandOf(bodyPart) is { } hand)
        {
            (cursorOrigin, cursorRotation) = hand.GetCursorForHandDrawing();
            // True means only that the slot is a hand: an untracked one gives its last steadied
            // pose.
            return true;
        }
        Log.Error($"can't get a hand cursor for a non hand {bodyPart}");
        (cursorOrigin, cursorRotation) = (Vector3.Zero, Quaternion.Identity);
        return false;
    }

    public bool GetIndexFingerPosition(BPNode aBodypart, out Vector3 position)
    {
        position = Vector3.Zero;
        // The order matters: IsLedByMouse is asked only of real hands, and a hand led by the mouse
        // answers false and zero without asking the skeleton.
        return HandOf(aBodypart) is { } hand && !IsLedByMouse(aBodypart) && hand.Skeleton.GetIndexFingerTip(out position);
    }

    /// <summary>Where the touchpad on the palm is touched.</summary>
    public bool GetHandTouchpad(BPNode aBodypart, out Vector2 touchPosition)
    {
        touchPosition = Vector2.Zero;
        // The touching finger belongs to the opposite hand. A slot that is no hand gets the left
        // one here, but HandOf below turns it away before it is used.
        HandInternals other = aBodypart == BPNode.LeftHand ? m_rightHandInternals : m_leftHandInternals;
        return HandOf(aBodypart) is { } hand && hand.GetHandTouchpad(other, out touchPosition);
    }

    /// <summary>Metres from the middle of a bare hand's touchpad to its rim.</summary>
    [Agreed]
    public float GetHandTouchpadRadius(BPNode bodyPart) => 0.00725f;

    public void GetCHUIOffsets(BPNode aBodypart, out Vector3 localPositionOffset, out Quaternion localRotationOffset)
    {
        HandConfigValues? values = HandOf(aBodypart)?.ConfigValues;
        if (values is null)
            Log.Error($"can't GetOffsets for a non hand {aBodypart}");
        localPositionOffset = values?.m_chuiOffsetPosition ?? Vector3.Zero;
        localRotationOffset = values is null ? Quaternion.Identity : Rotation.FromEuler(values.m_chuiOffsetRotation);
    }

    /// <summary>The user's own hand; others see a plain one.</summary>
    public BodyPart3DModelRig? Get3DModelRig(BPNode aBodypart) => HandOf(aBodypart)?.Rig;

    public bool SupportsGesture(BPNode bodyPart, BPAction gesture) => StateOf(bodyPart, gesture) is not null;
    public bool GetActionStart(BPNode bodyPart, BPAction gesture) => StateOf(bodyPart, gesture)?.m_gestureDown ?? false;
    public bool GetActionActive(BPNode bodyPart, BPAction gesture) => StateOf(bodyPart, gesture)?.m_gestureActive ?? false;
    public float GetActionStrength(BPNode bodyPart, BPAction gesture) => StateOf(bodyPart, gesture)?.m_gestureStrength ?? 0;
    /// <summary>
    /// A click noted by SetEventClick gives start and active at the first update, active alone at
    /// the second and the end at the third.
    /// </summary>
    public bool GetActionEnd(BPNode bodyPart, BPAction gesture) => StateOf(bodyPart, gesture)?.m_gestureUp ?? false;

    /// <summary>
    /// The action's number indexes an array of six, so for a hand a number outside 0 to 5 throws;
    /// null entries mean the gesture isn't supported.
    /// </summary>
    private HandGestureState? StateOf(BPNode bodyPart, BPAction gesture) => HandOf(bodyPart)?.StateOf(gesture);
}
