namespace Brelun.Xr;

internal sealed partial class UIBodyPartInput
{
    private const float k_longestLead = 10, k_deepestPush = 0.05f;

    private bool m_isActionActive;
    private int m_lastFrameOfAction;

    /// <summary>Where the pointer last met the pressed widget, in its own space.</summary>
    private Vector3 m_pressedPoint;

    public bool IsActionDown() => m_isActionActive;

    /// <summary>Follows the press of the slot. A slot may be updated twice in one frame; a press counts once.</summary>
    private void UpdateAction()
    {
        int frame = manager.World.Clock.Frame;
        if (m_lastFrameOfAction == frame)
            return;
        m_lastFrameOfAction = frame;
        bool begins = bodyPart.GetActionStart(BPAction.Select);
        if (bodyPart.GetActionEnd(BPAction.Select))
            ActionUp();
        if (begins)
            ActionDown();
    }

    public void ActionDown()
    {
        m_uiPointerData.PressObject = GetFocusedObject();
        if (m_uiPointerData.PressObject.OrNull() is not { } pressed)
            return;
        m_pressedPoint = pressed.Transform.ToLocalPoint(m_uiPointerData.Current.Point);
        m_isActionActive = true;
        m_currentTimeToHoverSelect = -1;
        PointerDispatch.Send<I_PointerHandler>(pressed, m_uiPointerData, static (handler, data) => handler.OnPointerDown(data));
    }

    public void ActionUp()
    {
        if (GetFocusedObject() is { } focused && focused == m_uiPointerData.PressObject)
        {
            bool isSeen = focused.IsActiveInHierarchy;
            PointerDispatch.Send<I_PointerHandler>(focused, m_uiPointerData, static (handler, data) => handler.OnPointerUp(data));
            // Its window may have been closed by a key meanwhile.
            if (isSeen)
                PointerDispatch.Send<I_PointerHandler>(focused, m_uiPointerData, static (handler, data) => handler.OnPointerClick(data));
            bodyPart.PerformInterfaceClickFeedback();
        }
        EndPress();
    }

    /// <summary>
    /// Whether the pointer drags a slider, which keeps it until the release, however far and fast that goes: it is led
    /// by where the ray meets its plane.
    /// </summary>
    internal bool LeadsSlider(in Ray ray, out PointerHit hit)
    {
        hit = default;
        if (!m_isActionActive || GetFocusedObject() is not { IsActiveInHierarchy: true } pressed
            || pressed.Get<UI3DModel>()?.GetOwner() is not (UISlider3D or UISliderEnd))
            return false;
        Vector3 normal = pressed.Transform.Forward, last = pressed.Transform.ToWorldPoint(m_pressedPoint);
        float distance = Vector3.Dot(last - ray.Origin, normal) / Vector3.Dot(ray.Direction, normal);
        // A fingertip may stand a little behind the plane. A ray along it, or away from it, leaves the handle where it is.
        Vector3 point = distance is > -k_deepestPush and < k_longestLead ? ray.At(distance) : last;
        m_pressedPoint = pressed.Transform.ToLocalPoint(point);
        hit = new PointerHit(pressed, Vector3.Distance(ray.Origin, point), point);
        return true;
    }

    private void EndPress()
    {
        m_isActionActive = false;
        m_uiPointerData.PressObject = null;
    }
}
