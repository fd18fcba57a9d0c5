/*
 * Holds the templates from which shared windows, preview cards, popups and icons are made. Some
 * are built here in code, others come ready from their own classes, and those that start as null
 * have to be set from outside. A template shows nothing by itself: Make and MakeElement
 * instantiate it and hang the result in the interface container.
 */
using Platform.Text;

namespace Brelun.UI;

public sealed partial class UIManager
{
    /// <summary>They carry what is shown near the player.</summary>
    [Authored] public Template m_UIProjectionAssistantPrefab = null!, m_FixedUIProjectionAssistantPrefab = null!;

    /// <summary>
    /// These may stay null. Make then returns null, whereas MakeElement needs a template, so go
    /// through Make for them.
    /// </summary>
    public Template? m_mainMenuPrefab, m_exportWindowPrefab;

    /// <summary>The first window of a run; without one the main menu comes at once.</summary>
    public Template? m_startupPlacementPrefab;

    /// <summary>An asset window that stands free in the room.</summary>
    [Authored] public Template m_assetImportWindowPrefab = null!;

    /// <summary>
    /// The null! only quiets the compiler: until a template is set, the field really is null.
    /// </summary>
    [Authored] public Template m_sketchfabImportWindow = null!;
    [Authored] public Template m_imagePreviewCard = null!, m_sketchfabPreviewCard = null!, m_youtubePreviewCard = null!, m_brelunPreviewCard = null!;

    /// <summary>The beam of pointer arrows and context windows.</summary>
    [Authored] public Template m_laserLinePrefab = new("Laser line", scope =>
    {
        scope.Add<LineRenderer>(line =>
        {
            // Unlit, so the beam stays equally white in a dark or a bright room.
            line.Material = new Material(Shading.Unlit, Colour.White);
            // The same width at both ends keeps the beam from tapering.
            line.StartWidth = line.EndWidth = 0.0018f;
        });
        scope.Add<LaserLine>();
    });

    [Authored] public Template m_confirmPopupPrefab = ConfirmPopupMenu.Template;

    /// <summary>Plays the clips of tutorials.</summary>
    [Authored] public Template m_videoPlayerPrefab = VideoPlayerScreen.Template;

    /// <summary>Half of the ring around the round menu of a hand.</summary>
    [Authored] public Template m_chuiOuterFramePrefab = new("Frame", scope =>
    {
        // Looked up through the scope when the template is built: a field initialiser cannot reach
        // this manager's own World.
        scope.Add<MeshRenderer>(renderer => renderer.Material = scope.World.Service<UiAssets>().Flat(UiStyle.s_honey));
        scope.Add<ArcModelGenerator>(arc => arc.width = UiStyle.k_handFrameHeight);
    });

    /// <summary>Name of the page that the round menu of a hand shows.</summary>
    [Authored] public Template m_chuiTitleTextPrefab = new("Title", scope => scope.Add<UIText3D>(text =>
    {
        text.m_font = Fonts.Round;
        text.m_size = UiStyle.k_largeText;
        text.m_depth = UiStyle.k_letterDepth;
        // Anchored at its upper centre, a longer title grows evenly to both sides, and further
        // lines go downwards.
        text.m_textAnchor = TextAnchor.UpperCenter;
        text.m_plateColor = UiStyle.s_ink;
    }));

    [Authored] public Template m_backIconPrefab = Icon("Back", Icons.Back);
    [Authored] public Template m_confirmIconPrefab = Icon("Confirm", Icons.Confirm);
    [Authored] public Template m_cancelIconPrefab = Icon("Cancel", Icons.Close);
    [Authored] public Template m_connectIconPrefab = Icon("Connect", Icons.Connect);
    [Authored, Agreed] public Template m_homeIconPrefab = Icon("Home", Icons.Home);
    [Authored, Agreed] public Template m_loadIconPrefab = Icon("Load", Icons.Load);
    [Authored] public Template m_saveIconPrefab = Icon("Save", Icons.Save);
    [Authored, Agreed] public Template m_toolsIconPrefab = Icon("Tools", Icons.Tools);
    [Authored, Agreed] public Template m_newIconPrefab = Icon("New", Icons.New);
    [Authored, Agreed] public Template m_settingsIconPrefab = Icon("Settings", Icons.Settings);
    [Authored, Agreed] public Template m_quitIconPrefab = Icon("Quit", Icons.Quit);
    [Authored] public Template m_deleteIconPrefab = Icon("Delete", Icons.Delete);
    [Authored, Agreed] public Template m_networkIconPrefab = Icon("Network", Icons.Network);
    [Authored, Agreed] public Template m_downArrowIconPrefab = Icon("Down", Icons.Down);
    /// <summary>
    /// Calls IconTemplate.Make directly to pass k_petalIcon, which the Icon helper has no parameter
    /// for.
    /// </summary>
    [Authored] public Template m_petalIconUnequipPrefab = IconTemplate.Make("Unequip", Icons.Unequip, UiStyle.k_petalIcon);
    [Authored, Agreed] public Template m_GIFIconPrefab = Icon("GIF", Icons.Gif);
    [Authored, Agreed] public Template m_PNGIconPrefab = Icon("PNG", Icons.Png);
    [Authored, Agreed] public Template m_JPGIconPrefab = Icon("JPG", Icons.Jpg);

    /// <summary>
    /// Has to be static, as field initialisers cannot call instance methods.
    /// </summary>
    private static Template Icon(string name, string icon) => IconTemplate.Make(name, icon);
}
