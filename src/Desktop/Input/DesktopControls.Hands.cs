/*
 * Turns the mouse and the held keys into the pose, buttons and thumb of each simulated hand, once
 * a frame. UpdateHand does this for a driven hand that is not latched, and lets the others follow
 * the head. MustWait and NoteStillness share the fields below to hold back a left press on a
 * widget: TakeEvents asks the first before it takes such a press, and calls the second when the
 * frame's events are done.
 */
using Platform.Xr;
using SDL;
using static SDL.SDL_Scancode;

namespace Desktop.Input;

public sealed unsafe partial class DesktopControls
{
    /// <summary>Widgets change focus within so many frames of a still pointer.</summary>
    private const int k_framesToFocus = 6;

    /// <summary>
    /// Limits the wait when frames are slow: with a delta of 1/30 it runs out after four waits,
    /// before six still frames have passed.
    /// </summary>
    private const float k_longestWait = 0.12f;
    private const float k_halfPull = 0.4f;
    private const float k_pokeLength = 0.04f;
    private const float k_pokeSpeed = 0.5f;
    private const float k_spread = 0.09f;

    private Vector2 m_lastPosition;
    private int m_stillFrames;
    private float m_waited;

    /// <summary>A press on a widget waits until the pointer has rested there: else the one before it would be pressed.</summary>
    private bool MustWait(in ControlEvent press)
    {
        // A busy pointer is hidden and held in place, so there is nothing to wait for.
        if (m_input.IsPointerBusy)
            return false;
        // Away from widgets the press counts at once, but a widget that still has focus must lose
        // it first.
        if (!Aim.Find(m_world, m_host, press.Position).IsOn(m_host.InterfaceMask))
        {
            LeaveWidgets();
            return false;
        }
        bool isResting = m_stillFrames >= k_framesToFocus && press.Position == m_lastPosition;
        if (isResting || m_waited >= k_longestWait)
            return false;
        // The pointer goes to where the button was pressed and waits there.
        m_input.Take(press with { Kind = ControlKind.Move });
        // Adds up over the frames in which the same press stays at the head of the queue.
        m_waited += m_world.Clock.Delta;
        return true;
    }

    private void LeaveWidgets()
    {
        // A latched hand no longer follows the mouse, so it keeps its widget.
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
            if (IsDriven(hand) && !hand.IsLatched)
                m_host.LeaveWidget(hand.Hand.IsLeft);
    }

    private void NoteStillness()
    {
        m_stillFrames = m_input.Position == m_lastPosition ? m_stillFrames + 1 : 0;
        m_lastPosition = m_input.Position;
        // The press got through, so the next one may wait its full time again.
        if (m_input.IsHeld(MouseButton.Left))
            m_waited = 0;
    }

    private void UpdateHand(HandControls controls, Pose headBefore, float delta)
    {
        SimulatedHand hand = controls.Hand;
        // Both poses of the head are needed to carry the hand along with its movement.
        if (!IsDriven(controls) || controls.IsLatched)
        {
            controls.Follow(headBefore, m_rig.Head);
            return;
        }
        bool isBoth = m_driven == Driven.Both, hasThumb = !m_input.IsGamepad;
        bool mouseIsThumb = hasThumb && m_input.IsHeld(SDL_SCANCODE_LALT);
        Aim aim = Aim.Find(m_world, m_host, m_input.Position);
        // The pattern fails on null, so the aim changes only while the host leads a slider.
        if (m_host.LeadSlider(hand.IsLeft, aim.Ray) is var (slider, point))
            aim = aim with { Target = point, Hit = slider };
        // The wheel has one meaning at a time: it pushes only when FindWristTurn does not use it.
        // With both hands driven, Spread sets them 0.09 to either side.
        controls.Update(new HandInput
        {
            World = m_world,
            Host = m_host,
            Aim = aim,
            Head = m_rig.Head,
            Delta = delta,
            IsOnThing = aim.Hit is not null && m_host.CanTake(aim.Hit),
            HoldsThing = m_host.HoldsThing(hand.IsLeft),
            Push = isBoth || IsTurningWrist ? 0 : m_input.Wheel,
            WristTurn = FindWristTurn(isBoth),
            Spread = isBoth ? m_rig.Head.Right * (hand.IsLeft ? -k_spread : k_spread) : Vector3.Zero,
        }, WantedButtons(mouseIsThumb), m_input.IsHeld(SDL_SCANCODE_LCTRL) && !m_input.IsGamepad ? k_halfPull : 1);

        // In gamepad mode the thumb is let go, so that no earlier touch stays behind.
        if (hasThumb)
            ThumbControls.Update(hand, m_input, mouseIsThumb, delta);
        else
            ThumbControls.LetGo(hand);
        bool pokes = IsPoking && m_input.IsHeld(MouseButton.Left);
        // Goes out and back at the same speed: 0.04 at 0.5 takes 0.08 of the clock's time each
        // way.
        hand.Poke = Scalar.MoveTowards(hand.Poke, pokes ? k_pokeLength : 0, k_pokeSpeed * delta);
        // With bare hands Tab goes through OnKey to PressMenu instead.
        hand.Set(HandButtons.Menu, IsKeyFree(SDL_SCANCODE_TAB) && !m_rig.HasBareHands);
        hand.Set(HandButtons.SecondSelect, IsKeyFree(SDL_SCANCODE_F));
        hand.Set(HandButtons.Cancel, IsKeyFree(SDL_SCANCODE_X));
    }

    private bool IsPoking => m_isPoking && m_rig.HasBareHands;

    private bool IsTurningWrist => IsKeyFree(SDL_SCANCODE_R);

    /// <summary>
    /// In gamepad mode the same keys work the sticks and pedals, so the hands must not see them.
    /// </summary>
    private bool IsKeyFree(SDL_Scancode key) => !m_input.IsGamepad && m_input.IsHeld(key);

    private HandButtons WantedButtons(bool mouseIsThumb)
    {
        HandButtons wanted = HandButtons.None;
        if (m_input.IsHeld(MouseButton.Left) && !mouseIsThumb && !IsPoking)
            wanted |= HandButtons.Select;
        if (m_input.IsHeld(MouseButton.Middle) || IsKeyFree(SDL_SCANCODE_G))
            wanted |= HandButtons.Grab;
        return wanted;
    }

    /// <summary>
    /// Null means no turn is asked for. While R is held there is a turn even if the mouse rests.
    /// </summary>
    private Quaternion? FindWristTurn(bool isBoth)
    {
        if (IsTurningWrist)
            return Rotation.FromEuler(-m_input.Way.Y * 180, m_input.Way.X * 180, -m_input.Wheel * 10);
        // With both hands on one thing the wheel turns the line between them.
        return isBoth && m_input.Wheel != 0 ? Rotation.FromEuler(0, 0, -m_input.Wheel * 10) : null;
    }
}
