/*
 * Adds a callback reference to a grab-toggled interactible, null until assigned.
 */
namespace Brelun.Manipulation;

[Pending]
public sealed class InteractibleDeployable : InteractibleWithGrabToggle
{
    public I_InteractibleDeployableCallbacks? m_myCallback;
}
