using Platform.Input;
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>The thumb on the touchpad: by arrow keys, or by the mouse while Alt is held.</summary>
internal static class ThumbControls
{
    /// <summary>Pad radii a second: from the middle to the rim in a tenth of a second.</summary>
    private const float k_slideSpeed = 10;

    /// <summary>Pad radii for a way of the mouse as long as the window is high.</summary>
    private const float k_mouseReach = 7;

    internal static void Update(SimulatedHand hand, DeskInput input, DeskTable keys, bool isThumbPress, float delta)
    {
        if (keys.HandMenu.IsHeld)
        {
            Vector2 moved = (hand.Thumb ?? Vector2.Zero) + input.Way * k_mouseReach;
            hand.Thumb = moved.LengthSquared() > 1 ? Vector2.Normalize(moved) : moved;
            hand.Set(HandButtons.TouchpadPress, isThumbPress && input.IsHeld(Key.MouseLeft));
            return;
        }
        bool isPressed = keys.PressThumb.IsHeld;
        Vector2 arrows = keys.Thumb.Direction;
        hand.Set(HandButtons.TouchpadPress, isPressed);
        if (arrows == Vector2.Zero && !isPressed)
            hand.Thumb = null;
        else if (hand.Thumb is { } thumb)
            hand.Thumb = Slide(thumb, arrows.NormalisedOrZero(), k_slideSpeed * delta);
        else
            // It lands in the middle: readers take the first touch as the centre.
            hand.Thumb = Vector2.Zero;
    }

    private static Vector2 Slide(Vector2 from, Vector2 to, float step)
    {
        Vector2 way = to - from;
        return way.Length() <= step ? to : from + Vector2.Normalize(way) * step;
    }
}
