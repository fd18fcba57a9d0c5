/*
 * A grab-toggled interactible that can be told whether it is focused.
 */
namespace Brelun.Manipulation;

[Pending]
public sealed class InteractibleWindowDragHandle : InteractibleWithGrabToggle
{
    public void SetIsBeingFocused(bool isFocused) { }
}
