namespace Brelun.Core;

/// <summary>The slots that a player's body parts fill. Arrays are indexed by the values, peers receive them.</summary>
public enum BPNode
{
    LeftEye = 0,
    RightEye = 1,

    /// <summary>The head camera's pose: the gaze pointer.</summary>
    CenterEye = 2,

    Head = 3,
    LeftHand = 4,
    RightHand = 5,
    LeftFingerCursor = 6,
    RightFingerCursor = 7,
    GameController = 8,

    /// <summary>Also the slot of a body part that belongs to nobody yet.</summary>
    TrackingReference = 9,

    HardwareTracker = 10,
    None = 11,
    LeftTouchpadCursor = 12,
    RightTouchpadCursor = 13,
    Count = 14,
}
