using Brelun.Startup;
using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

public sealed partial class DeskControls
{
    private const string k_isLeftHanded = "Desk_LeftHand";

    /// <summary>Seconds after the start in which the user is told what is special about the chosen device.</summary>
    private const float k_timeToRead = 30;

    private readonly LookButton m_look = new();

    private void UseKeys()
    {
        FollowLook();
        if (m_keys.Help.WentDown)
            m_cards.ToggleHelp(DeviceFamilies.DescribeChosen(World));
        if (m_keys.Stop.WentDown)
            EndOneThing();
        if (m_keys.Answer.WentDown)
        {
            m_input.HasNoMouse = true;
            m_open.Accept();
        }
        if (m_keys.ThingMenu.WentDown)
            m_isClosingKey = !HasMenu(m_left.Node) && !HasMenu(m_right.Node) && m_open.LeaveNewest(WayOutOf.Menu);
        if (m_keys.Gamepad.WentDown)
            m_toy.HasKeys = !m_toy.HasKeys;
        if (m_keys.HandTracking.WentDown)
            ToggleHandTracking();
        if (m_keys.PutBack.WentDown)
            m_stuck.PutBack();
        if (m_keys.BringBack.WentDown)
            World.Service<RemovedThings>().BringBackLatest();
        if (m_keys.Restart.WentDown)
        {
            HeadControls.Recentre(m_rig);
            GameCamera.Instance.Stabilizer?.Face(m_rig.Head.Rotation);
            After(0, MainMenuManager.Instance.BringWindowAlong);
        }
        if (m_keys.EndFilm.WentDown && GameCamera.Instance is { IsCapturing: true } camera)
            camera.ToggleVideoCapture();
        if (m_keys.FullScreen.WentDown)
            m_input.IsFullScreen = !m_input.IsFullScreen;

        if (m_keys.ChooseHand.WentDown)
        {
            Drive(m_keys.ChooseHand.Axis < 0 ? DrivenHands.Left : m_keys.ChooseHand.Axis > 0 ? DrivenHands.Right : DrivenHands.Both);
            if (m_driven != DrivenHands.Both)
                World.Data.Preferences.Set(k_isLeftHanded, m_driven == DrivenHands.Left ? 1 : 0);
        }
        if (m_keys.LowerHands.WentDown)
            Drive(DrivenHands.None);
        if (m_keys.Reach.WentDown)
            m_reaches = !m_reaches;
        if (m_keys.Keep.WentDown)
            Latch();
        if (m_keys.MainMenu.WentDown)
            m_keyPointer.GoToMainMenu();
        if (m_keys.MainMenu.WentDown && (m_rig.HasBareHands || m_driven == DrivenHands.None))
            BodyPartOf(m_driven == DrivenHands.None ? BPNode.CenterEye : MenuHand.Node)?.SimulateAction(BPAction.Menu);
    }

    /// <summary>Lets a click of the button that looks around do what F does to the thing there. Beside a text field it leaves that first.</summary>
    private void FollowLook()
    {
        if (!m_look.Update(m_keys.Look, m_input.Way, IsMouseElsewhere))
            return;
        Aim aim = Aim.Find(World, m_input.Position);
        if (World.Text.Receiver is UIKeyboard keyboard)
        {
            keyboard.NotePress(aim.Hit);
            m_allKeys.Read(m_input, m_applies);
        }
        // Between the legs of a horse the hand still has that as its target.
        if (!m_keys.ThingMenu.IsOn || !aim.IsOnThing && TrackerOf(MenuHand.Node)?.GetTargetBeacon() is null)
            return;
        m_input.Send(new DeskEvent(DeskEventKind.KeyDown) { Key = m_keys.ThingMenu.Keys[0] });
        m_input.Send(new DeskEvent(DeskEventKind.KeyUp) { Key = m_keys.ThingMenu.Keys[0] });
    }

    /// <summary>What was removed can be brought back by a key, as no card in the room offers it any more.</summary>
    private bool CanBringBack => !m_toy.IsDriven && Tool is null && (World.Text.Receiver is null || IsFieldEmpty) && World.Service<RemovedThings>().IsLeftToKeys;

    private HandControls MenuHand => m_driven == DrivenHands.Left ? m_left : m_right;

    /// <summary>Presses the gamepad of who looks to point: the mouse button selects, and F opens menus of things.</summary>
    private void PressForGaze()
    {
        if (m_driven != DrivenHands.None || m_toy.HasKeys)
            return;
        if (m_input.IsHeld(Key.MouseLeft))
            m_rig.Gamepad.Buttons |= GamepadButtons.A;
        if (m_keys.ThingMenu.IsHeld && !m_isClosingKey)
            m_rig.Gamepad.Buttons |= GamepadButtons.Back;
    }

    /// <summary>Ends one of the things that go on, the nearest.</summary>
    private void EndOneThing()
    {
        if (m_cards.HideHelp())
            return;
        if (World.Text.Receiver is not null)
        {
            m_stoppedTypingAt = m_input.Position;
            World.Text.Press(TextKey.Escape);
        }
        else if (m_toy.IsDriven)
        {
            if (!m_allKeys.GiveUp())
                m_toy.Leave();
        }
        else if (m_open.LeaveNewest(WayOutOf.Question) || m_allKeys.GiveUp() || LetGoOfThings())
            return;
        else if (m_toy.HasKeys)
            m_toy.HasKeys = false;
        else if (HasOddHands)
            PointAgain();
        else if (!m_open.LeaveNewest(WayOutOf.Window) && MainMenuManager.Instance.IsPanelHidden)
            MainMenuManager.Instance.MenuButtonPressed(MenuHand.Node);
    }

    /// <summary>The mouse doesn't do what most people expect. One key is enough for that, also by accident.</summary>
    private bool HasOddHands => m_reaches || m_driven is DrivenHands.None or DrivenHands.Both;

    private void PointAgain()
    {
        m_reaches = false;
        Drive(World.Data.Preferences.Get(k_isLeftHanded, 0) != 0 ? DrivenHands.Left : DrivenHands.Right);
    }

    /// <summary>Whether a hand shows a menu, which F closes by the hand's own button.</summary>
    private static bool HasMenu(BPNode hand) => HandMenuOf(hand) is { HasContextMenu: true };

    private bool LetGoOfThings()
    {
        bool hadSomething = false;
        DrivenHands driven = Latched == DrivenHands.None ? m_driven : Latched;
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
            // A window may hold the thing for the hand.
            if (hand.IsLatched || TrackerOf(hand.Node)?.Held is not null)
            {
                hadSomething = true;
                if (!hand.IsLatched && hand.PutDown(m_cardPointer.IsAtOwnKey ? m_restedAt : PointedAt))
                    continue;
                TrackerOf(hand.Node)?.StopTargettingBeacon();
                hand.Reset();
            }
        if (!hadSomething)
            return false;
        m_input.ReleaseAll();
        Drive(driven);
        return true;
    }

    private void Drive(DrivenHands driven)
    {
        m_driven = driven;
        foreach (HandControls hand in (ReadOnlySpan<HandControls>)[m_left, m_right])
        {
            hand.IsLatched &= !IsDriven(hand);
            if (!IsDriven(hand) && !hand.IsLatched)
                hand.Reset();
        }
        m_carriedAt = MenuHand.EndsAt ?? m_carriedAt;
        // One hand at a time is easiest to follow; a latched one stays up with what it holds.
        m_rig.Left.IsRaised = IsDriven(m_left) || m_left.IsLatched;
        m_rig.Right.IsRaised = IsDriven(m_right) || m_right.IsLatched;
    }

    /// <summary>Changes between bare hands and controllers.</summary>
    private void ToggleHandTracking()
    {
        // A question would go with the menus of the hands.
        if (m_open.IsAsking || !BodyPartManager.Instance.HandTrackingCanBeToggled())
            return;
        bool isEnabled = !GameSettings.Instance.GetHandTrackingEnabled();
        GameSettings.Instance.SetHandTrackingEnabled(isEnabled);
        BodyPartManager.Instance.SetHandTrackingEnabled(isEnabled);
    }

    /// <summary>Lets a hand keep what it holds while the mouse takes the other one, or comes back to it.</summary>
    private void Latch()
    {
        if (Latched != DrivenHands.None)
            Drive(Latched);
        else if (m_driven == DrivenHands.Both)
            // No hand is left for the mouse: not without need.
            m_left.IsLatched = m_right.IsLatched = IsCarrying;
        else if (m_driven != DrivenHands.None)
        {
            MenuHand.PutDown(PointedAt);
            MenuHand.IsLatched = true;
            m_input.ReleaseAll();
            Drive(m_driven == DrivenHands.Left ? DrivenHands.Right : DrivenHands.Left);
        }
    }

    private DrivenHands Latched => (m_left.IsLatched, m_right.IsLatched) switch
    {
        (true, true) => DrivenHands.Both,
        (true, false) => DrivenHands.Left,
        (false, true) => DrivenHands.Right,
        _ => DrivenHands.None,
    };

    private bool IsDriven(HandControls hand) => m_driven == DrivenHands.Both || m_driven == (hand.Hand.IsLeft ? DrivenHands.Left : DrivenHands.Right);

    private string DescribeMode()
    {
        List<string> words = m_modeWords;
        words.Clear();
        if (World.Clock.Time < k_timeToRead && DeviceFamilies.DescribeChosen(World) is { Length: > 0 } difference)
            words.Add(difference);
        if (m_driven != DrivenHands.Right)
            words.Add(m_driven switch { DrivenHands.Left => "Left hand", DrivenHands.Both => "Both hands", _ => "Look to point" });
        if (m_reaches)
            words.Add("Reaching");
        if (m_left.IsLatched)
            words.Add("Left hand keeps holding");
        if (m_right.IsLatched)
            words.Add("Right hand keeps holding");
        if (m_toy.HasKeys && !m_toy.IsDriven)
            words.Add("Keys act as gamepad");
        return words.Count > 0 ? string.Join(", ", words) : "Keys";
    }
}
