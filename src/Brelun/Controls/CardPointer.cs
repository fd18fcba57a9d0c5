using Platform.Input;

namespace Brelun.Controls;

/// <summary>
/// The mouse on the cards before the view. It holds the keys that it presses there, also a second one that it slides on to,
/// and the room hears nothing of it.
/// </summary>
internal sealed class CardPointer(World world)
{
    /// <summary>Seconds on a key up to which the mouse that carries something passes by.</summary>
    private const float k_passing = 0.1f;

    private readonly List<CardKey> m_cards = [];
    private readonly List<UIBeforeCamera> m_grounds = [];
    private CardKey? m_pressed, m_reached;

    /// <summary>A button that went down on an empty place of a card: nothing behind it hears of that.</summary>
    private Key m_idle;

    /// <summary>The card that speaks of what is carried. That passes over all others, and over this one, too, unless the mouse rests on a key.</summary>
    private UIBeforeCamera? m_ofCarried;
    private bool m_isAtKeys;

    /// <summary>How far the mouse is from the card that it may be going to; 0 without one.</summary>
    private float m_distance;
    private float m_onWayLeft;

    /// <summary>Seconds that something has been carried over one of its own keys.</summary>
    private float m_restedOnKey;

    /// <summary>The mouse is on a card, or holds one.</summary>
    internal bool IsBusy { get; private set; }

    /// <summary>The mouse has just come nearer to the card that speaks of what the hand points at.</summary>
    internal bool IsOnWay => m_onWayLeft > 0;

    /// <summary>The mouse is on the card that speaks of what is carried.</summary>
    internal bool IsAtOwnCard => IsOnOwnCard(world.Desk.Position);

    /// <summary>It is on a key there, if only just: nobody means the place behind that.</summary>
    internal bool IsAtOwnKey => IsAtOwnCard && m_restedOnKey > 0;

    /// <summary>Takes an event of the mouse on the cards. False for what has nothing to do with them.</summary>
    internal bool Take(in DeskEvent e, bool isCarrying)
    {
        if (TakeIdle(e, isCarrying))
            return true;
        if (e is { Kind: DeskEventKind.ButtonDown, Key: Key.MouseLeft } && !world.Desk.IsPointerHeld && FindAt(e.Position) is { } card)
        {
            world.Desk.Take(e with { Kind = DeskEventKind.Move });
            Press(m_pressed = card);
            return true;
        }
        if (e is not { Kind: DeskEventKind.ButtonUp, Key: Key.MouseLeft } || !m_pressed.IsHeld())
            return false;
        Release(ref m_reached);
        Release(ref m_pressed);
        return true;
    }

    private bool TakeIdle(in DeskEvent e, bool isCarrying)
    {
        if (e.Kind == DeskEventKind.ButtonUp && e.Key == m_idle)
        {
            m_idle = Key.None;
            return true;
        }
        if (e.Kind != DeskEventKind.ButtonDown || e.Key is not (Key.MouseLeft or Key.MouseMiddle) || world.Desk.IsPointerHeld
            || !IsOnCard(e.Position, isCarrying) || e.Key == Key.MouseLeft && FindAt(e.Position) is not null)
            return false;
        world.Desk.Take(e with { Kind = DeskEventKind.Move });
        m_idle = e.Key;
        return true;
    }

    /// <summary>Follows the mouse over the cards, once in each frame, after its events.</summary>
    /// <param name="ofThing">Of the card that speaks of what the hand points at.</param>
    internal void Follow(Key ofThing, bool isCarrying, float delta)
    {
        CardKey? below = FindAt(world.Desk.Position), ofCarried = below;
        // What is carried passes over them.
        if (world.Desk.IsPointerHeld || world.Desk.IsHeld(Key.MouseLeft))
            below = null;
        CardKey? goal = null;
        foreach (CardKey card in m_cards)
        {
            card.IsPointedAt = card == below;
            if (goal is null && card.m_keys[0] == ofThing)
                goal = card;
        }
        m_ofCarried = isCarrying && goal is not null ? CardOf(goal) : null;
        NoteRest(isCarrying && !IsAtOwnCard ? null : ofCarried, delta);
        IsBusy = below is not null && (!isCarrying || m_restedOnKey > k_passing) || m_pressed.IsHeld() || m_idle != Key.None
            || !world.Desk.IsPointerHeld && (isCarrying || !world.Desk.IsHeld(Key.MouseLeft)) && IsOnCard(world.Desk.Position, isCarrying);
        // No more than one press in a frame.
        if (m_pressed.IsAlive() && world.Desk.PressedKey == Key.None && below != m_reached)
            SlideTo(below, m_pressed);
        else if (!m_pressed.IsHeld())
            RestOn(IsBusy && isCarrying && world.Desk.IsHeld(Key.MouseLeft) ? ofCarried : null);
        FollowWay(isCarrying ? null : goal, delta);
    }

    /// <summary>Notes whether the mouse passes by the card of what is carried, or has gone to a key there. Then it stays until it leaves the card.</summary>
    private void NoteRest(CardKey? key, float delta)
    {
        m_restedOnKey = key is null ? 0 : m_restedOnKey + delta;
        m_isAtKeys = IsAtOwnCard && (m_isAtKeys || m_restedOnKey > k_passing || m_pressed.IsHeld());
    }

    /// <summary>Presses a key of a card on which the button rests that carries something: it has no press left.</summary>
    private void RestOn(CardKey? card)
    {
        const float passing = 2 * k_passing;
        if (m_reached.IsHeld() && card != m_reached)
        {
            Release(ref m_reached);
            m_restedOnKey = 0;
        }
        if (card is not null && !m_reached.IsHeld() && m_restedOnKey > passing && world.Desk.PressedKey == Key.None)
            Press(m_reached = card);
    }

    private void SlideTo(CardKey? card, CardKey pressed)
    {
        Release(ref m_reached);
        if (card is null || card == pressed || CardOf(card) != CardOf(pressed))
            return;
        if (card.SceneObject.Parent == pressed.SceneObject.Parent)
        {
            // In the same line lies its opposite.
            Release(ref m_pressed);
            m_pressed = card;
        }
        else
            m_reached = card;
        Press(card);
    }

    private static UIBeforeCamera? CardOf(CardKey key) => key.SceneObject.GetAbove<UIBeforeCamera>();

    private void FollowWay(CardKey? goal, float delta)
    {
        const float away = 0.02f, pause = 0.3f;
        float distance = goal is null ? 0 : Vector2.Distance(world.Desk.Position, Find(goal, Vector2.Zero));
        bool isNearer = distance < m_distance;
        if (distance == 0 || m_distance == 0 || world.Desk.PressedKey != Key.None || distance > m_distance + away)
            (m_distance, m_onWayLeft) = (distance, 0);
        else
            (m_distance, m_onWayLeft) = (MathF.Min(distance, m_distance), isNearer ? pause : m_onWayLeft - delta);
    }

    private CardKey? FindAt(Vector2 pointer)
    {
        m_cards.Clear();
        world.FindAll(m_cards);
        foreach (CardKey card in m_cards)
            if (pointer == Vector2.Clamp(pointer, Find(card, -card.m_size / 2), Find(card, card.m_size / 2)))
                return card;
        return null;
    }

    /// <summary>Whether the mouse is on a card. What is carried passes over them, and is put down behind them.</summary>
    private bool IsOnCard(Vector2 pointer, bool isCarrying)
    {
        if (isCarrying)
            return m_isAtKeys && IsOnOwnCard(pointer);
        m_grounds.Clear();
        world.FindAll(m_grounds);
        foreach (UIBeforeCamera card in m_grounds)
            if (!card.HasOwnPointer && IsOn(card, pointer))
                return true;
        return false;
    }

    /// <summary>Whether the mouse is on the card of what is carried.</summary>
    private bool IsOnOwnCard(Vector2 pointer) => m_ofCarried.IsAlive() && IsOn(m_ofCarried, pointer);

    private static bool IsOn(UIBeforeCamera card, Vector2 pointer) => pointer == Vector2.Clamp(pointer, Find(card, -card.Size / 2), Find(card, card.Size / 2));

    /// <summary>Where a part of a card is in the picture, from 0 to 1 from the lower left.</summary>
    private static Vector2 Find(Component card, Vector2 part)
    {
        Vector3 seen = GameCamera.main.ToViewport(card.Transform.ToWorldPoint(new Vector3(part, 0)));
        return new Vector2(seen.X, seen.Y);
    }

    private void Press(CardKey card)
    {
        foreach (Key key in card.m_keys)
            world.Desk.Take(new DeskEvent(DeskEventKind.KeyDown) { Key = key, Letter = key <= Key.Z ? key : Key.None });
    }

    private void Release(ref CardKey? card)
    {
        foreach (Key key in card?.m_keys ?? [])
            world.Desk.Take(new DeskEvent(DeskEventKind.KeyUp) { Key = key });
        card = null;
    }
}
