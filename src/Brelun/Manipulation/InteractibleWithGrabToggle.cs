/*
 * Adds a public forced-grab flag, which neither of the manual grab methods changes.
 */
namespace Brelun.Manipulation;

[Pending]
public class InteractibleWithGrabToggle : Interactible
{
    public bool m_isForceGrabbed;
    public bool BeginManualGrabWith(BPNode bodypartNode, bool isGrabToggle, float minimumDistance) => false;
    public void ForceEndManualGrab() { }
}
