/*
 * Decides which widget the fingertip is near and when a press on it begins and ends. Each frame
 * NoteMotion records the finger's speed first; then LookForElement seeks a widget, or KeepPressing
 * follows the one in m_elementBeingActivated. Both place the pointer by setting m_position and
 * m_rotation. BeginActivatingElement and StopActivatingElement change the held element and the
 * gesture state together, and the pointer reports its Select action from that state.
 */
namespace Brelun.Xr;

public sealed partial class FingerVirtualBodypartController
{
    /// <summary>
    /// A press begins within 1 cm but ends only beyond 1.5 cm. The gap keeps a trembling finger at
    /// the limit from pressing again and again.
    /// </summary>
    private const float k_distanceToActivatePress = 0.01f;
    private const float k_distanceToDeactivatePress = 0.015f;

    /// <summary>Cosine from which on a finger moves away from what it is near.</summary>
    private const float k_leaves = -0.45f;

    /// <summary>Cosine from which on a widget lies behind the finger, seen from the eyes.</summary>
    private const float k_behind = -0.15f;

    /// <summary>
    /// In seconds. After a longer pause the two positions say nothing about the present speed, so
    /// the statistics start afresh.
    /// </summary>
    private const float k_oldestSample = 0.07f;

    /// <summary>
    /// Reused for every search to avoid allocating; at most 64 colliders are considered at a time.
    /// </summary>
    private readonly Collider?[] m_nearColliders = new Collider?[64];
    private readonly Cooldown m_reactivateCooldown = new();
    private readonly RollingStatisticsVector m_fingerVelocityStats = new();

    private Collider? m_elementBeingActivated;
    private I_OnPointerUpdate? m_follower;
    private Vector3 m_lastFingerPosition;
    private double m_lastFingerTimestamp;

    private static float SearchRadius =>
        DeviceManager.Instance.GetDeviceConfiguration().defaultApplicationMode == DeviceConfiguration.ApplicationMode.TABLE ? 0.04f : 0.1f;

    /// <summary>
    /// Turns metres at world scale 1 into world units. At a world scale of 0.5 it is 2, so 0.01
    /// becomes 0.02; dividing by it leads back.
    /// </summary>
    private static float Scale => 1 / GameManager.s_worldScale;

    protected override void OnCreated() => m_fingerVelocityStats.Init(15);

    /// <summary>
    /// Samples are metres per second at world scale 1: 0.01 units in 0.02 s at scale 1 give 0.5. A
    /// lost finger counts as still and sets the timestamp to 0, so the first tracked frame
    /// afterwards resets the statistics instead of measuring the jump.
    /// </summary>
    private void NoteMotion(bool isTracked, Vector3 tip)
    {
        double now = World.Clock.Time;
        float elapsed = (float)(now - m_lastFingerTimestamp);
        if (!isTracked)
            m_fingerVelocityStats.AddSample(Vector3.Zero);
        else if (m_lastFingerTimestamp > 0 && elapsed is > 0 and < k_oldestSample)
            m_fingerVelocityStats.AddSample((tip - m_lastFingerPosition) / (Scale * elapsed));
        else
            m_fingerVelocityStats.Reset();
        (m_lastFingerPosition, m_lastFingerTimestamp) = (tip, isTracked ? now : 0);
    }

    private void KeepPressing(BodyPart hand, Vector3 tip)
    {
        // The widget may have been destroyed or hidden during the press, which then has to end
        // here.
        if (m_elementBeingActivated.OrNull() is not { SceneObject.IsActiveInHierarchy: true } element)
        {
            StopActivatingElement();
            return;
        }
        Vector3 way = element.ClosestPoint(tip) - tip;
        // With the tip exactly at the closest point there is no direction to it, so the pointer's
        // last one serves.
        Vector3 direction = way.NormalisedOrZero() is { } known && known != Vector3.Zero ? known : m_rotation.Rotate(Vector3.UnitZ);
        // Only a widget that follows the pointer, such as one that is dragged, sees it move. For
        // others it stays where the press began, so that a sliding finger does not leave them.
        if (m_follower.IsAlive())
            (m_position, m_rotation) = (tip, Rotation.LookRotation(direction));
        // A widget is held by nearness or depth, a handle by the hand's own Select, however far
        // the finger is from it.
        bool goesOn = element.SceneObject.Layer switch
        {
            Layers.UI => HasPushedIn(element, tip, way) || element.Raycast(new Ray(tip, direction), Scale * k_distanceToDeactivatePress, out _),
            Layers.UI_GRAB_ONLY => hand.GetActionActive(BPAction.Select) && !hand.GetActionEnd(BPAction.Select),
            _ => true,
        };
        if (goesOn)
            hand.TempDisablePointer();
        else
            StopActivatingElement();
    }

    /// <summary>Whether the fingertip is behind the widget's surface, however deep. Beside what stands askew, and before it, its bounds reach far.</summary>
    private static bool HasPushedIn(Collider element, Vector3 tip, Vector3 wayBack) =>
        Vector3.Dot(wayBack, GameCamera.main.Transform.Forward) <= 0 && element.WorldBounds.Contains(tip);

    private void LookForElement(BodyPart hand, Vector3 tip)
    {
        Vector3 motion = m_fingerVelocityStats.Average.NormalisedOrZero();
        Collider? element = FindNearest(tip, motion, out Vector3 way, out Vector3 direction);
        Cursor?.SceneObject.SetActive(element is not null);
        if (element is null)
            return;
        m_position = tip;
        // At zero distance there is nothing to look along, so the former rotation stays.
        if (!Scalar.Approximately(way.Length(), 0))
            m_rotation = Rotation.LookRotation(way);
        hand.TempDisablePointer();
        // Being nearest is not enough: the input manager must also report this element as the
        // focus of this pointer.
        if (m_reactivateCooldown.IsOnCooldown() || UIInputManager.Instance.GetFocusedElement(m_virtualBodyPartNode) != element.SceneObject)
            return;
        bool isGrabOnly = element.SceneObject.Layer == Layers.UI_GRAB_ONLY;
        // A handle is taken by the hand's Select anywhere within the search radius. A widget needs
        // the fingertip within 1 cm and not leaving: straight off gives -1 and fails, sideways
        // gives 0 and passes.
        bool begins = isGrabOnly
            ? hand.GetActionStart(BPAction.Select)
            : way.Length() <= k_distanceToActivatePress && (motion == Vector3.Zero || Vector3.Dot(direction, motion) > k_leaves);
        if (!begins)
            return;
        hand.TempSuspendSelectStartAction();
        if (isGrabOnly)
            m_reactivateCooldown.StartCooldown(0.25f);
        BeginActivatingElement(element);
    }

    /// <summary>The nearest widget before the finger, or handle on any side.</summary>
    /// <param name="way">From the fingertip, at world scale 1.</param>
    private Collider? FindNearest(Vector3 tip, Vector3 motion, out Vector3 way, out Vector3 direction)
    {
        (way, direction) = (Vector3.Zero, Vector3.Zero);
        Vector3 forward = GameCamera.main.Transform.Forward;
        // Stands in for the direction to a widget that is practically touched, where the tiny
        // remaining distance gives no reliable one.
        Vector3 onSurface = motion == Vector3.Zero ? forward : motion;
        int count = World.Physics.OverlapSphere(tip, Scale * SearchRadius, m_nearColliders, 1 << Layers.UI | 1 << Layers.UI_GRAB_ONLY);
        Collider? best = null;
        float nearest = float.MaxValue;
        foreach (Collider? collider in m_nearColliders.AsSpan(0, count))
        {
            // Back to world scale 1, so that the fixed distances can be compared.
            Vector3 toIt = (collider!.ClosestPoint(tip) - tip) / Scale;
            float distance = toIt.Length();
            if (distance >= nearest)
                continue;
            Vector3 towards = distance > 0.0025f ? toIt / distance : onSurface;
            // Handles are exempt and may be reached from behind. For a touched widget the motion
            // decides: a finger drawn back towards the eyes gives about -1, so the widget is
            // passed over. As nearest is set only after this test, a rejected widget does not hide
            // one farther away.
            if (Vector3.Dot(towards, forward) < k_behind && collider.SceneObject.Layer != Layers.UI_GRAB_ONLY)
                continue;
            (best, nearest, way, direction) = (collider, distance, toIt, towards);
        }
        return best;
    }

    private void BeginActivatingElement(Collider element)
    {
        m_elementBeingActivated = element;
        // Null for a widget without such a component; KeepPressing then leaves the pointer in
        // place.
        m_follower = element.SceneObject.Get<I_OnPointerUpdate>();
        m_myGestureState.SetEventDown();
    }

    private void StopActivatingElement()
    {
        m_myGestureState.SetEventUp();
        m_elementBeingActivated = null;
        m_follower = null;
        // Keeps a finger that is just withdrawing from starting the next press for a quarter of a
        // second.
        m_reactivateCooldown.StartCooldown(0.25f);
    }
}
