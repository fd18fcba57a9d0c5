using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

/// <summary>Who takes up a game controller looks to point. Mouse and keys give the hands back.</summary>
public sealed partial class DeskControls
{
    private const float k_leastStick = 0.2f;

    /// <summary>Heights of the window: a table that trembles is no hand.</summary>
    private const float k_leastMouse = 0.002f;

    private GamepadButtons m_buttonsBefore;

    /// <summary>They have done their work here, and do no other until they are let go.</summary>
    private GamepadButtons m_spentButtons;

    /// <summary>What a game controller took over from.</summary>
    private Driven? m_handsBefore;

    private void FollowGamepad()
    {
        SimulatedGamepad pad = m_input.Gamepad;
        GamepadButtons pressed = pad.Buttons & ~m_buttonsBefore;
        m_buttonsBefore = pad.Buttons;
        m_spentButtons &= pad.Buttons;
        if (BodyPartOf(BPNode.CenterEye)?.GetHandUI() is { } menu)
            menu.IsHidden = m_input.HasGamepad;
        bool isUsed = pad.Buttons != 0 || IsPushed(pad.LeftStick) || IsPushed(pad.RightStick) || pad.LeftTrigger + pad.RightTrigger > k_leastStick;
        m_input.HasGamepad |= isUsed;
        if (m_isDriving && (pressed & GamepadButtons.Start) != 0)
        {
            m_spentButtons |= GamepadButtons.Start;
            StopDriving();
        }
        else if ((pressed & GamepadButtons.Back) != 0 && CanBringBack && HandMenuOf(BPNode.CenterEye)?.OnlyDeed is null)
        {
            m_spentButtons |= GamepadButtons.Back;
            World.Service<RemovedThings>().BringBackLatest();
        }
        else if (isUsed && !m_isDriving && m_driven != Driven.None)
        {
            m_spentButtons |= pressed;
            m_handsBefore = m_driven;
            Drive(Driven.None);
        }
    }

    /// <summary>No card in the room offers it any more.</summary>
    private bool CanBringBack =>
        !m_isDriving && Tool is null && !IsEditing && World.Service<RemovedThings>().IsLeftToKeys;

    /// <summary>What the editor did is undone then.</summary>
    private static bool IsEditing => MainMenuManager.Instance.IsEditing;

    private void LeaveGamepad(in DeskEvent e)
    {
        if (!m_input.HasGamepad || e.Kind is DeskEventKind.KeyUp or DeskEventKind.ButtonUp or DeskEventKind.FocusLost
            || e.Kind == DeskEventKind.Move && e.Way.Length() < k_leastMouse)
            return;
        m_input.HasGamepad = false;
        if (m_handsBefore is { } hands && m_driven == Driven.None)
            Drive(hands);
        m_handsBefore = null;
    }

    /// <summary>The sticks, as far as they move the user and nothing else.</summary>
    private (Vector2 Walk, Vector2 Look) FindSteps()
    {
        const GamepadButtons forThings = GamepadButtons.B | GamepadButtons.X | GamepadButtons.Y;
        SimulatedGamepad pad = m_input.Gamepad;
        if (m_isGamepad || m_driven != Driven.None)
            return default;
        bool isForThing = Tool is not null || (pad.Buttons & forThings) != 0 || TrackerOf(BPNode.CenterEye)?.IsInteractingWithBeacon() == true;
        return (!isForThing && IsPushed(pad.LeftStick) ? pad.LeftStick : Vector2.Zero, IsPushed(pad.RightStick) ? pad.RightStick : Vector2.Zero);
    }

    private static bool IsPushed(Vector2 stick) => stick.Length() > k_leastStick;
}
