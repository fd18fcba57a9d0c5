namespace Brelun.Manipulation;

public sealed partial class EditModeHandUIWindow
{
    /// <summary>Page for a thing that the hand points at: the thing itself stands on its disc.</summary>
    private static readonly Template s_selecting = Page<HandUIPageSelecting>("Options", (page, ui) =>
    {
        ui.Disc(page, "Options", Icons.Options, page.OptionsButtonPressed);
        page.m_previewIcon = page.World.CreateObject("Preview", page.SceneObject).Add<VoxelPreviewScanIcon>(icon =>
        {
            icon.m_desiredOffset = new Vector3(0, 0.018f, 0.008f);
            icon.m_desiredRotationOffset = new Vector3(90, 0, 0);
        });
    });

    private static readonly Template s_uiContext = ButtonPage<HandUIPageForUIContext>("Options", Icons.Options, page => page.ContextButtonPressed);
    private static readonly Template s_dismiss = ButtonPage<HandUIPageDismissContext>("Close", Icons.Close, page => page.DismissButtonPressed);
    private static readonly Template s_equip = ButtonPage<HandUIEquipPage>("Equip", Icons.Grab, page => page.EquipButtonPressed);
    private static readonly Template s_unequip = ButtonPage<HandUIUnequipPage>("Unequip", Icons.Unequip, page => page.UnequipButtonPressed);

    /// <summary>The hand menu of edit mode for hands, with motion controllers or without.</summary>
    public static readonly Template Template = new("Hand menu", scope => scope.Add<EditModeHandUIWindow>(window =>
    {
        window.m_touchpadBodypartControllerPrefab = TouchpadVirtualBodypartController.Template;
        window.m_fingerBodypartControllerPrefab = FingerVirtualBodypartController.Template;
        window.m_selectingPagePrefabs = For(s_selecting);
        window.m_grabbingPagePrefabs = new(HandUIPageGrabbingTouchpad.Template, HandUIPageGrabbing.Template, HandUIPageGrabbing.Template);
        window.m_uiContextPagePrefabs = For(s_uiContext);
        window.m_equipPagePrefabs = For(s_equip);
        window.m_unequipPagePrefabs = For(s_unequip);
        window.m_dismissContextPagePrefabs = For(s_dismiss);
    }));

    /// <summary>The hand menu of edit mode for the gaze of someone with a game controller, whose left menu key presses its pages.</summary>
    public static readonly Template SightTemplate = new("Sight menu", scope => scope.Add<EditModeHandUIWindow>(window =>
    {
        window.m_selectingPagePrefabs = For(KeyPage<HandUIPageForBeaconContextXboxController>("Options"));
        window.m_uiContextPagePrefabs = For(KeyPage<HandUIPageForUIContextXboxController>("Options"));
        window.m_dismissContextPagePrefabs = For(KeyPage<HandUIPageDismissContextXboxController>("Close"));
    }));

    /// <summary>Makes a page that stays inactive until it is shown: only then does it know its hand.</summary>
    internal static Template Page<T>(string title, Action<T, Ui> layout) where T : HandUIPage, new() => Ui.Part<T>(title, (page, ui) =>
    {
        page.SetTitle(title);
        page.SceneObject.SetActive(false);
        layout(page, ui);
    });

    private static Template ButtonPage<T>(string title, string icon, Func<T, Action> onClick) where T : HandUIPage, new() =>
        Page<T>(title, (page, ui) => ui.Disc(page, title, icon, onClick(page)));

    private static Template KeyPage<T>(string title) where T : HandUIPage, new() => Page<T>(title, (page, _) => page.m_cursorDiskRadius = 0);

    private static EditModeHandUIPagePrefabs For(Template page) => new(page, page, page);
}
