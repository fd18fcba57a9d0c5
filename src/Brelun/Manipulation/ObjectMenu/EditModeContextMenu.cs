/*
 * Keeps an object held for one hand while its menu is open, and gives it back at the end.
 * ConfigureWith first begins the hold and then builds the pages, because the entries depend on the
 * beacon and interactible noted by then. Entries, OnFrame and destruction lead to
 * CleanUpAndBeDone, which ends the hold or leaves it to another window, brings back the main menu
 * and tells the borrower. Beacon, interactible and hand are shared with the entries' handlers and
 * are cleared together.
 */
namespace Brelun.Manipulation;

/// <summary>
/// What can be done with an object, in a ring around the button that closes it or takes its controls. While it is open
/// its hand holds the object.
/// </summary>
public sealed partial class EditModeContextMenu : UIWindow3D, I_BesideThing
{
    /// <summary>
    /// Shortest time between building the pages and rebuilding them for a changed mode; once it has
    /// passed, OnFrame compares the modes each frame.
    /// </summary>
    private const float k_modeCheckTime = 1;

    private readonly Cooldown m_modeChangeCheckCooldown = new();
    private Beacon? m_beaconBeingEdited;
    private Interactible? m_interactibleBeingEdited;
    private BPNode m_bodyPartNode = BPNode.None;
    private I_UIContextOptionBorrower? m_currentBorrower;
    private I_UIPage? m_firstPage;
    private bool m_menuConfiguredForPlaymode;

    BoxCollider? I_BesideThing.Thing => m_beaconBeingEdited.OrNull()?.GetCollider();

    public IEnumerable<BoxCollider> Others => Beacon.FindColliders(World, except: m_beaconBeingEdited);

    Rect I_BesideThing.Room => UIHeadline.RoomWith((UIWindowBody.GroundOf(SceneObject)?.Size.X ?? 0) / 2);

    void I_BesideThing.MakeRoom() => MainMenuManager.Instance.OrNull()?.GiveWayTo(this);

    /// <param name="targetTransform">What the menu belongs to.</param>
    public void ConfigureWith(Beacon beacon, I_UIContextOptionBorrower borrower, BPNode bodyPart, out Transform? targetTransform)
    {
        StartEditingInteractible(beacon, bodyPart);
        ReloadMenu();
        m_currentBorrower = borrower;
        targetTransform = beacon.GetOwner()?.Transform;
    }

    public void StartEditingInteractible(Beacon? beacon, BPNode bodyPart)
    {
        // Ends a former hold while the fields still name its object and hand.
        if (m_interactibleBeingEdited.IsHeld())
            StopEditingInteractible();
        if (beacon is null)
            return;
        (m_beaconBeingEdited, m_bodyPartNode) = (beacon, bodyPart);
        if (beacon.GetOwner()?.Get<Interactible>() is not { } interactible)
        {
            Log.Error("Editable beacon without an Interactible  component ");
            return;
        }
        m_interactibleBeingEdited = interactible;
        interactible.LocalInteractionBegin(bodyPart, lockBeaconLocallyToo: true);
        // The menu and not the hand counts as the handler; m_bodyPartNode keeps the hand for
        // LocalInteractionEnd.
        beacon.SetHandledBy(BPNode.None);
    }

    public void StopEditingInteractible()
    {
        if (m_interactibleBeingEdited.IsHeld())
            m_interactibleBeingEdited.LocalInteractionEnd(m_bodyPartNode);
        m_beaconBeingEdited.OrNull()?.EndBeingHandled();
        ForgetInteractible();
    }

    /// <param name="andStopEditingInteractible">Off when another window goes on holding the object.</param>
    public void CleanUpAndBeDone(bool andStopEditingInteractible)
    {
        // Forgetting alone leaves the interaction and the beacon's handled mark in place for the
        // window that follows.
        if (andStopEditingInteractible)
            StopEditingInteractible();
        else
            ForgetInteractible();
        MainMenuManager.Instance.OrNull()?.ComeBackAfter(this);
        if (!m_currentBorrower.IsHeld())
            return;
        I_UIContextOptionBorrower borrower = m_currentBorrower;
        // Cleared before the call, so that the borrower is told once even if the lender closes
        // this window in turn.
        m_currentBorrower = null;
        EditModeBeaconContextMenuLender.Instance.OrNull()?.EditContextMenuIsDone(borrower);
    }

    /// <summary>
    /// Leaves the hold alone: OnDestroyed still ends it, but then tells no borrower.
    /// </summary>
    public void CleanupBeforeDestroy() => m_currentBorrower = null;

    public void ReloadMenu()
    {
        if (m_beaconBeingEdited.OrNull() is not { } beacon)
        {
            Log.Error("how can we get a reload witout a beacon?");
            return;
        }
        // Collected before the new pages exist, or these would be destroyed with the old ones
        // below.
        UIPage3D[] oldPages = [.. SceneObject.GetAllBelow<UIPage3D>(inactiveToo: true)];
        m_menuConfiguredForPlaymode = GameSettings.Instance.HasChosenPlayMode;
        m_modeChangeCheckCooldown.StartCooldown(k_modeCheckTime);
        OptionsMenuGenerator.MenuPage menu = BuildMenuDataStructureFromBeacon(beacon);
        SceneObject root = OptionsMenuGenerator.Instance.GenerateUIPagesFromData(menu, SceneObject, null, GetTheme()!);
        m_firstPage = root.Get<I_UIPage>();
        ShowPage(m_firstPage);
        // Moved to the new root first, or it would go with the old page that it hangs from.
        m_headline.SceneObject.SetParent(root, keepWorldPose: false);
        Explain(menu, beacon.GetOwner());
        foreach (UIPage3D page in oldPages)
            page.SceneObject.Destroy();
    }

    protected override void OnFrame()
    {
        if (!m_interactibleBeingEdited.IsHeld())
            return;
        // The object may be destroyed while it is held. A mode change rebuilds only from the first
        // page, so a save page in use stays.
        if (!m_interactibleBeingEdited.IsAlive())
            CleanUpAndBeDone(andStopEditingInteractible: true);
        else if (!m_modeChangeCheckCooldown.IsOnCooldown() && GetCurrentActivePage() == m_firstPage
            && GameSettings.Instance.HasChosenPlayMode != m_menuConfiguredForPlaymode)
            ReloadMenu();
    }

    protected override void OnDestroyed()
    {
        // Whoever shows it may end a moment later, as when the program ends.
        CleanUpAndBeDone(andStopEditingInteractible: true);
    }

    /// <summary>Writes above the ring what is pointed at, else whose menu it is.</summary>
    private void Explain(OptionsMenuGenerator.MenuPage menu, SceneObject? thing)
    {
        string mode = m_menuConfiguredForPlaymode ? "Play mode" : "Create mode";
        // Only the connecting root of MakeRoot sets this title. With the deed "Drive" in create
        // mode the line reads "Create mode. Connect to drive it".
        bool canBeDriven = menu.centerButtonTitle.Length > 0;
        string deed = GameUtils.DeedWith(thing);
        // The word alone sounds like a network.
        string way = canBeDriven ? $"{mode}. {menu.centerButtonTitle} to {deed.ToLowerInvariant()} it" : mode;
        m_headline.SetRest(GameUtils.NameOf(thing), way);
        if (canBeDriven)
            m_headline.ExplainWhilePointed(menu.button!, () => (menu.centerButtonTitle, $"{deed} it. {Guide.GetOut.In(World)}"));
        foreach (OptionsMenuGenerator.MenuPage entry in menu.childPages)
            m_headline.ExplainWhilePointed(entry.button!, () => (entry.title.Replace("<br>", " "), entry.description));
    }

    private void ForgetInteractible() => (m_beaconBeingEdited, m_interactibleBeingEdited, m_bodyPartNode) = (null, null, BPNode.None);
}
