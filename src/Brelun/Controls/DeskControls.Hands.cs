using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

public sealed partial class DeskControls
{
    /// <summary>Widgets change focus within so many frames of a still pointer.</summary>
    private const int k_framesToFocus = 6;

    private const float k_longestWait = 0.12f;
    private const float k_longestSearch = 0.7f;
    private const float k_halfPull = 0.4f;
    private const float k_spread = 0.09f;
    private const float k_nearHand = 0.15f;

    /// <summary>Degrees in a second.</summary>
    private const float k_turn = 120;

    /// <summary>By so many natural steps in a second: twice as large after 0.9 s.</summary>
    private const float k_growth = 0.8f;

    /// <summary>By keys: as many notches of the wheel in a second.</summary>
    private const float k_push = 8;

    /// <summary>Degrees of the wrist for the mouse's way across the window's height, and for a notch of the wheel.</summary>
    private const float k_wristTurn = 180, k_wristRoll = 10;

    /// <summary>Parts of the window that a press goes at least to be no click.</summary>
    private const float k_shortestDrag = 0.03f;

    private Vector2 m_pressedAt;

    /// <summary>What the mouse met there. The hand's own ray may meet another part of a hollow button.</summary>
    private SceneObject? m_pressedOn;
    private Vector2? m_stoppedTypingAt;

    private Vector2 m_lastPosition;

    /// <summary>What the hand goes on pointing at while the mouse is elsewhere.</summary>
    private Vector2 m_restedAt = new(0.5f);
    private SceneObject? m_restedOn;

    private int m_stillFrames;

    /// <summary>Seconds that the press may wait for its thing.</summary>
    private float m_menuPressLeft;

    /// <summary>The mouse may go on meanwhile.</summary>
    private Vector2 m_menuPressedAt;

    private float m_waited;

    /// <summary>A press on a widget waits until the pointer has rested there: else the one before it would be pressed.</summary>
    private bool MustWait(in DeskEvent press)
    {
        if (m_input.IsPointerHeld || IsMouseElsewhere)
            return false;
        Aim aim = Aim.Find(World, press.Position);
        bool isResting = m_stillFrames >= k_framesToFocus && press.Position == m_lastPosition;
        if (!aim.IsOnWidget || isResting || m_waited >= k_longestWait)
        {
            LeaveWidgetsBut(aim.Hit);
            return false;
        }
        // The pointer goes to where the button was pressed and waits there.
        m_input.Take(press with { Kind = DeskEventKind.Move });
        m_waited += World.Clock.Delta;
        return true;
    }

    /// <summary>A button that the pressing mouse has left does nothing. A slider goes along with it.</summary>
    private void NoteRelease(Vector2 place)
    {
        if (m_input.IsPointerHeld || IsMouseElsewhere)
            return;
        Aim aim = Aim.Find(World, place);
        if (aim.Hit != m_pressedOn && !IsDragged(m_left) && !IsDragged(m_right))
            LeaveWidgetsBut(aim.Hit);

        bool IsDragged(HandControls hand) => UIInputManager.Instance.LeadsSlider(hand.Node, aim.Ray, out _);
    }

    /// <summary>A focus outlasts short misses, also on the bare parts of a window: a press there would still count.</summary>
    private void LeaveWidgetsBut(SceneObject? pointedAt)
    {
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
            if (IsDriven(hand) && !hand.IsLatched && UIInputManager.Instance.GetFocusedElement(hand.Node) != pointedAt)
                UIInputManager.Instance.LeaveWidget(hand.Node);
    }

    /// <summary>On a machine that stalls, a whole drag may take no longer than a click.</summary>
    private void NoteDrag(bool isOver)
    {
        if (!isOver)
            m_pressedAt = m_input.Position;
        bool isDrag = Vector2.Distance(m_pressedAt, m_input.Position) > k_shortestDrag;
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
            TrackerOf(hand.Node)?.EndsWithPress = isDrag;
    }

    private void NoteStillness()
    {
        m_stillFrames = m_input.Position == m_lastPosition ? m_stillFrames + 1 : 0;
        m_lastPosition = m_input.Position;
        if (m_input.IsHeld(Key.MouseLeft))
            m_waited = 0;
    }

    private void UpdateHand(HandControls controls, Pose headBefore, float delta)
    {
        SimulatedHand hand = controls.Hand;
        if (!IsDriven(controls) || controls.IsLatched)
        {
            controls.Follow(headBefore, m_rig.Head);
            ShowRestingMenu(controls);
            return;
        }
        bool isBoth = m_driven == DrivenHands.Both;
        controls.IsReaching = m_reaches || isBoth;
        Vector2? pressedAt = m_menuPressLeft > 0 && controls == MenuHand ? m_menuPressedAt : controls.EndsAt;
        Aim aim = pressedAt is { } place ? Aim.Find(World, place) : FindAim();
        // What drags a slider points at the slider's plane, whatever lies behind.
        if (UIInputManager.Instance.LeadsSlider(controls.Node, aim.Ray, out PointerHit slider))
            aim = aim with { Target = slider.Point, Hit = slider.Target };
        controls.Touch(m_rig.HasBareHands && aim.IsOnWidget, m_input.IsHeld(Key.MouseLeft), delta);
        controls.Update(new HandInput
        {
            World = World,
            Aim = aim,
            Head = m_rig.Head,
            Delta = delta,
            BodyPart = BodyPartOf(controls),
            Tracker = TrackerOf(controls.Node),
            Push = isBoth || m_keys.TurnWrist.IsHeld ? 0 : FindPush(controls, delta),
            WristTurn = FindWristTurn(isBoth, delta),
            ShowsMenu = IsThumbOnMenu && HandMenuOf(controls.Node)?.GetCurrentActivePage() is not null,
            Growth = m_keys.SizeThing.Axis * k_growth * delta,
            Spread = isBoth ? m_rig.Head.Right * (hand.IsLeft ? -k_spread : k_spread) : Vector3.Zero,
        }, WantedButtons(hand), m_keys.HalfPull.IsHeld ? k_halfPull : 1);
        if (m_keys.MoveThing is { Notches: not 0 } or { IsHeld: true } || m_keys.SizeThing.IsHeld || m_keys.TurnThing.IsHeld || m_keys.TurnWrist.IsHeld)
            TrackerOf(controls.Node)?.Hum();

        if (BodyPartOf(controls)?.GetHandUI() is { } menu)
        {
            menu.StaysInView = true;
            // Before what one draws it would be in the way.
            menu.IsHidden = !IsThumbOnMenu
                && (Tool is not null || controls.Held is not null || aim.IsOnWidget || menu.GetCHUI()?.OnlyDeed is not null);
            menu.Pointed = aim.IsOnThing ? aim.Hit!.GetAbove<Interactible>()?.GetBeacon()?.WorldBounds : null;
        }
        ThumbControls.Update(hand, m_input, m_keys, m_isThumbPress, delta);
        hand.IsLedByMouse = !controls.IsReaching || controls.IsGliding;
        // The key counts once, also for two hands.
        hand.Set(HandButtons.Menu, m_keys.MainMenu.IsHeld && !m_rig.HasBareHands && controls == MenuHand);
        hand.Set(HandButtons.Cancel, m_keys.Cancel.IsHeld);
        PressMenu(controls, aim, delta);
    }

    /// <summary>By the mouse, or on the pad of a phone.</summary>
    private bool IsThumbOnMenu => m_keys.HandMenu.IsHeld || m_rig.Phone.Touch is not null;

    /// <summary>On the way from a thing to its card, others count only after a moment.</summary>
    private Aim FindAim()
    {
        if (IsMouseElsewhere)
            return Aim.Find(World, m_restedAt);
        Aim aim = Aim.Find(World, m_input.Position);
        SceneObject? thing = aim.IsOnThing ? aim.Hit!.GetAbove<NetworkObject>()?.SceneObject : null;
        bool isOther = thing is null || thing != m_restedOn;
        if (isOther && m_restedOn.IsAlive() && m_cardPointer.IsOnWay && !aim.IsOnWidget && !HasMenu(MenuHand.Node))
            return Aim.Find(World, m_restedAt);
        if (!isOther || m_stillFrames >= k_framesToFocus || m_input.PressedKey != Key.None)
            (m_restedAt, m_restedOn) = (m_input.Position, thing);
        return aim;
    }

    /// <summary>A hand that keeps still shows its menu to the other one, which points wherever the mouse does.</summary>
    private void ShowRestingMenu(HandControls hand)
    {
        if (!hand.IsLatched || BodyPartOf(hand)?.GetHandUI() is not { } menu)
            return;
        Ray ray = Aim.FindRay(World, m_input.Position * 2 - Vector2.One);
        menu.IsHidden = Vector3.Cross(ray.Direction, hand.Hand.Pose.Position - ray.Origin).Length() > k_nearHand;
        menu.Pointed = null;
    }

    /// <summary>Not every device has a key for the middle of the menu, or a touchpad: F and a click there press it on all.</summary>
    private void PressMenu(HandControls hand, in Aim aim, float delta)
    {
        // Once, also for two hands.
        if (hand != MenuHand || BodyPartOf(hand) is not { } part)
            return;
        // What is held is moved from there.
        bool isClicked = m_isThumbPress && m_input.PressedKey == Key.MouseLeft && hand.Held is null && !part.GetTouchpad(out _);
        bool isKeyDown = m_keys.ThingMenu.WentDown && !m_isClosingKey;
        if (isKeyDown && hand.Held is not null && HandMenuOf(hand.Node) is EditModeHandUIWindow menu && menu.IsTargettingBeaconWithOptions())
        {
            OpenMenuOfHeld(menu);
            return;
        }
        if (isClicked || isKeyDown)
            (m_menuPressLeft, m_menuPressedAt) = (k_longestSearch, IsMouseElsewhere ? m_restedAt : m_input.Position);
        if (m_menuPressLeft <= 0)
            return;
        // A hand that comes from a widget finds a thing a little later than the mouse.
        bool isThere = HasMenu(hand.Node) || hand.Held is not null || !aim.IsOnThing || HandControls.HasFound(aim.Hit!, TrackerOf(hand.Node));
        m_menuPressLeft = isThere ? 0 : m_menuPressLeft - delta;
        if (m_menuPressLeft <= 0)
            part.SimulateAction(BPAction.SecondarySelect);
    }

    /// <summary>It is put down there. What the middle of the menu does with it, other keys do here.</summary>
    private void OpenMenuOfHeld(EditModeHandUIWindow menu)
    {
        menu.ShowBeaconContextMenuPressed();
        m_input.ReleaseAll();
        MenuHand.Reset();
        Drive(m_driven);
    }

    /// <summary>One hand may press the menu of the other.</summary>
    internal bool IsOnRestingHand(SceneObject part) => IsOnMenu(m_left, part) || IsOnMenu(m_right, part);

    private static bool IsOnMenu(HandControls hand, SceneObject part) =>
        hand.IsLatched && HandMenuOf(hand.Node) is { } menu && part.IsBelow(menu.SceneObject);

    private static HandUIWindow? HandMenuOf(BPNode node) => BodyPartOf(node)?.GetHandUI()?.GetCHUI();

    private static BodyPart? BodyPartOf(HandControls hand) => BodyPartOf(hand.Node);

    internal static BodyPart? BodyPartOf(BPNode node) => PlayerManager.Instance.GetLocalPlayer().OrNull()?.GetBodyPart(node);

    private static BeaconTrackerEdit? TrackerOf(BPNode hand) => BeaconTrackerManager.Instance.FindTracker(hand) as BeaconTrackerEdit;

    private HandButtons WantedButtons(SimulatedHand hand)
    {
        HandButtons wanted = HandButtons.None;
        if (m_input.IsHeld(Key.MouseLeft) && !m_isThumbPress && !m_isClosingPress && !hand.IsTouching && !IsMouseElsewhere)
            wanted |= HandButtons.Select;
        if (m_keys.Grab.IsHeld || Tool is { IsGrabbing: true })
            wanted |= HandButtons.Grab;
        return wanted;
    }

    /// <summary>In notches of the wheel.</summary>
    private float FindPush(HandControls hand, float delta)
    {
        // Whoever leaves the room is still seen holding what they held, but has no tracker any more.
        float byMenu = hand.Held is not null && TrackerOf(hand.Node) is { } tracker ? tracker.WantedPush : 0;
        return m_keys.MoveThing.Notches + m_keys.MoveHand.Notches + (m_keys.MoveThing.Axis + byMenu) * k_push * delta;
    }

    private Quaternion? FindWristTurn(bool isBoth, float delta)
    {
        // The side that one sees goes where the arrow points.
        if (m_keys.TurnThing.IsHeld)
            return Rotation.FromEuler(0, -m_keys.TurnThing.Axis * k_turn * delta, 0);
        if (m_keys.TurnWrist.IsHeld)
            return Rotation.FromEuler(-m_input.Way.Y * k_wristTurn, m_input.Way.X * k_wristTurn, -m_input.Wheel * k_wristRoll);
        // With both hands on one thing the wheel turns the line between them.
        return isBoth && m_input.Wheel != 0 ? Rotation.FromEuler(0, 0, -m_input.Wheel * k_wristRoll) : null;
    }
}
