using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

/// <summary>Gives the hands to who takes up a game controller, and then looks to point. Mouse and keys take them back.</summary>
/// <param name="drive">Changes which hands the mouse drives.</param>
internal sealed class PadControls(DeskInput input, ToyControls toy, Action<DrivenHands> drive)
{
    private const float k_leastStick = 0.2f;

    private GamepadButtons m_buttonsBefore;

    /// <summary>Buttons that have done their work here, and do no other until they are let go.</summary>
    private GamepadButtons m_spentButtons;

    /// <summary>The hands that the mouse drove before a game controller took over.</summary>
    private DrivenHands? m_handsBefore;

    /// <param name="mayBringBack">What was removed, by the button that has nothing else to do.</param>
    internal void Follow(DrivenHands driven, bool mayBringBack)
    {
        SimulatedGamepad pad = input.Gamepad;
        GamepadButtons pressed = pad.Buttons & ~m_buttonsBefore;
        m_buttonsBefore = pad.Buttons;
        m_spentButtons &= pad.Buttons;
        bool isUsed = pad.Buttons != 0 || IsPushed(pad.LeftStick) || IsPushed(pad.RightStick) || pad.LeftTrigger + pad.RightTrigger > k_leastStick;
        input.HasGamepad |= isUsed;
        if (toy.IsDriven && (pressed & GamepadButtons.Start) != 0)
        {
            m_spentButtons |= GamepadButtons.Start;
            toy.Leave();
        }
        else if ((pressed & GamepadButtons.Back) != 0 && mayBringBack)
        {
            m_spentButtons |= GamepadButtons.Back;
            World.Current.Service<RemovedThings>().BringBackLatest();
        }
        else if (isUsed && !toy.IsDriven && driven != DrivenHands.None)
        {
            m_spentButtons |= pressed;
            m_handsBefore = driven;
            drive(DrivenHands.None);
        }
    }

    /// <summary>Gives the hands back when mouse or keys are used.</summary>
    internal void GiveWayTo(in DeskEvent e, DrivenHands driven)
    {
        if (!input.HasGamepad || e.Kind is DeskEventKind.KeyUp or DeskEventKind.ButtonUp or DeskEventKind.FocusLost
            || e.Kind == DeskEventKind.Move && !e.IsByMouse)
            return;
        input.HasGamepad = false;
        if (m_handsBefore is { } hands && driven == DrivenHands.None)
            drive(hands);
        m_handsBefore = null;
    }

    internal void TakeSpentFrom(SimulatedGamepad gamepad) => gamepad.Buttons &= ~m_spentButtons;

    /// <summary>The sticks, as far as they move the user and nothing else.</summary>
    /// <param name="isForThing">The left one moves what the user works on.</param>
    internal (Vector2 Walk, Vector2 Look) FindSteps(bool isForThing)
    {
        const GamepadButtons forThings = GamepadButtons.B | GamepadButtons.X | GamepadButtons.Y;
        SimulatedGamepad pad = input.Gamepad;
        isForThing |= (pad.Buttons & forThings) != 0;
        return (!isForThing && IsPushed(pad.LeftStick) ? pad.LeftStick : Vector2.Zero, Refine(pad.RightStick));
    }

    /// <summary>
    /// Makes small pushes of a stick smaller, to aim at small buttons: near the middle the view turns slowly, and ever
    /// faster up to where it follows the stick.
    /// </summary>
    private static Vector2 Refine(Vector2 stick)
    {
        const float still = 0.15f, even = 0.4f;
        float push = stick.Length(), share = MathF.Max(push - still, 0) / (even - still);
        return push >= even ? stick : stick.NormalisedOrZero() * (even * share * share);
    }

    private static bool IsPushed(Vector2 stick) => stick.Length() > k_leastStick;
}

/// <summary>What the mouse drives. Without hands one looks to point.</summary>
internal enum DrivenHands { None, Left, Right, Both }
