/*
 * Turns a window a little each frame about its own right axis to follow the camera's pitch, and
 * pauses while the handle given to InitializeWith reports that it is held.
 */
namespace Brelun.Manipulation;

/// <summary>Tilts a window towards the user's view, up to half way to lying flat.</summary>
[FrameOrder(FrameOrder.Windows)]
public sealed class InteractibleWindowLeveling : Component
{
    private const float k_lerpSpeed = 5;
    private const float k_steepest = 45;

    private InteractibleWindowDragHandle? m_myInteractible;

    public void InitializeWith(InteractibleWindowDragHandle interactible) => m_myInteractible = interactible;

    protected override void OnFrame()
    {
        if (m_myInteractible.OrNull()?.IsBeingInteractedWith() == true)
            return;
        Vector3 right = Transform.Right;
        // Dropping the part along the window's right axis leaves its sideways heading alone; a
        // view exactly along that axis leaves zero, which gives no direction to turn to.
        Vector3 forward = GameCamera.main.Transform.Forward.ProjectOnPlane(right).NormalisedOrZero();
        if (forward == Vector3.Zero)
            return;
        Quaternion target = Rotation.LookRotation(forward, Vector3.Cross(forward, right));
        Quaternion next = Transform.Rotation.LerpTo(target, k_lerpSpeed * World.Clock.Delta);
        // A step that would bring the window's up axis 45 degrees or more from vertical is dropped
        // whole, so the last tilt stays.
        if (next.Rotate(Vector3.UnitY).AngleTo(Vector3.UnitY) < k_steepest)
            Transform.Rotation = next;
    }
}
