using Platform.Input;

namespace Brelun.Controls;

/// <summary>
/// What a person at the desk is told: all keys on request, those for a thing beside it, those of a toy or of an editor for
/// the first seconds, at the lower left those that one may want now, and at the lower right that the view is filmed.
/// </summary>
internal sealed class DeskCards(DeskInput input, DeskKeys keys, DeskTable table)
{
    /// <summary>Seconds until a hint comes beside a held thing, and for which the keys of a toy and of its next mode are shown.</summary>
    private const float k_beforeHint = 0.5f, k_toyTime = 8, k_modeTime = 4;

    private const float k_face = 0.25f;

    /// <summary>Part of the picture's height in which the mouse is where a card at the rim would come.</summary>
    private const float k_rim = 0.15f;

    private static readonly Vector2 s_upperRight = Vector2.One, s_upperLeft = new(-1, 1), s_lowerRight = new(1, -1);

    private readonly KeyUse[] m_hinted = [table.MoveThing, table.SizeThing, table.TurnThing];
    private readonly HashSet<KeyUse> m_used = [];
    private readonly CardRow m_corner = new(-Vector2.One, s_upperLeft, s_upperRight), m_filming = new(s_lowerRight, s_upperRight);
    private UIBeforeCamera? m_help;
    private UIBeforeCamera? m_hint;
    private (KeptBy How, bool HasNoMouse) m_hintedHow;

    /// <summary>Corners for a hint whose keys the mouse may press: in the first one it hid fewer of the standing things when it came.</summary>
    private Vector2[] m_hintCorners = [];

    private Vector2 m_lastMouse;
    private float m_restingTime;
    private UIBeforeCamera? m_toy;
    private KeyGroup? m_toyKeys;
    private float m_holdingTime;
    private float m_toyTimeLeft;

    /// <summary>The driver has found the keys. Until then the card that shows them stays.</summary>
    private bool m_hasUsedKeys;

    /// <summary>What the shown card is for: a game controller, or keys in place of the mouse.</summary>
    private (bool Gamepad, bool Keys) m_toyCardFor;

    /// <summary>Keys of what is edited by drawing.</summary>
    internal KeyGroup? DrawingKeys => keys.Groups.LastOrDefault(static group => group.Uses.Any(static use => use.State == DeskState.Drawing));

    private KeyGroup? DrivenKeys => m_toyKeys == DrawingKeys ? null : m_toyKeys;

    /// <summary>What the mouse's button holds waits for a mouse that goes to its card, and that rests on a key to press it. Else it passes by.</summary>
    internal bool TakesRests { get; set; }

    internal bool IsHelpShown => m_help.IsAlive();

    /// <summary>Shows or hides the card of all keys.</summary>
    /// <param name="device">What is special about it.</param>
    internal void ToggleHelp(string device)
    {
        if (HideHelp())
            return;
        m_help = UIBeforeCamera.Show(KeyCard.Help(ChooseGroups(), input, device));
        MainMenuManager.Instance.OrNull()?.GiveWayTo(this);
    }

    internal bool HideHelp()
    {
        MainMenuManager.Instance.OrNull()?.ComeBackAfter(this);
        return Hide(ref m_help);
    }

    /// <summary>Shows one card for each key at the lower left.</summary>
    /// <param name="mode">What the mouse drives.</param>
    /// <param name="hasOddHands">One key ends that.</param>
    /// <param name="options">What the key for options does now, or null.</param>
    /// <param name="canBringBack">What was removed.</param>
    internal void ShowCorner(string mode, bool hasOddHands, string? options, bool canBringBack)
    {
        Add(mode, table.Help);
        if (canBringBack)
            m_corner.Add(BringBackCard.k_words, table.BringBack.Keys[0].ToString(), table.BringBack.Keys[0], withCtrl: true);
        if (DrivenKeys is { } driven)
        {
            // Who is stuck, or has driven enough.
            Add(table.PutBack.Effect, table.PutBack);
            Add(driven.WayOut, table.Stop);
        }
        else if (table.MainMenu.IsOn)
            AddMenu(KeyNames.Of(table.MainMenu.Keys[0], input), table.MainMenu.Keys[0]);
        if (hasOddHands && DrivenKeys is null)
            Add("Point as usual", table.Stop);
        if (options is not null)
            Add(options, table.ThingMenu);
        UpdateCorner();

        void Add(string words, KeyUse use) => m_corner.Add(words, KeyNames.Of(use.Keys[0], input), use.Keys[0]);
    }

    /// <summary>The cards at the lower left for who has a game controller in the hands.</summary>
    /// <param name="canMove">What the options are for.</param>
    /// <param name="isCarrying">Something was put into the hand.</param>
    internal void ShowPadCorner(string? options, bool canMove, bool isCarrying, bool canBringBack)
    {
        if (isCarrying)
        {
            m_corner.Add("Move it", "L");
            m_corner.Add("Put it down", "A");
        }
        else if (DrivenKeys is { } driven)
            m_corner.Add(driven.WayOut, "Start");
        else
            AddMenu("Start");
        if (options is not null)
            m_corner.Add(options, "Back");
        else if (canBringBack)
            m_corner.Add(BringBackCard.k_words, "Back");
        if (options is not null && canMove)
            m_corner.Add("Hold: move", "Y");
        UpdateCorner();
    }

    private void AddMenu(string name, Key key = Key.None)
    {
        MainMenuManager menus = MainMenuManager.Instance;
        if (menus.IsMenuOutOfSight)
            m_corner.Add(menus.IsEditing ? "Back to editing" : "Menu", name, key);
    }

    private void UpdateCorner()
    {
        if (IsHelpShown || World.Current.Text.Receiver is UIKeyboard { IsFolded: false })
            m_corner.Clear();
        m_corner.Update();
        // Whoever films sees it, whatever is open, and can end it there. The film doesn't show the cards.
        if (GameCamera.Instance.OrNull() is { IsCapturing: true })
            m_filming.Add("Recording", Icons.Recording, table.EndFilm.Keys[0]);
        m_filming.Update();
    }

    /// <summary>What keys do with a held thing. Something new has its size only once it stands, and a picture looks at its user.</summary>
    private KeyUse[] FindUses(in HeldThing held) =>
        !held.IsNew ? m_hinted : held.IsFlat ? [table.MoveThing] : [table.MoveThing, table.TurnThing];

    /// <summary>Shows what can be done with a held thing: beside it, or at the rim of the picture if the mouse may press the keys there.</summary>
    /// <param name="held">What the mouse leads.</param>
    /// <param name="landing">Where that will come to stand.</param>
    internal void ShowHint(HeldThing? held, Bounds? landing, KeptBy how, float delta)
    {
        bool isKept = how != KeptBy.Button;
        foreach (KeyUse use in m_hinted)
            if (use.IsHeld || use.Notches != 0)
                m_used.Add(use);
        m_holdingTime = held is null ? 0 : m_holdingTime + delta;
        // The menu of the hand may stand where the card would.
        if (held is not { IsSolid: true } thing || m_holdingTime < k_beforeHint && !isKept || IsHelpShown || table.HandMenu.IsHeld
            || m_hinted.All(m_used.Contains) && !isKept)
        {
            Hide(ref m_hint);
            return;
        }
        if ((how, input.HasNoMouse) != m_hintedHow)
            Hide(ref m_hint);
        m_hintedHow = (how, input.HasNoMouse);
        string key = KeyNames.Of(how == KeptBy.Key ? table.Keep.Keys[0] : Key.MouseLeft, input);
        bool isPressed = key == Ui.MouseLeft && (how == KeptBy.Click || how == KeptBy.Button && TakesRests);
        if (!m_hint.IsAlive())
        {
            m_hint = UIBeforeCamera.Show(KeyCard.Hint(how, key, how == KeptBy.Key ? [] : FindUses(thing), isPressed, input));
            if (isPressed)
            {
                SceneObject carried = thing.SceneObject;
                m_hint.ChooseCorner(Beacon.FindColliders(World.Current).Where(beacon => !beacon.SceneObject.IsBelow(carried)), s_upperRight, s_lowerRight);
                m_hintCorners = m_hint.Area.Middle.Y > 0 ? [s_upperRight, s_lowerRight] : [s_lowerRight, s_upperRight];
                UncoverCarried(thing, m_hint);
            }
        }
        if (isPressed)
        {
            m_restingTime = input.Position == m_lastMouse && !DeskControls.Instance.IsMouseElsewhere ? m_restingTime + delta : 0;
            m_lastMouse = input.Position;
            // On the way to a key the thing only passes behind the card.
            if (m_restingTime > k_beforeHint)
                UncoverCarried(thing, m_hint);
            return;
        }
        Bounds box = thing.FindBox();
        Bounds[] spot = landing is { } there ? [there] : [];
        m_hint.StandClearOf(box with { Center = box.Center + thing.SceneObject.Transform.Position }, [.. spot, .. FindFaces()],
            static () => [.. Beacon.FindColliders(World.Current), .. FindOthersParts().SelectMany(static part => part.SceneObject.GetAllBelow<BoxCollider>())]);
    }

    /// <summary>Keeps the card at the rim off windows, off the carried thing, and out of the way of the mouse, which goes to a place and clicks there.</summary>
    private void UncoverCarried(HeldThing thing, UIBeforeCamera card)
    {
        IEnumerable<BoxCollider> own = Beacon.FindColliders(World.Current).Where(beacon => beacon.SceneObject.IsBelow(thing.SceneObject));
        // Menus step aside for what is new.
        card.ChooseCorner([.. own, .. thing.IsNew ? [] : WindowsInView.FindBodies(World.Current)],
            input.Position.Y switch { < k_rim => [s_upperRight], > 1 - k_rim => [s_lowerRight], _ => m_hintCorners });
    }

    private static IEnumerable<Bounds> FindFaces() =>
        FindOthersParts().Where(static part => part.IsHead).Select(static head => Bounds.FromSize(head.Transform.Position, new Vector3(k_face)));

    private static IEnumerable<PlayerBodyPartModel> FindOthersParts() =>
        World.Current.FindAll<PlayerBodyPartModel>().Where(static part => !part.IsNetworkViewMine);

    /// <summary>Notes a key that was pressed on the keyboard itself, and not on a card.</summary>
    internal void NoteKey(Key key) => m_hasUsedKeys |= m_toyKeys?.Uses.Any(use => use.Keys.Contains(key)) == true;

    /// <summary>Shows the keys of a toy or of an editor for the first seconds.</summary>
    /// <param name="toyKeys">Of the toy that is driven, or of the editor.</param>
    internal void ShowToy(KeyGroup? toyKeys, float delta)
    {
        m_toyTimeLeft -= delta;
        m_hasUsedKeys |= input.HasGamepad;
        bool isDriven = toyKeys != DrawingKeys;
        if (toyKeys != m_toyKeys || (input.HasGamepad, input.HasNoMouse) != m_toyCardFor)
        {
            m_toyCardFor = (input.HasGamepad, input.HasNoMouse);
            m_toyTimeLeft = MathF.Max(m_toyKeys is null ? k_toyTime : k_modeTime, m_toyTimeLeft);
            Hide(ref m_toy);
        }
        m_toyKeys = toyKeys;
        m_hasUsedKeys &= toyKeys is not null;
        if (toyKeys is null || m_toyTimeLeft <= 0 && (m_hasUsedKeys || !isDriven) || IsHelpShown || !isDriven && table.HandMenu.IsHeld)
            Hide(ref m_toy);
        else if (!m_toy.IsAlive() && !(isDriven && GameCamera.IsOnWay))
            m_toy = isDriven ? ShowDriving(toyKeys) : ShowDrawing(toyKeys);
    }

    private UIBeforeCamera ShowDriving(KeyGroup toyKeys)
    {
        UIBeforeCamera card = UIBeforeCamera.Show(input.HasGamepad ? KeyCard.Pad(toyKeys) : KeyCard.Driving(toyKeys, table.Look, input));
        card.ChooseCorner(Beacon.FindColliders(World.Current), s_upperRight, s_upperLeft, s_lowerRight);
        return card;
    }

    private UIBeforeCamera ShowDrawing(KeyGroup editorKeys)
    {
        UIBeforeCamera card = UIBeforeCamera.Show(KeyCard.Drawing(editorKeys, input), s_upperRight);
        if (!KeyCard.IsAtRim && PlayerManager.Instance.GetLocalPlayer()?.GetCurrentlyShowingUI() is { } panel)
            card.HangBelow(panel);
        return card;
    }

    internal void Remove()
    {
        HideHelp();
        Hide(ref m_hint);
        Hide(ref m_toy);
        m_corner.Update();
        m_filming.Update();
    }

    /// <summary>The groups of keys that hold now: what one drives or edits stands where the keys were that it takes.</summary>
    private List<KeyGroup> ChooseGroups()
    {
        List<KeyGroup> groups = [.. table.Groups];
        if (DrivenKeys is { } driven)
            groups[0] = new KeyGroup(driven.Title, [.. driven.Uses, table.Look, table.PutBack, new(DeskState.Driving, driven.WayOut, Key.Escape)]);
        if (DrawingKeys is { } drawing)
            groups[1] = drawing;
        return groups;
    }

    private static bool Hide(ref UIBeforeCamera? card)
    {
        bool wasShown = card.IsAlive();
        card.OrNull()?.SceneObject.Destroy();
        card = null;
        return wasShown;
    }
}
