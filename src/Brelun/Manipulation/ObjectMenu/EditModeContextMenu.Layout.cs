/*
 * Describes how the window is built and which templates its buttons, icons and placement window
 * are made from.
 */
namespace Brelun.Manipulation;

public sealed partial class EditModeContextMenu
{
    private const int k_theme = 2;

    [Authored] public Template m_contextMenuCenterButtonPrefab = Ui.RingButtonTemplate;
    [Authored] public Template m_contextButtonPrefab = Ui.RingButtonTemplate;
    [Authored] public Template m_transformPrefab = TransformWindow.Template;
    [Authored] public string m_isLockedText = "The item is locked!<br>Unlock first";

    [Authored] public Template m_saveIconPrefab = IconTemplate.Make("Save", Icons.Save);
    [Authored] public Template m_publishIconPrefab = IconTemplate.Make("Publish", Icons.Publish);
    [Authored] public Template m_deleteIconPrefab = IconTemplate.Make("Remove", Icons.Delete);
    /// <summary>
    /// Stands on the Unlock entry, as it shows the present state and not the deed;
    /// m_unlockIconPrefab likewise stands on Lock.
    /// </summary>
    [Authored] public Template m_lockIconPrefab = IconTemplate.Make("Locked", Icons.Lock);
    [Authored] public Template m_unlockIconPrefab = IconTemplate.Make("Unlocked", Icons.Unlock);
    [Authored] public Template m_placementIconPrefab = IconTemplate.Make("Placement", Icons.Placement);
    [Authored] public Template m_closeIconPrefab = IconTemplate.Make("Close", Icons.Close);

    /// <summary>
    /// Set by the build action of Template, which must have run before ReloadMenu moves the
    /// headline and writes to it.
    /// </summary>
    [Authored] public UIHeadline m_headline = null!;

    public static readonly Template Template = Ui.Window<EditModeContextMenu>("Object menu", k_theme, (menu, ui) =>
        menu.m_headline = ui.WheelHeadline("Headline"));
}
