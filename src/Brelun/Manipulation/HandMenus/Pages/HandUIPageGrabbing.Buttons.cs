namespace Brelun.Manipulation;

/// <summary>The disc feels the touch. The buttons on it are only drawn, and show which way the touch means.</summary>
public sealed partial class HandUIPageGrabbing
{
    /// <summary>Distance from the middle below which a touch means nothing.</summary>
    private const float k_leastTouch = 0.05f;

    /// <summary>A touch of the touchpad is a press, for devices that can't press it.</summary>
    [Authored(optional: true)] public bool m_useTouchpadForPressDetection = true;

    [Authored] public UIElement3D m_forwardButtonStub = null!, m_backButtonStub = null!, m_scaleUpButtonStub = null!, m_scaleDownButtonStub = null!;

    /// <summary>Buttons for touches at the sides. Without them, these count as forward or back.</summary>
    [Authored(optional: true)] public UIElement3D? m_leftButtonStub, m_rightButtonStub;

    private Way m_pressed;
    private bool m_touchDetectorPressed;
    private bool m_touchDetectorFocused;

    private enum Way { None, Forward, Back, Left, Right, TiltUp, TiltDown, Grow, Shrink }

    public void OnTouchDetectorPointerEnter() => m_touchDetectorFocused = true;

    public void OnTouchDetectorPointerExit()
    {
        m_touchDetectorFocused = false;
        Highlight(Way.None);
    }

    public void OnTouchDetectorDown()
    {
        m_touchDetectorPressed = true;
        UIManager.Instance.PlayClick(Transform.Position);
    }

    public void OnTouchDetectorUp() => m_touchDetectorPressed = false;
    public void OnPositiveRotateVerticalDown() => Press(Way.TiltUp);
    public void OnPositiveRotateVerticalUp() => Release(Way.TiltUp);
    public void OnNegativeRotateVerticalDown() => Press(Way.TiltDown);
    public void OnNegativeRotateVerticalUp() => Release(Way.TiltDown);

    /// <summary>Whether a part of the page is a petal or one of the buttons that tilt, which are at the rim, too.</summary>
    private protected override bool IsAtRim(SceneObject part) => part.IsBelow(m_moveView) || base.IsAtRim(part);

    private void SimulateButtonPresses(BodyPart hand)
    {
        bool isTouched = hand.GetTouchpad(out Vector2 touch);
        bool isOnDisc = DeskControls.IsOnHandMenu ? !IsThumbAtRim(hand) : m_touchDetectorFocused;
        if (m_useTouchpadForPressDetection)
        {
            if (!isTouched || !isOnDisc || DeskControls.IsSlidingOverMenuOf(hand))
                m_touchDetectorPressed = false;
            else if (!m_touchDetectorPressed)
                OnTouchDetectorDown();
        }
        Way way = FindWay(touch);
        if (!m_touchDetectorPressed)
        {
            ClearAllActiveButtonStates();
            Highlight(isOnDisc ? way : Way.None);
            return;
        }
        if (way == m_pressed)
            return;
        ClearAllActiveButtonStates();
        if (way != Way.None)
            Press(way);
    }

    private Way FindWay(Vector2 touch)
    {
        bool isMoving = m_moveView.IsActive;
        if (isMoving && m_leftButtonStub.IsAlive() && MathF.Abs(touch.X) > MathF.Max(MathF.Abs(touch.Y), k_leastTouch))
            return touch.X < 0 ? Way.Left : Way.Right;
        return touch.Y switch
        {
            > k_leastTouch => isMoving ? Way.Forward : Way.Grow,
            < -k_leastTouch => isMoving ? Way.Back : Way.Shrink,
            _ => Way.None,
        };
    }

    /// <summary>Presses the button of one way. Only one is pressed at a time.</summary>
    private void Press(Way way)
    {
        Highlight(Way.None);
        StubOf(m_pressed)?.SetModelClickedState(false);
        m_pressed = way;
        StubOf(way)?.SetModelClickedState(true);
        GetBodyPart()?.PerformTouchPadClickFeedback();
    }

    private void Release(Way way)
    {
        if (m_pressed != way)
            return;
        StubOf(way)?.SetModelClickedState(false);
        m_pressed = Way.None;
    }

    /// <summary>Releases the pressed button, but not one that tilts: these don't follow the touchpad.</summary>
    private void ClearAllActiveButtonStates()
    {
        if (m_pressed is not (Way.TiltUp or Way.TiltDown))
            Release(m_pressed);
    }

    private void Highlight(Way way)
    {
        for (Way other = Way.Forward; other <= Way.Shrink; other++)
            StubOf(other)?.SetModelHighligtedState(other == way);
    }

    private UIElement3D? StubOf(Way way) => way switch
    {
        Way.Forward => m_forwardButtonStub,
        Way.Back => m_backButtonStub,
        Way.Left => m_leftButtonStub,
        Way.Right => m_rightButtonStub,
        Way.Grow => m_scaleUpButtonStub,
        Way.Shrink => m_scaleDownButtonStub,
        _ => null,
    };
}
