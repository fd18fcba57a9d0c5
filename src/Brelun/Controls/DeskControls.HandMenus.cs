using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

/// <summary>How the menus are used that hands carry.</summary>
public sealed partial class DeskControls
{
    /// <summary>Seconds that a press of the menu waits for its thing.</summary>
    private const float k_longestSearch = 0.7f;

    /// <summary>Metres from a hand to the ray of the mouse within which that is at the hand.</summary>
    private const float k_nearHand = 0.15f;

    /// <summary>Seconds that a press of the menu may still wait for its thing.</summary>
    private float m_menuPressLeft;

    /// <summary>Where the mouse was when the menu was pressed: it may go on meanwhile.</summary>
    private Vector2 m_menuPressedAt;

    /// <summary>The thing whose menu opens once it is put down.</summary>
    private Beacon? m_putDownForMenu;

    /// <summary>The thumb is on the menu, by the mouse or on the pad of a phone.</summary>
    private bool IsThumbOnMenu => m_keys.HandMenu.IsHeld || m_rig.Phone.Touch is not null;

    private void ShowMenu(HandControls hand, in Aim aim)
    {
        if (BodyPartOf(hand)?.GetHandUI() is not { } menu)
            return;
        menu.StaysInView = true;
        // Before what one draws it would be in the way.
        menu.IsHidden = !IsThumbOnMenu && (Tool is not null || hand.Held is not null || aim.IsOnWidget || menu.GetCHUI()?.OnlyDeed is not null);
        menu.Pointed = aim.IsOnThing ? aim.Hit!.GetAbove<Interactible>()?.GetBeacon()?.WorldBounds : null;
    }

    /// <summary>Shows the menu of a hand that keeps still to the other one, which points wherever the mouse does.</summary>
    private void ShowRestingMenu(HandControls hand)
    {
        if (!hand.IsLatched || BodyPartOf(hand)?.GetHandUI() is not { } menu)
            return;
        Ray ray = Aim.FindRay(World, m_input.Position * 2 - Vector2.One);
        menu.IsHidden = Vector3.Cross(ray.Direction, hand.Hand.Pose.Position - ray.Origin).Length() > k_nearHand;
        menu.Pointed = null;
    }

    /// <summary>Presses the middle of the menu by F or a click there, on all devices: not every one has a key for it, or a touchpad.</summary>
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
            m_putDownForMenu = TrackerOf(hand.Node)!.GetTargetBeacon();
            LetGoOfThings();
            return;
        }
        if (m_putDownForMenu.OrNull() is { } thing && hand.Held is null)
        {
            m_putDownForMenu = null;
            (HandMenuOf(hand.Node) as EditModeHandUIWindow)?.ShowMenuOf(thing);
        }
        if (isClicked || isKeyDown)
            (m_menuPressLeft, m_menuPressedAt) = (k_longestSearch, PointedAt);
        if (m_menuPressLeft <= 0)
            return;
        // A hand that comes from a widget finds a thing a little later than the mouse.
        bool isThere = HasMenu(hand.Node) || hand.Held is not null || !aim.IsOnThing || HandControls.HasFound(aim.Hit!, TrackerOf(hand.Node));
        m_menuPressLeft = isThere ? 0 : m_menuPressLeft - delta;
        if (m_menuPressLeft <= 0)
            part.SimulateAction(BPAction.SecondarySelect);
    }

    /// <summary>Whether a widget is on the menu of a hand that the other one may press.</summary>
    internal bool IsOnRestingHand(SceneObject part) => IsOnMenu(m_left, part) || IsOnMenu(m_right, part);

    private static bool IsOnMenu(HandControls hand, SceneObject part) =>
        hand.IsLatched && HandMenuOf(hand.Node) is { } menu && part.IsBelow(menu.SceneObject);

    private static HandUIWindow? HandMenuOf(BPNode node) => BodyPartOf(node)?.GetHandUI()?.GetCHUI();
}
