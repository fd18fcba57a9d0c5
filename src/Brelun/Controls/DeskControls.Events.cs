using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

/// <summary>Takes what the window tells, in its order.</summary>
public sealed partial class DeskControls
{
    /// <summary>Seconds that a press waits at the most.</summary>
    private const float k_longestWait = 0.12f;

    /// <summary>Seconds that a pressed field may take to be ready.</summary>
    private const float k_longestOpening = 1;

    /// <summary>Seconds between two letters. Who has typed on for less hasn't read the question that came up meanwhile.</summary>
    private const float k_pauseOfTyping = 1;

    /// <summary>Frames of a still pointer within which widgets change focus.</summary>
    private const int k_framesToFocus = 6;

    /// <summary>Parts of the window that a press goes at least to be no click.</summary>
    private const float k_shortestDrag = 0.03f;

    private Vector2 m_pressedAt;

    /// <summary>What the mouse met where the button was pressed. The hand's own ray may meet another part of a hollow button.</summary>
    private SceneObject? m_pressedOn;

    private double m_pressedWhen = double.MinValue;

    /// <summary>The field that was pressed, and is about to take what is typed.</summary>
    private UIInputTextField? m_pressedField;

    private Vector2? m_stoppedTypingAt;

    /// <summary>When the last letter was typed, unless the text was ended since.</summary>
    private double m_lastLetter = double.MinValue;

    /// <summary>Where the mouse was when a letter was typed into a field. There its mark would lie on the text.</summary>
    private Vector2? m_typedAt;

    /// <summary>A press waits until the hand has let go of what it had before.</summary>
    private bool m_isHurried;

    private Vector2 m_lastPosition;
    private int m_stillFrames;
    private float m_waited;

    private void TakeEvents()
    {
        m_input.BeginFrame();
        m_isHurried = false;
        while (m_input.TryPeek(out DeskEvent e))
        {
            m_pad.GiveWayTo(e, m_driven);
            e = m_keyPointer.Translate(e, m_toy.HasKeys);
            bool isPress = e is { Kind: DeskEventKind.ButtonDown, Key: Key.MouseLeft };
            if (m_cardPointer.Take(e, IsCarrying) || isPress && (HasLostItsAim(e) || LosesThing(e)))
            {
                m_input.Skip();
                break;
            }
            if (isPress && MustWait(e) || AwaitsField && IsForField(e) || e.Kind == DeskEventKind.KeyUp && m_toy.IsUnseen(e.Key, World.Clock))
                break;
            m_input.Skip();
            if (isPress)
                NotePress(Aim.Find(World, e.Position));
            if (e is { Kind: DeskEventKind.ButtonUp, Key: Key.MouseLeft })
                NoteRelease(e.Position);
            if (e.Kind == DeskEventKind.KeyDown)
            {
                m_input.EndMove();
                m_cards.NoteKey(e.Key);
                m_toy.NoteKey(World.Clock);
                BeginTyping(e.Key);
            }
            if (!TakeAsText(e))
                m_input.Take(e);
            if (e.Key == Key.MouseLeft)
                NoteDrag(e.Kind == DeskEventKind.ButtonUp);
            if (e.IsEdge)
                break;
        }
        if (World.Text.Receiver is not null)
            m_pressedField = null;
        World.Text.IsAwaited = AwaitsField || IsAtField;
        World.Text.IsExpected = World.Find<I_HasMainField>() is not null;
        m_input.MovePointer();
        m_cardPointer.Follow((IsCarrying ? m_keys.SizeThing : m_keys.ThingMenu).Keys[0], IsCarrying, World.Clock.Delta);
        NoteStillness();
    }

    /// <summary>A pressed field is about to take what is typed. Not for ever: the press may have slid off it.</summary>
    private bool AwaitsField => World.Text.Receiver is null && m_pressedField.IsAlive() && World.Clock.Time - m_pressedWhen < k_longestOpening;

    /// <summary>The hand points at a field. Where a machine stalls, press and letters come together.</summary>
    private bool IsAtField => UIInputManager.Instance.GetFocusedElement(MenuHand.Node).OrNull()?.GetAbove<UIInputTextField>() is not null;

    private static bool IsForField(in DeskEvent e) => e.Kind is DeskEventKind.KeyDown or DeskEventKind.KeyRepeat or DeskEventKind.Text;

    /// <summary>Whether a press is the second half of a double click whose button has gone: it does nothing to what came into its place.</summary>
    private bool HasLostItsAim(in DeskEvent press) =>
        IsSecondHalf(press) && m_pressedOn.IsHeld() && m_pressedOn.OrNull()?.IsActiveInHierarchy != true;

    /// <summary>Whether a press is the second one of a double click.</summary>
    private bool IsSecondHalf(in DeskEvent press)
    {
        const float shake = 0.01f;
        return World.Clock.Time - m_pressedWhen < WaysOut.k_doubleClick && Vector2.Distance(m_pressedAt, press.Position) < shake;
    }

    /// <summary>Whether a press on a window would put down behind it what a click keeps in the hand. That stays there.</summary>
    private bool LosesThing(in DeskEvent press)
    {
        if (MenuHand is not { KeepsThing: true, Held: { IsNew: false, IsSolid: true } held } || !Aim.Find(World, press.Position).IsOnWidget)
            return false;
        // Below a window there may be room for its feet alone.
        if (MenuHand.LandingBox is { } spot
            && GameCamera.main.ToViewport(spot.Center + held.FindBox().Extents.Y * Vector3.UnitY) is var seen
            && !Aim.Find(World, new Vector2(seen.X, seen.Y)).IsOnWidget)
            return false;
        FloatingTextManager.Instance.DisplayAnswer("It would be behind the window");
        return true;
    }

    /// <summary>
    /// Whether a press has to wait: until the hand has let go of what it had before, and on a widget until the pointer has rested
    /// there, or else the one before it would be pressed.
    /// </summary>
    private bool MustWait(in DeskEvent press)
    {
        if (m_input.IsPointerHeld || IsMouseElsewhere)
            return false;
        Aim aim = Aim.Find(World, press.Position);
        if (!IsSecondHalf(press) && MenuHand.MustLetGoBefore(aim.Hit))
            return m_isHurried = true;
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

    private void NotePress(in Aim aim)
    {
        (m_isClosingPress, m_pressedOn, m_pressedWhen, m_lastLetter) = (false, aim.Hit, World.Clock.Time, double.MinValue);
        m_pressedField = IsMouseElsewhere ? null : aim.Hit.OrNull()?.GetAbove<UIInputTextField>();
        if (IsMouseElsewhere)
            return;
        UIManager.Instance.AwaitedField = null;
        (World.Text.Receiver as UIKeyboard)?.NotePress(aim.Hit);
        m_isClosingPress = !m_keys.HandMenu.IsHeld && m_open.TakePress(aim.Hit, World.Clock.Time) && !aim.IsOnWidget;
        // The trigger of a hand is a pedal of the toy, too: nobody who reaches for something with the mouse wants to drive off.
        m_isClosingPress |= m_toy.IsDriven && !m_open.IsAsking;
    }

    /// <summary>Lets a button do nothing that the pressing mouse has left. A slider goes along with it.</summary>
    private void NoteRelease(Vector2 place)
    {
        if (m_input.IsPointerHeld || IsMouseElsewhere)
            return;
        Aim aim = Aim.Find(World, place);
        if (aim.Hit != m_pressedOn && !IsDragged(m_left) && !IsDragged(m_right))
            LeaveWidgetsBut(aim.Hit);

        bool IsDragged(HandControls hand) => UIInputManager.Instance.LeadsSlider(hand.Node, aim.Ray, out _);
    }

    /// <summary>
    /// Takes the hands off all widgets but one. A focus outlasts short misses, also on the bare parts of a window: a
    /// press there would still count.
    /// </summary>
    private void LeaveWidgetsBut(SceneObject? pointedAt)
    {
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
            if (IsDriven(hand) && !hand.IsLatched && UIInputManager.Instance.GetFocusedElement(hand.Node) != pointedAt)
                UIInputManager.Instance.LeaveWidget(hand.Node);
    }

    /// <summary>Tells the hands whether a press is a drag. On a machine that stalls, a whole one may take no longer than a click.</summary>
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
        if (m_typedAt is not null && (m_typedAt != m_input.Position || World.Text.Receiver is null))
            HideMark(null);
        m_stillFrames = m_input.Position == m_lastPosition ? m_stillFrames + 1 : 0;
        m_lastPosition = m_input.Position;
        if (m_input.IsHeld(Key.MouseLeft))
            m_waited = 0;
    }

    /// <summary>Opens a field when somebody types for it, who then doesn't want to walk.</summary>
    private void BeginTyping(Key key)
    {
        bool isFree = World.Text is { IsExpected: true, Receiver: null } && !m_input.HasCtrl && !m_toy.HasKeys && !m_rig.HasBareHands && !IsMouseElsewhere && !IsCarrying;
        if (isFree && key is >= Key.A and <= Key.D0 && !m_keys.Walk.IsHeld && FindFieldToOpen() is { LooksOff: false } field)
            UIManager.Instance.ConnectKeyboardTo(field);
    }

    /// <summary>The field that waits for letters, or the main one of the page that the mouse points at, unless Esc has just ended that.</summary>
    private UIInputTextField? FindFieldToOpen()
    {
        if (UIManager.Instance.AwaitedField.OrNull() is { SceneObject.IsActiveInHierarchy: true } awaited)
            return awaited;
        if (m_input.Position == m_stoppedTypingAt)
            return null;
        return Aim.Find(World, m_input.Position).Hit.OrNull()?.GetAbove<UIWindow3D>()?.SceneObject.GetBelow<I_HasMainField>().OrNull()?.MainField;
    }

    private bool TakeAsText(in DeskEvent e)
    {
        switch (e.Kind)
        {
            case DeskEventKind.File:
                World.DropFile(e.Text!, e.Position);
                return true;
            case DeskEventKind.Text:
                World.Text.Type(e.Text!);
                return true;
            case DeskEventKind.KeyRepeat or DeskEventKind.KeyDown when World.Text.Receiver is not null && !IsNeverText(e.Key) && !PassesField(e.Letter):
                NoteLetter(e.Key);
                HideMark(m_input.Position);
                if (TextKeyOf(e.Key) is { } key)
                    World.Text.Press(key);
                return true;
            case DeskEventKind.KeyDown when m_open.IsAsking && World.Clock.Time - m_lastLetter < k_pauseOfTyping:
                NoteLetter(e.Key);
                return true;
            default:
                return e.Kind == DeskEventKind.KeyRepeat;
        }
    }

    private void HideMark(Vector2? place)
    {
        m_typedAt = place;
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
            BodyPartOf(hand)?.GetCursor().OrNull()?.SetMarkVisible(place is null);
    }

    private void NoteLetter(Key key) => m_lastLetter = key is Key.Enter or Key.PadEnter or Key.Escape ? double.MinValue : World.Clock.Time;

    private static bool IsNeverText(Key key) => key is >= Key.F1 and <= Key.F12 or Key.Escape or Key.LeftControl or Key.RightControl;

    /// <summary>Whether a letter is not for the field that is typed into: Ctrl+Z takes nothing back in an empty one, but it may in the room.</summary>
    private bool PassesField(Key letter) => letter == Key.Z && m_input.HasCtrl && IsFieldEmpty;

    private bool IsFieldEmpty => World.Text.Receiver is UIKeyboard { IsFieldEmpty: true };

    private static TextKey? TextKeyOf(Key key) => key switch
    {
        Key.Enter or Key.PadEnter => TextKey.Enter,
        Key.Backspace => TextKey.Backspace,
        Key.Delete => TextKey.Delete,
        Key.Left => TextKey.Left,
        Key.Right => TextKey.Right,
        Key.Up => TextKey.Up,
        Key.Down => TextKey.Down,
        Key.Home => TextKey.Home,
        Key.End => TextKey.End,
        Key.Tab => TextKey.Tab,
        _ => null,
    };
}
