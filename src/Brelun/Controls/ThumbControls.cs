using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

/// <summary>Moves the thumb on the touchpad, by the mouse or the arrow keys while Alt is held.</summary>
internal static class ThumbControls
{
    /// <summary>Pad radii a second: from the middle to the rim in a tenth of a second.</summary>
    private const float k_slideSpeed = 10;

    /// <summary>Pad radii that the thumb goes while the mouse goes as far as the window is high.</summary>
    private const float k_mouseReach = 7;

    internal static void Update(SimulatedHand hand, DeskInput input, DeskTable keys, bool isThumbPress, float delta)
    {
        bool isOnMenu = keys.HandMenu.IsHeld;
        hand.Set(HandButtons.TouchpadPress, isOnMenu && (isThumbPress && input.IsHeld(Key.MouseLeft) || keys.Press.IsHeld));
        if (!isOnMenu)
        {
            hand.Thumb = null;
            return;
        }
        // It lands in the middle: readers take the first touch as the centre.
        Vector2 moved = (hand.Thumb ?? Vector2.Zero) + input.Way * k_mouseReach + keys.Choose.Direction * k_slideSpeed * delta;
        hand.Thumb = moved.LengthSquared() > 1 ? Vector2.Normalize(moved) : moved;
    }
}
