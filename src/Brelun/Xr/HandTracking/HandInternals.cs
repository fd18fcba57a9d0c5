/*
 * Turns one hand's tracked palm into a steadied pointer and decides whether the hand is shown and
 * whether it points. UpdateHandCursor feeds skeleton samples to two stabilizers, reads the pointer
 * from the first and places menu button and touchpad by it. GetCursorForHandDrawing only reads the
 * second, so its answer is as fresh as the last UpdateHandCursor. Handlers registered by
 * ListenToHand keep the tracking flag and loss time on which visibility rests.
 */
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>One hand of a <see cref="HandTrackingModule"/>.</summary>
internal sealed partial class HandInternals : I_PendingGestureState
{
    /// <summary>Seconds that a hand stays after it was last seen.</summary>
    private const float k_handTrackingLossTime = 1;

    private readonly HandTrackingModule m_module;
    private readonly Quaternion m_palmCursorRot;
    private readonly Quaternion m_palmDrawCursorRot;
    /// <summary>
    /// Its half-lives are fixed, and ResetStabilizer leaves it alone. A sample 0.02 m away is two
    /// half-lives off, so the position moves 0.75 of the way, 0.015 m.
    /// </summary>
    private readonly HandStabilizer m_handDrawStabilizer = new(0.01f, 0.01f);
    private HandStabilizer m_handStabilizer = null!;
    private double m_trackingLossTime;
    private bool m_handIsTracked;

    internal HandInternals(HandTrackingModule module, SceneObject skeleton, BodyPart3DModelRigPhysicsHand rig, HandConfigValues values)
    {
        (m_module, Rig, ConfigValues, Skeleton) = (module, rig, values, skeleton.Get<I_HandSkeletonTracker>()!);
        m_palmCursorRot = Rotation.FromEuler(values.m_palmToCursorRotation);
        m_palmDrawCursorRot = Rotation.FromEuler(values.m_palmToDrawCursorRotation);
        // This needs m_module and the two Make methods need ConfigValues, so the assignment above
        // must stay first.
        ResetStabilizer();
        (m_menuButtonParent, m_menuButton) = MakeMenuButton();
        (m_handTouchpadParent, m_handTouchpad) = MakeTouchpad();
        ListenToHand();
    }

    internal BodyPart3DModelRigPhysicsHand Rig { get; }
    internal HandConfigValues ConfigValues { get; }
    internal I_HandSkeletonTracker Skeleton { get; }

    private SimulatedHand SimulatedHand => m_module.World.Xr.Rig.Hand(Rig.GetBodyPart() == BPNode.LeftHand);

    /// <summary>
    /// A hand lost at 12.0 s shows until just before 13.0 s. A touch on its touchpad sets the loss
    /// time anew and so prolongs this.
    /// </summary>
    private bool HandIsVisible => m_handIsTracked || World.Current.Clock.Time - m_trackingLossTime < k_handTrackingLossTime;

    /// <summary>
    /// The new stabilizer takes its next sample unsmoothed; until then it gives zero and identity.
    /// </summary>
    internal void ResetStabilizer() => m_handStabilizer = new HandStabilizer(m_module.m_stabilizerPositionValue, m_module.m_stabilizerRotationValue);

    /// <summary>Finds the hand's pointer, once a frame. Out of sight the hand keeps its last pose.</summary>
    internal bool UpdateHandCursor(out Vector3 cursorOrigin, out Quaternion cursorRotation, out bool isInPointingPose)
    {
        if (m_handIsTracked && Skeleton.GetPalmRotation(out Quaternion palm) && Skeleton.GetThroatCenter(out Vector3 throat))
        {
            Vector3 forward = palm.Rotate(Vector3.UnitZ), up = palm.Rotate(Vector3.UnitY);
            m_handStabilizer.AddSample(throat, forward, up);
            m_handDrawStabilizer.AddSample(throat, forward, up);
        }
        cursorOrigin = m_handStabilizer.StabilizedPosition;
        cursorRotation = m_handStabilizer.StabilizedRotation * m_palmCursorRot;
        isInPointingPose = !StateOf(BPAction.Grab)!.m_gestureActive && IsInPointingPose(cursorOrigin, cursorRotation.Rotate(Vector3.UnitZ));
        bool isVisible = HandIsVisible;
        PlaceWidgets(isVisible, cursorOrigin, cursorRotation);
        return isVisible;
    }

    internal (Vector3 Origin, Quaternion Rotation) GetCursorForHandDrawing() =>
        (m_handDrawStabilizer.StabilizedPosition, m_handDrawStabilizer.StabilizedRotation * m_palmDrawCursorRot);

    /// <summary>Whether the hand points: straight before the eyes always, elsewhere if it points about where they look.</summary>
    private static bool IsInPointingPose(Vector3 origin, Vector3 forward)
    {
        Transform camera = GameCamera.main.Transform;
        Vector3 direction = (origin - camera.Position).NormalisedOrZero();
        // 0.95 is about 18 degrees off the view axis, 0.6 about 53. Absolute values let opposite
        // directions count too.
        return MathF.Abs(Vector3.Dot(direction, camera.Forward)) > 0.95f || MathF.Abs(Vector3.Dot(forward, camera.Forward)) >= 0.6f;
    }
}
