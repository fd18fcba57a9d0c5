/*
 * Reports button, focus, transform and cursor events, each with its body part, so one listener can
 * serve several hands. The empty default bodies can be called only through the interface type, not
 * through an implementing class.
 */
namespace Brelun.Manipulation;

/// <summary>Hears what one hand's tracker does to beacons. Implement what you need.</summary>
public interface I_BeaconTrackerListener
{
    void InterfaceActionButtonDown(BPNode bodyPart) { }
    void InterfaceActionButtonUp(BPNode bodyPart) { }
    void InterfaceActionActive(BPNode bodyPart, float strength) { }
    void InterfaceTransformingBeacon(bool isBeingTransformed, BPNode bodyPart) { }
    void InterfaceFocusStart(Beacon beacon, BPNode bodyPart) { }
    void InterfaceFocusEnd(Beacon beacon, BPNode bodyPart) { }
    void InterfaceCursorReport(BodyPartCursor cursor, BPNode bodyPart, BPInputType inputType) { }
    void InterfaceEnabledStateChanged(BPNode bodyPart, bool isActive) { }
}
