using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

/// <summary>Where the hands point, and what they do there.</summary>
public sealed partial class DeskControls
{
    /// <summary>How far a key pulls the trigger, from 0 to 1.</summary>
    private const float k_halfPull = 0.4f;

    /// <summary>Metres that two hands are moved apart from where the mouse is.</summary>
    private const float k_spread = 0.09f;

    /// <summary>Degrees in a second by which keys turn a held thing.</summary>
    private const float k_turn = 120;

    /// <summary>Natural steps in a second by which keys make a thing larger: twice as large after 0.9 s.</summary>
    private const float k_growth = 0.8f;

    /// <summary>Notches of the wheel in a second for which a key stands that pushes a thing.</summary>
    private const float k_push = 8;

    /// <summary>Degrees of the wrist for the mouse's way across the window's height, and for a notch of the wheel.</summary>
    private const float k_wristTurn = 180, k_wristRoll = 10;

    /// <summary>What the hand goes on pointing at while the mouse is elsewhere.</summary>
    private Vector2 m_restedAt = new(0.5f);
    private SceneObject? m_restedOn;

    /// <summary>Where in the window the carried thing and the mouse were a frame ago.</summary>
    private Vector2 m_carriedAt, m_mouseBefore;

    private void UpdateHand(HandControls controls, Pose headBefore, float delta)
    {
        if (!IsDriven(controls) || controls.IsLatched)
        {
            controls.Follow(headBefore, m_rig.Head);
            ShowRestingMenu(controls);
            return;
        }
        SimulatedHand hand = controls.Hand;
        controls.IsReaching = m_reaches || m_driven == DrivenHands.Both;
        Aim aim = FindAimOf(controls);
        controls.Touch(m_rig.HasBareHands && aim.IsOnWidget, m_input.IsHeld(Key.MouseLeft), delta);
        controls.Update(ReadFor(controls, aim, delta), WantedButtons(hand), m_keys.HalfPull.IsHeld ? k_halfPull : 1);
        if (m_keys.MoveThing is { Notches: not 0 } or { IsHeld: true } || m_keys.SizeThing.IsHeld || m_keys.TurnThing.IsHeld || m_keys.TurnWrist.IsHeld)
            TrackerOf(controls.Node)?.Hum();
        ShowMenu(controls, aim);
        ThumbControls.Update(hand, m_input, m_keys, m_isThumbPress, delta);
        hand.IsLedByMouse = !controls.IsReaching || controls.IsGliding;
        // The key counts once, also for two hands.
        hand.Set(HandButtons.Menu, m_keys.MainMenu.IsHeld && !m_rig.HasBareHands && controls == MenuHand);
        hand.Set(HandButtons.Cancel, m_keys.Cancel.IsHeld);
        PressMenu(controls, aim, delta);
    }

    private Aim FindAimOf(HandControls controls)
    {
        Vector2? pressedAt = m_menuPressLeft > 0 && controls == MenuHand ? m_menuPressedAt : controls.EndsAt;
        m_carriedAt = IsCarrying ? FindPlaceOfCarried(pressedAt) : pressedAt ?? m_input.Position;
        m_mouseBefore = m_input.Position;
        Aim aim = IsCarrying || pressedAt is not null ? Aim.Find(World, m_carriedAt) : FindAim();
        // What drags a slider points at the slider's plane, whatever lies behind.
        return UIInputManager.Instance.LeadsSlider(controls.Node, aim.Ray, out PointerHit slider) ? aim with { Target = slider.Point, Hit = slider.Target } : aim;
    }

    private HandInput ReadFor(HandControls controls, in Aim aim, float delta)
    {
        bool isBoth = m_driven == DrivenHands.Both;
        return new HandInput
        {
            World = World,
            Aim = aim,
            PointedAt = PointedAt,
            Head = m_rig.Head,
            Delta = delta,
            BodyPart = BodyPartOf(controls),
            Tracker = TrackerOf(controls.Node),
            KeepsThing = controls.KeepsThing,
            IsHurried = m_isHurried && controls == MenuHand,
            Push = isBoth || m_keys.TurnWrist.IsHeld ? 0 : FindPush(controls, delta),
            WristTurn = FindWristTurn(isBoth, delta),
            ShowsMenu = IsThumbOnMenu && HandMenuOf(controls.Node)?.GetCurrentActivePage() is not null,
            Growth = m_keys.SizeThing.Axis * k_growth * delta,
            Spread = isBoth ? m_rig.Head.Right * (controls.Hand.IsLeft ? -k_spread : k_spread) : Vector3.Zero,
        };
    }

    /// <summary>Where in the window the mouse is, or was before it came to a card.</summary>
    private Vector2 PointedAt => IsMouseElsewhere ? m_restedAt : m_input.Position;

    /// <summary>What the mouse points at. On the way from a thing to its card, others count only after a moment.</summary>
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

    /// <summary>
    /// Where in the window the carried thing is. It goes along with the mouse, and glides back to where that last rested if
    /// it has gone to a key of its card.
    /// </summary>
    /// <param name="end">Where it is put down, however the mouse goes on.</param>
    private Vector2 FindPlaceOfCarried(Vector2? end)
    {
        const float rate = 12, fastest = 1.5f, there = 0.002f;
        if (!IsMouseElsewhere && !m_cardPointer.IsAtOwnCard && m_stillFrames >= k_framesToFocus)
            m_restedAt = m_input.Position;
        Vector2? waiting = end ?? (IsMouseElsewhere ? m_restedAt : null);
        Vector2 behind = m_carriedAt - (waiting ?? m_mouseBefore);
        float left = behind.Length(), delta = World.Clock.Delta;
        float part = left < there ? 1 : MathF.Min(1 - MathF.Exp(-rate * delta), fastest * delta / left);
        return (waiting ?? m_input.Position) + behind * (1 - part);
    }

    private static BodyPart? BodyPartOf(HandControls hand) => BodyPartOf(hand.Node);

    internal static BodyPart? BodyPartOf(BPNode node) => PlayerManager.Instance.GetLocalPlayer().OrNull()?.GetBodyPart(node);

    private static BeaconTrackerEdit? TrackerOf(BPNode hand) => BeaconTrackerManager.Instance.FindTracker(hand) as BeaconTrackerEdit;

    private HandButtons WantedButtons(SimulatedHand hand)
    {
        HandButtons wanted = HandButtons.None;
        if (m_input.IsHeld(Key.MouseLeft) && !m_isThumbPress && !m_isClosingPress && !hand.IsTouching && (!IsMouseElsewhere || IsDragging))
            wanted |= HandButtons.Select;
        if (m_keys.Grab.IsHeld || Tool is { IsGrabbing: true })
            wanted |= HandButtons.Grab;
        return wanted;
    }

    /// <summary>How far a held thing is pushed in this frame, in notches of the wheel.</summary>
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
