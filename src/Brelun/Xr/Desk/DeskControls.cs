using Platform.Input;
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>
/// Lets a person at mouse and keyboard move the simulated head and hands. Events are taken in their order, and a
/// frame takes no more than one press or release: so the hand points where the mouse was at that press, and no press
/// is over before anyone saw it. A world without it is used by a script or a test.
/// </summary>
public sealed partial class DeskControls : Singleton<DeskControls>
{
    private readonly HeadControls m_head = new();
    private DeskInput m_input = null!;
    private SimulatedRig m_rig = null!;
    private ControlsOverlay m_overlay = null!;
    private HandControls m_left = null!;
    private HandControls m_right = null!;

    private Driven m_driven = Driven.Right;
    private bool m_wantedGamepad;
    private bool m_isGamepad;
    private bool m_isPoking;
    private bool m_isHelpShown;

    private enum Driven { None, Left, Right, Both }

    protected override void OnCreated()
    {
        (m_input, m_rig) = (World.Desk, World.Xr.Rig);
        m_overlay = new ControlsOverlay(World);
        m_left = new HandControls(m_rig.Left);
        m_right = new HandControls(m_rig.Right);
        HeadControls.Recentre(m_rig);
        World.ReadingInput.Add(ReadInput, order: -10);
    }

    protected override void OnDestroyed()
    {
        World.ReadingInput.Remove(ReadInput);
        m_overlay.Remove();
    }

    /// <summary>The mouse turns or slides something.</summary>
    private bool IsPointerBusy => m_input.IsHeld(MouseButton.Right) || IsKeyFree(Key.LeftAlt) || IsKeyFree(Key.R);

    private void ReadInput()
    {
        float delta = World.Clock.Delta;
        Pose headBefore = m_rig.Head;
        TakeEvents();
        if (m_input.PressedKey != Key.None)
            OnKey(m_input.PressedKey);
        FollowToy();
        m_input.IsPointerHeld = IsPointerBusy;

        m_head.Update(m_rig, m_input, walks: !m_isGamepad, delta);
        PadKeys.Update(m_rig.Gamepad, m_input, withKeys: m_isGamepad);
        UpdateHand(m_left, headBefore, delta);
        UpdateHand(m_right, headBefore, delta);
        m_overlay.Update(Mode, m_isHelpShown);
    }

    private void TakeEvents()
    {
        m_input.BeginFrame();
        while (m_input.TryPeek(out DeskEvent e))
        {
            if (e is { Kind: DeskEventKind.ButtonDown, Button: MouseButton.Left } && MustWait(e))
                break;
            m_input.Skip();
            if (!TakeAsText(e))
                m_input.Take(e);
            if (e.IsEdge)
                break;
        }
        m_input.MovePointer();
        NoteStillness();
    }

    private bool TakeAsText(in DeskEvent e)
    {
        switch (e.Kind)
        {
            case DeskEventKind.File:
                World.DropFile(e.Text!);
                return true;
            case DeskEventKind.Text:
                World.Text.Type(e.Text!);
                return true;
            case DeskEventKind.KeyRepeat or DeskEventKind.KeyDown when World.Text.Receiver is not null && !IsFunctionKey(e.Key):
                if (TextKeyOf(e.Key) is { } key)
                    World.Text.Press(key);
                return true;
            default:
                return e.Kind == DeskEventKind.KeyRepeat;
        }
    }

    private static bool IsFunctionKey(Key key) => key is >= Key.F1 and <= Key.F12 or Key.LeftAlt;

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
        Key.Escape => TextKey.Escape,
        _ => null,
    };

    /// <summary>Whoever begins to drive a toy gets the keys for it, and back when it ends.</summary>
    private void FollowToy()
    {
        bool drives = GameManager.Instance.m_localConnectedToy.IsAlive();
        if (drives != m_wantedGamepad)
            m_isGamepad = m_wantedGamepad = drives;
    }
}
