/*
 * Turns a pressed key into a change of which hands are driven and how. ReadInput calls OnKey once
 * a frame at most, after the events are taken and before head, pad and hands are updated, so a key
 * takes effect in that same frame. Drive settles which hands are raised from m_driven and their
 * latches, and Mode words the result for the overlay.
 */
using Platform.Input;
using Platform.Xr;

namespace Brelun.Xr;

public sealed partial class DeskControls
{
    private void OnKey(Key key)
    {
        switch (key)
        {
            case Key.F1: m_isHelpShown = !m_isHelpShown; return;
            // This choice holds until a toy is connected or let go, when FollowToy sets it anew.
            case Key.F2: m_isGamepad = !m_isGamepad; return;
            case Key.F3: ToggleHandTracking(); return;
            case Key.F5: HeadControls.Recentre(m_rig); return;
            case Key.F11: m_input.IsFullScreen = !m_input.IsFullScreen; return;
            case Key.Escape: LetGo(); return;
        }
        // The keys below double as pad keys, so only those above work meanwhile, F2 and Escape
        // among them to get out.
        if (m_isGamepad)
            return;
        switch (key)
        {
            case Key.D1: Drive(Driven.Left); break;
            case Key.D2: Drive(Driven.Right); break;
            case Key.D3: Drive(Driven.Both); break;
            case Key.D0: Drive(Driven.None); break;
            // Both get the opposite of the right hand's value, so they can't differ afterwards.
            case Key.V: m_left.IsReaching = m_right.IsReaching = !m_right.IsReaching; break;
            case Key.P: m_isPoking = !m_isPoking; break;
            case Key.L: Latch(); break;
            // With both hands or none driven, the right one acts.
            case Key.Tab when m_rig.HasBareHands: BodyPartOf(m_driven == Driven.Left ? m_left : m_right)?.SimulateAction(BPAction.Menu); break;
        }
    }

    private void Drive(Driven driven)
    {
        // Set first, since IsDriven reads it below.
        m_driven = driven;
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
        {
            // Driving a hand again ends its latch. After 1, L, 2 the left hand stays up latched; 1
            // then frees it and lowers the right.
            hand.IsLatched &= !IsDriven(hand);
            if (!IsDriven(hand) && !hand.IsLatched)
                hand.Reset();
        }
        // One hand at a time is easiest to follow; a latched one stays up with what it holds.
        m_rig.Left.IsRaised = IsDriven(m_left) || m_left.IsLatched;
        m_rig.Right.IsRaised = IsDriven(m_right) || m_right.IsLatched;
    }

    /// <summary>Changes between bare hands and controllers.</summary>
    private void ToggleHandTracking()
    {
        if (!BodyPartManager.Instance.HandTrackingCanBeToggled())
            return;
        bool isEnabled = !GameSettings.Instance.GetHandTrackingEnabled();
        m_rig.HasBareHands = isEnabled;
        GameSettings.Instance.SetHandTrackingEnabled(isEnabled);
        BodyPartManager.Instance.SetHandTrackingEnabled(isEnabled);
    }

    private void Latch()
    {
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
            if (IsDriven(hand))
                hand.IsLatched = !hand.IsLatched;
    }

    private void LetGo()
    {
        m_isGamepad = false;
        m_input.ReleaseAll();
        m_left.Reset();
        m_right.Reset();
        // The same choice again, to work out anew which hands are raised.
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
            string way = m_isGamepad ? "aiming. Keys drive: W A S D and arrows are the sticks, R and F the pedals, Space jumps, Tab leaves" : IsPoking ? "poking" : m_right.IsReaching ? "reaching" : "aiming";
            return new ControlsMode(hand, way, Kept(m_left), Kept(m_right));

            static HandButtons? Kept(HandControls hand) => hand.IsLatched ? hand.Hand.Buttons : null;
        }
    }
}
