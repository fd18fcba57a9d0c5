/*
 * Turns one slot's cursor ray into enter, hover, exit and press events for widgets whenever the
 * manager calls Update. UpdateFocus first settles which widget is focused, then UpdateAction
 * applies the slot's press or release to that one. Both share m_uiPointerData, whose Current
 * target is the focus and whose PressObject is the pressed widget. Two countdowns decide when
 * focus may go and when resting counts as hovering.
 */
namespace Brelun.Xr;

/// <summary>
/// One slot's pointer: what it focuses, for how long, and whether it presses. Focus outlasts a short miss, and a
/// neighbouring widget has to be pointed at for some frames before it takes over.
/// </summary>
internal sealed partial class UIBodyPartInput(UIInputManager manager, BodyPart bodyPart)
{
    /// <summary>Length of the pointer's ray, by the distance of what the cursor itself hits: widgets may lie a little behind that.</summary>
    private const float k_reach = 1.15f;

    private const float k_timeToHover = 1;

    /// <summary>Taken off the focus in each frame on another widget, whatever the frame's length.</summary>
    private const float k_lossOnOtherTarget = 0.15f;

    private static readonly int s_layers = Layers.Mask(Layers.UI, Layers.UI_NO_FINGER, Layers.UI_GRAB_ONLY);

    private readonly BodyPartPointerEventData m_uiPointerData = new(bodyPart.m_bodyPartNode);
    /// <summary>
    /// Patience left with misses: BeginFocusingObject fills it, Miss takes frame time off it,
    /// another widget a fixed amount, and Rest does not refill it.
    /// </summary>
    private float m_currentTimeToLoseFocus = -1;
    private float m_currentTimeToHoverSelect = -1;
    private I_OnPointerUpdate? m_sendPointerPositionUpdates;

    private BPNode Slot => m_uiPointerData.m_bodyPart;
    private BodyPartCursor? Cursor => bodyPart.GetCursor().OrNull();

    public SceneObject? GetFocusedObject() => m_uiPointerData.Current.Target.OrNull();
    public SceneObject? GetObjectClickedOn() => m_uiPointerData.PressObject.OrNull();

    public void Update()
    {
        if (!bodyPart.IsAlive())
            return;
        UpdateFocus();
        UpdateAction();
    }

    private void UpdateFocus()
    {
        if (Cursor is not { } cursor)
        {
            Log.Error($"no cursor! for part {Slot}");
            return;
        }
        // A destroyed widget reads as null through GetFocusedObject, so EndFocusingObject would
        // return early and leave the press and the context container standing.
        if (m_uiPointerData.Current.Target.IsHeld() && !m_uiPointerData.Current.Target.IsAlive())
            ForgetFocus();
        if (!cursor.GetCursorVisibility())
        {
            EndFocusingObject();
            return;
        }
        // A drag goes before the search, so neither distance nor another slot's focus can end it.
        // Its hit carries the focused widget and so ends up in Rest.
        if (LeadsSlider(new Ray(cursor.GetCursorOrigin(), cursor.GetCursorDirection()), out PointerHit hit))
            cursor.ExternalPrimaryCursorPosition(hit.Point, Layers.UI);
        else
            hit = FindTarget(cursor);
        // Another widget takes over only once the patience is used up: with 0.4 left, three frames
        // on it leave 0.25, 0.1 and -0.05, and the fourth moves the focus.
        float delta = manager.World.Clock.FrameDelta;
        if (hit.Target.OrNull() is not { } target)
            Miss(delta);
        else if (target == GetFocusedObject())
            Rest(hit, delta);
        else if (GetFocusedObject() is null || m_currentTimeToLoseFocus <= 0)
            BeginFocusingObject(hit, cursor);
        else
            m_currentTimeToLoseFocus -= k_lossOnOtherTarget;
    }

    private PointerHit FindTarget(BodyPartCursor cursor)
    {
        PointerHit hit = Cast(cursor);
        if (hit.Target.OrNull() is not { } target || hit.Distance > cursor.GetMaxRayDistance() / GameManager.s_worldScale
            || !manager.CanInputOperateOnObject(target, Slot))
            return default;
        // The cursor is drawn forward only to a widget in front of what it hits itself. If that is
        // 2 away, the ray reaches 2.3: a widget at 1.8 moves the cursor, one at 2.2 is focused
        // without moving it.
        if (hit.Distance < cursor.GetHitDistance())
            cursor.ExternalPrimaryCursorPosition(hit.Point, target.Layer);
        return hit;
    }

    private PointerHit Cast(BodyPartCursor cursor)
    {
        Vector3 origin = cursor.GetCursorOrigin();
        if (manager.World.Physics.Raycast(new Ray(origin, cursor.GetCursorDirection()), cursor.GetHitDistance() * k_reach, out RayHit found, s_layers))
            return new PointerHit(found.SceneObject, found.Distance, found.Point);
        // A fingertip pushed into a button finds no surface in front of it and stays on the button.
        if (GetFocusedObject() is { } focused && focused.Get<Collider>() is { } collider && collider.WorldBounds.Contains(origin))
            return new PointerHit(focused, 0, origin);
        return default;
    }

    private void Miss(float delta)
    {
        if (m_currentTimeToLoseFocus > 0)
            m_currentTimeToLoseFocus -= delta;
        else
            EndFocusingObject();
    }

    private void Rest(in PointerHit hit, float delta)
    {
        m_uiPointerData.Current = hit;
        m_sendPointerPositionUpdates.OrNull()?.OnPointerPositionUpdate(hit.Point);
        // Zero or less means that the hover was already sent or that ActionDown cancelled it with
        // -1, so a widget gets it at most once per focus.
        if (m_currentTimeToHoverSelect <= 0)
            return;
        m_currentTimeToHoverSelect -= delta;
        if (m_currentTimeToHoverSelect <= 0)
            PointerDispatch.Send<I_OnPointerHover>(hit.Target!, m_uiPointerData, static (handler, data) => handler.OnPointerHover(data));
    }

    private void BeginFocusingObject(in PointerHit hit, BodyPartCursor cursor)
    {
        // Has to run before Current is overwritten, as the old widget's exit is sent to the target
        // found there.
        EndFocusingObject();
        SceneObject target = hit.Target!;
        m_uiPointerData.Current = hit;
        m_currentTimeToLoseFocus = UIManager.Instance.m_timeToLoseFocus;
        m_currentTimeToHoverSelect = k_timeToHover;
        PointerDispatch.Send<I_PointerHandler>(target, m_uiPointerData, static (handler, data) => handler.OnPointerEnter(data));
        if (target.Get<I_UIContextOptionFlag>() is { } flag)
            cursor.SetCurrentUIContextContainer(flag.GetContextOptionContainer());
        m_sendPointerPositionUpdates = target.Get<I_OnPointerUpdate>();
    }

    internal void EndFocusingObject()
    {
        if (GetFocusedObject() is not { } focused)
            return;
        // Remembered because EndPress clears the flag. A press cut short this way gets exit and up
        // but no click.
        bool wasPressed = m_isActionActive;
        if (wasPressed)
            EndPress();
        PointerDispatch.Send<I_PointerHandler>(focused, m_uiPointerData, static (handler, data) => handler.OnPointerExit(data));
        if (wasPressed)
            PointerDispatch.Send<I_PointerHandler>(focused, m_uiPointerData, static (handler, data) => handler.OnPointerUp(data));
        ForgetFocus();
    }

    /// <summary>
    /// Sends no events. The countdowns may keep old values, since without a focus the next target
    /// is taken at once and sets both anew.
    /// </summary>
    private void ForgetFocus()
    {
        if (m_isActionActive)
            EndPress();
        Cursor?.SetCurrentUIContextContainer(null);
        m_uiPointerData.Current = default;
        m_sendPointerPositionUpdates = null;
    }
}
