/*
 * Holds a public interaction flag; its configure and align calls do nothing.
 */
namespace Brelun.Manipulation;

[Pending]
public sealed class SceneCenterGrabHandleWindow : Component
{
    public bool m_beingInteractedWith;
    public void ConfigureWith(Stage theStage, bool searchForFloorAtStart) { }
    public void AlignToStage() { }
}
