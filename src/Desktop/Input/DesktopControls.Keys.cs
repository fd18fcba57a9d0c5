/*
 * Handles the key that went down this frame and keeps track of which hands the mouse drives.
 * Drive, Latch and LetGo change that choice and the latches, which UpdateHand reads later in the
 * same frame, and Mode puts the result into words for the overlay. Keys that act while held are
 * read in UpdateHand instead.
 */
using Platform.Xr;
using SDL;
using static SDL.SDL_Scancode;

namespace Desktop.Input;

public sealed unsafe partial class DesktopControls
{
    private void OnKey(SDL_Scancode key)
    {
        // These work in gamepad mode too; otherwise F2 and Escape could not end it.
        switch (key)
        {
            case SDL_SCANCODE_F1: m_isHelpShown = !m_isHelpShown; return;
            case SDL_SCANCODE_F2: m_input.IsGamepad = !m_input.IsGamepad; return;
            case SDL_SCANCODE_F3: m_host.ToggleHandTracking(); return;
            case SDL_SCANCODE_F5: HeadControls.Recentre(m_rig); return;
            case SDL_SCANCODE_F11: m_window.IsFullScreen = !m_window.IsFullScreen; return;
            case SDL_SCANCODE_ESCAPE: LetGo(); return;
        }
        if (m_input.IsGamepad)
            return;
        switch (key)
        {
            case SDL_SCANCODE_1: Drive(Driven.Left); break;
            case SDL_SCANCODE_2: Drive(Driven.Right); break;
            case SDL_SCANCODE_3: Drive(Driven.Both); break;
            case SDL_SCANCODE_0: Drive(Driven.None); break;
            // Both hands take the opposite of the right one's value, so they agree afterwards.
            case SDL_SCANCODE_V: m_left.IsReaching = m_right.IsReaching = !m_right.IsReaching; break;
            case SDL_SCANCODE_P: m_isPoking = !m_isPoking; break;
            case SDL_SCANCODE_L: Latch(); break;
            case SDL_SCANCODE_TAB when m_rig.HasBareHands: m_host.PressMenu(m_driven == Driven.Left); break;
        }
    }

    private void Drive(Driven driven)
    {
        m_driven = driven;
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
        {
            // Choosing a latched hand frees it, while one not chosen stays latched. Latch the left
            // with L and press 2: it keeps its hold while the right is driven, until 1 or 3 takes
            // it back.
            hand.IsLatched &= !IsDriven(hand);
            if (!IsDriven(hand) && !hand.IsLatched)
                hand.Reset();
        }
        // One hand at a time is easiest to follow; a latched one stays up with what it holds.
        m_rig.Left.IsRaised = IsDriven(m_left) || m_left.IsLatched;
        m_rig.Right.IsRaised = IsDriven(m_right) || m_right.IsLatched;
    }

    /// <summary>
    /// Flips each driven hand by itself; with none driven nothing happens.
    /// </summary>
    private void Latch()
    {
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
            if (IsDriven(hand))
                hand.IsLatched = !hand.IsLatched;
    }

    private void LetGo()
    {
        // FollowHost reacts only to a change in the host's wish, so the gamepad stays off even if
        // the host still wants it.
        m_input.IsGamepad = false;
        m_input.ReleaseAll();
        m_left.Reset();
        m_right.Reset();
        // Choosing the same hands again ends their latches and sets anew which hands are raised.
        Drive(m_driven);
    }

    private bool IsDriven(HandControls hand) => m_driven == Driven.Both || m_driven == (hand.Hand.IsLeft ? Driven.Left : Driven.Right);

    private ControlsMode Mode
    {
        get
        {
            string hand = m_driven switch
            {
                Driven.Left => "Left hand",
                Driven.Right => "Right hand",
                Driven.Both => "Both hands",
                _ => "Gaze",
            };
            string way = m_input.IsGamepad ? "aiming. Keys drive: W A S D and arrows are the sticks, R and F the pedals, Space jumps, Tab leaves" : IsPoking ? "poking" : m_right.IsReaching ? "reaching" : "aiming";
            return new ControlsMode(hand, way, Kept(m_left), Kept(m_right));

            // Null means not latched, which differs from a latched hand that presses nothing.
            static HandButtons? Kept(HandControls hand) => hand.IsLatched ? hand.Hand.Buttons : null;
        }
    }
}
