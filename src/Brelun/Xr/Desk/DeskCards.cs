using Platform.Input;

namespace Brelun.Xr;

/// <summary>
/// What a person at the desk is told: all keys on request, those for a thing beside it, those of a toy or of an editor for
/// the first seconds, and at the edge what the mouse drives and which options there are.
/// </summary>
internal sealed class DeskCards(DeskInput input, DeskKeys keys, DeskTable table)
{
    private const float k_beforeHint = 0.5f, k_toyTime = 8, k_modeTime = 4;

    private static readonly Vector2 s_lowerLeft = -Vector2.One, s_upperRight = Vector2.One, s_lowerRight = new(1, -1), s_upperLeft = new(-1, 1);

    private readonly KeyUse[] m_hinted = [table.MoveThing, table.SizeThing, table.TurnThing];
    private readonly KeyUse m_backToPanel = new(DeskState.Walking, "Back to editing", Key.Tab);
    private readonly HashSet<KeyUse> m_used = [];
    private UIBeforeCamera? m_help;
    private UIBeforeCamera? m_hint;
    private UIBeforeCamera? m_toy;
    private KeyGroup? m_toyKeys;
    private UIBeforeCamera? m_mode;
    private string m_modeWords = "";
    private KeyGroup? m_modeToy;
    private bool m_modeEdits;
    private UIBeforeCamera? m_options;
    private string? m_optionsWords;
    private float m_holdingTime;
    private float m_toyTimeLeft;

    /// <summary>Of what is edited by drawing.</summary>
    internal KeyGroup? DrawingKeys => keys.Groups.LastOrDefault(static group => group.Uses.Any(static use => use.State == DeskState.Drawing));

    internal bool IsHelpShown => m_help.IsAlive();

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

    /// <param name="isPanelHidden">That of what is edited: clicks go on doing what it says.</param>
    internal void ShowMode(string words, bool isPanelHidden)
    {
        // Who is stuck, or has driven enough, needs these keys when the toy's card is long gone.
        KeyGroup? driven = m_toy.IsAlive() || m_toyKeys == DrawingKeys ? null : m_toyKeys;
        if (m_mode.IsAlive() && m_modeWords == words && m_modeToy == driven && m_modeEdits == isPanelHidden || !GameCamera.main.IsAlive())
            return;
        (m_modeWords, m_modeToy, m_modeEdits) = (words, driven, isPanelHidden);
        Hide(ref m_mode);
        KeyUse[] ways = driven is not null ? [table.PutBack, WayOutOf(driven)] : isPanelHidden ? [m_backToPanel] : [];
        m_mode = UIBeforeCamera.Show(KeyCard.Short(words, table.Help, input, ways), s_lowerLeft);
    }

    /// <param name="words">What the key for options does now, or null.</param>
    internal void ShowOptions(string? words)
    {
        if (words != m_optionsWords)
            Hide(ref m_options);
        m_optionsWords = words;
        if (words is null || !m_mode.IsAlive())
            return;
        if (!m_options.IsAlive())
            m_options = UIBeforeCamera.Show(KeyCard.Short(words, table.ThingMenu, input), s_lowerLeft);
        m_options.StandBeside(m_mode);
    }

    /// <param name="held">What the mouse leads.</param>
    /// <param name="isKept">Without a held button.</param>
    internal void ShowHint(HeldThing? held, bool isKept, float delta)
    {
        foreach (KeyUse use in m_hinted)
            if (use.IsHeld || use.Notches != 0)
                m_used.Add(use);
        m_holdingTime = held is null ? 0 : m_holdingTime + delta;
        if (held is not { IsSolid: true } thing || m_holdingTime < k_beforeHint && !isKept || IsHelpShown || m_hinted.All(m_used.Contains) && !isKept)
        {
            Hide(ref m_hint);
            return;
        }
        if (!m_hint.IsAlive())
            m_hint = UIBeforeCamera.Show(KeyCard.Hint(isKept, m_hinted, input));
        Bounds box = thing.FindBox();
        m_hint.StandBeside(box with { Center = box.Center + thing.SceneObject.Transform.Position });
    }

    /// <param name="toyKeys">Of the toy that is driven, or of the editor.</param>
    internal void ShowToy(KeyGroup? toyKeys, float delta)
    {
        m_toyTimeLeft -= delta;
        if (toyKeys != m_toyKeys)
        {
            m_toyTimeLeft = MathF.Max(m_toyKeys is null ? k_toyTime : k_modeTime, m_toyTimeLeft);
            Hide(ref m_toy);
        }
        m_toyKeys = toyKeys;
        if (toyKeys is null || m_toyTimeLeft <= 0 || IsHelpShown)
            Hide(ref m_toy);
        else if (!m_toy.IsAlive())
            m_toy = UIBeforeCamera.Show(KeyCard.Toy(toyKeys, OfAllToys(toyKeys), input), toyKeys == DrawingKeys ? BesidePanel : s_upperRight);
    }

    /// <summary>Editors have their panels above, mostly at the left.</summary>
    private static Vector2 BesidePanel =>
        MainMenuManager.Instance.PlaceOfMenu is { } panel && GameCamera.main.Transform.ToLocalPoint(panel).X > 0 ? s_upperLeft : s_lowerRight;

    internal void Remove()
    {
        HideHelp();
        Hide(ref m_hint);
        Hide(ref m_toy);
        Hide(ref m_mode);
        Hide(ref m_options);
    }

    /// <summary>What one drives or edits stands where the keys were that it takes.</summary>
    private List<KeyGroup> ChooseGroups()
    {
        List<KeyGroup> groups = [.. table.Groups];
        KeyGroup? drawing = DrawingKeys;
        if (m_toyKeys is not null && m_toyKeys != drawing)
            groups[0] = new KeyGroup(m_toyKeys.Title, [.. m_toyKeys.Uses, .. OfAllToys(m_toyKeys)]);
        if (drawing is not null)
            groups[1] = drawing;
        return groups;
    }

    private KeyUse[] OfAllToys(KeyGroup toyKeys) => toyKeys == DrawingKeys ? [] : [table.Look, table.PutBack, WayOutOf(toyKeys)];

    private static KeyUse WayOutOf(KeyGroup toyKeys) => new(DeskState.Driving, toyKeys.WayOut, Key.Escape);

    private static bool Hide(ref UIBeforeCamera? card)
    {
        bool wasShown = card.IsAlive();
        card.OrNull()?.SceneObject.Destroy();
        card = null;
        return wasShown;
    }
}
